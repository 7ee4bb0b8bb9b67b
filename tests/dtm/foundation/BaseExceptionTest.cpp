/*
 * Follows CBaseException from the throw to the report: how it collects the places it passes, how a
 * caught object of another type is turned into one, and how its code becomes a text or an HRESULT.
 * RethrowCaughtException and CaughtException are called inside catch blocks because they work on
 * the exception being handled. The language texts are global, so the test that sets one clears
 * them at its end.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/ErrorTexts.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/StandardError.h"

namespace {

// The overrides are private, so the conversion can reach them just through the
// IBaseExceptionAdapter base.
class Foreign : public IBaseExceptionAdapter {
  std::uint16_t GetErrorCode() const override { return 565; }
  Text GetErrorSource() const override { return u"elsewhere"; }
  Text GetErrorMessage() const override { return u"late"; }
};

// Throw and Pass each leave one place in the failure; the catch block of the test adds the third.
struct Thrower {
  static void Throw() { throw CBaseException(Here(), 551, u"why"); }
  static void Pass() {
    try {
      Throw();
    } catch (...) {
      RethrowCaughtException();
    }
  }
};

template <typename Failure>
CBaseException Caught(Failure failure) {
  try {
    throw failure;
  } catch (...) {
    return CaughtException();
  }
}

int Lines(const Text& text) { return 1 + static_cast<int>(std::count(text.begin(), text.end(), u'\n')); }

}  // namespace

TEST(BaseException, RecordsThePlacesItPassed) {
  CBaseException failure;
  EXPECT_FALSE(failure.IsSet());
  try {
    Thrower::Pass();
  } catch (...) {
    failure = CaughtException();
  }
  EXPECT_TRUE(failure.IsSet());
  EXPECT_EQ(Lines(failure.GetLocation()), 3);
  EXPECT_NE(failure.GetLocation().find(u"Thrower::Pass (tests/dtm/foundation/BaseExceptionTest.cpp:"), Text::npos);
  // The last line is the origin, because later places are put in front.
  EXPECT_TRUE(
      failure.GetLocation().substr(failure.GetLocation().view().rfind(u'\n') + 1).view().find(u"Thrower::Throw (") !=
      Text::npos);
  EXPECT_EQ(failure.GetErrorText(), u"Invalid function argument");
  EXPECT_EQ(failure.GetMessage(), u"why");
}

TEST(BaseException, ConvertsWhateverWasThrown) {
  EXPECT_EQ(Caught(ComError(E_POINTER, {{}, u"source", u"words"})).GetErrorCode(), 549);
  EXPECT_EQ(Caught(ComError(E_POINTER, {{}, u"source", u"words"})).GetMessage(),
            u"Report:\nDescription: words\nError Message: Invalid pointer\nSource: source\n");
  EXPECT_EQ(Caught(Text(u"a text")).GetErrorCode(), 512);
  EXPECT_EQ(Caught(Text(u"a text")).GetErrorText(), u"a text");
  EXPECT_EQ(Caught(CStandardError(u"\u00E9")).GetErrorCode(), 550);
  EXPECT_EQ(Caught(CStandardError(u"\u00E9")).GetMessage(), u"\u00E9");
  EXPECT_EQ(Caught(Foreign()).GetErrorCode(), 565);
  EXPECT_TRUE(Caught(Foreign()).GetLocation().ends_with(u"\n"));
  // An int is none of the known kinds and gets the code for anything else.
  EXPECT_EQ(Caught(5).GetErrorCode(), 516);
}

TEST(BaseException, TextsAndHResult) {
  // Code 512 has an empty text of its own, while codes without an entry give _not_found_.
  EXPECT_EQ(CBaseException(u"L", 512, u"message").GetErrorText(), u"");
  EXPECT_EQ(CBaseException(u"L", 600).GetErrorText(), u"_not_found_");
  EXPECT_EQ(GetDefaultErrorText(511), u"_not_found_");
  EXPECT_EQ(GetDefaultErrorText(585), u"Permission not granted due to user level");
  EXPECT_EQ(CBaseException(u"L", 565, u"M").Format(u"%s %m %d"), u"L Timeout M");

  GetLanguageSupport().SetText(u"ERROR_TEXT_565", u"Too late: %d");
  // Each placeholder is replaced once, in turn: %m brings in "Too late: %d", whose %d then takes
  // the M, so the last %d stays.
  EXPECT_EQ(CBaseException(u"L", 565, u"M").Format(u"%s %m %d"), u"L Too late: M %d");
  const GUID iid = u"{036D1485-387B-11D4-86E1-00E0987270B9}"_guid;
  // The code is added to 0x80040000: 565 is 0x235.
  EXPECT_EQ(static_cast<std::uint32_t>(CBaseException(u"L", 565).ToHResult({}, iid)), 0x80040235u);
  const ErrorInfo info = TakeErrorInfo();
  EXPECT_EQ(info.interfaceId, iid);
  EXPECT_EQ(info.description, u"Too late: %d");
  GetLanguageSupport().Clear();
}
