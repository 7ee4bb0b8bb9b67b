/*
 * Computes where the controls of a view stand and how large its scrollable content is. The factory
 * picks a layout by name; DoLayout then walks the items in the order they were added, places them,
 * and reports the extent to the view. Positions are reckoned in content coordinates, and in the
 * two column layouts Place takes the scroll origin off at the end.
 */
#include "ui/framework/views/LayoutManagers.h"

#include "platform/windows/Widgets.h"

namespace {

constexpr int kMargin = 22;  // at the left, and between neighbours
constexpr int kTop = 20;
constexpr int kRowGap = 8;
constexpr int kSecondColumnDrop = 4;
constexpr int kSingleColumnReserve = 100;  // right of the widest row

// With the origin at {0, 50} an item meant for {22, 80} is set to {22, 30}. The item hears that it
// is placed after it has its position.
void Place(ILayoutItem& item, Gui::Point place, Gui::Point origin) {
  item.SetPosition({place.x - origin.x, place.y - origin.y});
  item.OnLayoutDone();
}

}  // namespace

void CSingleColumnLayout::DoLayout(Gui::Point origin) {
  int right = kMargin, bottom = kRowGap;
  // rowHeight starts at 12 so that the first row lands on kTop: 0 + 12 + 8 = 20. With a first row
  // 24 high, the next starts at 20 + 24 + 8 = 52.
  int rowTop = 0, rowHeight = kTop - kRowGap, rowEnd = 0, rowGroup = 0;
  for (ILayoutItem* item : items_) {
    const int group = item->GetGroup();
    // Group 0 means no group, so such items never share a row, even side by side in the list.
    const bool continuesRow = group != 0 && group == rowGroup;
    if (!continuesRow) {
      rowTop += std::exchange(rowHeight, 0) + kRowGap;
      rowEnd = 0;
      rowGroup = group;
    }
    // In a shared row an item 100 wide at 22 puts its neighbour at 122 + 22 = 144.
    const Gui::Point place{rowEnd + kMargin, rowTop};
    Place(*item, place, origin);
    const Gui::Size size = item->GetSize();
    rowEnd = place.x + size.width;
    rowHeight = std::max(rowHeight, size.height);
    const bool counts = group == 0 || continuesRow;  // the first of a group leaves the extent to the others
    if (counts) right = std::max(right, rowEnd);
    bottom = std::max(bottom, rowTop + (counts ? size.height : 0));
  }
  // Needs a second pass, since the right edge is known only after the last row.
  for (ILayoutItem* item : items_) item->SetLabelWidth(right);
  view_.SetScrollSize({right + kSingleColumnReserve, bottom});
}

int CDoubleColumnLayout::GetColumnWidth(int column) const {
  int width = 0;
  for (const ILayoutItem* item : items_) {
    if (item->GetColumn() == column) width = std::max(width, item->GetSize().width);
  }
  return width;
}

void CDoubleColumnLayout::DoLayout(Gui::Point origin) {
  const int widths[] = {GetColumnWidth(0), GetColumnWidth(1)};
  // One margin left of the first column and one between the two: a first column 200 wide ends at
  // 222, and the second begins at 244.
  const int secondLeft = widths[0] + 2 * kMargin;
  int tops[] = {kTop, kTop};
  int right = kMargin, bottom = kRowGap;
  for (ILayoutItem* item : items_) {
    // With tops of 60 and 90 both columns go on at 90.
    if (item->IsNewRow()) tops[0] = tops[1] = std::max(tops[0], tops[1]);
    const bool isSecond = item->GetColumn() != 0;
    const Gui::Point place =
        isSecond ? Gui::Point{secondLeft, tops[1] + kSecondColumnDrop} : Gui::Point{kMargin, tops[0]};
    item->SetLabelWidth(widths[isSecond]);
    Place(*item, place, origin);
    const Gui::Size size = item->GetSize();
    // The drop of the second column is not added here, so it shifts each of its items by the same
    // 4 and does not pile up.
    tops[isSecond] += size.height + kRowGap;
    // The first column counts too: without a second one it could not be scrolled to.
    right = std::max(right, place.x + size.width);
    bottom = std::max(tops[0], tops[1]);
  }
  // Waits for the loop, because the line reaches down to the end of the longer column.
  if (hasVerticalDivider_) {
    divider_ =
        Gui::Window(Gui::Line::Create(view_.GetHwnd(), {secondLeft, kTop, 1, std::max(tops[0], tops[1]) - kTop}));
  }
  view_.SetScrollSize({right + kMargin, bottom});
}

void CDummyLayout::DoLayout(Gui::Point) {
  for (const ILayoutItem* item : items_) {
    const Gui::Point place = item->GetPosition();
    const Gui::Size size = item->GetSize();
    // extent_ outlives the call, so a repeated layout can enlarge the scroll size but never shrink
    // it.
    extent_ = {std::max(extent_.width, place.x + size.width), std::max(extent_.height, place.y + size.height)};
  }
  view_.SetScrollSize(extent_);
}

std::unique_ptr<ILayoutManager> CLayoutManagerFactory::CreateLayoutManager(const Text& name,
                                                                           IApplicationViewLayout& view,
                                                                           bool verticalDivider) {
  if (name == u"SingleColumnLayout") return std::make_unique<CSingleColumnLayout>(view);
  if (name == u"DoubleColumnLayout") return std::make_unique<CDoubleColumnLayout>(view, verticalDivider);
  if (name == u"DummyLayout") return std::make_unique<CDummyLayout>(view);
  return nullptr;
}
