/*
 * Adds buttons to the toolbar, clicks them as a user would, and checks the actions sent to the
 * model as well as the tooltips and places of the buttons on the screen. Buttons are found by
 * their order on the screen but reported by the id they were added with.
 */
#include "tests/ui/framework/areas/AreaTest.h"

using testing::ElementsAre;

namespace {

class ToolbarArea : public AreaTest {
 protected:
  using Kind = IToolbarArea::Kind;

  std::vector<Text> Tips() const {
    std::vector<Text> tips;
    for (const Gui::Thing& button : All(u"button")) tips.push_back(button.tip);
    return tips;
  }

  IToolbarArea& area = Controller().GetToolbarArea();
};

TEST_F(ToolbarArea, AClickTellsHowTheButtonStandsAfterIt) {
  area.AddButton(10, Icons::kNavigationTree, Kind::Checked, u"Tree");
  area.AddButton(11, Icons::kPrint, Kind::Unchecked, u"Print");
  area.AddButton(13, Icons::kHome, Kind::Push, u"Home");
  area.AddButton(14, Icons::kHelp, Kind::DisabledPush, u"Help");
  std::vector<std::pair<int, ActionState>> actions;
  model.onEvent = [&](CUIEventBase& event) {
    const auto& action = static_cast<CActionEvent&>(event);
    actions.emplace_back(action.GetActionId(), action.GetActionState());
  };
  // Button 10 is clicked twice and goes from checked to unchecked and back. The push button
  // reports Push, and the disabled one at index 3 reports nothing.
  for (const int index : {0, 0, 1, 2, 3}) Gui::User::Click(All(u"button").at(index).window);
  EXPECT_THAT(actions, ElementsAre(std::pair(10, ActionState::Unchecked), std::pair(10, ActionState::Checked),
                                   std::pair(11, ActionState::Checked), std::pair(13, ActionState::Push)));
}

TEST_F(ToolbarArea, ButtonsNeedAnImageAndSayWhenTheyAreDisabled) {
  area.AddButton(1, Gui::Image(), Kind::Push, u"No icon");
  area.AddButton(2, 9999, Kind::Push, u"No such picture");
  area.AddButton(3, Text(u"missing.png"), Kind::Push, u"No file");
  area.AddButton(4, Text(kDeviceFile), Kind::Push, Text(300, u'x'));
  area.AddButton(5, Icons::kHome, Kind::DisabledPush, u"Home");
  area.EnableButton(99, false);
  area.RemoveButton(99);
  // The first three have no usable image and are left out; the unknown id 99 is ignored. The tip
  // of 300 characters is cut to 255 plus dots, and a disabled button shows the notice in place of
  // its own tip.
  EXPECT_THAT(Tips(), ElementsAre(Text(255, u'x') + u"...", u"This button is currently disabled!"));

  area.EnableButton(4, false);
  // Home was added disabled, yet its own tip was kept and returns now.
  area.EnableButton(5, true);
  EXPECT_THAT(Tips(), ElementsAre(u"This button is currently disabled!", u"Home"));
}

TEST_F(ToolbarArea, AButtonMayRemoveItselfAndTheOthersCloseUp) {
  area.AddButton(10, Icons::kNavigationTree, Kind::Checked, u"Tree");
  area.AddButton(11, Icons::kPrint, Kind::Push, u"Print");
  area.AddSeparator();
  area.AddButton(13, Icons::kHome, Kind::Push, u"Home");
  // Looks the button up anew at each call, because indexes shift when a button is removed.
  const auto place = [&](int index) { return All(u"button").at(index).window.GetRect().x; };
  const int first = place(0);
  // The separator stands between buttons 1 and 2, so their distance is greater than that of 0 and
  // 1.
  EXPECT_GT(place(2) - place(1), place(1) - first);

  // The button goes while its own click is still being handled; Print then moves up to the place
  // where it stood.
  model.onEvent = [&](CUIEventBase&) { area.RemoveButton(10); };
  Gui::User::Click(Find(u"button").window);
  EXPECT_THAT(Tips(), ElementsAre(u"Print", u"Home"));
  EXPECT_EQ(place(0), first);
}

}  // namespace
