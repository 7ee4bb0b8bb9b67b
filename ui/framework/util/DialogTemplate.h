#pragma once

#include <span>

#include "platform/windows/Window.h"

/// One row of a dialog's template.
struct DialogItem {
  enum class Kind {
    Label,
    Edit,
    ReadOnlyEdit,
    Icon,  ///< 16 x 16 pixels, at the left of its rectangle and in the middle of its height
    GroupBox,
    ComboBox,
    Button,
    CheckBox,
    TabStrip,
    Line,
    Panel,
  };

  Kind kind;
  int id;
  Gui::Rect units;  ///< dialog units
  const char16_t* text = u"";
};

/// Makes the items children of the dialog, where Child finds them by their ids. Their order is that of the Tab key.
void CreateDialogItems(const Gui::Window& dialog, std::span<const DialogItem> items);
/// Moves the items of these ids to new places.
void PlaceDialogItems(const Gui::Window& dialog, std::span<const DialogItem> items);

/// A label whose text does not fit gets the free room to its right, and then, as far as needed, that to its left.
void SetLabelText(const Gui::Window& label, const Text& text);
/// The dialog units that a text takes on one line.
int TextWidthInDialogUnits(const Text& text);
