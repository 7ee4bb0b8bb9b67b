/*
 * Plays edit sessions against the offline model: start, values entered, events fired, notices from
 * the DTM, release. The dtm of the fixture is set up before Start, and the calls it records show
 * what the model asked for. TakeCalls hands over what was recorded and forgets it, so calling it
 * before the step under test drops earlier calls; with prefixes it returns only the calls that
 * match.
 */
#include "tests/ui/EditModelTest.h"

#include "interfaces/EditSessionCommands.h"
#include "ui/offline/EditModel.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using namespace UpdateKind;

using OfflineModel = EditModelTest<Offline::CEditModel>;

TEST_F(OfflineModel, HoldsAnEditSessionAndLeavesTheDeviceAlone) {
  Start();
  Enter(u"5", u"2");
  Controller().FireEvent(CBitEnumSetEvent({.tag = u"6"}, 0, true));
  // A false last argument keeps a value from being sent, and so does the tag six below, which is
  // no number.
  Controller().FireEvent(CBitEnumSetEvent({.tag = u"6"}, 1, false));
  Controller().FireEvent(COptionSetEvent({.tag = u"six"}, CChoice(u"On", u"2")));
  Click(u"##TOOLBAR_PRINT_UI");
  EXPECT_TRUE(Release());
  EXPECT_THAT(TakeCalls(), ElementsAre(u"register VXMOffline.UICtrl id", u"command 0 ", u"set 5 2", u"set 6 0",
                                       u"PrintRequest 2", u"command 3 ", u"command 1 ", u"unregister id and unlock"));
}

TEST_F(OfflineModel, AStartThatFailsLeavesTheFrameUnfrozen) {
  dtm->failingCommand = EditSession::kOpen;
  EXPECT_TRUE(Failed(Init()));
  EXPECT_FALSE(IsFrameFrozen());
}

TEST_F(OfflineModel, KeepsPendingValuesWhenTheQuestionGetsNoAnswer) {
  SetParameter(u"value='2' enabled='1' modified='1'");
  Start();
  TakeCalls();
  Select(2);
  EXPECT_FALSE(Release());
  // Select(2) was held up by the same open question, so view 1 is still the active one.
  EXPECT_EQ(Controller().GetActiveViewId(), 1u);
  EXPECT_THAT(TakeCalls({u"command"}), IsEmpty());
}

TEST_F(OfflineModel, AnObserverCannotApply) {
  dtm->info = u"<DTMInfo userLevel='observer'/>";
  dtm->grantsDataSet = false;
  SetParameter(u"value='2' enabled='1' modified='1'");
  Start();
  EXPECT_TRUE(Find(u"button", u"##BUTTON_LABEL_APPLY").disabled);
  EXPECT_EQ(Find(u"pane", u"2").text, u"Data set locked");
}

TEST_F(OfflineModel, NeitherAppliesNorClosesNorRebuildsUnderAMethod) {
  SetParameter(u"value='2' enabled='1' modified='1'");
  Start();
  Click(u"Calibrate");
  Notify(kMethodStep, kStep);
  Notify(kValueChanged);
  TakeCalls();
  Click(u"##BUTTON_LABEL_OK");
  Click(u"##BUTTON_LABEL_APPLY");
  Click(u"##BUTTON_LABEL_CANCEL");
  EXPECT_THAT(TakeCalls(),
              ElementsAre(u"message ##OFFLINEUI_CANNOT_APPLY_CLOSE_UI", u"message ##OFFLINEUI_CANNOT_APPLY_DATA",
                          u"message ##OFFLINEUI_CANNOT_CLOSE_UI"));
  // The step survived kValueChanged, so no rebuild replaced it.
  EXPECT_TRUE(Find(u"button", u"Go").window);

  Notify(kMethodEnded);
  EXPECT_EQ(Controller().GetActiveViewId(), 1u);
  EXPECT_THAT(TakeCalls({u"question"}), IsEmpty());
}

TEST_F(OfflineModel, FollowsTheLanguageAndKeepsFewerViewsOpen) {
  Start();
  dtm->texts = {{u"BUTTON_LABEL_CANCEL", u"Annuler"}};
  Notify(kDtmInfo, u"<DTMInfo languageChanged='1'/>");
  EXPECT_TRUE(Find(u"button", u"Annuler").window);

  for (ViewId id = 2; id <= 9; ++id) Select(id);
  EXPECT_TRUE(Controller().FindView(1));
  // Nine views may be open together; the tenth closes older ones, among them 5, while 6 stays.
  Select(10);
  EXPECT_FALSE(Controller().FindView(5));
  EXPECT_TRUE(Controller().FindView(6));
}

}  // namespace
