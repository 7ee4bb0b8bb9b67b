/*
 * Turns the DTM's notifications about its two runs into status text, progress and a locked frame.
 * BeginRun locks toolbar and navigation and sets isRunning_, and while that is set, other
 * notifications are offered to pendingRefresh_. EndRun unlocks the frame, restores the view and
 * then sends on the refresh that was held.
 */
#include "ui/online/ConsistencyUploaderProxy.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "interfaces/EditSessionCommands.h"
#include "ui/framework/model/Areas.h"
#include "ui/online/EditModel.h"

namespace Online {

bool CConsistencyUploaderProxy::UpdateUI(std::int32_t kind, const Text& text) {
  switch (kind) {
    case kLoading:
      // The exchange lets only the first of repeated notifications show the text, and none can
      // overwrite the text of a run in progress.
      if (!std::exchange(isRunning_, true)) ShowText(u"ONLINE_CONSISTENCY_LOADING");
      return true;
    case UpdateKind::kIdentityCheckStarted:
      BeginRun(u"ONLINE_CHECKING_IDENTITY_START");
      return true;
    case UpdateKind::kIdentityCheckEnded:
      OnIdentityCheckEnded(text);
      return true;
    case UpdateKind::kConsistencyStarted:
      BeginRun(u"ONLINE_CONSISTENCY_START");
      return true;
    case UpdateKind::kConsistencyProgress:
      // Set here too, so that refreshes are held even if no start was notified before.
      isRunning_ = true;
      editModel_.GetController().GetStatusArea().SetProgressPos(static_cast<int>(CConversions::ToUInt32(text)));
      ShowText(u"ONLINE_CONSISTENCY_INPROGRESS");
      return true;
    case UpdateKind::kConsistencyEnded:
      OnUploadEnded(text);
      return true;
    default:
      // Outside a run Hold is not called, so nothing is kept back for which no EndRun would come.
      return isRunning_ && pendingRefresh_.Hold(kind);
  }
}

void CConsistencyUploaderProxy::ShowText(const Text& key) const {
  editModel_.GetController().GetStatusArea().SetMessageText(editModel_.GetText(key));
}

void CConsistencyUploaderProxy::BeginRun(const Text& key) {
  isRunning_ = true;
  editModel_.EnableToolbarButtons(false);
  editModel_.GetController().GetNavigationArea().Enable(false);
  IStatusArea& status = editModel_.GetController().GetStatusArea();
  status.ShowProgressBar(true);
  status.SetProgressRange(0, 100);
  status.SetProgressPos(0);
  ShowText(key);
}

void CConsistencyUploaderProxy::OnIdentityCheckEnded(const Text& result) {
  ShowText(u"ONLINE_CHECKING_IDENTITY_END");
  // The dialogs of other views ask the DTM whether a check is needed when they are activated. That makes it forget the
  // failure, and check and message would begin anew without end.
  if (result == u"2") editModel_.SelectRootView();
  // The root view has to be selected before this, because RestoreView selects whichever view is
  // active by then.
  EndRun();
}

void CConsistencyUploaderProxy::OnUploadEnded(const Text& result) {
  // Notifications can arrive while the failure message is open. With the flag set, refreshes among
  // them can be held until EndRun takes them.
  isRunning_ = true;
  if (result == u"success") ShowText(u"ONLINE_CONSISTENCY_SUCCESS");
  if (result == u"error") ReportUploadFailure();
  if (!editModel_.isShutDown_) EndRun();  // the control may have been closed under the message
}

void CConsistencyUploaderProxy::ReportUploadFailure() const try {
  constexpr char16_t kErrorKey[] = u"ERROR_CREATING_ONLINE_CONSISTENCY";
  ShowText(u"ONLINE_CONSISTENCY_FAILURE");
  editModel_.ShowMessage(kMessageExclamation, kErrorKey);
  editModel_.ManageEditSession(EditSession::kReportError, editModel_.GetText(kErrorKey));
} catch (...) {
  LogCaughtException();  // the run has to end all the same
}

void CConsistencyUploaderProxy::EndRun() {
  // Cleared first, so that the refresh sent at the end is not held again if it passes through this
  // proxy.
  isRunning_ = false;
  editModel_.EnableToolbarButtons(true);
  editModel_.GetController().GetStatusArea().ShowProgressBar(false);
  editModel_.GetController().GetNavigationArea().Enable(true);
  const auto pending = pendingRefresh_.Take();
  RestoreView();
  if (pending) editModel_.UpdateUI(*pending, {});
}

void CConsistencyUploaderProxy::RestoreView() const {
  editModel_.RefreshFrameAndClearMessage();
  if (editModel_.methodProxy_.IsActive()) return;  // it returns to the user's view itself
  IUIController& controller = editModel_.GetController();
  const ViewId viewId = controller.GetActiveViewId();
  // The root view is the way out in two cases: the controller does not find the active view, or
  // the navigation area cannot select it.
  if (!controller.FindView(viewId) || !controller.GetNavigationArea().SelectView(viewId)) editModel_.SelectRootView();
}

}  // namespace Online
