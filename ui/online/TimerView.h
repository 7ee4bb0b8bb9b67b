#pragma once

#include "ui/framework/model/IUIController.h"
#include "ui/framework/views/ApplicationViewBase.h"

namespace Online {

/// A view that is never shown: its window carries the timers of the edit model.
class CTimerView final : public CApplicationViewBase {
 public:
  enum Timer { kCyclicRefreshTimer = 10, kStatusMessageTimer = 11, kNamurStatusTimer = 12 };

  CTimerView(IUIController& controller, std::function<void(Timer)> onTimer)
      : CApplicationViewBase(controller, controller.GetFrameWindow()), onTimer_(std::move(onTimer)) {}

  /// One that runs starts anew.
  void StartTimer(std::uint32_t milliseconds, Timer timer) const {
    window_.SetTimer(timer, milliseconds, [this, timer] { onTimer_(timer); });
  }
  void StopTimer(Timer timer) const { window_.KillTimer(timer); }
  /// No timer ticks or starts any more.
  void StopForGood() const { window_.Destroy(); }

 private:
  const std::function<void(Timer)> onTimer_;
};

}  // namespace Online
