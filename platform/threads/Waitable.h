#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <mutex>
#include <vector>

class ThreadState;

/// A wait without limit.
constexpr std::uint32_t INFINITE = 0xFFFFFFFF;
/// The result of a wait that ran out of time.
constexpr std::uint32_t WAIT_TIMEOUT = 258;

/// Something that a thread can wait for. It must outlive the wait.
class Waitable {
 public:
  Waitable(const Waitable&) = delete;
  Waitable& operator=(const Waitable&) = delete;

 protected:
  friend class ThreadState;

  Waitable() = default;
  ~Waitable() = default;

  // All of it under ThreadState::Lock().
  virtual bool IsSignalled(const ThreadState& thread) const = 0;
  /// Takes what only one thread can have.
  virtual void Obtain(ThreadState&) {}
  void WakeWaiters();
  /// The same, but gives up the lock first, which the woken threads need at once. This object may be gone then.
  void WakeWaitersAfter(std::unique_lock<std::mutex>& lock);

 private:
  std::vector<ThreadState*> waiters_;
};

/// Stays signalled from Set until Reset, or until one wait has obtained it when it is not of manual reset.
class Event final : public Waitable {
 public:
  explicit Event(bool manualReset, bool signalled = false) : manualReset_(manualReset), signalled_(signalled) {}
  void Set();
  void Reset();

 private:
  friend class ThreadState;
  bool IsSignalled(const ThreadState&) const override { return signalled_; }
  void Obtain(ThreadState&) override { signalled_ = signalled_ && manualReset_; }

  const bool manualReset_;
  bool signalled_;
};

/// A lock that its owner may take again, that can be waited for with a limit, and that is free again when the owning
/// thread ends.
class Mutex final : public Waitable {
 public:
  /// Whether the calling thread owns it now. The limit is in milliseconds.
  bool Wait(std::uint32_t limit = INFINITE);
  /// Does nothing on a thread that does not own it.
  void Release();

 private:
  bool IsSignalled(const ThreadState& thread) const override;
  void Obtain(ThreadState& thread) override;

  std::shared_ptr<const ThreadState> owner_;
  std::uint32_t count_ = 0;
};

/// What a waiting thread does meanwhile.
enum class Serve {
  Nothing,
  Calls,     ///< what other apartments call on its objects
  Messages,  ///< calls, and the work of its dispatchers
};

/// Waits until one is signalled, obtains it and gives its index, the lowest when there are several; WAIT_TIMEOUT after
/// the limit in milliseconds. What is queued for the thread is served before the wait gives up, also with limit 0.
/// A failure of a dispatcher's work comes out here.
std::uint32_t WaitForAny(std::initializer_list<Waitable*> waitables, std::uint32_t limit = INFINITE,
                         Serve serve = Serve::Nothing);
