#include "dtm/foundation/ProgressTicker.h"

#include <algorithm>
#include <chrono>

#include "dtm/foundation/BaseException.h"
#include "platform/text/Format.h"

bool CProgressTicker::RunProgress(std::uint32_t interval, std::uint16_t step, const Text& title) {
  if (step > 100) throw CBaseException(Here(), 551, Format(u"dwPercentStep=%u", step));
  return Run(title, [=, this](const Report& report) {
    for (int percent = 0; WaitForAny({&stop_}, interval) == WAIT_TIMEOUT; percent %= 100) {
      percent = std::min(percent + step, 100);
      report(percent);
    }
  });
}

bool CProgressTicker::RunTimedProgress(std::uint32_t interval, std::uint32_t duration, const Text& title,
                                       std::function<void()> onFinished) {
  return Run(title, [=, this](const Report& report) {
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    std::uint32_t elapsed = 0;
    while (WaitForAny({&stop_}, std::min(duration - elapsed, interval)) == WAIT_TIMEOUT) {
      elapsed = static_cast<std::uint32_t>((Clock::now() - start) / std::chrono::milliseconds(1));
      if (elapsed >= duration) {
        if (onFinished) onFinished();
        return;
      }
      report(static_cast<int>(100.0 * elapsed / duration + 0.5));
    }
  });
}

bool CProgressTicker::Run(const Text& title, std::function<void(const Report&)> loop) {
  if (WaitForAny({&thread_.Ended()}, 0) == WAIT_TIMEOUT) return false;
  stop_.Reset();
  thread_ = Threading::CThreadRunner::Run([=, this] {
    const Report report = [&](int percent) {
      notification_->SignalProgress(title, static_cast<std::uint16_t>(percent), show_);
    };
    report(0);
    loop(report);
    notification_->SignalProgress(title, 100, false);
  });
  return thread_.IsValid();
}

void CProgressTicker::StopProgress() {
  stop_.Set();
  WaitForAny({&thread_.Ended()}, INFINITE, Serve::Calls);
  thread_.Close();
}
