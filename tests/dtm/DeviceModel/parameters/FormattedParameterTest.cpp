#include <gmock/gmock.h>

#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/parameters/StringParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"

namespace {

class FormattedParameterTest : public testing::Test {
 protected:
  FormattedParameterTest() {
    GetLanguageSupport().SetText(u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED", u"length %d");
    GetLanguageSupport().SetText(u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_MISMATCH", u"%d digits");
    GetLanguageSupport().SetText(u"PARAMETER_INVALID_INPUT_FORMAT", u"write {0}");
  }
  ~FormattedParameterTest() override { GetLanguageSupport().Clear(); }

  CPrimitiveParameter& Add(EValueType type, std::uint32_t length = 0) {
    return *factory.Create(store.GetParameterCount() + 1, u"", type, length);
  }
  CPrimitiveParameter& Add(EValueType type, ETimeKind kind) {
    CPrimitiveParameter& parameter = Add(type);
    parameter.EditOptions().timeKind = kind;
    return parameter;
  }
  /// Types the text and returns what then shows; for a refused text the message, and checks that nothing changed.
  static Text Type(CPrimitiveParameter& parameter, const Text& text) {
    const Text before = Bytes(parameter);
    Text message;
    if (parameter.SetFromEngineeringValue(text, message)) return parameter.GetEngineeringValue();
    EXPECT_EQ(Bytes(parameter), before) << text;
    return message;
  }
  static Text Show(CPrimitiveParameter& parameter, const Text& bytes) {
    parameter.SetRawValue(CConversions::to_byte_array(bytes));
    return parameter.GetEngineeringValue();
  }
  static Text Bytes(const CPrimitiveParameter& parameter) { return CConversions::ToHexString(parameter.GetRawValue()); }

  CVirtualMemory store{nullptr, u"", true};
  CParameterFactory factory{store, nullptr};
};

TEST_F(FormattedParameterTest, TextsTakeWhatTheyCanHoldAndShowAgain) {
  struct {
    EValueType type;
    std::uint32_t length;
    const char16_t* text;
    const char16_t* result;
  } const cases[] = {
      {EPackedAscii, 8, u"TAG 1", u"TAG 1"},
      {EPackedAscii, 8, u"_____ ?@", u"_____ ?@"},
      {EPackedAscii, 8, u"TAG 12345", u"length 8"},
      {EPackedAscii, 8, u"abc", u"##EDMERROR_INVALID_PACKED_ASCII_STRING"},
      {EAscii, 3, u"\u00E4b", u"\u00E4b"},
      {EAscii, 3, u"abcd", u"length 3"},
      {EAscii, 3, u"\u0141", u"##EDMERROR_INVALID_ASCII_STRING"},  // its low byte is an A
      {EAscii, 3, u"\u00FF", u"##EDMERROR_INVALID_ASCII_STRING"},  // would not show
      {EFFVisible, 4, u" ~", u" ~"},
      {EFFVisible, 4, u"abcde", u"length 4"},
      {EFFVisible, 4, u"\t", u"##FF_VISIBLE_STRING_PARAMETER_INVALID_FORMAT"},
      {EFFVisible, 4, u"\u0141", u"##FF_VISIBLE_STRING_PARAMETER_INVALID_FORMAT"},
      {EBitString, 16, u"0000000100000010", u"0000000100000010"},
      {EBitString, 16, u"010", u"16 digits"},
      {EBitString, 16, u"0000000200000010", u"##EDMERROR_INVALID_BIT_STRING_FORMAT"},
      {EBitString, 8, u"0000000\u0131", u"##EDMERROR_INVALID_BIT_STRING_FORMAT"},
      {EOctetString, 2, u"0a1b", u"0A1B"},
      {EOctetString, 2, u"0a1", u"4 digits"},
      {EOctetString, 2, u"0a1g", u"##FF_OCTET_PARAMETER_INVALID_FORMAT"},
  };
  for (const auto& c : cases) EXPECT_EQ(Type(Add(c.type, c.length), c.text), c.result);
}

TEST_F(FormattedParameterTest, TextsShowWhatTheDeviceSends) {
  EXPECT_EQ(Show(Add(EPackedAscii, 8), u"5011E0C60820"), u"TAG 1");
  EXPECT_EQ(Show(Add(EAscii, 5), u"41FF420043"), u"AB") << "a text ends at its first zero";
  EXPECT_EQ(Show(Add(EFFVisible, 4), u"41E44220"), u"A\u00E4B ");
  EXPECT_THROW(Add(EPackedAscii, 6), std::range_error);
  EXPECT_EQ(static_cast<CStringParameter&>(Add(EPackedAscii, 8)).GetLength(), 8u);
  EXPECT_EQ(static_cast<CStringParameter&>(Add(EOctetString, 8)).GetLength(), 8u);
  EXPECT_EQ(factory.Create(100, u"", EOctetString, 1)->GetOptions().unit, u"hex");
}

TEST_F(FormattedParameterTest, TextsStartWithTheirDefault) {
  CPrimitiveParameter& text = Add(EFFVisible, 4);
  text.EditOptions().defaultText = u"new";
  text.ApplyDefaultValue();
  EXPECT_EQ(text.GetEngineeringValue(), u"new");
  text.EditOptions().defaultText = u"renew";
  EXPECT_THROW(text.ApplyDefaultValue(), std::invalid_argument);
  CPrimitiveParameter& bits = Add(EBitString, 8);
  Type(bits, u"11111111");
  bits.ApplyDefaultValue();
  EXPECT_EQ(bits.GetEngineeringValue(), u"00000000");
}

TEST_F(FormattedParameterTest, TimesTakeRealDatesAndTimesOnly) {
  const Text time = u"##TIMEPARAMETER_INVALID_TIME_FORMAT";
  const Text value = u"write yyyy-mm-dd hh:mm:ss.mmm";
  struct {
    EValueType type;
    ETimeKind kind;
    const char16_t* text;
    Text result;
  } const cases[] = {
      {ETime, ETimeKind::DateAndTime, u"2010-7-1 1:2:3.4", u"2010-07-01 01:02:03.004"},
      {ETime, ETimeKind::DateAndTime, u"2163-06-06 23:59:59.999", u"2163-06-06 23:59:59.999"},
      {ETime, ETimeKind::DateAndTime, u"2163-06-07 00:00:00.000", time},  // more days than two bytes hold
      {ETime, ETimeKind::DateAndTime, u"1983-12-31 23:59:59.999", time},
      {ETime, ETimeKind::DateAndTime, u"2011-02-29 10:00:00.000", time},
      {ETime, ETimeKind::DateAndTime, u"2011-02-28", time},
      {ETime, ETimeKind::Clock, u"12:30:00.5", u"12:30:00.005"},
      {ETime, ETimeKind::Clock, u"24:00:00.000", time},
      {ETime, ETimeKind::Clock, u"12:30", time},
      {ETime, ETimeKind::DaysAndClock, u"3Days-01:02:03.004", u"3Days-01:02:03.004"},
      {ETime, ETimeKind::DaysAndClock, u"70000Days-00:00:00.000", time},
      {ETime, ETimeKind::DaysAndClock, u"-1Days-00:00:00.000", time},
      {EFFDuration, {}, u"86400000-0", u"86400000-0"},
      {EFFDuration, {}, u"5000", u"##PARAMETER_INVALID_VALUE"},
      {EFFDuration, {}, u"5000-65536", u"##PARAMETER_INVALID_VALUE"},
      {EFFDuration, {}, u"3000000000-1", u"##PARAMETER_INVALID_VALUE"},
      {EFFTimeValue, {}, u"2000-02-29 23:59:59.999", u"2000-02-29 23:59:59.999"},
      {EFFTimeValue, {}, u"2000-03-01 00:00:00.000", u"2000-03-01 00:00:00.000"},
      {EFFTimeValue, {}, u"9999-12-31 00:00:00.000", u"9999-12-31 00:00:00.000"},
      {EFFTimeValue, {}, u"1971-12-31 23:59:59.999", value},
      {EFFTimeValue, {}, u"2100-02-29 00:00:00.000", value},
      {EFFTimeValue, {}, u"2000-01-01 00:00:00.1000x", u"2000-01-01 00:00:00.100"},
      {EFFTimeValue, {}, u"2000-01-01 00:60:00.000", value},
  };
  for (const auto& c : cases) EXPECT_EQ(Type(Add(c.type, c.kind), c.text), c.result);
}

TEST_F(FormattedParameterTest, TimesShowWhateverTheDeviceSends) {
  EXPECT_EQ(Show(Add(ETime, ETimeKind::Clock), u"804A5D050000"), u"25:00:00.000");
  EXPECT_EQ(Show(Add(ETime), u"804A5D050000"), u"1984-01-02 01:00:00.000");
  EXPECT_EQ(Show(Add(EFFDuration), u"FBFFFFFF0300"), u"-5-3");
  CPrimitiveParameter& value = Add(EFFTimeValue);
  EXPECT_EQ(Show(value, u"FFFFFFFFFFFFFFFF"), u"1971-12-31 23:59:59.999");
  EXPECT_EQ(Show(value, u"FFFFFFFFFFFFFF7F"), u"9135629-01-06 23:28:31.743");
  EXPECT_EQ(Show(value, u"3F00000000000000"), u"1972-01-01 00:00:00.001");
  Type(value, u"1972-01-01 00:00:00.001");
  EXPECT_EQ(Bytes(value), u"3F00000000000000") << "the text that shows keeps the parts of a millisecond";
  EXPECT_EQ(Show(Add(EFFDateAndTime), u"FFFF3F1F1F3F33"), u"1951-63-31 31:63:65.535 0 0");
  EXPECT_EQ(Show(Add(EFFDateAndTime), u"0000C0E0E0C0B2"), u"2050-00-00 00:00:00.000 7 1");
}

TEST_F(FormattedParameterTest, ADateSaysWhichOfItsNumbersIsWrong) {
  const std::pair<const char16_t*, const char16_t*> cases[] = {
      {u"2010-06-15 13:45:30.250 3", u"##DATETIME_PARAMETER_INVALID_FORMAT"},
      {u"2051-01-01 00:00:00.000 1 0", u"##FF_DATETIME_PARAMETER_INVALID_FORMAT_YEAR"},
      {u"2010-13-15 00:00:00.000 1 0", u"##DATETIME_PARAMETER_INVALID_FORMAT_MONTH"},
      {u"2010-06-32 00:00:00.000 1 0", u"##DATETIME_PARAMETER_INVALID_FORMAT_DAYOFMONTH"},
      {u"2010-06-15 24:00:00.000 1 0", u"##DATETIME_PARAMETER_INVALID_FORMAT_HOUR"},
      {u"2010-06-15 00:60:00.000 1 0", u"##DATETIME_PARAMETER_INVALID_FORMAT_MINUTE"},
      {u"2010-06-15 00:00:60.000 1 0", u"##FF_DATETIME_PARAMETER_INVALID_FORMAT_SECOND"},
      {u"2010-06-15 00:00:00.-10 1 0", u"##DATETIME_PARAMETER_INVALID_FORMAT_MILLISECOND"},
      {u"2010-06-15 00:00:00.000 0 0", u"##DATETIME_PARAMETER_INVALID_FORMAT_DAYOFWEEK"},
      {u"2010-06-15 00:00:00.000 1 2", u"##DATETIME_PARAMETER_INVALID_FORMAT_SU"},
      {u"2011-02-29 00:00:00.000 1 0", u"##DATETIME_PARAMETER_INVALID_FORMAT_DAYOFMONTH"},
  };
  for (const auto& [text, message] : cases) EXPECT_EQ(Type(Add(EFFDateAndTime), text), message);
}

class FFValueArrayTest : public FormattedParameterTest {
 protected:
  CFFValueArray& AddArray(std::uint16_t count) {
    return factory.CreateValueArray(1000, u"", Add(EUInt16).GetParameterId(), count);
  }
};

TEST_F(FFValueArrayTest, TakesAllElementsOfATextOrNone) {
  CFFValueArray& array = AddArray(3);
  array.SetValueValid(false);
  EXPECT_EQ(Show(array, u"010203040506"), u"010203040506");
  EXPECT_TRUE(array.IsValueValid());
  EXPECT_EQ(Type(array, u"2;0:0a0b;2:FFFF;"), u"0A0B0304FFFF");
  EXPECT_EQ(Type(array, u"0;"), u"0A0B0304FFFF");
  for (const char16_t* text : {u"", u"-1;", u"x;", u"1;0:0102", u"1;0;0102;", u"2;0:0102;", u"1;0:010203;",
                               u"1;x:0102;", u"1;0:01x2;", u"2;0:0102;3:0102;", u"1;-1:0102;", u"4294967295;0:0102;"}) {
    EXPECT_EQ(Type(array, text), u"Invalid value string!") << Text(text);
  }
}

TEST_F(FFValueArrayTest, GivesAccessToSingleElements) {
  CFFValueArray& array = AddArray(2);
  const std::uint8_t bytes[] = {1, 2, 3};
  array.SetElement(1, std::span(bytes).first(2), u"second");
  EXPECT_EQ(array.GetElementAsHex(1), u"0102");
  EXPECT_EQ(array.GetElementDescription(1), u"second");
  EXPECT_EQ(array.GetEngineeringValue(), u"00000102");
  EXPECT_ANY_THROW(array.SetElement(1, bytes));
  EXPECT_ANY_THROW(array.SetElement(2, std::span(bytes).first(2)));
  EXPECT_ANY_THROW(array.GetElementAsHex(2));
  EXPECT_ANY_THROW(array.GetElementDescription(2));
  EXPECT_ANY_THROW(factory.CreateValueArray(1001, u"", 5000, 1)) << "without an element parameter";
}

TEST_F(FFValueArrayTest, ARequestNamesAnElement) {
  const CWriteSingleArrayElementDTMHelper request(u"<WriteSingleArrayElement arrayID='68194304' elementIndex='3'/>");
  EXPECT_EQ(request.arrayId, 68194304u);
  EXPECT_EQ(request.elementIndex, 3);
  EXPECT_EQ(CWriteSingleArrayElementDTMHelper(u"<Other arrayID='1'/>").arrayId, 0u);
  EXPECT_ANY_THROW(CWriteSingleArrayElementDTMHelper(u"<WriteSingleArrayElement arrayID='1' elementIndex='65536'/>"));
}

}  // namespace
