/*
 * Builds and arranges the child windows of a dialog from a table of items in dialog units.
 * Creating and placing both take two passes: first each item gets its rectangle in pixels, then
 * the labels are widened where their text does not fit. The second pass needs the first to be
 * complete, because FitLabel measures the free room between the siblings as they stand.
 * SetLabelText repeats that step for a single label.
 */
#include "ui/framework/util/DialogTemplate.h"

#include "platform/windows/Containers.h"
#include "platform/windows/Widgets.h"

namespace {

using Kind = DialogItem::Kind;

constexpr int kIconSize = 16;
/// What a label that grows keeps clear of its neighbours.
constexpr int kGap = 2;

// An icon keeps its 16 pixels whatever its row measures: in a rectangle 20 pixels high it starts 2
// pixels below the top.
Gui::Rect PixelsOf(const DialogItem& item) {
  const Gui::Rect rect = Gui::FromDialogUnits(item.units);
  if (item.kind != Kind::Icon) return rect;
  return {rect.x, rect.y + (rect.height - kIconSize) / 2, kIconSize, kIconSize};
}

Gui::Window Create(const Gui::Window& dialog, const DialogItem& item) {
  const Gui::Rect rect = PixelsOf(item);
  switch (item.kind) {
    case Kind::Label:
      return Gui::Label::Create(dialog, rect, item.text);
    case Kind::Edit:
    case Kind::ReadOnlyEdit: {
      const Gui::Edit edit = Gui::Edit::Create(dialog, rect);
      edit.SetReadOnly(item.kind == Kind::ReadOnlyEdit);
      return edit;
    }
    case Kind::Icon:
      return Gui::Picture::Create(dialog, rect);
    case Kind::GroupBox:
      return Gui::GroupBox::Create(dialog, rect, item.text);
    case Kind::ComboBox:
      return Gui::ComboBox::Create(dialog, rect);
    case Kind::Button:
      return Gui::Button::Create(dialog, rect, item.text);
    case Kind::CheckBox:
      return Gui::Button::Create(dialog, rect, item.text, Gui::Button::Kind::CheckBox);
    case Kind::TabStrip:
      return Gui::TabStrip::Create(dialog, rect);
    case Kind::Line:
      return Gui::Line::Create(dialog, rect);
    case Kind::Panel:
      return Gui::Panel::Create(dialog, rect);
  }
  return {};
}

// Widens a label but never narrows it, so a shorter text set later keeps the width gained. Take a
// label from 50 to 90 between neighbours that end at 30 and start at 120: the room is 32 to 118. A
// text of 75 pixels needs 76, so the label moves left to 42 and ends at 118.
void FitLabel(const Gui::Window& label) {
  if (Gui::Label(label).Fits()) return;
  const Gui::Rect rect = label.GetRect();
  // The parent may not have its size yet, or may scroll: what its children cover is room too.
  int left = 0, right = label.Parent().ClientSize().width;
  const std::vector<Gui::Window> siblings = label.Parent().Children();
  // This loop must end before the next one starts: it raises the limit that the next one lowers,
  // and a late sibling could otherwise undo the bound of an earlier one.
  for (const Gui::Window& sibling : siblings) right = std::max(right, sibling.GetRect().Right());
  for (const Gui::Window& sibling : siblings) {
    const Gui::Rect other = sibling.GetRect();
    // Siblings above or below the label do not limit it, even where they touch it.
    if (sibling == label || other.Bottom() <= rect.y || other.y >= rect.Bottom()) continue;
    // Both edges count, because those of a group box around the label bound it as well.
    for (const int edge : {other.x, other.Right()}) {
      // The inner min and max keep the label's present extent inside the room, even when a
      // neighbour is closer than the gap. For a label at 0 or further right, the bounds given to
      // clamp are thus in order.
      if (edge <= rect.x) left = std::max(left, std::min(edge + kGap, rect.x));
      if (edge >= rect.Right()) right = std::min(right, std::max(edge - kGap, rect.Right()));
    }
  }
  const int width = std::clamp(Gui::TextExtent(label.GetText()).width + 1, rect.width, right - left);
  label.SetRect({std::min(rect.x, right - width), rect.y, width, rect.height});
}

// Labels are fitted in the order of the table, so one that has grown already bounds those after
// it.
void FitLabels(const Gui::Window& dialog, std::span<const DialogItem> items) {
  for (const DialogItem& item : items) {
    if (item.kind == Kind::Label) FitLabel(dialog.Child(item.id));
  }
}

}  // namespace

void CreateDialogItems(const Gui::Window& dialog, std::span<const DialogItem> items) {
  for (const DialogItem& item : items) Create(dialog, item).SetId(item.id);
  FitLabels(dialog, items);
}

void PlaceDialogItems(const Gui::Window& dialog, std::span<const DialogItem> items) {
  // This also takes back the width that a label gained from an earlier fit.
  for (const DialogItem& item : items) dialog.Child(item.id).SetRect(PixelsOf(item));
  FitLabels(dialog, items);
}

void SetLabelText(const Gui::Window& label, const Text& text) {
  label.SetText(text);
  FitLabel(label);
}

int TextWidthInDialogUnits(const Text& text) {
  // Four units are converted at once, because a single unit need not be a whole number of pixels.
  // If they make 6 pixels, a text of 50 gives 200 / 6 = 33, and the added 1 makes up for the
  // fraction cut off.
  constexpr int kPixelsOfFourUnits = Gui::FromDialogUnits(Gui::Size{4, 0}).width;
  return Gui::TextExtent(text).width * 4 / kPixelsOfFourUnits + 1;
}
