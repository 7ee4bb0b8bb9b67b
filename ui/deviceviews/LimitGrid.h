#pragma once

#include <span>

#include "ui/deviceviews/DialogTexts.h"
#include "ui/deviceviews/ValueEdits.h"
#include "ui/framework/util/DialogTemplate.h"

/// The four alarm limits of one measurement: LOLO, LO, HI and HIHI.
struct LimitRow {
  /// With its first id alone it shows dashes: the measurement has no such limit.
  struct Cell {
    int id;
    int iconId = 0, unitId = 0;
    std::uint32_t offset = 0;
  };

  LabelKeys label;
  const char16_t* valueType;
  const char16_t* editFormat;
  const char16_t* unit;
  Cell cells[4];
};

/// Rows of limits under the heads of their four columns. Places are dialog units.
struct LimitGrid {
  /// What a cell takes to the left and to the right of the edge of its edit.
  static constexpr int kIconRoom = 14, kCellWidth = 64;
  static constexpr int kRowPitch = 22;

  std::span<const LimitRow> rows;
  int firstHeadId;
  Gui::Point origin;
  int firstColumn;  ///< where its edits begin
  int columnPitch;

  int ColumnLeft(int column) const { return firstColumn + column * columnPitch; }
  /// The row after the last is free for the dialog.
  int RowTop(std::size_t row) const { return origin.y + 12 + static_cast<int>(row) * kRowPitch; }

  std::vector<DialogItem> Items() const;
  /// Adds a last row: a label, and a list that begins in a column.
  void AddSelector(std::vector<DialogItem>& items, int labelId, int listId, int column, int width) const;
};

std::vector<ValueBinding> BindingsOf(std::span<const LimitRow> rows);
