#pragma once

#include <functional>
#include <mutex>

#include "platform/com/Types.h"
#include "platform/threads/Thread.h"

namespace Threading {

/// A lock that its owner may take again. Guard it with CAutoLock.
using CCriticalSection = std::recursive_mutex;

// Waits are WaitForAny, which also serves calls and messages when asked to.
using CEvent = Event;
using CMutex = Mutex;
using ThreadInfo = Thread;

/// How the system starts its threads. Each is an apartment, logs the failure that ends it, and keeps the module loaded.
struct CThreadRunner {
  /// Invalid when no thread could be started.
  static ThreadInfo Run(std::function<void()> body);
};

/// Serves calls and messages until the object is signalled; false when that takes longer than the limit in
/// milliseconds. What fails in the served work is logged: it is not the waiter's.
bool WaitForSingleObjectWithMessagePump(Waitable& object, std::uint32_t limit = INFINITE);

/// A lock whose owner is a chain of calls: it may take the lock again on whatever thread its calls have come to. Who
/// waits for it serves calls and messages meanwhile, and gets it before those that come later. For std::lock_guard.
class CLogicalThreadLock {
 public:
  void lock();
  void unlock();
  /// Whether nobody else can get it before the present call has returned.
  bool IsHeldUpByThisThread() const;

 private:
  void Acquire(const GUID& caller);

  mutable CCriticalSection section_;  ///< guards the rest; never held while waiting
  CEvent handOver_{false};            ///< the lock belongs to whoever obtains this
  GUID owner_;
  std::uint32_t waiters_ = 0;
  std::uint32_t recursion_ = 0;
};

}  // namespace Threading

/// Holds a critical section for a scope, or until Unlock. A null pointer holds nothing.
class CAutoLock {
 public:
  explicit CAutoLock(Threading::CCriticalSection* section) : section_(section) {
    if (section_) section_->lock();
  }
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
