#include "dtm/foundation/Threading.h"

#include <utility>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/StandardError.h"
#include "platform/com/Apartment.h"

namespace Threading {

ThreadInfo CThreadRunner::Run(std::function<void()> body) {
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

void CLogicalThreadLock::lock() {
  const GUID caller = CoGetCurrentLogicalThreadId();
  {
    const CAutoLock guard(section_);
    ++waiters_;
    const bool free = recursion_ == 0 && waiters_ == 1;
    if (free || (recursion_ > 0 && owner_ == caller)) return Acquire(caller);
  }
  try {
    WaitForAny({&handOver_}, INFINITE, Serve::Messages);
  } catch (...) {
    LogCaughtException();
    const CAutoLock guard(section_);
    // A hand-over that came meanwhile is for the next waiter; with none left the lock is simply free.
    if (--waiters_ == 0) handOver_.Reset();
    throw CStandardError(u"::WaitForEvent failed!");
  }
  const CAutoLock guard(section_);
  Acquire(caller);
}

void CLogicalThreadLock::Acquire(const GUID& caller) {
  owner_ = caller;
  --waiters_;
  ++recursion_;
}

void CLogicalThreadLock::unlock() {
  const CAutoLock guard(section_);
  if (--recursion_ == 0 && waiters_ > 0) handOver_.Set();
}

}  // namespace Threading
