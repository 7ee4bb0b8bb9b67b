/*
 * Creates the DTM's controls, stacks them on one desk and takes them away again. Show looks for an
 * open control first and otherwise goes through Start, which creates it, puts it in front and only
 * then initialises it. Close asks the control before Remove takes it out; Clear does not take no
 * for an answer. controls_ keeps the order of opening, and front_ is the one that is visible, or
 * null.
 */
#include "frame/windows/ControlHost.h"

#include <algorithm>

#include "interfaces/DtmInterfaces.h"
#include "platform/com/Classes.h"
#include "platform/windows/Containers.h"

namespace StandIn {

ControlHost::ControlHost(Frame& frame, const Gui::Window& desk)
    : createControl([](const Text& progId) { return CreateInstance(progId); }), frame_(frame), desk_(desk) {
  frame_.host = this;
  desk_.OnSize([this] { Fit(); });
}

// The callback goes first, as Clear would otherwise call into an owner that is being destroyed.
// The desk's handler holds this object and must go too.
ControlHost::~ControlHost() {
  onChanged = nullptr;
  Clear();
  desk_.OnSize({});
  frame_.host = nullptr;
}

void ControlHost::LeaveField() const { Front().ClearFocus(Gui::FocusLoss::Left); }

bool ControlHost::Show(const Text& name) {
  if (front_ && front_->function.name == name) return true;
  // Remembered before LeaveField clears it; BringToFront gives it back when this control returns.
  if (front_) front_->focus = front_->window.FocusedWindow();
  LeaveField();
  if (const HostedPtr open = Find(name)) {
    BringToFront(open);
    return true;
  }
  for (const Function& function : ReadFunctions(frame_)) {
    if (function.hasControl && function.name == name) return Start(function);
  }
  throw RunError(2, u"the DTM has no function " + name);
}

bool ControlHost::Open(const Text& functionCall) try {
  const std::vector<Function> functions = ReadFunctions(frame_);
  const auto function = std::ranges::find(functions, CalledFunctionId(functionCall), &Function::id);
  return function != functions.end() && Show(function->name);
} catch (const RunError&) {  // it must not pass through the DTM
  return false;
}

// Asks the DTM for the name of the control, makes the object and embeds its window in the desk.
// The result is not in controls_ yet; Start puts it there.
ControlHost::HostedPtr ControlHost::Create(const Function& function) {
  Text progId;
  frame_.Call(u"GetActiveXProgId", &IDtmActiveXInformation::GetActiveXProgId, function.CallDocument(), &progId);
  if (progId.empty()) throw RunError(2, u"the DTM names no control for " + function.name);
  const auto hosted = std::make_shared<Hosted>();
  hosted->function = function;
  hosted->dtm = frame_.Dtm<IUnknown>();
  try {
    const ComPtr<IUnknown> object = createControl(progId);
    hosted->control = object.Query<IDtmActiveXControl>();
    hosted->embedded = object.Query<IEmbeddedControl>();
    // One interface drives the control and the other embeds its window, so an object that lacks
    // either is refused.
    if (!hosted->control || !hosted->embedded) throw ComError(E_NOINTERFACE);
    if (!desk_) {
      desk_ = ownDesk_ = Gui::Window(Gui::Panel::CreateTopLevel(u"VXM", kSize));
      desk_.OnSize([this] { Fit(); });
    }
    CheckResult(hosted->embedded->CreateIn(desk_));
    CheckResult(hosted->embedded->GetWindow(&hosted->window));
  } catch (const ComError& error) {
    // Erases nothing from controls_, but closes what was embedded, and destroys the host's own
    // desk if no other control is open.
    Remove(hosted);
    throw RunError(2, u"cannot create " + progId + u": " + error.ErrorMessage());
  }
  return hosted;
}

bool ControlHost::Start(const Function& function) {
  VARIANT_BOOL accepted = VARIANT_FALSE;
  frame_.Call(u"PrivateDialogEnabled", &IDtm::PrivateDialogEnabled, VARIANT_TRUE, &accepted);
  const HostedPtr hosted = Create(function);
  controls_.push_back(hosted);
  // Its start needs a window that is shown and has its size.
  Fit();
  BringToFront(hosted);
  // Set back, so that an Init that leaves it alone cannot pass for accepted by the answer to the
  // call before.
  accepted = VARIANT_FALSE;
  // While this is set, a Close that arrives from inside Init is refused and journalled as "stays
  // open".
  hosted->isCalled = true;
  const HRESULT result = hosted->control->Init(function.name, function.CallDocument(), hosted->dtm.Get(), &accepted);
  hosted->isCalled = false;
  // Both are needed: a call that succeeds may still decline.
  const bool isStarted = Succeeded(result) && accepted == VARIANT_TRUE;
  if (!isStarted) Remove(hosted);
  frame_.journal->Add(function.name + (isStarted ? u" opened" : u" does not open"));
  return isStarted;
}

bool ControlHost::Dismiss(const Text& name) {
  LeaveField();
  return Close(name);
}

// Stops at the first control that refuses. Those closed before it stay closed.
bool ControlHost::CloseAll() {
  LeaveField();  // before another control comes to the front, which would take the focus without a commit
  while (!controls_.empty()) {
    // The observe control drops its recordings without a question, so it waits until no other can refuse any more.
    const bool waits = controls_.size() > 1 && controls_.back()->function.name == u"observe";
    // With online and observe open, in this order, the index is 2 - 2 = 0, so online goes first;
    // then observe is alone and no longer waits.
    const HostedPtr next = controls_[controls_.size() - (waits ? 2 : 1)];
    BringToFront(next);  // the user sees what he may be asked about
    if (!Close(next->function.name)) return false;
  }
  return true;
}

bool ControlHost::Close(const Text& name) {
  const HostedPtr hosted = Find(name);
  if (!hosted) return false;
  VARIANT_BOOL agrees = VARIANT_FALSE;
  // A control that is already inside a call is not asked a second time; agrees stays false and it
  // remains open.
  if (!std::exchange(hosted->isCalled, true)) {
    if (Failed(hosted->control->PrepareToRelease(&agrees))) agrees = VARIANT_FALSE;
    hosted->isCalled = false;
  }
  if (agrees == VARIANT_TRUE) Remove(hosted);
  frame_.journal->Add(hosted->function.name + (agrees == VARIANT_TRUE ? u" closed" : u" stays open"));
  return agrees == VARIANT_TRUE;
}

void ControlHost::Clear() {
  while (!controls_.empty()) {
    const HostedPtr next = controls_.back();
    // Close has taken it out of controls_, so the loop gets shorter on either way.
    if (Close(next->function.name)) continue;
    // Else the DTM would wait for it at its own end, where it also gives back the data set.
    VARIANT_BOOL done = VARIANT_FALSE;
    const auto dtm = next->dtm.Query<IDTMBaseServices>();
    if (dtm) dtm->UnregisterActiveXControl(next->function.name, VARIANT_FALSE, &done);
    Remove(next);
  }
}

std::vector<Function> ControlHost::OpenFunctions() const {
  std::vector<Function> functions;
  for (const HostedPtr& hosted : controls_) functions.push_back(hosted->function);
  return functions;
}

ControlHost::HostedPtr ControlHost::Find(const Text& name) const {
  const auto found = std::ranges::find(controls_, name, [](const HostedPtr& hosted) { return hosted->function.name; });
  return found == controls_.end() ? nullptr : *found;
}

// The old window is hidden while front_ still names it. Null leaves nothing in front.
void ControlHost::BringToFront(const HostedPtr& hosted) {
  if (hosted == front_) return;
  Front().Show(false);
  front_ = hosted;
  if (hosted) {
    hosted->window.Show();
    hosted->focus.SetFocus();
  }
  if (onChanged) onChanged();
}

void ControlHost::Remove(const HostedPtr& hosted) {
  std::erase(controls_, hosted);
  if (hosted->embedded) hosted->embedded->Close();
  if (controls_.empty()) ownDesk_.Destroy();
  // The one opened last among the rest comes forward. BringToFront tells onChanged itself, hence
  // the return.
  if (hosted == front_) return BringToFront(controls_.empty() ? nullptr : controls_.back());
  if (onChanged) onChanged();
}

void ControlHost::Fit() const {
  const Gui::Size size = desk_.ClientSize();
  // Walks a copy, so a control that comes or goes while the windows are resized does not upset the
  // loop.
  for (const HostedPtr& hosted : std::vector(controls_)) hosted->window.SetRect({0, 0, size.width, size.height});
}

}  // namespace StandIn
