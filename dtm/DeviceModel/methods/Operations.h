#pragma once

#include <atomic>
#include <map>
#include <memory>

#include "dtm/DeviceModel/methods/IDeviceMethod.h"
#include "dtm/DeviceModel/parameters/IOperations.h"

class ICommonServices;

/// Holds the device's methods. A call while one is running is logged and otherwise ignored; so is an unknown method.
/// A method that throws is logged too, and its call returns false.
class COperations final : public IOperations {
 public:
  explicit COperations(ICommonServices& services) : services_(services) {}

  /// Add all methods before the first call.
  void AddMethod(int methodId, std::unique_ptr<IDeviceMethod> method) { methods_[methodId] = std::move(method); }

  bool CallMethod(int methodId, const Text& argument) override;
  /// Throws for a name that the name lookup does not know, as does GetMethodByName.
  bool CallMethodByName(const Text& methodName, const Text& argument) override;
  bool CancelMethod() override;
  bool IsIdle() const override;
  bool IsMethodRunning() const override { return running_ != nullptr; }
  bool OnMethodResponse(const Text& response) override;
  IDeviceMethod* GetMethod(int methodId) override;
  IDeviceMethod* GetMethodByName(const Text& methodName) override;

 private:
  int GetMethodId(const Text& methodName);

  ICommonServices& services_;
  std::map<int, std::unique_ptr<IDeviceMethod>> methods_;
  std::atomic<IDeviceMethod*> running_ = nullptr;
};
