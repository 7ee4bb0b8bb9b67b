#pragma once

#include "ui/framework/controls/IFdtControl.h"
#include "ui/framework/controls/StatusRule.h"
#include "ui/framework/model/UIEvents.h"
#include "ui/framework/model/Validators.h"
#include "ui/framework/util/GlobalUtilities.h"

/// Keeps a control from committing while the program fills it.
using CBlockEvents = CAutoFlag;

/// What every control is made with. View and controller outlive it.
struct ControlSite {
  std::uint32_t controlId;
  IApplicationView& view;
  IUIController& controller;
  bool enableIconTooltip = false;
  bool showInstanceDatasetIcon = false;

  /// For a control that shows no state of a value.
  ControlSite Plain() const { return {controlId, view, controller}; }
};

/// The standard row: label, status icon, editing window and unit, side by side from (0, 0).
struct RowMetrics {
  static constexpr int kIconSize = 16;

  int labelWidth = DefaultLabelWidth, labelHeight = 32;
  int labelToIconGap = 0, iconToControlGap = 10;
  int controlWidth = 150, controlHeight = 24;
  int controlToUnitGap = 10;
  int unitWidth = 40, unitHeight = 24;

  Gui::Rect Label() const { return {0, 0, labelWidth, labelHeight}; }
  /// Level with the editing window, as the label's text is.
  int IconTop() const { return std::max((controlHeight - kIconSize) / 2, 0); }
  Gui::Rect Icon() const { return {labelWidth + labelToIconGap, IconTop(), kIconSize, kIconSize}; }
  Gui::Rect Control() const { return {Icon().Right() + iconToControlGap, 0, controlWidth, controlHeight}; }
  Gui::Rect Unit() const { return {Control().Right() + controlToUnitGap, 0, unitWidth, unitHeight}; }
  /// For a control that is one window, not a row.
  Gui::Rect ControlAlone() const { return {0, 0, controlWidth, controlHeight}; }
};

/// What the controls share: who they are, their windows as one row, the common attributes of control data, the status
/// and the way of a new value to the edit model.
class CFdtControlBase : public IFdtControl {
 public:
  ~CFdtControlBase() override { CFdtControlBase::Destroy(); }
  CFdtControlBase(const CFdtControlBase&) = delete;
  CFdtControlBase& operator=(const CFdtControlBase&) = delete;

  /// The windows of an attached control are its dialog's: they stay, and no longer call it.
  void Destroy() override;
  void SetLabel(const Text& label) override { label_.SetText(label); }
  void SetUnit(const Text& unit) { unit_.SetText(unit); }
  std::uint32_t GetControlId() const override { return controlId_; }
  Text GetTag() const override { return tag_; }
  /// Also names the windows on a described screen.
  void SetTag(const Text& tag);
  void SetViewId(ViewId viewId) override { viewId_ = viewId; }
  StatusLevel GetStatusLevel() const override { return statusLevel_; }
  StatusLevel GetInputLevel() const override { return inputLevel_; }
  bool GetShowInstanceDatasetIcon() const override { return showInstanceDatasetIcon_; }
  void SetShowInstanceDatasetIcon(bool show) override { showInstanceDatasetIcon_ = show; }

  Gui::Size GetSize() const override { return GetBoundingRect().Extent(); }
  Gui::Point GetPosition() const override { return GetBoundingRect().TopLeft(); }
  void SetPosition(Gui::Point place) override;
  void SetLabelWidth(int width) override { layoutLabelWidth_ = width; }
  virtual void Show(bool visible);

  /// The control data allow editing, and the user may write.
  virtual bool IsEditable() const;
  void UpdateEditState() override;
  /// Opens the editing window to the user, or closes it to him.
  virtual void EnableInput(bool /*enable*/) {}
  /// For good, whatever the control data say.
  void SetReadOnly(bool readOnly) { readOnly_ = readOnly; }
  void SetModified(bool modified) { modified_ = modified; }
  void SetAvailable(bool available) { available_ = available; }
  bool IsAvailable() const { return available_; }
  void SetAttached(bool attached) { attached_ = attached; }
  bool IsAttached() const { return attached_; }
  bool HasSemanticError() const { return semanticError_.has_value(); }
  Text GetSemanticError() const { return semanticError_.value_or(Text()); }
  void SetSemanticError(const Text& error) { semanticError_ = error; }
  void ClearSemanticError() { semanticError_.reset(); }
  void SetValidator(std::unique_ptr<IValidator> validator) { validator_ = std::move(validator); }
  /// That of a description or of control data; none when they have none.
  void ApplyValidator(const XmlNode& element);

  // Before Create.
  void SetControlWidth(int width) { metrics_.controlWidth = width; }
  void SetControlHeight(int height) { metrics_.controlHeight = height; }
  void SetLabelLines(std::uint32_t lines);
  void SetHelpContextId(std::uint32_t id) { helpContextId_ = id; }

 protected:
  explicit CFdtControlBase(const ControlSite& site, const RowMetrics& metrics = {});

  /// The parent of the control's windows.
  Gui::Window ViewWindow() const;
  /// Makes a window one of the control's: it is measured, moved, shown, named and destroyed with the others.
  template <typename W>
  W AddWindow(const W& window) {
    window.SetName(tag_);
    windows_.push_back(window);
    return window;
  }
  /// Destroys one of them.
  void RemoveWindow(const Gui::Window& window);
  // The windows of the standard row.
  void CreateLabel();
  void CreateStatusIcon();
  void CreateUnit();
  /// Takes a dialog's windows in their place, where it has them.
  void AttachLabelAndStatusIcon(const Gui::Label& label, const Gui::Picture& statusIcon);
  virtual Gui::Rect GetBoundingRect() const;

  /// For a control that only shows: faulty control data end its update where they fail, and not that of the view. A
  /// value that is known by then to be not available is still marked.
  void UpdateQuietly(const Gui::Callback& update);
  // Each takes its attribute from a ControlData element. An absent label, unit, tooltip or help id changes nothing.
  void ApplyModified(const XmlNode& data);
  void ApplyAvailable(const XmlNode& data);
  void ApplyRefreshing(const XmlNode& data);
  void ApplySemanticError(const XmlNode& data);
  void ApplyLabel(const XmlNode& data, const Gui::Window& window);
  void ApplyUnit(const XmlNode& data, const Gui::Window& window);
  void ApplyTooltip(const XmlNode& data, const Gui::Window& window);
  void ApplyHelpContextId(const XmlNode& data);
  // These two act at once. Absent counts as true, and a text that is no truth value raises.
  void ApplyEnabled(const XmlNode& data);
  void ApplyVisible(const XmlNode& data);

  /// Why the validator refuses a value, if there is one and it does.
  std::optional<Text> Validate(const Text& value);
  /// Why the shown value fails the control's validator, if it does.
  virtual std::optional<Text> GetValidationError() { return std::nullopt; }
  virtual bool IsModified() const { return modified_; }
  /// Shows the state in the status icon, and tells the view when the level has changed.
  virtual void UpdateStatus();
  void SetStatusLevel(StatusLevel level);

  EventSource Source() const { return {viewId_, controlId_, tag_, showInstanceDatasetIcon_}; }
  /// Hands a new value to the edit model, whose reply becomes the semantic error. The control outlives the call, even
  /// when its view is destroyed meanwhile.
  void FireSetEvent(CSetEvent& event);

  IApplicationView& parentView_;
  IUIController& controller_;
  RowMetrics metrics_;
  Gui::Label label_, unit_;
  Gui::Picture statusIcon_;

  bool modified_ = false;
  bool available_ = true;
  bool refreshing_ = false;
  bool enabled_ = true;  ///< by the control data
  bool readOnly_ = false;
  const bool enableIconTooltip_;
  std::uint32_t helpContextId_ = 0;
  int layoutLabelWidth_ = 0;

 private:
  const std::uint32_t controlId_;
  ViewId viewId_ = 0;
  Text tag_;
  bool showInstanceDatasetIcon_;
  bool attached_ = false;
  std::optional<Text> semanticError_;
  std::unique_ptr<IValidator> validator_;
  bool isRefused_ = false;  ///< the semantic error is the reply to what the user has entered
  StatusLevel statusLevel_ = kLevelNormal, inputLevel_ = kLevelNormal;
  std::vector<Gui::Window> windows_;
};
