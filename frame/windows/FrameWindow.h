#pragma once

#include <memory>

#include "frame/Frame.h"

namespace StandIn {

/// The frame as a person works with it: the DTM's functions, a tab for each open control, connection, transfers and
/// saving, with a device that lives. The thread needs a Gui::Application.
///
/// What the user asks for is only noted where it happens, which ends the thread's message loop, and is done outside of
/// it. So nothing is closed or released under a handler, a wait or an open question.
class FrameWindow {
 public:
  /// Opens the frame's project; connecting and opening the online control are its first commands. Raises RunError when
  /// the DTM does not start.
  explicit FrameWindow(Frame& frame);
  ~FrameWindow();

  /// Does what has been asked for. False when the user has ended the frame.
  bool RunCommands();
  /// Serves the user until then.
  void Run();

 private:
  class Shell;
  const std::unique_ptr<Shell> shell_;
};

}  // namespace StandIn
