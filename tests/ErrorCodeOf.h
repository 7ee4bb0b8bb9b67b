#pragma once

#include <functional>

#include "dtm/foundation/BaseException.h"

/// The code that an action fails with; 0 when it does not.
inline std::uint16_t ErrorCodeOf(const std::function<void()>& action) {
  try {
    action();
    return 0;
  } catch (const CBaseException& failure) {
    return failure.GetErrorCode();
  }
}
