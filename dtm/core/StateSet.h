/*
 * Keeps states as bits of one int, so that tests and unions also work at compile time.
 */
#pragma once

#include "dtm/foundation/IDTMStatus.h"

/// Some of the DTM's states.
class StateSet {
 public:
  // A state of value 3 sets bit 3; without arguments the fold yields 0, the empty set.
  template <typename... States>
  constexpr explicit StateSet(States... states) : bits_((0 | ... | (1 << static_cast<int>(states)))) {}

  constexpr bool Has(DtmState state) const { return bits_ >> static_cast<int>(state) & 1; }
  constexpr StateSet operator|(StateSet other) const {
    other.bits_ |= bits_;
    return other;
  }

 private:
  int bits_;
};
