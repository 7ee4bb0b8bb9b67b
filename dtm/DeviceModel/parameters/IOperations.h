#pragma once

#include "platform/text/Text.h"

class IDeviceMethod;

/// Runs the device's methods, one at a time.
class IOperations {
 public:
  virtual ~IOperations() = default;

  virtual bool CallMethod(int methodId, const Text& argument) = 0;
  virtual bool CallMethodByName(const Text& methodName, const Text& argument) = 0;
  virtual bool CancelMethod() = 0;
  virtual bool IsIdle() const = 0;
  virtual bool IsMethodRunning() const = 0;
  /// Hands the user's answer to the running method.
  virtual bool OnMethodResponse(const Text& response) = 0;

  /// Null for an unknown method.
  virtual IDeviceMethod* GetMethod(int methodId) = 0;
  virtual IDeviceMethod* GetMethodByName(const Text& methodName) = 0;
};
