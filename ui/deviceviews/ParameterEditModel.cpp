#include "ui/deviceviews/ParameterEditModel.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "ui/deviceviews/SegmentFDConfigDlgBase.h"
#include "ui/deviceviews/SetEventValue.h"
#include "ui/deviceviews/UserPlace.h"
#include "ui/framework/model/Areas.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/framework/util/SharedIcons.h"

void CParameterEditModel::ConnectParameters() {
  CDeviceEditModel::ConnectParameters();
  methodProxy_.Initialize(parameterAccess_);
  if (parameterAccess_) GetController().SetCustomControlFactory(&customControlFactory_);
}

void CParameterEditModel::SetupToolbar() const {
  using enum IToolbarArea::Kind;
  const struct {
    int action, icon;
    IToolbarArea::Kind kind;
    const char16_t* tooltipKey;
  } buttons[] = {
      {Actions::kNavigationTree, Icons::kNavigationTree, GetController().IsNavigationAreaHidden() ? Unchecked : Checked,
       u"TOOLBAR_SHOW_NAV_TREE"},
      {Actions::kPrint, Icons::kPrint, Push, u"TOOLBAR_PRINT_UI"},
      {Actions::kHome, Icons::kHome, Push, u"TOOLBAR_HOME"},
  };
  IToolbarArea& toolbar = GetController().GetToolbarArea();
  for (const auto& button : buttons) {
    toolbar.RemoveButton(button.action);
    toolbar.AddButton(button.action, CSharedIcons::GetIcon(button.icon), button.kind, GetText(button.tooltipKey));
  }
}

// -------------------------------------------------------------------------------------------------------------- events

bool CParameterEditModel::HandleEvent(CUIEventBase& event) {
  if (methodProxy_.HandleEvent(event)) return true;
  const bool handled = CDeviceEditModel::HandleEvent(event);
  const bool isHelp =
      event.GetKind() == EventKind::Action && static_cast<CActionEvent&>(event).GetActionId() == Actions::kHelp;
  if (handled && !isHelp && !isRebuilding_) RefreshAfter(event);
  return handled;
}

bool CParameterEditModel::OnSetEvent(CSetEvent& event) {
  return OnValueSet(event, event.IsValueValid() ? ValueOf(event) : std::nullopt);
}

bool CParameterEditModel::SetEngineeringValue(CSetEvent& event, std::int32_t parameterId, const Text& value) const {
  Text refusal;
  CheckResult(parameterAccess_->SetEngineeringValue(applicationCode_, parameterId, value, &refusal));
  if (!refusal.empty()) event.SetReply(refusal);
  return refusal.empty();
}

bool CParameterEditModel::OnAction(CActionEvent& event) {
  switch (event.GetActionId()) {
    case Actions::kNavigationTree:
      GetController().HideNavigationArea(event.GetActionState() != ActionState::Checked);
      break;
    case Actions::kHelp:
      ShowHelp(GetController().GetActiveViewId(), 0);
      break;
    case Actions::kHome:
      GetController().GetNavigationArea().SelectView(MenuIds::kOverview);
      break;
    default:
      methodProxy_.StartMethod(event.GetActionArgument());
  }
  return true;
}

void CParameterEditModel::ShowHelp(ViewId, std::uint32_t helpContextId) {
  constexpr std::int32_t kFirstPage = 1;
  const IApplicationView* const page = ShownPageOf(GetActiveView());
  if (helpContextId == 0 && page) helpContextId = page->GetHwnd().HelpId();
  SetItem(u"ShowHelp", helpContextId ? Variant::Whole(VT_UI4, helpContextId) : Variant::Whole(VT_INT, kFirstPage));
}

// --------------------------------------------------------------------------------------------------------------- views

bool CParameterEditModel::OnViewRequest(CViewRequestEvent& event) {
  if (const int segment = SegmentOf(event.GetViewId(), MenuIds::FieldDevices)) {
    BindSegmentFDConfigView(segment);
  } else {
    LoadView(event.GetViewId());
  }
  return true;
}

void CParameterEditModel::BindSegmentFDConfigView(int segment) {
  std::unique_ptr<IApplicationView> view;
  if (segmentFDConfigView_) {
    view = GetController().UnregisterView(segmentFDConfigView_->GetViewId());
  } else {
    auto created = CreateSegmentFDConfigView();
    segmentFDConfigView_ = created.get();
    view = std::move(created);
  }
  segmentFDConfigView_->SetViewId(MenuIds::FieldDevices(segment));
  GetController().RegisterView(MenuIds::FieldDevices(segment), std::move(view));
  segmentFDConfigView_->SetSegment(segment);
}

void CParameterEditModel::LoadView(ViewId viewId) const {
  if (!parameterAccess_) return;
  Text layout;
  CheckResult(parameterAccess_->GetViewLayoutDescription(progId_, applicationCode_, static_cast<std::int32_t>(viewId),
                                                         &layout));
  GetController().LoadLayoutDescription(layout);
}

bool CParameterEditModel::OnViewActivated(CViewActivatedEvent& event) {
  openViews_.OnViewActivated(event.GetViewId());
  openViews_.RecycleViews(GetController());
  return true;
}

Text CParameterEditModel::GetViewData(const Text& listOfControls) const {
  Text viewData;
  CheckResult(parameterAccess_->GetViewData(applicationCode_, listOfControls, &viewData));
  return viewData;
}

// ---------------------------------------------------------------------------------------------------------- rebuilding

void CParameterEditModel::ReloadLayoutDescription() const {
  if (!parameterAccess_) return;
  Text layout;
  CheckResult(parameterAccess_->GetLayoutDescription(progId_, applicationCode_, &layout));
  GetController().LoadLayoutDescription(layout);
  GetController().GetNavigationArea().ExpandAll();
}

bool CParameterEditModel::HasOldCaptions() const {
  Text layout;
  CheckResult(parameterAccess_->GetLayoutDescription(progId_, applicationCode_, &layout));
  const XmlDocument document = CGlobalUtilities::LoadXmlDocument(layout);
  const INavigationArea& navigation = GetController().GetNavigationArea();
  return document && std::ranges::any_of(document.SelectNodes(u"//Entry"), [&](const XmlNode& entry) {
           const ViewId viewId = CConversions::ToULongNoCheck(entry.GetAttribute(u"assignedApplicationViewId"));
           return navigation.GetTree().TextOf(navigation.FindItemByViewId(viewId)) != entry.GetAttribute(u"label");
         });
}

void CParameterEditModel::RebuildFrame() {
  Rebuild([this](const CUserPlace& place) {
    openViews_.RecycleViews(GetController());
    RefreshFrame();
    if (GetController().GetNavigationArea().FindItemByViewId(place.GetViewId()) != Gui::kNoItem) {
      ReloadView(place);
    } else {
      SelectRootView();
    }
  });
}

void CParameterEditModel::ReloadActiveView() {
  Rebuild([this](const CUserPlace& place) { ReloadView(place); });
}

void CParameterEditModel::Rebuild(const std::function<void(const CUserPlace&)>& steps) {
  const Gui::UpdateLock lock(GetController().GetFrameWindow());
  const CUserPlace place(GetController());
  try {
    const CAutoFlag rebuilding(isRebuilding_);
    steps(place);
  } catch (...) {
    LogCaughtException(progId_);
  }
  RefreshRebuiltView(place);
  place.RestoreScrollAndFocus();
}

void CParameterEditModel::ReloadView(const CUserPlace& place) const {
  // For the field devices the DTM describes a mere picture, which would take the place of the one view of them.
  if (!SegmentOf(place.GetViewId(), MenuIds::FieldDevices)) LoadView(place.GetViewId());
  place.RestoreTab();
  GetController().ActivateView(place.GetViewId());
}

void CParameterEditModel::SelectRootView() const {
  INavigationArea& navigation = GetController().GetNavigationArea();
  const TreeItemInfo* const root = navigation.FindItemByTag(u"RootItem");
  if (!root) return;
  const ViewId viewId = root->viewId;
  navigation.SelectView(viewId);
  if (GetController().GetActiveViewId() != viewId) GetController().ActivateView(viewId);  // it was selected already
}
