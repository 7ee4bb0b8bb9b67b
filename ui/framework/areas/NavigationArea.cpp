/*
 * Keeps a tree whose entries stand for views: selecting one activates its view through the
 * controller, and each entry shows an image for its state. A state leads through iconMapping_ to
 * an index into images_, and SetImage puts that image on the item. States come either from the
 * views' status levels, gathered from the leaves up, or from XML documents that name views and
 * their states. The map entries_ runs parallel to the tree, so items are inserted and deleted only
 * through the methods here that keep both in step.
 */
#include "ui/framework/areas/NavigationArea.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "interfaces/MenuIds.h"
#include "ui/framework/areas/PopupHandler.h"
#include "ui/framework/model/IUIController.h"
#include "ui/framework/model/UIEvents.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/framework/util/SharedIcons.h"

namespace {

// The normal level has to come first: its image gets index 0, which is also what a state without
// an image falls back to.
constexpr std::pair<StatusLevel, int> kLevelIcons[] = {
    {kLevelNormal, Icons::kBlankEntry},     {kLevelNotAvailable, Icons::kNotAvailable},
    {kLevelRefreshing, Icons::kRefreshing}, {kLevelModified, Icons::kModified},
    {kLevelInvalid, Icons::kInvalid},       {kLevelDataSet, Icons::kDataSet},
};

/// The DTM's states follow the status levels. The first says nothing, as does an open entry: its children speak.
constexpr std::uint32_t kFirstDtmState = 6, kExpandedState = kFirstDtmState;

std::vector<std::pair<ViewId, std::uint32_t>> ReadViewStates(const Text& text) {
  const XmlDocument document = CGlobalUtilities::LoadXmlDocument(text);
  if (!document) return {};
  std::vector<std::pair<ViewId, std::uint32_t>> states;
  for (const XmlNode& view : document.SelectNodes(u"//ApplicationView")) {
    try {
      // Both numbers are converted before anything is added, so a bad element leaves no half pair.
      states.emplace_back(CConversions::ToUnsignedLong(view.GetAttribute(u"viewID")),
                          CConversions::ToUnsignedLong(view.GetAttribute(u"state")));
    } catch (const std::exception&) {
      // One element without its numbers does not spoil the others.
    }
  }
  return states;
}

}  // namespace

void CNavigationArea::Create(const Gui::Window& parent) {
  tree_ = Gui::Tree::Create(parent);
  window_ = tree_;
  tree_.OnSelectionChanging([this](Gui::TreeItem from, Gui::TreeItem to) { return OnSelChanging(from, to); });
  tree_.OnExpanding([this](Gui::TreeItem item, bool expands) { OnItemExpanding(item, expands); });
  tree_.OnContextMenu([this](Gui::TreeItem item) { OnRightClick(item); });
  tree_.OnHelp([this](std::uint32_t helpId) { OnHelp(helpId); });
  // Loads the first set of images, so that entries have them from the start.
  ResetStateIcons();
}

// What the user does.

bool CNavigationArea::OnSelChanging(Gui::TreeItem from, Gui::TreeItem to) {
  // The edit model may rebuild the tree in either call, so no entry is held across them.
  const ViewId next = ViewIdOf(to);
  // The event is fired only if the controller wants it. A refusal keeps the old selection, and the
  // view is not activated.
  if (controller_.IsViewChangingNotification()) {
    CViewChangingEvent event(ViewIdOf(from), next);
    if (controller_.FireEvent(event) && !event.IsChangeAllowed()) return false;
  }
  try {
    if (next != kNoView) controller_.ActivateView(next);
  } catch (...) {
    // The view may be in sight, though its values could not be had: the selection follows what is shown.
    LogCaughtException();
    // True lets the selection move, so it does when the new view became active before the failure.
    return controller_.GetActiveViewId() == next;
  }
  return true;
}

void CNavigationArea::OnItemExpanding(Gui::TreeItem item, bool expands) {
  Entry* entry = FindEntry(item);
  if (!entry) return;
  const bool isStateless = entry->viewId == MenuIds::kOverview;  // the root shows none, open or closed
  // Remembered for ApplyViewState, which picks the image for an open or a closed entry.
  if (!isStateless) entry->expanded = expands;
  // A status level holds for the whole branch, open or closed.
  if (mode_ == ImageMode::StatusLevels) return;
  // A view that was given no state gets a 0 in the map here, and so the first image.
  SetImage(*entry,
           expands || isStateless ? iconMapping_.GetImageIndex(kExpandedState) : collapsedImages_[entry->viewId]);
}

void CNavigationArea::OnRightClick(Gui::TreeItem item) {
  // Selects first, so that the menu opens on the entry that was clicked. A click beside the
  // entries leaves the selection.
  if (item != Gui::kNoItem) tree_.Select(item);
  if (!popupHandler_) return;
  // The commands are those of this handler; another may have come while the menu was open.
  Gui::ShowPopupMenu(tree_, popupHandler_->GetMenu(), [owner = std::weak_ptr(popupHandler_)](int command) {
    // The lock keeps the handler alive while its command runs, even if the command sets another.
    // If it is gone already, the command is dropped.
    if (const auto handler = owner.lock()) handler->OnCommand(command);
  });
}

void CNavigationArea::OnHelp(std::uint32_t helpId) {
  // Help is for the active view if it has a window, else for the tree itself, under view 0.
  const IApplicationView* view = controller_.FindView(controller_.GetActiveViewId());
  if (view && view->GetHwnd())
    controller_.RequestHelp(view->GetViewId(), view->GetHwnd().HelpId());
  else
    controller_.RequestHelp(0, helpId);
}

void CNavigationArea::SetPopupHandler(std::unique_ptr<CPopupHandler> handler) { popupHandler_ = std::move(handler); }

void CNavigationArea::ExpandAll() {
  ExpandBelow(Gui::kNoItem, true);
  // The opened branches can push the selected entry out of sight.
  if (const Gui::TreeItem selected = tree_.Selection()) tree_.EnsureVisible(selected);
}

// Goes down the whole branch; kNoItem as the parent takes in every root.
void CNavigationArea::ExpandBelow(Gui::TreeItem parent, bool expand) {
  for (const Gui::TreeItem item : tree_.ChildrenOf(parent)) {
    tree_.Expand(item, expand);
    ExpandBelow(item, expand);
  }
}

// The entries.

TreeItemInfo& CNavigationArea::InsertItem(ViewId viewId, const Text& label, Gui::TreeItem parent,
                                          std::optional<Gui::TreeItem> after) {
  const Gui::TreeItem item = tree_.Insert(parent, label, CConversions::ToString(viewId), after);
  // Map entries stay where they are when others come and go, so the returned reference holds until
  // this item is deleted.
  Entry& entry = entries_[item] = {{.viewId = viewId, .item = item}};
  SetImage(entry, iconMapping_.GetImageIndex(kLevelNormal));
  return entry;
}

bool CNavigationArea::DeleteItem(Gui::TreeItem item) {
  // An item with children is refused, as their entries would be left behind in the map.
  if (!tree_.ChildrenOf(item).empty()) return false;
  tree_.Delete(item);
  entries_.erase(item);
  return true;
}

void CNavigationArea::DeleteChildItems(Gui::TreeItem item) {
  for (const Gui::TreeItem child : tree_.ChildrenOf(item)) {
    // The deepest go first, because DeleteItem refuses an item that still has children.
    DeleteChildItems(child);
    DeleteItem(child);
  }
}

void CNavigationArea::DeleteAllItems() {
  // Cleared before the tree, so a selection change reported meanwhile finds no entry and activates
  // no view.
  entries_.clear();
  tree_.Delete(Gui::kNoItem);
}

CNavigationArea::Entry* CNavigationArea::FindEntry(Gui::TreeItem item) {
  const auto found = entries_.find(item);
  return item == Gui::kNoItem || found == entries_.end() ? nullptr : &found->second;
}

ViewId CNavigationArea::ViewIdOf(Gui::TreeItem item) {
  const Entry* entry = FindEntry(item);
  return entry ? entry->viewId : kNoView;
}

TreeItemInfo* CNavigationArea::FindItemByTag(const Text& tag) {
  // Goes in the order of the map's keys, which need not be the order on screen, so equal tags give
  // no particular one.
  for (auto& [item, entry] : entries_)
    if (entry.tag == tag) return &entry;
  return nullptr;
}

Gui::TreeItem CNavigationArea::FindItemByViewId(ViewId viewId) const {
  for (const auto& [item, entry] : entries_)
    if (entry.viewId == viewId) return item;
  return Gui::kNoItem;
}

bool CNavigationArea::SelectView(ViewId viewId) {
  const Gui::TreeItem item = FindItemByViewId(viewId);
  if (item == Gui::kNoItem) return false;
  tree_.Select(item);
  // Tells that the view has an entry, not that it was activated.
  return true;
}

// The images.

void CNavigationArea::SetImageMode(ImageMode mode) {
  if (mode == mode_) return;
  mode_ = mode;
  // Levels are not kept up in the other modes, so the whole tree is worked out anew.
  if (mode == ImageMode::StatusLevels) RefreshItemState(Gui::kNoItem);
  // Starts from the normal image until states arrive through SetViewState.
  if (mode == ImageMode::ViewStates)
    for (auto& [item, entry] : entries_) entry.image = iconMapping_.GetImageIndex(kLevelNormal);
  ShowImages();
}

void CNavigationArea::ResetStateIcons() {
  images_.clear();
  iconMapping_.Clear();
  for (const auto& [level, icon] : kLevelIcons) AddStateIcon(level, CSharedIcons::GetIcon(icon));
  ShowImages();
}

void CNavigationArea::SetStateIcon(std::uint32_t state, int sharedIconId) {
  const Gui::Image icon = CSharedIcons::GetIcon(sharedIconId);
  // Other states get a further image at the end, so the indexes that entries hold stay valid.
  if (state != kLevelNormal || images_.empty()) return AddStateIcon(state, icon);
  // The first image also stands for every state that has none.
  images_.front() = icon;
  iconMapping_.SetImageIndex(state, 0);
  ShowImages();
}

void CNavigationArea::AddStateIcon(std::uint32_t state, const Gui::Image& icon) {
  // The size before the addition is the index of the new image: after a reset with its six images,
  // the next gets 6.
  iconMapping_.SetImageIndex(state, images_.size());
  images_.push_back(icon);
}

void CNavigationArea::SetImage(Entry& entry, std::size_t image) {
  // Kept even when the mode shows no images, so that ShowImages can bring it back later.
  entry.image = image;
  tree_.SetImage(entry.item, mode_ != ImageMode::None && image < images_.size() ? images_[image] : Gui::Image());
}

void CNavigationArea::ShowImages() {
  for (auto& [item, entry] : entries_) SetImage(entry, entry.image);
}

// The states.

void CNavigationArea::UpdateItemState(ViewId viewId) {
  if (mode_ != ImageMode::StatusLevels) return;
  // A view without an entry, such as a tab page, may count for any branch.
  Gui::TreeItem root = FindItemByViewId(viewId);
  while (const Gui::TreeItem parent = tree_.ParentOf(root)) root = parent;
  // Starts at the root, since a changed level can alter every entry above it. With no entry found
  // the root is kNoItem, and the whole tree is refreshed.
  RefreshItemState(root);
}

void CNavigationArea::SetModifiedViews(const std::set<ViewId>& viewIds) {
  // Compares the earlier set with the new one and refreshes only on a difference. In other modes
  // the set is just kept, and counts once status levels are shown.
  if (std::exchange(modifiedViews_, viewIds) != viewIds) UpdateItemState(kNoView);
}

// Takes the highest of the children's levels, the view's own and the modified mark, so the levels
// must be numbered by severity. One invalid leaf thus raises every entry above it to at least
// invalid.
std::uint32_t CNavigationArea::RefreshItemState(Gui::TreeItem item) {
  std::uint32_t worst = kLevelNormal;
  // Every child is visited, even when the worst level is already known, because the call also sets
  // the child's image.
  for (const Gui::TreeItem child : tree_.ChildrenOf(item)) worst = std::max(worst, RefreshItemState(child));
  if (Entry* entry = FindEntry(item)) {
    if (const IApplicationView* view = controller_.FindView(entry->viewId))
      worst = std::max<std::uint32_t>(worst, view->GetStatusLevel());
    if (modifiedViews_.contains(entry->viewId)) worst = std::max<std::uint32_t>(worst, kLevelModified);
    entry->state = worst;
    SetImage(*entry, iconMapping_.GetImageIndex(worst));
  }
  return worst;
}

std::uint32_t CNavigationArea::GetWorstItemState() const {
  std::uint32_t worst = kLevelNormal;
  // The roots are enough: RefreshItemState has left in each the worst level of its branch. It
  // reads what is stored and works out nothing anew.
  for (const Gui::TreeItem root : tree_.ChildrenOf(Gui::kNoItem))
    if (const auto found = entries_.find(root); found != entries_.end()) worst = std::max(worst, found->second.state);
  return worst;
}

void CNavigationArea::UpdateViewStates(const Text& document) {
  // The numbers are used as they come, while ApplyViewStates moves them past the status levels.
  for (const auto& [viewId, state] : ReadViewStates(document)) SetViewState(viewId, state);
}

void CNavigationArea::SetViewState(ViewId viewId, std::uint32_t state) {
  if (mode_ != ImageMode::ViewStates) return;
  // Does not stop at the first match, as a view can have several entries.
  for (auto& [item, entry] : entries_) {
    if (entry.viewId != viewId) continue;
    entry.state = state;
    SetImage(entry, iconMapping_.GetImageIndex(state));
  }
}

void CNavigationArea::ApplyViewStates(const Text& document) {
  // A state 2 in the document becomes 8 here, so it cannot be mistaken for a status level.
  for (const auto& [viewId, state] : ReadViewStates(document)) ApplyViewState(viewId, kFirstDtmState + state);
}

void CNavigationArea::ApplyViewState(ViewId viewId, std::uint32_t state) {
  for (auto& [item, entry] : entries_) {
    if (entry.viewId != viewId) continue;
    entry.state = state;
    // Stored even while the entry is open, for OnItemExpanding to show when it closes.
    collapsedImages_[viewId] = iconMapping_.GetImageIndex(state);
    // With state 8, a closed entry shows the image of 8 at once, and an open one that of
    // kExpandedState, which is 6.
    SetImage(entry, iconMapping_.GetImageIndex(entry.expanded ? kExpandedState : state));
  }
}
