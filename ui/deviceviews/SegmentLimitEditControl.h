#pragma once

#include "platform/windows/Widgets.h"
#include "ui/deviceviews/DialogSite.h"
#include "ui/deviceviews/NumberEntry.h"
#include "ui/framework/controls/StatusRule.h"

/// Makes an edit of a dialog show one parameter. While it is editable it lets only numbers of the parameter's type be
/// typed, judges them in its status icon, and hands them to the DTM on Enter and when the user leaves it. What follows
/// from that is up to the classes that the online and the offline control derive from it.
class CSegmentLimitEditControl {
 public:
  /// The site outlives it. Without a status icon nothing is judged.
  CSegmentLimitEditControl(const DialogSite& site, const Gui::Edit& edit, const Gui::Picture& statusIcon = {});
  virtual ~CSegmentLimitEditControl() { edit_.DropCallbacks(); }
  CSegmentLimitEditControl(const CSegmentLimitEditControl&) = delete;
  CSegmentLimitEditControl& operator=(const CSegmentLimitEditControl&) = delete;

  /// The field is empty and read-only afterwards. The value type is that of a number, "ReadOnlyText" or, for the
  /// caption of an enumeration's value, "ReadOnlyTextEnum". Without a description it shows and sends nothing.
  void Bind(IParameterDescription* description, std::uint32_t parameterId, const Text& valueType,
            const Text& editFormat);
  /// Asks the DTM for the value and shows it, but not over what the user is typing. One that is not known to be the
  /// device's is marked so, or left out where there is no status icon.
  void Refresh(bool editable);
  /// Empty and read-only until the next refresh.
  void Clear();
  /// Only a user who may write gets an editable field. One that turns read-only drops what was not committed.
  void SetEditable(bool editable);
  /// Hands the text of an editable field to the DTM, unless it is invalid or the one that was last shown or sent.
  void Apply();

  /// Shows in the status icon how the text stands.
  StatusLevel Validate(const Text& text);
  /// Marks the shown value as not available.
  void ResetStatus();

  Text GetText() const { return edit_.GetText(); }
  StatusLevel GetStatus() const { return status_; }
  StatusLevel GetInputLevel() const { return inputLevel_; }
  std::uint32_t GetParameterId() const { return parameterId_; }
  IParameterDescription* GetDescription() const { return description_; }

 protected:
  /// A text that is no number counts as not available.
  virtual ValueState Judge(const Text& text) const;
  /// The DTM has taken the text.
  virtual void OnAccepted() {}
  virtual void OnStatusChanged() {}

  Text FormatRangeMessage() const;
  bool IsReadOnly() const { return edit_.IsReadOnly(); }
  const Text& GetValueText() const { return valueText_; }
  /// Empty unless the DTM has refused that text, and it was the last to be sent.
  Text GetRefusalOf(const Text& text) const { return text == committedText_ ? refusal_ : Text(); }

  const DialogSite& site_;

 private:
  enum class ValueKind { Number, Text, EnumText };

  void InitRange();
  void OnKillFocus(Gui::FocusLoss why);
  bool IsBeingTypedIn() const;
  void DropTypedText();
  Text ReadValueText() const;
  void ShowStatus();
  void SetStatus(StatusLevel level);

  const Gui::Edit edit_;
  const Gui::Picture statusIcon_;

  IParameterDescription* description_ = nullptr;
  std::uint32_t parameterId_ = 0;
  ValueKind valueKind_ = ValueKind::Number;
  CNumberEntry entry_;
  double min_ = 0, max_ = 0;

  Text valueText_;      ///< what the DTM last gave or accepted
  Text committedText_;  ///< the same, or what it has refused since
  Text refusal_;
  bool isAvailable_ = true;
  StatusLevel status_ = kLevelNormal, inputLevel_ = kLevelNormal;
};
