#pragma once

#include "platform/text/Text.h"

/// The trace log of the module. It drops everything until it is configured.
class CRingLogger {
 public:
  /// Writes one entry of a level from 1 (errors) to 5 (library traces); false when it is not written.
  bool Log(int level, const Text& context, const Text& first, const Text& second = {}, const Text& third = {}) noexcept;
  /// Writes one line whatever the level.
  bool WriteLine(const Text& text);
};

CRingLogger& GetLogger();
