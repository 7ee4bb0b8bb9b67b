/*
 * Converts between text and numbers, truth values, times, IP addresses and bytes, without shared
 * state. Whole numbers up to 32 bits go through ToWhole, which knows bases and prefixes, and those
 * of 64 bits through ToWide, which is decimal only. ParseLong finds where a number ends and leaves
 * its conversion to ToLong; ToIPAddress builds on that. Refused input raises a standard exception,
 * except in ToULongNoCheck, which settles for the nearest result it can give.
 */
#include "dtm/foundation/Conversions.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <stdexcept>

#include "dtm/foundation/StringUtilities.h"
#include "platform/text/Format.h"

namespace {

[[noreturn]] void RefuseFormat() { throw std::runtime_error("Input format is not valid"); }
[[noreturn]] void RefuseRange() { throw std::runtime_error("Value is out of range"); }

/// The text without leading white space.
std::u16string_view Start(std::u16string_view text) {
  // Only an empty input raises here. One of white space alone comes back empty, for the caller to
  // judge.
  if (text.empty()) throw std::invalid_argument("Input is empty");
  while (!text.empty() && (text.front() == u' ' || (text.front() >= u'\t' && text.front() <= u'\r')))
    text.remove_prefix(1);
  return text;
}

int DigitValue(char16_t c) {
  if (c >= u'0' && c <= u'9') return c - u'0';
  if ((c | 32) >= u'a' && (c | 32) <= u'z') return (c | 32) - u'a' + 10;
  // Larger than any base up to 36, so one comparison with the base refuses foreign characters and
  // digits too high for it.
  return 99;
}

template <typename T>
T ToWhole(std::u16string_view text, int base) {
  text = Start(text);
  const bool negative = !text.empty() && text.front() == u'-';
  if (negative && std::is_unsigned_v<T>) RefuseFormat();
  if (negative || text.starts_with(u'+')) text.remove_prefix(1);
  // The prefix counts only with a hexadecimal digit behind it. "0x1F" leaves "1F" with base 16,
  // while a bare "0x" is read as octal under base 0 and fails at the x.
  const bool hexPrefix = text.size() > 2 && text[0] == u'0' && (text[1] | 32) == u'x' && DigitValue(text[2]) < 16;
  if (hexPrefix && (base == 0 || base == 16)) {
    text.remove_prefix(2);
    base = 16;
  } else if (base == 0) {
    base = text.starts_with(u'0') ? 8 : 10;
  }
  if (text.empty()) RefuseFormat();
  std::int64_t value = 0;
  for (const char16_t c : text) {
    const int digit = DigitValue(c);
    if (digit >= base) RefuseFormat();
    // The cap of about 2^57 leaves room for one more step with a base up to 36 and still exceeds
    // the types served here, so a long number ends as out of range. Reading on lets a bad
    // character behind it count as a format error.
    value = std::min<std::int64_t>(value * base + digit, std::numeric_limits<std::int64_t>::max() / 64);
  }
  if (negative) value = -value;
  // The sign is applied first, so "-128" fits std::int8_t while "128" does not.
  if (value < std::numeric_limits<T>::min() || value > std::numeric_limits<T>::max()) RefuseRange();
  return static_cast<T>(value);
}

template <typename T>
T ToWide(std::u16string_view padded) {
  const Text trimmed = CStringUtilities::Trim(padded);
  std::u16string_view text = trimmed;
  if (text.empty()) throw std::invalid_argument("Input is empty");
  const bool negative = text.starts_with(u'-');
  if (negative && std::is_unsigned_v<T>) RefuseFormat();
  if (negative || text.starts_with(u'+')) text.remove_prefix(1);
  T value = 0;
  for (const char16_t c : text) {
    const int digit = DigitValue(c);
    // Subtracts the digits of a negative number, because -9223372036854775808 has no positive
    // counterpart to negate. Overflow counts as a bad format here, not as out of range.
    if (digit >= 10 || __builtin_mul_overflow(value, 10, &value) ||
        __builtin_add_overflow(value, negative ? -digit : digit, &value)) {
      RefuseFormat();
    }
  }
  return value;
}

Text ToDecimal(std::int64_t value) {
  char digits[20];
  return Text::FromUtf8({digits, std::to_chars(digits, std::end(digits), value).ptr});
}

}  // namespace

std::int32_t CConversions::ToLong(std::u16string_view text, int base) { return ToWhole<std::int32_t>(text, base); }
std::int16_t CConversions::ToInt16(std::u16string_view text, int base) { return ToWhole<std::int16_t>(text, base); }
std::int8_t CConversions::ToInt8(std::u16string_view text, int base) { return ToWhole<std::int8_t>(text, base); }
std::uint32_t CConversions::ToUnsignedLong(std::u16string_view text, int base) {
  return ToWhole<std::uint32_t>(text, base);
}
std::uint16_t CConversions::ToUInt16(std::u16string_view text, int base) { return ToWhole<std::uint16_t>(text, base); }
std::uint8_t CConversions::ToUInt8(std::u16string_view text, int base) { return ToWhole<std::uint8_t>(text, base); }
std::int64_t CConversions::ToInt64(std::u16string_view text) { return ToWide<std::int64_t>(text); }
std::uint64_t CConversions::ToUInt64(std::u16string_view text) { return ToWide<std::uint64_t>(text); }

// Takes the digits up to the first other character: "12ab" gives 12, and text without digits 0.
// Too large a number stops at UINT32_MAX, even behind a minus sign, and "-1" wraps to 4294967295.
std::uint32_t CConversions::ToULongNoCheck(std::u16string_view text) {
  if (!text.empty()) text = Start(text);
  const bool negative = text.starts_with(u'-');
  if (negative || text.starts_with(u'+')) text.remove_prefix(1);
  std::uint64_t value = 0;
  for (const char16_t c : text) {
    if (DigitValue(c) >= 10) break;
    value = value * 10 + DigitValue(c);
    if (value > UINT32_MAX) return UINT32_MAX;
  }
  return static_cast<std::uint32_t>(negative ? 0 - value : value);
}

std::int32_t CConversions::ParseLong(std::u16string_view text, std::size_t& end, int base) {
  // Counts from the start of the given text, white space included: " 42.7" in base 10 gives 42 and
  // an end of 3.
  end = text.size() - Start(text).size();
  const auto skip = [&](bool condition, std::size_t count) { end += condition ? count : 0; };
  const auto at = [&](std::size_t ahead) { return end + ahead < text.size() ? text[end + ahead] : u'\0'; };
  skip(at(0) == u'+' || at(0) == u'-', 1);
  // Follows the prefix rule of ToWhole, so that the scan and the later conversion agree on the
  // digits.
  const bool isHex = (base == 0 || base == 16) && at(0) == u'0' && (at(1) | 32) == u'x' && DigitValue(at(2)) < 16;
  skip(isHex, 2);
  const int digits = isHex ? 16 : base != 0 ? base : at(0) == u'0' ? 8 : 10;
  while (DigitValue(at(0)) < digits) ++end;
  if (end == 0) RefuseFormat();
  return ToLong(text.substr(0, end), base);
}

double CConversions::ToDouble(std::u16string_view text) {
  text = Start(text);
  if (text.starts_with(u'+')) {
    text.remove_prefix(1);
    // std::from_chars takes a minus sign but no plus, so "+-5" would pass once the plus is gone.
    if (text.starts_with(u'-')) RefuseFormat();
  }
  // Only decimal numbers: no "nan", "inf" or hexadecimal digits.
  if (text.empty() || text.find_first_not_of(u"0123456789.eE+-") != text.npos) RefuseFormat();
  const std::string plain(text.begin(), text.end());
  double value = 0;
  const auto [end, error] = std::from_chars(plain.data(), plain.data() + plain.size(), value);
  // Text left over is a format error: "1.5e" is read only up to the e. "1e999" is read whole and
  // so reaches the range test.
  if (error == std::errc::invalid_argument || end != plain.data() + plain.size()) RefuseFormat();
  if (error == std::errc::result_out_of_range) RefuseRange();
  return value;
}

bool CConversions::ToBool(std::u16string_view text) {
  if (text.empty() || text == u"0" || text == u"false") return false;
  if (text == u"1" || text == u"true") return true;
  RefuseFormat();
}

bool CConversions::ToBoolTrimmed(std::u16string_view text) { return ToBool(CStringUtilities::Trim(text)); }

bool CConversions::ToBoolUpperCase(std::u16string_view text) {
  // Text with lower-case letters differs from its upper-case form, so "TRUE" passes and "true"
  // does not.
  if (CStringUtilities::ToUpper(text) != text) RefuseFormat();
  return ToBool(CStringUtilities::ToLower(text));
}

bool CConversions::ToBoolUpperCaseTrimmed(std::u16string_view text) {
  return ToBoolUpperCase(CStringUtilities::Trim(text));
}

Text CConversions::ToString(std::int32_t value) { return ToDecimal(value); }
Text CConversions::ToString(std::uint32_t value) { return ToDecimal(value); }
Text CConversions::ToString(std::int64_t value) { return ToDecimal(value); }
// ToDecimal takes a signed value, which cannot hold the upper half of this range.
Text CConversions::ToString(std::uint64_t value) { return Format(u"%u", value); }
Text CConversions::ToString(double value, int decimals) {
  return Format(u"%." + ToString(std::max(decimals, 0)) + u"f", value);
}
Text CConversions::ToString(double value) { return Format(u"%.18g", value); }

Text CConversions::ToDateTimeString(const SYSTEMTIME& time, bool withTime) {
  const Text date = Format(u"%04d-%02d-%02d", time.year, time.month, time.day);
  if (!withTime) return date;
  return date + Format(u"T%02d:%02d:%02d.%03d", time.hour, time.minute, time.second, time.milliseconds);
}

std::uint32_t CConversions::ToIPAddress(std::u16string_view text) {
  if (text.empty()) return 0;
  std::uint32_t address = 0;
  for (int left = 3; left >= 0; --left) {
    std::size_t end = 0;
    const auto number = static_cast<std::uint32_t>(ParseLong(text, end));
    // A negative number has become a large unsigned one, so this refuses it too.
    if (number > 255) RefuseRange();
    // The text must end with the fourth number and not before, which refuses both missing and
    // extra parts.
    if ((end == text.size()) != (left == 0)) throw std::invalid_argument("Invalid IP address");
    // Moves the earlier numbers up by eight bits: 1, 2, 3 and 4 give 0x01020304.
    address = address << 8 | number;
    if (left > 0) text.remove_prefix(end + 1);
  }
  return address;
}

Text CConversions::ToIPAddressString(std::uint32_t address) {
  return Format(u"%u.%u.%u.%u", address >> 24, address >> 16 & 255, address >> 8 & 255, address & 255);
}

Text CConversions::RemoveSpaces(std::u16string_view text) {
  std::u16string dense(text.substr(0, text.find(u'\0')));
  std::erase(dense, u' ');
  return dense;
}

Text CConversions::ToHexString(std::span<const std::uint8_t> bytes) {
  const auto digit = [](char16_t value) { return static_cast<char16_t>(value + (value < 10 ? u'0' : u'A' - 10)); };
  return Text::Make(bytes.size() * 2, [&](char16_t* text) {
    for (const std::uint8_t byte : bytes) {
      *text++ = digit(byte >> 4);
      *text++ = digit(byte & 15);
    }
    return bytes.size() * 2;
  });
}

std::vector<std::uint8_t> CConversions::to_byte_array(std::u16string_view hex, bool removeSpaces) {
  std::u16string dense;
  if (removeSpaces) {
    std::copy_if(hex.begin(), hex.end(), std::back_inserter(dense), [](char16_t c) { return c != u' '; });
    hex = dense;
  }
  if (hex.size() % 2 != 0) throw std::invalid_argument("Invalid argument at CConversions::to_byte_array");
  std::vector<std::uint8_t> bytes(hex.size() / 2);
  // Whole images pass through here: no branch, so that the compiler can convert many digits at once.
  char16_t hasOthers = 0;
  const auto value = [&hasOthers](char16_t c) {
    // Unsigned wrap-around lets one comparison cover both ends, as a character below '0' becomes a
    // huge digit. For 'b' digit is 50 and letter 1, which gives 11.
    const char16_t digit = c - u'0', letter = (c | 32) - u'a';
    hasOthers |= (digit > 9) & (letter > 5);
    return static_cast<std::uint8_t>(digit <= 9 ? digit : letter + 10);
  };
  const char16_t* next = hex.data();
  for (std::uint8_t& byte : bytes) {
    byte = static_cast<std::uint8_t>(value(next[0]) << 4 | value(next[1]));
    next += 2;
  }
  // Tested once after the loop; bytes made from bad digits are dropped with the exception.
  if (hasOthers) RefuseFormat();
  return bytes;
}
