/*
 * Pins down who has the focus, when a field hears that it lost it, and in which order that
 * happens. A loss counts as "left" when the user moves on, which lets the field commit before the
 * clicked control acts, and as "taken" when the program hides, disables or moves something. The
 * two fields of the fixture log both kinds under their names, and the tests compare that log after
 * clicks, keys and program changes. Several handlers destroy or disable windows in the middle of a
 * click, so the order of the steps matters throughout.
 */
#include "tests/platform/windows/WindowsTest.h"

namespace Gui {
namespace {

class FocusTest : public WindowsTest {
 protected:
  const Panel view = Panel::Create(top, {0, 0, 300, 100});
  const Edit field = Field(view, "field");
  const Edit other = Field(top, "other", {0, 120});
};

TEST_F(FocusTest, WhatTheUserClicksActsAfterTheFieldIsLeft) {
  const Rect rect{320, 0, 200, 60};
  // The order in the log is the point: the field commits first, then the control acts. The target
  // is destroyed afterwards because the next one uses the same place.
  const auto check = [&](const char* what, const Window& target, const std::function<bool()>& click) {
    ASSERT_TRUE(User::Type(field, u"12"));
    EXPECT_TRUE(click()) << what;
    EXPECT_THAT(Told(), ElementsAre("field left", "acts")) << what;
    target.Destroy();
  };
  const auto checkClick = [&](const char* what, const auto& target) {
    target.OnClicked(Note("acts"));
    check(what, target, [&] { return User::Click(target); });
  };
  using enum Button::Kind;
  for (const auto kind : {Push, CheckBox, Radio, Tool, ToolToggle}) {
    checkClick("button", Button::Create(top, rect, u"Go", kind));
  }
  checkClick("link", Label::Create(top, rect, u"Link"));
  checkClick("picture", Picture::Create(top, rect));
  checkClick("canvas", Canvas::Create(top, rect, Canvas::Kind::Pane));

  const TabStrip tabs = TabStrip::Create(top, rect);
  tabs.AddTab(u"One");
  tabs.AddTab(u"Two");
  tabs.OnSelected([&](int) { told.push_back("acts"); });
  check("tab", tabs, [&] { return User::ClickTab(tabs, 1); });

  const Tree tree = Tree::Create(top);
  tree.SetRect(rect);
  const TreeItem entry = tree.Insert(tree.Insert(kNoItem, u"Root", u"1"), u"Entry", u"2");
  // The comma makes the lambda log first and then return true, which allows the change.
  tree.OnSelectionChanging([&](TreeItem, TreeItem) { return told.push_back("acts"), true; });
  check("entry", tree, [&] { return User::ClickEntry(tree, entry); });

  const ComboBox list = ComboBox::Create(top, rect);
  list.Add(u"One");
  list.OnChosen([&](bool) { told.push_back("acts"); });
  check("list", list, [&] { return User::Pick(list, u"One"); });
}

TEST_F(FocusTest, WhatTheProgramDoesTakesTheFocusAndGivesItToNobody) {
  const Panel elsewhere = Panel::Create(top, {0, 200, 300, 100});
  // The changes hit the field, its parent or the top window, or clear the focus outright. The
  // result must be the same: one loss, and nobody focused.
  const Callback changes[] = {[&] { field.Show(false); },
                              [&] { view.Show(false); },
                              [&] { field.Enable(false); },
                              [&] { view.Enable(false); },
                              [&] { top.Enable(false); },
                              [&] { view.SetParent(elsewhere); },
                              [&] { top.ClearFocus(FocusLoss::Taken); }};
  for (const Callback& change : changes) {
    ASSERT_TRUE(User::Type(field, u"12"));
    change();
    Application::ProcessEvents();
    EXPECT_THAT(Told(), ElementsAre("field taken")) << &change - changes;
    EXPECT_FALSE(top.FocusedWindow()) << &change - changes;
    User::TypeOn(top, u"3");
    // The other field is empty throughout, so "12" proves that the typed "3" went to neither.
    EXPECT_EQ(field.GetText() + other.GetText(), u"12");
    // Undoes whichever change was made without asking which one it was. The new parent stays, as
    // it does not hinder the last round.
    for (const Window& window : {Window(top), Window(view), Window(field)}) window.Show(), window.Enable();
  }

  User::Click(field);
  other.SetFocus();
  other.Destroy();
  Application::ProcessEvents();
  // The entry comes from moving the focus to the other field. Destroying that one while it has the
  // focus logs nothing and does not hand the focus back.
  EXPECT_THAT(Told(), ElementsAre("field taken"));
  EXPECT_FALSE(top.FocusedWindow());
}

TEST_F(FocusTest, AClickCountsIfTheButtonIsUsableAfterTheCommit) {
  const Button apply = Button::Create(top, {320, 0, 80, 24}, u"Apply", Button::Kind::CheckBox);
  apply.OnClicked(Note("acts"));
  // The state after the commit decides. A button disabled before the click still acts if the
  // commit enables it, and an enabled one does nothing if the commit disables it.
  for (const bool before : {false, true}) {
    for (const bool after : {false, true}) {
      apply.Enable(before);
      apply.SetChecked(false);
      field.OnKillFocus([=](FocusLoss) { apply.Enable(after); });
      User::Type(field, u"1");
      EXPECT_TRUE(User::Click(apply));
      EXPECT_EQ(Told().size(), after ? 1u : 0u) << before << after;
      EXPECT_EQ(apply.IsChecked(), after);
    }
  }
}

TEST_F(FocusTest, ACommitMayDestroyWhatWasClicked) {
  for (const Window& target : {Window(Button::Create(top, {320, 0, 80, 24})), Window(other)}) {
    field.OnKillFocus([=](FocusLoss) {
      target.Destroy();
      // Processing events here carries out deletions still pending, so the click continues when
      // its target is really gone.
      Application::ProcessEvents();
    });
    target.OnSetFocus(Note("focus"));
    User::Type(field, u"1");
    EXPECT_TRUE(User::Click(target));
    EXPECT_THAT(Told(), IsEmpty());
    EXPECT_FALSE(top.FocusedWindow());
  }
}

TEST_F(FocusTest, OtherWindowsAndPopupsNeitherTakeNorGiveIt) {
  const ComboBox list = ComboBox::Create(top, {320, 0, 100, 20});
  list.Add(u"One");
  for (const Window& window : {Window(field), Window(list)}) window.OnSetFocus(Note("focus"));
  list.OnKillFocus([&](FocusLoss) { told.push_back("list lost"); });
  // Opens a second window, types there, and goes back to the first with a key. It returns what the
  // first window named as its focus in the meantime; the second window dies at the end of the
  // lambda.
  const auto goAwayAndReturn = [&] {
    const Owned<Panel> second = Panel::CreateTopLevel(u"Second", {200, 100});
    Application::ProcessEvents();
    User::Type(Edit::Create(second, {0, 0, 100, 20}), u"x");
    const Window meanwhile = top.FocusedWindow();
    User::Key(top, u"End");
    Application::ProcessEvents();
    return meanwhile;
  };

  // With nothing focused before, coming back must not pick a field by itself.
  EXPECT_FALSE(goAwayAndReturn());
  EXPECT_FALSE(top.FocusedWindow());
  User::Type(field, u"1");
  EXPECT_EQ(goAwayAndReturn(), field);
  User::TypeOn(top, u"2");
  EXPECT_EQ(field.GetText(), u"12");
  // The single "focus" stems from the first typing; leaving for the other window and returning
  // told nothing.
  EXPECT_THAT(Told(), ElementsAre("focus"));

  User::OpenList(list);
  Application::ProcessEvents();
  EXPECT_TRUE(list.IsOpen() && list.HasFocus());
  list.Close();
  Application::ProcessEvents();
  // Opening the list moved the focus from the field to the list, but its popup did not make the
  // list lose it.
  EXPECT_THAT(Told(), ElementsAre("field left", "focus"));
}

TEST_F(FocusTest, TabGoesToTheOwnerFirstAndScrollsToTheNewFocus) {
  const ScrollView scrolled = ScrollView::Create(top, {0, 200, 300, 100});
  scrolled.SetScrollSize({200, 500});
  const Edit far = Field(Panel::Create(scrolled, {0, 300, 200, 100}), "far", {0, 50});
  Field(view, "hidden").Show(false);
  Field(view, "disabled").Enable(false);
  Button::Create(view, {}, {}, Button::Kind::Tool);
  // Hidden and disabled fields and the tool button are no stops, and the order runs into the
  // nested panels.
  EXPECT_THAT(top.TabStops(), ElementsAre(field, other, far));
  // Returning true means that the key is used up. Forwards the handler declines, so the usual
  // order leads to the next stop; backwards it chooses the target itself.
  view.OnTabKey([&](bool backwards) {
    if (backwards) far.SetFocus(FocusLoss::Left);
    return backwards;
  });

  User::Click(field);
  User::Key(top, u"Tab");
  EXPECT_TRUE(other.HasFocus());
  User::Click(field);
  User::Key(top, u"Shift+Tab");
  EXPECT_TRUE(far.HasFocus());
  // The field starts at 300 + 50 = 350 in the content. An offset of 270 shows rows 270 to 370 of
  // it.
  EXPECT_EQ(scrolled.ScrollOffset(), (Point{0, 270}));
  EXPECT_THAT(Told(), ElementsAre("field left", "other left", "field left"));
}

TEST_F(FocusTest, HelpClimbsFromTheFocusWithTheNearestId) {
  std::vector<std::uint32_t> asked;
  top.SetHelpId(1);
  view.SetHelpId(2);
  top.OnHelp([&](std::uint32_t id) { asked.push_back(id); });
  for (const Edit& edit : {field, other}) {
    User::Click(edit);
    User::Key(top, u"F1");
  }
  other.Show(false);
  User::Key(top, u"F1");
  // The first field gets 2 from its panel, the other 1 from the top window. Hiding the other
  // leaves no focus, and the search starts at the top window.
  EXPECT_THAT(asked, ElementsAre(2, 1, 1));
}

}  // namespace
}  // namespace Gui
