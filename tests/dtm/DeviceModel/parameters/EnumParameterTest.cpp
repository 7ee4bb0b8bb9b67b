#include <gtest/gtest.h>

#include "dtm/DeviceModel/parameters/EnumParameter.h"
#include "dtm/DeviceModel/parameters/FmsBooleanParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"

namespace {

class EnumParameterTest : public testing::Test {
 protected:
  template <class Parameter>
  Parameter& Add(EValueType type, std::vector<CPossibleEnumValue> values = {}) {
    Parameter& parameter = store.AddParameter(std::make_unique<Parameter>(store.GetParameterCount(), u"", store, type));
    parameter.EditOptions().possibleValues = std::move(values);
    return parameter;
  }
  /// The message of a refused text, "" for an accepted one.
  static Text Refusal(CPrimitiveParameter& parameter, const Text& text) {
    Text message;
    const Text before = parameter.GetEngineeringValue();
    if (parameter.SetFromEngineeringValue(text, message)) return {};
    EXPECT_EQ(parameter.GetEngineeringValue(), before);
    return message;
  }

  CVirtualMemory store{nullptr, u"", true};
};

const std::vector<CPossibleEnumValue> kValues = {{3, u"three", u"help3"}, {1, u"one", u"help1"}, {1, u"uno", u""}};

TEST_F(EnumParameterTest, AnEnumerationTakesItsPossibleValuesOnly) {
  auto& parameter = Add<CEnumParameter>(EEnum8, kValues);
  EXPECT_EQ(parameter.GetCurrentValueDescription(), u"UNKNOWN_VALUE");
  EXPECT_EQ(parameter.GetCurrentValueIndex(), 0u);
  EXPECT_EQ(Refusal(parameter, u"1"), u"");
  EXPECT_EQ(parameter.GetEngineeringValue(), u"1");
  EXPECT_EQ(parameter.GetCurrentValueDescription(), u"one");
  EXPECT_EQ(parameter.GetValueHelp(3), u"help3");
  EXPECT_EQ(parameter.GetCurrentValueIndex(), 1u);
  EXPECT_EQ(Refusal(parameter, u""), u"##ENUMPARAMETER_EMPTY_STRING");
  EXPECT_EQ(Refusal(parameter, u"2"), u"##ENUMPARAMETER_VALUE_NOT_DEFINED");
  for (const char16_t* text : {u"256", u"257", u"-1", u"one", u"4294967297"}) {
    EXPECT_EQ(Refusal(parameter, text), u"##ENUMPARAMETER_INVALID_VALUE") << Text(text);
  }
}

TEST_F(EnumParameterTest, ABitEnumerationTakesEveryPatternOfItsWidth) {
  auto& parameter =
      Add<CBitEnumParameter>(EBitEnum16, {{0x80, u"high", u""}, {0x40, u"low", u""}, {0x80, u"again", u""}});
  EXPECT_EQ(Refusal(parameter, u"65535"), u"");
  EXPECT_EQ(Refusal(parameter, u"65536"), u"##ENUMPARAMETER_INVALID_VALUE");
  EXPECT_EQ(parameter.GetValueDescription(0x80), u"high");
  EXPECT_EQ(parameter.GetValueDescription(0xC0), u"UNKNOWN_VALUE");
}

TEST_F(EnumParameterTest, StartsWithItsDefault) {
  auto& listed = Add<CEnumParameter>(EEnum16, kValues);
  auto& empty = Add<CEnumParameter>(EEnum24);
  auto& bits = Add<CBitEnumParameter>(EBitEnum32, kValues);
  const auto apply = [&](std::optional<double> value) {
    for (CPrimitiveParameter* parameter :
         {static_cast<CPrimitiveParameter*>(&listed), static_cast<CPrimitiveParameter*>(&empty),
          static_cast<CPrimitiveParameter*>(&bits)}) {
      parameter->EditOptions().defaultValue = value;
      parameter->ApplyDefaultValue();
    }
    return listed.GetEngineeringValue() + u" " + empty.GetEngineeringValue() + u" " + bits.GetEngineeringValue();
  };
  EXPECT_EQ(apply({}), u"3 0 0");
  EXPECT_EQ(apply(65535), u"65535 65535 65535") << "even when it is no possible value";
  listed.EditOptions().defaultValue = 65536;
  EXPECT_THROW(listed.ApplyDefaultValue(), std::range_error);
}

TEST_F(EnumParameterTest, ABooleanIsTrueForEveryNumberButZero) {
  CPrimitiveParameter& parameter = store.AddParameter(std::make_unique<CFmsBooleanParameter>(1, u"", store));
  EXPECT_EQ(parameter.GetEngineeringValue(), u"false");
  EXPECT_EQ(Refusal(parameter, u"7"), u"");
  EXPECT_EQ(parameter.GetEngineeringValue(), u"true");
  EXPECT_EQ(parameter.GetRawValue()[0], 7);
  for (const char16_t* text : {u"true", u"256", u""}) {
    EXPECT_EQ(Refusal(parameter, text), u"##EDMERROR_INVALID_NUMBER_FORMAT");
  }
  parameter.ApplyDefaultValue();
  EXPECT_EQ(parameter.GetEngineeringValue(), u"false");
}

}  // namespace
