#pragma once

#include <vector>

#include "dtm/core/WorkerQueue.h"
#include "dtm/foundation/IUIManager.h"
#include "platform/com/Object.h"

/// What the registry of open controls asks of the frame, on any thread. A failure is logged.
class IControlFrame {
 public:
  virtual ~IControlFrame() = default;

  /// The function is named by a function-call document.
  virtual bool OpenActiveXRequest(const Text& functionCall) = 0;
  virtual void CloseActiveXRequest(const Text& invokeId) = 0;
  virtual void SignalFunctionChanged() = 0;
  virtual void SignalApplicationClosed(const Text& invokeId) = 0;
};

/// The registry of open controls. Lives on the frame's thread, as the controls do; what IUIManager offers may be called
/// from any thread.
class CUIManager final : public IUIManager {
 public:
  /// The limit, in milliseconds, is for the controls: to return from a notification, and to close at the end.
  explicit CUIManager(IControlFrame& frame, std::uint32_t limit = 100);
  /// Lets go of the controls that never unregistered.
  ~CUIManager() override;

  /// The control is notified from now on, if it offers IUpdateUI. The frame gave the invoke id when it opened it.
  /// Throws when the control cannot be reached from other threads, and then does not register it.
  void RegisterControl(const Text& progId, const Text& invokeId, const ComPtr<IUnknown>& control);
  /// False when no control is registered under the invoke id, in whatever letter case.
  bool UnregisterControl(const Text& invokeId);
  bool HasControls() const;
  /// Has the frame close a control, after the current call has returned to the frame.
  /// The owner lives until that call has returned: the frame may end it there.
  void CloseRequest(const Text& invokeId, ComPtr<IUnknown> owner = {});
  /// Ends all notifications and has the frame close all controls; some may unregister later. Only the first call
  /// counts.
  void Shutdown();
  /// Runs the work, on another thread, when no control is being notified any more: until then one may have the frame's
  /// thread, and this object has to stay. For the time after Shutdown.
  void WhenQuiet(std::function<void()> work);

  void NotifyAll(std::int32_t kind, const Text& text) override;
  void NotifyControl(const Text& progId, std::int32_t kind, const Text& text) override;
  bool HasControl(const Text& progId, std::int32_t functionId) const override;
  bool RequestOpenControl(std::int32_t functionId) override;

 private:
  struct Control {
    std::uint32_t cookie;  ///< in the interface table, which alone keeps the control; 0 for a missing one
    Text invokeId;
    Text progId;
  };
  struct Notification {
    std::uint32_t cookie;
    std::function<void()> deliver;
  };
  void Notify(const Control& control, std::int32_t kind, const Text& text);
  void Deliver(const Notification& first);

  IControlFrame& frame_;
  const std::uint32_t limit_;
  Dispatcher later_;
  Threading::CEvent allClosed_{true, true};

  mutable Threading::CCriticalSection lock_;  // guards the two that follow, and the order of the notifications
  std::vector<Control> controls_;
  bool isClosing_ = false;

  Threading::CWorkerQueue<Notification> notifications_{[this](const Notification& next) { Deliver(next); }};
};
