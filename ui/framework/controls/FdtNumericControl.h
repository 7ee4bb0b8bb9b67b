#pragma once

#include "ui/framework/controls/FdtTextControl.h"
#include "ui/framework/controls/NumberPatterns.h"

/// A text control that takes only the keys that leave a number of its type and format. Ranges are the validator's
/// business. A hexadecimal number is committed as a decimal one.
class CFdtNumericControl final : public CFdtTextControl {
 public:
  using CFdtTextControl::CFdtTextControl;

  Text GetTypeName() const override { return u"FdtNumericControl"; }
  void UpdateData(const XmlNode& data) override;
  void SetValueType(const Text& name) { pattern_.SetValueType(name); }
  void SetEditFormat(const Text& format) { pattern_.SetEditFormat(format); }

 private:
  void ConnectEdit() override;
  std::optional<Text> ValueOf(const XmlNode& data) const override;
  void Send(const Text& text) override;
  std::optional<Text> GetValidationError() override;
  bool OnChar(char16_t character) const;
  Text FormatErrorText() const;

  CNumberPattern pattern_;
};
