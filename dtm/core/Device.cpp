/*
 * Builds all that serves one device type out of its capabilities file. The file is read and
 * checked while the members are initialised, so the model only gets capabilities that have VFDs 1
 * and 2 and a resource block. The body then does what needs finished members: it sets the VFD
 * connection types, adds the documentation functions and connects the bus information.
 */
#include "dtm/core/Device.h"

#include "interfaces/ClassIds.h"

namespace {

CCffExtractor ReadCapabilities(const Text& path, IDTMNotification& frame) {
  CCffExtractor capabilities;
  const bool isRead = capabilities.Parse(path);
  const auto isResource = [](const auto& block) { return block.second.Kind == CPermanentBlock::EResource; };
  // A file with other sections, or none, is read all the same.
  if (!isRead || !capabilities.GetSystemManagement().FindVfd(1) || !capabilities.GetSystemManagement().FindVfd(2) ||
      std::ranges::none_of(capabilities.GetFBAP().Blocks, isResource)) {
    constexpr char16_t kFailure[] = u"Common Format File (CFF) cannot be parsed. The DTM cannot be started.";
    frame.SignalError(kFailure);
    // This leaves the initialisers of CDevice when only its dtm reference is set, so no provider,
    // model or worker has to be ended.
    throw CBaseException::WithDescription(Here(), kFailure, path);
  }
  return capabilities;
}

}  // namespace

CDevice::CDevice(CDTMBase& dtm, const Text& capabilitiesPath, const IDeviceTables& tables, bool dispatchMessages)
    : dtm(dtm),
      capabilities(ReadCapabilities(capabilitiesPath, dtm.frame)),
      model({dtm.frame, dtm.controls, dtm.frame, dtm.status, dtm.dataSet, access}, capabilities, tables),
      documentation(model.GetParameters(), model.GetUIService().GetMenuBuilder(), model.GetCommunicationService(),
                    dtm.status, dtm.frame, model.GetCommonServices()) {
  // Neither search below can give null, as ReadCapabilities has refused a file that lacks VFD 1 or
  // 2.
  const CSystemManagement& management = capabilities.GetSystemManagement();
  access.SetVfdConnectionType(management.FindVfd(2)->VFD_TAG, EVfdConnectionType::Tag);
  access.SetVfdConnectionType(management.FindVfd(1)->VFD_TAG, EVfdConnectionType::NetworkManagement);
  provider.GetResponseBuffer().SetPumpMessages(dispatchMessages);
  documentation.AddOnlineDocumentation(kOfflineFunction, u"Offline UI", kOfflineControlProgId, kOfflineParameters);
  documentation.AddOnlineDocumentation(kOnlineFunction, u"Online UI", kOnlineControlProgId, kOnlineParameters);
  busInformation.Connect(capabilities, managementInformation, dtm.frame, dtm.controls);
}
