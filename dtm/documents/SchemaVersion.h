#pragma once

#include <compare>

#include "platform/text/Text.h"

/// A version of FDT or of its schemas.
struct SchemaVersion {
  std::uint32_t major = 0;
  std::uint32_t minor = 0;
  std::uint32_t release = 0;
  std::uint32_t build = 0;

  auto operator<=>(const SchemaVersion&) const = default;

  /// Reads the form of the FDT documents: behind the last point, each digit is a part of its own, so "1.21" is 1.2.1.
  /// Parts without a digit keep their values. Raises code 573 for a text without a point.
  void Parse(const Text& text);
};
