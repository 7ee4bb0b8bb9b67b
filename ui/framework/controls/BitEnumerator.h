#pragma once

#include <cstdint>
#include <vector>

#include "platform/text/Text.h"

/// The meaning of one bit of a value, or of several that count together.
struct CBitEnumerator {
  Text label, tooltip;
  std::uint32_t mask = 0;
};

using CBitEnumeratorList = std::vector<CBitEnumerator>;
