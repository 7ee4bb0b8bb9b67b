/*
 * Builds the device model from the interfaces of the DTM, the capabilities file and the device
 * tables. The initializer list connects the services with each other, and the body then fills
 * them: parameters first, then commands, methods and menus. Only after that do the updaters run
 * and the offline store is opened for editing. A failure in commands or menus is logged and passed
 * over, while others end the construction.
 */
#include "dtm/DeviceModel/DeviceModel.h"

#include <algorithm>

#include "dtm/FF/CffExtractor.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/LanguageSupport.h"
#include "interfaces/ClassIds.h"

namespace {

using enum IDeviceModelLogger::Severity;

/// The tag of the virtual field device that holds the function blocks.
Text GetVfdTag(const CCffExtractor& capabilities) {
  const CSmVfd* vfd = capabilities.GetSystemManagement().FindVfd(2);
  if (!vfd) throw CBaseException::WithDescription(Here(), u"The capabilities file has no VFD for function blocks.");
  return vfd->VFD_TAG;
}

// Takes the first block of this kind in the order of the container. Without one there is no index
// to construct the identification service with, so the construction fails.
std::uint16_t GetResourceBlockIndex(const CCffExtractor& capabilities) {
  const auto& blocks = capabilities.GetFBAP().Blocks;
  const auto found =
      std::ranges::find_if(blocks, [](const auto& block) { return block.second.Kind == CPermanentBlock::EResource; });
  if (found == blocks.end()) {
    throw CBaseException::WithDescription(Here(), u"The capabilities file has no resource block.");
  }
  return found->second.Block_Index;
}

}  // namespace

// The try stands before the initializer list, so that the handler also gets what is thrown while
// the members are constructed, such as a missing VFD or resource block.
CDeviceModel::CDeviceModel(const CBaseLibraryInterfaces& dtm, const CCffExtractor& capabilities,
                           const IDeviceTables& tables) try
    : online_(&services_, u"OnlineParameters", true),
      offline_(&services_, u"OfflineParameters", false),
      methods_(services_),
      communication_(parameters_, dtm.notification, services_, dtm.controls, dtm.status, dtm.access),
      views_(communication_, tables.GetViews(GetVfdTag(capabilities))),
      identification_(dtm.access, dtm.notification, services_, GetVfdTag(capabilities),
                      GetResourceBlockIndex(capabilities), tables.GetExpectedIdentity()),
      transfers_{parameters_, communication_, identification_, services_, dtm.notification, dtm.status, dtm.dataSet},
      upload_(transfers_, views_, tables.GetTransfers()),
      download_(transfers_, dtm.containerServices, tables.GetTransfers()),
      onlineConsistency_(communication_, online_, dtm.notification, dtm.controls),
      observe_(parameters_, dtm.controls),
      export_(parameters_, services_),
      persistence_(parameters_, services_, dtm.notification),
      ui_(parameters_, services_, &methods_) {
  const auto log = [this](const Text& message) { services_.GetLogger().Log(Info, message, {}); };
  log(u"Initializing Device Model!");

  parameters_.AddVirtualMemory(online_, kOnlineParameters);
  parameters_.AddVirtualMemory(offline_, kOfflineParameters);
  parameters_.SelectVirtualMemory(kOnlineParameters);
  if (tables.AddParameters(online_, offline_, services_)) persistence_.EnableImages();
  // The notifier and the listeners are set after AddParameters, so the store is filled before it
  // is connected to the controls here.
  online_.SetChangeNotifier(&dtm.controls);
  online_.AddListener(kOnlineControlProgId);
  online_.AddListener(kObserveControlProgId);
  log(u"Diagnosis Parameters are up and running!");
  offline_.SetChangeNotifier(&dtm.controls);
  offline_.AddListener(kOfflineControlProgId);
  log(u"Configuration Parameters are up and running!");

  // Without some commands or menus the rest still works.
  const auto attempt = [](auto addTable) {
    try {
      addTable();
    } catch (...) {
      LogCaughtException();
    }
  };
  communication_.SetOperations(&methods_);
  attempt([&] {
    tables.AddCommands(communication_.GetCommandAssembler(), communication_.GetCommandSelector(),
                       GetVfdTag(capabilities));
    // Stands inside the attempt, so the log lacks this line when a command fails. The line about
    // the UI Service below is written even when the menus have failed.
    log(u"Communication is up and running!");
  });
  log(u"Identification Service is up and running!");
  log(u"FDT Services are up and running!");
  // Not wrapped in an attempt: what is thrown here ends the construction.
  tables.AddMethods(methods_);
  log(u"Method Layer is up and ready!");

  attempt([&] { tables.AddMenus(ui_.GetMenuBuilder()); });
  // The updaters are handed the menu builder, so they run after AddMenus has described the menus
  // to it.
  offline_.RunUpdaters(&ui_.GetMenuBuilder());
  online_.RunUpdaters(&ui_.GetMenuBuilder());
  log(u"UI Service is up and running!");

  offline_.BeginEdit();
  log(u"Device Model is up and running!");
} catch (...) {
  const CBaseException failure = CaughtException();
  // The members are already destroyed when this handler runs, so services_ must not be used. A
  // temporary logger writes the entry instead; the parameters, such as dtm, are still valid.
  CDeviceModelLogger().Log(Error, u"Could not create Device Model", failure.GetErrorText());
  dtm.notification.SignalError(GetText(u"ERROR_CREATING_DEVICE_MODEL"));
  // The caller gets a CBaseException whatever was caught. The handler of a constructor cannot
  // swallow a failure: without this line the caught exception would be thrown on.
  throw failure;
}

// Runs while all members still exist. After a failed construction it does not run, so this entry
// is missing then.
CDeviceModel::~CDeviceModel() { services_.GetLogger().Log(Info, u"Shutting down Device Model ...", {}); }
