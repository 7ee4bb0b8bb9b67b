/*
 * These tests check how a numeric parameter turns typed text into the bytes of its store and back,
 * and how it reports values it refuses or doubts. A fixture creates parameters in a memory store,
 * and the tests then change their options in place, so one parameter can be judged under several
 * descriptions. Typed text goes through SetFromEngineeringValue, stored bytes are compared as hex,
 * and CheckValidity tells afterwards what is wrong with the current state. The last test needs no
 * store and checks the number templates alone. Message texts live in a global language table,
 * which the fixture fills before a test and empties after it.
 */
#include <gmock/gmock.h>

#include <limits>

#include "dtm/DeviceModel/parameters/NumericParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"

namespace {

class NumericParameterTest : public testing::Test {
 protected:
  // The templates take the two bounds of a range. Entry errors and measured values get different
  // wording, so a test can tell from the message which of the two was chosen.
  NumericParameterTest() {
    GetLanguageSupport().SetText(u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE", u"%g to %g");
    GetLanguageSupport().SetText(u"MEASURED_VALUE_OUT_OF_RANGE", u"not in %g to %g");
    GetLanguageSupport().SetText(u"EDMERROR_INVALID_NUMBER_FORMAT", u"no number");
  }
  ~NumericParameterTest() override { GetLanguageSupport().Clear(); }

  // The current parameter count serves as the id, so repeated calls within one test do not
  // collide. The store takes ownership and the caller gets a reference to work with.
  CNumericParameter& Add(EValueType type, std::vector<CNumericRange> ranges = {}) {
    CNumericParameter& parameter =
        store.AddParameter(std::make_unique<CNumericParameter>(store.GetParameterCount(), u"", store, type));
    parameter.EditOptions().ranges = std::move(ranges);
    return parameter;
  }
  static Text Bytes(const CPrimitiveParameter& parameter) { return CConversions::ToHexString(parameter.GetRawValue()); }

  CVirtualMemory store{nullptr, u"", true};
  Text message;
};

TEST_F(NumericParameterTest, TakesWhatItsTypeHoldsAndRefusesTheRest) {
  // The bytes are in little-endian order: 60000 is 0xEA60 and is stored as 60 EA. Halves round
  // away from zero, so 254.5 becomes 255 and -2.5 becomes -3, which is FD FF as a 16-bit two's
  // complement. The rows around each integer limit pair a value that just fits with one that does
  // not, such as -128 and -129.
  struct {
    EValueType type;
    const char16_t* text;
    const char16_t* bytes;
    const char16_t* shown;  // empty when refused: the bytes are those from before
  } const cases[] = {
      {EUInt8, u"255", u"FF", u"255"},
      {EUInt8, u"254.5", u"FF", u"255"},
      {EUInt8, u"300", u"01", u""},
      {EUInt8, u"-1", u"01", u""},
      {EUInt16, u"60000", u"60EA", u"60000"},
      {EUInt16, u"65536", u"0100", u""},
      {EUInt24, u"16777215", u"FFFFFF", u"16777215"},
      {EUInt24, u"20000000", u"010000", u""},
      {EUInt32, u"4294967295", u"FFFFFFFF", u"4294967295"},
      {EUInt32, u"4294967296", u"01000000", u""},
      {EInt8, u"-128", u"80", u"-128"},
      {EInt8, u"-129", u"01", u""},
      {EInt16, u"-2.5", u"FDFF", u"-3"},
      {EInt16, u"40000", u"0100", u""},
      {EInt24, u"-8388608", u"000080", u"-8388608"},
      {EInt24, u"8388608", u"010000", u""},
      {EInt32, u"-70000", u"90EEFEFF", u"-70000"},
      {EInt32, u"2147483648", u"01000000", u""},
      {EFloat, u"25.5", u"0000CC41", u"25.50"},
      {EFloat, u"4e38", u"0000803F", u""},
      {EDouble, u"-0.001", u"FCA9F1D24D6250BF", u"0.00"},
      {EDouble, u"2500000000", u"000000205FA0E241", u"2.5E+09"},
  };
  for (const auto& c : cases) {
    CNumericParameter& parameter = Add(c.type);
    // The value 1 is set first so that a refusal can be recognised: the bytes must still be those
    // of 1, for example 0100 for a 16-bit type or 0000803F for a float.
    parameter.GetValueWrapper().SetInt64(1);
    EXPECT_EQ(parameter.SetFromEngineeringValue(c.text, message), *c.shown != 0) << Text(c.text);
    EXPECT_EQ(Bytes(parameter), c.bytes) << Text(c.text);
    EXPECT_EQ(parameter.GetEngineeringValue(), *c.shown ? c.shown : c.type == EFloat ? u"1.00" : u"1") << Text(c.text);
  }
  // The last refused row is the float 4e38. The two double rows after it succeed and leave the
  // message as it was, so its text can still be checked here.
  EXPECT_EQ(message, u"-3.40282e+38 to 3.40282e+38") << "the type's limits, as there is no range";
}

TEST_F(NumericParameterTest, StoresButReportsAValueOutsideItsRanges) {
  // The value 15 fits the type but lies in the gap between the two ranges. Unlike a value beyond
  // the type's limits it is stored, and the message names the first range.
  CNumericParameter& parameter = Add(EUInt8, {{0, 10}, {20, 30}});
  EXPECT_FALSE(parameter.SetFromEngineeringValue(u"15", message));
  EXPECT_EQ(message, u"0 to 10");
  EXPECT_EQ(parameter.GetEngineeringValue(), u"15");
  // Emptied so that the next expectation proves that CheckValidity wrote the text itself.
  message = {};
  EXPECT_FALSE(parameter.CheckValidity(message));
  EXPECT_EQ(message, u"0 to 10");
  parameter.EditOptions().handling = ParameterHandlingRead;
  EXPECT_FALSE(parameter.CheckValidity(message));
  EXPECT_EQ(message, u"not in 0 to 10") << "nobody can enter another";
  parameter.EditOptions().handling = ParameterHandlingBoth;
  // The typed number is judged before rounding: 30.4 exceeds 30 although the stored 30 is inside
  // the range.
  EXPECT_FALSE(parameter.SetFromEngineeringValue(u"30.4", message)) << "stored as 30, but typed beyond the range";
  EXPECT_TRUE(parameter.SetFromEngineeringValue(u"30", message));
  // The bounds have a small tolerance. An excess of 0.000009 passes on either side, while 0.00002
  // does not.
  for (const auto& [raw, inside] : {std::pair(10.000009, true), {-0.000009, true}, {10.00002, false}, {15, false}}) {
    EXPECT_EQ(parameter.IsInRange(raw), inside) << raw;
  }
}

// A text that cannot be parsed leaves the stored 7 alone, but the parameter stays invalid until a
// good text arrives. Without that memory CheckValidity would pass, since 7 itself is fine.
TEST_F(NumericParameterTest, RemembersATextThatWasNoNumber) {
  CNumericParameter& parameter = Add(EUInt8);
  parameter.GetValueWrapper().SetInt64(7);
  EXPECT_FALSE(parameter.SetFromEngineeringValue(u"abc", message));
  EXPECT_EQ(parameter.GetEngineeringValue(), u"7");
  message = {};
  EXPECT_FALSE(parameter.CheckValidity(message));
  EXPECT_EQ(message, u"no number");
  EXPECT_TRUE(parameter.SetFromEngineeringValue(u"12", message));
  EXPECT_TRUE(parameter.CheckValidity(message));
  // A linked check can reject a value that passes the parameter's own checks, and its text becomes
  // the message. It runs here on the valid 12.
  parameter.EditLinks().validityCheck = [](const CPrimitiveParameter& checked, Text& why) {
    why = u"not " + checked.GetEngineeringValue();
    return false;
  };
  EXPECT_FALSE(parameter.CheckValidity(message));
  EXPECT_EQ(message, u"not 12");
}

TEST_F(NumericParameterTest, ForgetsSuchATextWithTheEditAndWithANewValue) {
  CNumericParameter& parameter = Add(EUInt8);
  store.BeginEdit();
  // A fresh parameter holds 0, so writing this byte changes nothing. The same goes for SetBuffer,
  // which gets the store's own buffer back. What clears the remembered text is therefore the write
  // itself and not a different value.
  const std::uint8_t same[] = {0};
  const std::function<void()> ends[] = {[&] { store.CancelEdit(); }, [&] { store.ApplyEdit(); },
                                        [&] { store.SetBuffer(store.GetBuffer(false), true); },
                                        [&] { store.SetParameterRawValue(parameter.GetParameterId(), same); }};
  for (const auto& end : ends) {
    parameter.SetFromEngineeringValue(u"abc", message);
    EXPECT_FALSE(parameter.CheckValidity(message));
    end();
    // The loop variable is a reference into the array, so the pointer difference gives the index
    // of the ending that failed.
    EXPECT_TRUE(parameter.CheckValidity(message)) << "the value itself was always good: " << &end - ends;
  }
}

// The offset is added to the raw value before scaling: (95 + 5) * 0.1 = 10. Going back, 10 / 0.1 -
// 5 = 95. The range is given in raw units, so its upper bound 200 is shown as 20, while the
// default value is an engineering value: 5 / 0.1 - 5 = 45.
TEST_F(NumericParameterTest, ScalesBetweenRawAndEngineeringValue) {
  CNumericParameter& parameter = Add(EUInt16, {{0, 200}});
  parameter.EditOptions().scalingFactor = 0.1;
  parameter.EditOptions().offset = 5;
  EXPECT_TRUE(parameter.SetFromEngineeringValue(u"10", message));
  EXPECT_EQ(parameter.GetValueWrapper().GetInt64(), 95);
  EXPECT_EQ(parameter.GetEngineeringValue(), u"10");
  EXPECT_EQ(parameter.GetMaximumText(), u"20");
  parameter.EditOptions().defaultValue = 5;
  parameter.ApplyDefaultValue();
  EXPECT_EQ(parameter.GetValueWrapper().GetInt64(), 45);
}

TEST_F(NumericParameterTest, ShowsWhatIsNoNumberBySigns) {
  using Limits = std::numeric_limits<float>;
  CNumericParameter& parameter = Add(EFloat);
  for (const auto& [value, shown] :
       {std::pair(Limits::quiet_NaN(), u"-/-"), {Limits::infinity(), u">>>"}, {-Limits::infinity(), u"<<<"}}) {
    // The bytes of the float are passed on unchanged, since a text could not express these values.
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(&value);
    parameter.SetRawValue({bytes, sizeof(value)});
    EXPECT_EQ(parameter.GetEngineeringValue(), shown);
    parameter.EditOptions().handling = ParameterHandlingBoth;
    EXPECT_FALSE(parameter.CheckValidity(message));
    EXPECT_EQ(message, u"-3.40282e+38 to 3.40282e+38");
    parameter.EditOptions().handling = ParameterHandlingRead;
    EXPECT_FALSE(parameter.CheckValidity(message));
    // The fixture sets no text for this key, so the key itself appears behind the prefix for
    // missing texts.
    EXPECT_EQ(message, u"##MEASURED_VALUE_IS_NO_NUMBER");
  }
}

TEST_F(NumericParameterTest, NamesItsBoundsAndFormat) {
  // The first range has no minimum, so the type's lower limit stands in for it.
  CNumericParameter& open = Add(EInt16, {{.maximum = 5}, {7, 9}});
  EXPECT_EQ(open.GetMinimumText(), u"-32768");
  EXPECT_EQ(open.GetMaximumText(), u"5");
  EXPECT_EQ(open.GetMinimumText(1), u"7");
  EXPECT_EQ(open.GetDisplayFormat(), u"%d");
  // True needs a range that covers the whole type. Having no range does not count, and neither
  // does one that ends a single step early, at 8388606 instead of 8388607.
  EXPECT_FALSE(open.HasTypeRange());
  EXPECT_FALSE(Add(EInt24).HasTypeRange());
  EXPECT_FALSE(Add(EInt24, {{-8388608, 8388606}}).HasTypeRange());
  EXPECT_TRUE(Add(EInt24, {{-8388608, 8388607}}).HasTypeRange());
  EXPECT_EQ(Add(EFloat).GetMinimumText(), u"-3.4028234663852886e+38");
  EXPECT_EQ(Add(EFloat).GetDisplayFormat(), u"");
}

TEST(NumberFormat, ShowsNumbersAsTheTemplateSays) {
  // Each row is formatted twice, as an integer and as a floating value. Without a template the
  // integer form cuts off decimals, so -3.7 gives -3, and the floating form shows two. A result
  // that rounds to zero loses its minus sign. Hex output is lower case and shows -1 as 32 bits,
  // and a template without a number placeholder, such as %s, comes back unchanged.
  struct {
    const char16_t* format;
    double value;
    const char16_t* whole;
    const char16_t* real;
  } const cases[] = {
      {u"", -3.7, u"-3", u"-3.70"},
      {u"", -0.001, u"0", u"0.00"},
      {u"%5.1f", 30.44, u" 30.4", u" 30.4"},
      {u"%d", 123.46, u"123", u"123"},
      {u"%X", 255, u"ff", u"ff"},
      {u"%04x", -1, u"ffffffff", u"ffffffff"},
      {u"%u", 4294967295, u"4294967295", u"4294967295"},
      {u"%g", 12.346, u"12.346", u"12.35"},
      {u"f%d", 5, u"f5", u"f5"},
      {u"%d of %%", 5, u"5 of %", u"5 of %"},  // letters outside of the placeholder mean nothing
      {u"100%%: %.1f", 5, u"100%: 5.0", u"100%: 5.0"},
      {u"%s", 5, u"%s", u"%s"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(CNumberFormat(c.format).FormatIntegerValue(c.value), c.whole) << Text(c.format);
    EXPECT_EQ(CNumberFormat(c.format).FormatFloatingValue(c.value), c.real) << Text(c.format);
  }
}

}  // namespace
