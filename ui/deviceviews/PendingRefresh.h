#pragma once

#include <cstdint>
#include <optional>
#include <utility>

#include "interfaces/UpdateKinds.h"

namespace UpdateKind {

/// The layout of the active view has changed; without text. This DTM has no occasion for it.
constexpr std::int32_t kViewLayoutChanged = 120;

}  // namespace UpdateKind

/// Holds back the two notifications that rebuild what is shown. The rebuild of the frame includes that of the view.
class CPendingRefresh {
 public:
  /// False for a notification of another kind.
  bool Hold(std::int32_t kind) {
    if (kind != UpdateKind::kViewLayoutChanged && kind != UpdateKind::kValueChanged) return false;
    if (kind_ != UpdateKind::kValueChanged) kind_ = kind;
    return true;
  }
  /// The one notification that stands for all that were held back, if any.
  std::optional<std::int32_t> Take() { return std::exchange(kind_, std::nullopt); }

 private:
  std::optional<std::int32_t> kind_;
};
