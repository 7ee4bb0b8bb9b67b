/*
 * Runs the embedded control through its life against a fake DTM and a scripted model: Init
 * registers it and asks for the data set, notifications and user input pass through it, and
 * PrepareToRelease or Close gives everything back. The DTM's list of calls shows whether
 * registration and lock are returned exactly once. Many tests call back into the control from
 * inside a model handler, since closing, releasing and notifying may happen while another call is
 * still on the stack. The last test covers the texts that the DTM supplies or that are built in.
 */
#include "tests/ui/ControlTest.h"
#include "ui/framework/model/Areas.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char16_t kTwoFields[] = u"<FdtTextControl controlId='1' tag='1'/><FdtTextControl controlId='2' tag='2'/>";

class ControlFrameTest : public ControlTest {
 protected:
  using ControlTest::ControlTest;

  // Tells whether the control agrees to go. A refusal is no error: the call still returns S_OK,
  // and the answer is in the flag, which starts as false.
  bool Release() {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    EXPECT_EQ(control->PrepareToRelease(&accepted), S_OK);
    return accepted == VARIANT_TRUE;
  }
  // Gives kind and name of the first focused thing, such as "edit 1", or an empty text if nothing
  // has the focus.
  Text Focus() const {
    for (const Gui::Thing& thing : Gui::DescribeScreen(window)) {
      if (thing.focus) return thing.kind + u" " + thing.name;
    }
    return {};
  }
};

TEST_F(ControlFrameTest, NeedsADtmAndAFunctionCall) {
  model.onStart = [] { FAIL(); };
  // Starts as true, so that the control has to write its refusal; Init itself returns S_OK.
  VARIANT_BOOL accepted = VARIANT_TRUE;
  EXPECT_EQ(control->Init(u"id", u"", static_cast<IDTMBaseServices*>(dtm.Get()), &accepted), S_OK);
  EXPECT_EQ(accepted, VARIANT_FALSE);
  EXPECT_EQ(control->Init(u"id", kFunctionCall, nullptr, &accepted), S_OK);
  EXPECT_EQ(accepted, VARIANT_FALSE);
  EXPECT_TRUE(Release());
  EXPECT_THAT(dtm->calls, IsEmpty());
}

TEST_F(ControlFrameTest, GivesTheDataSetBackOnceAndOnlyWithTheModelsConsent) {
  ASSERT_TRUE(Start());
  EXPECT_TRUE(Controller().IsWriteAllowed());
  model.canClose = [] { return false; };
  EXPECT_FALSE(Release());
  EXPECT_EQ(model.shutdowns, 0);

  // The inner Release has to be refused without asking canClose again, or this would recurse. Its
  // false becomes the consent for the outer call.
  model.canClose = [&] { return !Release(); };  // asked again while the user thinks about it
  EXPECT_TRUE(Release());
  // A second Release and a Close find nothing left to do, so there is one shutdown and one
  // unregistration.
  EXPECT_TRUE(Release());
  control->Close();
  EXPECT_EQ(model.shutdowns, 1);
  EXPECT_THAT(dtm->calls, ElementsAre(u"register Test.UICtrl id", u"unregister id and unlock"));
}

TEST_F(ControlFrameTest, OnlyShowsWithoutTheDataSet) {
  // The DTM registers the control but withholds the lock. The field stays read-only even though
  // the data enables it, and at the end there is nothing to unlock.
  dtm->grantsDataSet = false;
  ASSERT_TRUE(Start());
  ShowView(kTwoFields);
  Update(u"<ControlData tag='1' value='a' enabled='1'/>");
  EXPECT_TRUE(Find(u"edit", u"1").readOnly);
  EXPECT_TRUE(Release());
  EXPECT_EQ(dtm->calls.back(), u"unregister id");
}

TEST_F(ControlFrameTest, FollowsTheUserLevel) {
  ShowView(kTwoFields);
  // The level is compared with case: "observer" and an empty level forbid writing, while
  // "Observer" does not count as an observer.
  for (const auto& [level, readOnly] : {std::pair{u"observer", true}, {u"", true}, {u"Observer", false}}) {
    EXPECT_EQ(control->UpdateUI(1, u"<DTMInfo userLevel='" + Text(level) + u"'/>"), S_OK);
    EXPECT_EQ(Find(u"edit", u"1").readOnly, readOnly) << Text(level);
  }
  EXPECT_EQ(control->UpdateUI(1, u"<DTMInfo"), E_FAIL);
  EXPECT_EQ(control->UpdateUI(100, Variant(ComPtr<IUnknown>(static_cast<IUpdateUI*>(control.Get())))), E_FAIL);
}

TEST_F(ControlFrameTest, AFailingStartLeavesNothingWithTheDtm) {
  // By now the control is registered and holds the lock, so the failure has to undo both, and the
  // model is shut down once.
  model.onStart = [] { throw ComError(E_POINTER); };
  EXPECT_FALSE(Start());
  EXPECT_TRUE(Failed(initResult));
  EXPECT_EQ(model.shutdowns, 1);
  EXPECT_EQ(dtm->calls.back(), u"unregister id and unlock");
}

TEST_F(ControlFrameTest, RefusesToCloseWhileItStarts) {
  // The refusal must not spoil the start, which goes on and succeeds.
  model.onStart = [&] { EXPECT_FALSE(Release()); };
  EXPECT_TRUE(Start());
  EXPECT_EQ(model.shutdowns, 0);
}

TEST_F(ControlFrameTest, GivesBackTheDataSetThatComesAfterItsWindowHasGone) {
  struct Dtm : FakeControlDtm {
    HRESULT RegisterActiveXControl(const Text& progId, const Text& invokeId, IUnknown* control, VARIANT_BOOL lock,
                                   VARIANT_BOOL* granted) override {
      // The control is closed before the DTM has answered, so the lock arrives at a control that
      // is already gone. It has to be returned at once, and the model must not be started.
      ComPtr<IUnknown>(control).Query<IEmbeddedControl>()->Close();  // while the frame is asked for the lock
      return FakeControlDtm::RegisterActiveXControl(progId, invokeId, control, lock, granted);
    }
  };
  const ComPtr<Dtm> closing = new Dtm;
  model.onStart = [] { FAIL(); };
  VARIANT_BOOL accepted = VARIANT_TRUE;
  control->Init(u"id", kFunctionCall, static_cast<IDTMBaseServices*>(closing.Get()), &accepted);
  EXPECT_EQ(accepted, VARIANT_FALSE);
  EXPECT_THAT(closing->calls, ElementsAre(u"register Test.UICtrl id", u"unregister id and unlock"));
}

TEST_F(ControlFrameTest, NotificationsWaitForTheEventAndKeepTheirOrder) {
  ShowView({});
  model.onEvent = [&](CUIEventBase& event) {
    // ActivateView below raises an event of its own, which would run this handler again.
    if (event.GetKind() != EventKind::Action) return;
    control->UpdateUI(100, u"a");
    Controller().ActivateView(1);  // an event inside the event
    control->UpdateUI(100, u"b");
    // Even a message loop inside the handler must not deliver a and b, as the event is still
    // running.
    PumpMessages();  // as a wait inside the DTM does
  };
  Controller().FireEvent(CActionEvent(5));
  // Sent after the event has ended, but it still queues behind a and b rather than overtaking
  // them.
  control->UpdateUI(100, u"c");
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"action 5", u"activated 1"));
  Gui::Application::ProcessEvents();
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"notice 100 {a}", u"notice 100 {b}", u"notice 100 {c}"));

  Controller().FireEvent(CActionEvent(5));
  // The second event left notices waiting; releasing the control drops them, so the model hears
  // nothing afterwards.
  EXPECT_TRUE(Release());
  model.events.clear();
  Gui::Application::ProcessEvents();
  EXPECT_THAT(model.events, IsEmpty());
}

class UnqueuedControlTest : public ControlFrameTest {
 protected:
  // The final false switches off the queue that holds notifications back.
  UnqueuedControlTest() : ControlFrameTest({u"Test.UICtrl", {}, {400, 300}, false}) {}
};

TEST_F(UnqueuedControlTest, HandsNotificationsOnInsideAnEvent) {
  Start();
  model.onEvent = [&](CUIEventBase&) { control->UpdateUI(100, u"a"); };
  Controller().FireEvent(CActionEvent(5));
  EXPECT_THAT(model.events, ElementsAre(u"action 5", u"notice 100 {a}"));
}

TEST_F(ControlFrameTest, AControlOutlivesItsViewAndItsFrameWhileItsHandlerRuns) {
  ShowView(kTwoFields);
  ASSERT_TRUE(Gui::User::Type(Find(u"edit", u"1").window, u"x"));
  // Takes away everything the running code stands on: the view, with a round of events so that
  // postponed deletions can happen, then the frame, then the test's own reference. The control
  // must keep itself alive until it has dealt with the reply.
  model.onEvent = [&](CUIEventBase& event) {
    Controller().CloseView(1);
    Gui::Application::ProcessEvents();
    control->Close();
    control = nullptr;
    event.SetReply(u"no");  // which the control goes on to show
  };
  Gui::User::Key(top, u"Return");
  EXPECT_FALSE(window);
  EXPECT_EQ(dtm->calls.back(), u"unregister id and unlock");
}

TEST_F(ControlFrameTest, TypedTextCountsWhenTheUserClosesButNotWhenTheProgramRebuilds) {
  ShowView(kTwoFields);
  Gui::User::Type(Find(u"edit", u"1").window, u"half");
  // Activating the view and loading a new layout are done by the program, so neither sends the
  // half-typed text; "activated 1" is the sole event.
  Controller().ActivateView(1);
  Gui::User::Type(Find(u"edit", u"1").window, u"half");
  Load(u"<ApplicationArea><GenericView viewId='1'/></ApplicationArea>");
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"activated 1"));

  ShowView(kTwoFields);
  Gui::User::Type(Find(u"edit", u"1").window, u"whole");
  // The pending text has to arrive before the model is asked, so that it decides on complete data.
  // After the refusal the user is back in the same field.
  model.canClose = [&] {
    EXPECT_THAT(model.TakeEvents(), ElementsAre(u"text 1 {whole}"));
    return false;
  };
  EXPECT_FALSE(Release());
  EXPECT_EQ(Focus(), u"edit 1");
}

TEST_F(ControlFrameTest, SharesTheHeightOutByPriorityAndSetsTheBarOnce) {
  ShowView({});
  const Gui::Splitter splitter(Controller().GetFrameWindow());
  EXPECT_EQ(splitter.Position(), 180);
  // Comes after the bar has been placed and so changes nothing: it is still at 180 below.
  Controller().SetNavigationAreaWidthRatio(0.5);

  const Gui::Window identification = Controller().GetIdentificationArea().GetHwnd();
  const Gui::Rect before = splitter.GetRect();
  Controller().HideIdentificationArea(true);
  // The identification area is 70 high; hiding it moves the splitter's top up by 70 and adds the
  // same to its height.
  EXPECT_EQ(splitter.GetRect(), (Gui::Rect{0, before.y - 70, 1000, before.height + 70}));
  EXPECT_EQ(splitter.Position(), 180);

  Controller().HideIdentificationArea(false);
  // Takes away the whole height of the middle and 58 more. The middle gives way first, down to 0,
  // and the identification area bears the rest: 70 - 58 = 12.
  window.Resize({1000, 700 - before.height - 58});
  EXPECT_EQ(splitter.GetRect().height, 0);
  EXPECT_EQ(identification.GetRect().height, 12);
}

TEST_F(ControlFrameTest, TabGoesRoundThePanesAndScrollsToTheFocus) {
  Load(u"<NavigationArea><Entry label='A' assignedApplicationViewId='1'/></NavigationArea>");
  IApplicationView& view = ShowView(
      u"<FdtTextControl controlId='1' tag='1'/>"
      u"<FdtTextControl controlId='2' tag='2'><Location x='5' y='2000'/></FdtTextControl>",
      u"");
  Controller().GetActionArea().AddButton(400, u"Close");
  const Gui::Tree tree = Controller().GetNavigationArea().GetTree();
  ASSERT_TRUE(tree.HasFocus());

  Gui::User::Key(top, u"Tab");
  EXPECT_EQ(Focus(), u"edit 1");
  Gui::User::TypeOn(top, u"a");
  // Leaving the field by Tab sends its text. The round then goes from the second field to the
  // action button and back to the tree.
  Gui::User::Key(top, u"Tab");
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"text 1 {a}"));
  EXPECT_EQ(Focus(), u"edit 2");
  EXPECT_GT(view.GetScrollOffset()->y, 1000);
  Gui::User::Key(top, u"Tab");
  EXPECT_TRUE(Focus().starts_with(u"button"));
  Gui::User::Key(top, u"Tab");
  EXPECT_TRUE(tree.HasFocus());

  // With its button hidden the action area drops out of the round, so going back from the tree
  // leads straight to the second field.
  Controller().HideActionArea(true);
  Gui::User::Key(top, u"Shift+Tab");
  EXPECT_EQ(Focus(), u"edit 2");
}

TEST(TextProviderTest, FallsBackOnlyWhenTheDtmHasNoText) {
  struct Dtm : FakeControlDtm {
    HRESULT GetText(const Text& key, Text* text) override {
      return fails ? E_FAIL : FakeControlDtm::GetText(key, text);
    }
    bool fails = false;
  };
  const ComPtr<Dtm> dtm = new Dtm;
  dtm->texts = {{u"UI_TEXT_0", u"Verbunden"}, {u"UI_TEXT_1", u""}, {u"NAME", u"Name"}};
  CTextProvider texts;
  texts.SetDtmBaseServices(dtm);
  EXPECT_EQ(texts.GetText(UiText::Connected), u"Verbunden");
  // An empty text from the DTM counts as an answer and is not replaced. OK is missing there and
  // comes from the built-in texts; 12 has neither and shows its key behind "##".
  EXPECT_EQ(texts.GetText(UiText::Disconnected), u"");
  EXPECT_EQ(texts.GetText(UiText::Ok), u"OK");
  EXPECT_EQ(texts.GetText(UiText{12}), u"##UI_TEXT_12");
  EXPECT_EQ(texts.GetTextOrKey(u"NAME"), u"Name");
  EXPECT_EQ(texts.GetTextOrKey(u"VXM"), u"VXM");

  // Connected was found before, but the DTM is asked again, so its failure now brings up the
  // built-in text.
  dtm->fails = true;
  EXPECT_EQ(texts.GetText(UiText::Connected), u"Connected");
  EXPECT_EQ(texts.GetText(u"NAME"), u"##NAME");
  EXPECT_EQ(texts.GetTextOrKey(u"NAME"), u"NAME");
}

}  // namespace
