#pragma once

#include "platform/text/Text.h"

/// What can be set for the DTM without changing it: the "add" elements of a file beside its module, told apart by their
/// keys. Never fails: what the file does not say stays as it is here.
struct CDTMSettings {
  explicit CDTMSettings(const Text& path);

  /// How often the controls read the values that change, and the device status; in milliseconds.
  std::uint32_t cyclicInterval = 10000;
  std::uint32_t namurStatusInterval = 10000;
  /// Whether a thread that waits for the device does what else is queued for it.
  bool dispatchMessages = true;
  /// For CRingLogger; empty when the file does not ask for a log.
  Text loggerConfiguration;
};
