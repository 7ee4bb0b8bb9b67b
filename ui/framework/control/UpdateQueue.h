#pragma once

#include <deque>

#include "platform/windows/Window.h"

/// Keeps notifications, and other work that may change the views, from getting into a running event: the DTM's waits
/// serve the thread's calls and messages. Nothing is lost, and nothing overtakes.
class CUpdateQueue {
 public:
  /// The control is busy while one of these lives. They nest.
  class Busy {
   public:
    explicit Busy(CUpdateQueue& queue) : queue_(queue) { ++queue_.busy_; }
    ~Busy();
    Busy(const Busy&) = delete;
    Busy& operator=(const Busy&) = delete;

   private:
    CUpdateQueue& queue_;
  };

  /// The work runs from calls that are posted to the window.
  void Open(const Gui::Window& window) { window_ = window; }
  /// Drops what waits, and all that comes.
  void Close();

  bool IsOpen() const { return static_cast<bool>(window_); }
  bool IsBusy() const { return busy_ > 0; }
  bool IsEmpty() const { return waiting_.empty(); }
  void Post(Gui::Callback work);

 private:
  void Wake();
  void OnProcessUpdateQueue();

  Gui::Window window_;
  std::deque<Gui::Callback> waiting_;
  int busy_ = 0;
  bool isPosted_ = false;
};
