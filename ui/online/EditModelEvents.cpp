/*
 * Answers what the user does: the buttons he presses and the values he sets. A value goes from
 * OnValueSet to ApplyValue, which gives it to the edit session if it belongs to the instance data
 * set, and otherwise sets it in the DTM and queues a write and a read-back. RefreshAfter then
 * chooses by the kind of event, and by whether it has a reply, if the active view is loaded anew.
 */
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "interfaces/EditSessionCommands.h"
#include "platform/xml/TextWriter.h"
#include "ui/framework/model/Areas.h"
#include "ui/online/DeviceRequests.h"
#include "ui/online/EditModel.h"

namespace Online {

bool CEditModel::OnAction(CActionEvent& event) {
  switch (event.GetActionId()) {
    case Actions::kClose:
      OnClose();
      return true;
    case Actions::kPrint:
      GetController().PostWork([this] { PrintRequest(); });
      event.SetActionState(ActionState::Push);
      return true;
    case Actions::kHome:
      // It refreshes the overview also when that is shown already.
      if (GetController().GetActiveViewId() == MenuIds::kOverview) UpdateActiveView(Fields::AsDescribed);
      [[fallthrough]];
    default:
      return CParameterEditModel::OnAction(event);
  }
}

void CEditModel::OnClose() const {
  GetController().GetActionArea().EnableButton(Actions::kClose, false);
  if (!methodProxy_.IsActive() || Ask(u"ONLINEUI_CANNOT_CLOSE_UI", kButtonsYesNo, kDefaultNo) == kAnswerYes) {
    RequestClose();
  }
}

void CEditModel::PrintRequest() const {
  constexpr std::int32_t kOnlineFunction = 3;
  SetItem(u"PrintRequest", Variant::Whole(VT_INT, kOnlineFunction));
}

// Bit enumerations and generic sets count as handled even without a value, without parameter
// access or after an exception. The other kinds report false in these cases.
bool CEditModel::OnValueSet(CSetEvent& event, const std::optional<Text>& value) {
  const EventKind kind = event.GetKind();
  const bool isAlwaysHandled = kind == EventKind::BitEnumSet || kind == EventKind::GenericSet;
  if (!value || !parameterAccess_) return isAlwaysHandled;
  try {
    ApplyValue(event, *value);
  } catch (...) {
    LogCaughtException(progId_);
    return isAlwaysHandled;
  }
  // An option set for the instance data set reports false although its value has been applied.
  return kind != EventKind::OptionSet || !event.GetShowInstanceDatasetIcon();
}

void CEditModel::ApplyValue(CSetEvent& event, const Text& value) {
  // Text data carry a signed number in their tag, the others an unsigned one. The casts keep the
  // bits: 4294967295 becomes -1 here and 4294967295 again for the request.
  const auto id = event.GetKind() == EventKind::TextDataSet
                      ? CConversions::ToLong(event.GetTag())
                      : static_cast<std::int32_t>(CConversions::ToUInt32(event.GetTag()));
  if (event.GetShowInstanceDatasetIcon()) {
    XmlTextWriter command;
    command.BeginElement(u"ApplyData")
        .Attribute(u"parameterId", CConversions::ToString(static_cast<std::uint32_t>(id)))
        .Attribute(u"newValue", value)
        .EndElement();
    ManageEditSession(EditSession::kApplyData, command.GetXml());
    return;
  }
  // On false nothing has been queued yet, so neither a write nor a read-back follows.
  if (!SetEngineeringValue(event, id, value)) return;
  RequestWrite(GetDialogSite(), static_cast<std::uint32_t>(id));
  // A running method starts no further action. The read-back is queued after this step in either
  // case, and so stays behind the write.
  if (!methodProxy_.IsActive() && ManageEditSession(EditSession::kPostEditAction, event.GetTag())) {
    methodProxy_.EnterBusyState();
  }
  RequestReadBack(GetDialogSite(), static_cast<std::uint32_t>(id));
}

void CEditModel::RefreshAfter(const CUIEventBase& event) {
  switch (event.GetKind()) {
    case EventKind::ViewActivated:
      return UpdateActiveView(Fields::LockedUntilRead);
    case EventKind::ViewRequest:
      return;  // its activation follows
    case EventKind::Action:
      return;  // none changes a value, and those that show another view have activated it
    default:
      // A refused value stays on show, with the reason. The other fields stay free: the user is on his way to the next.
      if (!event.HasReply()) UpdateActiveView(Fields::AsDescribed);
  }
}

}  // namespace Online
