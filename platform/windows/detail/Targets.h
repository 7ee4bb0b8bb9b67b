#pragma once

#include <QPoint>

#include "platform/windows/Containers.h"

class QWidget;

// Where the simulated user finds the parts of a window.

namespace Gui {

/// None without a widget.
struct Target {
  QWidget* widget = nullptr;
  QPoint place;
};

Target TabTarget(const Window& tabStrip, int index);
/// Scrolls to the entry, whose parents are open; kNoItem is the room below the last one.
Target EntryTarget(const Window& tree, TreeItem item, bool sign);

}  // namespace Gui
