#include "interfaces/DeviceViews.h"
#include "interfaces/EditSessionCommands.h"
#include "ui/deviceviews/UserPlace.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/online/EditModel.h"
#include "ui/online/SegmentFDConfigDlg.h"

namespace Online {

void CEditModel::RequestSegmentViewData(ViewId viewId) {
  if (const int segment = SegmentOf(viewId, MenuIds::PhysicalLayer); segment && parameterAccess_) {
    // Its values and the limits of its gauges come faster with two views of the block than one by one.
    for (const int view : {0, 1}) ManageEditSession(EditSession::kReadView, DeviceViews::kSegments[segment - 1][view]);
  }
}

bool CEditModel::OnViewActivated(CViewActivatedEvent& event) {
  CParameterEditModel::OnViewActivated(event);
  // Nothing more is read for the view before.
  if (parameterAccess_) CancelReadRequests();
  timerView_->StopTimer(CTimerView::kCyclicRefreshTimer);
  // No refresh reads the limits of the gauges, which may have changed or never been read. A rebuild shows no new page.
  if (SegmentOf(event.GetViewId(), MenuIds::MeasuredValues) && isDtmOnline_ && !IsRebuilding()) {
    RequestSegmentViewData(GetController().GetActiveViewId());
  }
  if (IApplicationView* view = GetController().FindView(event.GetViewId())) view->UpdateEditStates();
  return true;
}

std::unique_ptr<CSegmentFDConfigDlgBase> CEditModel::CreateSegmentFDConfigView() const {
  return std::make_unique<CSegmentFDConfigDlg>(GetDialogSite());
}

void CEditModel::RefreshRebuiltView(const CUserPlace& place) {
  // A lock under the user's hands would swallow his first keys, and leave the rest to be committed.
  UpdateActiveView(place.IsInField() ? Fields::AsDescribed : Fields::LockedUntilRead);
}

void CEditModel::UpdateActiveView(Fields fields) {
  IApplicationView* const view = GetActiveView();
  if (!view || !parameterAccess_) return;
  const Text listOfControls = view->GetListOfControls();
  const ControlList controls(CGlobalUtilities::LoadXmlDocument(listOfControls));
  const XmlDocument viewData = CGlobalUtilities::LoadXmlDocument(GetViewData(listOfControls));
  ApplyControlData(viewData, controls.ofInstanceDataset, fields);
  view->UpdateData(viewData.Xml());

  if (!methodProxy_.IsActive() && !methodProxy_.IsLeavingBusyState() &&
      ManageEditSession(EditSession::kPreEditAction, listOfControls)) {
    methodProxy_.EnterBusyState();
  }
  refreshingParameterIds_ = CollectRefreshingParameters(viewData);
  RequestReads(controls.ofDevice);
  if (!refreshingParameterIds_.empty()) timerView_->StartTimer(cyclicTimeInterval_, CTimerView::kCyclicRefreshTimer);
}

void CEditModel::RequestReads(const std::vector<std::uint32_t>& parameterIds) const {
  for (const std::uint32_t id : parameterIds) {
    // One that fails is no reason to go without the others.
    VARIANT_BOOL queued = VARIANT_FALSE;
    parameterAccess_->ReadRequest(applicationCode_, progId_, static_cast<std::int32_t>(id), VARIANT_FALSE, &queued);
  }
}

void CEditModel::CancelReadRequests() const {
  VARIANT_BOOL done = VARIANT_FALSE;
  CheckResult(parameterAccess_->CancelReadRequests(progId_, VARIANT_FALSE, &done));
}

}  // namespace Online
