/*
 * Puts buttons into a view by hand and gives them to the bit and the option control through
 * AttachToDialogItems. MakeButtons has to run first, as the buttons are looked up by id. Clicks
 * reach the model as events while the control lives.
 */
#include "tests/ui/ControlTest.h"
#include "ui/framework/controls/FdtBitEnumeratedControl.h"
#include "ui/framework/controls/FdtOptionControl.h"

namespace {

using testing::ElementsAre;

/// A view with three buttons of the ids 1 to 3: the second is checked, the third disabled.
class AttachedButtonsTest : public ControlTest {
 protected:
  void MakeButtons(Gui::Button::Kind kind) {
    for (int id = 1; id <= 3; ++id) {
      Gui::Button::Create(view.GetHwnd(), {10, id * 30, 100, 20}, {}, kind).SetId(id);
      Button(id).SetChecked(id == 2);
      Button(id).Enable(id != 3);
    }
  }
  Gui::Button Button(int id) const { return Gui::Button(view.GetHwnd().Child(id)); }

  IApplicationView& view = ShowView({});
};

TEST_F(AttachedButtonsTest, BitsWorkOnTheCheckBoxesOfADialogAndLeaveThemBehind) {
  MakeButtons(Gui::Button::Kind::CheckBox);
  {
    CFdtBitEnumeratedControl bits({1, view, Controller()});
    // The entry for 2 has no button, yet its bit has to survive a click on another one.
    bits.AttachToDialogItems({}, {}, {{u"A", u"Tip", 1, Button(1)}, {u"None", u"", 2}, {u"C", u"", 4, Button(3)}});
    bits.Create();
    bits.UpdateData(XmlDocument::Parse(u"<ControlData value='6'/>").DocumentElement());
    EXPECT_EQ(All(u"button").size(), 3u);
    EXPECT_EQ(Button(1).GetText() + Button(1).GetToolTip(), u"ATip");
    EXPECT_TRUE(Button(3).IsChecked());
    EXPECT_FALSE(Button(3).IsEnabled());
    // 6 with the bit 1 added gives 7, the 2 in it coming from the entry without a button.
    Gui::User::Click(Button(1));
  }
  // The control is gone by now but the button still takes the click, without a second event.
  ASSERT_TRUE(Gui::User::Click(Button(1)));
  EXPECT_THAT(model.events, ElementsAre(u"bits  {7}"));
}

TEST_F(AttachedButtonsTest, OptionsBeginWithTheCheckedButton) {
  MakeButtons(Gui::Button::Kind::Radio);
  CChoiceCollection choices;
  for (const CChoice& choice : {CChoice(u"None", u"n", 9), CChoice(u"A", u"a", 1), CChoice(u"B", u"b", 2)}) {
    choices.Add(choice);
  }
  CFdtOptionControl options({1, view, Controller()});
  options.AttachToDialogItems({}, {}, choices);
  // Button 2 was checked before the control took over, so clicking it changes nothing and sends
  // nothing.
  Gui::User::Click(Button(2));
  Gui::User::Click(Button(1));
  EXPECT_THAT(model.events, ElementsAre(u"choice  {a}"));
  EXPECT_TRUE(Button(1).IsChecked());
  EXPECT_FALSE(Button(2).IsChecked());
}

}  // namespace
