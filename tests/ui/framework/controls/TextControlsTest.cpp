/*
 * Tests the editable text control and its variants for numbers, packed ASCII and enumerations. A
 * test shows one control with tag 5, feeds it control data, types or pastes as a user would, and
 * checks the box, its icon and the events sent to the model. Typed text is held back until Enter
 * or leaving commits it, and much of the testing concerns what happens to it when data, focus or
 * rights change before that. Taking the events also empties the list, so each check sees what came
 * after the last one.
 */
#include "tests/ui/framework/controls/EditorTest.h"
#include "ui/framework/controls/FdtTextControl.h"

namespace {

class TextControl : public EditorTest {
 protected:
  // Looks the box up anew at each call, because showing or hiding the control changes its window.
  // The result is false when there is no such window.
  Gui::Edit Box() const { return Gui::Edit(Find(u"edit", u"5").window); }
  Text Shown() const { return Box().GetText(); }
  // A failed ASSERT leaves this helper but not the test that called it, so the test goes on with
  // its next line.
  void Type(const Text& text) { ASSERT_TRUE(Gui::User::Type(Box(), text)); }
  void Paste(const Text& text) { ASSERT_TRUE(Gui::User::Paste(Box(), text)); }
};

TEST_F(TextControl, CommitsWhatWasTypedOnceByEnterOrByLeaving) {
  Show(u"FdtTextControl");
  Data(u"value='old'");
  Gui::User::Click(Box());
  // Enter and leaving commit nothing as long as nothing was typed.
  Press(u"Return");
  Leave();
  Type(u"one");
  EXPECT_EQ(model.TakeEvents(), Texts());
  EXPECT_EQ(Icon(), Icons::kModified);

  Press(u"Return");
  // The text is already committed, so neither the second Enter nor leaving sends it again.
  Press(u"Return");
  Leave();
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {one}"});

  Type(u"two");
  Press(u"Tab");
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {two}"});
}

TEST_F(TextControl, ShowsTheWorstStateOfItsValue) {
  struct Case {
    Text data;
    int icon;
    Text tip;
    StatusLevel level;
  };
  // The order of rank is not available, invalid, modified, refreshing. The validator's message
  // goes before the semantic error, and an empty semantic error still makes the value invalid,
  // with an empty tip. The words true and false have no effect here, so the last row is a normal
  // value.
  const Case cases[] = {
      {u"value='1' available='0' semanticError='x'", Icons::kNotAvailable, u"Value is not available!",
       kLevelNotAvailable},
      {u"value='11' semanticError='x'", Icons::kInvalid, u"Numeric value must be within 1 and 10", kLevelInvalid},
      {u"value='1' semanticError='x' modified='1'", Icons::kInvalid, u"x", kLevelInvalid},
      {u"value='1' semanticError=''", Icons::kInvalid, u"", kLevelInvalid},
      {u"value='1' modified='1' refreshing='1'", Icons::kModified, u"This value is modified!", kLevelModified},
      {u"value='1' refreshing='1'", Icons::kRefreshing, u"This value is read from device periodically!",
       kLevelRefreshing},
      {u"value='1' modified='true' available='false'", Icons::kBlank, u"", kLevelNormal},
  };
  Show(u"FdtTextControl");
  for (const Case& c : cases) {
    SCOPED_TRACE(c.data);
    Data(c.data, u"<Validator type='numericRange' min='1' max='10'/>");
    EXPECT_EQ(Icon(), c.icon);
    EXPECT_EQ(Tip(), c.tip);
    EXPECT_EQ(view->GetStatusLevel(), c.level);
  }

  // With this attribute in the description the same refreshing value shows the data set icon
  // instead.
  Show(u"FdtTextControl", u"showInstanceDatasetIcon='true'");
  Data(u"value='1' refreshing='1'");
  EXPECT_EQ(Icon(), Icons::kDataSet);
}

TEST_F(TextControl, KeepsTextsThatDataLeaveOutButIsShownAgain) {
  Show(u"FdtTextControl", u"label='Tag' unit='V'");
  // Hiding removes the box and the labels, but the control keeps the texts for the time it is
  // shown again.
  Data(u"value='a' tooltip='Help' helpContextID='42' visible='0'");
  EXPECT_FALSE(Box());
  EXPECT_TRUE(All(u"label", u"5").empty());

  // Data without visible show the control again, and a help id of -1 does not replace the 42 from
  // before.
  Data(u"helpContextID='-1'");
  const auto labels = All(u"label", u"5");
  ASSERT_EQ(labels.size(), 2u);
  EXPECT_EQ((Texts{labels[0].text, labels[0].tip, Shown(), labels[1].text}), (Texts{u"Tag", u"Help", u"a", u"V"}));
  Gui::User::Click(Box());
  Press(u"F1");
  EXPECT_EQ(model.TakeEvents(), Texts{u"help 1 42"});

  // An empty tooltip differs from one left out: it clears the text.
  Data(u"tooltip=''");
  EXPECT_EQ(Find(u"label", u"5").tip, u"");
}

TEST_F(TextControl, CommitsAnInvalidTextAndShowsARefusalUntilTheNextData) {
  Show(u"FdtTextControl", {}, u"<Validator type='numericRange' max='10'/>");
  Type(u"11");
  Press(u"Return");
  // Validation does not hold a text back, it marks the event as invalid.
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {11} invalid"});

  RefuseWith(u"No");
  Type(u"9");
  Press(u"Return");
  EXPECT_EQ((Texts{Shown(), Tip()}), (Texts{u"9", u"No"}));

  // These data bring no validator, so the range check ends along with the refusal.
  Data(u"value='no validator any more'");
  EXPECT_EQ(Icon(), Icons::kBlank);
}

TEST_F(TextControl, DataSpareTypedTextButNotAFocusedBox) {
  Show(u"FdtTextControl");
  Data(u"value='10'");
  Type(u"2");
  Data(u"value='11'");
  EXPECT_EQ(Icon(), Icons::kModified);
  // TypeOn adds to the text without selecting it first, so the 5 lands behind the spared 2 and 25
  // is sent.
  Gui::User::TypeOn(window, u"5");
  Press(u"Return");
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {25}"});

  // After the commit nothing typed is pending, so new data replace the text although the box has
  // the focus.
  Data(u"value='24'");
  EXPECT_TRUE(Box().HasFocus());
  EXPECT_EQ(Shown(), u"24") << "the device's answer";

  Box().Select(0, 1);
  // Data that repeat the shown value must not write it again, or the user's selection would be
  // lost.
  Data(u"value='24'");
  EXPECT_EQ(Box().Selection(), std::pair(0, 1));
}

TEST_F(TextControl, DropsHalfTypedTextWhenTheProgramInterrupts) {
  const std::function<void()> interruptions[] = {
      [&] { TakeFocus(); },
      [&] { Controller().ActivateView(1); },
      [&] { Data(u"value='11' enabled='0'"); },
      [&] { Data(u"value='11' visible='0'"), Data(u""); },
      [&] { ForbidWriting(); },
  };
  for (const auto& interrupt : interruptions) {
    SCOPED_TRACE(&interrupt - interruptions);
    Show(u"FdtTextControl");
    Data(u"value='10'");
    Type(u"2");
    // This value cannot show while the 2 is pending. That it appears after the interruption proves
    // that the control had kept it.
    Data(u"value='11'");
    interrupt();
    EXPECT_EQ(Shown(), u"11");
    EXPECT_EQ(Icon(), Icons::kBlank);
    Press(u"Return");
    Leave();
    // The one event allowed is the activation that the second interruption itself causes; an empty
    // list passes too.
    EXPECT_THAT(model.TakeEvents(), testing::Each(Text(u"activated 1")));
  }
}

TEST_F(TextControl, SurvivesACommitThatClosesItsView) {
  Show(u"FdtTextControl");
  model.onEvent = [&](CUIEventBase& event) {
    // The view is closed while the control is still inside its commit, and the reply arrives after
    // that, so the control must not touch its windows when the event returns.
    Controller().CloseView(1);
    event.SetReply(u"No");
  };
  Type(u"x");
  Press(u"Return");
  // Whatever the closing has queued runs here, within the test.
  Gui::Application::ProcessEvents();
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {x}"});
  EXPECT_FALSE(Box());
}

TEST_F(TextControl, IsEditableOnlyWhenDescriptionDataAndRightsAllAllowIt) {
  // The word true is not accepted for enabled in a description, so the box stays read-only even
  // when the data enable it. An empty value in the data has the same effect.
  Show(u"FdtTextControl", u"enabled='true'");
  Data(u"enabled='1'");
  EXPECT_TRUE(Box().IsReadOnly());

  Show(u"FdtTextControl");
  Data(u"enabled=''");
  EXPECT_TRUE(Box().IsReadOnly());
  Data(u"");
  EXPECT_FALSE(Box().IsReadOnly());
  // Losing the right to write locks the box at once, without new data.
  ForbidWriting();
  EXPECT_TRUE(Box().IsReadOnly());
}

TEST_F(TextControl, StringLengthBoundsTypingAndCutsValues) {
  Show(u"FdtTextControl", u"stringLength='32' autoSize='1'");
  EXPECT_EQ(Box().GetRect().width, 32 * Gui::TextExtent(u"W").width + 6);

  Data(u"value='ABCDE' stringLength='3'");
  EXPECT_EQ(Shown(), u"ABC");
  // The box now differs from the value of the device and is marked as modified, yet leaving it
  // must send nothing.
  EXPECT_EQ(Icon(), Icons::kModified);
  Gui::User::Click(Box());
  Leave();
  EXPECT_EQ(model.TakeEvents(), Texts()) << "the cut is not the user's";

  Type(u"vwxyz");
  EXPECT_EQ(Shown(), u"vwx");
}

TEST_F(TextControl, BorrowsTheWindowsOfADialogAndGivesThemBack) {
  Show(u"FdtCaptionControl");
  const auto edit = Gui::Edit::Create(view->GetHwnd(), {300, 200, 100, 24});
  {
    CFdtTextControl borrower({77, *view, Controller()});
    // The limit is set before the box is handed over and must reach a window the control did not
    // create: of abc just ab is kept. The tag set last lets Box find the window.
    borrower.SetStringLength(2);
    borrower.AttachToWindows({}, {}, edit, {});
    borrower.Create();
    borrower.SetTag(u"5");
    Type(u"abc");
    Press(u"Return");
  }
  // The control is gone, so the box takes the text but Enter sends no event.
  Type(u"x");
  Press(u"Return");
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {ab}"});
  EXPECT_EQ(edit.GetText(), u"x");
}

TEST_F(TextControl, ANumberTakesOnlyKeysThatKeepItsForm) {
  struct Case {
    Text data, keys, shown;
  };
  // Keys that would break the form are dropped one by one. From -2a567 the minus and the a are
  // refused, then the 7 as a fourth digit; 256 stays, since the form does not check the range.
  // With %2.1f the 3, the comma and the 5 fall away. Without a type or format no key is taken.
  const Case cases[] = {
      {u"", u"1", u""},
      {u"valueType='EUInt8'", u"-2a567", u"256"},
      {u"valueType='EInt8'", u"--1289", u"-128"},
      {u"valueType='EFloat'", u"x1.E-5", u"1.E-5"},
      {u"valueType='EFloat' editFormat='%2.1f'", u"-123,.45", u"-12.4"},
      {u"valueType='EUInt16' editFormat='%4X'", u"G1A2bC", u"1A2b"},
  };
  for (const Case& c : cases) {
    Show(u"FdtNumericControl");
    Data(c.data);
    Type(c.keys);
    EXPECT_EQ(Shown(), c.shown) << c.data;
    // Giving up the focus drops the uncommitted text before the next control is shown.
    TakeFocus();
  }

  // The control of the last row is still shown, with room for four hexadecimal digits.
  Data(u"value='FFFF'");
  Type(u"1");
  EXPECT_EQ(Shown(), u"1") << "a full box takes a key in place of its selection";
}

TEST_F(TextControl, ANumberIsTrimmedAndWhatIsPastedIsJudgedAfterwards) {
  dtm->texts[u"VALIDATION_ERROR_NOTMATCH_EDITFORMAT"] = u"Wrong form";
  Show(u"FdtNumericControl", u"editFormat='%5.1f'");
  Data(u"value=' 19.0' min='  0.1'", u"<Validator type='numericRange_double' max='30'/>");
  EXPECT_EQ(Shown(), u"19.0");
  EXPECT_EQ(Icon(), Icons::kBlank);

  // 31.25 breaks both the range and the form with one decimal, and the range is reported first.
  // 1.25 lies within the range, so its form is reported.
  Paste(u"31.25");
  EXPECT_THAT(Tip().ToUtf8(), testing::EndsWith("and 30"));
  Paste(u"1.25");
  EXPECT_EQ(Tip(), u"Wrong form");
  Press(u"Return");
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {1.25} invalid"});

  // Data without a value empty a number, while the plain text control keeps its text in that case.
  Data(u"");
  EXPECT_EQ(Shown(), u"");
}

TEST_F(TextControl, AHexadecimalNumberIsSentAsADecimalOneOrNotAtAll) {
  Show(u"FdtNumericControl");
  Data(u"value='0' valueType='EUInt32' editFormat='%X' max='FFFFFFFF'");
  // FF is sent as 255. The empty text and the nine digits, too many for 32 bits, are not sent but
  // leave the box invalid.
  for (const Text text : {u"FF", u"", u"123456789"}) {
    Type(text);
    Press(u"Return");
  }
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {255}"});
  EXPECT_EQ(Icon(), Icons::kInvalid);
}

TEST_F(TextControl, PackedAsciiTakesOnlyItsCharactersInUpperCase) {
  Show(u"FdtPackedAsciiControl");
  Type(u"ab`{~ä_ 1");
  // Typing left AB_ and a blank and a 1, the other characters being refused. Backspace must get
  // past the filter and takes the 1 away.
  Press(u"Backspace");
  EXPECT_EQ(Shown(), u"AB_ ");
  Paste(u"cd_12");
  EXPECT_EQ(Shown(), u"CD_12");
  // A single character outside the set refuses the whole paste, and the old text stays.
  Paste(u"e{f");
  EXPECT_EQ(Shown(), u"CD_12");
}

TEST_F(TextControl, AnEnumerationShowsTheCaptionOfItsValue) {
  Show(u"FdtEnumTextControl");
  Data(u"value='2'", kChoices);
  EXPECT_EQ(Shown(), u"Two");
  Box().Select(0, 2);
  Data(u"value='2'", kChoices);
  EXPECT_EQ(Box().Selection(), std::pair(0, 2));

  Type(u"x");
  EXPECT_EQ(Icon(), Icons::kModified);
  // Unlike in the plain text control, new data replace a text that was typed but not committed.
  Data(u"value='3'", kChoices);
  EXPECT_EQ(Shown(), u"Three");
  EXPECT_EQ(Icon(), Icons::kBlank);

  Data(u"value='9'", kChoices);
  EXPECT_EQ(Shown(), u"");
}

}  // namespace
