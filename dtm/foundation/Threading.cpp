/*
 * Starts logged threads, waits while serving messages, and hands a lock from one call chain to the
 * next. In lock, waiters_ counts a caller from its arrival until Acquire. When unlock drops
 * recursion_ to 0 with callers waiting, it sets handOver_ rather than leaving the lock free.
 */
#include "dtm/foundation/Threading.h"

#include <utility>

#include "dtm/foundation/BaseException.h"
#include "platform/com/Apartment.h"

namespace Threading {

ThreadInfo CThreadRunner::Run(std::function<void()> body) {
  // Counted before the start, so that the module is in use before the thread first runs.
  ++moduleUses;
  const ThreadInfo thread = StartThread([body = std::move(body)]() mutable {
    try {
      const Apartment apartment;
      std::exchange(body, nullptr)();  // the objects that the body holds need the apartment to go
    } catch (...) {
      LogCaughtException();
    }
    --moduleUses;
  });
  if (!thread.IsValid()) --moduleUses;
  return thread;
}

bool WaitForSingleObjectWithMessagePump(Waitable& object, std::uint32_t limit) {
  while (true) {
    try {
      return WaitForAny({&object}, limit, Serve::Messages) == 0;
    } catch (...) {
      LogCaughtException();
    }
  }
}

void CLogicalThreadLock::lock() {
  const GUID caller = CoGetCurrentLogicalThreadId();
  {
    const CAutoLock guard(section_);
    ++waiters_;
    // A waiters_ of 1 is this caller alone; during a hand-over it is 2 or more, so a newcomer has
    // to wait.
    const bool free = recursion_ == 0 && waiters_ == 1;
    if (free || (recursion_ > 0 && owner_ == caller)) return Acquire(caller);
  }
  WaitForSingleObjectWithMessagePump(handOver_);
  const CAutoLock guard(section_);
  Acquire(caller);
}

void CLogicalThreadLock::Acquire(const GUID& caller) {
  owner_ = caller;
  --waiters_;
  ++recursion_;
}

bool CLogicalThreadLock::IsHeldUpByThisThread() const {
  const CAutoLock guard(section_);
  return recursion_ > 0 && ::IsHeldUpByThisThread(owner_);
}

void CLogicalThreadLock::unlock() {
  const CAutoLock guard(section_);
  if (--recursion_ == 0 && waiters_ > 0) handOver_.Set();
}

}  // namespace Threading
