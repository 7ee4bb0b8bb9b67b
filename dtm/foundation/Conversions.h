#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "platform/com/Types.h"

struct SYSTEMTIME {
  std::uint16_t year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0, milliseconds = 0;
};

/// Strict conversions between texts and values. The whole text must be the value; leading white space is accepted.
/// Failures are standard exceptions: "Input is empty", "Input format is not valid", "Value is out of range".
class CConversions {
 public:
  /// The base is 2 to 36, or 0 to tell it by a leading "0x" or "0".
  static std::int32_t ToLong(std::u16string_view text, int base = 10);
  static std::int32_t ToInt32(std::u16string_view text, int base = 10) { return ToLong(text, base); }
  static std::int16_t ToInt16(std::u16string_view text, int base = 10);
  static std::int8_t ToInt8(std::u16string_view text, int base = 10);
  static std::uint32_t ToUnsignedLong(std::u16string_view text, int base = 10);
  static std::uint32_t ToUInt32(std::u16string_view text, int base = 10) { return ToUnsignedLong(text, base); }
  static std::uint16_t ToUInt16(std::u16string_view text, int base = 10);
  static std::uint8_t ToUInt8(std::u16string_view text, int base = 10);
  /// Decimal, with white space on either side. A sign alone is 0, and a number beyond the range a wrong format.
  static std::int64_t ToInt64(std::u16string_view text);
  static std::uint64_t ToUInt64(std::u16string_view text);
  /// Never fails: the leading decimal digits, 0 without any, the largest number beyond the range. A minus wraps.
  static std::uint32_t ToULongNoCheck(std::u16string_view text);
  /// The number at the start of the text; "end" is the place of the first character behind it.
  static std::int32_t ParseLong(std::u16string_view text, std::size_t& end, int base = 10);
  static double ToDouble(std::u16string_view text);

  /// "1" and "true", "0", "false" and the empty text; nothing else.
  static bool ToBool(std::u16string_view text);
  static bool ToBoolTrimmed(std::u16string_view text);
  /// The same with "TRUE" and "FALSE".
  static bool ToBoolUpperCase(std::u16string_view text);
  static bool ToBoolUpperCaseTrimmed(std::u16string_view text);
  static bool ToBool(VARIANT_BOOL value) { return value == VARIANT_TRUE; }
  static VARIANT_BOOL ToVariantBool(bool value) { return value ? VARIANT_TRUE : VARIANT_FALSE; }

  static Text ToString(std::int32_t value);
  static Text ToString(std::uint32_t value);
  static Text ToString(std::int64_t value);
  static Text ToString(std::uint64_t value);
  static Text ToString(double value, int decimals);
  static Text ToString(double value);  ///< with 18 significant digits
  static Text ToString(bool value) { return value ? u"1" : u"0"; }
  /// "VARIANT_TRUE" or "VARIANT_FALSE"
  static Text VariantBoolToString(VARIANT_BOOL value) { return ToBool(value) ? u"VARIANT_TRUE" : u"VARIANT_FALSE"; }

  /// "2009-03-07", or "2009-03-07T14:05:09.045"
  static Text ToDateTimeString(const SYSTEMTIME& time, bool withTime);

  /// The first number of the dotted text is the most significant byte. Any one character counts as a dot; the empty
  /// text is address 0.
  static std::uint32_t ToIPAddress(std::u16string_view text);
  static Text ToIPAddressString(std::uint32_t address);

  /// Other white space stays; a null character ends the text.
  static Text RemoveSpaces(std::u16string_view text);
  /// Two upper-case hexadecimal digits a byte.
  static Text ToHexString(std::span<const std::uint8_t> bytes);
  static std::vector<std::uint8_t> to_byte_array(std::u16string_view hex, bool removeSpaces = false);
};
