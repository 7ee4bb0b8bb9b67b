#pragma once

#include "platform/text/Text.h"

/// What the DTM tells its frame. Callable from any thread; a failure is logged and goes no further.
class IDTMNotification {
 public:
  virtual ~IDTMNotification() = default;

  /// Shows the user an error.
  virtual void SignalError(const Text& message) = 0;
  /// "show" false takes the progress off the screen.
  virtual void SignalProgress(const Text& title, std::uint16_t percent, bool show) = 0;
  /// Asks the frame to print the documentation of a function; with "check" only when the function can be printed now.
  virtual void SignalPrint(std::int32_t functionId, bool check) = 0;
  /// The function that the frame invoked under this id has ended.
  virtual void SignalFunctionFinished(const Text& invokeId, bool success) = 0;
};
