#pragma once

#include <functional>
#include <utility>

#include "dtm/foundation/BaseException.h"
#include "platform/threads/Thread.h"

/// Runs work of the DTM on the frame's thread after the current call has returned to the frame. Lives on that thread;
/// what has not run when it goes is dropped. A failure of the work is logged: it must not reach the frame's loop.
class CMessageDecoupler {
 public:
  /// "onClosed" ends the DTM's life and may destroy the decoupler.
  explicit CMessageDecoupler(std::function<void()> onClosed) : onClosed_(std::move(onClosed)) {}

  /// From any thread. Work that comes behind the close request is dropped.
  void Post(std::function<void()> work) {
    dispatcher_.Post([this, work = std::move(work)] {
      if (onClosed_) Run(work);
    });
  }
  /// From any thread; only the first one counts.
  void PostCloseRequest() {
    dispatcher_.Post([this] {
      if (const auto onClosed = std::exchange(onClosed_, nullptr)) Run(onClosed);
    });
  }

 private:
  static void Run(const std::function<void()>& work) {
    try {
      work();
    } catch (...) {
      LogCaughtException();
    }
  }

  std::function<void()> onClosed_;  ///< empty once closed
  Dispatcher dispatcher_;
};
