#pragma once

#include <cstdint>

#include "platform/text/Text.h"

/// Whoever inside a control hears the DTM's notifications, those of UpdateKinds.h.
class IInternalUpdateUI {
 public:
  virtual ~IInternalUpdateUI() = default;
  virtual void UpdateUI(std::int32_t /*kind*/, const Text& /*text*/) {}
};
