#pragma once

#include <cstdint>

/// Where a thread with windows sleeps while it serves messages, in place of its condition variable.
class EventLoop {
 public:
  /// Handles the events that have come, or sleeps until one comes, WakeUp is called or the milliseconds are over. It
  /// may return early. Only RunMessageLoop takes the user's input; a wait does not.
  virtual void Sleep(std::uint32_t limit, bool takesInput) noexcept = 0;
  /// Ends this sleep or the next. From any thread, under the platform's lock.
  virtual void WakeUp() noexcept = 0;

 protected:
  ~EventLoop() = default;
};

/// For the calling thread; null takes it away, which must not be done from inside its Sleep.
void SetEventLoop(EventLoop* loop);
