#pragma once

#include <cstdint>

#include "dtm/foundation/BaseException.h"

/// Owns the access layer of the bus for a scope: one service at a time uses the bus. Test whether it was obtained.
template <class AccessLayer>
class CAutoFFH1AccessRelease {
 public:
  /// Waits that many milliseconds.
  explicit CAutoFFH1AccessRelease(AccessLayer& access, std::uint32_t timeout = 5000)
      : access_(access), obtained_(access.ObtainOwnership(timeout)) {}
  CAutoFFH1AccessRelease(const CAutoFFH1AccessRelease&) = delete;
  CAutoFFH1AccessRelease& operator=(const CAutoFFH1AccessRelease&) = delete;
  ~CAutoFFH1AccessRelease() {
    if (!obtained_) return;
    try {
      access_.ReleaseOwnership();
    } catch (...) {
      LogCaughtException();
    }
  }

  bool IsObtained() const { return obtained_; }

 private:
  AccessLayer& access_;
  bool obtained_;
};
