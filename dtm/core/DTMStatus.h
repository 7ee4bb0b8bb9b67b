#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <utility>

#include "dtm/core/CallConditions.h"
#include "dtm/core/DTMStateMachine.h"
#include "dtm/foundation/IUIManager.h"
#include "dtm/foundation/Threading.h"

enum EFdtVersion : std::int32_t { kFdt12 = 0, kFdt121 = 1 };

/// How the exchange with the device goes, as its driver reports it.
enum class CommunicationActivity { Stopped = 1, Started = 2, Active = 3 };

/// The status of one DTM, and the frame's settings for it. The open controls hear of each change that concerns them.
class CDTMStatus final : public IDTMStatus {
 public:
  /// The device's name can change, so it is asked for anew each time.
  CDTMStatus(IUIManager& controls, std::function<Text()> dtmTag,
             std::chrono::milliseconds activityInterval = std::chrono::milliseconds(100))
      : controls_(controls), dtmTag_(std::move(dtmTag)), activityInterval_(activityInterval) {}

  DtmState GetState() const override { return machine_.GetState(); }
  void SetState(DtmState state, const Text& reason = {}) override { machine_.SetState(state, reason); }
  void VerifyCondition(DtmCallCondition call) const override;
  /// The DTM has no frame any more: from now on VerifyCondition refuses every call, whatever the state.
  void SetReleased() { Store(released_, true); }
  /// Throws code 525 when the frame must not be called so in the current state. A frame of FDT 1.2 takes every call.
  void VerifyOutgoingCondition(FrameCallCondition call) const;
  /// For observers of the state.
  CDTMStateMachine& GetStateMachine() { return machine_; }

  EDataSetState GetDataSetState() const override { return Locked(dataSetState_); }
  void SetDataSetState(EDataSetState state) override;
  bool GetIsModifiedInDevice() const override { return Locked(modifiedInDevice_); }
  void SetIsModifiedInDevice(bool modified) override;
  /// Whether one of these two, which are stored with the data set, has changed since the last ResetDirty. To store
  /// them, reset first and read then: a change in between is stored again.
  bool IsDirty() const { return Locked(dirty_); }
  void ResetDirty() { Store(dirty_, false); }

  bool IsFdtVersion121() const override { return Locked(version_) == kFdt121; }
  /// FDT 1.2 until it is called; any other version than 1.2.1 counts as that.
  void SetFdtVersion(EFdtVersion version);

  Text GetDtmTag() const override { return dtmTag_(); }
  Text GetSystemTag() const override { return Locked(systemTag_); }
  void SetSystemTag(const Text& tag) { Store(systemTag_, tag); }
  /// The current language's id in decimal.
  Text GetLanguageText() const { return Locked(languageText_); }
  void SetLanguageText(const Text& languageId) { Store(languageText_, languageId); }
  Text GetStatusText() const { return Locked(statusText_); }
  void SetStatusText(const Text& text) { Store(statusText_, text); }

  /// A busy DTM refuses to be released or deleted.
  bool IsBusy() const { return Locked(busy_); }
  void SetBusy(bool busy) { Store(busy_, busy); }

  /// Whether the frame lets the DTM open windows of its own.
  bool IsPrivateDialogEnabled() const { return Locked(privateDialogEnabled_); }
  /// Answers whether that is a change: then the frame wants to hear that the functions changed.
  bool SetPrivateDialogEnabled(bool enabled);

  /// Whether data is being exchanged with the device.
  void SetIsCommunicating(bool communicating);
  /// Reports of activity reach the controls too, but not more often than once in the interval.
  void SetCommunicationActivity(CommunicationActivity activity);

 private:
  template <typename T>
  T Locked(const T& member) const {
    CAutoLock lock(lock_);
    return member;
  }
  /// Answers whether the value is a new one.
  template <typename T>
  bool Store(T& member, T value) {
    CAutoLock lock(lock_);
    return std::exchange(member, value) != value;
  }

  CDTMStateMachine machine_;
  IUIManager& controls_;
  const std::function<Text()> dtmTag_;
  const std::chrono::milliseconds activityInterval_;

  // Guards all that follows. Held while a notification is queued, so that the last one tells the value that stays.
  mutable Threading::CCriticalSection lock_;
  EFdtVersion version_ = kFdt12;
  EDataSetState dataSetState_ = kDataSetDefault;
  bool modifiedInDevice_ = false;
  bool dirty_ = true;
  bool communicating_ = false;
  std::optional<std::chrono::steady_clock::time_point> lastActivity_;
  bool busy_ = false;
  bool released_ = false;
  bool privateDialogEnabled_ = false;
  Text systemTag_;
  Text languageText_;
  Text statusText_;
};
