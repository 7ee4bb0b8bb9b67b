/*
 * Checks when the date picker sends a change, when it drops one and which icon it shows. The
 * fixture gives the picker the date 2013-12-04 and puts a text field behind it. StepTheYear makes
 * a change by key, and Return or a click into the other field completes it.
 */
#include "tests/ui/framework/controls/DisplayTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DatePickerTest : public DisplayTest {
 protected:
  DatePickerTest() {
    ShowView(u"<FdtDatePickerControl tag='5'/><FdtTextControl tag='6'/>");
    Give(u"value='2013-12-04'");
  }

  Gui::Thing Picker() const { return Find(u"edit", u"5"); }
  void StepTheYear() {
    Picker().window.SetFocus();
    // With the focus just gained, Up raises the year: 2013-12-04 becomes 2014-12-04.
    Gui::User::Key(window, u"Up");
  }
  void Leave() { Gui::User::Click(Find(u"edit", u"6").window); }
};

TEST_F(DatePickerTest, SendsAChangeOnceOnEnterOrOnLeaving) {
  Picker().window.SetFocus();
  Gui::User::Key(window, u"Return");
  EXPECT_THAT(model.TakeEvents(), IsEmpty());

  StepTheYear();
  Gui::User::Key(window, u"Return");
  // Return has sent the change already, so leaving must not send it again.
  Leave();
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"value 5 {2014-12-04}"));

  model.onEvent = [](CUIEventBase& event) { event.SetReply(u"Too late"); };
  StepTheYear();
  Leave();
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"value 5 {2015-12-04}"));
  EXPECT_THAT(Shown(u"icon"), ElementsAre("{} icon=30 tip={Too late}"));
}

TEST_F(DatePickerTest, ControlDataSpareOnlyAChangeThatIsNotYetSent) {
  StepTheYear();
  // The step to 2014 is not sent yet, so the text resists these data while the icon follows them.
  // After Return the next data replace the text too.
  Give(u"value='2001-01-01' available='0'");
  EXPECT_EQ(Picker().text, u"2014-12-04");
  EXPECT_THAT(Icons(), ElementsAre(29));

  Gui::User::Key(window, u"Return");
  Give(u"value='2002-02-02' modified='1'");
  EXPECT_EQ(Picker().text, u"2002-02-02");
  EXPECT_THAT(Icons(), ElementsAre(31));
}

TEST_F(DatePickerTest, DropsAChangeWhenTheProgramTakesTheFocusOrTheRightToEdit) {
  StepTheYear();
  window.ClearFocus(Gui::FocusLoss::Taken);
  EXPECT_EQ(Picker().text, u"2013-12-04");

  StepTheYear();
  Give(u"enabled='0'");
  // Without the right to edit the key has no effect, so leaving finds nothing to send.
  StepTheYear();
  Leave();
  EXPECT_THAT(Shown(u"edit"), ElementsAre("{2013-12-04} readonly"));

  ShowView(u"<FdtDatePickerControl tag='5' enabled='true'/>");
  Give(u"value='2013-12-04' enabled='1'");
  EXPECT_THAT(Shown(u"edit"), ElementsAre("{2013-12-04} readonly disabled"));
  EXPECT_THAT(model.events, IsEmpty());
}

TEST_F(DatePickerTest, NeverSendsWhatItsValidatorRefuses) {
  // A date is no number from 1 to 4, so the step is refused with an icon and no event.
  Give({}, u"<Validator type='numericRange' min='1' max='4'/>");
  StepTheYear();
  Leave();
  EXPECT_THAT(model.events, IsEmpty());
  EXPECT_THAT(Icons(), ElementsAre(30));
}

TEST_F(DatePickerTest, ATextThatIsNoDateIsNotAvailable) {
  for (const Text value : {u"", u"04.12.2013", u"0000-00-00", u"2013-02-30"}) {
    // A valid date, here a leap day, restores icon 34 first, so that the 29 below stems from the
    // value under test.
    Give(u"value='2012-02-29'");
    EXPECT_THAT(Icons(), ElementsAre(34));
    Give(u"value='" + value + u"'");
    // Data without a value must not make the picker available again.
    Give(u"label='Data without a value'");
    EXPECT_THAT(Icons(), ElementsAre(29)) << value;
  }
  EXPECT_EQ(Picker().text, u"1900-01-01");
}

}  // namespace
