/*
 * Starts the device's methods by id or name and hands cancels and answers to the one that runs.
 * All of this turns on running_: CallMethod sets it while Execute runs on the calling thread, and
 * the other operations read it, possibly from other threads. A name is first turned into an id, so
 * both kinds of call share one lookup.
 */
#include "dtm/DeviceModel/methods/Operations.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/foundation/BaseException.h"
#include "platform/text/Format.h"

using enum IDeviceModelLogger::Severity;

bool COperations::CallMethod(int methodId, const Text& argument) {
  IDeviceMethod* method = GetMethod(methodId);
  if (!method) return true;
  IDeviceMethod* none = nullptr;
  // Test and claim are one atomic step, so of two simultaneous calls only one gets in. A method
  // that calls another from within its own Execute is stopped here too.
  if (!running_.compare_exchange_strong(none, method)) {
    if (argument.empty()) {
      services_.GetLogger().Log(Warning, u"Possible endless recursion in Method Layer. The Method is not executed!",
                                u"There is a method call while another method is running. This is probably an Action "
                                u"which is calling another action");
    } else {
      services_.GetLogger().Log(Error, u"Possible Corruption in Method Layer.",
                                u"There is a method call while another method is running. The Method is not executed!");
    }
    return true;
  }
  bool succeeded = true;
  try {
    method->Execute(argument);
  } catch (...) {
    LogCaughtException();
    succeeded = false;
  }
  // Reached after an exception as well, since the catch above swallows it. Otherwise all later
  // calls would be turned away.
  running_ = nullptr;
  return succeeded;
}

bool COperations::CallMethodByName(const Text& methodName, const Text& argument) {
  return CallMethod(GetMethodId(methodName), argument);
}

bool COperations::CancelMethod() {
  // Read once into a local, because running_ may become null between the test and the call.
  if (IDeviceMethod* method = running_) {
    method->Cancel();
    return true;
  }
  services_.GetLogger().Log(Warning, u"Corruption in Method Layer", u"There is a cancel but no method is running.");
  return false;
}

bool COperations::IsIdle() const {
  const IDeviceMethod* method = running_;
  return !method || !method->IsBusy();
}

bool COperations::OnMethodResponse(const Text& response) {
  if (IDeviceMethod* method = running_) {
    method->OnResponse(response);
    return true;
  }
  services_.GetLogger().Log(Error, u"There was a response for a method which is not running", response);
  return false;
}

IDeviceMethod* COperations::GetMethod(int methodId) {
  const auto found = methods_.find(methodId);
  if (found != methods_.end()) return found->second.get();
  services_.GetLogger().Log(Error, u"Access violation!", Format(u"Method with id %d does not exist", methodId));
  return nullptr;
}

IDeviceMethod* COperations::GetMethodByName(const Text& methodName) { return GetMethod(GetMethodId(methodName)); }

int COperations::GetMethodId(const Text& methodName) {
  return static_cast<int>(services_.GetNameLookup().GetIDForName(methodName));
}
