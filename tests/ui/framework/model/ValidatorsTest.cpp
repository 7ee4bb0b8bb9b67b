#include <gtest/gtest.h>

#include "ui/framework/model/TextProvider.h"
#include "ui/framework/model/Validators.h"

namespace {

const CTextProvider kTexts;

std::unique_ptr<IValidator> Create(const Text& control, const Text& validator, const ITextResource* texts = &kTexts,
                                   ICustomValidatorFactory* custom = nullptr) {
  const XmlDocument document = XmlDocument::Parse(u"<C " + control + u"><Validator " + validator + u"/></C>");
  return CValidatorFactory::CreateValidator(document.DocumentElement(), texts, custom);
}

TEST(Validators, JudgeAValueAndSayWhy) {
  const Text good, notWhole = u"Input is not a valid whole number", within = u"Numeric value must be within ";
  struct Case {
    Text control, validator;
    std::vector<std::pair<Text, Text>> verdicts;
  };
  const Case cases[] = {
      {u"",
       u"type='numericRange' min='-1' max='10' step='3'",
       {{u"2", u"Input value must be divisible by 3"}, {u"3", good}, {u"12", within + u"-1 and 10"}, {u"", notWhole}}},
      {u"valueType='EInt32'",
       u"type='numericRange' step='-1'",
       {{u"-9223372036854775808", good}, {u"9223372036854775808", notWhole}}},
      {u"valueType='EUInt64'",
       u"type='numericRange' min='1'",
       {{u"18446744073709551615", good}, {u"-1", notWhole}, {u"0", within + u"1 and 18446744073709551615"}}},
      {u"",
       u"type='numericRange_hex' max='0xFF' step='2'",
       {{u"ff", good}, {u"0xFF", good}, {u"100", within + u"0 and 255"}, {u"g1", notWhole}}},
      {u"", u"type='numericRange_Hexa' max='0377'", {{u"100", within + u"0 and 255"}}},
      {u"",
       u"type='numericRange_bin' max='15'",
       {{u"1111", good}, {u"10000", within + u"0 and 15"}, {u"102", notWhole}}},
      {u"editFormat='%b' valueType='EUInt64'",
       u"type='numericRange'",
       {{Text(32, u'1'), good}, {Text(33, u'1'), notWhole}}},
      {u"",
       u"type='numericRange_double' min='0' max='1'",
       {{u"1.00002", within + u"0 and 1"},
        {u"1.000005", good},
        {u"-0.00001", good},
        {u"0,5", u"Input is not a valid floating number"}}},
      {u"", u"type='numericRange_double' min='0.5'", {{u"1e308", good}, {u"0", within + u"0.5 and inf"}}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.validator);
    const auto validator = Create(c.control, c.validator), silent = Create(c.control, c.validator, nullptr);
    ASSERT_TRUE(validator && silent);
    for (const auto& [value, reason] : c.verdicts) {
      EXPECT_EQ(validator->Validate(value), reason.empty()) << value;
      EXPECT_EQ(validator->GetErrorText(), reason) << value;
      EXPECT_EQ(silent->Validate(value), reason.empty()) << value;
      EXPECT_EQ(silent->GetErrorText(), u"");
    }
  }
}

TEST(Validators, AFaultyDescriptionGivesNone) {
  EXPECT_FALSE(CValidatorFactory::CreateValidator({}, &kTexts, nullptr));
  for (const Text validator :
       {u"", u"type='NumericRange'", u"type='numericRange' min='x'", u"type='numericRange_hex' max='FF'"}) {
    EXPECT_FALSE(Create({}, validator)) << validator;
  }
}

TEST(Validators, OnlyUnknownTypesGoToTheCustomFactory) {
  struct : ICustomValidatorFactory {
    std::unique_ptr<IValidator> CreateValidator(const XmlNode& element, const ITextResource*) override {
      return Create({}, u"type='numericRange' max='" + element.GetAttribute(u"most") + u"'");
    }
  } custom;
  const auto own = Create(u"most='1'", u"type='own'", &kTexts, &custom);
  ASSERT_TRUE(own);
  EXPECT_FALSE(own->Validate(u"2"));
  EXPECT_TRUE(Create(u"most='1'", u"type='numericRange'", &kTexts, &custom)->Validate(u"2"));
}

}  // namespace
