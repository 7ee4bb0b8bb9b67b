#pragma once

#include <optional>
#include <vector>

#include "dtm/FF/FFEnumTexts.h"

// What the documents between the DTM and its fieldbus device hold. System management (SM) finds and names devices on
// the segment; the fieldbus message specification (FMS) reaches the object dictionaries (OD) of a device's virtual
// field devices (VFD). Members that are set here may be left out of an initializer.

struct CDataLinkAddress {
  std::uint16_t linkId = 0;
  std::uint16_t nodeId = 0;
  std::uint16_t selector = 0;
};

struct CSmQueryPhysicalDevice {
  Text tag;
};

struct CSmQueryVFD {
  Text tag;  ///< of the physical device
  Text vfdTag;
};

/// Asks for a function block.
struct CSmQueryFB {
  Text tag;
  std::optional<std::uint32_t> elementId = {};
};

struct CSmReplyPhysicalDevice {
  Text deviceId;
};

struct CSmReplyVFD {
  std::uint32_t vfdRef = 0;
  std::int16_t versionOd = 0;
  std::vector<std::uint32_t> indexList = {};
  std::optional<bool> moreVcrl = {};
};

struct CSmReplyFB : CSmReplyVFD {
  std::uint32_t index = 0;  ///< of the function block in the OD
};

struct CSmIdentifyResponseEntry {
  Text tag;  ///< of the physical device
  Text deviceId;
};

struct CSmIdentifyResponse {
  Text communicationReference;
  std::vector<CSmIdentifyResponseEntry> entries = {};
};

/// How a system-management service was refused.
struct CSmStandardResponse {
  Text communicationReference;
  ESmResult reasonCode = ESmResult::Success;
  ESmService smService = ESmService::SmFindTagQuery;
};

struct CEnumeratorEntry {
  std::uint32_t index = 0;
  Text name;
  Text descriptor;
};

/// Why an FMS service failed.
struct CErrorInfo {
  struct Description {
    CEnumeratorEntry errorClass;
    CEnumeratorEntry errorCode;
  };

  std::int8_t errorClass = 0;
  std::int8_t errorCode = 0;
  std::optional<std::int16_t> additionalCode = {};
  Text additionalDescription;
  std::optional<Description> description = {};
};

struct CFmsServiceError {
  Text communicationReference;
  std::optional<std::uint32_t> index = {};  ///< of the OD, when the error belongs to an object there
  CErrorInfo errorInfo;
};

/// Opens an FMS connection.
struct CFmsInitiateRequest {
  EConnectOption connectOption = EConnectOption::VCRSelector;
  Text communicationReference;
  Text tag;  ///< of the physical device
  CDataLinkAddress dataLinkAddress;
  Text vfdTag;
  std::optional<std::int16_t> versionOdCalling = {};
  std::optional<std::uint16_t> profileNumberCalling = {};
  std::optional<bool> accessProtectionSupportedCalling = {};
  std::optional<Text> passwordAndAccessGroupsCalling = {};
};

struct CFmsInitiateResponse {
  Text communicationReference;  ///< of the new connection
  std::optional<std::int16_t> versionOd = {};
  std::optional<std::uint16_t> profileNumberCalled = {};
  std::optional<bool> accessProtectionSupportedCalled = {};
  std::optional<std::uint16_t> passwordAndAccessGroupsCalled = {};
};

struct CFmsInitiateError {
  Text communicationReference;
  CErrorInfo errorInfo;
  std::optional<std::uint8_t> maxFmsPduSendingCalled = {};
  std::optional<std::uint8_t> maxFmsPduReceivingCalled = {};
  Text fmsFeaturesSupported;
  Text communicationError = {};  ///< the whole answer, when the frame refused in place of the device
};
