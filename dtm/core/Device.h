#pragma once

#include "dtm/DeviceModel/businfo/FFBusInfoBuilder.h"
#include "dtm/DeviceModel/businfo/FFMIBCache.h"
#include "dtm/DeviceModel/services/DocumentationService.h"
#include "dtm/FF/CffExtractor.h"
#include "dtm/core/DeviceWorker.h"

/// Ids of the functions that the frame offers its user.
enum EDtmFunction : std::int32_t {
  kOfflineFunction = 2,
  kOnlineFunction = 3,
  kAboutFunction = 10,
  kObserveFunction = 11,
};

/// All that the DTM has for its device, once it knows the type of it. Unless the parts say something else, only the
/// frame's thread uses this.
struct CDevice {
  /// Throws when the capabilities file does not tell all that is needed to reach the device.
  CDevice(CDTMBase& dtm, const Text& capabilitiesPath, const IDeviceTables& tables, bool dispatchMessages);
  CDevice(const CDevice&) = delete;
  CDevice& operator=(const CDevice&) = delete;
  /// Ends the work that is left, which may serve calls.
  ~CDevice() { worker.PrepareToRelease(); }

  CDTMBase& dtm;
  const CCffExtractor capabilities;
  CCommunicationProvider provider{dtm.status, dtm.frame};
  CFFH1AccessSynchron access{provider};
  CDeviceModel model;
  CFFMIBCache managementInformation{model.GetCommonServices(), model.GetCommunicationService()};
  CFFBusInfoBuilder busInformation;
  bool isBusInformationRead = false;  ///< from the device, as a whole
  /// The online values that the user has typed, until their write is asked for: a read may bring back the old ones.
  std::map<ParameterId, std::vector<std::uint8_t>> typedValues;
  CDocumentationService documentation;
  CDeviceWorker worker{dtm, model, provider, access};
};
