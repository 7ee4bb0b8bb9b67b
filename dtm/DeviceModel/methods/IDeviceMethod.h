#pragma once

#include "platform/text/Text.h"

/// How controls show a method. The texts are keys, empty for what it lacks.
struct CMethodOptions {
  Text label = {};
  Text help = {};
  bool isButton = false;  ///< whether a view may have a button for it
  Text buttonText = {};
  Text iconPath = {};
};

/// A procedure of the device that a user or a parameter starts. Execute runs it to its end; the other operations may be
/// called from other threads meanwhile, and shortly after.
class IDeviceMethod {
 public:
  virtual ~IDeviceMethod() = default;

  virtual void Execute(const Text& argument) = 0;
  virtual void Cancel() = 0;
  /// Takes the user's answer.
  virtual void OnResponse(const Text& response) = 0;
  /// Whether it keeps others from running.
  virtual bool IsBusy() const = 0;

  virtual CMethodOptions GetOptions() const { return {}; }
};
