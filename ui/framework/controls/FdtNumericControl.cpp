#include "ui/framework/controls/FdtNumericControl.h"

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"
#include "ui/framework/model/IUIController.h"

void CFdtNumericControl::ConnectEdit() {
  CFdtTextControl::ConnectEdit();
  edit_.OnChar([this](char16_t character) { return OnChar(character); });
}

void CFdtNumericControl::UpdateData(const XmlNode& data) {
  SetValueType(data.GetAttribute(u"valueType"));
  SetEditFormat(data.GetAttribute(u"editFormat"));
  // The bounds limit nothing here, but data whose bounds are no numbers are refused.
  for (const Text& bound : {data.GetAttribute(u"min"), data.GetAttribute(u"max")}) {
    if (!bound.empty()) pattern_.ToNumber(bound);
  }
  CFdtTextControl::UpdateData(data);
}

std::optional<Text> CFdtNumericControl::ValueOf(const XmlNode& data) const {
  return CStringUtilities::Trim(data.GetAttribute(u"value"));
}

bool CFdtNumericControl::OnChar(char16_t character) const {
  const Keystroke key(edit_.GetText(), edit_.Selection(), character);
  return pattern_.IsPartialInput(key.rest, character) || pattern_.Matches(key.result);
}

void CFdtNumericControl::Send(const Text& text) {
  if (!pattern_.IsHexadecimal()) return CFdtTextControl::Send(text);
  std::uint32_t value = 0;
  try {
    value = CConversions::ToUnsignedLong(text, 16);
  } catch (const std::exception&) {
    // Sent as it stands, it might pass for a decimal number.
    return SetSemanticError(FormatErrorText());
  }
  CFdtTextControl::Send(CConversions::ToString(value));
}

std::optional<Text> CFdtNumericControl::GetValidationError() {
  if (auto error = CFdtTextControl::GetValidationError()) return error;
  if (pattern_.Matches(edit_.GetText())) return std::nullopt;
  return FormatErrorText();
}

Text CFdtNumericControl::FormatErrorText() const {
  return controller_.GetTextResource().GetText(u"VALIDATION_ERROR_NOTMATCH_EDITFORMAT");
}
