#pragma once

#include "dtm/DeviceModel/parameters/FormattedParameter.h"

/// A text of fixed length: EPackedAscii, EAscii, EFFVisible, EBitString (the digits 0 and 1) or EOctetString
/// (hexadecimal digits). Bit and octet strings take texts of their full length only.
class CStringParameter final : public CFormattedParameter {
 public:
  /// The length counts characters, for a bit string bits, for an octet string bytes. A packed text whose characters do
  /// not fill whole bytes raises std::range_error; bits that do not are left out.
  CStringParameter(ParameterId id, Text name, CVirtualMemory& store, EValueType type, std::uint32_t length);

  std::size_t GetLength() const;
  /// Raises std::invalid_argument for a default text that does not fit.
  void ApplyDefaultValue() override;

 private:
  Text ToText(std::span<const std::uint8_t> bytes) const override;
  bool FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const override;
};
