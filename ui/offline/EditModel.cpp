/*
 * Runs the offline user interface: it sets up the frame, holds an edit session open from Start to
 * Shutdown, and settles what becomes of pending edits when the user applies, cancels, changes the
 * view or closes. The questions yield a Decision, which CarryOut executes, while CanClose passes
 * it straight to the session. The level of the pending edits selects the question and enables the
 * buttons. isCloseConfirmed_ carries a settled cancel over to the next CanClose, so that the user
 * is not asked twice.
 */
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
  // Without parameter access there is neither a frame to build nor a session to open; the toolbar
  // and the view state are still set up.
  if (parameterAccess_) {
    controller.GetNavigationArea().SetImageMode(INavigationArea::ImageMode::StatusLevels);
    RebuildFrame();
    ManageEditSession(EditSession::kOpen);
  }
  SetupToolbar();
  controller.RefreshViewState(controller.GetActiveViewId());
}

void CEditModel::Shutdown() {
  // A running method is ended before the session it may depend on is closed.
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
  if (parameterAccess_) EnableActions(GetPendingEdits());  // the first level comes before the start
}

void CEditModel::UpdateDataStatus(ViewId viewId) {
  if (IsRebuilding()) return;  // the new tree knows no levels yet
  CParameterEditModel::UpdateDataStatus(viewId);
  const PendingEdits pending = GetPendingEdits();
  // Feeds the next GetPendingEdits, so what counts as unseen builds on the previous result.
  unseenEdits_ = pending.unseen;
  INavigationArea& navigation = GetController().GetNavigationArea();
  navigation.SetModifiedViews(pending.viewsOfUnseen);
  // A state worse than modified is left standing in the status area.
  if (!unseenEdits_.empty() && navigation.GetWorstItemState() <= kLevelModified) {
    GetController().GetStatusArea().SetDataStatus(IStatusArea::DataStatus::Modified);
  }
  // The frame may have kept us open, and the user goes on.
  if (pending.Exist()) isCloseConfirmed_ = false;
  EnableActions(pending);
}

void CEditModel::EnableActions(const PendingEdits& pending) const {
  const bool isFree = !isTransferRunning_;
  // The level must be exactly kLevelModified: invalid edits block OK and Apply just as having none
  // does. Cancel needs no more than the end of a transfer.
  const bool canApply = isFree && pending.level == kLevelModified && userLevel_ != u"observer";
  IActionArea& actions = GetController().GetActionArea();
  actions.EnableButton(Actions::kOk, canApply);
  actions.EnableButton(Actions::kCancel, isFree);
  actions.EnableButton(Actions::kApply, canApply);
  for (const int action : {Actions::kNavigationTree, Actions::kPrint, Actions::kHome}) {
    GetController().GetToolbarArea().EnableButton(action, isFree);
  }
}

// ---------------------------------------------------------------------------------------------------- the edit session

PendingEdits CEditModel::GetPendingEdits() const { return {GetItem(u"PendingEdits"), GetController(), unseenEdits_}; }

CEditModel::Decision CEditModel::AskToApply(const Text& key, EDefaultButton defaultButton) const {
  // A question that brings no answer counts as a no, and so discards. Anything but yes or no, such
  // as Cancel, means Stay.
  const EMessageAnswer answer = Ask(key, kButtonsYesNoCancel, defaultButton).value_or(kAnswerNo);
  return answer == kAnswerYes ? Decision::Apply : answer == kAnswerNo ? Decision::Discard : Decision::Stay;
}

std::optional<CEditModel::Decision> CEditModel::AskAboutModifications() const {
  switch (GetPendingEdits().level) {
    case kLevelModified:
      return AskToApply(u"OFFLINE_UI_CLOSE_WITH_VALID_MODIFICATIONS", kDefaultNo);
    // Invalid edits cannot be applied, so the choice is between discarding them and staying, with
    // staying as the default.
    case kLevelInvalid: {
      const auto answer =
          Ask(u"OFFLINE_UI_CLOSE_WITH_INVALID_AND_VALID_MODIFICATIONS", kButtonsOkCancel, kDefaultCancel);
      // No decision lets a view change go ahead, and CanClose treats it as a discard.
      if (!answer) return std::nullopt;
      return answer == kAnswerOk ? Decision::Discard : Decision::Stay;
    }
    default:
      return std::nullopt;
  }
}

void CEditModel::ApplyModifications() {
  if (parameterAccess_) ManageEditSession(EditSession::kApply);
  // The labels are now the applied ones, so a later discard has no reason to rebuild the frame for
  // them.
  areLabelsModified_ = false;
  RefreshModifiedViews();
}

void CEditModel::DiscardModifications() {
  if (parameterAccess_) ManageEditSession(EditSession::kDiscard);
  // The DTM does not tell of what a discard changes. The tree may be in the middle of a selection now.
  if (std::exchange(areLabelsModified_, false)) GetController().PostWork([this] { RebuildFrame(); });
  RefreshModifiedViews();
}

bool CEditModel::CarryOut(Decision decision) {
  if (decision == Decision::Apply) ApplyModifications();
  if (decision == Decision::Discard) DiscardModifications();
  // The result tells the caller whether it may go on, and is true after a discard as well as after
  // an apply.
  return decision != Decision::Stay;
}

bool CEditModel::CanClose() {
  if (methodProxy_.IsActive()) {
    // Withdraws an earlier confirmation, so the question comes again once the method has ended.
    isCloseConfirmed_ = false;
    ShowMessage(kMessageInformation, u"OFFLINEUI_CANNOT_CLOSE_UI");
    return false;
  }
  if (isCloseConfirmed_) return true;
  const Decision decision = AskAboutModifications().value_or(Decision::Discard);
  if (decision == Decision::Stay) return false;
  // Settles the session without refreshing the views; OnCancel does that afterwards.
  ManageEditSession(decision == Decision::Apply ? EditSession::kApply : EditSession::kDiscard);
  return true;
}

bool CEditModel::OnViewChanging(CViewChangingEvent& event) {
  if (IsRebuilding()) return true;  // the user stays where he is
  const auto decision = AskAboutModifications();
  // The edits are applied or discarded before the change is allowed. Stay refuses it and leaves
  // them pending.
  event.SetChangeAllowed(!decision || CarryOut(*decision));
  return true;
}

bool CEditModel::OnAction(CActionEvent& event) {
  constexpr std::int32_t kOfflineFunction = 2;
  switch (event.GetActionId()) {
    case Actions::kOk:
      if (methodProxy_.IsActive()) {
        ShowMessage(kMessageInformation, u"OFFLINEUI_CANNOT_APPLY_CLOSE_UI");
      } else if (OnApply()) {
        // Reached unless the user chose to stay. A no to the question about unseen edits discards
        // them and closes too.
        RequestClose();
      }
      return true;
    case Actions::kApply:
      if (methodProxy_.IsActive()) {
        ShowMessage(kMessageInformation, u"OFFLINEUI_CANNOT_APPLY_DATA");
      } else {
        OnApply();
      }
      return true;
    case Actions::kCancel:
      OnCancel();
      return true;
    case Actions::kPrint:
      // The request is stored before the action is pushed on, so it is there for whoever handles
      // the print.
      SetItem(u"PrintRequest", Variant::Whole(VT_INT, kOfflineFunction));
      event.SetActionState(ActionState::Push);
      return true;
    default:
      return CParameterEditModel::OnAction(event);
  }
}

bool CEditModel::OnApply() {
  // The user is asked only if some edits are in views he has not seen; otherwise they are applied
  // at once.
  if (GetPendingEdits().unseen.empty()) return CarryOut(Decision::Apply);
  return CarryOut(AskToApply(u"OFFLINE_UI_APPLY_UNSEEN_MODIFICATIONS", kDefaultYes));
}

void CEditModel::OnCancel() {
  // Keeps a second press out while the question is open. If the user stays, EnableActions sets the
  // buttons again from the pending edits.
  GetController().GetActionArea().EnableButton(Actions::kCancel, false);
  if (!CanClose()) return EnableActions(GetPendingEdits());
  DiscardModifications();  // brings the views up to date, for a frame that keeps us open
  // Set before the request, so a CanClose that follows agrees without a question. New edits
  // withdraw it in UpdateDataStatus.
  isCloseConfirmed_ = true;
  RequestClose();
}

}  // namespace Offline
