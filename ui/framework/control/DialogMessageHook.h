#pragma once

#include <array>

#include "platform/windows/Window.h"

/// Leads the Tab key round the panes of a control, and through the tab stops of each.
class CDialogMessageHook {
 public:
  /// In the order of the key.
  enum Slot { kNavigation = 0, kView = 1, kAction = 2, kIdentification = 4, kSlotCount = 6 };

  /// Watches the key inside that window, which it must outlive.
  void Install(const Gui::Window& control);
  /// False when there is no such slot.
  bool Register(std::size_t slot, const Gui::Window& pane);
  void Unregister(std::size_t slot) { Register(slot, {}); }

 private:
  /// False when the focus is in no pane, or no pane has a stop.
  bool MoveFocus(const Gui::Window& focus, bool backwards) const;

  std::array<Gui::Window, kSlotCount> panes_;
};
