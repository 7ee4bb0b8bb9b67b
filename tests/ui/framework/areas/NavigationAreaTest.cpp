/*
 * Clicks and calls its way through the navigation tree, then compares the events that reach the
 * model and the images and entries that the tree shows. The fixture puts a plain view behind each
 * of five entries, selects entry 5 and empties the event log, so a test starts with view 5 active
 * and nothing recorded. Entries are looked up by view id at the moment of use, since some tests
 * delete or rebuild them. Images are compared by icon number, which stands for a status level or a
 * device state depending on the image mode.
 */
#include "interfaces/MenuIds.h"
#include "tests/ui/framework/areas/AreaTest.h"
#include "ui/framework/areas/PopupHandler.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Entry 1 holds 2, which holds 3, and 4; 5 stands beside it. Each has a view.
class NavigationArea : public AreaTest {
 protected:
  using ImageMode = INavigationArea::ImageMode;

  // The tree comes first and the views second, so that selecting 5 finds both an entry and a view.
  // The raw pointer is kept before the move, because the controller owns the view from then on and
  // the map merely borrows it. Whatever the selection reports is dropped from the log.
  NavigationArea() {
    BuildTree();
    for (ViewId id = 1; id <= 5; ++id) {
      auto view = std::make_unique<PlainView>(Controller(), Controller().GetFrameWindow(), id);
      views[id] = view.get();
      Controller().RegisterView(id, std::move(view));
    }
    area.SelectView(5);
    model.events.clear();
  }

  void BuildTree() {
    area.DeleteAllItems();
    // Each pair is an entry and its parent. A parent must stand before its children, as
    // Item(parent) searches the tree built so far. No entry has the id 0, which leaves 1 and 5 at
    // the top level.
    for (const auto& [id, parent] : {std::pair(1, 0), {2, 1}, {3, 2}, {4, 1}, {5, 0}})
      area.InsertItem(id, u"Entry", Item(parent)).tag = u"tag" + CConversions::ToString(id);
  }
  Gui::TreeItem Item(ViewId id) const { return area.FindItemByViewId(id); }
  /// Of the entries 1 to 5.
  std::vector<int> Images() const {
    std::vector<int> numbers;
    for (ViewId id = 1; id <= 5; ++id) numbers.push_back(tree.ImageOf(Item(id)).Number());
    return numbers;
  }
  std::vector<Text> ShownEntries() const {
    std::vector<Text> names;
    for (const Gui::Thing& entry : All(u"entry")) names.push_back(entry.name);
    return names;
  }

  // Declared ahead of tree, whose initializer already reads it.
  INavigationArea& area = Controller().GetNavigationArea();
  const Gui::Tree tree = area.GetTree();
  std::map<ViewId, PlainView*> views;
};

TEST_F(NavigationArea, SelectingActivatesTheViewUnlessTheModelForbidsIt) {
  Gui::User::ClickEntry(tree, Item(3));
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"activated 3"));

  // With this switched on, the model hears "changing" with the old and the new view before
  // "activated".
  Controller().SetViewChangingNotification(true);
  Gui::User::ClickEntry(tree, Item(4));
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"changing 3 4", u"activated 4"));

  // A refusal leaves 4 selected and active. SelectView(1) still answers true, as the entry exists
  // and the model was asked; 99 has no entry, so it gives false and raises no event.
  model.onEvent = [](CUIEventBase& event) { static_cast<CViewChangingEvent&>(event).SetChangeAllowed(false); };
  Gui::User::ClickEntry(tree, Item(5));
  EXPECT_TRUE(area.SelectView(1));
  EXPECT_FALSE(area.SelectView(99));
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"changing 4 5", u"changing 4 1"));
  EXPECT_EQ(tree.Selection(), Item(4));
  EXPECT_EQ(Controller().GetActiveViewId(), 4u);
}

TEST_F(NavigationArea, TheSelectionFollowsWhatIsShownWhenTheModelFails) {
  model.onEvent = [](CUIEventBase&) { throw ComError(E_FAIL); };
  Gui::User::ClickEntry(tree, Item(3));  // it is in sight when the model hears of it
  EXPECT_EQ(tree.Selection(), Item(3));

  // The entry stays in the tree without its view, so it can still be clicked. As the handler still
  // throws, no view 4 appears and the selection returns to 3.
  Controller().CloseView(4);
  Gui::User::ClickEntry(tree, Item(4));  // the model cannot build it
  EXPECT_EQ(tree.Selection(), Item(3));
  EXPECT_TRUE(views[3]->GetHwnd().IsVisible());
}

TEST_F(NavigationArea, TheTreeMayBeRebuiltWhileItsSelectionChanges) {
  Controller().SetViewChangingNotification(true);
  // The handler runs for "changing" and again for "activated", so one click sees all items deleted
  // and inserted twice. Neither rebuild may add events of its own, and item handles from before
  // are dead afterwards.
  model.onEvent = [&](CUIEventBase&) { BuildTree(); };
  Gui::User::ClickEntry(tree, Item(3));
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"changing 5 3", u"activated 3"));

  model.onEvent = [](CUIEventBase&) {};
  Gui::User::ClickEntry(tree, Item(4));
  EXPECT_EQ(Controller().GetActiveViewId(), 4u);
  EXPECT_EQ(tree.Selection(), Item(4));
}

TEST_F(NavigationArea, EntriesGoBottomUpWithTheirRecords) {
  EXPECT_EQ(area.FindItemByTag(u"tag3"), area.GetItemInfo(Item(3)));
  // Entry 2 still holds 3, so it is refused; DeleteChildItems clears the whole branch below 1, and
  // the record behind tag3 goes with it.
  EXPECT_FALSE(area.DeleteItem(Item(2)));
  area.DeleteChildItems(Item(1));
  EXPECT_EQ(area.FindItemByTag(u"tag3"), nullptr);
  // The last argument is the sibling to insert after: kNoItem puts 6 in front, Item(1) puts 7
  // right behind 1. Once 1 is deleted, 6, 7 and 5 remain.
  area.InsertItem(6, u"First", Gui::kNoItem, Gui::kNoItem);
  area.InsertItem(7, u"Between", Gui::kNoItem, Item(1));
  EXPECT_TRUE(area.DeleteItem(Item(1)));
  EXPECT_THAT(ShownEntries(), ElementsAre(u"6", u"7", u"5"));
  EXPECT_THAT(model.events, IsEmpty());
}

TEST_F(NavigationArea, TheWorstLevelRisesAndStaysWhenABranchOpensOrCloses) {
  views[3]->level = kLevelInvalid;
  views[4]->level = kLevelModified;
  // In the initial image mode the levels of the views count for nothing, so both the worst state
  // and the images stay 0.
  area.UpdateItemState(3);
  EXPECT_EQ(area.GetWorstItemState(), 0u);
  EXPECT_THAT(Images(), testing::Each(0));

  // Entry 3 shows 30 and entry 4 shows 31. Entry 2 takes 30 from 3, and entry 1 takes 30 as the
  // worse of its two branches.
  area.SetImageMode(ImageMode::StatusLevels);
  for (int i = 0; i < 3; ++i) {
    EXPECT_THAT(Images(), ElementsAre(30, 30, 30, 31, 45));
    Gui::User::ToggleEntry(tree, Item(1));
    // The branch starts closed, so the three toggles open, close and open it; the images are thus
    // compared in both positions.
    EXPECT_EQ(area.GetItemInfo(Item(1))->expanded, i != 1);
  }
  EXPECT_EQ(area.GetWorstItemState(), 4u);

  // Updating 3 also refreshes the entries above it: 2 falls to 45, and 1 to 31 because of 4. Entry
  // 5 keeps its old 45 until the call with 99, an id without an entry, refreshes the whole tree
  // and brings up 29.
  views[3]->level = kLevelNormal;
  views[5]->level = kLevelNotAvailable;
  area.UpdateItemState(3);
  EXPECT_THAT(Images(), ElementsAre(31, 45, 45, 31, 45));
  area.UpdateItemState(99);
  EXPECT_THAT(Images(), ElementsAre(31, 45, 45, 31, 29));

  area.SetImageMode(ImageMode::ViewStates);
  EXPECT_THAT(Images(), testing::Each(45));
}

TEST_F(NavigationArea, ADocumentGivesStatesToEveryEntryOfAViewAndItsBadElementsAreSkipped) {
  const Gui::TreeItem twin = area.InsertItem(4, u"Twin", Gui::kNoItem).item;
  // One element counts, the nested one for view 4. The others have a state that is no number, no
  // view id, no state, or a state without an icon.
  const Text document =
      u"<States><ApplicationView viewID='1' state='x'/><ApplicationView state='4'/><ApplicationView viewID='2'/>"
      u"<Deeper><ApplicationView viewID='4' state='3'/></Deeper><ApplicationView viewID='5' state='77'/></States>";
  // Outside the ViewStates mode the document has no effect, which is why it is given again after
  // the switch.
  area.UpdateViewStates(document);
  EXPECT_EQ(area.GetWorstItemState(), 0u);

  area.SetImageMode(ImageMode::ViewStates);
  area.UpdateViewStates(document);
  // Text that cannot be parsed leaves the states as they were.
  area.UpdateViewStates(u"no XML");
  EXPECT_THAT(Images(), ElementsAre(45, 45, 45, 31, 45));
  EXPECT_EQ(tree.ImageOf(twin).Number(), 31);

  // Entries without a state of their own stand at state 0, so a new icon for it shows on them at
  // once, without another document.
  area.SetStateIcon(0, Icons::kGood);
  EXPECT_THAT(Images(), ElementsAre(36, 36, 36, 31, 36));
}

TEST_F(NavigationArea, ABranchShowsTheDevicesStateWhileItIsClosed) {
  area.SetImageMode(ImageMode::ViewStates);
  area.SetStateIcon(6, Icons::kBlank);
  area.AddStateIcon(13, CSharedIcons::GetIcon(Icons::kFailure));
  const Gui::TreeItem overview = area.InsertItem(MenuIds::kOverview, u"Overview", Gui::kNoItem).item;
  area.InsertItem(6, u"Below", overview);
  tree.Expand(Item(1), true);
  area.ApplyViewStates(
      u"<States><ApplicationView viewID='1' state='7'/><ApplicationView viewID='2' state='7'/>"
      u"<ApplicationView viewID='2228224' state='7'/></States>");
  // State 7 shows as 34 on an open entry and as 207 on a closed one that has children. Entry 1 was
  // opened and 2 was not; ExpandAll and CollapseAll then switch both.
  EXPECT_THAT(Images(), ElementsAre(34, 207, 45, 45, 45));
  area.ExpandAll();
  EXPECT_THAT(Images(), ElementsAre(34, 34, 45, 45, 45));
  area.CollapseAll();
  EXPECT_THAT(Images(), ElementsAre(207, 207, 45, 45, 45));
  // The overview entry is closed as well and has a child, yet it keeps 34.
  EXPECT_EQ(tree.ImageOf(overview).Number(), 34);
}

TEST_F(NavigationArea, TheMenuSelectsItsEntryAndOpensOrClosesAll) {
  area.SetPopupHandler(std::make_unique<CDefaultPopupHandler>(area, Controller().GetTextResource()));
  // Opening the menu on 1 selects it, which moves the active view away from 5. The command itself
  // works on the whole tree: "Collapse" chosen on 5 closes 1 and the nested 2.
  EXPECT_TRUE(Gui::User::ChooseFromMenu(tree, Item(1), u"Expand"));
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"activated 1"));
  EXPECT_THAT(ShownEntries(), ElementsAre(u"1", u"2", u"3", u"4", u"5"));
  EXPECT_TRUE(Gui::User::ChooseFromMenu(tree, Item(5), u"Collapse"));
  EXPECT_THAT(ShownEntries(), ElementsAre(u"1", u"5"));
  EXPECT_FALSE(tree.IsExpanded(Item(2)));

  // Without a handler there is nothing to choose, but the attempt still selects the entry.
  area.SetPopupHandler(nullptr);
  EXPECT_FALSE(Gui::User::ChooseFromMenu(tree, Item(1), u"Expand"));
  EXPECT_EQ(tree.Selection(), Item(1));
}

TEST_F(NavigationArea, F1AsksForTheHelpOfTheActiveView) {
  views[5]->GetHwnd().SetHelpId(3050);
  tree.SetHelpId(7);
  tree.SetFocus();
  // The focus is in the tree, yet the active view's id 3050 wins over the tree's 7. Once view 5 is
  // closed, the tree's id is sent with view 0.
  Gui::User::Key(top, u"F1");
  Controller().CloseView(5);
  Gui::User::Key(top, u"F1");
  EXPECT_THAT(model.events, ElementsAre(u"help 5 3050", u"help 0 7"));
}

}  // namespace
