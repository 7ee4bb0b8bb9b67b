/*
 * Checks the tables that turn enumeration codes into words and back, first with values they do not
 * know, then there and back for whole ranges of codes. An unknown code or word raises no error but
 * gives a fallback, which differs between enumerations.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/FdtEnumTexts.h"

TEST(FdtEnumTexts, UnknownCodesAndWordsGiveTheFallback) {
  EXPECT_EQ(DataSetStateToString(3), u"allDataLoaded");
  EXPECT_EQ(DataSetStateToString(7), u"default");
  EXPECT_EQ(StringToDataSetState(u"ValidModified"), 0);
  EXPECT_EQ(MessageTypeToString(-1), u"messageInformation");
  EXPECT_EQ(MessageButtonsToString(6), u"buttonsOk");
  EXPECT_EQ(ApplicationIdToString(0), u"");
  EXPECT_EQ(ApplicationIdToString(17), u"");
  // Code 0 has the empty text, so 0 means that the word with its blank at the end was not matched.
  EXPECT_EQ(StringToApplicationId(u"fdtObserve "), 0);
  EXPECT_EQ(StringToCommunicationType(u""), 1);
  // The fallback 26 is also a code with a word of its own, so the result alone does not reveal an
  // unknown word.
  EXPECT_EQ(StringToFunctionClass(u"none of them"), 26);
  EXPECT_EQ(StringToLogLevel(u"3"), 1);
}

TEST(FdtEnumTexts, TheDefaultButtonIsCodedApartFromThePressedOne) {
  // The two functions must not be chained: buttonOk reads as 4, which the other one writes as
  // buttonCancel.
  EXPECT_EQ(StringToMessageButton(u"buttonOk"), 4);
  EXPECT_EQ(MessageButtonToString(4), u"buttonCancel");
}

TEST(FdtEnumTexts, CodesComeBack) {
  const struct {
    Text (*toText)(std::int32_t);
    std::int32_t (*toCode)(std::u16string_view);
    int first, last;
  } enumerations[] = {
      {OperationPhaseToString, StringToOperationPhase, 0, 4},
      {UserLevelToString, StringToUserLevel, 0, 3},
      {CommunicationErrorToString, StringToCommunicationError, 0, 11},
      {ApplicationIdToString, StringToApplicationId, 0, 16},
      {DataTypeToString, StringToDataType, 0, 20},
      {StatusFlagToString, StringToStatusFlag, 1, 4},
      {FunctionClassToString, StringToFunctionClass, 0, 26},
      {ValueQualityToString, StringToValueQuality, 0, 15},
      {AddressSettingModeToString, StringToAddressSettingMode, 0, 2},
  };
  for (const auto& e : enumerations) {
    for (int code = e.first; code <= e.last; ++code) EXPECT_EQ(e.toCode(e.toText(code)), code) << e.toText(code);
  }
}
