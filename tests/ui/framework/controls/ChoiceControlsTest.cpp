/*
 * Drives the list, bit, option and push button controls as a user would and compares the events
 * that reach the model. Tests build a view with Show, feed it values with Data, act, and then
 * empty the record with TakeEvents, so that the next comparison starts afresh. An event reads as
 * its kind, the tag of the control and the value in braces, such as "choice 5 {3}".
 */
#include "tests/ui/framework/controls/EditorTest.h"

namespace {

class ListControl : public EditorTest {
 protected:
  Gui::ComboBox List() const { return Gui::ComboBox(Find(u"list", u"5").window); }
  Text Shown() const { return List().GetText(); }
  void Pick(const Text& entry) { ASSERT_TRUE(Gui::User::Pick(List(), entry)); }
  void ShowCustomList() {
    Show(u"FdtCustomComboBoxControl");
    Data(u"value='1'", kChoices);
  }
  void ChooseNextByKey() {
    // The focus moves as if the user had gone on, unlike in TakeFocus, where the program takes it
    // away and an open change is dropped.
    List().SetFocus(Gui::FocusLoss::Left);
    Press(u"Down");
  }
};

TEST_F(ListControl, BothKindsFollowTheChoicesAndTheValueOfTheirData) {
  for (const Text type : {u"FdtComboBoxControl", u"FdtCustomComboBoxControl"}) {
    SCOPED_TRACE(type);
    Show(type, {}, kChoices);
    Data(u"value='2' available='0'");
    EXPECT_EQ(Shown(), u"Two");
    EXPECT_EQ(Icon(), Icons::kNotAvailable);
    // Data with a collection replace the entries, data without one keep them. Here three entries
    // shrink to one, and the unchanged value 2 finds its new caption.
    Data(u"value='2'", u"<ChoiceCollection><Choice tag='2' caption='Deux'/></ChoiceCollection>");
    EXPECT_EQ(List().Count(), 1);
    EXPECT_EQ(Shown(), u"Deux");
    // Neither a missing value nor one without an entry, such as 9, selects anything, and filling
    // the list from data sends no event.
    Data(u"");
    EXPECT_EQ(List().Selection(), -1);
    Data(u"value='9'", kChoices);
    EXPECT_EQ(List().Selection(), -1);
    EXPECT_EQ(model.TakeEvents(), Texts());

    RefuseWith(u"No");
    // A refused choice stays on show with the reply as its tip, until the next data bring back a
    // value.
    Pick(u"Three");
    EXPECT_EQ(model.TakeEvents(), Texts{u"choice 5 {3}"});
    EXPECT_EQ((Texts{Shown(), Tip()}), (Texts{u"Three", u"No"}));
    Data(u"value='1'");
    EXPECT_EQ(Shown(), u"One");
    EXPECT_EQ(Icon(), Icons::kBlank);
  }
}

TEST_F(ListControl, ThePlainOneCommitsEveryStepAndIsDisabledWithoutTheRight) {
  Show(u"FdtComboBoxControl", {}, kChoices);
  Data(u"value='1'");
  // The plain list sends at the key press itself, without waiting for Return or for the focus to
  // leave.
  ChooseNextByKey();
  EXPECT_EQ(model.TakeEvents(), Texts{u"choice 5 {2}"});
  ForbidWriting();
  EXPECT_FALSE(List().IsEnabled());
}

TEST_F(ListControl, TheCustomOneCommitsOnlyAChangeThatTheUserSettlesOn) {
  ShowCustomList();
  // One is the value already, so neither picking it nor Return sends anything. The step down to
  // Two then waits, marked as modified, until Return.
  Pick(u"One");
  Press(u"Return");
  ChooseNextByKey();
  EXPECT_EQ(model.TakeEvents(), Texts());
  EXPECT_EQ(Icon(), Icons::kModified);
  Press(u"Return");
  EXPECT_EQ(model.TakeEvents(), Texts{u"choice 5 {2}"});

  Data(u"value='2'");
  ChooseNextByKey();
  Leave();
  EXPECT_EQ(model.TakeEvents(), Texts{u"choice 5 {3}"});

  // With modified='1' a pick of the same entry counts as a choice, although 3 is the value
  // already.
  Data(u"value='3' modified='1'");
  Pick(u"Three");
  EXPECT_EQ(model.TakeEvents(), Texts{u"choice 5 {3}"});
}

TEST_F(ListControl, TheCustomOneCommitsAChoiceOnceAndNothingOnTheWayThrough) {
  // In the second round data with the chosen value arrive before Return, in the first none do.
  // Either way the pick itself sends the one event, and Return and two departures add nothing.
  for (const Text meanwhile : {u"", u"value='2' modified='1'"}) {
    SCOPED_TRACE(meanwhile);
    ShowCustomList();
    Pick(u"Two");
    if (!meanwhile.empty()) Data(meanwhile);
    Press(u"Return");
    Leave();
    Press(u"Shift+Tab");
    ASSERT_TRUE(List().HasFocus());
    Leave();
    EXPECT_EQ(model.TakeEvents(), Texts{u"choice 5 {2}"});
  }

  // The value is still marked as modified from the last round, so the first Return sends it again,
  // and the second finds it sent.
  Press(u"Shift+Tab");
  Press(u"Return");
  Press(u"Return");
  EXPECT_EQ(model.TakeEvents(), Texts{u"choice 5 {2}"}) << "he comes back to send a modified value again";
}

TEST_F(ListControl, TheCustomOneShowsNoChoiceThatItHasNotSent) {
  ShowCustomList();
  Pick(u"Two");
  // The data still say 1, but 2 has been sent since, so going back to One has to be sent as well.
  Pick(u"One");
  EXPECT_EQ(model.TakeEvents(), (Texts{u"choice 5 {2}", u"choice 5 {1}"}));

  Data(u"");
  Pick(u"Three");
  EXPECT_EQ(Shown(), u"") << "there is no value to change";
  // The pick made while there was no value must not turn up as a change once a value arrives.
  Data(u"value='1'");
  Leave();
  EXPECT_EQ(model.TakeEvents(), Texts());
}

TEST_F(ListControl, DataSpareAnOpenListAndAnUncommittedChoice) {
  ShowCustomList();
  ChooseNextByKey();
  Data(u"value='1'", kChoices);
  EXPECT_EQ(Shown(), u"Two");
  // The entries swap places. The open choice has to be kept by its tag 2, since its old index 1
  // now belongs to tag 1.
  Data(u"value='1'", u"<ChoiceCollection><Choice tag='2' caption='Deux'/><Choice tag='1'/></ChoiceCollection>");
  Leave();
  EXPECT_EQ(model.TakeEvents(), Texts{u"choice 5 {2}"});

  Data(u"value='1'", kChoices);
  ASSERT_TRUE(Gui::User::OpenList(List()));
  Data(u"value='1'", kChoices);
  // New data must not close the open list, but their value 3 is what shows after Escape.
  Data(u"value='3'", kChoices);
  EXPECT_TRUE(List().IsOpen());
  Press(u"Escape");
  Leave();
  EXPECT_EQ(Shown(), u"Three");
  EXPECT_EQ(model.TakeEvents(), Texts()) << "the value from before the list opened is not written back";
}

TEST_F(ListControl, AnUncommittedChoiceGoesWithTheFocusOrTheRightToEdit) {
  ShowCustomList();
  ChooseNextByKey();
  TakeFocus();
  EXPECT_EQ(Shown(), u"One");
  EXPECT_EQ(Icon(), Icons::kBlank);

  ChooseNextByKey();
  Gui::User::OpenList(List());
  // Losing the right to edit closes the list and drops the open choice, even though the data mark
  // the value as modified.
  Data(u"value='1' enabled='0' modified='1'");
  EXPECT_FALSE(List().IsOpen());
  EXPECT_EQ(Shown(), u"One");

  EXPECT_TRUE(List().IsEnabled());
  // The list stays enabled as a window, so a pick is still possible. It has to be undone, and
  // Return must not send the modified value either.
  Pick(u"Three");
  EXPECT_EQ(Shown(), u"One");
  Press(u"Return");
  Leave();
  EXPECT_EQ(model.TakeEvents(), Texts());
}

// Finds the buttons of the control under test by its tag 5. Checks, Places and Click share the
// order in which All returns them, counted from 0.
class ButtonControls : public EditorTest {
 protected:
  std::vector<Gui::Thing> Buttons() const { return All(u"button", u"5"); }
  /// Such as "x-x".
  std::string Checks() const {
    std::string checks;
    for (const Gui::Thing& button : Buttons()) checks += Gui::Button(button.window).IsChecked() ? 'x' : '-';
    return checks;
  }
  /// From the first.
  std::vector<Gui::Point> Places() const {
    std::vector<Gui::Point> places;
    for (const Gui::Thing& button : Buttons()) {
      const Gui::Rect first = Buttons()[0].window.GetRect(), rect = button.window.GetRect();
      places.push_back({rect.x - first.x, rect.y - first.y});
    }
    return places;
  }
  void Click(std::size_t index) { ASSERT_TRUE(Gui::User::Click(Buttons().at(index).window)); }

  // The third entry covers the two bits 8 and 4, and its button is checked when both are set.
  static constexpr char16_t kBits[] =
      u"<BitEnumerator value='1' label='One' tooltip='First'/><BitEnumerator value='2' label='Two'/>"
      u"<BitEnumerator value='12' label='Three'/>";
};

TEST_F(ButtonControls, BitsShowTheirValueAndCommitAllOfIt) {
  Show(u"FdtBitEnumeratedControl", {}, kBits);
  EXPECT_EQ(Places(), (std::vector<Gui::Point>{{0, 0}, {0, 26}, {0, 52}}));
  EXPECT_EQ(Buttons().at(0).tip, u"First");
  // 5 is 4 + 1: the 4 alone does not check the button for 12. 29 is 16 + 8 + 4 + 1 and does, while
  // its 16 belongs to no button.
  Data(u"value='5'");
  EXPECT_EQ(Checks(), "x--");
  Data(u"value='29'", u"<Validator type='numericRange' max='29'/>");
  EXPECT_EQ(Checks(), "x-x");

  // The whole value is sent, 16 included: 29 without 12 is 17, then 29 again, and with 2 added 31,
  // which exceeds the maximum and is sent as invalid.
  Click(2);
  Click(2);
  Click(1);
  EXPECT_EQ(model.TakeEvents(), (Texts{u"bits 5 {17}", u"bits 5 {29}", u"bits 5 {31} invalid"}));
  EXPECT_EQ(Icon(), Icons::kInvalid);

  // The click to 31 left all three checked, and a value that is no number still shows them so.
  Data(u"value='many' modified='1'");
  EXPECT_EQ(Checks(), "xxx");
  EXPECT_EQ(Icon(), Icons::kModified);
  Data(u"value='1' available='0'");
  EXPECT_EQ(Checks(), "---");
}

TEST_F(ButtonControls, BitsTakeAnErrorUnderEitherName) {
  Show(u"FdtBitEnumeratedControl", {}, kBits);
  Data(u"inconsistentFlag='A'");
  EXPECT_EQ(Tip(), u"A");
  Data(u"semanticError='B'");
  EXPECT_EQ(Tip(), u"B");
  Data(u"");
  EXPECT_EQ(Icon(), Icons::kBlank);
}

TEST_F(ButtonControls, OptionsCommitAChangeOfChoice) {
  Show(u"FdtOptionControl", {}, kChoices);
  EXPECT_EQ(Checks(), "x--");
  // Without a value the first choice is checked, so clicking it is no change.
  Click(0);
  RefuseWith(u"No");
  Click(2);
  EXPECT_EQ(model.TakeEvents(), Texts{u"choice 5 {3}"});
  EXPECT_EQ(Checks(), "--x");
  EXPECT_EQ(Tip(), u"No");

  // A value that matches no choice checks none, whereas a missing value falls back to the first.
  Data(u"value='9'");
  EXPECT_EQ(Checks(), "---");
  Data(u"");
  EXPECT_EQ(Checks(), "x--");
}

TEST_F(ButtonControls, OptionsStandInLines) {
  // Steps are 110 across and 26 down. With two items a line the third choice goes below the first
  // when horizontal, at {0, 26}, and otherwise begins a second column at {110, 0}. A count of 0
  // sets no limit to the horizontal line.
  const std::pair<Text, std::vector<Gui::Point>> cases[] = {
      {u"", {{0, 0}, {0, 26}, {0, 52}}},
      {u"itemsEachLine='0' horizontal='1'", {{0, 0}, {110, 0}, {220, 0}}},
      {u"itemsEachLine='1' horizontal='1'", {{0, 0}, {0, 26}, {0, 52}}},
      {u"itemsEachLine='2' horizontal='1'", {{0, 0}, {110, 0}, {0, 26}}},
      {u"itemsEachLine='2'", {{0, 0}, {0, 26}, {110, 0}}},
  };
  for (const auto& [attributes, places] : cases) {
    Show(u"FdtOptionControl", attributes, kChoices);
    EXPECT_EQ(Places(), places) << attributes;
  }
}

TEST_F(ButtonControls, CaptionsStayReadableWhileTheButtonsAreDisabled) {
  for (const Text type : {u"FdtBitEnumeratedControl", u"FdtOptionControl"}) {
    SCOPED_TRACE(type);
    // The description carries both kinds of entries, so that one string serves both types.
    Show(type, {}, Text(kBits) + kChoices);
    Data(u"value='1' enabled='0'");
    Click(1);
    EXPECT_EQ(model.TakeEvents(), Texts());
    // While disabled, the buttons give up their text to labels that are not greyed. Enabling them
    // brings the text back and removes the labels.
    EXPECT_EQ(Buttons().at(2).text, u"");
    const Gui::Thing caption = All(u"label", u"5").at(2);
    EXPECT_EQ(caption.text, u"Three");
    EXPECT_FALSE(caption.disabled || caption.cut);

    Data(u"value='1'");
    EXPECT_TRUE(All(u"label", u"5").empty());
    EXPECT_EQ(Buttons().at(2).text, u"Three");
    EXPECT_FALSE(Buttons().at(2).disabled || Buttons().at(2).cut);
  }
}

TEST_F(ButtonControls, APushButtonFiresItsActionWithItsTag) {
  Show(u"FdtButtonControl", u"actionId='7' label='Go' enabled='0'");
  Click(0);
  EXPECT_EQ(model.TakeEvents(), Texts());

  // Data that do not mention enabled lift the enabled='0' of the description.
  Data(u"label='Start'");
  EXPECT_EQ(Buttons().at(0).text, u"Start");
  Text argument;
  // The recorded event does not show the argument, so the handler takes it from the event. The
  // cast to a reference throws if the event is of another type.
  model.onEvent = [&](CUIEventBase& event) { argument = dynamic_cast<CActionEvent&>(event).GetActionArgument(); };
  Click(0);
  // The button keeps the focus after the click: Return fires it a second time, the letter does
  // not.
  Press(u"Return");
  Press(u"A");
  EXPECT_EQ(model.TakeEvents(), (Texts{u"action 7", u"action 7"}));
  EXPECT_EQ(argument, u"5");

  ForbidWriting();
  EXPECT_TRUE(Buttons().at(0).disabled);
}

}  // namespace
