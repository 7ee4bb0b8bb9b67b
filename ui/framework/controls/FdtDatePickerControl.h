#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// A date, which travels as "2013-12-04". Another one is committed, if it is valid, when the user picks it from the
/// calendar, presses Enter or leaves the field. Until then control data spare it; it is dropped when the program takes
/// the focus or the right to edit away.
class CFdtDatePickerControl final : public CFdtControlBase {
 public:
  explicit CFdtDatePickerControl(const ControlSite& site) : CFdtControlBase(site, {.labelWidth = 160}) {}

  void Create() override;
  Text GetTypeName() const override { return u"FdtDatePickerControl"; }
  void UpdateData(const XmlNode& data) override;
  bool IsEditable() const override { return !readOnly_ && CFdtControlBase::IsEditable(); }
  /// Where only the control data or the user's rights forbid editing, the field is read-only and still takes the focus.
  void UpdateEditState() override;
  void EnableInput(bool enable) override { picker_.Enable(enable); }

 private:
  std::optional<Text> GetValidationError() override;
  bool IsChanged() const { return picker_.GetDate() != settledDate_; }
  void TakeValue(const Text& value);
  void Commit();
  void DropChange();

  Gui::DatePicker picker_;
  Gui::Date settledDate_;  ///< what the picker would show, had the user not begun to change it
  bool isDate_ = true;     ///< the last value; else the picker shows a stand-in
};
