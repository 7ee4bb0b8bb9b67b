/*
 * Checks which typed characters a number field lets in, given the type and the format of its
 * parameter. The first test types whole texts at the end, one character at a time; the second puts
 * single characters elsewhere or over a selection.
 */
#include <gtest/gtest.h>

#include "ui/deviceviews/NumberEntry.h"

namespace {

TEST(NumberEntry, LetsThroughWhatKeepsTheTextANumberOfItsType) {
  const struct {
    const char16_t *type, *format, *typed, *left;
  } kCases[] = {
      {u"EUInt8", u"", u"2559", u"255"},
      {u"EUInt8", u"", u"256", u"25"},
      {u"EUInt8", u"", u"-0255", u"025"},
      {u"EUInt16", u"", u"1.5 x", u"15"},
      {u"EInt16", u"", u"-32769", u"-3276"},
      {u"EInt16", u"", u"-32768", u"-32768"},
      {u"EInt32", u"", u"-2147483648", u"-214748364"},
      {u"EInt32", u"", u"-2147483647", u"-2147483647"},
      {u"EFloat", u"", u".1ee-5", u"1e-5"},
      {u"EFloat", u"", u"4e38", u"4e3"},
      {u"EFloat", u"", u"1.2.3x", u"1.23"},
      {u"EFloat", u"%3.1f", u"1234.56", u"123.5"},
      {u"EUInt8", u"%5d", u"00256", u"0025"},
      {u"EUInt16", u"%4X", u"FfGFF0", u"FfFF"},
      {u"EUInt8", u"%4X", u"100", u"10"},
      {u"EUInt8", u"%u", u"0001", u"000"},
      {u"euint8", u"", u"1234.5x", u"1234.5"},
  };
  // Refused characters are skipped and typing goes on. For EUInt8, "-0255" loses the minus, grows
  // to "025", and stops there because a fourth character is too many. With "%5d" there is room for
  // "0025", but the 6 would make 256 and is refused. "%3.1f" allows three digits before the point
  // and one after it.
  for (const auto& c : kCases) {
    const CNumberEntry entry(c.type, c.format);
    Text text;
    for (const char16_t character : Text(c.typed)) {
      const int end = static_cast<int>(text.size());
      if (entry.Accepts(text, {end, end}, character)) text += Text(1, character);
    }
    EXPECT_EQ(text, Text(c.left)) << Text(c.type) << " " << Text(c.format) << " " << Text(c.typed);
  }
}

TEST(NumberEntry, JudgesTheCharacterWhereItGoes) {
  EXPECT_TRUE(CNumberEntry(u"EFloat").Accepts(u"5", {0, 0}, u'.'));
  // The character replaces the selection before the text is judged: 4 over the middle digit gives
  // 245, which fits a byte, while 3 over the first gives 355.
  const CNumberEntry byte(u"EUInt8");
  EXPECT_TRUE(byte.Accepts(u"255", {1, 2}, u'4'));
  EXPECT_FALSE(byte.Accepts(u"255", {0, 1}, u'3'));
}

}  // namespace
