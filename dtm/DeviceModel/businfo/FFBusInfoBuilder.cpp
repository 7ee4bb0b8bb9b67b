/*
 * Fills the bus information document from the capabilities and, if wanted, from the device, and
 * reports the progress. The document starts from a template file or from XML text, and Connect
 * must have supplied the device before Build does anything. Build writes the capabilities, goes
 * through the steps in order and marks the object dirty if the XML has changed. The address
 * methods read and write single values of the same document.
 */
#include "dtm/DeviceModel/businfo/FFBusInfoBuilder.h"

#include "dtm/DeviceModel/businfo/FFBusInfoSections.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/IUIManager.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/XMLLoader.h"

namespace {

/// The device is read in this order; the percentage is what is done then.
constexpr struct {
  void (FFBusInfoSections::*write)();
  std::uint16_t progress;
} kSteps[] = {
    {&FFBusInfoSections::WriteSmAgent, 10},           {&FFBusInfoSections::WriteSyncAndScheduling, 10},
    {&FFBusInfoSections::WriteAddressAssignment, 20}, {&FFBusInfoSections::WriteFbSchedule, 30},
    {&FFBusInfoSections::WriteVcrList, 50},           {&FFBusInfoSections::WriteDlmeBasic, 60},
    {&FFBusInfoSections::WriteDlmeLinkMaster, 60},    {&FFBusInfoSections::WriteLinkScheduleList, 80},
    {&FFBusInfoSections::WritePlmeBasic, 100},
};

constexpr char16_t kNodeId[] = u"fftypes:nodeId";

std::uint8_t GetAddress(const BusInfoDocument& document, const Text& path, const Text& attribute) {
  return document.IsLoaded() ? CConversions::ToUInt8(document.GetValue(path, attribute)) : 0;
}

}  // namespace

// A template that cannot be loaded is logged but not thrown. The document then stays unloaded, and
// Build returns false until Parse has supplied one.
CFFBusInfoBuilder::CFFBusInfoBuilder(const Text& templatePath) {
  if (templatePath.empty()) return;
  const Text path = MakeAbsolutePath(templatePath);
  try {
    document_.Load(GetXMLLoader().LoadFromFile(path));
  } catch (...) {
    const CBaseException failure = CaughtException();
    GetLogger().Log(1, {}, failure.GetLocation(), GetText(u"ID_ERROR_NOH1BUSMANAGEMENTFILE") + u" (" + path + u")",
                    failure.GetMessage());
  }
}

// Keeps pointers only, so all four objects must outlive their use here. They are set together,
// which is why Build tests device_ alone.
void CFFBusInfoBuilder::Connect(const CCffExtractor& capabilities, CFFMIBCache& device, IDTMNotification& notification,
                                IUIManager& controls) {
  capabilities_ = &capabilities;
  device_ = &device;
  notification_ = &notification;
  controls_ = &controls;
}

bool CFFBusInfoBuilder::Build(bool readDevice) {
  // The flag is tested last: a call refused for a missing device or document must not set it. A
  // call during a running build finds it set and returns false.
  if (!device_ || !document_.IsLoaded() || building_.exchange(true)) return false;
  const Text before = BuildXml();
  FFBusInfoSections sections{document_, *device_, capabilities_->GetSystemManagement(),
                             capabilities_->GetNetworkManagement()};
  const std::uint32_t readCount = device_->GetReadCount();
  bool succeeded = true;
  const auto run = [&](void (FFBusInfoSections::*write)()) {
    try {
      (sections.*write)();
    } catch (...) {
      LogCaughtException(u"Bus information");
      succeeded = false;
    }
  };
  run(&FFBusInfoSections::WriteCapabilities);
  std::uint16_t progress = 1;
  ReportProgress(progress);
  for (const auto& step : kSteps) {
    // After a failure, in the capabilities too, the remaining steps no longer read the device. The
    // loop still goes on, so that the progress reaches 100.
    if (readDevice && succeeded) run(step.write);
    // Reports only a changed percentage: 1 is followed by 10, 20, 30, 50, 60, 80 and 100, with the
    // second 10 and the second 60 left out.
    if (std::exchange(progress, step.progress) != step.progress) ReportProgress(progress);
  }
  // A build that was to read the device but raised its read count by nothing has failed, even if
  // no step threw.
  if (readDevice && device_->GetReadCount() == readCount) succeeded = false;
  if (BuildXml() != before) SetDirty();
  building_ = false;
  return succeeded;
}

void CFFBusInfoBuilder::ReportProgress(std::uint16_t percent) {
  notification_->SignalProgress(GetText(u"BUILD_USER_DEFINED_BUSINFO"), percent, percent < 100);
  controls_->NotifyAll(UpdateKind::kBusInformationProgress, CConversions::ToString(std::uint32_t{percent}));
}

void CFFBusInfoBuilder::Parse(const Text& xml) {
  if (xml.empty()) return;
  try {
    document_.Load(GetXMLLoader().LoadFromString(xml));
    // Comes after Load, so refused text leaves the former document in place and does not mark the
    // object dirty here.
    SetDirty();
  } catch (...) {
    RethrowCaughtException();
  }
}

void CFFBusInfoBuilder::ReadFromXML(const Text& text) {
  CBusInformation::ReadFromXML(text);
  // An address whose text cannot be converted makes the getter throw; it is replaced by 0, so that
  // later reads of it succeed.
  const auto repair = [this](auto get, auto set) {
    try {
      (this->*get)();
    } catch (const std::exception&) {
      (this->*set)(0);
    }
  };
  repair(&CFFBusInfoBuilder::GetThisNode, &CFFBusInfoBuilder::SetThisNode);
  repair(&CFFBusInfoBuilder::GetNodeId, &CFFBusInfoBuilder::SetNodeId);
}

bool CFFBusInfoBuilder::IsSameBusAddress(const CBusInformation& other) const {
  // The cast is to a reference, so another kind of bus information throws std::bad_cast.
  return dynamic_cast<const CFFBusInfoBuilder&>(other).GetThisNode() == GetThisNode();
}

std::unique_ptr<CBusInformation> CFFBusInfoBuilder::Clone() const {
  // The empty path keeps the constructor from loading a template; the content comes from the XML
  // instead. The connections are not copied, so the copy needs its own Connect before Build.
  auto copy = std::make_unique<CFFBusInfoBuilder>(Text());
  copy->Parse(BuildXml());
  return copy;
}

std::uint8_t CFFBusInfoBuilder::GetThisNode() const {
  return GetAddress(document_, u"NMIB/DlmeBasic/DlmeBasicInfo/ThisNode", u"thisNode");
}
void CFFBusInfoBuilder::SetThisNode(std::uint32_t address) {
  // The attribute is left out and derived from the element as "thisNode", which is where
  // GetThisNode reads it.
  document_.SetValues(u"NMIB/DlmeBasic/DlmeBasicInfo", {{u"ThisNode", CConversions::ToString(address)}});
  SetDirty();
}

std::uint8_t CFFBusInfoBuilder::GetNodeId() const { return GetAddress(document_, u".", kNodeId); }
void CFFBusInfoBuilder::SetNodeId(std::uint32_t address) {
  // The empty path and the empty element both mean the VFD itself. GetNodeId has to write "." for
  // it, because reading takes the path as a query, while here "." would be taken as the name of an
  // element.
  document_.SetValues({}, {{{}, CConversions::ToString(address), kNodeId}});
  SetDirty();
}

void CFFBusInfoBuilder::SetPdTag(const Text& tag) {
  // The attribute is named, since the one derived from the element would be "pdTag". Load declares
  // both prefixes on the root element.
  document_.SetValues(u"SMIB/AddressAssignment", {{u"fftypes:PdTag", tag, u"fdt:tag"}});
}
