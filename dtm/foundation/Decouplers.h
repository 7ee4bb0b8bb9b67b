#pragma once

#include <functional>
#include <utility>

#include "platform/threads/Thread.h"

/// Runs work of the DTM on the frame's thread after the current call has returned to the frame. Lives on that thread;
/// what has not run when it goes is dropped.
class CMessageDecoupler {
 public:
  /// "onClosed" ends the DTM's life and may destroy the decoupler.
  explicit CMessageDecoupler(std::function<void()> onClosed) : onClosed_(std::move(onClosed)) {}

  /// From any thread. Work that comes behind the close request is dropped.
  void Post(std::function<void()> work) {
    dispatcher_.Post([this, work = std::move(work)] {
      if (onClosed_) work();
    });
  }
  /// From any thread; only the first one counts.
  void PostCloseRequest() {
    dispatcher_.Post([this] {
      if (const auto onClosed = std::exchange(onClosed_, nullptr)) onClosed();
    });
  }

 private:
  std::function<void()> onClosed_;  ///< empty once closed
  Dispatcher dispatcher_;
};
