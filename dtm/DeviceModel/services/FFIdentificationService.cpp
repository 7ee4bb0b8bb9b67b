#include "dtm/DeviceModel/services/FFIdentificationService.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/FF/FFH1AccessSynchron.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

CFFIdentificationService::Result CFFIdentificationService::Identify(Text* errorText) const {
  Result result = Result::NotExpected;
  Text reason;
  try {
    access_.KeepToLink({});
    DeviceIdentity actual{};
    if (ReadIdentity(actual, reason)) {
      if (actual == expected_) return Result::Expected;
      reason = ReportMismatch(actual);
    }
  } catch (...) {
    LogCaughtException();
    result = Result::NoAnswer;
    reason = GetText(u"CANNOT_CONNECT_TO_DEVICE");
  }
  if (errorText) *errorText = reason;
  return result;
}

/// False when the device refuses a value: the user is told, and the others are not read.
bool CFFIdentificationService::ReadIdentity(DeviceIdentity& identity, Text& errorText) const {
  // Behind the block's index, in this order.
  constexpr std::uint32_t kFirstValue = 10;
  constexpr const char16_t* kErrorKeys[] = {u"FF_IDENTITY_MANUFACTURER_ERROR", u"FF_IDENTITY_DEVICETYPE_ERROR",
                                            u"FF_IDENTITY_DEVICEREVISION_ERROR", u"FF_IDENTITY_DDREVISION_ERROR"};
  Text values[std::size(kErrorKeys)];
  for (std::uint32_t i = 0; i < std::size(kErrorKeys); ++i) {
    CFmsServiceError refusal;
    const bool isRead = access_.FMSRead(vfdTag_, resourceBlockIndex_ + kFirstValue + i, {}, values[i], refusal);
    if (i == 0) access_.KeepToLink(access_.GetLink());
    if (isRead) continue;
    errorText = GetText(kErrorKeys[i]);
    notification_.SignalError(errorText);
    return false;
  }
  identity = {.manufacturerId = CConversions::ToUInt32(values[0], 16),
              .deviceType = CConversions::ToUInt16(values[1], 16),
              .deviceRevision = CConversions::ToUInt8(values[2], 16),
              .ddRevision = CConversions::ToUInt8(values[3], 16)};
  return true;
}

Text CFFIdentificationService::ReportMismatch(const DeviceIdentity& actual) const {
  const auto describe = [&](const Text& pattern) {
    return Format(pattern, expected_.manufacturerId, expected_.deviceType, expected_.ddRevision,
                  expected_.deviceRevision, actual.manufacturerId, actual.deviceType, actual.ddRevision,
                  actual.deviceRevision);
  };
  services_.GetLogger().Log(
      IDeviceModelLogger::Severity::Error,
      describe(u"Device identity check failed.\n"
               u"Expected Manufacturer Id=%X, DevType=%X, DD Revision=%X, Device Revision=%X.\n"
               u"\t\t\t Actual Manufacturer Id=%X, Device Type=%X, DD Revision=%X, Device Revision=%X."),
      {});
  return describe(GetText(u"ERROR_MISMATCH_COMMAND_1"));
}
