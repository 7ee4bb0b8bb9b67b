/*
 * Keeps a list of open controls under a lock and carries notifications to them from whatever
 * thread raises them. The list holds a control's cookie in the interface table; a notification is
 * queued with that cookie, and the queue's thread has it delivered on the control's home thread.
 * The lock also guards the closing flag, but calls to the frame are made without it. Shutdown sets
 * the flag, drops the queue, asks for the closings and waits for the list to empty.
 */
#include "dtm/core/UIManager.h"

#include <algorithm>

#include "dtm/foundation/GIT.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "interfaces/Proxies.h"
#include "platform/text/Format.h"

CUIManager::CUIManager(IControlFrame& frame, std::uint32_t limit) : frame_(frame), limit_(limit) {
  notifications_.Start();
}

CUIManager::~CUIManager() {
  for (const Control& control : controls_) CGIT::Instance().Revoke(control.cookie);
}

void CUIManager::RegisterControl(const Text& progId, const Text& invokeId, const ComPtr<IUnknown>& control) {
  // Comes before the lock and the list, so that a throw here leaves no half-registered control
  // behind.
  const std::uint32_t cookie = control ? CGIT::Instance().RegisterInterface(control.Get()) : 0;
  {
    const CAutoLock lock(lock_);
    controls_.push_back({cookie, invokeId, progId});
    allClosed_.Reset();
  }
  frame_.SignalFunctionChanged();  // a function whose control is open is disabled
}

bool CUIManager::UnregisterControl(const Text& invokeId) {
  CAutoLock lock(lock_);
  const auto found = std::ranges::find_if(
      controls_, [&](const Control& control) { return CStringUtilities::IsEqual(control.invokeId, invokeId, true); });
  if (found == controls_.end()) return false;
  const Control control = std::move(*found);
  controls_.erase(found);
  if (controls_.empty()) allClosed_.Set();
  const bool isClosing = isClosing_;
  lock.Unlock();

  if (control.cookie != 0) {
    // The order matters: what is queued goes first, so that the pause has just the item in
    // progress to wait for, and the cookie is revoked before Resume lets the next item begin.
    notifications_.RemoveIf([&](const Notification& notification) { return notification.cookie == control.cookie; });
    notifications_.Pause(limit_);  // the control may be in the middle of a notification
    CGIT::Instance().Revoke(control.cookie);
    notifications_.Resume();
  }
  frame_.SignalApplicationClosed(control.invokeId);
  GetLogger().Log(5, {}, Here(), u"ActiveX is released");
  if (!isClosing) frame_.SignalFunctionChanged();
  return true;
}

bool CUIManager::HasControls() const {
  const CAutoLock lock(lock_);
  return !controls_.empty();
}

void CUIManager::CloseRequest(const Text& invokeId, ComPtr<IUnknown> owner) {
  // Moving the owner into a local releases it as soon as the frame's call returns, whenever the
  // dispatcher destroys the posted function itself.
  later_.Post([this, invokeId, owner = std::move(owner)]() mutable {
    const ComPtr<IUnknown> alive = std::move(owner);
    frame_.CloseActiveXRequest(invokeId);
  });
}

void CUIManager::Shutdown() {
  std::vector<Control> controls;
  {
    const CAutoLock lock(lock_);
    if (std::exchange(isClosing_, true)) return;
    // A copy, because closing a control can lead to UnregisterControl, which takes the lock and
    // erases from the list.
    controls = controls_;
  }
  notifications_.RemoveIf([](const Notification&) { return true; });
  if (controls.empty()) GetLogger().Log(5, {}, Here(), u"No ActiveX control is left open!");
  for (const Control& control : controls) frame_.CloseActiveXRequest(control.invokeId);
  // The event is set while the list is empty, so without controls this returns at once; otherwise
  // the pump lets controls unregister on this thread during the wait.
  Threading::WaitForSingleObjectWithMessagePump(allClosed_, limit_);
}

// Cookie 0 marks work that belongs to no control: Deliver runs it on the queue's own thread, after
// what was queued before it.
void CUIManager::WhenQuiet(std::function<void()> work) { notifications_.Add({0, std::move(work)}); }

void CUIManager::NotifyAll(std::int32_t kind, const Text& text) {
  const CAutoLock lock(lock_);
  if (isClosing_) return;
  for (const Control& control : controls_) Notify(control, kind, text);
}

void CUIManager::NotifyControl(const Text& progId, std::int32_t kind, const Text& text) {
  const CAutoLock lock(lock_);
  const auto control = std::ranges::find(controls_, progId, &Control::progId);
  if (!isClosing_ && control != controls_.end()) Notify(*control, kind, text);
}

void CUIManager::Notify(const Control& control, std::int32_t kind, const Text& text) {
  // Captures the cookie and not the control, whose entry may be erased before the delivery.
  const auto deliver = [cookie = control.cookie, kind, text] {
    const auto notified = CGIT::Instance().GetInterface<IUpdateUI>(cookie);
    if (notified) notified->UpdateUI(kind, text);
  };
  notifications_.Add({control.cookie, deliver});
}

void CUIManager::Deliver(const Notification& first) {
  if (first.cookie == 0) return first.deliver();
  // They come by the hundred, and to change threads costs more than most of them do. So those that are waiting go with
  // the first, but no more than leave the frame time for its user.
  constexpr int kMostAtOnce = 64;
  // With 100 waiting, the first call delivers 64, its own and 63 more, and the next call the other
  // 36. A pause or an item with cookie 0 ends the batch early.
  CGIT::Instance().CallAtHome(first.cookie, [&] {
    first.deliver();
    for (int count = 1; count < kMostAtOnce; ++count) {
      const auto next = notifications_.TakeNextIf([](const Notification& waiting) { return waiting.cookie != 0; });
      if (!next) break;
      next->deliver();
    }
  });
}

// For "A.B" and function 7, a control registered as "A.B" or as "A.B.7=FunctionId" counts.
bool CUIManager::HasControl(const Text& progId, std::int32_t functionId) const {
  // A ProgID that serves several functions is registered with the one that the control shows.
  const Text ofFunction = Format(u"%s.%d=FunctionId", progId, functionId);
  const CAutoLock lock(lock_);
  return std::ranges::any_of(
      controls_, [&](const Control& control) { return control.progId == progId || control.progId == ofFunction; });
}

bool CUIManager::RequestOpenControl(std::int32_t functionId) {
  return frame_.OpenActiveXRequest(
      Format(u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\""
             u" xmlns:func=\"x-schema:DTMFunctionsSchema.xml\" xmlns:appId=\"x-schema:FDTApplicationIdSchema.xml\""
             u" xmlns:ops=\"xschema:FDTOperationPhaseSchema.xml\">"
             u"<FDTFunctionCall func:functionId=\"%d\"/></FDT>",
             functionId));
}
