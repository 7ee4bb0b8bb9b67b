#pragma once

#include "dtm/DeviceModel/CommonServices.h"
#include "dtm/DeviceModel/methods/Operations.h"
#include "dtm/DeviceModel/services/ExportService.h"
#include "dtm/DeviceModel/services/ObserveService.h"
#include "dtm/DeviceModel/services/PersistenceService.h"
#include "dtm/DeviceModel/stores/Parameters.h"

class IDeviceTables;

/// What the device model uses of the DTM that it belongs to. All of it must live longer.
struct CBaseLibraryInterfaces {
  IDTMNotification& notification;
  IUIManager& userInterfaces;
};

/// The DTM's picture of its device: the data set, the values as they are in the device, and the services that work on
/// them. It stands whole once it is constructed, with the online store selected and the offline one being edited.
class CDeviceModel {
 public:
  /// Fills the services from the tables. A table that fails is logged. When the device model cannot stand without what
  /// failed, the user is told and the failure is thrown.
  CDeviceModel(const CBaseLibraryInterfaces& dtm, const IDeviceTables& tables);
  CDeviceModel(const CDeviceModel&) = delete;
  CDeviceModel& operator=(const CDeviceModel&) = delete;
  ~CDeviceModel();

  ICommonServices& GetCommonServices() { return services_; }
  CParameters& GetParameters() { return parameters_; }
  COperations& GetOperations() { return operations_; }
  CObserveService& GetObserveService() { return observeService_; }
  CExportService& GetExportService() { return exportService_; }
  CPersistenceService& GetPersistenceService() { return persistenceService_; }

 private:
  // Created in this order and destroyed in the reverse one: each may use those above it.
  CCommonServices services_;
  CParameters parameters_;
  CVirtualMemory online_;
  CVirtualMemory offline_;
  COperations operations_;
  CObserveService observeService_;
  CExportService exportService_;
  CPersistenceService persistenceService_;
};
