#include "ui/offline/EditModel.h"

#include "interfaces/EditSessionCommands.h"
#include "ui/deviceviews/UserPlace.h"
#include "ui/framework/model/Areas.h"
#include "ui/offline/ResourceDetailsDlg.h"
#include "ui/offline/SegmentLimitsDlg.h"

namespace Offline {

// ----------------------------------------------------------------------------------------------------------- the frame

void CEditModel::Start() {
  IUIController& controller = GetController();
  const Gui::UpdateLock lock(controller.GetFrameWindow());
  controller.SetViewChangingNotification(true);
  controller.SetNavigationAreaWidthRatio(kNavigationWidthRatio);
  ConnectParameters();
  CreateDialogs<CSegmentLimitsDlg, CResourceDetailsDlg>();
  if (parameterAccess_) {
    controller.GetNavigationArea().SetImageMode(INavigationArea::ImageMode::StatusLevels);
    RebuildFrame();
    ManageEditSession(EditSession::kOpen);
  }
  SetupToolbar();
  controller.RefreshViewState(controller.GetActiveViewId());
}

void CEditModel::Shutdown() {
  if (methodProxy_.IsActive()) methodProxy_.EndMethod();
  if (parameterAccess_) ManageEditSession(EditSession::kClose);
}

void CEditModel::RefreshFrame() {
  SetupActionArea();
  ShowDataSourceState();
  SetupIdentificationArea();
  ReloadLayoutDescription();
}

void CEditModel::SetupActionArea() const {
  constexpr struct {
    int action;
    const char16_t* labelKey;
  } kButtons[] = {
      {Actions::kOk, u"BUTTON_LABEL_OK"},
      {Actions::kCancel, u"BUTTON_LABEL_CANCEL"},
      {Actions::kApply, u"BUTTON_LABEL_APPLY"},
  };
  for (const auto& button : kButtons) SetActionButton(button.action, button.labelKey);
  GetController().GetActionArea().ShowHelpButton(true);
}

void CEditModel::ShowDataSourceState() const {
  using enum IStatusArea::DataSource;
  GetController().GetStatusArea().SetDataSourceState(GetController().IsWriteEnabled() ? DataSet : DataSetLocked);
}

void CEditModel::SetUserLevel(const Text& level) {
  CParameterEditModel::SetUserLevel(level);
  if (parameterAccess_) EnableActions();  // the first level comes before the start
}

void CEditModel::UpdateDataStatus(ViewId viewId) {
  if (IsRebuilding()) return;  // the new tree knows no levels yet
  CParameterEditModel::UpdateDataStatus(viewId);
  // The frame may have kept us open, and the user goes on.
  if (GetWorstLevel() >= kLevelModified || ShowsUnavailableValue()) isCloseConfirmed_ = false;
  EnableActions();
}

void CEditModel::EnableActions() const {
  const bool isFree = !isTransferRunning_;
  const bool canApply = isFree && GetWorstLevel() == kLevelModified && userLevel_ != u"observer";
  IActionArea& actions = GetController().GetActionArea();
  actions.EnableButton(Actions::kOk, canApply);
  actions.EnableButton(Actions::kCancel, isFree);
  actions.EnableButton(Actions::kApply, canApply);
  for (const int action : {Actions::kNavigationTree, Actions::kPrint, Actions::kHome}) {
    GetController().GetToolbarArea().EnableButton(action, isFree);
  }
}

bool CEditModel::ShowsUnavailableValue() const {
  return GetController().GetNavigationArea().GetWorstItemState() == kLevelNotAvailable;
}

StatusLevel CEditModel::GetWorstLevel() const {
  if (!ShowsUnavailableValue())
    return static_cast<StatusLevel>(GetController().GetNavigationArea().GetWorstItemState());
  // One stored limit that is no number must not hide what is pending on all the other pages.
  StatusLevel worst = kLevelNormal;
  for (const auto& [viewId, view] : GetController().GetViews()) {
    for (const IApplicationView* page : PagesOf(*view)) {
      if (page->GetStatusLevel() != kLevelNotAvailable) worst = std::max(worst, page->GetStatusLevel());
    }
  }
  return worst;
}

// ---------------------------------------------------------------------------------------------------- the edit session

std::optional<CEditModel::Decision> CEditModel::AskAboutModifications() const {
  switch (GetWorstLevel()) {
    case kLevelModified: {
      const EMessageAnswer answer =
          Ask(u"OFFLINE_UI_CLOSE_WITH_VALID_MODIFICATIONS", kButtonsYesNoCancel, kDefaultNo).value_or(kAnswerNo);
      return answer == kAnswerYes ? Decision::Apply : answer == kAnswerNo ? Decision::Discard : Decision::Stay;
    }
    case kLevelInvalid: {
      const auto answer =
          Ask(u"OFFLINE_UI_CLOSE_WITH_INVALID_AND_VALID_MODIFICATIONS", kButtonsOkCancel, kDefaultCancel);
      if (!answer) return std::nullopt;
      return answer == kAnswerOk ? Decision::Discard : Decision::Stay;
    }
    default:
      return std::nullopt;
  }
}

void CEditModel::ApplyModifications() {
  if (parameterAccess_) ManageEditSession(EditSession::kApply);
  areLabelsModified_ = false;
  RefreshModifiedViews();
}

void CEditModel::DiscardModifications() {
  if (parameterAccess_) ManageEditSession(EditSession::kDiscard);
  // The DTM does not tell of what a discard changes. The tree may be in the middle of a selection now.
  if (std::exchange(areLabelsModified_, false)) GetController().PostWork([this] { RebuildFrame(); });
  RefreshModifiedViews();
}

bool CEditModel::CanClose() {
  if (methodProxy_.IsActive()) {
    isCloseConfirmed_ = false;
    ShowMessage(kMessageInformation, u"OFFLINEUI_CANNOT_CLOSE_UI");
    return false;
  }
  if (isCloseConfirmed_) return true;
  // Such a value hides the others of its page; the DTM knows whether any is pending, and asks the user if so.
  if (ShowsUnavailableValue() && GetWorstLevel() < kLevelModified) ManageEditSession(EditSession::kAskToApply);
  const Decision decision = AskAboutModifications().value_or(Decision::Discard);
  if (decision == Decision::Stay) return false;
  ManageEditSession(decision == Decision::Apply ? EditSession::kApply : EditSession::kDiscard);
  return true;
}

bool CEditModel::OnViewChanging(CViewChangingEvent& event) {
  if (IsRebuilding()) return true;  // the user stays where he is
  const auto decision = AskAboutModifications();
  if (decision == Decision::Apply) ApplyModifications();
  if (decision == Decision::Discard) DiscardModifications();
  event.SetChangeAllowed(decision != Decision::Stay);
  return true;
}

bool CEditModel::OnAction(CActionEvent& event) {
  constexpr std::int32_t kOfflineFunction = 2;
  switch (event.GetActionId()) {
    case Actions::kOk:
      if (methodProxy_.IsActive()) {
        ShowMessage(kMessageInformation, u"OFFLINEUI_CANNOT_APPLY_CLOSE_UI");
      } else {
        ApplyModifications();
        RequestClose();
      }
      return true;
    case Actions::kApply:
      if (methodProxy_.IsActive()) {
        ShowMessage(kMessageInformation, u"OFFLINEUI_CANNOT_APPLY_DATA");
      } else {
        ApplyModifications();
      }
      return true;
    case Actions::kCancel:
      OnCancel();
      return true;
    case Actions::kPrint:
      SetItem(u"PrintRequest", Variant::Whole(VT_INT, kOfflineFunction));
      event.SetActionState(ActionState::Push);
      return true;
    default:
      return CParameterEditModel::OnAction(event);
  }
}

void CEditModel::OnCancel() {
  GetController().GetActionArea().EnableButton(Actions::kCancel, false);
  if (!CanClose()) return EnableActions();
  DiscardModifications();  // brings the views up to date, for a frame that keeps us open
  isCloseConfirmed_ = true;
  RequestClose();
}

}  // namespace Offline
