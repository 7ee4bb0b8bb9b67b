#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>

#include "platform/threads/EventLoop.h"
#include "platform/threads/Waitable.h"

/// What the platform knows of a thread; for the platform's own use. One lock guards the states of all threads and of
/// everything that they wait for: so a look at all of them never falls into the middle of a step, and who signals
/// something is done with it before a waiter can go on and destroy it.
class ThreadState : public std::enable_shared_from_this<ThreadState> {
 public:
  /// Started threads count as busy from here on until they wait.
  explicit ThreadState(bool started);

  static ThreadState& Current();
  /// Makes this the calling thread's state.
  void Adopt();
  /// Drops the queue and signals the end. Comes by itself when the thread that has this state ends.
  void End();
  static std::mutex& Lock();
  static bool WaitUntilSettled(std::uint32_t limit);

  /// Queues work for the thread; without an owner it is a call. False when the thread will not do it any more.
  bool Post(std::function<void()> work, const void* owner = nullptr);
  /// Drops the queued work of an owner.
  void Drop(const void* owner);
  /// A thread takes calls only while it is an apartment. Refusing them serves those that are queued.
  void AcceptCalls(bool accept);
  void SetEventLoop(EventLoop* loop);

  std::uint32_t Wait(std::initializer_list<Waitable*> waitables, std::uint32_t limit, Serve serve,
                     bool takesInput = false);

  bool HasEnded() const { return ended.signalled_; }
  Event ended{true};
  Event quit{false};

 private:
  friend class Waitable;
  struct Work {
    std::function<void()> run;
    const void* owner;
  };
  struct Waiting {
    std::initializer_list<Waitable*> waitables;
    std::uint32_t limit;
    std::chrono::steady_clock::time_point deadline;
    Serve serve;
    bool takesInput;
    Waitable* const* obtained = nullptr;
  };
  struct Holder;
  class Settled;

  bool ServeOne(Serve serve, std::unique_lock<std::mutex>& lock);
  void Block(Waiting& waiting, std::unique_lock<std::mutex>& lock);
  void SleepInLoop(const Waiting& waiting, std::unique_lock<std::mutex>& lock);
  bool TryObtain(Waiting& waiting);
  /// Gives the thread what it waits for, if that is signalled now. So a newcomer cannot snatch it.
  bool TryObtainAsleep();
  /// The same, and lets it go on then.
  void Wake();
  bool IsAtRest() const;

  std::condition_variable wake_;
  EventLoop* loop_ = nullptr;
  std::deque<Work> queue_;
  bool acceptsCalls_ = false;
  bool acceptsWork_ = true;
  /// What the thread is in the middle of: its own body, if it was started, and the work that it serves.
  int tasks_;
  Waiting* waiting_ = nullptr;  ///< set while it sleeps
};
