/*
 * Drives the edit control for a limit value by mouse and keyboard and checks its icon, its tooltip
 * and what it sends to the DTM. The fixture stores parameter 5 in the fake, and Bind connects the
 * control to it and refreshes it. A second edit serves as the place to click when the focus has to
 * leave the first.
 */
#include "tests/ui/DialogTest.h"
#include "ui/deviceviews/SegmentLimitEditControl.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class LimitEditTest : public DialogTest {
 protected:
  static constexpr std::uint32_t kId = 5;

  LimitEditTest() { SetNumber(kId, u" 19.0"); }
  // Fetches the description anew each time, so a value or range that a test has just stored takes
  // effect here.
  void Bind(const Text& type = u"EFloat", const Text& format = u"%5.1f") {
    limit.Bind(site.descriptions->GetParameterDescription(site.application, kId), kId, type, format);
    limit.Refresh(true);
  }

  // The limit control works on the site, the edit and the icon, so it is declared last and
  // destroyed first.
  const DialogSite site = Site();
  const Gui::Edit edit = Gui::Edit::Create(window, {30, 200, 80, 22});
  const Gui::Edit other = Gui::Edit::Create(window, {30, 230, 80, 22});
  const Gui::Picture icon = Gui::Picture::Create(window, {5, 200, 16, 16});
  CSegmentLimitEditControl limit{site, edit, icon};
};

// The limits 9 and 32 themselves are valid. "19" counts as modified although it equals 19.0, since
// the text differs. A leading blank is accepted, a trailing one makes the text no number.
TEST_F(LimitEditTest, ShowsHowATextStandsAndSendsOnlyNewValidOnes) {
  const Text range = u"Numeric value must be within 9.0 and 32.0", none = u"Value is not available!";
  const Text modified = u"This value is modified!";
  const struct {
    Text text;
    int icon;
    Text tip;
    bool isSent;
  } kCases[] = {
      {u"19.0", 34, {}, false},     {u"19", 31, modified, true},  {u"9", 31, modified, true},
      {u"32", 31, modified, true},  {u" 20", 31, modified, true}, {u"1e1", 31, modified, true},
      {u"8.9", 30, range, false},   {u"32.1", 30, range, false},  {u"20 ", 29, none, false},
      {u"twenty", 29, none, false}, {u"nan", 29, none, false},
  };
  for (const auto& c : kCases) {
    SCOPED_TRACE(c.text);
    // Binding again brings back 19.0, so no case starts from the text of the one before.
    Bind();
    Gui::User::Paste(edit, c.text);
    EXPECT_EQ(icon.GetImage().Number(), c.icon);
    EXPECT_EQ(icon.GetToolTip(), c.tip);
    Gui::User::Key(window, u"Return");
    // Return and leaving the field could both send the text; one call at most is expected from the
    // two.
    Gui::User::Click(other);
    EXPECT_EQ(TakeCalls(), c.isSent ? std::vector<Text>{u"set 5 " + c.text} : std::vector<Text>());
    EXPECT_EQ(icon.GetImage().Number(), c.isSent ? 34 : c.icon);
  }
}

TEST_F(LimitEditTest, TakesTheRangeOfTheTypeWhereTheDescriptionGivesNone) {
  // The lower limit 10 is used, but "many" is no number, so the upper one is that of the type,
  // 255. With the format "%X" the texts are hexadecimal: FF is 255 and still fits, 100 is 256 and
  // does not.
  SetNumber(kId, u"16", u"min='10' max='many'");
  Bind(u"EUInt8", u"%X");
  EXPECT_EQ(limit.Validate(u"9"), kLevelInvalid);
  EXPECT_EQ(limit.Validate(u"FF"), kLevelModified);
  EXPECT_EQ(limit.Validate(u"100"), kLevelInvalid);
  EXPECT_EQ(limit.Validate(u"-A"), kLevelNotAvailable);

  Bind(u"ReadOnlyText", {});
  EXPECT_TRUE(edit.IsReadOnly());
  EXPECT_EQ(limit.Validate(u"anything"), kLevelNormal);
}

TEST_F(LimitEditTest, ARefreshSparesOnlyWhatIsBeingTyped) {
  Bind();
  // The focus alone does not protect the text; only typing does, as the next step shows.
  Gui::User::Click(edit);
  SetNumber(kId, u" 20.0");
  limit.Refresh(true);
  EXPECT_EQ(edit.GetText(), u"20.0");

  // The x is refused on the way in, which leaves "25".
  Gui::User::Type(edit, u"2x5");
  SetNumber(kId, u" 21.0");
  limit.Refresh(true);
  EXPECT_EQ(edit.GetText(), u"25");
  EXPECT_EQ(limit.GetStatus(), kLevelModified);

  // Once the text is sent it no longer counts as being typed, so the next refresh may replace it.
  Gui::User::Key(window, u"Return");
  limit.Refresh(true);
  EXPECT_EQ(edit.GetText(), u"21.0");
}

// Each step takes the edit away from the user without Return or a click elsewhere. Clicking in and
// out afterwards would send a text that was still pending, so the empty log shows that it was
// really dropped.
TEST_F(LimitEditTest, HalfTypedTextIsDroppedWhenTheProgramStepsIn) {
  const std::pair<const char*, std::function<void()>> kSteps[] = {
      {"focus taken", [&] { other.SetFocus(); }},
      {"locked for a moment", [&] { limit.SetEditable(false), limit.SetEditable(true); }},
      {"bound again", [&] { Bind(); }},
  };
  for (const auto& [name, step] : kSteps) {
    SCOPED_TRACE(name);
    Bind();
    Gui::User::Type(edit, u"25");
    step();
    Gui::User::Click(edit);
    Gui::User::Click(other);
    EXPECT_EQ(edit.GetText(), u"19.0");
    EXPECT_EQ(limit.GetStatus(), kLevelNormal);
    EXPECT_THAT(TakeCalls(), IsEmpty());
  }
}

TEST_F(LimitEditTest, AValueThatIsNotTheDevicesStaysMarkedThroughAnUndoneEdit) {
  SetNumber(kId, u" 19.0", u"available='0'");
  Bind();
  EXPECT_EQ(edit.GetText(), u"19.0");
  EXPECT_EQ(icon.GetImage().Number(), 29);
  Gui::User::Type(edit, u"19");
  EXPECT_EQ(icon.GetImage().Number(), 31);
  // Now the text is 19.0 again, so the edit is undone. The icon must return to 29, the mark of the
  // unavailable value, and not to the 34 of a normal one.
  Gui::User::TypeOn(window, u".0");
  EXPECT_EQ(icon.GetImage().Number(), 29);
}

TEST_F(LimitEditTest, ARefusedTextIsOfferedOnceAndStaysModified) {
  Bind();
  dtm->refusal = u"No.";
  Gui::User::Type(edit, u"25");
  Gui::User::Key(window, u"Return");
  // Leaving the field after the refusal must not offer the same text a second time.
  Gui::User::Click(other);
  EXPECT_THAT(TakeCalls(), ElementsAre(u"set 5 25"));
  EXPECT_EQ(edit.GetText(), u"25");
  EXPECT_EQ(icon.GetImage().Number(), 31);
}

}  // namespace
