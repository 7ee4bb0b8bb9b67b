#pragma once

#include <atomic>

class CCommunicationService;
class CVirtualMemory;
class IDTMNotification;
class IUIManager;

/// Brings the online store in line with the device before the online user interface works with it: reads those values
/// that others depend on. The frame and the open controls see the progress. Callable from any thread.
class COnlineConsistencyService {
 public:
  COnlineConsistencyService(CCommunicationService& communication, const CVirtualMemory& onlineStore,
                            IDTMNotification& notification, IUIManager& controls)
      : communication_(communication), onlineStore_(onlineStore), notification_(notification), controls_(controls) {}

  /// The online store must be selected. Reads the values that have updaters, or all readable ones. Enabled afterwards
  /// when the device answered for them all and nobody called Disable meanwhile. Ends at a value without any answer: a
  /// device that has fallen silent would hold the user up with each of them. Never throws.
  bool CreateConsistentOnlineDataSet(bool readAll = false) noexcept;
  /// Ends the run before its next value; when there is none, the next one before its first.
  void RequestCancel() { cancelRequested_ = true; }
  /// There will be no run that the request was meant for.
  void WithdrawCancel() { cancelRequested_ = false; }

  /// Whether the online store is in line with the device.
  bool IsEnabled() const { return state_ == State::Consistent; }
  void Enable() { state_ = State::Consistent; }
  void Disable() { state_ = State::Inconsistent; }
  /// Whether a run should come before other work. One that failed is not made again for that: it would fail each time,
  /// and nothing else would ever be done.
  bool IsRunDue() const { return state_ == State::Inconsistent; }
  /// Somebody new wants the values: a run that failed is due again.
  void ForgetFailure() {
    State failed = State::Failed;
    state_.compare_exchange_strong(failed, State::Inconsistent);
  }

 private:
  enum class State { Inconsistent, Reading, Consistent, Failed };

  bool ReadParameters(bool readAll);

  CCommunicationService& communication_;
  const CVirtualMemory& onlineStore_;
  IDTMNotification& notification_;
  IUIManager& controls_;
  std::atomic<State> state_ = State::Inconsistent;
  std::atomic<bool> cancelRequested_ = false;
};
