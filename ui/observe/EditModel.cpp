/*
 * Runs the observe window: it arranges the frame, registers the one trace view and reacts to what
 * the DTM reports. The connection state arrives through Start and UpdateUI, is kept in isOnline_,
 * and decides in IsWriteAllowed whether the views may be used. After each later change of state
 * the views are told to update their edit states. Session commands go out through Send, which
 * drops their outcome.
 */
#include "ui/observe/EditModel.h"

#include "dtm/foundation/BaseException.h"
#include "interfaces/EditSessionCommands.h"
#include "interfaces/UpdateKinds.h"
#include "ui/framework/model/Areas.h"
#include "ui/observe/SegmentTraceViewDialog.h"

namespace Observe {

namespace {

constexpr ViewId kTraceViewId = 0xDDDD0;
constexpr std::int32_t kHelpContext = 2120;

}  // namespace

void CEditModel::Start() {
  IUIController& controller = GetController();
  ConnectParameters();
  controller.SetNavigationAreaWidthRatio(kNavigationWidthRatio);
  SetupDirectModeAreas();
  SetupIdentificationArea();
  controller.HideNavigationArea(true);
  controller.HideToolbarArea(true);
  // Sets isOnline_ before the view exists, so that the update of the edit states further down
  // already works with the right state.
  OnDtmStateChanged(GetDtmInfo().state);

  controller.RegisterView(kTraceViewId, std::make_unique<CSegmentTraceViewDialog>(*this, kTraceViewId));
  controller.ActivateView(kTraceViewId);
  // Needs no null check, as the view was registered just above.
  GetTraceView()->GetHwnd().SetFocus();  // which hands it on to its first list
  controller.UpdateEditStatesOfAllViews();
  if (IsNeeded(u"IsIdentityCheckNeeded")) Send(EditSession::kOpen);
}

bool CEditModel::CanClose() {
  Send(EditSession::kAskToApply);
  return true;
}

void CEditModel::Shutdown() {
  // Must come before the update: the views learn that writing is over by asking IsWriteAllowed
  // again.
  isOnline_ = false;
  GetController().UpdateEditStatesOfAllViews();
}

// The handler encloses the whole body, so an exception from a bad message is logged and does not
// reach the caller.
void CEditModel::UpdateUI(std::int32_t kind, const Text& text) try {
  if (kind == UpdateKind::kDtmInfo) OnDtmInfo(DtmInfo(text));
  if (kind == UpdateKind::kParameterChanged && GetTraceView()) GetTraceView()->OnDataAvailable(text);
} catch (...) {
  LogCaughtException(progId_);
}

void CEditModel::OnDtmInfo(const DtmInfo& info) {
  // One message can carry a state, a change of language, or both. An empty state leaves the known
  // one alone.
  if (!info.state.empty()) {
    OnDtmStateChanged(info.state);
    GetController().UpdateEditStatesOfAllViews();
  }
  if (info.languageChanged) {
    SetActionButton(Actions::kClose, u"BUTTON_LABEL_CLOSE");
    if (CSegmentTraceViewDialog* const view = GetTraceView()) view->UpdateTexts();
  }
}

void CEditModel::OnDtmStateChanged(const Text& state) {
  // Any state other than exactly "Online" counts as offline.
  isOnline_ = state == u"Online";
  if (AwaitsConnection(state)) Send(EditSession::kOpen);
}

bool CEditModel::OnAction(CActionEvent& event) {
  if (event.GetActionId() == Actions::kClose) {
    // Disabled first, so that a second click cannot request another close.
    GetController().GetActionArea().EnableButton(Actions::kClose, false);
    RequestClose();
  } else if (event.GetActionId() == Actions::kHelp) {
    ShowHelp(GetController().GetActiveViewId(), 0);
  }
  // Actions with other ids are reported as handled too.
  return true;
}

// Both arguments are ignored: each request opens the same help context.
void CEditModel::ShowHelp(ViewId, std::uint32_t) { SetItem(u"ShowHelp", Variant::Whole(VT_INT, kHelpContext)); }

bool CEditModel::IsWriteAllowed() const { return GetController().IsWriteEnabled() && isOnline_; }

Text CEditModel::GetParameterDescription(std::uint32_t id) const {
  // The call needs a place for the kind, but just the document is handed on.
  std::int32_t kind = kNoDescription;
  Text controlData;
  CheckResult(
      parameterAccess_->GetParameterDescription(applicationCode_, static_cast<std::int32_t>(id), &kind, &controlData));
  return controlData;
}

CSegmentTraceViewDialog* CEditModel::GetTraceView() const {
  // The cast relies on Start registering this very class under the id; no other type may use it.
  return static_cast<CSegmentTraceViewDialog*>(GetController().FindView(kTraceViewId));
}

void CEditModel::Send(std::int32_t command) const {
  VARIANT_BOOL result = VARIANT_FALSE;
  parameterAccess_->ManageEditSession(applicationCode_, command, {}, &result);
}

}  // namespace Observe
