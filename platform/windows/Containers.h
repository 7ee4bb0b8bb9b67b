#pragma once

#include <optional>

#include "platform/windows/Window.h"

namespace Gui {

/// Holds other windows, at places that the program gives.
class Panel : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static Panel Create(const Window& parent, const Rect& rect = {});
  /// A window of its own on the screen, shown and activated. It stays until it is destroyed.
  static Panel CreateTopLevel(const Text& title, Size size);
};

/// A panel with scroll bars where it needs them. Its children have their places in the content, however far that is
/// scrolled. A window anywhere inside that gets the focus by the Tab key is scrolled into view.
class ScrollView : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static ScrollView Create(const Window& parent, const Rect& rect = {});

  /// Returns to the origin first. The content is never smaller than the client area.
  void SetScrollSize(Size size) const;
  Size ScrollSize() const;
  /// As far as the content goes.
  void SetScrollOffset(Point offset) const;
  Point ScrollOffset() const;
  /// Where the window is not wholly in sight, its right or bottom edge goes to that of the client area.
  void ScrollIntoView(const Window& inner) const;
};

/// Two panes with a bar between them, which the user drags as an outline. The left pane keeps its share of the width.
/// The panes are children; other children are left alone.
class Splitter : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static Splitter Create(const Window& parent);

  void SetLeftPane(const Window& pane) const;
  /// Places the pane; showing it, and hiding the one before, is left to the caller.
  void SetRightPane(const Window& pane) const;
  Window RightPane() const;
  /// The width of the left pane; -1 puts the bar in the middle.
  void SetPosition(int position) const;
  int Position() const;
  /// Hides the left pane and the bar, or shows them again.
  void ShowRightPaneAlone(bool alone) const;
  bool IsRightPaneAlone() const;
};

/// A row of tabs along a frame that fills the rest. The pages are its siblings, which their owner places and raises.
class TabStrip : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static TabStrip Create(const Window& parent, const Rect& rect = {});

  enum class Side { Top, Bottom, Left, Right };
  /// Where the tabs stand; on top at first. At the left and the right their texts run along the edge.
  void SetSide(Side side) const;

  void AddTab(const Text& text) const;
  void SetTabText(int index, const Text& text) const;
  int Count() const;
  void Select(int index) const;
  int Selection() const;
  /// Across the row.
  int TabHeight() const;
  /// The user chose another tab.
  void OnSelected(std::function<void(int index)> callback) const;
};

/// Names an entry of a tree; later entries have higher numbers, and none is used twice.
using TreeItem = std::uint32_t;
/// No entry; as a parent, the top level.
constexpr TreeItem kNoItem = 0;

/// Unlike the other windows, a tree also tells what the program selects and expands.
class Tree : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static Tree Create(const Window& parent);

  /// Behind a sibling, first with kNoItem, else last. The name is that on a described screen.
  TreeItem Insert(TreeItem parent, const Text& text, const Text& name, std::optional<TreeItem> after = {}) const;
  /// With all below it; kNoItem deletes all. Tells nobody, and selects no other entry.
  void Delete(TreeItem item) const;
  TreeItem ParentOf(TreeItem item) const;
  std::vector<TreeItem> ChildrenOf(TreeItem item) const;
  Text TextOf(TreeItem item) const;
  Text NameOf(TreeItem item) const;
  void SetImage(TreeItem item, const Image& image) const;
  Image ImageOf(TreeItem item) const;

  /// Expands the entry's parents, and scrolls to it.
  void Select(TreeItem item) const;
  TreeItem Selection() const;
  void Expand(TreeItem item, bool expand) const;
  bool IsExpanded(TreeItem item) const;
  void EnsureVisible(TreeItem item) const;

  /// Before every change of the selection; false keeps it. The callback may rebuild the tree.
  void OnSelectionChanging(std::function<bool(TreeItem from, TreeItem to)> callback) const;
  /// Before an entry with children opens or closes.
  void OnExpanding(std::function<void(TreeItem item, bool expands)> callback) const;
  /// The user asks for a menu, over an entry or over none.
  void OnContextMenu(std::function<void(TreeItem item)> callback) const;
};

struct MenuEntry {
  int command;
  Text text;
};

/// Opens a menu at the mouse and returns at once. The callback counts as one of the window.
void ShowPopupMenu(const Window& owner, const std::vector<MenuEntry>& entries, std::function<void(int command)> chosen);

}  // namespace Gui
