/*
 * Reads the limits that a declaration sets on a text and tests values against them. The
 * constructor collects the type name, the lengths and the listed values; Accepts applies the
 * lengths first, then picks one test by the type name. Numbers must be used up whole by the
 * parser, and dates and times are matched piece by piece against digit patterns.
 */
#include "platform/xml/SimpleType.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// The lower bound is signed and the upper unsigned, so that one row type can hold both the lowest
// i8 and the highest ui8.
struct WholeType {
  const char16_t* name;
  std::int64_t min;
  std::uint64_t max;
};
constexpr WholeType kWholeTypes[] = {
    {u"i1", INT8_MIN, INT8_MAX},   {u"i2", INT16_MIN, INT16_MAX},  {u"i4", INT32_MIN, INT32_MAX},
    {u"i8", INT64_MIN, INT64_MAX}, {u"int", INT64_MIN, INT64_MAX}, {u"ui1", 0, UINT8_MAX},
    {u"ui2", 0, UINT16_MAX},       {u"ui4", 0, UINT32_MAX},        {u"ui8", 0, UINT64_MAX},
};
constexpr const char16_t* kRealTypes[] = {u"number", u"float", u"r4", u"r8", u"fixed.14.4"};

bool IsDigit(char16_t c) { return c >= u'0' && c <= u'9'; }
// Setting bit 32 turns an upper-case letter into its lower-case form, 0x41 into 0x61, so one range
// covers both.
bool IsHexDigit(char16_t c) { return IsDigit(c) || ((c | 32) >= u'a' && (c | 32) <= u'f'); }

/// Whether the whole text is one number of the type.
template <typename Number>
bool Parse(std::u16string_view text, Number& number) {
  // from_chars takes no leading plus, so one is dropped. "+-5" keeps its plus and fails; otherwise
  // it would pass as -5.
  if (text.starts_with(u'+') && !text.starts_with(u"+-")) text.remove_prefix(1);
  // Narrowing keeps the low byte, which would make U+0131 look like the digit "1". The test for
  // ASCII below rejects such text.
  const std::string digits(text.begin(), text.end());
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  // The end must be reached as well: "12x" reads as 12 but stops at the x. A number too large for
  // the type sets the error.
  return error == std::errc() && end == digits.data() + digits.size() &&
         std::all_of(text.begin(), text.end(), [](char16_t c) { return c < 0x80; });
}

bool IsWhole(const WholeType& type, std::u16string_view text) {
  std::int64_t negative = 0;
  std::uint64_t positive = 0;
  // The sign chooses the bound to test. For ui1, "-1" fails against the minimum 0 and "256"
  // against the maximum 255, while "-0" passes.
  return text.starts_with(u'-') ? Parse(text, negative) && negative >= type.min
                                : Parse(text, positive) && positive <= type.max;
}

/// Takes what a pattern describes, in which "9" is any digit, from the front of the text.
bool Take(std::u16string_view& text, std::u16string_view pattern) {
  // The text stays as it was unless the whole pattern fits, so callers can try one pattern after
  // another.
  if (text.size() < pattern.size()) return false;
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    if (pattern[i] == u'9' ? !IsDigit(text[i]) : text[i] != pattern[i]) return false;
  }
  text.remove_prefix(pattern.size());
  return true;
}

/// "date", "time" or "dateTime", the last two also with ".tz" for a time zone.
bool IsMoment(std::u16string_view type, std::u16string_view text) {
  const bool hasDate = type.starts_with(u"date");
  if (hasDate && !Take(text, u"9999-99-99")) return false;
  // A "date" must end here, and a "dateTime" may, its time being optional.
  if (hasDate && (type == u"date" || text.empty())) return text.empty();
  if ((hasDate && !Take(text, u"T")) || !Take(text, u"99:99:99")) return false;
  // A point needs at least one digit behind it. In "12:00:00." it stays in the text, and the last
  // test fails.
  if (Take(text, u".9")) {
    while (Take(text, u"9")) {
    }
  }
  // The first zone that fits is taken, and none is fine too. What remains, such as a "Z" under a
  // type without ".tz", is refused by the last line.
  if (type.ends_with(u".tz")) Take(text, u"Z") || Take(text, u"+99:99") || Take(text, u"-99:99");
  return text.empty();
}

}  // namespace

XmlSimpleType::XmlSimpleType(const XmlNode& declaration) {
  for (const XmlNode& attribute : declaration.Attributes()) {
    // Prefixes are ignored, so "dt:type" is read like "type".
    const Text name = attribute.BaseName();
    const Text value = attribute.Value();
    if (name == u"type") type_ = value;
    if (name == u"minLength") Parse(value, minLength_);
    if (name == u"maxLength") Parse(value, maxLength_);
    if (name != u"values") continue;
    for (std::size_t begin = 0; begin < value.size();) {
      // Without another space the part runs to the end of the value. Double spaces give empty
      // parts, which are skipped: "a  b" yields a and b.
      const std::size_t end = std::min(value.find(u" ", begin), value.size());
      if (end > begin) values_.push_back(value.substr(begin, end - begin));
      begin = end + 1;
    }
  }
}

bool XmlSimpleType::Accepts(std::u16string_view text) const {
  // Lengths count UTF-16 units and apply whatever the type.
  if (text.size() < minLength_ || text.size() > maxLength_) return false;
  if (type_ == u"enumeration") return std::find(values_.begin(), values_.end(), text) != values_.end();
  if (type_ == u"boolean") return text == u"0" || text == u"1";
  if (type_ == u"char") return text.size() == 1;
  if (type_ == u"bin.hex") return text.size() % 2 == 0 && std::all_of(text.begin(), text.end(), IsHexDigit);
  if (type_ == u"uuid") {
    return !text.empty() &&
           std::all_of(text.begin(), text.end(), [](char16_t c) { return IsHexDigit(c) || c == u'-'; });
  }
  if (type_.starts_with(u"date") || type_.starts_with(u"time")) return IsMoment(type_, text);
  for (const WholeType& whole : kWholeTypes) {
    if (type_ == whole.name) return IsWhole(whole, text);
  }
  for (const char16_t* real : kRealTypes) {
    double value = 0;
    // from_chars also reads "inf" and "nan", which the test for a finite value keeps out.
    if (type_ == real) return Parse(text, value) && std::isfinite(value);
  }
  // With no type, or one not known here, the lengths are the only limit.
  return true;
}
