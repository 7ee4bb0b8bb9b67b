/*
 * Checks how containers lay out their children and what they report: scroll views with their bars
 * and offsets, splitters with their panes, tab strips, and trees with selection, expansion and
 * menus. The callbacks write to the shared log told, and Told() hands the log over and empties it,
 * so an expectation covers what happened since the call before. Changes by the program and by the
 * user are mixed on purpose, because tabs report the user's alone while a tree asks about both.
 */
#include "tests/platform/windows/WindowsTest.h"

namespace Gui {
namespace {

using ContainersTest = WindowsTest;

TEST_F(ContainersTest, AScrollViewKnowsItsBarsAlsoWhileHidden) {
  const ScrollView view = ScrollView::Create(top, {0, 0, 200, 100});
  view.Show(false);
  view.SetScrollSize({200, 100});
  EXPECT_EQ(view.ClientSize(), (Size{200, 100}));
  // The width of 195 would fit into 200, but the height of 300 needs a vertical bar, which leaves
  // less than 195 and so calls for the horizontal bar too.
  view.SetScrollSize({195, 300});  // one bar makes the other necessary
  const Size client = view.ClientSize();
  EXPECT_TRUE(client.width < 195 && client.height < 100);

  const Label label = Label::Create(view, {0, 250, 50, 20});
  view.SetScrollOffset({-5, 1000});
  // The offset is clamped on both axes: -5 becomes 0, and 1000 becomes the last position that
  // still fills the view.
  EXPECT_EQ(view.ScrollOffset(), (Point{0, 300 - client.height}));
  // A child's rectangle counts from the origin of the content, so scrolling leaves it as it was.
  EXPECT_EQ(label.GetRect().y, 250);
  view.SetScrollSize({195, 400});
  // A new scroll size returns the view to the origin, although the old offset would still fit into
  // a height of 400.
  EXPECT_EQ(view.ScrollOffset(), Point{});
}

TEST_F(ContainersTest, TheLeftPaneKeepsItsShare) {
  const Splitter splitter = Splitter::Create(top);
  const Panel left = Panel::Create(splitter), right = Panel::Create(splitter);
  splitter.SetLeftPane(left);
  splitter.SetRightPane(right);
  splitter.SetPosition(100);
  // The bar takes 4 pixels, so 100 of the other 400 make a share of one quarter. At 804 that is
  // 200 of 800, and the right pane starts at 204. Passing through a size of zero must not lose the
  // share.
  splitter.Resize({404, 50});
  EXPECT_EQ(left.GetRect(), (Rect{0, 0, 100, 50}));
  splitter.Resize({0, 0});
  splitter.Resize({804, 50});
  EXPECT_EQ(right.GetRect(), (Rect{204, 0, 600, 50}));

  splitter.ShowRightPaneAlone(true);
  EXPECT_EQ(right.GetRect(), (Rect{0, 0, 804, 50}));
  EXPECT_FALSE(left.IsShown());
  splitter.ShowRightPaneAlone(false);
  splitter.SetPosition(-1);
  // A negative position means equal halves: (804 - 4) / 2 = 400.
  EXPECT_EQ(left.GetRect().width, 400);
}

TEST_F(ContainersTest, TabsTellOnlyWhatTheUserChanges) {
  const TabStrip tabs = TabStrip::Create(top, {0, 0, 120, 100});
  tabs.OnSelected([&](int index) { told.push_back(std::to_string(index)); });
  for (const Text text : {u"First", u"Second", u"Out of sight"}) tabs.AddTab(text);
  // Neither the program's Select nor a click on the tab that is already selected is told. Index 3
  // is past the last tab, so that click reports failure.
  tabs.Select(1);
  User::ClickTab(tabs, 1);
  User::ClickTab(tabs, 2);
  User::Key(top, u"Left");
  EXPECT_FALSE(User::ClickTab(tabs, 3));
  EXPECT_THAT(Told(), ElementsAre("2", "1"));
}

class TreeTest : public WindowsTest {
 protected:
  TreeTest() {
    tree.Resize({200, 60});
    tree.OnSelectionChanging([this](TreeItem from, TreeItem to) {
      told.push_back((tree.TextOf(from) + u">" + tree.TextOf(to)).ToUtf8());
      return allows;
    });
    tree.OnExpanding([this](TreeItem item, bool expands) {
      // The callback runs before the change, so the item still has the opposite state.
      EXPECT_NE(tree.IsExpanded(item), expands);
      told.push_back((expands ? "+" : "-") + tree.TextOf(item).ToUtf8());
    });
  }

  const Tree tree = Tree::Create(top);
  // The last argument places "first" ahead of its siblings, so it comes before "last" although it
  // is inserted later.
  const TreeItem root = tree.Insert(kNoItem, u"root", u"1"), last = tree.Insert(root, u"last", u"2"),
                 first = tree.Insert(root, u"first", u"3", kNoItem), leaf = tree.Insert(last, u"leaf", u"4");
  bool allows = true;
};

TEST_F(TreeTest, EveryChangeIsAskedForFirst) {
  tree.Select(leaf);
  tree.Select(leaf);
  // The selection is asked about before the parents open from the root downwards. The text before
  // ">" is empty as nothing was selected, and selecting the same leaf again is silent.
  EXPECT_THAT(Told(), ElementsAre(">leaf", "+root", "+last"));
  User::ClickEntry(tree, first);
  // Down goes to "last", the first Left closes it, the second climbs to the root, and Right on the
  // open root enters its first child.
  for (const Text key : {u"Down", u"Left", u"Left", u"Right"}) User::Key(top, key);
  EXPECT_THAT(Told(), ElementsAre("leaf>first", "first>last", "-last", "last>root", "root>first"));

  allows = false;
  User::ClickEntry(tree, leaf);
  User::Key(top, u"Up");
  tree.Select(last);
  User::ToggleEntry(tree, last);
  // The refusal holds for mouse, keyboard and program alike, but not for expanding: "last" opens
  // to reach the leaf and closes again on the toggle, while "first" stays selected.
  EXPECT_THAT(Told(), ElementsAre("+last", "first>leaf", "first>root", "first>last", "-last"));
  EXPECT_THAT(Lines(), ElementsAre("entry 1 {root}", "entry 3 {first} selected focus", "entry 2 {last}"));
}

TEST_F(TreeTest, DeletingSelectsNothingAndTheCallbackMayRebuild) {
  tree.Select(leaf);
  Told();
  tree.Delete(last);
  EXPECT_EQ(tree.Selection(), kNoItem);
  EXPECT_THAT(Told(), IsEmpty());

  // The handler deletes the tree that is asking, including the item about to be selected, and its
  // own Select calls it again for "new". The outer change must then not touch the deleted item,
  // nor undo the inner selection.
  tree.OnSelectionChanging([&](TreeItem, TreeItem to) {
    if (to != first) return true;
    tree.Delete(kNoItem);
    tree.Select(tree.Insert(kNoItem, u"new", u"5"));
    return true;
  });
  User::ClickEntry(tree, first);
  EXPECT_THAT(Lines(), ElementsAre("entry 5 {new} selected focus"));
}

TEST_F(TreeTest, AMenuAnswersWithItsCommand) {
  tree.OnContextMenu([&](TreeItem item) {
    ShowPopupMenu(tree, {{100, u"Collapse"}, {101, u"R&D"}},
                  [=, this](int command) { told.push_back(tree.TextOf(item).ToUtf8() + std::to_string(command)); });
  });
  EXPECT_TRUE(User::ChooseFromMenu(tree, kNoItem, u"Collapse"));
  EXPECT_TRUE(User::ChooseFromMenu(tree, root, u"R&D"));
  EXPECT_FALSE(User::ChooseFromMenu(tree, root, u"Missing"));
  // A menu outside the items passes kNoItem, whose text is empty, hence the bare "100". The
  // ampersand in "R&D" stays part of the name.
  EXPECT_THAT(Told(), ElementsAre("100", "root101"));
}

}  // namespace
}  // namespace Gui
