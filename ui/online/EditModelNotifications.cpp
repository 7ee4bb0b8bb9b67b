#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "interfaces/EditSessionCommands.h"
#include "ui/framework/model/Areas.h"
#include "ui/online/EditModel.h"

namespace Online {

void CEditModel::UpdateUI(std::int32_t kind, const Text& text) try {
  if (consistencyUploaderProxy_.UpdateUI(kind, text) || methodProxy_.UpdateUI(kind, text)) return;
  IUIController& controller = GetController();
  switch (kind) {
    case UpdateKind::kDtmInfo:
      return OnDtmInfo(DtmInfo(text));
    case UpdateKind::kParameterChanged:
      ShowParameter(text);
      // Values come by the hundred. An answer that is still on its way arrives behind this one, and stands for it too.
      if (!awaitsNavigationStatus_) ManageEditSession(EditSession::kUpdateNavigation, text);
      awaitsNavigationStatus_ = true;
      return;
    case UpdateKind::kDescriptionChanged:
      return ShowParameter(text);
    case UpdateKind::kViewLayoutChanged:
      return ReloadActiveView();
    case UpdateKind::kValueChanged:
      return RebuildFrame();
    case UpdateKind::kNavigationStatus:
      awaitsNavigationStatus_ = false;
      return controller.RefreshViewState(controller.GetActiveViewId());
    case UpdateKind::kDeviceStatus:
      ShowDeviceStatus(text);
      if (!isDtmOnline_) WithdrawDeviceStatus();  // the connection broke during the read
      return;
    case UpdateKind::kDownloadEnded:
      // No notification tells of the segments' tags that it has written.
      if (text == u"Success" && HasOldCaptions()) return RebuildFrame();
      [[fallthrough]];
    case UpdateKind::kUploadEnded:
      return UpdateActiveView(Fields::AsDescribed);
  }
} catch (...) {
  LogCaughtException(progId_);  // the views and dialogs have yet to hear it
}

void CEditModel::OnDtmInfo(const DtmInfo& info) {
  if (!info.state.empty()) {
    UpdateOnlineState(info.state);
    // The limits in front may have changed while the device was out of reach.
    if (isDtmOnline_) RequestSegmentViewData(GetController().GetActiveViewId());
    if (IApplicationView* view = GetActiveView()) view->UpdateEditStates();
    UpdateActiveView(Fields::LockedUntilRead);
  }
  if (info.languageChanged) {
    SetupToolbar();
    EnableToolbarButtons(!consistencyUploaderProxy_.IsRunning());
    if (!methodProxy_.UpdateUI(UpdateKind::kValueChanged, {})) RefreshFrame();
  }
}

void CEditModel::ShowParameter(const Text& parameterId) const {
  const std::int32_t id = CConversions::ToLong(parameterId);
  IApplicationView* const view = GetActiveView();
  if (!view || !view->HasControl(parameterId)) return;  // as for most: a read brings many values
  std::int32_t kind = kNoDescription;
  Text controlData;
  CheckResult(parameterAccess_->GetParameterDescription(applicationCode_, id, &kind, &controlData));
  view->UpdateData(controlData);
}

void CEditModel::OnTimer(CTimerView::Timer timer) {
  switch (timer) {
    case CTimerView::kCyclicRefreshTimer:
      if (!consistencyUploaderProxy_.IsRunning()) RequestReads(refreshingParameterIds_);
      break;
    case CTimerView::kStatusMessageTimer:
      timerView_->StopTimer(timer);
      // A run that has begun since shows its own text, and starts this timer again at its end.
      if (!consistencyUploaderProxy_.IsRunning()) GetController().GetStatusArea().SetMessageText({});
      break;
    case CTimerView::kNamurStatusTimer:
      if (parameterAccess_) ManageEditSession(EditSession::kReadDeviceStatus);
      break;
  }
}

}  // namespace Online
