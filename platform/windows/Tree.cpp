/*
 * Shows a tree of numbered entries in a Qt tree widget that neither selects nor expands on its
 * own. Mouse and key events become calls of Select and Expand on the data object, which run the
 * owner's callbacks first and touch the widget afterwards. A map leads from the numbers to the Qt
 * items, and the two must change together. Since a callback may delete entries, a number is looked
 * up again after it. The public methods find the data object and forward to it; changes of width
 * are gathered into one later measuring.
 */
#include <QHeaderView>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QTreeWidget>

#include "platform/windows/Containers.h"
#include "platform/windows/detail/PainterSurface.h"
#include "platform/windows/detail/Targets.h"
#include "platform/windows/detail/WindowData.h"

namespace Gui {

namespace {

constexpr int kRowHeight = 20, kIndentation = 16;
constexpr Size kImageSize{16, 16};
constexpr Color kSelection = Rgb(205, 224, 246), kSelectionWithoutFocus = Rgb(224, 229, 236);

struct Entry : QTreeWidgetItem {
  TreeItem item = kNoItem;
  Text name;
  Image image;
};

// The cast holds because Insert puts nothing but Entry objects into the widget. Null, which Qt
// gives for the parent of a top-level entry and for a place without an entry, becomes kNoItem.
TreeItem ItemOf(const QTreeWidgetItem* entry) { return entry ? static_cast<const Entry*>(entry)->item : kNoItem; }

struct TreeData;

/// Qt's tree selects and expands first and tells afterwards, so it is left to do neither: mouse and keys go to the
/// window, which asks its owner first.
class TreeWidget : public QTreeWidget {
 public:
  explicit TreeWidget(QWidget* parent) : QTreeWidget(parent) {
    setHeaderHidden(true);
    header()->setStretchLastSection(false);
    setFrameShape(NoFrame);
    setSelectionMode(NoSelection);
    setItemsExpandable(false);
    setAutoScroll(false);
    // Lets Qt take one row's height for all, which is right because the delegate returns
    // kRowHeight for each.
    setUniformRowHeights(true);
    setIndentation(kIndentation);
    setIconSize(ToQt(kImageSize));
    setItemDelegate(new Delegate(this));
    ShowFocus(false);
  }

  /// Once for all changes, and before the next painting. Left to itself, Qt measures every entry for each new icon.
  void FitWidthLater() {
    // A second request returns here while the first still waits. The flag is cleared before the
    // measuring, so that a later change can post again.
    if (std::exchange(isFitPosted_, true)) return;
    const auto fit = [this] {
      isFitPosted_ = false;
      contentWidth_ = sizeHintForColumn(0);
      FitWidth();
    };
    // Tied to this widget, so that Qt drops the waiting call if the widget is destroyed first.
    QMetaObject::invokeMethod(this, fit, Qt::QueuedConnection);
  }

 private:
  struct Delegate : QStyledItemDelegate {
    using QStyledItemDelegate::QStyledItemDelegate;
    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override {
      return {QStyledItemDelegate::sizeHint(option, index).width(), kRowHeight};
    }
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
      QStyledItemDelegate::initStyleOption(option, index);
      // Without this bit the style draws no focus frame round the current entry; the colour of the
      // selection shows the focus instead.
      option->state &= ~QStyle::State_HasFocus;
    }
  };

  TreeData& Owner() const;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;
  // The press has done the work already, so moves and releases must not reach Qt's own handling.
  void mouseMoveEvent(QMouseEvent*) override {}
  void mouseReleaseEvent(QMouseEvent*) override {}
  void keyPressEvent(QKeyEvent* event) override;
  void contextMenuEvent(QContextMenuEvent* event) override;
  void focusInEvent(QFocusEvent*) override { ShowFocus(true); }
  void focusOutEvent(QFocusEvent*) override { ShowFocus(false); }
  void resizeEvent(QResizeEvent* event) override {
    FitWidth();
    QTreeWidget::resizeEvent(event);
  }
  /// The selection is at least as wide as the window.
  void FitWidth() { setColumnWidth(0, std::max(contentWidth_, viewport()->width())); }

  /// Light, so that the entry's icon keeps its colours.
  void ShowFocus(bool has) {
    QPalette colors = palette();
    colors.setColor(QPalette::Highlight, ToQColor(has ? kSelection : kSelectionWithoutFocus));
    colors.setColor(QPalette::HighlightedText, ToQColor(Colors::kText));
    setPalette(colors);
  }
  // The sign takes up the one indentation left of the entry's rectangle. If that begins at x = 32,
  // places from 16 to 31 count. An entry without children has no sign.
  bool IsOnSign(QPoint place) const {
    const QTreeWidgetItem* entry = itemAt(place);
    return entry && entry->childCount() > 0 && place.x() < visualItemRect(entry).x() &&
           place.x() >= visualItemRect(entry).x() - kIndentation;
  }

  int contentWidth_ = 0;
  bool isFitPosted_ = false;
};

/// Works with the numbers of entries throughout: any callback may delete them.
struct TreeData : Window::Data {
  explicit TreeData(QWidget* parent) : Data(new TreeWidget(parent)) { TakeKeys(); }

  // Null for kNoItem, for a deleted number, and once alive is false, when the pointers in the map
  // must not be followed.
  Entry* Find(TreeItem item) const {
    const auto found = entries.find(item);
    return alive && found != entries.end() ? found->second : nullptr;
  }
  // The invisible root stands in for kNoItem, so top-level entries are inserted and listed like
  // children. Qt's parent() gives null instead of this root, so ItemOf does not meet it.
  QTreeWidgetItem* Holder(TreeItem item) const { return item == kNoItem ? view->invisibleRootItem() : Find(item); }
  TreeItem ParentOf(TreeItem item) const { return Find(item) ? ItemOf(Find(item)->parent()) : kNoItem; }
  bool IsExpanded(TreeItem item) const { return Find(item) && Find(item)->isExpanded(); }

  // Returns a copy of the numbers, so that a caller can delete entries while it walks through
  // them.
  std::vector<TreeItem> ChildrenOf(TreeItem item) const {
    std::vector<TreeItem> items;
    const QTreeWidgetItem* holder = Holder(item);
    for (int index = 0; holder && index < holder->childCount(); ++index) items.push_back(ItemOf(holder->child(index)));
    return items;
  }

  // Children go first, because Qt deletes an item's children with it and their pointers would stay
  // behind in the map. An unknown number deletes nothing; kNoItem empties the whole tree. The
  // owner is not asked about a selection that is lost here.
  void Delete(TreeItem item) {
    for (const TreeItem child : ChildrenOf(item)) Delete(child);
    if (item == selection) selection = kNoItem;
    if (const auto entry = entries.extract(item)) delete entry.mapped();
    view->FitWidthLater();
  }

  // The command is passed explicitly, as the view's NoSelection mode would otherwise select
  // nothing.
  void ShowSelection() { view->setCurrentItem(Find(selection), 0, QItemSelectionModel::ClearAndSelect); }

  void Select(TreeItem item) {
    // The test of changingTo stops an owner that selects the same entry from within its callback
    // from being asked without end.
    if (item == selection || item == changingTo || (item != kNoItem && !Find(item))) return;
    {
      const QScopedValueRollback<std::optional<TreeItem>> scope(changingTo, item);
      if (selectionChanging && !selectionChanging(selection, item)) return;
    }
    // The callback may have closed the window or deleted the entry, so both are tested again
    // before the number is stored.
    if (!alive || (item != kNoItem && !Find(item))) return;
    selection = item;
    ShowSelection();
    EnsureVisible(item);
  }

  // An entry without children, or one already in the wanted state, does not reach the callback.
  // During the callback IsExpanded still gives the old state.
  void Expand(TreeItem item, bool expand) {
    if (!Find(item) || Find(item)->childCount() == 0 || IsExpanded(item) == expand) return;
    expanding(item, expand);
    // Looked up anew, since the callback may have deleted the entry.
    if (Entry* entry = Find(item)) entry->setExpanded(expand);
    view->FitWidthLater();
  }

  // Works from the top down: for entry 5 below 3 below 1, it expands 1, then 3.
  void ExpandParents(TreeItem item) {
    const TreeItem above = ParentOf(item);
    if (above == kNoItem) return;
    ExpandParents(above);
    Expand(above, true);
  }

  void EnsureVisible(TreeItem item) {
    ExpandParents(item);
    if (!Find(item) || view->height() < kRowHeight) return;
    // Qt may also scroll sideways to reach the entry, so the horizontal position is put back
    // afterwards.
    const int sideways = view->horizontalScrollBar()->value();
    view->scrollToItem(Find(item));
    view->horizontalScrollBar()->setValue(sideways);
  }

  bool FocusesOnPress(const QWidget& part) const override { return &part == view->viewport(); }
  // The viewport of a widget not yet shown may not be laid out, so the whole size is used until
  // then.
  Size ClientSize() const override { return FromQt(view->isVisible() ? view->viewport()->size() : view->size()); }

  void Describe(std::vector<Thing>& things) override { DescribeBelow(kNoItem, things); }

  void DescribeBelow(TreeItem above, std::vector<Thing>& things) {
    for (const TreeItem item : ChildrenOf(above)) {
      const Entry& entry = *Find(item);
      Thing& thing = things.emplace_back(AsThing(u"entry"));
      thing.name = entry.name.empty() ? Text(u"-") : entry.name;
      thing.text = FromQt(entry.text(0));
      thing.part = item;
      thing.selected = item == selection;
      thing.focus = thing.focus && thing.selected;
      if (entry.image.Number() != 0) thing.icon = entry.image.Number();
      // Must stay last: the recursion appends to the vector, which may move its elements and leave
      // the reference to thing dangling.
      if (entry.isExpanded()) DescribeBelow(item, things);
    }
  }

  TreeWidget* const view = static_cast<TreeWidget*>(widget);
  // Does not own the items; they belong to the Qt widget once inserted.
  std::map<TreeItem, Entry*> entries;
  // The counter last just rises, so a deleted entry's number is not given to a new one.
  TreeItem last = kNoItem, selection = kNoItem;
  std::optional<TreeItem> changingTo;
  Slot<bool(TreeItem, TreeItem)> selectionChanging{this};
  Slot<void(TreeItem, bool)> expanding{this};
  Slot<void(TreeItem)> contextMenu{this};
};

TreeData& TreeWidget::Owner() const { return static_cast<TreeData&>(*Window::Data::Of(this)); }

void TreeWidget::mousePressEvent(QMouseEvent* event) {
  const TreeItem item = ItemOf(itemAt(event->pos()));
  if (event->button() != Qt::LeftButton || item == kNoItem) return;
  IsOnSign(event->pos()) ? Owner().Expand(item, !Owner().IsExpanded(item)) : Owner().Select(item);
}

// Qt sends this in place of the second press, so the first has already selected the entry, or
// toggled it if it was on the sign.
void TreeWidget::mouseDoubleClickEvent(QMouseEvent* event) {
  const TreeItem item = ItemOf(itemAt(event->pos()));
  if (event->button() == Qt::LeftButton) Owner().Expand(item, !Owner().IsExpanded(item));
}

void TreeWidget::keyPressEvent(QKeyEvent* event) {
  static const std::map<int, CursorAction> moves = {{Qt::Key_Up, MoveUp},         {Qt::Key_Down, MoveDown},
                                                    {Qt::Key_Home, MoveHome},     {Qt::Key_End, MoveEnd},
                                                    {Qt::Key_PageUp, MovePageUp}, {Qt::Key_PageDown, MovePageDown}};
  TreeData& tree = Owner();
  const int key = event->key();
  const TreeItem item = tree.selection;
  TreeItem next = kNoItem;
  if (moves.contains(key)) {
    // Computes the target from Qt's current item without moving there, which works because
    // ShowSelection keeps that item in step with the selection.
    next = ItemOf(itemFromIndex(moveCursor(moves.at(key), {})));
  } else if (key == Qt::Key_Left && !tree.IsExpanded(item)) {
    next = tree.ParentOf(item);
  } else if (key == Qt::Key_Right && tree.IsExpanded(item)) {
    // If there is no child, child(0) is null and next stays kNoItem.
    next = ItemOf(tree.Find(item)->child(0));
  } else if (key == Qt::Key_Left || key == Qt::Key_Minus || key == Qt::Key_Right || key == Qt::Key_Plus) {
    // Left arrives here just for an expanded entry and Right for a collapsed one; the other cases
    // moved the selection above.
    tree.Expand(item, key == Qt::Key_Right || key == Qt::Key_Plus);
  } else {
    event->ignore();
  }
  if (next != kNoItem) tree.Select(next);
}

void TreeWidget::contextMenuEvent(QContextMenuEvent* event) {
  // A menu opened by key belongs to the selection, one opened by mouse to the entry under the
  // pointer, or to kNoItem beside the entries.
  Owner().contextMenu(event->reason() == QContextMenuEvent::Mouse ? ItemOf(itemAt(event->pos())) : Owner().selection);
}

Entry* Find(const Window& tree, TreeItem item) {
  const auto* data = As<TreeData>(tree);
  return data ? data->Find(item) : nullptr;
}

}  // namespace

Tree Tree::Create(const Window& parent) { return Tree(Make<TreeData>(parent, {})); }

TreeItem Tree::Insert(TreeItem parent, const Text& text, const Text& name, std::optional<TreeItem> after) const {
  auto* data = As<TreeData>(*this);
  QTreeWidgetItem* holder = data ? data->Holder(parent) : nullptr;
  if (!holder) return kNoItem;
  // With children 4 and 7, kNoItem gives index 0, entry 4 gives 1, and no value gives 2. An entry
  // that is unknown or has another parent also appends.
  int index = after == kNoItem ? 0 : holder->childCount();
  if (Entry* sibling = after ? data->Find(*after) : nullptr; sibling && ItemOf(sibling->parent()) == parent) {
    index = holder->indexOfChild(sibling) + 1;
  }
  auto* const entry = new Entry;
  entry->item = ++data->last;
  entry->name = name;
  entry->setText(0, ToQt(text));
  data->entries[entry->item] = entry;
  holder->insertChild(index, entry);
  data->view->FitWidthLater();
  return entry->item;
}

void Tree::Delete(TreeItem item) const {
  if (auto* data = As<TreeData>(*this)) {
    data->Delete(item);
    // When the current row is removed Qt makes another one current; this brings the widget back to
    // the stored selection.
    data->ShowSelection();
  }
}

TreeItem Tree::ParentOf(TreeItem item) const {
  const Entry* entry = Find(*this, item);
  return entry ? ItemOf(entry->parent()) : kNoItem;
}

std::vector<TreeItem> Tree::ChildrenOf(TreeItem item) const {
  const auto* data = As<TreeData>(*this);
  return data ? data->ChildrenOf(item) : std::vector<TreeItem>();
}

Text Tree::TextOf(TreeItem item) const {
  const Entry* entry = Find(*this, item);
  return entry ? FromQt(entry->text(0)) : Text();
}

Text Tree::NameOf(TreeItem item) const {
  const Entry* entry = Find(*this, item);
  return entry ? entry->name : Text();
}

void Tree::SetImage(TreeItem item, const Image& image) const {
  Entry* entry = Find(*this, item);
  if (!entry || entry->image == image) return;
  // Images are drawn at one size, so the width changes just when an icon appears or goes.
  if (!std::exchange(entry->image, image) || !image) As<TreeData>(*this)->view->FitWidthLater();
  if (!image) return entry->setData(0, Qt::DecorationRole, {});
  const QPixmap pixels = QPixmap::fromImage(Render(image, kImageSize, Get()->widget->devicePixelRatioF()));
  QIcon icon(pixels);
  icon.addPixmap(pixels, QIcon::Selected);  // else Qt tints it
  entry->setIcon(0, icon);
}

Image Tree::ImageOf(TreeItem item) const {
  const Entry* entry = Find(*this, item);
  return entry ? entry->image : Image();
}

void Tree::Select(TreeItem item) const {
  if (auto* data = As<TreeData>(*this)) data->Select(item);
}

TreeItem Tree::Selection() const { return ValueOf(*this, &TreeData::selection); }

void Tree::Expand(TreeItem item, bool expand) const {
  if (auto* data = As<TreeData>(*this)) data->Expand(item, expand);
}

bool Tree::IsExpanded(TreeItem item) const {
  const Entry* entry = Find(*this, item);
  return entry && entry->isExpanded();
}

void Tree::EnsureVisible(TreeItem item) const {
  if (auto* data = As<TreeData>(*this)) data->EnsureVisible(item);
}

void Tree::OnSelectionChanging(std::function<bool(TreeItem, TreeItem)> callback) const {
  Connect(*this, &TreeData::selectionChanging, std::move(callback));
}

void Tree::OnExpanding(std::function<void(TreeItem, bool)> callback) const {
  Connect(*this, &TreeData::expanding, std::move(callback));
}

void Tree::OnContextMenu(std::function<void(TreeItem)> callback) const {
  Connect(*this, &TreeData::contextMenu, std::move(callback));
}

Target EntryTarget(const Window& tree, TreeItem item, bool sign) {
  const auto* data = As<TreeData>(tree);
  if (!data) return {};
  QWidget* const viewport = data->view->viewport();
  if (item == kNoItem) return {viewport, QPoint(0, viewport->height() - 1)};
  const Entry* entry = data->Find(item);
  if (!entry) return {};
  // Comes before the rectangle is read, because that is relative to the viewport and changes with
  // scrolling.
  data->view->scrollToItem(entry);
  const QRect row = data->view->visualItemRect(entry);
  // For a row that begins at x = 32 this gives 24 for the sign, within the range of IsOnSign, and
  // 40 otherwise.
  return {viewport, QPoint(row.x() + (sign ? -kIndentation : kIndentation) / 2, row.center().y())};
}

}  // namespace Gui
