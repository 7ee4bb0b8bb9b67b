#pragma once

#include <cstdint>

#include "platform/text/Text.h"

/// The navigation trees of the controls, as far as values change them. Callable from any thread.
class IMenuBuilder {
 public:
  virtual ~IMenuBuilder() = default;

  /// Renames the entries of this id in all trees.
  virtual void SetMenuItemLabel(std::uint32_t itemId, const Text& label) = 0;
};
