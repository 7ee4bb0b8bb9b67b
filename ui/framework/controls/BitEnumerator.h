#pragma once

#include <cstdint>
#include <vector>

#include "platform/windows/Window.h"

/// The meaning of one bit of a value, or of several that count together.
struct CBitEnumerator {
  Text label, tooltip;
  std::uint32_t mask = 0;
  Gui::Window checkBox = {};  ///< of a dialog, for a control that is attached to it
};

using CBitEnumeratorList = std::vector<CBitEnumerator>;
