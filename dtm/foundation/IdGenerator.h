#pragma once

#include <atomic>

#include "platform/text/Text.h"

class CIdGenerator {
 public:
  /// A number that no call before gave; never 0. From any thread.
  static std::uint32_t GetId();
  /// A new random id: 36 characters in lower case, without braces.
  static Text CreateGuidString();

 private:
  friend class IdGeneratorTest;
  static inline std::atomic<std::uint32_t> lastId_ = 1;
};
