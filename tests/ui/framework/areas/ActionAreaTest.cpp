/*
 * Checks where the buttons, the information and the help icon of the action area stand, and which
 * events they fire. The tests change the area through its interface, find the windows by their
 * text on the screen, and compare rectangles or the events that the model has recorded. Most
 * positions follow from the control's width, which SetWidth changes where a test needs it.
 */
#include "tests/ui/framework/areas/AreaTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ActionArea : public AreaTest {
 protected:
  /// The shown window with that text.
  Gui::Window Shown(const Text& text) {
    // Looks only at what is on the screen within the area. Without a match the result is an empty
    // window, which tests as false, so the same helper proves that a button is absent.
    for (const Gui::Thing& thing : Gui::DescribeScreen(WindowOf(area)))
      if (thing.text == text) return thing.window;
    return {};
  }

  IActionArea& area = Controller().GetActionArea();
};

TEST_F(ActionArea, RightButtonsStandInTheirOrderAndMakeRoomForHelp) {
  EXPECT_TRUE(area.AddButton(100, u"OK"));
  EXPECT_TRUE(area.AddButton(200, u"Cancel", IActionArea::Side::Right, true));
  EXPECT_FALSE(area.AddButton(100, u"Twice"));
  EXPECT_FALSE(Shown(u"Twice"));
  EXPECT_EQ(Shown(u"OK").GetRect(), (Gui::Rect{780, 9, 100, 28}));
  // The last button ends 10 pixels before the edge of the 1000 pixels, and the one before it
  // stands 110 further left: 890 and 780.
  EXPECT_EQ(Shown(u"Cancel").GetRect(), (Gui::Rect{890, 9, 100, 28}));

  area.ShowHelpButton(true);
  EXPECT_EQ(Find(u"icon", u"help").window.GetRect(), (Gui::Rect{958, 7, 32, 32}));
  // The icon's 32 pixels and a gap of 10 push the buttons left by 42, from 890 to 848.
  EXPECT_EQ(Shown(u"Cancel").GetRect().x, 848);

  EXPECT_TRUE(area.RemoveButton(200));
  EXPECT_FALSE(area.RemoveButton(200));
  EXPECT_EQ(Shown(u"OK").GetRect().x, 848);

  const Text longLabel = u"A label that needs more than a hundred pixels";
  area.AddButton(300, longLabel, IActionArea::Side::Right, true);
  EXPECT_TRUE(area.SetButtonText(300, u"Short"));
  EXPECT_FALSE(area.SetButtonText(301, u"None"));
  // A button keeps the width of its longest label so far, with 10 pixels added, when a shorter one
  // follows.
  EXPECT_EQ(Shown(u"Short").GetRect().width, Gui::TextExtent(longLabel).width + 10);
}

TEST_F(ActionArea, LeftButtonsFollowTheInformationAndGiveWayToTheRightOnes) {
  area.AddButton(1, u"Left", IActionArea::Side::Left);
  area.AddButton(2, u"Right");
  EXPECT_EQ(Shown(u"Left").GetRect().x, 10);

  area.SetInfoText(u"Note", {.pixels = 80}, Gui::Colors::kAccent);
  const Gui::Rect note = Shown(u"Note").GetRect();
  EXPECT_TRUE(Gui::Label(Shown(u"Note")).Fits());
  EXPECT_EQ(note.height, 26);
  EXPECT_EQ(Shown(u"Left").GetRect().x, note.width + 23);

  EXPECT_FALSE(area.SetImage(u"missing.png"));
  EXPECT_TRUE(Shown(u"Note"));
  EXPECT_TRUE(area.SetImage(kDeviceFile));
  EXPECT_FALSE(Shown(u"Note"));
  // The picture of 160 x 106 is scaled down to the height of 26, which gives a width of 39.
  EXPECT_EQ(Find(u"picture").window.GetRect(), (Gui::Rect{10, 10, 39, 26}));
  // The button starts 13 pixels after the picture, at 10 + 39 + 13 = 62, and is 100 wide.
  EXPECT_EQ(Shown(u"Left").GetRect().Right(), 162);

  // The right button and its margin take 110 pixels. A gap of 20 between the two buttons is not
  // enough and the left one disappears; with 21 it is back.
  SetWidth(162 + 20 + 110);
  EXPECT_FALSE(Shown(u"Left"));
  SetWidth(162 + 21 + 110);
  EXPECT_TRUE(Shown(u"Left"));
}

TEST_F(ActionArea, ClickEnterAndHelpFireActionsUnlessDisabled) {
  area.AddButton(100, u"OK");
  area.AddButton(300, u"Apply");
  area.ShowHelpButton(true);
  area.EnableButton(100, false);

  Gui::User::Click(Shown(u"OK"));
  Gui::User::Click(Shown(u"Apply"));
  Shown(u"Apply").SetFocus();
  Gui::User::Key(top, u"Return");
  Gui::User::Key(top, u"F1");
  Gui::User::Click(Find(u"icon", u"help").window);
  // The click on the disabled button leaves no event. The two for 300 come from the click and
  // Return, the two for 12 from F1 and the help icon.
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"action 300", u"action 300", u"action 12", u"action 12"));

  area.EnableAllButtons(false);
  Gui::User::Click(Shown(u"Apply"));
  EXPECT_THAT(model.TakeEvents(), IsEmpty());
}

TEST_F(ActionArea, AButtonMayBeReplacedByItsOwnAction) {
  area.AddButton(400, u"Close");
  // The handler destroys the button whose click is still being handled and puts another in its
  // place under the same number. The second button must work as well, so the handler runs twice.
  model.onEvent = [&](CUIEventBase&) {
    area.RemoveAllButtons();
    area.AddButton(400, u"Schliessen");
  };
  Gui::User::Click(Shown(u"Close"));
  EXPECT_FALSE(Shown(u"Close"));
  Shown(u"Schliessen").SetFocus();
  Gui::User::Key(top, u"Return");
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"action 400", u"action 400"));
}

}  // namespace
