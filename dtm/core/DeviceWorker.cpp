/*
 * Runs requests on a worker thread and keeps track of whether the device behind the connection is
 * the expected one. Requests come in through Add, and Run calls their work; work for the device
 * starts with CheckIdentityIfNeeded and then stays on the link found there. What is known of the
 * device holds for one link, and MoveToLink forgets it when the link changes. To close, new
 * requests are refused first, then a thread of its own empties the queue and has the worker
 * disconnect. SetCommunication is refused until that is over.
 */
#include "dtm/core/DeviceWorker.h"

#include "dtm/documents/UserDialog.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/ProgressTicker.h"
#include "interfaces/ClassIds.h"
#include "platform/com/Apartment.h"

namespace {

using Identification = CFFIdentificationService::Result;

constexpr auto isAny = [](const CommandRequest&) { return true; };

/// After how many seconds the controls show a value of the device as not available.
constexpr std::uint32_t kValueAge = 10;
// Reading the whole store may take longer than the usual 10 seconds, and values read early must
// not expire before the last ones arrive: hence 4 minutes.
constexpr std::uint32_t kValueAgeWhileReadingAll = 240;

}  // namespace

// The pointer owns nothing: shared_ptr calls its deleter for null too, when the last copy goes. So
// the action runs once, on whichever thread drops that copy. Its exceptions stop here, as a
// deleter must not throw.
std::shared_ptr<void> AtEnd(std::function<void()> action) {
  return {nullptr, [action = std::move(action)](void*) {
            try {
              action();
            } catch (...) {
              LogCaughtException();
            }
          }};
}

// Waits only for the shutdown thread. The queue is the last member and so is destroyed first,
// while all that Run uses still exists.
CDeviceWorker::~CDeviceWorker() { AwaitShutdown(); }

// ------------------------------------------------------------------------------------------- the frame's communication

void CDeviceWorker::SetCommunication(std::uint16_t nodeId) {
  // That shutdown still works with the queue and the provider, which are set up anew below.
  if (shutdown_.IsValid()) throw CBaseException(Here(), 538, u"The last connection is still being closed");
  identity_ = Identity::NotChecked;
  wasExpected_ = false;
  EndIdentityCheck();  // one that the last connection did not live to see
  model_.GetOnlineConsistencyService().Disable();
  model_.GetCommunicationService().GetCommunicationOptimizer().Reset();
  provider_.Initialize();
  try {
    access_.SetDeviceNodeId(nodeId);
  } catch (...) {
    LogCaughtException(dtm_.status.GetDtmTag());  // the frame may know the address better
  }
  // Last, so that no request meets the state of the former connection.
  requests_.Start();
}

bool CDeviceWorker::PrepareToReleaseCommunication() {
  const COperations& methods = model_.GetOperations();
  if (methods.IsMethodRunning() && !methods.IsIdle()) {
    dtm_.frame.SignalError(GetText(u"METHOD_CANNOT_CANCEL"));
    return false;
  }
  if (shutdown_.IsValid()) return true;  // the frame will hear of the end
  Close();
  shutdown_ = Threading::CThreadRunner::Run([this] {
    try {
      ShutdownThread();
    } catch (...) {
      LogCaughtException(dtm_.status.GetDtmTag());
    }
    // The frame may release the DTM as soon as it hears of the end. So this thread must have ended before.
    later_.Post([this] {
      WaitForAny({&shutdown_.Ended()});
      // From here on shutdown_ is not valid, so a SetCommunication that the frame makes in answer
      // to the signal is not refused.
      shutdown_.Close();
      dtm_.frame.SignalPreparedToReleaseCommunication();
    });
  });
  if (shutdown_.IsValid()) return true;
  OnCommunicationReleased();  // nothing has changed
  throw CBaseException::WithDescription(Here(), u"No thread to close the connection on");
}

void CDeviceWorker::OnCommunicationReleased() {
  // A stop source stays requested once it is, so reopening takes a new one. Tokens taken before
  // still tell their holders to stop.
  stop_ = {};
  isClosed_ = false;
}

void CDeviceWorker::ShutdownThread() {
  CProgressTicker progress(&dtm_.frame);
  progress.RunProgress(500, 10, GetText(u"DTMCOREIMPL_SHUTDOWN_THREAD"));
  // The removed requests go away at once and their ends run without onCanceled, so reads and
  // writes that never ran are given up, not left as they are.
  requests_.RemoveIf(isAny);
  // Goes to the queue directly, because Add refuses everything while isClosed_ is set.
  requests_.Add({.run = [this] { CloseConnection(); }});
  // The running request comes before the one just added, so what may hold it up is ended here: a
  // method, or a connection that is still being opened.
  if (model_.GetOperations().IsMethodRunning()) model_.GetOperations().CancelMethod();
  if (dtm_.status.GetState() == DtmState::GoingOnline) access_.Abort();  // the device may never answer
  requests_.Stop();
  provider_.Terminate();
}

void CDeviceWorker::AwaitShutdown() const {
  const Threading::ThreadInfo shutdown = shutdown_;  // the wait serves the end of the shutdown, which forgets its own
  Threading::WaitForSingleObjectWithMessagePump(shutdown.Ended());
}

void CDeviceWorker::CloseConnection() {
  if (!access_.IsConnected()) return;
  try {
    access_.Disconnect();
  } catch (...) {
    LogCaughtException(dtm_.status.GetDtmTag());
    access_.Abort();
  }
}

void CDeviceWorker::Close() {
  isClosed_ = true;
  stop_.request_stop();
}

void CDeviceWorker::PrepareToRelease() {
  Close();
  requests_.RemoveIf(isAny);
  requests_.Stop();
  AwaitShutdown();
}

// ------------------------------------------------------------------------------------------------------------ requests

bool CDeviceWorker::Start() {
  if (isClosed_) return false;
  requests_.Start();
  return true;
}

// A refused request is destroyed on return, which runs its end unless somebody else holds a copy
// of that.
bool CDeviceWorker::Add(CommandRequest request, bool atFront) {
  if (isClosed_) return false;  // it would open the connection again
  return atFront ? requests_.AddFront(std::move(request)) : requests_.Add(std::move(request));
}

void CDeviceWorker::Cancel(const std::function<bool(const CommandRequest&)>& predicate) {
  // The removed requests live until the loop is over, so each onCanceled runs before the end of
  // its request and can tell that end to do nothing.
  for (const CommandRequest& request : requests_.RemoveIf(predicate)) {
    if (request.onCanceled) request.onCanceled();
  }
}

void CDeviceWorker::Run(CommandRequest& request) {
  {
    // Held for the assignment only: the frame's thread takes the same lock in IsCalledByWorker and
    // must not wait there for a whole request.
    const CAutoLock lock(lock_);
    workerId_ = CoGetCurrentLogicalThreadId();
  }
  const auto freeLink = AtEnd([this] { access_.KeepToLink({}); });
  request.run();
}

bool CDeviceWorker::IsCalledByWorker() const {
  const CAutoLock lock(lock_);
  return IsHeldUpByThisThread(workerId_);
}

bool CDeviceWorker::IsDeviceHeldUp() const {
  return isFrameWaiting_ || IsCalledByWorker() || provider_.IsHeldUpByThisThread();
}

bool CDeviceWorker::Execute(std::function<void()> work) {
  if (IsDeviceHeldUp() || dtm_.dataSet.IsHeldUpByThisThread()) return false;  // a transfer may be waiting for that
  isFrameWaiting_ = true;
  const auto waited = AtEnd([this] { isFrameWaiting_ = false; });
  // Shared, so that the event outlives this call for as long as the worker is still setting it.
  const auto isOver = std::make_shared<Threading::CEvent>(true);
  // The event hangs on the request's end, so it is also set when Add refuses the work or the queue
  // is emptied, and the wait below cannot last forever. The result true therefore says that the
  // work is over, not that it ran.
  Add({.run = std::move(work), .end = AtEnd([isOver] { isOver->Set(); })}, true);
  Threading::WaitForSingleObjectWithMessagePump(*isOver);
  return true;
}

bool CDeviceWorker::RunAlone(const std::function<void()>& work) {
  if (IsDeviceHeldUp()) return false;
  isFrameWaiting_ = true;
  const auto waited = AtEnd([this] { isFrameWaiting_ = false; });
  constexpr std::uint32_t kLimit = 1000;
  const struct Pause {
    Threading::CWorkerQueue<CommandRequest>& requests;
    const bool isResting;
    explicit Pause(Threading::CWorkerQueue<CommandRequest>& requests)
        : requests(requests), isResting(requests.Pause(kLimit)) {}
    // Resumes the queue even when it did not come to rest in time, and also when the work throws.
    ~Pause() { requests.Resume(); }
  } pause(requests_);
  if (pause.isResting) work();
  return pause.isResting;
}

// ---------------------------------------------------------------------------------------------------------- the device

void CDeviceWorker::MoveToLink(const FFH1Link& link) {
  const CAutoLock lock(lock_);
  // Stores the new link and compares the old one with it. Some callers hold the lock already, so
  // it must stay one that a thread can take twice.
  if (std::exchange(link_, link) == link) return;
  ForgetIdentity();
  model_.GetOnlineConsistencyService().Disable();
}

void CDeviceWorker::ForgetIdentity() {
  Identity expected = Identity::Expected;  // a failure stays, or the user would hear of it again and again
  identity_.compare_exchange_strong(expected, Identity::NotChecked);
}

void CDeviceWorker::ForgetFailedRead() {
  // The new session waits for the end of a check or of a read. A transfer that comes first may do without the read.
  if (model_.GetOnlineConsistencyService().ForgetFailure()) ForgetIdentity();
}

void CDeviceWorker::OpenSession() {
  if (identity_ == Identity::Lost) return EndIdentityCheck();
  CheckIdentityIfNeeded();
}

bool CDeviceWorker::CheckIdentityIfNeeded() {
  // Any answer leads to the full check below, even one from another device, so that the user hears
  // of that. Without an answer the state stays Lost, both steps below are skipped and the result
  // is false.
  if (identity_ == Identity::Lost && model_.GetIdentificationService().Identify() != Identification::NoAnswer) {
    identity_ = Identity::NotChecked;
  }
  const FFH1Link link = access_.GetLink();
  MoveToLink(link);
  access_.KeepToLink(link);
  if (identity_ == Identity::NotChecked) CheckDeviceIdentity();
  COnlineConsistencyService& consistency = model_.GetOnlineConsistencyService();
  if (identity_ == Identity::Expected && consistency.IsRunDue()) {
    model_.GetUIService().NotifyDescriptionBuilder(kValueAgeWhileReadingAll);
    using enum COnlineConsistencyService::Result;
    const auto result = consistency.CreateConsistentOnlineDataSet();
    model_.GetUIService().NotifyDescriptionBuilder(kValueAge);
    // On a changed link this turns Expected into NotChecked, so the request ends with false and
    // the next one checks again.
    if (result != Succeeded) MoveToLink(access_.GetLink());  // the connection may be lost
    if (result == Canceled) identity_ = Identity::NotChecked;
    // Another device would give such answers too.
    if (result == Incomplete && access_.GetKeptLink() == access_.GetLink()) CheckDeviceIdentity(true);
  }
  EndIdentityCheck();
  // A store that is incomplete does not count here: if the second check finds the expected device,
  // the state is still Expected and the work goes on.
  return identity_ == Identity::Expected;
}

void CDeviceWorker::CheckDeviceIdentity(bool again) {
  if (!again) dtm_.controls.NotifyControl(kOnlineControlProgId, UpdateKind::kIdentityCheckStarted, {});
  Text error;
  const Identification result = model_.GetIdentificationService().Identify(&error);
  const bool isExpected = result == Identification::Expected;
  if (isExpected) {
    // One lock for both steps, so that the frame's thread cannot move to another link in between.
    // The link comes first, since a change of it would wipe out an Expected that was set before.
    const CAutoLock lock(lock_);
    MoveToLink(access_.GetKeptLink().value());
    identity_ = Identity::Expected;
    wasExpected_ = true;
  } else {
    // Silence means Lost only for a device that was the expected one before on this communication.
    // A first check without an answer gives Failed, as another device does.
    identity_ = wasExpected_ && result == Identification::NoAnswer ? Identity::Lost : Identity::Failed;
  }
  if (again && isExpected) return;
  dtm_.controls.NotifyControl(kOnlineControlProgId, UpdateKind::kIdentityCheckEnded, isExpected ? u"1" : u"2");
  // No dialog once it is closed, as the closing waits for this request to end.
  if (isExpected || isClosed_) return;
  if (!again || result != Identification::NoAnswer) {
    CUserDialog(dtm_.frame).ShowDialog(kMessageStop, GetText(u"DTMCOREIMPL_DEVICE_IDENTITY_DLG_TITLE"), error);
  }
  CloseConnection();
}

void CDeviceWorker::ExpectIdentityCheck() {
  const CAutoLock lock(lock_);
  isCheckPending_ = true;
}

void CDeviceWorker::EndIdentityCheck() {
  // Under the lock that CancelIdentityCheck takes, so a cancel comes either before this, and is
  // withdrawn, or after it, and finds nothing pending.
  const CAutoLock lock(lock_);
  isCheckPending_ = false;
  model_.GetOnlineConsistencyService().WithdrawCancel();
}

void CDeviceWorker::CancelIdentityCheck() {
  const CAutoLock lock(lock_);
  // With no check pending, a cancel would stay behind and hit some later read. Taking the flag
  // back also makes a second call do nothing.
  if (!std::exchange(isCheckPending_, false)) return;
  model_.GetOnlineConsistencyService().RequestCancel();
  identity_ = Identity::NotChecked;
}

bool CDeviceWorker::IsOnlineStoreConsistent() {
  const CAutoLock lock(lock_);
  MoveToLink(access_.GetLink());
  ForgetFailedRead();
  return model_.GetOnlineConsistencyService().IsEnabled();
}

void CDeviceWorker::OnOnlineStoreComplete() {
  const CAutoLock lock(lock_);
  // Must come before Enable: on a changed link it disables the consistency again.
  MoveToLink(access_.GetKeptLink().value());
  model_.GetOnlineConsistencyService().Enable();
}

bool CDeviceWorker::IsIdentityCheckNeeded() {
  const CAutoLock lock(lock_);
  MoveToLink(access_.GetLink());
  if (identity_ == Identity::Expected) return false;
  // Failed and Lost are forgotten here too, unlike in ForgetIdentity. The lock keeps this from
  // overwriting an Expected that the worker sets after the test above.
  identity_ = Identity::NotChecked;
  return true;
}
