/*
 * Checks and stores the number of an enumeration and finds the texts that belong to it. Typed text
 * passes through the Accepts of the derived class before it reaches the value, while descriptions,
 * help and the current index all rest on the same search in FindValue.
 */
#include "dtm/DeviceModel/parameters/EnumParameter.h"

#include <algorithm>

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"

CEnumParameterBase::CEnumParameterBase(ParameterId id, Text name, CVirtualMemory& store, EValueType type)
    : CPrimitiveParameter(id, std::move(name), store, type) {}

bool CEnumParameterBase::SetFromEngineeringValue(const Text& text, Text& message) {
  if (text.empty()) {
    message = GetText(u"ENUMPARAMETER_EMPTY_STRING");
    return false;
  }
  try {
    const std::uint32_t value = CConversions::ToUInt32(text);
    // A number that the type cannot hold skips this message and goes on to SetInt64. Whatever that
    // throws becomes the message for an invalid value.
    if (GetType().Holds(value) && !Accepts(value)) {
      message = GetText(u"ENUMPARAMETER_VALUE_NOT_DEFINED");
      return false;
    }
    GetValueWrapper().SetInt64(value);
    return true;
  } catch (...) {
    message = GetText(u"ENUMPARAMETER_INVALID_VALUE");
    return false;
  }
}

const CPossibleEnumValue* CEnumParameterBase::FindValue(std::uint32_t value) const {
  const auto& values = GetOptions().possibleValues;
  const auto found = std::ranges::find(values, value, &CPossibleEnumValue::value);
  return found != values.end() ? &*found : nullptr;
}

// Bits are not taken apart: with the masks 1 and 2 only, the value 3 gives "UNKNOWN_VALUE".
Text CEnumParameterBase::GetValueDescription(std::uint32_t value) const {
  const CPossibleEnumValue* found = FindValue(value);
  return found ? found->descriptionKey : u"UNKNOWN_VALUE";
}

Text CEnumParameterBase::GetValueHelp(std::uint32_t value) const {
  const CPossibleEnumValue* found = FindValue(value);
  return found ? found->helpKey : u"UNKNOWN_VALUE";
}

// Without a default the first possible value is taken. With neither, the value stays as it is.
void CEnumParameter::ApplyDefaultValue() {
  const CParameterOptions& options = GetOptions();
  if (options.defaultValue) {
    GetValueWrapper().SetDouble(*options.defaultValue);
  } else if (!options.possibleValues.empty()) {
    GetValueWrapper().SetInt64(options.possibleValues.front().value);
  }
}

Text CEnumParameter::GetCurrentValueDescription() const {
  return GetValueDescription(static_cast<std::uint32_t>(GetValueWrapper().GetInt64()));
}

std::size_t CEnumParameter::GetCurrentValueIndex() const {
  const CPossibleEnumValue* found = FindValue(static_cast<std::uint32_t>(GetValueWrapper().GetInt64()));
  // The pointer lies within possibleValues, so the difference is its position: with 3, 7 and 9 a
  // current 7 gives 1.
  return found ? found - GetOptions().possibleValues.data() : 0;
}

void CBitEnumParameter::ApplyDefaultValue() { GetValueWrapper().SetDouble(GetOptions().defaultValue.value_or(0)); }
