#pragma once

#include "ui/framework/controls/BitEnumerator.h"
#include "ui/framework/controls/CaptionedButton.h"
#include "ui/framework/controls/FdtControlBase.h"

/// A value of 32 bits as a column of check boxes. Every click that changes the value commits all of it.
class CFdtBitEnumeratedControl final : public CFdtControlBase {
 public:
  explicit CFdtBitEnumeratedControl(const ControlSite& site) : CFdtControlBase(site, {.controlHeight = 16}) {}

  /// Before Create.
  void SetBitEnumerators(CBitEnumeratorList bits) { bits_ = std::move(bits); }
  void Create() override;
  /// In place of Create: works on the check boxes that the entries name, and leaves them checked as they are.
  void AttachToDialogItems(const Gui::Label& label, const Gui::Picture& statusIcon, const CBitEnumeratorList& bits);
  Text GetTypeName() const override { return u"FdtBitEnumeratedControl"; }
  void UpdateData(const XmlNode& data) override;
  void EnableInput(bool enable) override;

 private:
  std::optional<Text> GetValidationError() override;
  void Connect(const CBitEnumeratedCheckBox& box, const CBitEnumerator& bit);
  void ApplyValue(const XmlNode& data);
  void ShowValue(std::uint32_t value);
  void OnBitChanged(std::uint32_t mask, bool checked);

  CBitEnumeratorList bits_;
  std::vector<CBitEnumeratedCheckBox> boxes_;  ///< in the same order
  std::uint32_t value_ = 0;
};
