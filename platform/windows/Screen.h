#pragma once

#include <optional>

#include "platform/windows/Containers.h"

namespace Gui {

/// One thing that a user sees.
struct Thing {
  /// "entry", "tab", "label", "icon", "edit", "list", "button", "display", "led", "gauge", "picture", "pane", "plot" or
  /// "page".
  Text kind;
  /// The window's name, else its id, else "-".
  Text name;
  Text text;
  bool readOnly = false, disabled = false, selected = false, focus = false, lit = false;
  std::optional<int> icon, points;
  /// The text does not fit its window.
  bool cut = false;
  Text tip;

  Window window;
  /// Of an entry or a tab: which one of the window.
  std::uint32_t part = 0;
  /// A click on it does something: a button, a link, an icon or a pane with a callback.
  bool clickable = false;

  /// "KIND NAME {TEXT} MARK...", the marks in the order above.
  Text Line() const;
};

/// All that is visible in a window, scrolled-off parts too, in the order of the Tab key. Of a tree, the entries whose
/// parents are expanded.
std::vector<Thing> DescribeScreen(const Window& window);
/// As a PNG file. False when it cannot be written.
bool SaveScreenshot(const Window& window, const Text& path);

/// Works the windows by mouse and key events, as a person does; they are delivered before the call returns, also while
/// the thread waits. A target is scrolled into view first, and its top-level window activated. False when the target is
/// hidden or missing; a disabled or read-only one takes the events and does nothing.
namespace User {

bool Click(const Window& window);
bool ClickTab(const Window& tabStrip, int index);
/// Opens the entry's parents first.
bool ClickEntry(const Window& tree, TreeItem item);
/// Clicks the sign that opens or closes the entry.
bool ToggleEntry(const Window& tree, TreeItem item);
/// Clicks the entry with the right button, then the line of the menu that opens.
bool ChooseFromMenu(const Window& tree, TreeItem item, const Text& line);
/// Clicks into the field, selects all and types key by key; an empty text deletes. It does not leave the field.
bool Type(const Window& field, const Text& text);
/// Types where the focus is in the top-level window.
void TypeOn(const Window& window, const Text& text);
/// Clicks into the field, selects all and pastes.
bool Paste(const Window& field, const Text& text);
/// Presses and releases "Return", "Shift+Tab", "F1" and their like where the focus is. False when there is no such key.
bool Key(const Window& window, const Text& name);
/// Opens the list and leaves it open.
bool OpenList(const Window& comboBox);
/// Opens the list and clicks the entry.
bool Pick(const Window& comboBox, const Text& entry);

}  // namespace User

}  // namespace Gui
