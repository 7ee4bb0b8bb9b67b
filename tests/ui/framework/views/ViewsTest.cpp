#include "tests/ui/ControlTest.h"
#include "ui/framework/model/Areas.h"
#include "ui/framework/views/ApplicationViewBase.h"
#include "ui/framework/views/LayoutManagers.h"
#include "ui/framework/views/TabbedApplicationViewBase.h"

namespace {

using Gui::Point;
using Gui::Size;
using testing::ElementsAre;

struct Box final : ILayoutItem {
  explicit Box(Size size, int group = 0, int column = 0, bool newRow = true) : size(size) {
    SetGroup(group);
    SetColumn(column);
    SetNewRow(newRow);
  }
  Size GetSize() const override { return size; }
  Point GetPosition() const override { return place; }
  void SetPosition(Point to) override { place = to; }
  void SetLabelWidth(int to) override { width = to; }
  Size size;
  Point place;
  int width = 0;
};

struct Dialog final : ICustomDialog {
  explicit Dialog(const Gui::Window& parent) : window(Gui::Panel::Create(parent, {0, 0, 100, 50})) {}
  Gui::Window GetHwnd() const override { return window; }
  bool IsActive() const override { return active; }
  void Activate() override {
    active = true;
    onActivate();
  }
  void Deactivate() override { active = false; }
  StatusLevel GetStatusLevel() const override { return kLevelNormal; }
  void AttachToView(IApplicationView& view) override { window.SetParent(view.GetHwnd()); }
  void SetOwnerWindow(const Gui::Window& owner) override { window.SetParent(owner); }
  void UpdateTexts() override {}
  void UpdateUI(std::int32_t, const Text&) override { onNotice(); }
  Gui::Owned<Gui::Panel> window;
  bool active = false;
  Gui::Callback onActivate = [] {}, onNotice = [] {};
};

class ViewsTest : public ControlTest {
 protected:
  /// The scroll size.
  Size LayOut(const Text& layout, std::span<Box> boxes) {
    CApplicationViewBase view(Controller(), window);
    const auto manager = CLayoutManagerFactory::CreateLayoutManager(layout, view, true);
    for (Box& box : boxes) manager->AddItem(box);
    manager->DoLayout({0, 0});
    lines = view.GetHwnd().Children().size() == 1 ? view.GetHwnd().Children()[0].GetRect() : Gui::Rect();
    return Gui::ScrollView(view.GetHwnd()).ScrollSize();
  }
  void LoadViews(const Text& views) { Load(u"<ApplicationArea>" + views + u"</ApplicationArea>"); }

  Gui::Rect lines;
};

TEST_F(ViewsTest, LayoutsPlaceTheirItems) {
  Box single[] = {Box({100, 20}), Box({50, 20}, 3), Box({60, 25}, 3), Box({80, 20})};
  EXPECT_EQ(LayOut(u"SingleColumnLayout", single), (Size{254, 101}));
  EXPECT_THAT((std::vector{single[0].place, single[1].place, single[2].place, single[3].place}),
              ElementsAre(Point{22, 20}, Point{22, 48}, Point{94, 48}, Point{22, 81}));
  EXPECT_EQ(single[3].width, 154);
  EXPECT_EQ(LayOut(u"SingleColumnLayout", {}), (Size{122, 8}));

  Box two[] = {Box({100, 20}), Box({80, 30}, 0, 1, false), Box({120, 20})};
  EXPECT_EQ(LayOut(u"DoubleColumnLayout", two), (Size{266, 86}));
  EXPECT_THAT((std::vector{two[0].place, two[1].place, two[2].place}),
              ElementsAre(Point{22, 20}, Point{164, 24}, Point{22, 58}));
  EXPECT_EQ(two[0].width, 120);
  EXPECT_EQ(lines, (Gui::Rect{164, 20, 1, 66}));
  EXPECT_EQ(LayOut(u"DoubleColumnLayout", {two, 1}).width, 144) << "a first column alone can be scrolled to";

  EXPECT_EQ(LayOut(u"DummyLayout", single), (Size{154, 101}));
  EXPECT_EQ(single[2].place, (Point{94, 48}));
}

TEST_F(ViewsTest, ANewTreeKeepsTheSelectedView) {
  const Text tree =
      u"<NavigationArea><Entry label='A' assignedApplicationViewId='1'><Entry label='B' tag='b' "
      u"assignedApplicationViewId='5x'/></Entry></NavigationArea>";
  Load(tree + u"<ApplicationArea><GenericView viewId='1'/><genericView viewId='5'/></ApplicationArea>");
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"activated 1"));

  model.onEvent = [&](CUIEventBase& event) {
    if (event.GetKind() == EventKind::ViewRequest) LoadViews(u"<GenericView viewId='5'/>");
  };
  INavigationArea& navigation = Controller().GetNavigationArea();
  ASSERT_TRUE(Gui::User::ClickEntry(navigation.GetTree(), navigation.FindItemByTag(u"b")->item));
  Load(tree);
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"request 5", u"activated 5", u"activated 5"));
  EXPECT_TRUE(Find(u"entry", u"5").selected);
  EXPECT_FALSE(Controller().FindView(1)->GetHwnd().IsVisible());

  Controller().ActivateView(9);
  EXPECT_THAT(model.events, ElementsAre(u"request 9"));
  EXPECT_EQ(Controller().GetActiveViewId(), 5u);
}

TEST_F(ViewsTest, MeasuredLabelsAndFaultsStayWithTheirView) {
  const Text fields =
      u"<FdtTextControl controlId='1' tag='1' label='i'/><FdtTextControl controlId='2' tag='2' label='Wide one'/>"
      u"<FdtTextControl controlId='2' tag='3'/>";
  ShowView(fields, u"autoSizeLables='1'");
  EXPECT_EQ(Find(u"label", u"1").window.GetRect().width, Gui::TextExtent(u"Wide one").width);
  EXPECT_EQ(All(u"edit").size(), 2u) << "the second control of one id leaves no window";

  const std::size_t windows = Controller().GetFrameWindow().Children().size();
  EXPECT_ANY_THROW(LoadViews(u"<GenericView viewId='2' autoSizeLables='yes'/>"));
  EXPECT_ANY_THROW(LoadViews(u"<TabbedContainer viewId='2' autoSizeLables='1'><GenericView>" + fields +
                             u"<FdtTextControl groupType='x'/></GenericView></TabbedContainer>"));
  EXPECT_EQ(Controller().GetFrameWindow().Children().size(), windows);
  ShowView(fields);
  EXPECT_EQ(Find(u"label", u"1").window.GetRect().width, 100);
}

TEST_F(ViewsTest, DataGoByTagAndTheWorstLevelReachesTheStatusArea) {
  IApplicationView& view = ShowView(
      u"<FdtTextControl controlId='20' tag=\"it's\" showInstanceDatasetIcon='1'/>"
      u"<FdtTextControl controlId='10' tag='a'/><FdtTextControl controlId='30'/>");
  EXPECT_EQ(view.GetListOfControls(),
            u"<ListOfControls id=\"1\"><Control tag=\"a\" showInstanceDatasetIcon=\"0\"/><Control tag=\"it's\" "
            u"showInstanceDatasetIcon=\"1\"/><Control tag=\"\" showInstanceDatasetIcon=\"0\"/></ListOfControls>");
  Update(
      u"<ControlData tag=\"it's\" value='1' modified='1'/><ControlData tag=\"it's\" value='2'/>"
      u"<ControlData tag='' value='3' available='0'/>");
  EXPECT_EQ(Find(u"edit", u"it's").text, u"1");
  EXPECT_EQ(Find(u"pane", u"4").tip, u"Modified");
  Update(u"<ControlData tag='a' available='0'/>");
  EXPECT_EQ(view.GetSummarizedInfo().tag, u"a");
  EXPECT_EQ(Find(u"pane", u"4").tip, u"Insecure value");
}

TEST_F(ViewsTest, TabsShowOnePageAndCountAsOneView) {
  LoadViews(
      u"<TabbedContainer viewId='1' helpContextId='10'>"
      u"<GenericView viewId='2' label='A'><FdtTextControl controlId='1' tag='a'/></GenericView>"
      u"<GenericView viewId='3' helpContextId='30'><FdtTextControl controlId='1' tag='b'/></GenericView>"
      u"</TabbedContainer>");
  Controller().ActivateView(1);
  Update(u"<ControlData tag='a' modified='1'/><ControlData tag='b' value='b' available='0'/>");
  Gui::User::Type(Find(u"edit", u"a").window, u"x");
  const Gui::Thing second = All(u"tab").at(1);
  EXPECT_EQ(second.text, u"GenericView");
  Gui::User::ClickTab(second.window, 1);
  Gui::User::ClickTab(second.window, 1);
  Gui::User::Key(top, u"F1");
  Gui::User::Click(Find(u"edit", u"b").window);
  Gui::User::Key(top, u"F1");
  EXPECT_THAT(model.events,
              ElementsAre(u"activated 2", u"activated 1", u"text a {x}", u"activated 3", u"help 1 10", u"help 3 30"));
  EXPECT_EQ(All(u"edit").size(), 1u);
  EXPECT_EQ(Find(u"edit", u"b").text, u"");
  const ViewSummarizedInfo summary = Controller().FindView(1)->GetSummarizedInfo();
  EXPECT_EQ(std::tuple(summary.level, summary.viewId, summary.tag), std::tuple(kLevelModified, 1u, Text(u"a")));
}

TEST_F(ViewsTest, PagesStandBesideTheTabsOnEverySide) {
  using enum Gui::TabStrip::Side;
  for (const auto& [side, place] : {std::pair{Top, Gui::Rect{3, 29, 294, 168}},
                                    {Bottom, {3, 3, 294, 168}},
                                    {Left, {29, 3, 268, 194}},
                                    {Right, {3, 3, 268, 194}}}) {
    CTabbedApplicationViewBase view(Controller(), top, 1, side);
    for (const ViewId id : {2, 3})
      view.AddPage(u"Page", std::make_unique<CGenericTabbedPage>(Controller(), view.GetHwnd(), id));
    view.GetHwnd().SetRect({0, 0, 300, 200});
    view.GetHwnd().Show();
    ASSERT_TRUE(Gui::User::ClickTab(view.GetHwnd().Children().front(), 1));
    EXPECT_EQ(view.GetActivePage()->GetViewId(), 3u);
    EXPECT_EQ(view.GetActivePage()->GetHwnd().GetRect(), place);
  }
}

TEST_F(ViewsTest, NotificationsReachTheActiveViewOrAllAndEveryDialog) {
  struct Listener final : CApplicationViewBase {
    using CApplicationViewBase::CApplicationViewBase;
    void UpdateUI(std::int32_t, const Text&) override {
      heard->push_back(GetViewId());
      if (GetViewId() == 2) controller_.CloseView(2);
    }
    std::vector<ViewId>* heard = nullptr;
  };
  Start();
  std::vector<ViewId> heard;
  for (const ViewId id : {3, 1, 2}) {
    auto view = std::make_unique<Listener>(Controller(), Controller().GetFrameWindow(), id);
    view->heard = &heard;
    Controller().RegisterView(id, std::move(view));
  }
  auto dialog = std::make_unique<Dialog>(Controller().GetFrameWindow());
  dialog->onNotice = [&] { heard.push_back(77); };
  Controller().RegisterCustomDialog(77, std::move(dialog));
  const auto notify = [&] {
    control->UpdateUI(100, u"a");
    return std::exchange(heard, {});
  };

  EXPECT_THAT(notify(), ElementsAre(77));
  Controller().ActivateView(3);
  EXPECT_THAT(notify(), ElementsAre(3, 77));
  Controller().SetUpdateAllViews(true);
  EXPECT_THAT(notify(), ElementsAre(1, 2, 3, 77));
  EXPECT_THAT(notify(), ElementsAre(1, 3, 77));
}

TEST_F(ViewsTest, NotificationsWaitForATabChange) {
  Start();
  auto dialog = std::make_unique<Dialog>(Controller().GetFrameWindow());
  dialog->onActivate = [&] { control->UpdateUI(130, u"a"); };
  Controller().RegisterCustomDialog(77, std::move(dialog));
  LoadViews(
      u"<TabbedContainer viewId='1'><GenericView viewId='2'/>"
      u"<GenericView viewId='3'><FdtCustomDialogControl tag='77'/></GenericView></TabbedContainer>");
  Controller().ActivateView(1);
  model.events.clear();
  Gui::User::ClickTab(Find(u"tab").window, 1);
  Gui::Application::ProcessEvents();
  EXPECT_THAT(model.events, ElementsAre(u"activated 3", u"notice 130 {a}"));
}

TEST_F(ViewsTest, ADialogOutlivesTheTabPagesThatItStandsOn) {
  Start();
  auto owned = std::make_unique<Dialog>(Controller().GetFrameWindow());
  const Dialog& dialog = *owned;
  ASSERT_TRUE(Controller().RegisterCustomDialog(77, std::move(owned)));
  const auto load = [&](const Text& more) {
    LoadViews(
        u"<TabbedContainer viewId='1'><GenericView viewId='2' layoutManager='SingleColumnLayout'>"
        u"<FdtCustomDialogControl tag='77'/><FdtCustomDialogControl tag='78'/>" +
        more + u"</GenericView></TabbedContainer>");
  };
  const auto expectShown = [&](bool shown) {
    Gui::Application::ProcessEvents();
    ASSERT_TRUE(dialog.window);
    EXPECT_EQ(dialog.window.IsVisible(), shown);
    EXPECT_EQ(dialog.active, shown);
  };

  for (int replacements = 0; replacements < 2; ++replacements) {
    load({});
    expectShown(false);
    Controller().ActivateView(1);
    expectShown(true);
    EXPECT_EQ(dialog.window.GetRect().TopLeft(), (Point{22, 20}));
  }
  Controller().CloseView(1);
  expectShown(false);
  EXPECT_ANY_THROW(load(u"<FdtTextControl groupType='x'/>"));
  expectShown(false);
}

}  // namespace
