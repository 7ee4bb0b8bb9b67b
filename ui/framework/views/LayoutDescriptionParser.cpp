/*
 * Turns an XML layout text into navigation entries and registered views. Parse remembers the
 * selected view, rebuilds the tree, builds the view elements one after the other, and selects an
 * entry last, once the views of the description are registered. A tabbed container builds its
 * pages with the same method that builds a view of its own, passing its window as the parent. The
 * default label width is state shared with code outside the class: LabelWidthScope changes it
 * while a view is built and puts it back, also when building raises.
 */
#include "ui/framework/views/LayoutDescriptionParser.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/controls/FdtControlFactory.h"
#include "ui/framework/model/Areas.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/framework/views/ApplicationViewBase.h"
#include "ui/framework/views/LayoutManagers.h"
#include "ui/framework/views/TabbedApplicationViewBase.h"

namespace {

std::uint32_t NumberOf(const XmlNode& element, std::u16string_view attribute) {
  return CConversions::ToULongNoCheck(element.GetAttribute(attribute));
}

/// What is no number counts as yes.
bool HasVerticalDivider(const XmlNode& view) {
  // A view without the attribute gets "0" and so no divider. Any number other than 0, such as "2",
  // asks for one, and a text that makes the conversion raise ends in the handler.
  try {
    return CConversions::ToLong(CGlobalUtilities::GetXmlValue(view, u"./@verticalDivider", u"0")) != 0;
  } catch (const std::exception&) {
    return true;
  }
}

int GetMaxLabelWidth(const XmlNode& view) {
  // Only labels of direct children are measured. With none of them the width is 0.
  int width = 0;
  for (const XmlNode& label : view.SelectNodes(u"./*/@label")) {
    width = std::max(width, CGlobalUtilities::GetTextWidth(label.Value()));
  }
  return width;
}

/// While it lives, new controls get the width of the view's longest label, if the view asks for that.
class LabelWidthScope {
 public:
  // before_ is set by its own initializer ahead of this body, so it holds the outer width. Scopes
  // nest: a page without the attribute keeps the width of its tabbed container, and a page with it
  // returns to that width when it is done.
  explicit LabelWidthScope(const XmlNode& view) {
    if (CConversions::ToBool(view.GetAttribute(u"autoSizeLables"))) DefaultLabelWidth = GetMaxLabelWidth(view);
  }
  ~LabelWidthScope() { DefaultLabelWidth = before_; }

 private:
  const int before_ = DefaultLabelWidth;
};

}  // namespace

void CLayoutDescriptionParser::Parse(const Text& description) {
  const XmlDocument document = CGlobalUtilities::LoadXmlDocument(description);
  if (!document) return;
  INavigationArea& navigation = controller_.GetNavigationArea();
  const Gui::Tree tree = navigation.GetTree();
  const TreeItemInfo* const selected = navigation.GetItemInfo(tree.Selection());
  // The id is copied out here because ParseNavigationArea may delete all items, after which the
  // info pointer must not be used.
  const std::optional<ViewId> selectedView = selected ? std::optional(selected->viewId) : std::nullopt;

  const bool hasEntries = ParseNavigationArea(document);
  ParseApplicationArea(document);

  const std::vector<Gui::TreeItem> roots = tree.ChildrenOf(Gui::kNoItem);
  if (!hasEntries || roots.empty()) return;
  // The first root serves only when nothing was selected before. If the lookup of a remembered
  // view gives kNoItem, the selection is left as it is.
  const Gui::TreeItem item = selectedView ? navigation.FindItemByViewId(*selectedView) : roots.front();
  if (item == Gui::kNoItem) return;
  tree.Select(item);
  // Who has the focus keeps it: a button that lost it under the user's finger would lose the click.
  if (!controller_.GetFrameWindow().Parent().FocusedWindow()) tree.SetFocus();
}

bool CLayoutDescriptionParser::ParseNavigationArea(const XmlNode& document) {
  const std::vector<XmlNode> entries = document.SelectNodes(u"//NavigationArea/Entry");
  // Without new entries the old items stay, so a description can replace views alone.
  if (!entries.empty()) controller_.GetNavigationArea().DeleteAllItems();
  for (const XmlNode& entry : entries) ParseEntry(Gui::kNoItem, entry);
  // Read even when there are no entries. Just the exact text "1" hides the area; another value
  // does not show it again.
  if (CGlobalUtilities::GetXmlValue(document, u"//NavigationArea/@hide") == u"1") controller_.HideNavigationArea(true);
  return !entries.empty();
}

void CLayoutDescriptionParser::ParseEntry(Gui::TreeItem parent, const XmlNode& entry) {
  TreeItemInfo& info = controller_.GetNavigationArea().InsertItem(NumberOf(entry, u"assignedApplicationViewId"),
                                                                  entry.GetAttribute(u"label"), parent);
  info.tag = entry.GetAttribute(u"tag");
  // The handle of the entry just inserted becomes the parent of the next level, so the tree nests
  // as deep as the elements do.
  for (const XmlNode& child : entry.SelectNodes(u"./Entry")) ParseEntry(info.item, child);
}

void CLayoutDescriptionParser::ParseApplicationArea(const XmlNode& document) {
  const XmlNode area = document.SelectSingleNode(u"//ApplicationArea");
  if (!area) return;
  for (const XmlNode& element : area.SelectNodes(u"./*")) {
    const bool isTabbed = element.Name() == u"TabbedContainer";
    if (!isTabbed && element.Name() != u"GenericView") continue;
    const Gui::Window parent = controller_.GetFrameWindow();
    // The new view is complete before the old one with its id is closed. If building raises, the
    // old one is still registered. The id is read first, since the move into RegisterView empties
    // the pointer.
    auto view = isTabbed ? ParseTabbedContainer(element, parent) : ParseGenericView(element, parent);
    const ViewId viewId = view->GetViewId();
    controller_.CloseView(viewId);
    controller_.RegisterView(viewId, std::move(view));
  }
}

std::unique_ptr<IApplicationView> CLayoutDescriptionParser::ParseGenericView(const XmlNode& element,
                                                                             const Gui::Window& parent) {
  // Must stand before the controls are created and live until the end of the method, or they would
  // get the outer label width.
  const LabelWidthScope labelWidth(element);
  auto view = std::make_unique<CGenericApplicationView>(controller_, parent, NumberOf(element, u"viewId"));
  view->GetHwnd().SetHelpId(NumberOf(element, u"helpContextId"));
  // A missing attribute means DummyLayout, but a name the factory does not know gives a null
  // manager, hence the check before DoLayout.
  view->SetLayoutManager(CLayoutManagerFactory::CreateLayoutManager(
      CGlobalUtilities::GetXmlValue(element, u"./@layoutManager", u"DummyLayout"), *view, HasVerticalDivider(element)));
  for (const XmlNode& child : element.ChildNodes()) {
    view->AddControl(
        CFdtControlFactory::CreateControl(child, *view, controller_, controller_.GetCustomControlFactory()));
  }
  // Runs once, after the loop, because a layout measures its whole list of items.
  if (ILayoutManager* const layout = view->GetLayoutManager()) layout->DoLayout({0, 0});
  return view;
}

std::unique_ptr<IApplicationView> CLayoutDescriptionParser::ParseTabbedContainer(const XmlNode& element,
                                                                                 const Gui::Window& parent) {
  const LabelWidthScope labelWidth(element);
  auto view = std::make_unique<CGenericTabbedApplicationView>(controller_, parent, NumberOf(element, u"viewId"));
  view->GetHwnd().SetHelpId(NumberOf(element, u"helpContextId"));
  for (const XmlNode& page : element.SelectNodes(u"./GenericView")) {
    view->AddPage(CGlobalUtilities::GetXmlValue(page, u"./@label", u"GenericView"),
                  ParseGenericView(page, view->GetHwnd()));
  }
  return view;
}
