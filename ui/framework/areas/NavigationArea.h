#pragma once

#include <map>

#include "ui/framework/areas/FrameArea.h"
#include "ui/framework/areas/IconMapping.h"
#include "ui/framework/model/Areas.h"

class CNavigationArea final : public CFrameArea, public INavigationArea {
 public:
  explicit CNavigationArea(IUIController& controller) : CFrameArea(controller, 0) {}
  /// The tree is the area's window; the caller makes it a pane.
  void Create(const Gui::Window& parent) override;

  Gui::Tree GetTree() const override { return tree_; }
  void Enable(bool enable) override { tree_.Enable(enable); }
  void ExpandAll() override;
  void CollapseAll() override { ExpandBelow(Gui::kNoItem, false); }
  void SetPopupHandler(std::unique_ptr<CPopupHandler> handler) override;

  TreeItemInfo& InsertItem(ViewId viewId, const Text& label, Gui::TreeItem parent,
                           std::optional<Gui::TreeItem> after = {}) override;
  bool DeleteItem(Gui::TreeItem item) override;
  void DeleteChildItems(Gui::TreeItem item) override;
  void DeleteAllItems() override;
  TreeItemInfo* GetItemInfo(Gui::TreeItem item) override { return FindEntry(item); }
  TreeItemInfo* FindItemByTag(const Text& tag) override;
  Gui::TreeItem FindItemByViewId(ViewId viewId) const override;
  bool SelectView(ViewId viewId) override;

  void SetImageMode(ImageMode mode) override;
  void ResetStateIcons() override;
  void SetStateIcon(std::uint32_t state, int sharedIconId) override;
  void AddStateIcon(std::uint32_t state, const Gui::Image& icon) override;
  void UpdateItemState(ViewId viewId) override;
  void SetModifiedViews(const std::set<ViewId>& viewIds) override;
  std::uint32_t GetWorstItemState() const override;
  void UpdateViewStates(const Text& document) override;
  void ApplyViewStates(const Text& document) override;
  /// With ViewStates: every entry of the view shows that state.
  void SetViewState(ViewId viewId, std::uint32_t state);

 private:
  struct Entry : TreeItemInfo {
    std::size_t image = 0;
  };

  bool OnSelChanging(Gui::TreeItem from, Gui::TreeItem to);
  void OnItemExpanding(Gui::TreeItem item, bool expands);
  void OnRightClick(Gui::TreeItem item);
  void OnHelp(std::uint32_t helpId);

  Entry* FindEntry(Gui::TreeItem item);
  ViewId ViewIdOf(Gui::TreeItem item);
  void ExpandBelow(Gui::TreeItem parent, bool expand);
  /// Returns the worst level of the branch; kNoItem stands for the whole tree.
  std::uint32_t RefreshItemState(Gui::TreeItem item);
  void ApplyViewState(ViewId viewId, std::uint32_t state);
  void SetImage(Entry& entry, std::size_t image);
  /// After a change of the mode or of the images themselves.
  void ShowImages();

  Gui::Tree tree_;
  std::map<Gui::TreeItem, Entry> entries_;
  ImageMode mode_ = ImageMode::None;
  std::set<ViewId> modifiedViews_;
  std::vector<Gui::Image> images_;
  CIconMapping iconMapping_;
  /// What the entries of a view show when they collapse. It outlasts a rebuild of the tree.
  std::map<ViewId, std::size_t> collapsedImages_;
  /// Shared with a command that runs, which may replace it.
  std::shared_ptr<CPopupHandler> popupHandler_;
};
