#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <iterator>
#include <optional>
#include <utility>
#include <vector>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/StandardError.h"
#include "dtm/foundation/Threading.h"

namespace Threading {

/// Hands items to a handler, one after the other, on a thread of its own. A failure of the handler is logged. Callable
/// from any thread; the waits serve calls and messages, so that the handler can reach the objects of the waiting
/// thread.
template <typename Item>
class CWorkerQueue {
 public:
  explicit CWorkerQueue(std::function<void(Item&)> handler) : handler_(std::move(handler)) {}
  CWorkerQueue(const CWorkerQueue&) = delete;
  CWorkerQueue& operator=(const CWorkerQueue&) = delete;
  /// Drops what is queued and stops.
  ~CWorkerQueue() {
    RemoveIf([](const Item&) { return true; });
    Stop();
  }

  /// Does nothing while the thread runs. Raises a standard exception when the system has no thread to give.
  void Start() {
    const CAutoLock lock(lock_);
    if (thread_.IsValid()) return;
    thread_ = CThreadRunner::Run([this] { Run(); });
    running_ = thread_.IsValid();
    if (!running_) throw CStandardError(u"CWorkerQueue: Thread creation failed!");
  }
  /// Takes no more items and returns when those that are queued have run, also in a pause. Not for the handler.
  void Stop() {
    ThreadInfo thread;
    {
      const CAutoLock lock(lock_);
      running_ = false;
      thread = thread_;
    }
    changed_.Set();
    WaitForSingleObjectWithMessagePump(thread.Ended());
    const CAutoLock lock(lock_);
    if (!running_) thread_.Close();
  }

  /// Both answer false, and drop the item, unless the queue was started and not stopped.
  bool Add(Item item) { return Insert(std::move(item), false); }
  bool AddFront(Item item) { return Insert(std::move(item), true); }

  std::size_t GetSize() const {
    const CAutoLock lock(lock_);
    return items_.size();
  }
  /// Hands out the queued items that the predicate selects: they will not run.
  template <typename Predicate>
  std::vector<Item> RemoveIf(Predicate predicate) {
    const CAutoLock lock(lock_);
    const auto removed = std::stable_partition(items_.begin(), items_.end(), std::not_fn(predicate));
    std::vector<Item> items(std::make_move_iterator(removed), std::make_move_iterator(items_.end()));
    items_.erase(removed, items_.end());
    return items;
  }

  /// For the handler, or whoever it waits for: the item whose turn comes next, if the predicate selects it and there is
  /// no pause. It counts as a part of the item in progress.
  template <typename Predicate>
  std::optional<Item> TakeNextIf(Predicate predicate) {
    const CAutoLock lock(lock_);
    if (items_.empty() || pauses_ > 0 || !predicate(items_.front())) return {};
    std::optional<Item> item(std::move(items_.front()));
    items_.pop_front();
    return item;
  }

  /// Begins no more items until Resume, which every call wants, and waits for the end of the item in progress. False
  /// when that takes longer than the limit in milliseconds, or when the queue is not running.
  bool Pause(std::uint32_t limit) {
    {
      const CAutoLock lock(lock_);
      ++pauses_;
    }
    const bool isResting = WaitForSingleObjectWithMessagePump(resting_, limit);
    const CAutoLock lock(lock_);
    return isResting && running_;
  }
  void Resume() {
    const CAutoLock lock(lock_);
    --pauses_;
    changed_.Set();
  }

 private:
  bool Insert(Item item, bool atFront) {
    const CAutoLock lock(lock_);
    if (!running_) return false;
    items_.insert(atFront ? items_.begin() : items_.end(), std::move(item));
    changed_.Set();
    return true;
  }

  void Run() {
    while (std::optional<Item> item = Next()) {
      try {
        handler_(*item);
      } catch (...) {
        LogCaughtException();
      }
    }
  }

  /// Empty when the thread shall end.
  std::optional<Item> Next() {
    while (true) {
      {
        const CAutoLock lock(lock_);
        if (!items_.empty() && (pauses_ == 0 || !running_)) {
          resting_.Reset();
          std::optional<Item> item(std::move(items_.front()));
          items_.pop_front();
          return item;
        }
        resting_.Set();
        if (!running_) return {};
      }
      WaitForAny({&changed_});
    }
  }

  const std::function<void(Item&)> handler_;
  CEvent changed_{false};       ///< the thread should look at the members below
  CEvent resting_{true, true};  ///< no item is in progress

  mutable CCriticalSection lock_;  ///< guards all that follows
  std::deque<Item> items_;
  ThreadInfo thread_;     ///< valid until it has ended
  bool running_ = false;  ///< takes items
  int pauses_ = 0;
};

}  // namespace Threading
