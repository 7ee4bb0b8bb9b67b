#include "dtm/DeviceModel/communication/FFCommunicationService.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/IDTMStatus.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XmlBuilder.h"
#include "platform/text/Format.h"

namespace {

using enum IDeviceModelLogger::Severity;

std::optional<std::uint32_t> Member(std::uint8_t subindex) {
  return subindex == 0 ? std::nullopt : std::optional<std::uint32_t>(subindex);
}

Text FormatServiceError(CFFCommand::Direction direction, const CErrorInfo& error, std::uint32_t index,
                        std::uint8_t subindex) {
  constexpr const char16_t* kKeys[][2] = {
      {u"FMS_READ_SERVICE_ERROR_WITHOUT_SUBINDEX", u"FMS_READ_SERVICE_ERROR_WITH_SUBINDEX"},
      {u"FMS_WRITE_SERVICE_ERROR_WITHOUT_SUBINDEX", u"FMS_WRITE_SERVICE_ERROR_WITH_SUBINDEX"},
  };
  return Format(GetText(kKeys[direction][subindex != 0]), error.errorClass, error.errorCode, index, subindex);
}

/// The language file has texts for classes and for the codes in them: "FF_FMS_SERVICE_ERROR_6_5_NAME" and "..._DESC".
CErrorInfo::Description Describe(const CErrorInfo& error) {
  if (error.description) return *error.description;
  const Text classKey = Format(u"FF_FMS_SERVICE_ERROR_%d", error.errorClass);
  const Text codeKey = Format(u"%s_%d", classKey, error.errorCode);
  const auto look = [](std::int8_t index, const Text& key) {
    return CEnumeratorEntry{static_cast<std::uint32_t>(index), GetText(key + u"_NAME"), GetText(key + u"_DESC")};
  };
  return {look(error.errorClass, classKey), look(error.errorCode, codeKey)};
}

Text BuildFFErrorDocument(const CFFCommand& command, const CErrorInfo& error) {
  CXmlBuilder document;
  document.AddElement(u"FFError");
  document.SetAttribute(u"serviceName", command.direction == CFFCommand::Read ? u"FMS Read" : u"FMS Write");
  document.SetAttribute(u"objectIndex", command.objectIndex);
  if (command.subindex != 0) document.SetAttribute(u"subIndex", command.subindex);
  document.SetAttribute(u"VFDTag", command.vfdTag);
  document.SetAttribute(u"errorClass", error.errorClass);
  document.SetAttribute(u"errorCode", error.errorCode);
  if (error.additionalCode) document.SetAttribute(u"additionalCode", *error.additionalCode);
  if (!error.additionalDescription.empty()) {
    document.SetAttribute(u"additionalDescription", error.additionalDescription);
  }
  const auto [errorClass, errorCode] = Describe(error);
  document.SetAttribute(u"errorClassName", errorClass.name);
  document.SetAttribute(u"errorClassDesc", errorClass.descriptor);
  document.SetAttribute(u"errorCodeName", errorCode.name);
  document.SetAttribute(u"errorCodeDesc", errorCode.descriptor);
  return document.GetXML();
}

}  // namespace

/// The user interfaces show that the DTM is talking to its device for as long as this lives.
struct CFFCommunicationService::Communicating {
  explicit Communicating(CFFCommunicationService& service) : service(service) { service.SetIsCommunicating(true); }
  ~Communicating() { service.SetIsCommunicating(false); }
  CFFCommunicationService& service;
};

bool CFFCommunicationService::ExecuteCommand(const CFFCommand& command) {
  ExecutePossiblePreActions(command);
  const Communicating communicating(*this);
  const bool isRead = command.direction == CFFCommand::Read;
  try {
    return isRead ? Read(command) : Write(command);
  } catch (...) {
    const CBaseException failure = CaughtException();
    Text place =
        Format(isRead ? u"Error during reading from object index %u" : u"Error during writing to object index %u",
               command.objectIndex);
    if (command.subindex != 0) place += Format(u", subindex %u", command.subindex);
    place += u".\n";
    services_.GetLogger().Log(Error, isRead ? u"Error reading from device." : place, isRead ? place : Text());
    SignalSyncronizerCommunicationError(failure);
  }
}

bool CFFCommunicationService::Read(const CFFCommand& command) {
  Text data;
  CFmsServiceError refusal;
  if (!access_.FMSRead(command.vfdTag, command.objectIndex, Member(command.subindex), data, refusal)) {
    ReportRefusal(command, refusal.errorInfo);
    return false;
  }
  if (data.empty()) return false;
  GetCommandAssembler().DisassembleResponseData(command, data);
  ExecutePossiblePostActions(command);
  return true;
}

bool CFFCommunicationService::Write(const CFFCommand& command) {
  const Text data = GetCommandAssembler().AssembleRequestData(command);
  CFmsServiceError refusal;
  if (!access_.FMSWrite(command.vfdTag, command.objectIndex, Member(command.subindex), data, refusal)) {
    ReportRefusal(command, refusal.errorInfo);
    return false;
  }
  ExecutePossiblePostActions(command);
  status_.SetIsModifiedInDevice(true);
  return true;
}

bool CFFCommunicationService::WriteMember(const CFFCommand& read, std::uint32_t subindex, const Text& data) {
  const Communicating communicating(*this);
  return Ask([&](CFFH1AccessSynchron& access) {
    CFmsServiceError refusal;
    if (access.FMSWrite(read.vfdTag, read.objectIndex, subindex, data, refusal)) return true;
    CFFCommand write = read;
    write.direction = CFFCommand::Write;
    write.subindex = static_cast<std::uint8_t>(subindex);
    ReportRefusal(write, refusal.errorInfo);
    return false;
  });
}

void CFFCommunicationService::ReportRefusal(const CFFCommand& command, const CErrorInfo& error) {
  Text labels;
  for (const CPrimitiveParameter* parameter : GetCommandAssembler().GetParameters(command)) {
    if (!labels.empty()) labels += u", ";
    labels += GetText(parameter->GetLabel());
  }
  const Text message =
      FormatServiceError(command.direction, error, command.objectIndex, command.subindex) + u" (" + labels + u")";
  services_.GetLogger().Log(Error, message, {});
  notification_->SignalError(message);
  controls_->NotifyAll(UpdateKind::kDeviceError, BuildFFErrorDocument(command, error));
}

std::optional<Text> CFFCommunicationService::FMSReadFromMIB(std::uint32_t index, std::uint8_t subindex) {
  const Communicating communicating(*this);
  try {
    Text data;
    CFmsServiceError refusal;
    if (access_.FMSRead(u"MIB", index, Member(subindex), data, refusal)) return data;
    notification_->SignalError(FormatServiceError(CFFCommand::Read, refusal.errorInfo, index, subindex));
    return {};
  } catch (...) {
    SignalSyncronizerCommunicationError(CaughtException());
  }
}

void CFFCommunicationService::ReportUnusableMIBObject(std::uint32_t index) {
  notification_->SignalError(Format(GetText(u"MIB_OBJECT_UNUSABLE"), index));
}

bool CFFCommunicationService::Ask(const std::function<bool(CFFH1AccessSynchron&)>& service) {
  try {
    return service(access_);
  } catch (...) {
    ReportLostExchange(CaughtException());
    return false;
  }
}

void CFFCommunicationService::PublishFMSStatus(const Text& vfdTag) {
  controls_->NotifyAll(UpdateKind::kFmsStatusResponse, access_.FMSStatusRaw(vfdTag));
}
void CFFCommunicationService::PublishFMSIdentify(const Text& vfdTag) {
  controls_->NotifyAll(UpdateKind::kFmsIdentifyResponse, access_.FMSIdentifyRaw(vfdTag));
}
void CFFCommunicationService::PublishFMSGetOd(const Text& vfdTag, bool allAttributes, bool startFlag, EOdIndexKind kind,
                                              std::uint32_t index) {
  controls_->NotifyAll(UpdateKind::kIdentifyOrDictionaryResponse,
                       access_.FMSGetOdRaw(vfdTag, allAttributes, startFlag, kind, index));
}
void CFFCommunicationService::PublishSMIdentify() {
  controls_->NotifyAll(UpdateKind::kIdentifyOrDictionaryResponse, access_.SMIdentifyRaw());
}
