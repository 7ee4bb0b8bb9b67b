#pragma once

#include "dtm/DeviceModel/CommonServices.h"
#include "dtm/DeviceModel/communication/FFCommunicationService.h"
#include "dtm/DeviceModel/communication/FFViewService.h"
#include "dtm/DeviceModel/methods/Operations.h"
#include "dtm/DeviceModel/services/DownloadService.h"
#include "dtm/DeviceModel/services/ExportService.h"
#include "dtm/DeviceModel/services/FFIdentificationService.h"
#include "dtm/DeviceModel/services/ObserveService.h"
#include "dtm/DeviceModel/services/OnlineConsistencyService.h"
#include "dtm/DeviceModel/services/PersistenceService.h"
#include "dtm/DeviceModel/services/UploadService.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/DeviceModel/ui/UIService.h"

class CCffExtractor;

/// What the device model uses of the DTM that it belongs to. All of it must live longer.
struct CBaseLibraryInterfaces {
  IDTMNotification& notification;
  IUIManager& controls;
  IContainerServices& containerServices;
  IDTMStatus& status;
  IPersistenceManager& dataSet;
  CFFH1AccessSynchron& access;
};

/// The DTM's picture of its device: the data set, the values as they are in the device, and the services that work on
/// them. It stands whole once it is constructed, with the online store selected and the offline one being edited.
class CDeviceModel {
 public:
  /// The capabilities file tells where the device has its function blocks, the tables what is in them. Parameters,
  /// commands and menus that fail are logged and missing. When anything else fails the user is told, and the failure is
  /// thrown.
  CDeviceModel(const CBaseLibraryInterfaces& dtm, const CCffExtractor& capabilities, const IDeviceTables& tables);
  CDeviceModel(const CDeviceModel&) = delete;
  CDeviceModel& operator=(const CDeviceModel&) = delete;
  ~CDeviceModel();

  ICommonServices& GetCommonServices() { return services_; }
  CParameters& GetParameters() { return parameters_; }
  COperations& GetOperations() { return methods_; }
  CFFCommunicationService& GetCommunicationService() { return communication_; }
  CFFViewService& GetViewService() { return views_; }
  const CFFIdentificationService& GetIdentificationService() const { return identification_; }
  CUploadService& GetUploadService() { return upload_; }
  CDownloadService& GetDownloadService() { return download_; }
  COnlineConsistencyService& GetOnlineConsistencyService() { return onlineConsistency_; }
  CObserveService& GetObserveService() { return observe_; }
  CExportService& GetExportService() { return export_; }
  CPersistenceService& GetPersistenceService() { return persistence_; }
  CUIService& GetUIService() { return ui_; }

 private:
  // Created in this order and destroyed in the reverse one: each uses only what stands above it.
  CCommonServices services_;
  CParameters parameters_;
  CVirtualMemory online_;
  CVirtualMemory offline_;
  COperations methods_;
  CFFCommunicationService communication_;
  CFFViewService views_;
  CFFIdentificationService identification_;
  const CUpDownLoadEnvironment transfers_;
  CUploadService upload_;
  CDownloadService download_;
  COnlineConsistencyService onlineConsistency_;
  CObserveService observe_;
  CExportService export_;
  CPersistenceService persistence_;
  CUIService ui_;
};
