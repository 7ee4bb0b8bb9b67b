#pragma once

#include "dtm/DeviceModel/IDeviceTables.h"

class CFFH1AccessSynchron;
class ICommonServices;
class IDTMNotification;

/// Tells whether the connected device is one that the DTM was made for, before anybody reads from it or writes to it.
/// Callable from any thread.
class CFFIdentificationService {
 public:
  /// The index is that of the device's resource block, in the VFD of that tag.
  CFFIdentificationService(CFFH1AccessSynchron& access, IDTMNotification& notification, ICommonServices& services,
                           const Text& vfdTag, std::uint16_t resourceBlockIndex, const DeviceIdentity& expected)
      : access_(access),
        notification_(notification),
        services_(services),
        vfdTag_(vfdTag),
        resourceBlockIndex_(resourceBlockIndex),
        expected_(expected) {}

  enum class Result { Expected, NotExpected, NoAnswer };

  /// Never throws. When it is another device, or cannot be asked, the error text tells the user why.
  /// The answer holds for one link, so the access keeps to that from here on.
  Result Identify(Text* errorText = nullptr) const;
  bool IsExpectedDeviceTypeConnected(Text* errorText = nullptr) const {
    return Identify(errorText) == Result::Expected;
  }

 private:
  bool ReadIdentity(DeviceIdentity& identity, Text& errorText) const;
  Text ReportMismatch(const DeviceIdentity& actual) const;

  CFFH1AccessSynchron& access_;
  IDTMNotification& notification_;
  ICommonServices& services_;
  const Text vfdTag_;
  const std::uint16_t resourceBlockIndex_;
  const DeviceIdentity expected_;
};
