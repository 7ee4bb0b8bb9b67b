#include "dtm/DeviceModel/DeviceModel.h"

#include "dtm/DeviceModel/IDeviceTables.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/LanguageSupport.h"
#include "interfaces/ClassIds.h"

using enum IDeviceModelLogger::Severity;

CDeviceModel::CDeviceModel(const CBaseLibraryInterfaces& dtm, const IDeviceTables& tables) try
    : online_(&services_, u"OnlineParameters", true),
      offline_(&services_, u"OfflineParameters", false),
      operations_(services_),
      observeService_(parameters_, dtm.userInterfaces),
      exportService_(parameters_, services_),
      persistenceService_(parameters_, services_, dtm.notification) {
  const auto log = [this](const Text& message) { services_.GetLogger().Log(Info, message, {}); };
  // What a table lacks through a failure is missing, but all else works.
  const auto fill = [&log](const Text& done, auto addTable) {
    try {
      addTable();
      log(done);
    } catch (...) {
      LogCaughtException();
    }
  };
  log(u"Initializing Device Model!");

  parameters_.AddVirtualMemory(online_, kOnlineParameters);
  parameters_.AddVirtualMemory(offline_, kOfflineParameters);
  parameters_.SelectVirtualMemory(kOnlineParameters);
  if (tables.AddParameters(online_, offline_, services_)) persistenceService_.EnableImages();
  online_.SetChangeNotifier(&dtm.userInterfaces);
  online_.AddListener(kOnlineControlProgId);
  online_.AddListener(kObserveControlProgId);
  log(u"Diagnosis Parameters are up and running!");
  offline_.SetChangeNotifier(&dtm.userInterfaces);
  offline_.AddListener(kOfflineControlProgId);
  log(u"Configuration Parameters are up and running!");

  fill(u"Method Layer is up and ready!", [&] { tables.AddMethods(operations_); });

  offline_.BeginEdit();
  log(u"Device Model is up and running!");
} catch (...) {
  const CBaseException failure = CaughtException();
  CDeviceModelLogger().Log(Error, u"Could not create Device Model", failure.GetErrorText());
  dtm.notification.SignalError(GetText(u"ERROR_CREATING_DEVICE_MODEL"));
  throw failure;
}

CDeviceModel::~CDeviceModel() { services_.GetLogger().Log(Info, u"Shutting down Device Model ...", {}); }
