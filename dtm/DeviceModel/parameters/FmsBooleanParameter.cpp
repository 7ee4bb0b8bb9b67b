/*
 * Shows a one-byte boolean as a word and sets it from a typed number.
 */
#include "dtm/DeviceModel/parameters/FmsBooleanParameter.h"

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"

CFmsBooleanParameter::CFmsBooleanParameter(ParameterId id, Text name, CVirtualMemory& store)
    : CPrimitiveParameter(id, std::move(name), store, EBoolean) {}

Text CFmsBooleanParameter::GetEngineeringValue() const {
  return GetValueWrapper().GetInt64() == 0 ? u"false" : u"true";
}

bool CFmsBooleanParameter::SetFromEngineeringValue(const Text& text, Text& message) {
  std::uint8_t value;
  try {
    value = CConversions::ToUInt8(text);
  } catch (...) {
    message = GetText(u"EDMERROR_INVALID_NUMBER_FORMAT");
    return false;
  }
  // The number is kept as typed: 7 is stored as 7 and shows "true". What SetInt64 throws goes to
  // the caller.
  GetValueWrapper().SetInt64(value);
  return true;
}
