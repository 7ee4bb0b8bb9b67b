/*
 * Feeds the status bar with XML notifications and direct setter calls and reads the result back
 * from the panes on the screen. Panes are addressed by number, and a pane's icon, text and tooltip
 * are folded into one string, so a single comparison covers all three and an empty pane reads
 * "||". Time is moved by hand through Gui::Clock, which makes the blinking and the delayed
 * clearing repeatable.
 */
#include "interfaces/UpdateKinds.h"
#include "tests/ui/framework/areas/AreaTest.h"
#include "ui/framework/areas/StatusArea.h"

using testing::ElementsAre;

namespace {

class StatusArea : public AreaTest {
 protected:
  Gui::Thing PaneAt(int number) const { return Find(u"pane", CConversions::ToString(number)); }
  /// "icon|text|tooltip"
  Text Pane(int number) const {
    // The icon is optional; without one the part before the first bar stays empty instead of
    // reading as 0.
    const Gui::Thing pane = PaneAt(number);
    return (pane.icon ? CConversions::ToString(*pane.icon) : Text()) + u"|" + pane.text + u"|" + pane.tip;
  }
  void Notify(const Text& attributes) { area.UpdateUI(UpdateKind::kDtmInfo, u"<DTMInfo " + attributes + u"/>"); }

  // The cast to a reference throws std::bad_cast if the controller holds another kind of area, so
  // no test runs on a null pointer.
  CStatusArea& area = dynamic_cast<CStatusArea&>(Controller().GetStatusArea());
};

TEST_F(StatusArea, FollowsTheStateOfTheDtm) {
  // Online stands last, so the checks after the loop start from "Connected".
  const std::pair<Text, Text> cases[] = {
      {u"GoingOnline", u"4|Connecting|"},     {u"GoingOffline", u"3|Disconnecting|"},
      {u"CommunicationSet", u"38|Stand by|"}, {u"Aborted", u"1|Disturbed|"},
      {u"Zombie", u"2|Disconnected|"},        {u"Online", u"5|Connected|"},
  };
  for (const auto& [state, shown] : cases) {
    Notify(u"state='" + state + u"'");
    EXPECT_EQ(Pane(0), shown);
  }
  // None of these four may touch the pane: a notification without a state, one with an empty
  // state, broken XML, and a good document under another update kind.
  Notify(u"isCommunicating='1'");
  Notify(u"state=''");
  Notify(u"state='Aborted' <");
  area.UpdateUI(UpdateKind::kParameterChanged, u"<DTMInfo state='Aborted'/>");
  EXPECT_EQ(Pane(0), u"5|Connected|");
}

TEST_F(StatusArea, ShowsAModifiedDataSetUntilThatIsSwitchedOff) {
  const Text mismatch = u"41||Instance data set not equal device data set";
  // The mismatch is repeated at the end so that the pane is filled when the display is switched
  // off; otherwise an empty pane would prove nothing.
  const std::pair<Text, Text> cases[] = {
      {u"validModified", mismatch}, {u"allDataLoaded", u"||"}, {u"invalidModified", mismatch}, {u"other", u"||"},
      {u"validModified", mismatch},
  };
  for (const auto& [state, shown] : cases) {
    Notify(u"dataSetState='" + state + u"'");
    EXPECT_EQ(Pane(3), shown) << state;
  }
  area.DisableDataSetStateDisplay();
  Notify(u"dataSetState='invalidModified'");
  EXPECT_EQ(Pane(3), u"||");
}

TEST_F(StatusArea, ActivityBlinksAndLingersBetweenTransactions) {
  // Each report of communication swaps the two pictures, so three reports give 16, 44, 16.
  for (const int icon : {16, 44, 16}) {
    Notify(u"isCommunicating='1'");
    EXPECT_EQ(PaneAt(1).icon, icon);
  }
  // The end of a transaction takes the tooltip away at once, but the icon stays for 100 ms. At 99
  // ms it is still there, and a new transaction calls off the clearing: 1000 ms later the pane is
  // still filled, with the icon swapped to 44.
  Notify(u"isCommunicating='0'");
  Gui::Clock::Advance(99);
  EXPECT_EQ(Pane(1), u"16||");
  Notify(u"isCommunicating='1'");
  Gui::Clock::Advance(1000);
  EXPECT_EQ(Pane(1), u"44||Communication with device is in progress");

  // Counted while communication runs; the same count after the clearing shows that the delay
  // leaves no timer behind.
  const int timers = Gui::Application::TimerCount();
  Notify(u"isCommunicating='0'");
  Gui::Clock::Advance(100);
  EXPECT_EQ(Pane(1), u"||");
  EXPECT_EQ(Gui::Application::TimerCount(), timers);
}

TEST_F(StatusArea, EachCodeHasItsSignAndAnyOtherEmptiesThePane) {
  // Code is deduced from the setter passed in. The loop relies on the values running from 0
  // without gaps up to None, which empties the pane. It also checks that no text is cut off by its
  // pane.
  const auto signs = [&]<typename Code>(int pane, void (CStatusArea::*set)(Code)) {
    std::vector<Text> shown;
    for (int code = 0; code <= static_cast<int>(Code::None); ++code) {
      (area.*set)(static_cast<Code>(code));
      shown.push_back(Pane(pane));
      EXPECT_FALSE(PaneAt(pane).cut) << shown.back();
    }
    return shown;
  };
  EXPECT_THAT(signs(2, &CStatusArea::SetDataSourceState),
              ElementsAre(u"6|Data set|", u"7|Data set locked|", u"8|Device|", u"9|Device locked|",
                          u"39|Device/Data set|", u"40|Device/Data set locked|", u"||"));
  EXPECT_THAT(signs(4, &CStatusArea::SetDataStatus),
              ElementsAre(u"29||Insecure value", u"30||Invalid modified", u"31||Modified", u"||"));
  EXPECT_THAT(signs(6, &CStatusArea::SetDiagnosticStatus),
              ElementsAre(u"42||Diagnosis deactivated", u"12||Failure", u"13||Functional check",
                          u"35||Off specification", u"11||Maintenance required", u"36||OK", u"||"));

  area.ShowDirectMode(true);
  EXPECT_EQ(Pane(5), u"15||Direct mode");
  area.ShowDirectMode(false);
  EXPECT_EQ(Pane(5), u"||");
  area.SetUserRoleByName(u"maintenance");
  EXPECT_EQ(Pane(7), u"|Maintenance personnel|");
  // Role names are compared with case, so this one is unknown and clears what the line before had
  // set.
  area.SetUserRoleByName(u"Maintenance");
  EXPECT_EQ(Pane(7), u"||");
}

TEST_F(StatusArea, OnlyADiagnosisThatIsShownAndWantedTakesClicks) {
  std::vector<int> statuses;
  model.onEvent = [&](CUIEventBase& event) {
    statuses.push_back(static_cast<CStatusAreaEvent&>(event).GetStatusOption());
  };
  Gui::User::Click(PaneAt(6).window);
  // Before the loop no diagnosis is shown, so the first click is lost. 0 and 3 have a sign and
  // report themselves; 7 lies beyond None, which is 6, and leaves an empty pane that ignores the
  // click.
  for (const int status : {0, 7, 3}) {
    area.SetDiagnosticStatus(static_cast<IStatusArea::Diagnosis>(status));
    Gui::User::Click(PaneAt(6).window);
  }
  Gui::User::Click(PaneAt(0).window);
  // Status 3 is still on show, so the lost click is due to this switch alone.
  area.SetStatusOption(false);
  Gui::User::Click(PaneAt(6).window);
  EXPECT_THAT(model.events, ElementsAre(u"pane 6", u"pane 6"));
  EXPECT_THAT(statuses, ElementsAre(0, 3));
}

TEST_F(StatusArea, TheMessageAloneFollowsTheWidth) {
  area.SetMessageText(u"Reading the parameters of the device");
  const Gui::Rect progress = PaneAt(8).window.GetRect();
  EXPECT_FALSE(PaneAt(9).cut);
  // The progress pane keeps its place and size, while the message pane ends at the new right edge
  // and has to cut its text.
  SetWidth(700);
  EXPECT_EQ(PaneAt(8).window.GetRect(), progress);
  EXPECT_EQ(PaneAt(9).window.GetRect().Right(), 700);
  EXPECT_TRUE(PaneAt(9).cut);
}

TEST_F(StatusArea, ProgressSettersAnswerWhatWasBefore) {
  // The answer is the former range, with the maximum in the high word and the minimum in the low
  // one: first 0 to 100, then -2 to 50, where -2 in 16 bits is 0xFFFE.
  EXPECT_EQ(area.SetProgressRange(-2, 50), 100u << 16);
  EXPECT_EQ(area.SetProgressRange(0, 50), 50u << 16 | 0xFFFE);
  EXPECT_EQ(area.SetProgressPos(30), 0);
  // 30 + 40 would be 70, but the position stops at the maximum of 50, as the next call's answer
  // shows.
  EXPECT_EQ(area.OffsetProgressPos(40), 30);
  EXPECT_EQ(area.SetProgressPos(0), 50);
  area.SetProgressStep(3);
  EXPECT_EQ(area.SetProgressStep(4), 3);
}

}  // namespace
