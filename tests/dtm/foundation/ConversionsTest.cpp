/*
 * Pins down which texts the CConversions readers accept and what a refusal says. The readers
 * differ in strictness: blanks at the end pass in the 64-bit readers and fail in the narrower
 * ones, while ParseLong and ToULongNoCheck stop at the first character that does not belong to the
 * number. Try turns a value or a failure into one string, so that a table row can list both alike.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/Conversions.h"

namespace {

/// The value as text, or the failure's.
template <typename Function>
std::string Try(Function function) {
  try {
    return std::to_string(function());
  } catch (const std::exception& e) {
    // Just the message is compared, not the type of the exception.
    return e.what();
  }
}

constexpr const char* kEmpty = "Input is empty";
constexpr const char* kFormat = "Input format is not valid";
constexpr const char* kRange = "Value is out of range";

}  // namespace

TEST(Conversions, WholeNumbers) {
  using C = CConversions;
  // A minus is a format error for the unsigned reader, not a range error. 2147483648 is one above
  // the signed maximum and fits just there. Base 0 takes the base from the prefix, so 010 is octal
  // 8, but 10 in base 10.
  const struct {
    const char16_t* text;
    int base;
    std::string toLong, toUnsigned, toInt8;
  } rows[] = {
      {u"", 10, kEmpty, kEmpty, kEmpty},
      {u" 12", 10, "12", "12", "12"},
      {u"12 ", 10, kFormat, kFormat, kFormat},
      {u"-1", 10, "-1", kFormat, "-1"},
      {u" -1", 10, "-1", kFormat, "-1"},
      {u"128", 10, "128", "128", kRange},
      {u"-128", 10, "-128", kFormat, "-128"},
      {u"2147483648", 10, kRange, "2147483648", kRange},
      {u"4294967296", 10, kRange, kRange, kRange},
      {u"99999999999999999999999999", 10, kRange, kRange, kRange},
      {u"ff", 16, "255", "255", kRange},
      {u"ff", 10, kFormat, kFormat, kFormat},
      {u"0x1F", 0, "31", "31", "31"},
      {u"010", 0, "8", "8", "8"},
      {u"010", 10, "10", "10", "10"},
      {u"+", 10, kFormat, kFormat, kFormat},
  };
  for (const auto& row : rows) {
    SCOPED_TRACE(Text(row.text));
    EXPECT_EQ(Try([&] { return C::ToLong(row.text, row.base); }), row.toLong);
    EXPECT_EQ(Try([&] { return C::ToUnsignedLong(row.text, row.base); }), row.toUnsigned);
    EXPECT_EQ(Try([&] { return C::ToInt8(row.text, row.base); }), row.toInt8);
  }
}

TEST(Conversions, WideNumbers) {
  // Numbers that are too large are format errors here, not range errors as above.
  // 30000000000000000000 wraps to 11553255926290448384 in 64 bits, which is more than the
  // 3000000000000000000 before its last digit, so looking for a value that shrinks would miss the
  // overflow.
  const struct {
    const char16_t* text;
    std::string toSigned, toUnsigned;
  } rows[] = {
      {u"   ", kEmpty, kEmpty},
      {u"\t+7 ", "7", "7"},
      {u"-", "0", kFormat},
      {u"1a", kFormat, kFormat},
      {u" -9223372036854775808 ", "-9223372036854775808", kFormat},
      {u"-9223372036854775809", kFormat, kFormat},
      {u"9223372036854775808", kFormat, "9223372036854775808"},
      {u"18446744073709551615", kFormat, "18446744073709551615"},
      {u"18446744073709551616", kFormat, kFormat},
      {u"30000000000000000000", kFormat, kFormat},
  };
  for (const auto& row : rows) {
    SCOPED_TRACE(Text(row.text));
    EXPECT_EQ(Try([&] { return CConversions::ToInt64(row.text); }), row.toSigned);
    EXPECT_EQ(Try([&] { return CConversions::ToUInt64(row.text); }), row.toUnsigned);
  }
}

TEST(Conversions, RealNumbersWithoutLocale) {
  EXPECT_EQ(CConversions::ToDouble(u" +30.4"), 30.4);
  EXPECT_EQ(CConversions::ToDouble(u"-.5e1"), -5);
  // A decimal comma, names, hex digits and a blank at the end are refused, whatever the locale.
  for (const char16_t* text : {u"30,4", u"nan", u"inf", u"0x10", u"1 ", u"+-1", u"."}) {
    EXPECT_EQ(Try([&] { return CConversions::ToDouble(text); }), kFormat) << Text(text);
  }
  EXPECT_EQ(Try([] { return CConversions::ToDouble(u"1e999"); }), kRange);
  // Eighteen significant digits show the binary number nearest to 0.1.
  EXPECT_EQ(CConversions::ToString(0.1), u"0.100000000000000006");
}

TEST(Conversions, Booleans) {
  EXPECT_TRUE(CConversions::ToBool(u"true"));
  EXPECT_FALSE(CConversions::ToBool(u""));
  EXPECT_THROW(CConversions::ToBool(u"TRUE"), std::runtime_error);
  // VARIANT_TRUE is -1, and a VARIANT_BOOL of 1 does not count as true.
  EXPECT_FALSE(CConversions::ToBool(VARIANT_BOOL{1}));
  EXPECT_TRUE(CConversions::ToBool(VARIANT_TRUE));
}

TEST(Conversions, Bytes) {
  EXPECT_EQ(CConversions::ToHexString(std::vector<std::uint8_t>{0x00, 0xAB}), u"00AB");
  EXPECT_EQ(CConversions::to_byte_array(u"0A 1b", true), (std::vector<std::uint8_t>{0x0A, 0x1B}));
  EXPECT_THROW(CConversions::to_byte_array(u"0A 1b"), std::invalid_argument);
  // Slash, colon, @, backquote and g stand right beside the ranges of the hex digits. U+0141 would
  // pass for an A if it were cut to its low byte 0x41.
  for (const char16_t* text : {u" F", u"-1", u"0g", u"/0", u":0", u"@0", u"`0", u"\u01410"})
    EXPECT_THROW(CConversions::to_byte_array(text), std::runtime_error);
}

TEST(Conversions, ReadsNumbersAtTheStartOfAText) {
  // -1 wraps round to the maximum, a number that is too large stops there, and a text without a
  // number gives 0.
  for (const auto& [text, number] :
       {std::pair{u"  7x", 7u}, {u"-1", UINT32_MAX}, {u"99999999999", UINT32_MAX}, {u"", 0u}}) {
    EXPECT_EQ(CConversions::ToULongNoCheck(text), number) << Text(text);
  }
  std::size_t end = 0;
  EXPECT_EQ(CConversions::ParseLong(u" -12ab", end), -12);
  // The index behind the last character used: blank, minus, 1 and 2 make 4.
  EXPECT_EQ(end, 4u);
  EXPECT_EQ(CConversions::ParseLong(u"0x1Ag", end, 0), 26);
  EXPECT_EQ(end, 4u);
  for (const char16_t* text : {u"abc", u"-", u" ", u"99999999999"}) {
    EXPECT_THROW(CConversions::ParseLong(text, end), std::runtime_error) << Text(text);
  }
}

TEST(Conversions, ConvertsAddresses) {
  // A dash separates parts as a point does, and the first part becomes the highest byte: 192 is
  // C0, 168 is A8.
  EXPECT_EQ(CConversions::ToIPAddress(u"192.168-0.1"), 0xC0A80001u);
  EXPECT_EQ(CConversions::ToIPAddress(u""), 0u);
  EXPECT_EQ(CConversions::ToIPAddressString(0xC0A80001), u"192.168.0.1");
  for (const char16_t* text : {u"1.2.3", u"1.2.3.", u"1.2.3.4x"}) {
    EXPECT_THROW(CConversions::ToIPAddress(text), std::invalid_argument) << Text(text);
  }
  // A part that is empty, negative or above 255 fails with another exception type than a missing
  // part or a leftover.
  for (const char16_t* text : {u"1.2.3.256", u"1.-2.3.4", u"1..3.4"}) {
    EXPECT_THROW(CConversions::ToIPAddress(text), std::runtime_error) << Text(text);
  }
}

TEST(Conversions, WritesDecimalsAndTimesAndReadsOtherFlags) {
  EXPECT_EQ(CConversions::ToString(1234.5678, 2), u"1234.57");
  // This value has no positive counterpart in 64 bits, so negating it before writing would
  // overflow.
  EXPECT_EQ(CConversions::ToString(INT64_MIN), u"-9223372036854775808");
  EXPECT_EQ(CConversions::ToString(UINT64_MAX), u"18446744073709551615");
  EXPECT_EQ(CConversions::ToDateTimeString({2009, 3, 7, 14, 5, 9, 45}, true), u"2009-03-07T14:05:09.045");
  EXPECT_EQ(CConversions::RemoveSpaces(u" a\tb c"), u"a\tbc");
  EXPECT_TRUE(CConversions::ToBoolTrimmed(u"\ttrue\n"));
  EXPECT_TRUE(CConversions::ToBoolUpperCaseTrimmed(u" TRUE"));
  EXPECT_FALSE(CConversions::ToBoolUpperCase(u"FALSE"));
  EXPECT_THROW(CConversions::ToBoolUpperCase(u"true"), std::runtime_error);
}
