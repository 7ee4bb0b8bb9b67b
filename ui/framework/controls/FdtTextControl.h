#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// A value as a line of text. What the user has typed is committed, valid or not, when he presses Enter or leaves the
/// box. Until then control data spare it; it is dropped when the program takes the focus or the right to edit away.
class CFdtTextControl : public CFdtControlBase {
 public:
  explicit CFdtTextControl(const ControlSite& site) : CFdtControlBase(site) {}

  void Create() override;
  /// Works on the windows of a dialog, in place of Create. A box that is read-only or disabled stays so.
  void AttachToWindows(const Gui::Label& label, const Gui::Picture& icon, const Gui::Edit& edit,
                       const Gui::Label& unit);
  Text GetTypeName() const override { return u"FdtTextControl"; }
  void UpdateData(const XmlNode& data) override;
  void EnableInput(bool enable) override;

  /// Bounds the typing and cuts the text. A negative length changes nothing.
  void SetStringLength(int length);
  /// Before Create: the box becomes wide enough for its string length.
  void SetAutoSize(bool autoSize) { autoSize_ = autoSize; }
  void SetPasswordMode() { edit_.SetPassword(); }

 protected:
  /// Takes the box, made or adopted, into use.
  virtual void ConnectEdit();
  /// The text to show; nothing leaves the box as it is.
  virtual std::optional<Text> ValueOf(const XmlNode& data) const;
  /// Hands the text to the edit model.
  virtual void Send(const Text& text);
  std::optional<Text> GetValidationError() override;
  bool IsModified() const override;
  void ShowValue(const Text& value);

  Gui::Edit edit_;

 private:
  void OnKillFocus(Gui::FocusLoss why);
  void Commit();
  void DropTypedText();
  void TruncateToLimit();

  std::optional<Text> lastValue_;  ///< if the last control data brought one
  Text settledText_;               ///< what the box would show, had the user not begun to type
  int stringLength_ = -1;
  bool autoSize_ = false;
};
