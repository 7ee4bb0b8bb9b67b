#pragma once

#include <functional>

#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/Threading.h"

/// Shows progress to the user while work goes on whose end nobody can foresee. The reports come from a thread of its
/// own and begin with 0 percent; the last one says 100 and takes the progress off the screen. For use by one thread.
class CProgressTicker {
 public:
  explicit CProgressTicker(IDTMNotification* notification, bool show = true)
      : notification_(notification), show_(show) {}
  ~CProgressTicker() { StopProgress(); }

  /// Adds "step" percent every "interval" milliseconds and begins again after 100, until it is stopped. False when a
  /// run is going on, which stays as it is, or when there is no thread for it.
  bool RunProgress(std::uint32_t interval, std::uint16_t step, const Text& title);
  /// Follows the time up to "duration" milliseconds, then calls "onFinished" and ends.
  bool RunTimedProgress(std::uint32_t interval, std::uint32_t duration, const Text& title,
                        std::function<void()> onFinished = {});
  /// Returns after the last report. Serves calls meanwhile, as the report may be one to the calling thread.
  void StopProgress();

 private:
  using Report = std::function<void(int percent)>;
  bool Run(const Text& title, std::function<void(const Report&)> loop);

  IDTMNotification* const notification_;
  const bool show_;
  Threading::CEvent stop_{true};
  Threading::ThreadInfo thread_;
};
