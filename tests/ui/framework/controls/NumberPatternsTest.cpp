/*
 * Tests which texts count as a number of a given value type, edit format or both. A fresh pattern
 * gets the type first and the format second, and is then tried on texts that must match and texts
 * that must not. The form of the text is judged and not its size: 999 passes for EUInt8, which
 * takes up to three digits.
 */
#include <gtest/gtest.h>

#include "ui/framework/controls/NumberPatterns.h"

namespace {

using Texts = std::vector<Text>;

void ExpectForm(const CNumberPattern& pattern, const Texts& good, const Texts& bad) {
  for (const Text& text : good) EXPECT_TRUE(pattern.Matches(text)) << text;
  for (const Text& text : bad) EXPECT_FALSE(pattern.Matches(text)) << text;
}

TEST(NumberPatterns, ATextHasTheFormOfItsTypeOrFormat) {
  struct Case {
    Text type, format;
    Texts good, bad;
  };
  const Case cases[] = {
      {u"euint8", u"", {u""}, {u"1"}},
      {u"EUInt8", u"%u", {u"025", u"999"}, {u"", u"0255", u"-1", u"1 "}},
      {u"EInt8", u"", {u"-128", u"1280"}, {u"-", u"--1", u"-1280", u"1.0"}},
      {u"EFloat", u"", {u"1.", u"x1", u".5", u"1e-"}, {u"", u".", u"-/-", Text(41, u'1')}},
      {u"EFloat", u"%5.2f", {u"12345.67", u"", u"-.", u"1e-12"}, {u"123456", u"1.234", u"1e123", u"1e+1", u"x1"}},
      {u"EFloat", u"%.1f", {Text(50, u'1')}, {u"1.25"}},
      {u"EUInt8", u"%4d", {u"-1234"}, {u"12345", u"A"}},
      {u"EUInt16", u"%4x", {u"1a2B"}, {u"", u"G", u"12345", u"-1"}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.type + c.format);
    CNumberPattern pattern;
    pattern.SetValueType(c.type);
    pattern.SetEditFormat(c.format);
    ExpectForm(pattern, c.good, c.bad);
  }
}

// "%f" carries no numbers, so the limits 2 and 1 of the earlier format stay, and the type set last
// still admits the x. 123 has too many digits before the point, 1.23 too many after it.
TEST(NumberPatterns, LimitsOutlastALaterTypeAndAFormatWithoutNumbers) {
  CNumberPattern pattern;
  pattern.SetEditFormat(u"%2.1f");
  pattern.SetEditFormat(u"%f");
  pattern.SetValueType(u"EFloat");
  ExpectForm(pattern, {u"x12.3"}, {u"123", u"1.23"});
}

TEST(NumberPatterns, OtherFormatsAreNone) {
  for (const Text format : {u"", u"%", u"f", u"%.f", u"%.2F", u"%.2lf", u"%2.1d", u"%d ", u"%-5d"}) {
    EXPECT_FALSE(ParseEditFormat(format)) << format;
  }
}

}  // namespace
