#pragma once

#include <functional>

#include "platform/threads/Waitable.h"

/// A started thread. It runs on when nobody keeps this.
class Thread {
 public:
  Thread() = default;

  bool IsValid() const { return running_ != nullptr; }
  /// Forgets the thread. Once it has ended, nothing of it is left after this.
  void Close() { running_.reset(); }
  /// Signalled when the thread has ended; an invalid one has.
  Waitable& Ended() const;
  /// Ends the thread's message loop, now or when it comes to it.
  void PostQuit() const;

 private:
  friend Thread StartThread(std::function<void()> body);
  struct Running;
  std::shared_ptr<Running> running_;
};

/// Invalid when the system has no thread to give. A failure that leaves the body ends the process.
Thread StartThread(std::function<void()> body);

/// Serves what is queued for the calling thread and returns.
void PumpMessages();
/// Serves the calling thread's queue until somebody posts the thread a quit.
void RunMessageLoop();
/// Ends the calling thread's message loop as soon as its queue is empty.
void PostQuit();

/// Serves the calling thread's queue until the system is at rest: every thread that StartThread started waits without
/// a limit for something that has not come, and nothing is queued for any thread. False when that takes longer than
/// the limit in milliseconds. For the program that hosts the system, from a thread of its own.
bool WaitUntilSettled(std::uint32_t limit);

/// Runs work later on the thread that created it: when that thread runs its message loop or serves messages in a wait.
class Dispatcher {
 public:
  Dispatcher();
  /// On its own thread. Drops the work that has not begun.
  ~Dispatcher();
  Dispatcher(const Dispatcher&) = delete;
  Dispatcher& operator=(const Dispatcher&) = delete;

  /// From any thread; work runs in the order in which it was posted.
  void Post(std::function<void()> work);

 private:
  const std::shared_ptr<ThreadState> home_;
};
