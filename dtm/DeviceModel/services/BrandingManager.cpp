/*
 * Answers questions about branding from an XML document that Initialize loads first. The public
 * queries run inside Answer, which turns a missing document or an exception into an empty result,
 * so callers must check for empty ones. The helpers for nodes and device types throw instead of
 * returning null, which puts what was not found into the log.
 */
#include "dtm/DeviceModel/services/BrandingManager.h"

#include "dtm/documents/FdtElements.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/StringUtilities.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

namespace {

XmlNode GetNode(const XmlNode& node, const Text& query) {
  const XmlNode found = node.SelectSingleNode(query);
  // Carries the query as text, so the log shows which node was missing.
  if (!found) throw CBaseException(Here(), 558, query);
  return found;
}

}  // namespace

template <typename Find>
auto CBrandingManager::Answer(Find find, std::source_location place) const -> decltype(find()) {
  // Without a document the result is empty and nothing is logged.
  if (!document_) return {};
  try {
    return find();
  } catch (...) {
    LogCaughtException({}, place);
    return {};
  }
}

bool CBrandingManager::Initialize(const Text& path) {
  try {
    const XmlDocument document = GetXMLLoader().LoadFromFile(MakeAbsolutePath(path));
    // Only a document with the expected root replaces the current one. After a failed load an
    // earlier document stays in use, and the result is then still true.
    if (CXMLUtilities::NodeExists(document, u"/DTMBrandingData")) document_ = document;
  } catch (...) {
    LogCaughtException();
  }
  return static_cast<bool>(document_);
}

XmlNode CBrandingManager::GetDTMInformation() const {
  return Answer([&] {
    // Works on a clone, because the device types appended below must not get into the loaded
    // document.
    const XmlNode information = GetNode(document_, u"/DTMBrandingData/DTMInformationXML/FDT").CloneNode();
    const XmlNode types = GetOrAppendElement(GetNode(information, u"./DtmInfo"), u"DtmDeviceTypes");
    for (const XmlNode& type : document_.SelectNodes(u"//SupportedDeviceTypes/DeviceType")) {
      // The inner Answer limits a failure to one device type: it is logged and left out while the
      // others are still added.
      const XmlNode copy = Answer([&] { return GetNode(type, u"./DeviceTypeInfoXML/fdt:DtmDeviceType").CloneNode(); });
      if (copy) types.AppendChild(copy);
    }
    return information;
  });
}

XmlNode CBrandingManager::GetDeviceIdentInformation(const Text& deviceType, const Text& protocolId) const {
  return Answer([&] {
    for (const XmlNode& entry : GetDeviceType(deviceType).SelectNodes(u"./DTMDeviceIdentInfoXML")) {
      if (CStringUtilities::IsEqual(entry.GetAttribute(u"protocolId"), protocolId, true)) {
        // The first entry for the protocol decides, even if it has no FDT element and the result
        // is empty.
        return entry.SelectSingleNode(u"./FDT");
      }
    }
    // An unknown protocol gives an empty node without a log entry, while an unknown device type
    // throws and is logged.
    return XmlNode();
  });
}

Text CBrandingManager::GetCompanyHomePageURL() const {
  return Answer(
      [&] { return CXMLUtilities::GetAttributeValue(document_, u"/DTMBrandingData/CompanyLogo", u"homePage"); });
}

Text CBrandingManager::GetLargeDevicePicturePath(const Text& deviceType) const {
  // Without a device type the picture is searched for in the whole document, otherwise only
  // directly below that type.
  return deviceType.empty() ? GetPath(u"//LargeDevicePicture") : GetPath(u"./LargeDevicePicture", deviceType);
}

Text CBrandingManager::GetPath(const Text& elementQuery, const std::optional<Text>& deviceType) const {
  return Answer([&] {
    // Decides where a relative query starts. An absent device type means the document, but an
    // empty name is looked up like any other.
    const XmlNode node = deviceType ? GetDeviceType(*deviceType) : XmlNode(document_);
    return MakeAbsolutePath(CXMLUtilities::GetAttributeValue(node, elementQuery, u"path", true));
  });
}

/// Compares the names itself: one may hold characters that mean something in a query.
XmlNode CBrandingManager::GetDeviceType(const Text& name) const {
  for (const XmlNode& type : document_.SelectNodes(u"/DTMBrandingData/SupportedDeviceTypes/DeviceType")) {
    if (type.GetAttribute(u"name") == name) return type;
  }
  // Throwing spares the callers a test for null before they query the node.
  throw CBaseException(Here(), 558, name);
}
