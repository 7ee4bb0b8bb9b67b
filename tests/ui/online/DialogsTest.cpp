/*
 * Checks the online dialogs against a simulated DTM and clock: when they read from the device,
 * what they write, and what they show before a value has come. SetNumber and SetChoice only change
 * what the DTM holds; Announce is what makes a shown field take it up. Activating a view starts
 * over with empty fields, so a test announces again where it needs values, and drops the recorded
 * calls before the step it looks at.
 */
#include "tests/ui/DialogTest.h"
#include "ui/online/ResourceDetailsDlg.h"
#include "ui/online/SegmentFDConfigDlg.h"
#include "ui/online/SegmentLimitsDlg.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class OnlineLimitsDialog : public DialogTest {
 protected:
  // Of segment 3.
  static constexpr std::uint32_t kLimit = 0x05134000, kReset = 0x0512D000;
  static constexpr char16_t kReadView[] = u"command 23 tb_seg_3_view_2";

  OnlineLimitsDialog() {
    dtm->items[u"IsIdentityCheckNeeded"] = u"0";
    dtm->texts[u"SEG_LIMITS_TEXT_11"] = u"Voltage";
    SetNumber(kLimit, u" 30.4");
    SetChoice(kReset, u"0");
    auto dialog = std::make_unique<Online::CSegmentLimitsDlg>(Site());
    dialog->SetSegment(3);
    // Segment 9 is turned down and 3 stays, as the tb_seg_3 in kReadView shows.
    dialog->SetSegment(9);
    ShowDialog(std::move(dialog));
  }
  void AnnounceAll() { Announce(kReset), Announce(kLimit); }
  Gui::Thing List() const { return Field(u"list", kReset); }
  // Leaves a reset under way: the fields are announced with choice 0, the DTM then holds 2, and
  // picking Voltage sends that 2. No announcement follows the pick, so the list can still be used.
  void StartReset() {
    AnnounceAll();
    SetChoice(kReset, u"2");
    TakeCalls();
    Gui::User::Pick(List().window, u"Voltage");
  }
};

TEST_F(OnlineLimitsDialog, ReadsOnlyFromADeviceWhoseIdentityIsKnown) {
  EXPECT_THAT(TakeCalls(), ElementsAre(kReadView));
  // Just the answer 0 permits reading; an empty answer counts as not known.
  for (const Variant& answer : {Variant(u"1"), Variant(u"true"), Variant()}) {
    dtm->items[u"IsIdentityCheckNeeded"] = answer;
    Controller().ActivateView(1);
    EXPECT_THAT(TakeCalls(), IsEmpty());
  }
}

TEST_F(OnlineLimitsDialog, LeavingBeforeTheValuesComeWritesNothing) {
  AnnounceAll();
  Controller().ActivateView(1);
  EXPECT_EQ(Edit(kLimit).text, u"");
  EXPECT_EQ(Icon(kLimit), 29);
  NotifyState(u"Online");
  TakeCalls();
  Gui::User::Click(Edit(kLimit).window);
  Gui::User::Key(window, u"Tab");
  Controller().CloseView(1);
  EXPECT_THAT(TakeCalls(), IsEmpty());
}

TEST_F(OnlineLimitsDialog, WatchesAResetForTenSecondsAtMost) {
  StartReset();
  EXPECT_THAT(TakeCalls(), ElementsAre(u"set 85118976 2", u"write 85118976", kReadView));
  Gui::Clock::Advance(1000);
  AnnounceAll();
  EXPECT_TRUE(Edit(kLimit).readOnly);
  EXPECT_TRUE(List().disabled);
  // 1000 + 8999 ms is one short of ten seconds, so the watch still runs.
  Gui::Clock::Advance(8999);
  EXPECT_TRUE(List().disabled);
  Gui::Clock::Advance(60000);
  // One read went out with the choice and nine more follow, ten in all, however long the clock
  // then runs.
  EXPECT_EQ(TakeCalls(), std::vector<Text>(9, kReadView));
  EXPECT_FALSE(Edit(kLimit).readOnly);
  EXPECT_FALSE(List().disabled);
}

TEST_F(OnlineLimitsDialog, AnotherChoiceBeforeTheDeviceAnswersIsWrittenAndWatchedAnew) {
  StartReset();
  Gui::Clock::Advance(5000);
  TakeCalls();
  Gui::User::Pick(List().window, u"##SEG_LIMITS_TEXT_12");
  EXPECT_THAT(TakeCalls(), ElementsAre(u"set 85118976 3", u"write 85118976", kReadView));
  // The new choice gets its own nine further reads, not the rest of the first watch.
  Gui::Clock::Advance(60000);
  EXPECT_EQ(TakeCalls(), std::vector<Text>(9, kReadView));
}

TEST_F(OnlineLimitsDialog, NeitherANoticeNorTheEndOfAResetUnlocksItWithoutTheRightToWrite) {
  const std::pair<const char*, std::function<void(bool has)>> kRights[] = {
      {"connection", [&](bool has) { NotifyState(has ? u"Online" : u"Aborted"); }},
      {"data set", [&](bool has) { Controller().SetWriteEnabled(has); }},
      {"role", [&](bool has) { Controller().SetUserLevel(has ? u"maintenance" : u"observer"); }},
  };
  for (const auto& [name, give] : kRights) {
    SCOPED_TRACE(name);
    // Puts the choice back to 0, since the round before left the DTM at 2.
    SetChoice(kReset, u"0");
    StartReset();
    give(false);
    Gui::Clock::Advance(10000);
    EXPECT_TRUE(Edit(kLimit).readOnly && List().disabled);
    AnnounceAll();
    EXPECT_TRUE(Edit(kLimit).readOnly && List().disabled);
    give(true);
  }
}

TEST_F(OnlineLimitsDialog, AResetNeedsTheRightToWriteAtTheMomentOfTheChoice) {
  AnnounceAll();
  TakeCalls();
  Controller().SetWriteEnabled(false);
  Gui::User::Pick(List().window, u"Voltage");
  EXPECT_THAT(TakeCalls(), IsEmpty());
  EXPECT_EQ(List().text, u"##SEG_LIMITS_TEXT_9");
}

TEST_F(OnlineLimitsDialog, AnotherLanguageLaysTheGridOutAnewAndKeepsTheChoice) {
  StartReset();
  dtm->texts[u"SEG_LIMITS_TEXT_2"] = u"Ausgangsspannung des Segments am Stammkabel";
  dtm->texts[u"SEG_LIMITS_TEXT_11"] = u"Spannung";
  Notify(UpdateKind::kDtmInfo, u"<DTMInfo languageChanged='1'/>");
  const Gui::Thing label = Find(u"label", u"210");
  EXPECT_EQ(label.text, dtm->texts[u"SEG_LIMITS_TEXT_2"]);
  // Had the columns kept the widths of the old language, this longer text could be cut.
  EXPECT_FALSE(label.cut);
  EXPECT_EQ(List().text, u"Spannung");
}

class OnlineFieldDeviceView : public DialogTest {
 protected:
  // Of segment 1: the second device's status, a limit, the reset command.
  static constexpr std::uint32_t kStatus = 0x0215E01F, kLimit = 0x02141000, kReset = 0x0212C000;
  static constexpr std::uint32_t kToSegment2 = 0x02000000;

  OnlineFieldDeviceView() {
    dtm->texts[u"RESET_MIN_MAX_COMBO_TEXT_2"] = u"Reset";
    for (const std::uint32_t segment : {0U, kToSegment2}) {
      SetChoice(segment + kStatus, u"2");
      SetChoice(segment + kReset, u"0");
      SetNumber(segment + kLimit, u"20");
    }
    Controller().RegisterView(1, std::unique_ptr<IApplicationView>(&view));
    ShowSegment(1);
    for (const std::uint32_t id : {kStatus, kLimit, kReset}) Announce(id);
    TakeCalls();
  }
  void ShowSegment(int segment) {
    view.SetSegment(segment);
    Controller().ActivateView(1);
  }

  // The constructor hands ownership to the controller, so the reference holds only while the
  // controller keeps view 1.
  Online::CSegmentFDConfigDlg& view = *new Online::CSegmentFDConfigDlg(Site());
};

TEST_F(OnlineFieldDeviceView, AnotherSegmentInheritsNoTextNoSymbolAndNoReset) {
  ASSERT_EQ(Edit(kStatus).text, u"Good");
  ASSERT_EQ(Icon(kStatus), 36);
  SetChoice(kReset, u"1");
  Gui::User::Pick(Field(u"list", kReset).window, u"Reset");
  Gui::User::Type(Edit(kLimit).window, u"25");
  TakeCalls();

  ShowSegment(2);
  Gui::Clock::Advance(20000);
  // Both reads are for segment 2: neither the typed 25 nor the watch on the first segment's reset
  // causes another call.
  EXPECT_THAT(TakeCalls(), ElementsAre(u"command 23 tb_seg_2_view_2", u"command 23 tb_seg_2_view_3"));
  // The DTM holds values for segment 2, but none was announced, so the fields stay empty.
  EXPECT_EQ(Edit(kToSegment2 + kStatus).text, u"");
  EXPECT_EQ(Icon(kToSegment2 + kStatus), 34);
  EXPECT_EQ(Edit(kToSegment2 + kLimit).text, u"");
  EXPECT_NE(Field(u"list", kToSegment2 + kReset).text, u"Reset");
}

TEST_F(OnlineFieldDeviceView, TheRecordsOfTheLastVisitAreNotShownAgain) {
  Controller().ActivateView(1);
  EXPECT_EQ(Edit(kStatus).text, u"");
  EXPECT_EQ(Icon(kStatus), 34);
}

TEST_F(OnlineFieldDeviceView, ASymbolNeverOutlivesItsStatus) {
  const struct {
    const char16_t *value, *attributes;
    int icon;
  } kCases[] = {{u"7", u"", 207}, {u"8", u"", 34}, {u"4", u"", 208}, {u"2", u"available='0'", 34}};
  // Each row that expects 34 follows one with another symbol, so a symbol left standing would be
  // noticed: 7 gives 207, then 8 must bring back 34.
  for (const auto& c : kCases) {
    SetChoice(kStatus, c.value, c.attributes);
    Announce(kStatus);
    EXPECT_EQ(Icon(kStatus), c.icon) << Text(c.value);
  }
  EXPECT_EQ(Edit(kStatus).text, u"");
}

TEST_F(DialogTest, F1InTheModulesGridAsksForItsHelp) {
  auto dialog = std::make_unique<Online::CResourceDetailsDlg>(Site());
  dialog->SetPage(2);
  ShowDialog(std::move(dialog));
  Gui::User::Click(Edit(0x031CA011).window);
  Gui::User::Key(window, u"F1");
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"help 0 3050"));
}

}  // namespace
