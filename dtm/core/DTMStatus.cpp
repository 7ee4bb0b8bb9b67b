/*
 * Keeps the status values under one lock and tells the controls when one that they show gets a new
 * value. Setters with a notification hold the lock around both Store and the notification, so that
 * notifications are queued in the order of the changes. Store locks again inside, so the lock must
 * admit the thread that already owns it.
 */
#include "dtm/core/DTMStatus.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/RingLogger.h"

namespace {

const char16_t* Flag(bool value) { return value ? u"1" : u"0"; }

}  // namespace

void CDTMStatus::VerifyCondition(DtmCallCondition call) const {
  // Checked first, so a released DTM refuses even calls that its state would allow.
  if (Locked(released_)) throw CBaseException(Here(), 525, u"The DTM was released");
  VerifyCallCondition(call, GetState());
}

void CDTMStatus::VerifyOutgoingCondition(FrameCallCondition call) const {
  if (IsFdtVersion121()) VerifyCallCondition(call, GetState());
}

void CDTMStatus::SetFdtVersion(EFdtVersion version) {
  if (version != kFdt12 && version != kFdt121) {
    GetLogger().Log(2, GetDtmTag(), u"Unknown Fdt Version, fall back to 1.2");
    version = kFdt12;
  }
  // Logged on a change only: setting 1.2 at the start, when it is already the default, logs
  // nothing.
  if (Store(version_, version)) GetLogger().Log(5, GetDtmTag(), u"Running in " + FdtVersionToString(version));
}

void CDTMStatus::SetDataSetState(EDataSetState state) {
  CAutoLock lock(lock_);
  if (!Store(dataSetState_, state)) return;
  dirty_ = true;
  controls_.NotifyDtmInfo(u"dataSetState", DataSetStateToString(state));
}

void CDTMStatus::SetIsModifiedInDevice(bool modified) {
  CAutoLock lock(lock_);
  if (!Store(modifiedInDevice_, modified)) return;
  dirty_ = true;
  controls_.NotifyDtmInfo(u"modifiedInDevice", Flag(modified));
}

bool CDTMStatus::SetPrivateDialogEnabled(bool enabled) {
  CAutoLock lock(lock_);
  if (!Store(privateDialogEnabled_, enabled)) return false;
  controls_.NotifyDtmInfo(u"isPrivateDialogEnabled", Flag(enabled));
  return true;
}

void CDTMStatus::SetIsCommunicating(bool communicating) {
  CAutoLock lock(lock_);
  if (Store(communicating_, communicating)) controls_.NotifyDtmInfo(u"isCommunicating", Flag(communicating));
}

void CDTMStatus::SetCommunicationActivity(CommunicationActivity activity) {
  CAutoLock lock(lock_);
  if (activity != CommunicationActivity::Active) {
    // Forgets the last report, so that the next Active is told at once.
    lastActivity_.reset();
    SetIsCommunicating(activity == CommunicationActivity::Started);
    return;
  }
  // Set even when the report below is held back; otherwise a later Stopped could find no change
  // and the controls would not hear of it.
  communicating_ = true;
  const auto now = std::chrono::steady_clock::now();
  // With 100 ms, reports at 0, 40, 90 and 130 ms are told at 0 and 130. The time is kept only for
  // those told, so steady activity cannot postpone the next one forever.
  if (lastActivity_ && now - *lastActivity_ < activityInterval_) return;
  lastActivity_ = now;
  controls_.NotifyDtmInfo(u"isCommunicating", Flag(true));
}
