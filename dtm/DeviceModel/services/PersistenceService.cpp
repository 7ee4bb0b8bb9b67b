#include "dtm/DeviceModel/services/PersistenceService.h"

#include <algorithm>

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

namespace {

constexpr std::uint32_t kVersion = 1;
constexpr char16_t kEmptyDocument[] =
    u"<?xml version='1.0'?><DeviceModel version='1'><OnlineData/><OfflineData/><TestData/><AdditionalData/>"
    u"</DeviceModel>";

/// The element of each store's image: its bytes in hexadecimal digits.
constexpr struct {
  VirtualMemoryId id;
  const char16_t* element;
} kImages[] = {{kOnlineParameters, u"//OnlineData"}, {kOfflineParameters, u"//OfflineData"}};

}  // namespace

Text CPersistenceService::BuildDocument() const {
  if (!imagesEnabled_) throw CBaseException::WithDescription(Here(), u"The device model lacks parameters.");
  const XmlDocument document = GetXMLLoader().LoadFromString(kEmptyDocument);
  {
    const CAutoLock lock(parameters_.GetLock());  // both images are of the same moment
    for (const auto& [id, element] : kImages) {
      const CBinaryBuffer image = parameters_.GetVirtualMemory(id).GetBuffer(false);
      CXMLUtilities::SetNodeValue(document, element, image.ToHexString());
    }
  }
  const XmlNode additionalData = document.SelectSingleNode(u"//AdditionalData");
  for (const auto& [name, object] : additionalData_) {
    additionalData.AppendChild(document.CreateElement(name)).SetAttribute(name, object->WriteToXML());
  }
  return document.Xml();
}

Text CPersistenceService::WriteToXML() {
  try {
    const Text text = BuildDocument();
    const CAutoLock lock(parameters_.GetLock());
    if (parameters_.GetVirtualMemory(kOfflineParameters).GetBuffer(false) != insteadOfUnread_) unread_ = {};
    return unread_.empty() ? text : unread_;
  } catch (...) {
    const CBaseException failure = CaughtException();
    ReportFailure(u"Error during saving Device Model data.", failure.Format(u"%s %m %d"),
                  u"PERSISTENCE_SERVICE_ERROR_SAVING_DATA");
    throw failure;
  }
}

void CPersistenceService::ReadFromXML(const Text& text) {
  try {
    if (Load(text)) return KeepUnread({});
    ReportFailure(u"Error during loading Device Model data: data version mismatch or invalid data!", {},
                  u"PERSISTENCE_SERVICE_ERROR_DATA_VERSION_MISMATCH");
  } catch (...) {
    ReportFailure(u"Error during loading Device Model data.", CaughtException().Format(u"%s %m %d"),
                  u"PERSISTENCE_SERVICE_ERROR_LOADING_DATA");
  }
  KeepUnread(text);
}

void CPersistenceService::KeepUnread(const Text& text) {
  const CAutoLock lock(parameters_.GetLock());
  unread_ = text;
  insteadOfUnread_ = parameters_.GetVirtualMemory(kOfflineParameters).GetBuffer(false);
}

bool CPersistenceService::Load(const Text& text) {
  const XmlDocument document = GetXMLLoader().LoadFromString(text);
  const Text version = CXMLUtilities::GetAttributeValue(document, u"/DeviceModel", u"version");
  if (CConversions::ToUnsignedLong(version) != kVersion || !imagesEnabled_) return false;

  // All is decoded before anything changes: what is loaded replaces the user's work.
  std::vector<std::pair<CVirtualMemory*, CBinaryBuffer>> images;
  for (const auto& [id, element] : kImages) {
    const XmlNode data = document.SelectSingleNode(element);
    if (!data) throw CBaseException(Here(), 558, element);
    CVirtualMemory& store = parameters_.GetVirtualMemory(id);
    CBinaryBuffer image;
    image.FromHexString(data.InnerText());
    if (image.GetSize() != store.GetBuffer(false).GetSize()) return false;
    images.emplace_back(&store, std::move(image));
  }
  {
    const CAutoLock lock(parameters_.GetLock());
    for (const auto& [store, image] : images) {
      store->SetBuffer(image, true);
      store->ApplyEdit();
      store->ResetModified();
    }
  }
  for (const auto& [store, image] : images) store->NotifyUpdaters(true);

  for (const auto& [name, object] : additionalData_) {
    const XmlNode element = document.SelectSingleNode(u"//AdditionalData/" + name);
    if (element) object->ReadFromXML(element.GetAttribute(name));
  }
  return true;
}

bool CPersistenceService::IsDirty() const {
  return parameters_.GetVirtualMemory(kOfflineParameters).IsModified() ||
         std::ranges::any_of(additionalData_, [](const auto& entry) { return entry.second->IsDirty(); });
}

void CPersistenceService::ResetDirty() {
  parameters_.GetVirtualMemory(kOfflineParameters).ResetModified();
  for (const auto& [name, object] : additionalData_) object->ResetDirty();
}

void CPersistenceService::ReportFailure(const Text& message, const Text& detail, const Text& key) {
  services_.GetLogger().Log(IDeviceModelLogger::Severity::Error, message, detail);
  notification_.SignalError(GetText(key));
}
