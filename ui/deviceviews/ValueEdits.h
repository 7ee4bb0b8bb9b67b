#pragma once

#include <deque>
#include <span>

#include "ui/deviceviews/SegmentLimitEditControl.h"

/// Which items of a dialog show a parameter, and how it is typed.
struct ValueBinding {
  std::uint32_t offset;  ///< of the parameter's id from a base
  const char16_t* valueType;
  const char16_t* editFormat;
  int editId;
  int iconId = 0, unitId = 0;
};

/// The edits of one dialog, which are bound together.
template <typename Edit = CSegmentLimitEditControl>
class CValueEdits {
 private:
  std::deque<Edit> edits_;
};
