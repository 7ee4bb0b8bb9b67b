#include "dtm/core/DeviceCommands.h"

#include "dtm/DeviceModel/parameters/FFValueArray.h"
#include "dtm/core/Device.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "interfaces/ClassIds.h"
#include "interfaces/DeviceViews.h"
#include "interfaces/EditSessionCommands.h"

namespace {

void ReadNamurStatusView(CDevice& device, const Text&) {
  device.model.GetViewService().ReadView(DeviceViews::kDevice[2]);
  const Text status = device.model.GetUIService().BuildBoundStatus(kOnlineParameters, kOnlineControlProgId);
  device.dtm.controls.NotifyControl(kOnlineControlProgId, UpdateKind::kDeviceStatus, status);
}

/// A query that makes no sense is answered like one that the device refuses.
template <typename Ask>
void Query(CDevice& device, const Text& query, Ask ask) {
  try {
    ask(GetXMLLoader().LoadFromString(query, true), device.model.GetCommunicationService());
  } catch (...) {
    LogCaughtException(device.dtm.status.GetDtmTag());
    device.dtm.controls.NotifyAll(UpdateKind::kDeviceError, {});
  }
}

/// Asks for the first kind of thing that the document names.
void ExecuteSmQuery(CDevice& device, const Text& query) {
  Query(device, query, [](const XmlDocument& document, CFFCommunicationService& communication) {
    if (const XmlNode named = document.SelectSingleNode(u"//SmQueryPhysicalDevice")) {
      communication.PublishSMFindTag(CSmQueryPhysicalDevice{named.GetAttribute(u"tag")});
    } else if (const XmlNode named = document.SelectSingleNode(u"//SmQueryVFD")) {
      communication.PublishSMFindTag(CSmQueryVFD{named.GetAttribute(u"tag"), named.GetAttribute(u"vfdtag")});
    } else if (const XmlNode named = document.SelectSingleNode(u"//SmQueryFB")) {
      CSmQueryFB block{named.GetAttribute(u"tag")};
      if (const XmlNode id = named.SelectSingleNode(u"@elementID")) {
        block.elementId = CConversions::ToUInt32(id.Value());
      }
      communication.PublishSMFindTag(block);
    }
  });
}

void ExecuteFmsGetOd(CDevice& device, const Text& query) {
  Query(device, query, [](const XmlDocument& document, CFFCommunicationService& communication) {
    const auto read = [&](const char16_t* name) {
      return CXMLUtilities::GetAttributeValue(document, u"/FmsGetOdRequest", name);
    };
    communication.PublishFMSGetOd(read(u"vfdTag"), CConversions::ToBool(read(u"allAttribute")),
                                  CConversions::ToBool(read(u"bStartFlag")), EOdIndexKind::Index,
                                  CConversions::ToUInt16(read(u"index")));
  });
}

void WriteSingleArrayElement(CDevice& device, const Text& text) {
  const CWriteSingleArrayElementDTMHelper request(text);
  CVirtualMemory& online = device.model.GetParameters().GetVirtualMemory(kOnlineParameters);
  const auto* array = dynamic_cast<const CFFValueArray*>(online.GetParameter(request.arrayId));
  if (!array) return;
  // The array as a whole has no command that writes it, but its object is the one that is read.
  CFFCommunicationService& communication = device.model.GetCommunicationService();
  const CFFCommand& command =
      communication.GetCommandSelector().GetCommandForParameter(request.arrayId, CFFCommand::Read);
  const Text data = array->GetElementAsHex(request.elementIndex);
  device.dtm.status.SetIsCommunicating(true);
  communication.Ask([&](CFFH1AccessSynchron& access) {
    CFmsServiceError refusal;
    return access.FMSWrite(command.vfdTag, command.objectIndex, request.elementIndex + 1u, data, refusal);
  });
  device.dtm.status.SetIsCommunicating(false);
}

using namespace EditSession;

constexpr struct {
  std::int32_t command;
  void (*execute)(CDevice& device, const Text& text);
} kCommands[] = {
    {kReadDeviceStatus, ReadNamurStatusView},
    {kIdentify, [](CDevice& device, const Text&) { device.model.GetCommunicationService().PublishSMIdentify(); }},
    {kFindTag, ExecuteSmQuery},
    {kFmsStatus,
     [](CDevice& device, const Text& tag) { device.model.GetCommunicationService().PublishFMSStatus(tag); }},
    {kGetDictionary, ExecuteFmsGetOd},
    {kFmsIdentify,
     [](CDevice& device, const Text& tag) { device.model.GetCommunicationService().PublishFMSIdentify(tag); }},
    {kReadView, [](CDevice& device, const Text& name) { device.model.GetViewService().ReadView(name); }},
    {kBuildBusInformation,
     [](CDevice& device, const Text&) {
       if (device.busInformation.Build(true)) device.dtm.dataSet.SaveChanges();
     }},
    {kWriteArrayElement, WriteSingleArrayElement},
};

}  // namespace

void ExecuteDeviceCommand(CDevice& device, std::int32_t command, const Text& text) {
  for (const auto& known : kCommands) {
    if (known.command == command) known.execute(device, text);
  }
}
