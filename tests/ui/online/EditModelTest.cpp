/*
 * Checks how the online model keeps its views in step with a device behind the DTM. The first two
 * tests call the functions that work on view descriptions directly; the others start a whole
 * control, alternate user steps with notices and compare the recorded calls. Notices steer the
 * model: an announced parameter unlocks its field, a state locks fields again, and a run or a
 * method holds back rebuilds until its end notice. Refusals and failures set on the dtm stay in
 * force, so they come late in a test.
 */
#include "tests/ui/EditModelTest.h"

#include "interfaces/EditSessionCommands.h"
#include "ui/online/EditModel.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using namespace UpdateKind;

using OnlineModel = EditModelTest<Online::CEditModel>;

TEST(OnlineControlData, LocksWhatIsReadFromTheDeviceAndFreesWhatCannotBe) {
  using enum Online::Fields;
  // A field that the device supplies gets enabled='0' until it is read, but 7, the number handed
  // to ApplyControlData, is spared; 7x is no number and does not match it. A missing enabled stays
  // missing. What is handled as Write or None cannot be read, so it ends with enabled='1' and
  // available='0' whatever stood there.
  const struct {
    const char16_t* attributes;
    Online::Fields fields;
    const char16_t *enabled, *available;
  } cases[] = {
      {u"handling='ParameterHandlingBoth' parameterID='5' enabled='1'", LockedUntilRead, u"0", u""},
      {u"handling='ParameterHandlingBoth' parameterID='5' enabled='1'", AsDescribed, u"1", u""},
      {u"handling='ParameterHandlingBoth' parameterID='7' enabled='1'", LockedUntilRead, u"1", u""},
      {u"parameterID='7x' enabled='1'", LockedUntilRead, u"0", u""},
      {u"parameterID='5'", LockedUntilRead, u"", u""},
      {u"handling='ParameterHandlingWrite' enabled='0'", LockedUntilRead, u"1", u"0"},
      {u"handling='ParameterHandlingNone' available='1'", AsDescribed, u"1", u"0"},
  };
  for (const auto& c : cases) {
    const auto document = XmlDocument::Parse(Format(u"<ViewData><ControlData %s/></ViewData>", c.attributes));
    Online::ApplyControlData(document, {7}, c.fields);
    const XmlNode data = document.SelectSingleNode(u"//ControlData");
    EXPECT_EQ(data.GetAttribute(u"enabled"), c.enabled) << Text(c.attributes);
    EXPECT_EQ(data.GetAttribute(u"available"), c.available) << Text(c.attributes);
  }
}

TEST(OnlineControlData, PassesOverWhatNamesNoParameter) {
  const Online::ControlList list(XmlDocument::Parse(
      u"<ListOfControls><Control tag='9'/><Control/><Control tag='-1'/><Control tag='4294967296'/><Control tag='5'/>"
      "<Control tag='5' showInstanceDatasetIcon='true'/><Control tag='9'/></ListOfControls>"));
  // Tags that are absent, negative or beyond 32 bits are passed over; 4294967296 is one more than
  // the largest. Order and repeats are kept, hence 9, 5, 9.
  EXPECT_THAT(list.ofDevice, ElementsAre(9, 5, 9));
  EXPECT_THAT(list.ofInstanceDataset, ElementsAre(5));
  // Only refreshing='1' counts, also in nested elements; the word true does not, nor does a
  // parameterID that is no number.
  EXPECT_THAT(Online::CollectRefreshingParameters(
                  XmlDocument::Parse(u"<a><b refreshing='1' parameterID='x'/><b refreshing='true' parameterID='3'/>"
                                     "<b><c refreshing='1' parameterID='4'/></b></a>")),
              ElementsAre(4));
}

TEST_F(OnlineModel, SendsEachKindOfValueItsWay) {
  Start();
  const EventSource device{.tag = u"5"}, dataSet{.tag = u"5", .showInstanceDatasetIcon = true};
  const auto expect = [&](CUIEventBase&& event, const std::vector<Text>& calls) {
    TakeCalls();
    Controller().FireEvent(event);
    EXPECT_THAT(TakeCalls({u"set", u"write", u"command 13", u"command 15", u"read"}), ElementsAreArray(calls));
  };
  const auto written = [](const Text& value) -> std::vector<Text> {
    return {u"set 5 " + value, u"write 5", u"command 13 5", u"read 5", u"read 5"};  // read back, and the view's own
  };
  // -1 goes out as an unsigned 32-bit number with all bits set.
  expect(CBitEnumSetEvent(device, -1, true), written(u"4294967295"));
  expect(CGenericSetEvent(device, u"1.1.2000", true), written(u"1.1.2000"));
  expect(COptionSetEvent(device, CChoice(u"On", u"2")), written(u"2"));
  expect(CComboBoxSetEvent(device, CChoice(), -1), {});
  expect(CTextDataSetEvent(device, u"x", false), {});
  // Unlike the invalid text above, an invalid generic value makes the model read the parameter
  // again.
  expect(CGenericSetEvent(device, u"x", false), {u"read 5"});
  expect(CTextDataSetEvent({.tag = u"five"}, u"x", true), {});
  // A value of the instance data set goes out in one command as XML, without set or write. The
  // apostrophe may stay as it is because the attribute stands in double quotes.
  expect(CTextDataSetEvent(dataSet, u"<'&\"", true),
         {u"command 15 <ApplyData parameterId=\"5\" newValue=\"&lt;'&amp;&quot;\"/>", u"read 5"});
  // A refused set ends the chain: no write, no command 13 and no read follow.
  dtm->refusal = u"No";
  expect(CTextDataSetEvent(device, u"x", true), {u"set 5 x"});
}

TEST_F(OnlineModel, LocksTheFieldsOnlyForAnActivationOrAState) {
  Start();
  const auto isLocked = [&] { return Find(u"edit", u"5").readOnly; };
  EXPECT_TRUE(isLocked());
  Notify(kParameterChanged, u"5");
  EXPECT_FALSE(isLocked());
  Enter(u"5", u"2");
  EXPECT_FALSE(isLocked());
  for (const auto kind : {kDownloadEnded, kUploadEnded, kValueChanged}) {
    Notify(kind);
    EXPECT_FALSE(isLocked()) << kind;
  }
  Notify(kDtmInfo, u"<DTMInfo state='Online'/>");
  EXPECT_TRUE(isLocked());

  TakeCalls();
  Notify(kDtmInfo, u"<DTMInfo state='CommunicationSet'/>");
  // In this state the announcement that unlocked the field before has no effect.
  Notify(kParameterChanged, u"5");
  EXPECT_TRUE(isLocked());
  EXPECT_THAT(TakeCalls({u"command 0"}), ElementsAre(u"command 0 "));
}

TEST_F(OnlineModel, AsksForTheStateOfTheNavigationOnceForABurst) {
  Start();
  TakeCalls();
  // x is no parameter and must not use up the one open question; 5 asks it, and 6 and 7 find it
  // still open.
  for (const char16_t* id : {u"x", u"5", u"6", u"7"}) Notify(kParameterChanged, id);
  // The answer closes the question, so the next changed parameter, 9, may ask again; the changed
  // description of 8 asks nothing.
  Notify(kNavigationStatus);
  Notify(kDescriptionChanged, u"8");
  Notify(kParameterChanged, u"9");
  EXPECT_THAT(TakeCalls(), ElementsAre(u"command 16 5", u"command 16 9"));

  // One that failed will never be answered.
  Notify(kNavigationStatus);
  dtm->failingCommand = EditSession::kUpdateNavigation;
  // Were the failed question for 5 still taken as open, 6 would not ask.
  for (const char16_t* id : {u"5", u"6"}) Notify(kParameterChanged, id);
  EXPECT_THAT(TakeCalls(), ElementsAre(u"command 16 5", u"command 16 6"));
}

TEST_F(OnlineModel, ARunHoldsNavigationReadsAndRebuildsBackAndAlwaysEnds) {
  dtm->items[u"IsConsistencyUploadNeeded"] = u"1";
  dtm->showsMessages = false;
  Start();
  EXPECT_FALSE(Find(u"button", u"##TOOLBAR_PRINT_UI").window);
  Select(2);
  // The handle turns false once its window is destroyed, which tells a rebuild from a view left
  // alone.
  const Gui::Window before = Controller().FindView(2)->GetHwnd();

  Notify(kConsistencyStarted);
  Notify(kConsistencyProgress, u"57");
  Notify(kValueChanged);
  Notify(kViewLayoutChanged);
  TakeCalls();
  // Four times the span in which a read comes once the run is over, so the silence is not just a
  // short wait.
  Gui::Clock::Advance(20000);
  EXPECT_THAT(TakeCalls({u"read"}), IsEmpty());
  EXPECT_TRUE(Find(u"entry", u"2").disabled);
  EXPECT_EQ(Find(u"pane", u"9").text, u"##ONLINE_CONSISTENCY_INPROGRESS");
  EXPECT_TRUE(before);

  Notify(kConsistencyEnded, u"error");
  EXPECT_FALSE(before);
  EXPECT_FALSE(Find(u"entry", u"2").disabled);
  EXPECT_TRUE(Find(u"entry", u"2").selected);
  EXPECT_EQ(Find(u"button", u"##TOOLBAR_PRINT_UI").Line(), u"button - {} icon=202 tip={##TOOLBAR_PRINT_UI}");
  TakeCalls();
  Gui::Clock::Advance(5000);
  EXPECT_THAT(TakeCalls({u"read"}), ElementsAre(u"read 5"));

  dtm->showsMessages = true;
  // An end without a start still reports its error, now that messages are shown.
  Notify(kConsistencyEnded, u"error");
  EXPECT_THAT(TakeCalls({u"message", u"command 11"}), ElementsAre(u"message ##ERROR_CREATING_ONLINE_CONSISTENCY",
                                                                  u"command 11 ##ERROR_CREATING_ONLINE_CONSISTENCY"));
}

TEST_F(OnlineModel, ARunEndsAndTheFrameThawsAlsoWhenItsRefreshFails) {
  Start();
  Notify(kConsistencyStarted);
  dtm->info = u"<DTMInfo state='CommunicationSet'/>";
  dtm->failingCommand = EditSession::kOpen;
  TakeCalls();
  Notify(kConsistencyEnded, u"success");
  // Proves that the refresh was tried; without that call the checks below would say nothing about
  // its failure.
  ASSERT_THAT(TakeCalls(), Contains(u"command 0 "));
  EXPECT_FALSE(IsFrameFrozen());
  EXPECT_FALSE(Find(u"entry", u"1").disabled);
}

TEST_F(OnlineModel, ARebuildKeepsScrollPositionAndFocusAndFallsBackToTheRoot) {
  Text fields;
  for (int id = 1; id <= 40; ++id) fields += Format(u"<FdtTextControl id='%d' tag='%d'/>", id, 100 + id);
  SetView(2, fields);
  Start();
  Select(2);
  Controller().FindView(2)->SetScrollOffset({0, 300});
  int focusLosses = 0;
  const Gui::Window close = Find(u"button", u"##BUTTON_LABEL_CLOSE").window;
  close.SetFocus();
  // A focus lost and given back would pass the HasFocus check, so the losses are counted.
  close.OnKillFocus([&](Gui::FocusLoss) { ++focusLosses; });

  Notify(kValueChanged);
  EXPECT_EQ(Controller().FindView(2)->GetScrollOffset(), (Gui::Point{0, 300}));
  EXPECT_TRUE(close.HasFocus());
  EXPECT_EQ(focusLosses, 0);
  // The handler refers to a local variable and must be gone before that is.
  close.OnKillFocus({});

  dtm->layout = u"<NavigationArea hide='1'><Entry assignedApplicationViewId='1' tag='RootItem'/></NavigationArea>";
  // The new layout has no entry for view 2, so view 1 takes its place.
  Notify(kValueChanged);
  EXPECT_EQ(Controller().GetActiveViewId(), 1u);
  EXPECT_TRUE(Find(u"entry", u"1").selected);
}

TEST_F(OnlineModel, ReadsForTheGaugesWhenTheyComeToTheFrontOfAConnectedControl) {
  constexpr ViewId kView = MenuIds::PhysicalLayer(3);
  dtm->viewLayouts[kView] = Format(
      u"<ApplicationArea><TabbedContainer viewId='%u'><GenericView viewId='%u'/></TabbedContainer></ApplicationArea>",
      kView, MenuIds::MeasuredValues(3));
  Start();
  TakeCalls();
  Controller().ActivateView(kView);
  EXPECT_THAT(TakeCalls({u"command 23"}), ElementsAre(u"command 23 tb_seg_3_view_1", u"command 23 tb_seg_3_view_2"));

  // The control is still connected here, so a rebuild by itself does not read. After that the
  // state Configured keeps even an activation from reading.
  Notify(kViewLayoutChanged);
  Notify(kDtmInfo, u"<DTMInfo state='Configured'/>");
  Controller().ActivateView(kView);
  EXPECT_THAT(TakeCalls({u"command 23"}), IsEmpty());
}

TEST_F(OnlineModel, ClosesOldViewsFromTwentyOnAndBuildsThemAgain) {
  SetView(MenuIds::PhysicalLayer(3), {});
  Start();
  Controller().ActivateView(MenuIds::PhysicalLayer(3));
  for (ViewId id = 2; id <= 18; ++id) Select(id);
  EXPECT_TRUE(Controller().FindView(1));
  // Selecting 19 closes 1 to 14; the five newest stay, with view 0 and the physical layer view.
  Select(19);
  std::vector<ViewId> open;
  for (const auto& [id, view] : Controller().GetViews()) open.push_back(id);
  EXPECT_THAT(open, ElementsAre(0, 15, 16, 17, 18, 19, MenuIds::PhysicalLayer(3)));
  Select(2);
  EXPECT_EQ(Find(u"edit", u"5").text, u"1");
}

TEST_F(OnlineModel, AsksTheDtmForHelpAndPrintoutAndFollowsItsLanguage) {
  Start();
  Gui::User::Click(Find(u"icon", u"help").window);
  Select(2);
  Gui::User::Click(Find(u"icon", u"help").window);
  Controller().RequestHelp(2, 77);
  Click(u"##TOOLBAR_PRINT_UI");
  Gui::Application::ProcessEvents();
  EXPECT_THAT(TakeCalls({u"ShowHelp", u"Print"}),
              ElementsAre(u"ShowHelp 1", u"ShowHelp 2002", u"ShowHelp 77", u"PrintRequest 3"));

  dtm->texts = {{u"BUTTON_LABEL_CLOSE", u"Fermer"}, {u"TOOLBAR_HOME", u"Accueil"}};
  Notify(kDtmInfo, u"<DTMInfo languageChanged='1'/>");
  EXPECT_TRUE(Find(u"button", u"Accueil").window);
  // The click only asks for closing and disables the button; the session ends with Release.
  Click(u"Fermer");
  EXPECT_TRUE(Find(u"button", u"Fermer").disabled);
  EXPECT_TRUE(Release());
  EXPECT_THAT(TakeCalls({u"close", u"command 14", u"command 1 "}),
              ElementsAre(u"close id", u"command 14 ", u"command 1 CancelConsistencyUpload"));
}

TEST_F(OnlineModel, RunsAMethodInAViewOfItsOwnAndGivesEverythingBack) {
  dtm->info = u"<DTMInfo state='Online' userLevel='maintenance'/>";
  Start();
  Select(2);
  dtm->queuesMethods = false;
  Click(u"Calibrate");
  EXPECT_FALSE(Find(u"entry", u"2").disabled);
  dtm->queuesMethods = true;
  Click(u"Calibrate");
  EXPECT_TRUE(Find(u"entry", u"2").disabled);
  const Gui::Window before = Controller().FindView(2)->GetHwnd();

  Notify(kEditActionStarted, kStep);
  Notify(kEditActionEnded);
  EXPECT_FALSE(Find(u"button", u"Go").window);
  Notify(kMethodStep, kStep);
  // The view of the method carries the help number of view 2, from which it was started.
  EXPECT_EQ(Controller().FindView(CMethodProxy::kMethodViewId)->GetHwnd().HelpId(), 2002u);
  Notify(kValueChanged);
  TakeCalls();
  Enter(u"it's", u"42");
  Click(u"Go");
  // The second click must not send another response to the same step.
  Click(u"Go");
  const auto calls = TakeCalls();
  ASSERT_EQ(calls.size(), 1u);
  EXPECT_THAT(calls[0].ToUtf8(), testing::HasSubstr(R"(<Response clicked="ok"><Value tag="it's" value="42"/>)"));

  EXPECT_FALSE(Release());
  EXPECT_THAT(TakeCalls(), ElementsAre(u"message ##ONLINEUI_CANNOT_CLOSE_UI"));

  Notify(kMethodEnded);
  EXPECT_EQ(Controller().GetUserLevel(), u"maintenance");
  EXPECT_EQ(Controller().GetActiveViewId(), 2u);
  EXPECT_FALSE(Find(u"entry", u"2").disabled);
  // The change announced during the method was held back, and the rebuild is made up for at the
  // end.
  EXPECT_FALSE(before);

  Click(u"Calibrate");
  control->Close();
  EXPECT_THAT(TakeCalls(), Contains(u"cancel method"));
}

TEST_F(OnlineModel, WaitsForAnActionAroundAnEditOnce) {
  dtm->info = u"<DTMInfo state='Online' userLevel='observer'/>";
  Start();
  dtm->queuedCommands = {12};
  TakeCalls();
  Select(2);
  Notify(kEditActionStarted, kStep);
  // Neither this nor the new layout ends the action; its step stays until kEditActionEnded.
  Notify(kMethodEnded);
  Notify(kViewLayoutChanged);
  EXPECT_TRUE(Find(u"button", u"Go").window);
  Notify(kEditActionEnded);
  // Counted from before Select(2), so the command is not sent again when the action ends.
  EXPECT_EQ(TakeCalls({u"command 12"}).size(), 1u);
  EXPECT_EQ(Controller().GetActiveViewId(), 2u);
  EXPECT_FALSE(Find(u"entry", u"2").disabled);
  EXPECT_FALSE(Controller().IsWriteAllowed());

  dtm->queuedCommands = {13};
  Controller().FireEvent(CTextDataSetEvent({.tag = u"5"}, u"2", true));
  EXPECT_TRUE(Find(u"button", u"##BUTTON_LABEL_CLOSE").disabled);
  Notify(kEditActionEnded);
  EXPECT_TRUE(Release());
}

}  // namespace
