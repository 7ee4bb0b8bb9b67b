#include "platform/threads/ThreadState.h"

#include <algorithm>
#include <utility>

/// Signalled while nobody but the asking thread has anything to do.
class ThreadState::Settled final : public Waitable {
 public:
  using Waitable::WakeWaiters;

 private:
  bool IsSignalled(const ThreadState& asking) const override;
};

namespace {

/// Never destroyed: threads may outlive the program's static objects.
template <typename T>
T& Immortal() {
  static T& object = *new T;
  return object;
}

std::vector<ThreadState*>& Threads() { return Immortal<std::vector<ThreadState*>>(); }

}  // namespace

bool ThreadState::Settled::IsSignalled(const ThreadState& asking) const {
  return asking.queue_.empty() && std::ranges::all_of(Threads(), [&](const ThreadState* thread) {
           return thread == &asking || thread->IsAtRest();
         });
}

struct ThreadState::Holder {
  std::shared_ptr<ThreadState> state;
  ~Holder() {
    if (state) state->End();
    state.reset();
  }
  static Holder& Get() {
    thread_local Holder holder;
    return holder;
  }
};

std::mutex& ThreadState::Lock() { return Immortal<std::mutex>(); }

ThreadState::ThreadState(bool started) : tasks_(started) {
  const std::lock_guard lock(Lock());
  Threads().push_back(this);
}

ThreadState& ThreadState::Current() {
  std::shared_ptr<ThreadState>& state = Holder::Get().state;
  if (!state) state = std::make_shared<ThreadState>(false);
  return *state;
}

void ThreadState::Adopt() { Holder::Get().state = shared_from_this(); }

void ThreadState::End() {
  std::deque<Work> dropped;
  {
    const std::lock_guard lock(Lock());
    acceptsWork_ = acceptsCalls_ = false;
    dropped.swap(queue_);
  }
  dropped.clear();
  const std::lock_guard lock(Lock());
  ended.signalled_ = true;
  std::erase(Threads(), this);
  // Whoever waits for this thread or for a mutex that it owned. Only then does it show whether the system is at rest.
  Settled& settled = Immortal<Settled>();
  for (ThreadState* thread : Threads()) {
    if (std::ranges::find(settled.waiters_, thread) == settled.waiters_.end()) thread->Wake();
  }
  settled.WakeWaiters();
}

bool ThreadState::Post(std::function<void()> work, const void* owner) {
  const auto self = shared_from_this();  // the work may be the thread's last
  {
    const std::lock_guard lock(Lock());
    if (!(owner ? acceptsWork_ : acceptsCalls_)) return false;
    queue_.push_back({std::move(work), owner});
    if (loop_) loop_->WakeUp();
  }
  wake_.notify_one();  // without the lock, which the woken thread needs at once
  return true;
}

void ThreadState::Drop(const void* owner) {
  std::vector<Work> dropped;
  const std::lock_guard lock(Lock());
  const auto kept =
      std::stable_partition(queue_.begin(), queue_.end(), [&](const Work& w) { return w.owner != owner; });
  dropped.assign(std::move_iterator(kept), std::move_iterator(queue_.end()));
  queue_.erase(kept, queue_.end());
  Immortal<Settled>().WakeWaiters();
}

void ThreadState::AcceptCalls(bool accept) {
  std::unique_lock lock(Lock());
  while (!accept && ServeOne(Serve::Calls, lock)) {
  }
  acceptsCalls_ = accept;
}

void ThreadState::SetEventLoop(EventLoop* loop) {
  const std::lock_guard lock(Lock());
  loop_ = loop;
}

std::uint32_t ThreadState::Wait(std::initializer_list<Waitable*> waitables, std::uint32_t limit, Serve serve,
                                bool takesInput) {
  const auto now = std::chrono::steady_clock::now;
  Waiting waiting{waitables, limit, now() + std::chrono::milliseconds(limit), serve, takesInput};
  std::unique_lock lock(Lock());
  while (!TryObtain(waiting)) {
    if (ServeOne(serve, lock)) continue;
    if (limit != INFINITE && now() >= waiting.deadline) return WAIT_TIMEOUT;
    Block(waiting, lock);
  }
  return static_cast<std::uint32_t>(waiting.obtained - waitables.begin());
}

bool ThreadState::TryObtain(Waiting& waiting) {
  if (waiting.obtained) return true;
  const auto signalled = std::ranges::find_if(waiting.waitables, [&](Waitable* w) { return w->IsSignalled(*this); });
  if (signalled == waiting.waitables.end()) return false;
  (*signalled)->Obtain(*this);
  waiting.obtained = signalled;
  return true;
}

bool ThreadState::TryObtainAsleep() {
  if (!waiting_ || !TryObtain(*waiting_)) return false;
  if (loop_) loop_->WakeUp();
  return true;
}

void ThreadState::Wake() {
  if (TryObtainAsleep()) wake_.notify_one();
}

bool ThreadState::ServeOne(Serve serve, std::unique_lock<std::mutex>& lock) {
  if (serve == Serve::Nothing) return false;
  const auto next = std::ranges::find_if(queue_, [&](const Work& w) { return serve == Serve::Messages || !w.owner; });
  if (next == queue_.end()) return false;
  std::function<void()> run = std::move(next->run);
  queue_.erase(next);
  ++tasks_;
  lock.unlock();
  const auto finish = [&] {
    lock.lock();
    --tasks_;
    Immortal<Settled>().WakeWaiters();
  };
  try {
    std::exchange(run, nullptr)();  // what the work holds goes with it, before the thread takes the next
  } catch (...) {
    finish();
    throw;
  }
  finish();
  return true;
}

void ThreadState::Block(Waiting& waiting, std::unique_lock<std::mutex>& lock) {
  for (Waitable* waitable : waiting.waitables) waitable->waiters_.push_back(this);
  Waiting* const outer = std::exchange(waiting_, &waiting);  // a handler of the event loop may wait in turn
  Immortal<Settled>().WakeWaiters();
  if (loop_ && waiting.serve == Serve::Messages) {
    SleepInLoop(waiting, lock);
  } else if (waiting.limit == INFINITE) {
    wake_.wait(lock);
  } else {
    wake_.wait_until(lock, waiting.deadline);
  }
  waiting_ = outer;
  if (outer) loop_->WakeUp();  // what that one waits for may have come meanwhile
  for (Waitable* waitable : waiting.waitables) std::erase(waitable->waiters_, this);
}

void ThreadState::SleepInLoop(const Waiting& waiting, std::unique_lock<std::mutex>& lock) {
  using namespace std::chrono;
  const auto left = std::max(ceil<milliseconds>(waiting.deadline - steady_clock::now()), 0ms);
  lock.unlock();
  loop_->Sleep(waiting.limit == INFINITE ? INFINITE : static_cast<std::uint32_t>(left.count()), waiting.takesInput);
  lock.lock();
}

bool ThreadState::IsAtRest() const {
  return queue_.empty() && (tasks_ == 0 || (waiting_ && waiting_->limit == INFINITE && !waiting_->obtained));
}

bool ThreadState::WaitUntilSettled(std::uint32_t limit) {
  return Current().Wait({&Immortal<Settled>()}, limit, Serve::Messages) == 0;
}

void Waitable::WakeWaiters() {
  for (ThreadState* thread : waiters_) thread->Wake();
}

void Waitable::WakeWaitersAfter(std::unique_lock<std::mutex>& lock) {
  std::vector<std::shared_ptr<ThreadState>> served;
  for (ThreadState* thread : waiters_) {
    if (thread->TryObtainAsleep()) served.push_back(thread->shared_from_this());
  }
  lock.unlock();
  for (const auto& thread : served) thread->wake_.notify_one();
}

void Event::Set() {
  std::unique_lock lock(ThreadState::Lock());
  signalled_ = true;
  WakeWaitersAfter(lock);
}

void Event::Reset() {
  const std::lock_guard lock(ThreadState::Lock());
  signalled_ = false;
}

bool Mutex::Wait(std::uint32_t limit) { return WaitForAny({this}, limit) == 0; }

void Mutex::Release() {
  const ThreadState& thread = ThreadState::Current();
  const std::lock_guard lock(ThreadState::Lock());
  if (owner_.get() != &thread || --count_ > 0) return;
  owner_.reset();
  WakeWaiters();
}

bool Mutex::IsSignalled(const ThreadState& thread) const {
  return !owner_ || owner_.get() == &thread || owner_->HasEnded();
}

void Mutex::Obtain(ThreadState& thread) {
  if (owner_.get() != &thread) count_ = 0;
  owner_ = thread.shared_from_this();
  ++count_;
}

std::uint32_t WaitForAny(std::initializer_list<Waitable*> waitables, std::uint32_t limit, Serve serve) {
  return ThreadState::Current().Wait(waitables, limit, serve);
}
