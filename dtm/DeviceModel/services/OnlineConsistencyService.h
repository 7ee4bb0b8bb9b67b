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

  enum class Result {
    Succeeded,
    Incomplete,  ///< some answers were too short
    Failed,      ///< it ended at a value without an answer: a silent device would hold the user up with each of them
    Canceled,
  };

  /// The online store must be selected. Reads the values that have updaters, or all readable ones. Enabled afterwards
  /// when the device answered for them all and nobody called Disable meanwhile. Never throws.
  Result CreateConsistentOnlineDataSet(bool readAll = false) noexcept;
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
  /// Makes a run that failed due again. False when none has.
  bool ForgetFailure() {
    State failed = State::Failed;
    return state_.compare_exchange_strong(failed, State::Inconsistent);
  }

 private:
  enum class State { Inconsistent, Reading, Consistent, Failed };

  Result ReadParameters(bool readAll);

  CCommunicationService& communication_;
  const CVirtualMemory& onlineStore_;
  IDTMNotification& notification_;
  IUIManager& controls_;
  std::atomic<State> state_ = State::Inconsistent;
  std::atomic<bool> cancelRequested_ = false;
};
