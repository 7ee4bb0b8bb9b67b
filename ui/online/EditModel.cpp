/*
 * Runs the frame around the online views, from start through rebuilds and changes of connection to
 * shutdown. Start creates the dialogs and timers, builds the frame, and then hands over to the
 * consistency uploader proxy. Each rebuild passes the DTM's state to UpdateOnlineState, which
 * withdraws the tree's states when the device is out of reach and has them read again once it is
 * back. The last states live in deviceStatus_, so that they survive a rebuild of the tree.
 */
#include "ui/online/EditModel.h"

#include "dtm/foundation/Conversions.h"
#include "interfaces/EditSessionCommands.h"
#include "interfaces/UpdateKinds.h"
#include "ui/framework/areas/PopupHandler.h"
#include "ui/framework/controls/StatusValueIcon.h"
#include "ui/framework/model/Areas.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/online/ResourceDetailsDlg.h"
#include "ui/online/SegmentLimitsDlg.h"

namespace Online {

using UpdateKind::kUnknownStatus;

void CEditModel::Start() {
  IUIController& controller = GetController();
  controller.GetStatusArea().ShowProgressBar(false);
  ConnectParameters();
  if (parameterAccess_) controller.SetCustomControlFactory(&controlFactory_);
  controller.SetNavigationAreaWidthRatio(kNavigationWidthRatio);
  CreateDialogs<CSegmentLimitsDlg, CResourceDetailsDlg>();
  // Without a number from the DTM the default of 5000 stays in force.
  cyclicTimeInterval_ = GetNumberItem(u"CyclicTimeInterval").value_or(cyclicTimeInterval_);
  // Has to exist before RefreshFrame and StartNamurStatusTimer, because the activation of a view
  // and the start of a timer use the pointer unchecked.
  timerView_ = std::make_unique<CTimerView>(controller, [this](CTimerView::Timer timer) { OnTimer(timer); });
  INavigationArea& navigation = controller.GetNavigationArea();
  navigation.SetPopupHandler(std::make_unique<CDefaultPopupHandler>(navigation, controller.GetTextResource()));

  GetItem(u"IsIdentityCheckNeeded");  // makes the DTM forget a check that failed, so that it tries again for us
  RefreshFrame();
  StartConsistencyCheck();
  SetupToolbar();
  StartNamurStatusTimer();
  controller.RefreshViewState(controller.GetActiveViewId());
}

void CEditModel::StartConsistencyCheck() {
  if (!IsNeeded(u"IsIdentityCheckNeeded") && !IsNeeded(u"IsConsistencyUploadNeeded")) {
    return consistencyUploaderProxy_.RestoreView();
  }
  GetController().HideNavigationArea(false);
  GetController().HideToolbarArea(true);
  // The proxy is set going by a notification made here, not by one from the DTM.
  consistencyUploaderProxy_.UpdateUI(CConsistencyUploaderProxy::kLoading, {});
}

void CEditModel::StartNamurStatusTimer() {
  constexpr std::uint32_t kFirstState = 6;  // those below are the levels of views
  INavigationArea& navigation = GetController().GetNavigationArea();
  // Each status takes the icon slot 6 + status, so status 0 lands in slot 6 and status 1 in slot
  // 7. The unknown status gets its slot after the loop.
  for (std::uint32_t status = 0; status <= kHighestStatusValue; ++status) {
    navigation.SetStateIcon(kFirstState + status, StatusValueIcon(status));
  }
  navigation.SetStateIcon(kFirstState + kUnknownStatus, Icons::kNotAvailable);
  navigation.SetImageMode(INavigationArea::ImageMode::ViewStates);

  const auto interval = GetNumberItem(u"NamurStatusTimeInterval");
  if (!interval) return;
  timerView_->StartTimer(*interval, CTimerView::kNamurStatusTimer);
  // Asks for the first status now instead of after a whole interval.
  OnTimer(CTimerView::kNamurStatusTimer);
}

void CEditModel::ShowDeviceStatus(const Text& status) {
  deviceStatus_ = status;
  GetController().GetNavigationArea().ApplyViewStates(status);
}

// Works on the remembered document, not on the tree: entries with state 0 keep it, and the others
// become unknown. A second call changes nothing more, and without a document the tree is left
// alone.
void CEditModel::WithdrawDeviceStatus() {
  const XmlDocument status = CGlobalUtilities::LoadXmlDocument(deviceStatus_);
  if (!status) return;
  for (const XmlNode& view : status.SelectNodes(u"//ApplicationView")) {
    if (view.GetAttribute(u"state") != u"0") view.SetAttribute(u"state", CConversions::ToString(kUnknownStatus));
  }
  ShowDeviceStatus(status.Xml());
}

void CEditModel::RefreshFrame() {
  const Gui::UpdateLock lock(GetController().GetFrameWindow());
  SetupDirectModeAreas();
  SetupIdentificationArea();
  GetController().HideToolbarArea(false);
  UpdateOnlineState(GetDtmInfo().state);
  // The first layout may hide the tree; from then on that is up to the user.
  const bool isFirst = GetController().GetActiveViewId() == kNoView;
  const bool wasHidden = GetController().IsNavigationAreaHidden();
  ReloadLayoutDescription();
  if (!isFirst) GetController().HideNavigationArea(wasHidden);
  // The new entries would all look well until the device's status is read again.
  if (!deviceStatus_.empty()) GetController().GetNavigationArea().ApplyViewStates(deviceStatus_);
}

// The message stays for 5000 ms, until OnTimer clears it. While a method runs the rebuild is put
// off, and the tree is disabled so that the user cannot leave the method's view through it.
void CEditModel::RefreshFrameAndClearMessage() {
  constexpr std::uint32_t kMessageTime = 5000;
  timerView_->StartTimer(kMessageTime, CTimerView::kStatusMessageTimer);
  if (!methodProxy_.IsActive()) return RefreshFrame();
  GetController().GetNavigationArea().Enable(false);
  methodProxy_.UpdateUI(UpdateKind::kValueChanged, {});  // it has the frame rebuilt at its end
}

// May be called with the same state again, as each rebuild does. Any text but Online counts as
// offline, an empty one too.
void CEditModel::UpdateOnlineState(const Text& state) {
  const bool wasOnline = std::exchange(isDtmOnline_, state == u"Online");
  // The tree must not go on calling a device well that is out of reach, nor wait for its timer once it is back.
  if (!isDtmOnline_) WithdrawDeviceStatus();
  // Only the change from offline to online asks for a new status. As long as none has ever
  // arrived, the first one is left to the status timer.
  if (isDtmOnline_ && !wasOnline && !deviceStatus_.empty()) ManageEditSession(EditSession::kReadDeviceStatus);
  // The exchange stands first, so that the first report clears the flag whatever AwaitsConnection
  // says. The session is thus opened on the first report, and later only when a state awaits a
  // connection.
  if (std::exchange(firstStateReportPending_, false) || AwaitsConnection(state)) ManageEditSession(EditSession::kOpen);
}

bool CEditModel::IsWriteAllowed() const {
  return CParameterEditModel::IsWriteAllowed() && (isDtmOnline_ || methodProxy_.IsActive());
}

void CEditModel::UpdateDataStatus(ViewId viewId) {
  CParameterEditModel::UpdateDataStatus(viewId);
  if (const IApplicationView* view = GetActiveView())
    methodProxy_.SetOkEnabled(view->GetStatusLevel() != kLevelInvalid);
}

// While a method runs the call is dropped and not remembered, so both buttons keep the state they
// have.
void CEditModel::EnableToolbarButtons(bool enable) {
  if (methodProxy_.IsActive()) return;
  for (const int action : {Actions::kPrint, Actions::kNavigationTree}) {
    GetController().GetToolbarArea().EnableButton(action, enable);
  }
}

bool CEditModel::CanClose() {
  if (methodProxy_.IsActive()) {
    ShowMessage(kMessageInformation, u"ONLINEUI_CANNOT_CLOSE_UI");
    return false;
  }
  ManageEditSession(EditSession::kAskToApply);
  return true;
}

void CEditModel::Shutdown() {
  isShutDown_ = true;
  // The timers stop before the session is closed, so that no tick sends it another request. The
  // pointer is null if Start has not got as far as creating them.
  if (timerView_) timerView_->StopForGood();
  if (methodProxy_.IsActive()) methodProxy_.EndMethod();
  if (!parameterAccess_) return;
  CancelReadRequests();
  ManageEditSession(EditSession::kClose, u"CancelConsistencyUpload");
}

}  // namespace Online
