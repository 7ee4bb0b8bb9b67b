#include "dtm/documents/DTMInformationDocument.h"

#include <algorithm>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/Translator.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

void CDTMInformationDocument::LoadTemplate(const Text& xml) {
  TakeTemplate(GetXMLLoader().LoadFromString(xml, false, GetFdtCommonNamespaceManager()));
}

void CDTMInformationDocument::LoadTemplateFromFile(const Text& path) {
  TakeTemplate(GetXMLLoader().LoadFromFile(path, false, GetFdtCommonNamespaceManager()));
}

void CDTMInformationDocument::TakeTemplate(const XmlDocument& document) {
  CTranslator::TranslateAttributeValues(document);
  document_ = document;
}

Text CDTMInformationDocument::GetXML() const {
  if (!document_) throw CBaseException(Here(), 528);
  return document_.Xml();
}

void CDTMInformationDocument::SetFdtVersion(const SchemaVersion& version, bool isFdt121) {
  const XmlNode element = document_.SelectSingleNode(u"//FDTVersion");
  if (!element) return;
  element.SetAttribute(u"major", CConversions::ToString(version.major));
  element.SetAttribute(u"minor", CConversions::ToString(version.minor));
  if (!isFdt121) return;
  element.SetAttribute(u"release", CConversions::ToString(version.release));
  element.SetAttribute(u"build", CConversions::ToString(version.build));
}

SchemaVersion CDTMInformationDocument::GetFdtVersion() const {
  const auto part = [&](const Text& name, bool mustExist) {
    const Text value = CXMLUtilities::GetNodeValue(document_, u"//FDTVersion/@" + name);
    return value.empty() && !mustExist ? 0 : CConversions::ToUnsignedLong(value);
  };
  return {part(u"major", true), part(u"minor", true), part(u"release", false), part(u"build", false)};
}

void CDTMInformationDocument::SetVersionInformation(const VersionInformation& information) {
  const XmlNode element = document_.SelectSingleNode(u"//DtmInfo/fdt:VersionInformation");
  if (element) ::SetVersionInformation(element, information);
}

void CDTMInformationDocument::AddSchemaPath(const Text& protocolId, const Text& path) {
  XmlNode paths = document_.SelectSingleNode(u"//DtmSchemaPaths");
  if (!paths) {
    const XmlNode information = document_.SelectSingleNode(u"//DtmInfo");
    if (!information) throw CBaseException(Here(), 526);
    paths = CreateElement(document_, u"DtmSchemaPaths");
    CXMLUtilities::InsertAfterLeadingSiblings(information, paths, {u"FDTVersion", u"VersionInformation"});
  }
  const XmlNode entry =
      CreateElement(document_, u"DtmSchemaPath", {{u"fdt:busCategory", protocolId}, {u"fdt:path", path}});
  paths.InsertBefore(entry, paths.FirstChild());
}

void CDTMInformationDocument::AddDeviceType(const CDeviceType& deviceType) {
  CXMLUtilities::AppendChildAt(document_, u"//DtmDeviceTypes", deviceType.GetNode());
}

bool CDTMInformationDocument::GetDeviceType(std::size_t index, CDeviceType& deviceType) const {
  const std::vector<XmlNode> elements = GetDeviceTypes();
  if (index >= elements.size()) return false;
  deviceType.Attach(elements[index]);
  return true;
}

bool CDTMInformationDocument::ContainsDeviceType(const CDeviceType& deviceType) const {
  const std::vector<XmlNode> elements = GetDeviceTypes();
  return std::any_of(elements.begin(), elements.end(), [&](const XmlNode& element) {
    CDeviceType listed;
    listed.Attach(element);
    return listed.GetDtmDevTypeID() == deviceType.GetDtmDevTypeID() &&
           listed.GetVerInfo_Name() == deviceType.GetVerInfo_Name();
  });
}

std::vector<XmlNode> CDTMInformationDocument::GetDeviceTypes() const {
  return document_.SelectNodes(u"//DtmDeviceTypes/fdt:DtmDeviceType");
}
