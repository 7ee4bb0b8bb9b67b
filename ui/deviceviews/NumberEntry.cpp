#include "ui/deviceviews/NumberEntry.h"

#include <stdexcept>

CNumberEntry::CNumberEntry(const Text& valueType, const Text& editFormat) {
  pattern_.SetLongestText(65536);
  pattern_.SetValueType(valueType);
  pattern_.SetEditFormat(editFormat);
  const NumberType* type = pattern_.Type();
  if (!type) return;
  // Limits of 32 bits lie symmetrically around 0.
  typeMinimum_ = type->name == u"EInt32" ? -type->maximum : type->minimum;
  typeMaximum_ = type->maximum;
}

bool CNumberEntry::Accepts(const Text& text, std::pair<int, int> selection, char16_t character) const {
  const Keystroke keystroke(text, selection, character);
  if (pattern_.IsPartialInput(keystroke.rest, character)) return true;
  if (!pattern_.Matches(keystroke.result)) return false;
  const std::optional<double> number = ToNumber(keystroke.result);
  return number && *number >= typeMinimum_ && *number <= typeMaximum_;
}

std::optional<double> CNumberEntry::ToNumber(const Text& text) const {
  try {
    return pattern_.ToNumber(text);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}
