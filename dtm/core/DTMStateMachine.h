#pragma once

#include <atomic>
#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "dtm/foundation/IDTMStatus.h"
#include "dtm/foundation/Threading.h"

class IStateObserver {
 public:
  virtual ~IStateObserver() = default;

  /// Runs without any lock, on a thread that changes states. A failure is logged; the other observers still run.
  virtual void OnStateChanged(DtmState oldState, DtmState newState, const Text& reason) = 0;
};

/// The state of one DTM: decides which changes are legal and tells observers about them, one change after the other and
/// in the order in which they happened, whichever threads make them. Callable from any thread.
class CDTMStateMachine {
 public:
  DtmState GetState() const { return state_; }
  /// Throws code 518 for an illegal change; the current state changes nothing. The observers hear of the change before
  /// this returns, unless another thread is just telling them of an earlier one: then that thread goes on with this
  /// one.
  void SetState(DtmState state, const Text& reason);

  /// The observer hears of the changes from the one state to the other, until its registration is given to Unregister.
  std::uint32_t RegisterTrigger(DtmState from, DtmState to, IStateObserver* observer);
  /// The observer hears of every change to the state.
  std::uint32_t RegisterObserver(DtmState to, IStateObserver* observer);
  /// The observer may be destroyed afterwards: waits for a call to it that another thread is making, and serves what
  /// that calls here meanwhile.
  void Unregister(std::uint32_t registration);

  static Text GetStateName(DtmState state);

 private:
  struct Trigger {
    std::optional<DtmState> from;
    DtmState to;
    IStateObserver* observer;
  };
  struct Change {
    DtmState from;
    DtmState to;
    Text reason;
  };
  std::uint32_t Register(Trigger trigger);
  void Tell(std::unique_lock<std::mutex>& lock, const Change& change);

  std::atomic<DtmState> state_ = DtmState::Up;  // changed under the lock

  std::mutex lock_;  // guards all that follows
  std::map<std::uint32_t, Trigger> triggers_;
  std::uint32_t lastRegistration_ = 0;
  std::deque<Change> changes_;              // not told yet
  std::thread::id teller_;                  // the thread that is telling them
  std::uint32_t calledTrigger_ = 0;         // whose observer it is calling
  Threading::CEvent returned_{true, true};  // no observer is being called
};
