#include "dtm/core/DeviceCommands.h"

#include "dtm/DeviceModel/parameters/FFValueArray.h"
#include "dtm/core/Device.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "interfaces/ClassIds.h"
#include "interfaces/DeviceViews.h"
#include "interfaces/EditSessionCommands.h"
#include "platform/text/Format.h"

namespace {

CVirtualMemory& GetOnlineStore(CDevice& device) {
  return device.model.GetParameters().GetVirtualMemory(kOnlineParameters);
}

/// What a request still owes its control.
struct Outstanding {
  std::vector<const CFFCommand*> values;  ///< by the reads that bring them
  const CParameterBase* write = nullptr;  ///< that has not begun
};

/// The values of this parameter and of all that are read together with it.
std::vector<const CFFCommand*> FindValues(CDevice& device, ParameterId id) {
  const CFFCommand* read =
      device.model.GetCommunicationService().GetCommandSelector().FindCommand(id, CFFCommand::Read);
  return read ? std::vector{read} : std::vector<const CFFCommand*>();
}

void GiveUp(CDevice& device, const Outstanding& outstanding) {
  for (const CFFCommand* values : outstanding.values) {
    CFFCommand read = *values;
    read.targetStore = &GetOnlineStore(device);  // a transfer may be running, with the data set selected
    device.model.GetCommunicationService().GetCommandAssembler().InvalidateResponseParameters(read);
  }
  if (!outstanding.write) return;
  device.dtm.frame.SignalError(Format(GetText(u"ERROR_WRITING_PARAM"), GetText(outstanding.write->GetLabel())));
}

/// The work strikes out what it has done. The rest is given up when the request is over, be it that the work failed or
/// never ran.
CommandRequest MakeRequest(CDevice& device, Outstanding owed, std::function<void(Outstanding&)> work) {
  const auto outstanding = std::make_shared<Outstanding>(std::move(owed));
  const auto run = [=, &device] {
    if (IsCommunicationState(device.dtm.status.GetState()) && device.worker.CheckIdentityIfNeeded()) work(*outstanding);
  };
  const auto end = [=, &device] { GiveUp(device, *outstanding); };
  return {.run = run, .end = AtEnd(end), .onCanceled = [outstanding] { *outstanding = {}; }};
}

/// What comes next does so however the read ends.
CommandRequest MakeViewRequest(
    CDevice& device, const Text& name, std::function<void()> next = [] {}) {
  Outstanding owed;
  for (const CFFCommand& read : device.model.GetViewService().GetReads(name)) owed.values.push_back(&read);
  const auto read = [=, &device](Outstanding& outstanding) {
    const auto end = AtEnd([&] {
      GiveUp(device, std::exchange(outstanding, {}));  // what comes next must not build on old values
      next();
    });
    for (const CFFCommand& due : device.model.GetViewService().GetReads(name)) {
      try {
        if (device.model.GetCommunicationService().ExecuteCommand(due)) std::erase(outstanding.values, &due);
      } catch (const CBaseException& failure) {
        if (!CCommunicationService::IsAnswerTooShort(failure)) throw;
      }
    }
  };
  return MakeRequest(device, std::move(owed), read);
}

CommandRequest MakeNamurStatusRequest(CDevice& device) {
  return MakeViewRequest(device, DeviceViews::kDevice[2], [&device] {
    const Text status = device.model.GetUIService().BuildBoundStatus(kOnlineParameters, kOnlineControlProgId);
    device.dtm.controls.NotifyControl(kOnlineControlProgId, UpdateKind::kDeviceStatus, status);
  });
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

CommandRequest MakeArrayElementRequest(CDevice& device, const Text& text) try {
  const CWriteSingleArrayElementDTMHelper request(text);
  const auto& array = dynamic_cast<const CFFValueArray&>(GetOnlineStore(device).GetPrimitiveParameter(request.arrayId));
  // The array as a whole has no command that writes it, but its object is the one that is read.
  CFFCommunicationService& communication = device.model.GetCommunicationService();
  const CFFCommand& read = communication.GetCommandSelector().GetCommandForParameter(request.arrayId, CFFCommand::Read);
  const auto write = [&communication, &read, subindex = request.elementIndex + 1u,
                      data = array.GetElementAsHex(request.elementIndex)](Outstanding& outstanding) {
    outstanding.write = nullptr;
    if (communication.WriteMember(read, subindex, data)) outstanding = {};
  };
  return MakeRequest(device, {{&read}, &array}, write);
} catch (...) {
  LogCaughtException(device.dtm.status.GetDtmTag());  // it names no element
  return {.run = [] {}};
}

/// What the user typed, else what the value is now, to be set again later: a read that comes first would bring back
/// the old one.
std::function<void()> KeepValue(CDevice& device, ParameterId id) {
  const CPrimitiveParameter* parameter = GetOnlineStore(device).FindPrimitiveParameter(id);
  if (!parameter) return [] {};
  CValueWrapper& value = parameter->GetValueWrapper();
  std::vector<std::uint8_t> bytes(value.GetSize());
  value.Read(bytes);
  if (const auto typed = device.typedValues.extract(id)) bytes = typed.mapped();
  return [bytes, &value] { value.SetRawBytes(bytes); };
}

using namespace EditSession;

constexpr struct {
  std::int32_t command;
  void (*execute)(CDevice& device, const Text& text);
} kCommands[] = {
    {kIdentify, [](CDevice& device, const Text&) { device.model.GetCommunicationService().PublishSMIdentify(); }},
    {kFindTag, ExecuteSmQuery},
    {kFmsStatus,
     [](CDevice& device, const Text& tag) { device.model.GetCommunicationService().PublishFMSStatus(tag); }},
    {kGetDictionary, ExecuteFmsGetOd},
    {kFmsIdentify,
     [](CDevice& device, const Text& tag) { device.model.GetCommunicationService().PublishFMSIdentify(tag); }},
    {kBuildBusInformation,
     [](CDevice& device, const Text&) {
       if (device.busInformation.Build(true)) device.dtm.dataSet.SaveChanges();
     }},
};

}  // namespace

CommandRequest MakeReadRequest(CDevice& device, ParameterId id) {
  CCommunicationService& communication = device.model.GetCommunicationService();
  const auto read = [id, &communication](Outstanding& outstanding) {
    if (communication.ReadParameter(id)) outstanding = {};
  };
  CommandRequest request = MakeRequest(device, {FindValues(device, id)}, read);
  // Until it is over, other requests for the value rely on it. Who hears of its failure may ask again at once, so the
  // request's own end comes second.
  request.end =
      AtEnd([id, &communication, end = request.end] { communication.GetCommunicationOptimizer().ForgetParameter(id); });
  return request;
}

CommandRequest MakeWriteRequest(CDevice& device, ParameterId id) {
  const auto write = [id, &device, setValue = KeepValue(device, id)](Outstanding& outstanding) {
    outstanding.write = nullptr;  // from here on the communication tells of a failure
    setValue();
    if (!device.model.GetCommunicationService().WriteParameter(id, true)) return;
    outstanding = {};
    device.dtm.status.SetDataSetState(kDataSetValidModified);
    device.dtm.controls.NotifyAll(UpdateKind::kParameterChanged, CConversions::ToString(id));
  };
  return MakeRequest(device, {FindValues(device, id), GetOnlineStore(device).FindParameter(id)}, write);
}

CommandRequest MakeDeviceRequest(CDevice& device, std::int32_t command, const Text& text) {
  if (command == kReadDeviceStatus) return MakeNamurStatusRequest(device);
  if (command == kReadView) return MakeViewRequest(device, text);
  if (command == kWriteArrayElement) return MakeArrayElementRequest(device, text);
  return MakeRequest(device, {}, [=, &device](Outstanding&) {
    for (const auto& known : kCommands) {
      if (known.command == command) known.execute(device, text);
    }
  });
}
