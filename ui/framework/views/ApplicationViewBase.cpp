/*
 * Holds the controls of one scrolling view, keyed by control id, and passes the view's events on
 * to them. Activation attaches and places the controls, then activates their dialogs; deactivation
 * reverses just the last step. Data reaches the controls by tag, not by id. In the other
 * direction, UpdateStatus condenses their levels into summary_ and tells the controller when a
 * level has changed.
 */
#include "ui/framework/views/ApplicationViewBase.h"

#include <algorithm>
#include <unordered_map>

#include "dtm/foundation/Conversions.h"
#include "ui/framework/model/IUIController.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/framework/views/LayoutManagers.h"

CApplicationViewBase::CApplicationViewBase(IUIController& controller, const Gui::Window& parent, ViewId viewId)
    : controller_(controller), window_(Gui::ScrollView::Create(parent)), viewId_(viewId) {
  summary_.viewId = viewId;
  window_.Show(false);
  // The id is read when help is asked for, so one set later by SetViewId counts. The handler holds
  // a pointer to this view, which owns the window.
  window_.OnHelp([this](std::uint32_t helpId) { controller_.RequestHelp(viewId_, helpId); });
}

CApplicationViewBase::~CApplicationViewBase() = default;

// Controls added earlier are not handed to the new manager, so it has to be set before AddControl.
void CApplicationViewBase::SetLayoutManager(std::unique_ptr<ILayoutManager> manager) {
  layoutManager_ = std::move(manager);
}

void CApplicationViewBase::AddControl(std::unique_ptr<IFdtControl> control) {
  // A null control is ignored. One whose id is taken is destroyed on return, since the parameter
  // owns it.
  if (!control || controls_.contains(control->GetControlId())) return;
  IFdtControl& added = *control;
  controls_[added.GetControlId()] = std::move(control);
  if (layoutManager_) layoutManager_->AddItem(added);
  added.SetViewId(viewId_);
}

void CApplicationViewBase::OnActivate() {
  // The flag comes first: a view whose activation fails halfway is in sight, and must be deactivated.
  if (std::exchange(isActive_, true)) return;
  // Every control is attached and in its place before the first dialog is activated, which is why
  // there are two loops.
  for (const auto& [id, control] : controls_) {
    control->AttachToView(*this);
    control->UpdatePosition();
  }
  for (const auto& [id, control] : controls_) control->ActivateDialog();
}

void CApplicationViewBase::OnDeactivate() {
  if (!std::exchange(isActive_, false)) return;
  for (const auto& [id, control] : controls_) control->DeactivateDialog();
}

void CApplicationViewBase::DetachCustomDialogs() {
  for (const auto& [id, control] : controls_) control->SetOwnerWindow(controller_.GetFrameWindow());
}

Text CApplicationViewBase::GetListOfControls() const {
  const XmlDocument document = XmlDocument::Create();
  const XmlNode list = document.AppendChild(document.CreateElement(u"ListOfControls"));
  list.SetAttribute(u"id", CConversions::ToString(viewId_));
  for (const auto& [id, control] : controls_) {
    const XmlNode entry = list.AppendChild(document.CreateElement(u"Control"));
    entry.SetAttribute(u"tag", control->GetTag());
    entry.SetAttribute(u"showInstanceDatasetIcon", CConversions::ToString(control->GetShowInstanceDatasetIcon()));
  }
  return list.Xml();
}

void CApplicationViewBase::UpdateData(const Text& controlData) {
  const XmlDocument document = CGlobalUtilities::LoadXmlDocument(controlData);
  // Data that cannot be parsed leaves the controls as they are.
  if (!document) return;
  std::unordered_map<Text, XmlNode> byTag;
  // When a tag occurs more than once, the first element in the document counts.
  for (const XmlNode& data : document.SelectNodes(u"//ControlData")) byTag.try_emplace(data.GetAttribute(u"tag"), data);
  byTag.erase(Text());  // captions and placeholders have no tag, and no data
  // Controls that share a tag all get the same data, and those whose tag is absent are left alone.
  for (const auto& [id, control] : controls_) {
    if (const auto data = byTag.find(control->GetTag()); data != byTag.end()) control->UpdateData(data->second);
  }
}

bool CApplicationViewBase::HasControl(const Text& tag) const {
  return std::ranges::any_of(controls_, [&](const auto& entry) { return entry.second->GetTag() == tag; });
}

void CApplicationViewBase::UpdateEditStates() {
  for (const auto& [id, control] : controls_) control->UpdateEditState();
}

// The control id is not used: a summary needs all controls, since the one that was worst may have
// improved.
void CApplicationViewBase::UpdateStatus(std::uint32_t) {
  ViewSummarizedInfo worst{kLevelNormal, viewId_, {}};
  for (const auto& [id, control] : controls_) {
    // At equal levels the control with the lowest id gives the tag, because the map is sorted by
    // id and the comparison is strict.
    if (const StatusLevel level = control->GetStatusLevel(); level > worst.level) {
      worst.level = level;
      worst.tag = control->GetTag();
    }
    worst.inputLevel = std::max(worst.inputLevel, control->GetInputLevel());
  }
  if (worst.level > kLevelNotAvailable) worst.level = kLevelNormal;
  // Without a change in either level the controller is not called, so frequent updates cause no
  // needless refreshes.
  if (worst.level == summary_.level && worst.inputLevel == summary_.inputLevel) return;
  // Stored before the call, so that a controller that asks for GetSummarizedInfo during it gets
  // the new state.
  summary_ = worst;
  controller_.RefreshViewState(viewId_);
}
