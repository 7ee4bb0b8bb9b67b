#include "ui/deviceviews/MethodProxy.h"

#include <algorithm>

#include "ui/deviceviews/SetEventValue.h"
#include "ui/framework/model/Areas.h"
#include "ui/framework/util/GlobalUtilities.h"

namespace {

/// Every layout of the DTM brings it.
constexpr ViewId kEmptyView = 0;

}  // namespace

void CMethodProxy::EnterBusyState() {
  if (!IsActive()) Begin(State::Busy);
}

void CMethodProxy::StartMethod(const Text& methodId) {
  if (IsActive()) return;
  VARIANT_BOOL queued = VARIANT_FALSE;
  CheckResult(methodInteraction_->InvokeMethod(Controller().GetUiInstanceId(), methodId, &queued));
  if (queued != VARIANT_TRUE) return;
  Begin(State::Method);
  const IApplicationView* const view = Controller().FindView(savedViewId_);
  savedHelpId_ = view ? view->GetHwnd().HelpId() : 0;
  Controller().ActivateView(kEmptyView);
}

void CMethodProxy::EndMethod() {
  VARIANT_BOOL done = VARIANT_FALSE;
  CheckResult(methodInteraction_->CancelMethod({}, &done));
  state_ = State::Idle;
}

void CMethodProxy::Begin(State state) {
  state_ = state;
  savedViewId_ = Controller().GetActiveViewId();
  savedUserLevel_ = Controller().GetUserLevel();
  FreezeFrame(true);
}

void CMethodProxy::End() {
  std::optional<CAutoFlag> leaving;
  if (std::exchange(state_, State::Idle) == State::Busy) leaving.emplace(isLeavingBusyState_);
  SetUserLevel(savedUserLevel_);
  FreezeFrame(false);
  owner_.EnableToolbarButtons(true);
  // First back to the user's view: it is the one that a rebuild has to reload and to keep selected.
  ShowView(savedViewId_);
  if (const auto kind = pendingRefresh_.Take()) owner_.UpdateUI(*kind, {});
}

void CMethodProxy::FreezeFrame(bool freeze) const {
  Controller().GetNavigationArea().Enable(!freeze);
  Controller().GetActionArea().EnableAllButtons(!freeze);
  Controller().HideToolbarArea(freeze);
}

void CMethodProxy::SetUserLevel(const Text& level) const {
  Controller().SetUserLevel(level);
  Controller().UpdateEditStatesOfAllViews();  // the right to write also depends on whether a method runs
}

void CMethodProxy::ShowView(ViewId viewId) const {
  Controller().ActivateView(viewId);
  if (const IApplicationView* view = Controller().FindView(viewId)) view->GetHwnd().SetFocus();
}

void CMethodProxy::ShowMethodView(const Text& step) {
  methodDocument_ = CGlobalUtilities::LoadXmlDocument(step);
  CGlobalUtilities::SetXmlValue(methodDocument_, u"//@viewId", CConversions::ToString(kMethodViewId));
  const Text page = methodDocument_.Xml();
  SetUserLevel(u"PlanningEngineer");
  Controller().LoadLayoutDescription(page);
  if (const IApplicationView* view = Controller().FindView(kMethodViewId)) view->GetHwnd().SetHelpId(savedHelpId_);
  Controller().UpdateView(kMethodViewId, page);
  ShowView(kMethodViewId);
}

void CMethodProxy::SetOkEnabled(bool enabled) const {
  Controller().UpdateView(kMethodViewId,
                          enabled ? u"<ControlData tag='ok' enabled='1'/>" : u"<ControlData tag='ok' enabled='0'/>");
}

bool CMethodProxy::UpdateUI(std::int32_t kind, const Text& text) {
  switch (kind) {
    case UpdateKind::kParameterChanged:
      return IsActive();
    case UpdateKind::kEditActionStarted:
      if (state_ == State::Busy) ShowMethodView(text);
      return true;
    case UpdateKind::kEditActionEnded:
      if (state_ == State::Busy) End();
      return true;
    case UpdateKind::kMethodStep:
      if (IsActive()) ShowMethodView(text);
      return true;
    case UpdateKind::kMethodEnded:
      if (state_ == State::Method) End();
      return true;
    default:
      return IsActive() && pendingRefresh_.Hold(kind);
  }
}

bool CMethodProxy::HandleEvent(CUIEventBase& event) {
  if (Controller().GetActiveViewId() != kMethodViewId) return false;
  switch (event.GetKind()) {
    case EventKind::ViewActivated:
      return static_cast<CViewActivatedEvent&>(event).GetViewId() == kMethodViewId;
    case EventKind::Action:
      return Respond(static_cast<CActionEvent&>(event));
    case EventKind::TextDataSet:
      if (!static_cast<CSetEvent&>(event).IsValueValid()) return true;
      [[fallthrough]];
    case EventKind::ComboBoxSet:
    case EventKind::BitEnumSet:
    case EventKind::GenericSet: {
      const auto& entry = static_cast<CSetEvent&>(event);
      const std::optional<Text> value = ValueOf(entry);
      if (value) ApplyValue(entry.GetTag(), *value);
      return value.has_value();
    }
    default:
      return false;
  }
}

void CMethodProxy::ApplyValue(const Text& tag, const Text& value) const {
  for (const XmlNode& entry : methodDocument_.SelectNodes(u"//Value")) {
    if (entry.GetAttribute(u"tag") == tag && CGlobalUtilities::SetXmlValue(entry, u"./@value", value)) return;
  }
}

bool CMethodProxy::Respond(const CActionEvent& click) const {
  using namespace Actions;
  constexpr std::int32_t kOfTheFrame[] = {kNavigationTree, kPrint, kOk, kCancel, kApply};
  if (std::ranges::count(kOfTheFrame, click.GetActionId()) > 0) return false;
  SetUserLevel(u"observer");  // no second click before the next step
  CGlobalUtilities::SetXmlValue(methodDocument_, u"//@clicked", click.GetActionArgument());
  VARIANT_BOOL done = VARIANT_FALSE;
  CheckResult(methodInteraction_->SetMethodResponse(methodDocument_.Xml(), &done));
  return true;
}
