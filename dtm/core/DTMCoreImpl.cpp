#include "dtm/core/DTMCoreImpl.h"

#include "dtm/DeviceModel/services/ParameterChannels.h"
#include "dtm/documents/Channel.h"
#include "dtm/documents/DTMInformationDocument.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/RingLogger.h"
#include "interfaces/ClassIds.h"

namespace {

using enum DtmState;

/// The functions that the frame offers its user, each with a control of the DTM.
std::vector<CFunction> GetFunctions() {
  return {
      {.id = kOfflineFunction,
       .applicationId = 10,
       .progId = kOfflineControlProgId,
       .enableMode = kAlways,
       .printable = true},
      {.id = kOnlineFunction,
       .applicationId = 12,
       .progId = kOnlineControlProgId,
       .enableMode = kWhenCommunicating,
       .printable = true},
      {.id = kAboutFunction,
       .progId = kAboutControlProgId,
       .enableMode = kAlways,
       .label = u"DTMCOREIMPL_ABOUTDTM_FUNCTION_LABEL"},
      {.id = kObserveFunction, .applicationId = 8, .progId = kObserveControlProgId, .enableMode = kWhenCommunicating},
  };
}

/// False when the language file does not have the language.
bool LoadLanguage(const Text& id) {
  constexpr std::uint16_t kUnknownLanguage = 520;
  try {
    GetLanguageSupport().SetLanguageFromFile(MakeAbsolutePath(u".\\NLS\\Language.xml"), id, true);
    return true;
  } catch (const CBaseException& failure) {
    if (failure.GetErrorCode() != kUnknownLanguage) throw;
    return false;
  }
}

}  // namespace

// --------------------------------------------------------------------------------------------------- what the DTM is

CDTMCoreImpl::CDTMCoreImpl(CDTMBase& dtm, std::unique_ptr<const IDeviceTables> tables)
    : dtm_(dtm), tables_(std::move(tables)), settings_(u".\\XML\\DTMSettings.xml") {
  if (!settings_.loggerConfiguration.empty()) GetLogger().Configure(settings_.loggerConfiguration);
  branding_.Initialize(u".\\XML\\DTMInfo.xml");
  CDTMStateMachine& states = dtm_.status.GetStateMachine();
  for (const auto& [from, to] : {std::pair(CommunicationSet, Configured), std::pair(Configured, CommunicationSet),
                                 std::pair(Running, Configured)}) {
    registrations_.push_back(states.RegisterTrigger(from, to, this));
  }
}

CDTMCoreImpl::~CDTMCoreImpl() {
  for (const std::uint32_t registration : registrations_) dtm_.status.GetStateMachine().Unregister(registration);
}

Text CDTMCoreImpl::GetInformation() {
  CDTMInformationDocument information;
  information.LoadTemplate(branding_.GetDTMInformation().Xml());
  CDeviceType type;
  for (std::size_t i = 0; information.GetDeviceType(i, type); ++i) {
    const Text icon = branding_.GetDeviceIconPath(type.GetVerInfo_Name());
    if (!icon.empty()) type.AddDeviceIcon(kGraphicNoState, icon);
  }
  return information.GetXML();
}

Text CDTMCoreImpl::GetDeviceIdentification(const CDeviceType& deviceType, const Text& protocolId) {
  const XmlNode identification = branding_.GetDeviceIdentInformation(deviceType.GetVerInfo_Name(), protocolId);
  return identification ? identification.Xml() : Text();
}

void CDTMCoreImpl::SetLanguage(const Text& languageId) {
  constexpr std::uint32_t kPrimaryLanguage = 0x3FF;  // without the country
  const Text primary = CConversions::ToString(CConversions::ToUInt32(languageId) & kPrimaryLanguage);
  if (LoadLanguage(languageId) || LoadLanguage(primary)) return;
  LoadLanguage(u"9");
  throw CBaseException::WithDescription(Here(), u"Language ID not supported", languageId);
}

// ------------------------------------------------------------------------------------------------------- start and end

void CDTMCoreImpl::Initialize(const CDeviceType& deviceType) {
  const Text name = deviceType.GetVerInfo_Name();
  auto device = std::make_unique<CDevice>(dtm_, branding_.GetCFFFilePath(name), *tables_, settings_.dispatchMessages);
  device->model.GetUIService().SetDevicePicture(branding_.GetLargeDevicePicturePath(name));

  dtm_.functions.RegisterFunctions(GetFunctions());
  dtm_.channels.RemoveAllChannels();
  OfferParameterChannels(device->model.GetParameters().GetVirtualMemory(kOfflineParameters),
                         tables_->GetChannelParameters(), deviceType,
                         {dtm_.object, dtm_.status, dtm_.frame, dtm_.frame, dtm_.dataSet}, dtm_.channels);
  dtm_.tag.SetIfDifferent(name);
  dtm_.dataSet.RegisterPersistence({&dtm_.tag, &device->busInformation, &device->model.GetPersistenceService()});
  device_ = std::move(device);
}

CDevice& CDTMCoreImpl::Device() const {
  if (!device_) throw CBaseException(Here(), 528);
  return *device_;
}

bool CDTMCoreImpl::SetCommunication() {
  if (isReleased_) throw CBaseException(Here(), 538, u"The DTM is being released");
  Device().worker.SetCommunication(Device().busInformation.GetThisNode());
  return true;
}

void CDTMCoreImpl::PrepareToRelease() {
  if (device_ && device_->worker.IsCalledByWorker()) throw CBaseException(Here(), 538);
  isReleased_ = true;
  if (device_) device_->worker.PrepareToRelease();
}

void CDTMCoreImpl::OnStateChanged(DtmState oldState, DtmState, const Text&) {
  if (oldState == CommunicationSet && device_) {
    device_->worker.OnCommunicationReleased();
    device_->busInformation.SetPdTag(u"Unknown PD Tag");
  }
  dtm_.frame.SignalFunctionChanged();  // some can only be used while there is a way to the device
}
