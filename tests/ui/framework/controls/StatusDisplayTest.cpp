/*
 * Tests the two displays of a device status, a text with an icon and a linear gauge, and the scale
 * the gauge is drawn on. Parameters are placed in a fake DTM, and data sent to the view then make
 * the controls update. The gauge fetches its value and limits from the DTM when data arrive, so a
 * changed number shows after the next update and not before. The scale is also tested alone,
 * without a window.
 */
#include "tests/ui/framework/controls/DisplayTest.h"
#include "ui/framework/controls/FdtLinearGaugeDisplayControl.h"
#include "ui/framework/controls/FdtStatusTextControl.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using namespace GaugeColors;

// Just the statuses 2 and 7 have a caption, so others show an icon without a text.
constexpr char16_t kChoices[] =
    u"<ChoiceCollection><Choice tag='2' caption='Good'/><Choice tag='7' caption='Failure'/></ChoiceCollection>";
// The gauge reads parameter 10 against the limits 12 and 13. The id 0 and the empty id both stand
// for a limit that does not exist.
constexpr char16_t kGauge[] =
    u"<FdtLinearGaugeDisplay tag='5' linkedViewID='2' gaugeValueParamId='10' loloParamId='0' loParamId='12'"
    u" hiParamId='13' hihiParamId=''/>";

class StatusDisplayTest : public DisplayTest {
 protected:
  StatusDisplayTest() {
    SetNumber(10, u" 50.0");
    // The limits are marked as not available, yet the gauge must still use them for its scale.
    SetNumber(12, u"20", u"available='0'");
    SetNumber(13, u"80", u"available='0'");
  }

  void SetNumber(std::uint32_t id, const Text& value, const Text& attributes = {}) {
    dtm->parameters[id] = {kNumericDescription, u"<ControlData value='" + value + u"' " + attributes + u"/>"};
  }
  // Puts the status into the DTM and sends the same data to the view, so a control gets one answer
  // whichever source it reads.
  void GiveStatus(const Text& status, const Text& attributes = {}) {
    dtm->parameters[5] = {kEnumDescription, Data(u"value='" + status + u"' " + attributes, kChoices)};
    Update(dtm->parameters[5].controlData);
  }
  /// In the first of two views of the navigation.
  void ShowLinked(const Text& element) {
    Load(
        u"<NavigationArea><Entry label='A' assignedApplicationViewId='1'/>"
        u"<Entry label='B' assignedApplicationViewId='2'/></NavigationArea><ApplicationArea>"
        u"<GenericView viewId='1' layoutManager='SingleColumnLayout'>" +
        element + u"</GenericView><GenericView viewId='2'/></ApplicationArea>");
  }
};

TEST_F(StatusDisplayTest, TheIconFollowsTheStatusAndLeadsToTheLinkedViewWhileThereIsSomethingToReport) {
  const struct {
    Text status;
    int icon;
    bool leads;
  } cases[] = {{u"0", 34, false}, {u"1", 42, true},  {u"2", 36, true},  {u"3", 208, true}, {u"4", 208, true},
               {u"5", 209, true}, {u"6", 210, true}, {u"7", 207, true}, {u"8", 34, true},  {u"", 34, false}};
  for (const Text element : {u"<FdtStatusTextControl tag='5' linkedViewID='2'/>", kGauge}) {
    ShowLinked(element);
    for (const auto& [status, icon, leads] : cases) {
      SCOPED_TRACE(element + u" " + status);
      // The click of the row before may have led to view 2, so each row has to start from view 1
      // again.
      Controller().GetNavigationArea().SelectView(1);
      // A known status goes first, so that the icon has to change and cannot be left over from the
      // row before. Status 8 looks like 0, with icon 34, but still leads to the linked view.
      GiveStatus(u"2");
      GiveStatus(status);
      // The status icon is the last one with this tag, since a status text has another icon before
      // it for the state of its value.
      const Gui::Thing link = All(u"icon", u"5").back();
      EXPECT_EQ(link.icon, icon);
      ASSERT_TRUE(Gui::User::Click(link.window));
      EXPECT_EQ(Controller().GetActiveViewId(), leads ? 2u : 1u);
    }
  }
}

TEST_F(StatusDisplayTest, TheIconOfAStatusThatIsNotAvailableIsFaded) {
  for (const Text element : {u"<FdtStatusTextControl tag='5'/>", kGauge}) {
    ShowLinked(element);
    // The third entry follows one that is not faded, which shows that available='0' takes effect
    // although the visible behind it cannot be read.
    for (const Text attributes : {u"available='0'", u"", u"available='0' visible='maybe'", u"available='1'"}) {
      SCOPED_TRACE(element + u" " + attributes);
      GiveStatus(u"2", attributes);
      const Gui::Image icon = Gui::Picture(All(u"icon", u"5").back().window).GetImage();
      EXPECT_EQ(icon.Number(), 36);
      EXPECT_EQ(icon.IsFaded(), attributes.starts_with(u"available='0'"));
    }
  }
}

TEST_F(StatusDisplayTest, AStatusTextShowsItsOwnChoiceAndTakesNoInput) {
  ShowLinked(u"<FdtStatusTextControl tag='5'/>");
  // Two sets of control data arrive together. The first belongs to tag 4 and gives the value 7
  // another caption, which must not show up here.
  Update(
      u"<ControlData tag='4' value='7'><ChoiceCollection><Choice tag='7' caption='Other'/></ChoiceCollection>"
      u"</ControlData>" +
      Data(u"value='7' label='State' enabled='1' modified='1'", kChoices));
  EXPECT_THAT(Shown(u"label"), ElementsAre("{State}"));
  EXPECT_THAT(Shown(u"edit"), ElementsAre("{Failure} readonly"));
  EXPECT_THAT(Shown(u"icon"), ElementsAre("{} icon=34", "{} icon=207"));

  // Drops what the setup has recorded, so the check below sees nothing but the results of typing,
  // Enter and the click.
  model.events.clear();
  Gui::User::Type(Find(u"edit", u"5").window, u"x");
  Gui::User::Key(window, u"Return");
  Gui::User::Click(All(u"icon", u"5").back().window);
  EXPECT_EQ(Find(u"edit", u"5").text, u"Failure");
  EXPECT_THAT(model.events, IsEmpty());

  GiveStatus(u"3");
  EXPECT_EQ(Find(u"edit", u"5").text, u"");
}

TEST_F(StatusDisplayTest, AStatusTextWithoutLabelBeginsAtItsIcon) {
  const auto text = Make(u"<FdtStatusTextControlNoLabel tag='5' label='x'/>");
  text->SetPosition({30, 8});
  EXPECT_EQ(text->GetSize(), (Gui::Size{202, 24}));
  // The icon ends at the right edge and is centred in height: 30 + 202 - 16 = 216 and 8 + (24 -
  // 16) / 2 = 12.
  EXPECT_EQ(All(u"icon", u"5").back().window.GetRect(), (Gui::Rect{216, 12, 16, 16}));
}

TEST_F(StatusDisplayTest, AStatusTextGivesTheWindowsOfADialogBack) {
  IApplicationView& view = ShowView({});
  const auto edit = Gui::Edit::Create(view.GetHwnd(), {0, 0, 100, 20});
  const auto icon = Gui::Picture::Create(view.GetHwnd(), {110, 0, 16, 16});
  {
    // The control lives in this block alone. After it the two windows must still exist with the
    // last text and icon, but the icon must no longer react to clicks, since the control that
    // followed the link is gone.
    CFdtStatusTextControl text({1, view, Controller()});
    text.AttachToDialogItems({}, {}, edit, icon);
    text.Create();
    text.UpdateData(Element(Data(u"value='2' linkedViewID='2'", kChoices)));
  }
  EXPECT_EQ(view.GetHwnd().Children().size(), 2u);
  EXPECT_EQ(edit.GetText(), u"Good");
  EXPECT_EQ(icon.GetImage().Number(), 36);
  EXPECT_FALSE(Find(u"icon", u"-").clickable);
}

TEST(GaugeSectionsTest, TheLimitsThatArePresentMakeTheScale) {
  const struct {
    GaugeLimits limits;
    std::vector<GaugeSections::Section> sections;
    double value;
    std::optional<double> position;
  } cases[] = {
      {{10, 20, 80, 90}, {{0, kYellow}, {12.5, kBlue}, {87.5, kGreen}, {100, kBlue}, {110, kYellow}}, 50, 50},
      {{10, 10, 90, 90}, {{0, kYellow}, {0, kBlue}, {100, kGreen}, {100, kBlue}, {110, kYellow}}, 6, -5},
      {{10, 20, 50, {}}, {{0, kYellow}, {25, kBlue}, {100, kGreen}, {110, kGrey}}, 1000, 110},
      {{{}, 20, 50, 60}, {{0, kGrey}, {75, kGreen}, {100, kBlue}, {110, kYellow}}, -1000, -10},
      {{{}, 20, 80, {}}, {{0, kYellow}, {100, kGreen}, {110, kYellow}}, 80, 100},
      {{{}, {}, 60, 120}, {{0, kGrey}, {50, kGreen}, {100, kBlue}, {110, kYellow}}, 30, 25},
      // In the wrong order.
      {{10, 10, 95, 90}, {{0, kYellow}, {0, kBlue}, {100, kGreen}, {100, kBlue}, {110, kYellow}}, 94, 105},
      {{10, 5, 90, 90}, {{0, kYellow}, {0, kBlue}, {100, kGreen}, {100, kBlue}, {110, kYellow}}, 6, -5},
      {{10, 70, 30, 90}, {{0, kYellow}, {75, kBlue}, {75, kGreen}, {100, kBlue}, {110, kYellow}}, 50, 50},
      {{{}, 20, 10, {}}, {{110, kGrey}}, 12, 80},
      // No scale.
      {{10, {}, 60, 120}, {{110, kGrey}}, 30, {}},
      {{{}, {}, 60, {}}, {{110, kGrey}}, 30, {}},
      {{7, 7, 7, 7}, {{110, kGrey}}, 7, {}},
      {{{}, {}, 0, 0}, {{110, kGrey}}, 0, {}},
  };
  for (const auto& row : cases) {
    // The rows have no names, so the trace shows the index, which works because row is a reference
    // into the array.
    SCOPED_TRACE(&row - cases);
    const GaugeSections scale(row.limits);
    EXPECT_EQ(scale.GetSections(), row.sections);
    EXPECT_EQ(scale.PositionOf(row.value), row.position);
  }
}

TEST_F(StatusDisplayTest, AGaugePointsAtItsValueOrNowhere) {
  const IApplicationView& view = ShowView(kGauge);
  Give(u"");
  EXPECT_THAT(Shown(u"gauge"), ElementsAre("{}"));
  GiveStatus(u"7");
  // The value 50 lies halfway between the limits 20 and 80.
  EXPECT_THAT(Shown(u"gauge"), ElementsAre("{50.0 %}"));
  EXPECT_THAT(Shown(u"icon"), ElementsAre("{} icon=207 tip={Failure}"));

  SetNumber(12, u"");  // counts as 0
  Give(u"");
  // With the low limit at 0 the value 50 is 50 / 80 = 62.5 percent of the scale.
  EXPECT_THAT(Shown(u"gauge"), ElementsAre("{62.5 %}"));

  GiveStatus(u"2", u"available='0'");
  // An unavailable status or value marks the gauge with icon 29 but does not hide the reading, and
  // the view's own status level stays normal.
  EXPECT_THAT(Shown(u"gauge"), ElementsAre("{62.5 %} icon=29"));
  EXPECT_EQ(view.GetStatusLevel(), kLevelNormal);
  SetNumber(10, u"40", u"available='0'");
  GiveStatus(u"2");
  EXPECT_THAT(Shown(u"gauge"), ElementsAre("{50.0 %} icon=29"));

  SetNumber(10, u">>>");
  GiveStatus(u"2");
  EXPECT_THAT(Shown(u"gauge"), ElementsAre("{}"));

  // A good reading comes first, so that the faulty flag has something to wipe out. Unlike a value
  // that is no number, it also brings up icon 29.
  SetNumber(10, u"40");
  GiveStatus(u"2");
  SetNumber(10, u"40", u"modified='faulty'");
  GiveStatus(u"2");
  EXPECT_THAT(Shown(u"gauge"), ElementsAre("{} icon=29"));
}

TEST_F(StatusDisplayTest, AGaugeNamesItsOuterLimitsAndReachesAboveItsPlace) {
  const auto gauge = Make<CFdtLinearGaugeDisplayControl>(kGauge);
  EXPECT_EQ(gauge->GetReading().lowLabel + u"/" + gauge->GetReading().highLabel, u"LO/HI");
  // Reading attributes again replaces all the ids: the low limit that is not named now is gone,
  // and HIHI takes the place of HI as the outer limit.
  gauge->ReadAttributes(Element(u"<a hiParamId='1' hihiParamId='2'/>"));
  EXPECT_EQ(gauge->GetReading().lowLabel + u"/" + gauge->GetReading().highLabel, u"/HIHI");

  gauge->SetPosition({5, 50});
  // A second move counts from the view and not from the first place. The gauge reaches 16 above
  // the given 100, and its icon stands 5 to the right, at 40 + 300 + 5, which makes the full width
  // 321.
  gauge->SetPosition({40, 100});
  EXPECT_EQ(Find(u"gauge").window.GetRect(), (Gui::Rect{40, 84, 300, 37}));
  EXPECT_EQ(Find(u"icon", u"5").window.GetRect(), (Gui::Rect{345, 92, 16, 16}));
  EXPECT_EQ(gauge->GetSize(), (Gui::Size{321, 37}));
}

}  // namespace
