/*
 * Checks each change of state against a table and passes it through a queue to the observers. The
 * thread that finds nobody telling becomes the teller and empties the queue; others, and observers
 * that change the state themselves, just add to it. The lock is released around each observer
 * call, so the machine can be used from inside it.
 */
#include "dtm/core/DTMStateMachine.h"

#include "dtm/core/StateSet.h"
#include "dtm/foundation/BaseException.h"

namespace {

using enum DtmState;

// In the order of DtmState.
constexpr struct {
  const char16_t* name;
  // The states that can follow directly. Online, for example, reaches Configured only by way of
  // CommunicationSet; a direct attempt throws "Online -> Configured".
  StateSet next;
} kStates[] = {
    {u"Up", StateSet{NewCreated, ExistingCreated}},
    {u"NewCreated", StateSet{NewEnabled}},
    {u"NewEnabled", StateSet{Running, Zombie}},
    {u"ExistingCreated", StateSet{Running}},
    {u"Running", StateSet{Configured}},
    {u"Configured", StateSet{Destroyed, CommunicationSet, Zombie}},
    {u"GoingOffline", StateSet{Online, CommunicationSet}},
    {u"Online", StateSet{GoingOffline, CommunicationSet}},
    {u"GoingOnline", StateSet{Online, CommunicationSet}},
    {u"Destroyed", StateSet{Zombie}},
    {u"CommunicationSet", StateSet{Configured, GoingOnline}},
    {u"Zombie", StateSet{NewCreated, ExistingCreated}},
};

}  // namespace

Text CDTMStateMachine::GetStateName(DtmState state) { return kStates[static_cast<int>(state)].name; }

void CDTMStateMachine::SetState(DtmState state, const Text& reason) {
  std::unique_lock lock(lock_);
  const DtmState old = state_;
  // Comes before the check of the table, in which no state lists itself.
  if (state == old) return;
  if (!kStates[static_cast<int>(old)].next.Has(state)) {
    throw CBaseException(Here(), 518, GetStateName(old) + u" -> " + GetStateName(state));
  }
  state_ = state;
  changes_.push_back({old, state, reason});
  // An observer that calls SetState returns from here too. Its change is told after the remaining
  // observers have heard the current one.
  if (teller_ != std::thread::id()) return;

  teller_ = std::this_thread::get_id();
  while (!changes_.empty()) {
    const Change change = std::move(changes_.front());
    changes_.pop_front();
    Tell(lock, change);
  }
  teller_ = {};
}

/// Observers may come and go while others are being called.
void CDTMStateMachine::Tell(std::unique_lock<std::mutex>& lock, const Change& change) {
  std::uint32_t registration = 0;
  // Searches by number instead of advancing the iterator, whose entry may be erased during the
  // call. With 1, 2 and 5 registered, 5 still follows when 2 removes itself.
  for (auto next = triggers_.begin(); next != triggers_.end(); next = triggers_.upper_bound(registration)) {
    registration = next->first;
    // A copy, because the entry may vanish once the lock is released.
    const Trigger trigger = next->second;
    if (trigger.to != change.to || (trigger.from && trigger.from != change.from)) continue;

    calledTrigger_ = registration;
    returned_.Reset();
    lock.unlock();
    try {
      trigger.observer->OnStateChanged(change.from, change.to, change.reason);
    } catch (...) {
      LogCaughtException();
    }
    lock.lock();
    calledTrigger_ = 0;
    returned_.Set();
  }
}

std::uint32_t CDTMStateMachine::Register(Trigger trigger) {
  std::lock_guard lock(lock_);
  // Numbers start at 1, which leaves 0 to mean that no observer is being called.
  triggers_.emplace(++lastRegistration_, trigger);
  return lastRegistration_;
}

std::uint32_t CDTMStateMachine::RegisterTrigger(DtmState from, DtmState to, IStateObserver* observer) {
  return Register({from, to, observer});
}

std::uint32_t CDTMStateMachine::RegisterObserver(DtmState to, IStateObserver* observer) {
  return Register({std::nullopt, to, observer});
}

void CDTMStateMachine::Unregister(std::uint32_t registration) {
  std::unique_lock lock(lock_);
  triggers_.erase(registration);
  // The teller does not wait: an observer that unregisters itself would wait for its own return.
  // Erasing first keeps the observer from being called again.
  while (calledTrigger_ == registration && teller_ != std::this_thread::get_id()) {
    lock.unlock();
    WaitForAny({&returned_}, INFINITE, Serve::Calls);
    lock.lock();
  }
}
