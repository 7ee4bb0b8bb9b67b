#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "ui/deviceviews/UserPlace.h"
#include "ui/offline/EditModel.h"
#include "ui/offline/SegmentFDConfigDlg.h"
#include "ui/offline/SegmentLimitsDlg.h"

namespace Offline {

// ------------------------------------------------------------------------------------------------------- notifications

void CEditModel::UpdateUI(std::int32_t kind, const Text& text) {
  bool isOfMethod = false;
  try {
    isOfMethod = methodProxy_.UpdateUI(kind, text);
    if (!isOfMethod) OnNotification(kind, text);
  } catch (...) {
    LogCaughtException(progId_);
  }
  // A transfer sends thousands of notifications, and none of them can free a button.
  if (isOfMethod || !isTransferRunning_) GetController().RefreshViewState(GetController().GetActiveViewId());
}

void CEditModel::OnNotification(std::int32_t kind, const Text& text) {
  switch (kind) {
    case UpdateKind::kDtmInfo:
      if (!DtmInfo(text).languageChanged) break;
      SetupToolbar();
      RebuildFrame();
      break;
    case UpdateKind::kViewLayoutChanged:
      ReloadActiveView();
      break;
    case UpdateKind::kValueChanged:
      areLabelsModified_ = true;
      if (!isTransferRunning_) RebuildFrame();
      break;
    case UpdateKind::kNavigationStatus:
      if (segmentFDConfigView_) static_cast<CSegmentFDConfigDlg*>(segmentFDConfigView_)->RecheckStoredValues();
      UpdateDataStatus(currentViewId_);
      break;
    case UpdateKind::kDownloadRequested:
    case UpdateKind::kUploadRequested:
      isTransferRunning_ = true;
      // It has set the edits aside: a Yes to the question about them would apply nothing.
      if (kind == UpdateKind::kUploadRequested) RefreshModifiedViews();
      EnableActions(GetPendingEdits());
      break;
    case UpdateKind::kDownloadEnded:
    case UpdateKind::kUploadEnded:
      OnTransferEnded(kind);
      break;
  }
}

void CEditModel::OnTransferEnded(std::int32_t kind) {
  isTransferRunning_ = false;
  // Any of them may just have been given back.
  if (kind == UpdateKind::kUploadEnded) unseenEdits_ = GetPendingEdits().committed;
  RefreshModifiedViews();
  if (kind == UpdateKind::kUploadEnded || areLabelsModified_) {
    RebuildFrame();
    areLabelsModified_ = GetPendingEdits().Exist();
  } else if (!CUserPlace(GetController()).IsInField()) {
    ReloadActiveView();  // it would drop what the user is typing, and a download replaces nothing
  }
}

// -------------------------------------------------------------------------------------------------------------- events

bool CEditModel::OnValueSet(CSetEvent& event, const std::optional<Text>& value) {
  try {
    if (value) SetEngineeringValue(event, static_cast<std::int32_t>(CConversions::ToUInt32(event.GetTag())), *value);
  } catch (...) {
    LogCaughtException(progId_);
  }
  // It may show the same text, as three views show a segment's tag.
  if (event.GetKind() == EventKind::TextDataSet) RefreshViewData(GetController().FindView(previousViewId_));
  return true;
}

bool CEditModel::OnViewActivated(CViewActivatedEvent& event) {
  previousViewId_ = std::exchange(currentViewId_, event.GetViewId());
  return CParameterEditModel::OnViewActivated(event);
}

std::unique_ptr<CSegmentFDConfigDlgBase> CEditModel::CreateSegmentFDConfigView() const {
  return std::make_unique<CSegmentFDConfigDlg>(GetDialogSite());
}

// ----------------------------------------------------------------------------------------------------------- refreshes

void CEditModel::RefreshAfter(const CUIEventBase& event) {
  if (event.GetKind() == EventKind::ViewRequest || event.GetKind() == EventKind::ViewChanging) return;
  RefreshViewData(GetActiveView());
  if (!unseenEdits_.empty()) UpdateDataStatus(currentViewId_);  // their page may be in front now
}

void CEditModel::RefreshRebuiltView(const CUserPlace&) {
  if (IApplicationView* const view = GetActiveView()) {
    // Values may be pending on its other tabs too, and their levels mark its entry.
    for (IApplicationView* page : PagesOf(*view)) RefreshViewData(page);
  }
  GetController().RefreshViewState(GetController().GetActiveViewId());
}

void CEditModel::RefreshViewData(IApplicationView* view) const {
  if (!view || !parameterAccess_) return;
  const XmlDocument viewData = XmlDocument::Parse(GetViewData(view->GetListOfControls()));
  // An uploaded measurement may be no number. As an invalid value it would mark the tree, and nobody can mend it.
  for (const XmlNode& data : viewData.SelectNodes(u"//ControlData[@handling='ParameterHandlingRead']")) {
    data.RemoveAttribute(u"semanticError");
  }
  view->UpdateData(viewData.Xml());
  view->UpdateStatus(0);
}

void CEditModel::RefreshEmbeddedDialogs() const {
  for (int segment = 1; segment <= 8; ++segment) {
    ICustomDialog* const dialog = GetController().FindCustomDialog(MenuIds::SegmentLimitsDialog(segment));
    if (dialog) dialog->UpdateUI(kStoredValuesChanged, {});
  }
  if (segmentFDConfigView_) static_cast<CSegmentFDConfigDlg*>(segmentFDConfigView_)->RefreshValues();
}

void CEditModel::RefreshModifiedViews() const {
  RefreshEmbeddedDialogs();
  for (const auto& [viewId, view] : GetController().GetViews()) {
    for (IApplicationView* page : PagesOf(*view)) {
      if (page->IsActive() || page->GetStatusLevel() >= kLevelModified) RefreshViewData(page);
    }
  }
  GetController().RefreshViewState(GetController().GetActiveViewId());
}

}  // namespace Offline
