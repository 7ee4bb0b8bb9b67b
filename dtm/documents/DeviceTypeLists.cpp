#include <algorithm>

#include "dtm/documents/DeviceType.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

namespace {

/// The children of a device type in the order of the schema.
constexpr std::u16string_view kChildren[] = {
    u"VersionInformation", u"SupportedLanguages", u"BusCategories",     u"DeviceIcon",
    u"DtmDocuments",       u"DeviceBitmap",       u"ClassificationIds", u"DataSetFormats",
};

/// How a document is named, by its kind.
struct Target {
  const char16_t* element;
  const char16_t* attribute;
};
constexpr Target kTargets[] = {
    {u"fdt:DocumentFile", u"file"},
    {u"fdt:DocumentUrl", u"url"},
    {u"fdt:DocumentExe", u"file"},
};

void InsertFirst(const XmlNode& parent, const XmlNode& child) { parent.InsertBefore(child, parent.FirstChild()); }

Text FindGraphic(const std::vector<XmlNode>& graphics, EDeviceGraphicState state) {
  const Text wanted = DeviceGraphicStateToString(state);
  for (const XmlNode& graphic : graphics) {
    if (graphic.GetAttribute(u"deviceGraphicState") == wanted) return graphic.GetAttribute(u"path");
  }
  return {};
}

}  // namespace

XmlNode CDeviceType::InsertChild(std::u16string_view name, XmlAttributes attributes) {
  const XmlNode child = CreateElement(Element(), name, attributes);
  const auto* own = std::find(std::begin(kChildren), std::end(kChildren), child.BaseName().view());
  CXMLUtilities::InsertAfterLeadingSiblings(Element(), child, std::vector<Text>(std::begin(kChildren), own));
  return child;
}

XmlNode CDeviceType::GetOrInsertChild(std::u16string_view name) {
  const XmlNode child = Element().SelectSingleNode(name);
  return child ? child : InsertChild(name);
}

void CDeviceType::AddBusCategory(const Text& protocolId, const Text& name, ECommunicationType communication) {
  const XmlNode category = CreateElement(Element(), u"fdt:BusCategory", {{u"busCategory", protocolId}});
  if (!name.empty()) category.SetAttribute(u"busCategoryName", name);
  for (const ECommunicationType type : {kCommunicationSupported, kCommunicationRequired}) {
    if (communication != type && communication != kCommunicationBoth) continue;
    AppendElement(category, u"fdt:CommunicationTypeEntry", {{u"communicationType", CommunicationTypeToString(type)}});
  }
  InsertFirst(GetOrInsertChild(u"fdt:BusCategories"), category);
  dirty_ = true;
}

bool CDeviceType::HasProtocol(const Text& protocolId) const {
  const std::vector<XmlNode> ids = Element().SelectNodes(u".//fdt:BusCategory/@busCategory");
  return std::any_of(ids.begin(), ids.end(),
                     [&](const XmlNode& id) { return CStringUtilities::IsEqual(id.Value(), protocolId, true); });
}

Text CDeviceType::ExtractSupportedProtocols() const {
  return ExtractProtocols(u".//fdt:BusCategory[fdt:CommunicationTypeEntry/@communicationType='supported']");
}

Text CDeviceType::ExtractRequiredProtocols() const {
  const Text protocols = ExtractProtocols(
      u".//fdt:BusCategory[fdt:CommunicationTypeEntry/@communicationType='required']"
      u"|.//fdt:BusCategory[not(fdt:CommunicationTypeEntry)]");
  GetXMLLoader().Validate(Here(), protocols);
  return protocols;
}

Text CDeviceType::ExtractProtocols(std::u16string_view query) const {
  const std::vector<XmlNode> categories = Element().SelectNodes(query);
  if (categories.empty()) throw CBaseException(Here(), 536);
  const XmlDocument document = GetXMLLoader().LoadFromString(
      u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
      u"<fdt:BusCategories/></FDT>");
  const XmlNode list = document.DocumentElement().FirstChild();
  for (const XmlNode& category : categories) {
    const XmlNode copy = list.AppendChild(category.CloneNode());
    if (category.SelectSingleNode(u"fdt:CommunicationTypeEntry")) continue;
    InsertFirst(copy, CreateElement(copy, u"fdt:CommunicationTypeEntry", {{u"communicationType", u"required"}}));
  }
  return document.Xml();
}

void CDeviceType::AddDeviceIcon(EDeviceGraphicState state, const Text& path) {
  if (state == kGraphicNoState) {
    const XmlNode old = Element().SelectSingleNode(u".//fdt:DeviceIcon[not(@deviceGraphicState)]");
    (old ? old : InsertChild(u"fdt:DeviceIcon")).SetAttribute(u"path", path);
  } else {
    InsertChild(u"fdt:DeviceIcon", {{u"deviceGraphicState", DeviceGraphicStateToString(state)}, {u"path", path}});
  }
  dirty_ = true;
}

Text CDeviceType::GetDeviceIcon(EDeviceGraphicState state) const {
  const std::vector<XmlNode> icons = Element().SelectNodes(u".//fdt:DeviceIcon");
  const bool servesAll = icons.size() == 1 && icons.front().GetAttribute(u"deviceGraphicState").empty();
  return FindGraphic(icons, servesAll ? kGraphicNoState : state);
}

void CDeviceType::AddDeviceBitmap(EDeviceGraphicState state, const Text& path) {
  InsertChild(u"fdt:DeviceBitmap", {{u"deviceGraphicState", DeviceGraphicStateToString(state)}, {u"path", path}});
  dirty_ = true;
}

Text CDeviceType::GetDeviceBitmap(EDeviceGraphicState state) const {
  return FindGraphic(Element().SelectNodes(u".//fdt:DeviceBitmap"), state);
}

void CDeviceType::AddDtmDocument(EDocumentClassification classification, std::uint32_t languageId,
                                 const DtmDocument& document) {
  if (static_cast<std::uint32_t>(document.kind) >= std::size(kTargets)) throw CBaseException(Here(), 551);
  const XmlNode element = CreateElement(
      Element(), u"fdt:DtmDocument",
      {{u"label", document.label}, {u"documentClassification", DocumentClassificationToString(classification)}});
  if (languageId != 0) element.SetAttribute(u"documentLanguageId", CConversions::ToString(languageId));
  const Target& target = kTargets[document.kind];
  const XmlNode where = AppendElement(element, target.element, {{target.attribute, document.target}});
  if (document.kind == kDocumentExecutable) where.SetAttribute(u"parameters", document.parameters);
  InsertFirst(GetOrInsertChild(u"fdt:DtmDocuments"), element);
  dirty_ = true;
}

std::optional<DtmDocument> CDeviceType::GetDtmDocument(EDocumentClassification classification,
                                                       std::uint32_t languageId) const {
  const Text wanted = DocumentClassificationToString(classification);
  const bool byLanguage = languageId != 0 && Element().SelectSingleNode(u".//fdt:DtmDocument[@documentLanguageId]");
  for (const XmlNode& document : Element().SelectNodes(u".//fdt:DtmDocument")) {
    if (document.GetAttribute(u"documentClassification") != wanted) continue;
    if (byLanguage && document.GetAttribute(u"documentLanguageId") != CConversions::ToString(languageId)) continue;
    for (const EDocumentKind kind : {kDocumentFile, kDocumentUrl, kDocumentExecutable}) {
      if (const XmlNode where = document.SelectSingleNode(kTargets[kind].element)) {
        return DtmDocument{kind, document.GetAttribute(u"label"), where.GetAttribute(kTargets[kind].attribute),
                           where.GetAttribute(u"parameters")};
      }
    }
    return {};
  }
  return {};
}

void CDeviceType::AddCurrentDataSetFormat(const Text& dataSetId, const Text& description) {
  const XmlNode formats = GetOrInsertChild(u"fdt:DataSetFormats");
  XmlNode current = formats.SelectSingleNode(u"fdt:Current");
  if (!current) {
    current = CreateElement(formats, u"fdt:Current");
    InsertFirst(formats, current);
  }
  current.SetAttribute(u"dataSetID", dataSetId);
  if (description.empty()) {
    current.RemoveAttribute(u"description");
  } else {
    current.SetAttribute(u"description", description);
  }
  dirty_ = true;
}

void CDeviceType::AddSupportedDataSetFormat(const Text& dataSetId, ELevelOfSupport level, const Text& description) {
  const XmlNode formats = Element().SelectSingleNode(u"fdt:DataSetFormats");
  if (!formats) {
    GetLogger().Log(1, {}, Here(), u"You should call CDeviceType::AddCurrentDataSetFormat first.");
    return;
  }
  AppendElement(
      formats, u"fdt:Supported",
      {{u"dataSetID", dataSetId}, {u"levelOfSupport", LevelOfSupportToString(level)}, {u"description", description}});
  dirty_ = true;
}
