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
  tree.OnSelectionChanging([&](TreeItem, TreeItem) { return told.push_back("acts"), true; });
  check("entry", tree, [&] { return User::ClickEntry(tree, entry); });

  const ComboBox list = ComboBox::Create(top, rect);
  list.Add(u"One");
  list.OnChosen([&](bool) { told.push_back("acts"); });
  check("list", list, [&] { return User::Pick(list, u"One"); });
}

TEST_F(FocusTest, WhatTheProgramDoesTakesTheFocusAndGivesItToNobody) {
  const Panel elsewhere = Panel::Create(top, {0, 200, 300, 100});
  const Callback changes[] = {[&] { field.Show(false); },         [&] { view.Show(false); },
                              [&] { field.Enable(false); },       [&] { view.Enable(false); },
                              [&] { view.SetParent(elsewhere); }, [&] { top.ClearFocus(FocusLoss::Taken); }};
  for (const Callback& change : changes) {
    ASSERT_TRUE(User::Type(field, u"12"));
    change();
    Application::ProcessEvents();
    EXPECT_THAT(Told(), ElementsAre("field taken")) << &change - changes;
    EXPECT_FALSE(top.FocusedWindow()) << &change - changes;
    User::TypeOn(top, u"3");
    EXPECT_EQ(field.GetText() + other.GetText(), u"12");
    for (const Window& window : {Window(view), Window(field)}) window.Show(), window.Enable();
  }

  User::Click(field);
  other.SetFocus();
  other.Destroy();
  Application::ProcessEvents();
  EXPECT_THAT(Told(), ElementsAre("field taken"));
  EXPECT_FALSE(top.FocusedWindow());
}

}  // namespace
}  // namespace Gui
