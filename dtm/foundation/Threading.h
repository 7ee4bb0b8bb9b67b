#pragma once

#include <mutex>

namespace Threading {

/// A lock that its owner may take again. Guard it with CAutoLock.
using CCriticalSection = std::recursive_mutex;

}  // namespace Threading

/// Holds a critical section for a scope, or until Unlock. A null pointer holds nothing.
class CAutoLock {
 public:
  explicit CAutoLock(Threading::CCriticalSection* section) : section_(section) { if (section_) section_->lock(); }
  explicit CAutoLock(Threading::CCriticalSection& section) : CAutoLock(&section) {}
  CAutoLock(const CAutoLock&) = delete;
  CAutoLock& operator=(const CAutoLock&) = delete;
  ~CAutoLock() { Unlock(); }

  void Unlock() {
    if (section_) section_->unlock();
    section_ = nullptr;
  }

 private:
  Threading::CCriticalSection* section_;
};
