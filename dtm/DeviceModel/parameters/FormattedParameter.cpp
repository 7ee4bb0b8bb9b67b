/*
 * Turns raw bytes into text and back through the ToText and FromText of the derived class.
 */
#include "dtm/DeviceModel/parameters/FormattedParameter.h"

CFormattedParameter::CFormattedParameter(ParameterId id, Text name, CVirtualMemory& store, EValueType type,
                                         std::size_t size)
    : CPrimitiveParameter(id, std::move(name), store, type, size) {}

std::vector<std::uint8_t> CFormattedParameter::ReadBytes() const {
  std::vector<std::uint8_t> bytes(GetRawSize());
  GetValueWrapper().Read(bytes);
  return bytes;
}

Text CFormattedParameter::GetEngineeringValue() const { return ToText(ReadBytes()); }

bool CFormattedParameter::SetFromEngineeringValue(const Text& text, Text& message) {
  // FromText starts from the current bytes, so parts that the text leaves out keep their values. A
  // refusal discards only this copy.
  std::vector<std::uint8_t> bytes = ReadBytes();
  const Text shown = ToText(bytes);
  if (!FromText(text, bytes, message)) return false;
  if (text != shown) GetValueWrapper().Write(bytes);
  return true;
}
