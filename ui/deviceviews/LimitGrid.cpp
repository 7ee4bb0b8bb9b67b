/*
 * Turns rows of limits into dialog items, and into the bindings that fill them. Both skip a cell
 * whose offset is 0: Items puts dashes there and BindingsOf makes no binding, so the two must keep
 * to the same test.
 */
#include "ui/deviceviews/LimitGrid.h"

namespace {

using Kind = DialogItem::Kind;

// In the order of the cells of a row: one column index serves both.
constexpr const char16_t* kHeads[] = {u"LOLO", u"LO", u"HI", u"HIHI"};
constexpr int kEditWidth = 45, kEditHeight = 14;

/// Level with the text of an edit that has that top.
DialogItem LabelAt(int id, int x, int top, int width, const char16_t* text = u"") {
  // A label 8 high is centred beside an edit 14 high by moving it down (14 - 8) / 2 = 3.
  return {Kind::Label, id, {x, top + 3, width, 8}, text};
}

}  // namespace

std::vector<DialogItem> LimitGrid::Items() const {
  std::vector<DialogItem> items;
  for (int column = 0; column < std::ssize(kHeads); ++column) {
    // The heads take four ids in a row from firstHeadId on, which no other item may use.
    items.push_back({Kind::Label, firstHeadId + column, {ColumnLeft(column), origin.y, kEditWidth, 8}, kHeads[column]});
  }
  for (std::size_t row = 0; row < rows.size(); ++row) {
    const int top = RowTop(row);
    // The row's label ends where the room for the first column's icon begins.
    items.push_back(LabelAt(rows[row].label.id, origin.x, top, firstColumn - kIconRoom - origin.x));
    for (int column = 0; column < std::ssize(kHeads); ++column) {
      const LimitRow::Cell& cell = rows[row].cells[column];
      const int x = ColumnLeft(column);
      if (cell.offset == 0) {
        items.push_back(LabelAt(cell.id, x, top, kEditWidth, u"---"));
        continue;
      }
      items.push_back({Kind::Icon, cell.iconId, {x - kIconRoom, top, kIconRoom, kEditHeight}});
      items.push_back({Kind::Edit, cell.id, {x, top, kEditWidth, kEditHeight}});
      constexpr int kUnitLeft = kEditWidth + 4;
      if (cell.unitId)
        items.push_back(LabelAt(cell.unitId, x + kUnitLeft, top, kCellWidth - kUnitLeft, rows[row].unit));
    }
  }
  return items;
}

void LimitGrid::AddSelector(std::vector<DialogItem>& items, int labelId, int listId, int column, int width) const {
  // The row index is one past the last, so the selector stands directly below the table.
  const int x = ColumnLeft(column), top = RowTop(rows.size());
  items.push_back(LabelAt(labelId, origin.x, top, x - kIconRoom - origin.x));
  items.push_back({Kind::ComboBox, listId, {x, top, width, kEditHeight}});
}

std::vector<ValueBinding> BindingsOf(std::span<const LimitRow> rows) {
  std::vector<ValueBinding> bindings;
  for (const LimitRow& row : rows) {
    for (const LimitRow::Cell& cell : row.cells) {
      // Cells with dashes are left out: their id belongs to a label, not to an edit.
      if (cell.offset)
        bindings.push_back({cell.offset, row.valueType, row.editFormat, cell.id, cell.iconId, cell.unitId});
    }
  }
  return bindings;
}
