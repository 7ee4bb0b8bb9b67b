/*
 * Passes what the views raise on to the edit model, and notifications back out to the areas, the
 * model, the views and the custom dialogs. Views and dialogs are held in maps by id; a view that
 * is missing when it is activated is asked of the model. Event and notification paths hold a Busy,
 * so that posted work waits until the outermost one ends. A destroyed view or dialog leaves its
 * map and loses its window at once, but the object stays in a list until DeleteDestroyed, as one
 * of its handlers may still be on the stack.
 */
#include "ui/framework/control/UIController.h"

#include "dtm/foundation/BaseException.h"
#include "interfaces/UpdateKinds.h"
#include "ui/framework/model/EditModelBase.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/framework/views/LayoutDescriptionParser.h"

namespace {

template <typename T>
using Registry = std::map<ViewId, std::unique_ptr<T>>;

template <typename T>
T* Find(const Registry<T>& registry, ViewId id) {
  const auto found = registry.find(id);
  return found == registry.end() ? nullptr : found->second.get();
}

template <typename T>
std::unique_ptr<T> TakeOut(Registry<T>& registry, ViewId id) {
  auto entry = registry.extract(id);
  return entry ? std::move(entry.mapped()) : nullptr;
}

/// In the order of the ids. The work may register and close whatever it likes.
template <typename T, typename Work>
void ForEach(const Registry<T>& registry, Work work) {
  for (auto entry = registry.begin(); entry != registry.end();) {
    // Only the id is kept across the work, which may erase the entry. With 1, 3 and 5, if the work
    // on 3 closes 3 and registers 4, upper_bound(3) goes on with 4; a 2 registered then is not
    // visited.
    const ViewId id = entry->first;
    work(*entry->second);
    entry = registry.upper_bound(id);
  }
}

/// A user who has left a field did so before; what is still typed in one must not be sent by the deactivation.
void Deactivate(IApplicationView& view) {
  view.GetHwnd().ClearFocus(Gui::FocusLoss::Taken);
  view.OnDeactivate();
}

}  // namespace

bool CUIController::FireEvent(CUIEventBase& event) {
  const CUpdateQueue::Busy busy(queue_);
  return model_ && model_->HandleEvent(event);
}

void CUIController::RunAsEvent(const std::function<void()>& work) {
  const CUpdateQueue::Busy busy(queue_);
  work();
}

void CUIController::RequestHelp(ViewId viewId, std::uint32_t helpContextId) {
  if (model_) model_->ShowHelp(viewId, helpContextId);
}

void CUIController::UpdateUI(std::int32_t kind, const Text& text) {
  const CUpdateQueue::Busy busy(queue_);
  // Taken first, so that a listener that asks the controller for the user level or the state gets
  // the new one.
  if (kind == UpdateKind::kDtmInfo) TakeDtmInfo(text);

  const auto tell = [&](IInternalUpdateUI& listener) { listener.UpdateUI(kind, text); };
  tell(parts_->action);
  tell(parts_->identification);
  tell(parts_->status);
  tell(parts_->toolbar);
  if (model_) tell(*model_);
  if (updatesAllViews_) {
    ForEach(views_, tell);
  } else if (IApplicationView* view = FindView(activeViewId_)) {
    tell(*view);
  }
  ForEach(dialogs_, tell);
}

void CUIController::TakeDtmInfo(const Text& document) {
  if (document.starts_with(u"<DTMInfo isCommunicating=")) return;  // twice for each access, and with nothing else
  const XmlDocument info = CGlobalUtilities::LoadXmlDocument(document);
  // An attribute that is missing leaves its setting as it was.
  if (const Text flag = CGlobalUtilities::GetXmlValue(info, u"//@isPrivateDialogEnabled"); !flag.empty()) {
    isPrivateDialogEnabled_ = flag == u"1";
  }
  if (const Text level = CGlobalUtilities::GetXmlValue(info, u"//@userLevel"); !level.empty()) SetUserLevel(level);
  if (const Text state = CGlobalUtilities::GetXmlValue(info, u"//@state"); !state.empty()) {
    dtmState_ = CStatusArea::ConnectionStateFromName(state);
  }
}

void CUIController::LoadLayoutDescription(const Text& description) {
  if (GetFrameWindow()) CLayoutDescriptionParser(*this).Parse(description);
}

void CUIController::ActivateView(ViewId viewId) {
  const Gui::Splitter& splitter = parts_->splitter;
  if (!splitter) return;
  const CUpdateQueue::Busy busy(queue_);
  // An answer that brings a tree in place of the view selects an entry, and would so ask again without end.
  if (bool& isRequested = requestedViews_[viewId]; !isRequested && !FindView(viewId)) {
    // The reference stays good while nested requests add ids, as a std::map doesn't move its
    // entries.
    const CAutoFlag requested(isRequested);
    FireEvent(CViewRequestEvent(viewId));
  }
  IApplicationView* const view = FindView(viewId);
  if (!view) return;

  // Read only now, since the model's answer to the request may have changed the pane.
  const Gui::Window before = splitter.RightPane();
  if (IApplicationView* const shown = FindViewByWindow(before)) Deactivate(*shown);
  const Gui::Window window = view->GetHwnd();
  if (before != window) before.Show(false);
  if (!window) return;

  splitter.SetRightPane(window);
  window.Show();
  parts_->hook.Register(CDialogMessageHook::kView, window);
  activeViewId_ = viewId;
  view->OnActivate();
  // The member is sent, not the argument: OnActivate may itself have activated another view.
  FireEvent(CViewActivatedEvent(activeViewId_));
}

IApplicationView* CUIController::FindView(ViewId viewId) const { return Find(views_, viewId); }

IApplicationView* CUIController::FindViewByWindow(const Gui::Window& window) const {
  for (const auto& [id, view] : views_) {
    // An empty window must match nothing, or a view without a window would be taken for the shown
    // one.
    if (window && view->GetHwnd() == window) return view.get();
  }
  return nullptr;
}

void CUIController::UpdateView(ViewId viewId, const Text& controlData) {
  if (IApplicationView* const view = FindView(viewId)) view->UpdateData(controlData);
}

// False for a null view or a taken id. try_emplace doesn't move from its argument when the id is
// taken, so the caller still owns the view then.
bool CUIController::RegisterView(ViewId viewId, std::unique_ptr<IApplicationView>&& view) {
  return view && views_.try_emplace(viewId, std::move(view)).second;
}

std::unique_ptr<IApplicationView> CUIController::UnregisterView(ViewId viewId) { return TakeOut(views_, viewId); }

void CUIController::DestroyView(std::unique_ptr<IApplicationView> view) {
  if (!view) return;
  IApplicationView& doomed = *view;
  destroyed_.push_back(std::move(view));
  const CUpdateQueue::Busy busy(queue_);
  // Declared after the Busy and so released before it ends: what the window raises while it goes
  // still counts as part of the event.
  const Gui::Owned<Gui::Window> window = doomed.GetHwnd();
  try {
    if (doomed.IsActive()) Deactivate(doomed);
  } catch (...) {
    LogCaughtException();  // its dialogs must be saved all the same
  }
  doomed.DetachCustomDialogs();
}

void CUIController::DestroyAllViews() {
  while (!views_.empty()) CloseView(views_.begin()->first);
}

void CUIController::RefreshViewState(ViewId viewId) {
  parts_->navigation.UpdateItemState(viewId);
  if (model_) model_->UpdateDataStatus(viewId);
}

void CUIController::UpdateEditStatesOfAllViews() {
  ForEach(views_, [](IApplicationView& view) { view.UpdateEditStates(); });
}

bool CUIController::RegisterCustomDialog(ViewId id, std::unique_ptr<ICustomDialog>&& dialog) {
  return dialog && dialogs_.try_emplace(id, std::move(dialog)).second;
}

ICustomDialog* CUIController::FindCustomDialog(ViewId id) const { return Find(dialogs_, id); }

void CUIController::DestroyCustomDialog(ViewId id) {
  ICustomDialog* const dialog = FindCustomDialog(id);
  if (!dialog) return;
  // The pointer stays valid, as the list now owns the dialog.
  destroyed_.push_back(TakeOut(dialogs_, id));
  const CUpdateQueue::Busy busy(queue_);
  const Gui::Owned<Gui::Window> window = dialog->GetHwnd();
  window.ClearFocus(Gui::FocusLoss::Taken);
  if (dialog->IsActive()) dialog->Deactivate();
}

void CUIController::ReleaseAll() {
  // Closed first, so that no waiting work runs while the views go.
  queue_.Close();
  parts_->hook.Unregister(CDialogMessageHook::kView);
  while (!dialogs_.empty() || !views_.empty()) {
    try {
      // A dialog leaves its map before it is deactivated, so one that throws isn't met again and
      // the loop goes on.
      dialogs_.empty() ? CloseView(views_.begin()->first) : DestroyCustomDialog(dialogs_.begin()->first);
    } catch (...) {
      LogCaughtException();
    }
  }
  // Last, since a deactivation may still fire events that the model is to handle.
  model_ = nullptr;
}

void CUIController::HideArea(CFrameArea& area, bool hide) {
  area.SetVisible(!hide);
  parts_->LayOut();
}

void CUIController::HideNavigationArea(bool hide) {
  if (model_) parts_->splitter.ShowRightPaneAlone(hide);
}

bool CUIController::IsWriteAllowed() const { return !model_ || model_->IsWriteAllowed(); }

void CUIController::SetUserLevel(const Text& level) {
  // The new level is stored before the comparison, so the views see it when they refresh; the same
  // level again costs no refresh.
  if (std::exchange(userLevel_, level) != level) UpdateEditStatesOfAllViews();
}

std::int32_t CUIController::GetModelKind() const { return model_ ? model_->GetModelKind() : -1; }
