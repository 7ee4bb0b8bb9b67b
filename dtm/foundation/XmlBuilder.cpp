#include "dtm/foundation/XmlBuilder.h"

#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/XMLLoader.h"

namespace {
constexpr char16_t kDataTypes[] = u"x-schema:FDTDataTypesSchema.xml";
}

void CXmlBuilder::AddElement(const Text& name, const Text& namespaceUri) {
  const XmlNode& parent = element_ ? element_ : document_;
  element_ = parent.AppendChild(document_.CreateElement(name, namespaceUri));
}

void CXmlBuilder::MoveToParent() {
  if (!element_) return;
  const XmlNode parent = element_.ParentNode();
  element_ = parent == document_ ? XmlNode() : parent;
}

void CXmlNodeValueEnumerator::Load(const Text& xml, const Text& query, bool validate,
                                   const CNamespaceManager& namespaces) {
  document_ = GetXMLLoader().LoadFromString(xml, validate, namespaces);
  query_ = query;
  Reset();
}

void CXmlNodeValueEnumerator::Reset() {
  nodes_ = document_.SelectNodes(query_);
  next_ = 0;
  current_ = {};
}

bool CXmlNodeValueEnumerator::MoveNext() {
  current_ = next_ < nodes_.size() ? nodes_[next_++] : XmlNode();
  return static_cast<bool>(current_);
}

Text BuildCommunicationErrorXml(std::int32_t error, const Text& tag, const Text& errorCode, const Text& descriptor,
                                const Text& namespaceUri) {
  CXmlBuilder builder;
  builder.AddElement(u"FDT", namespaceUri);
  builder.AddElement(u"CommunicationError", kDataTypes);
  builder.SetAttribute(u"communicationError", CommunicationErrorToString(error));
  builder.SetAttribute(u"tag", tag);
  if (!errorCode.empty()) builder.SetAttribute(u"errorCode", errorCode);
  if (!descriptor.empty()) builder.SetAttribute(u"descriptor", descriptor);
  return builder.GetXML();
}

bool IsCommunicationError(const Text& xml) {
  CNamespaceManager namespaces;
  namespaces.AddNamespace(u"fdt", kDataTypes);
  return static_cast<bool>(
      GetXMLLoader().LoadFromString(xml, false, namespaces).SelectSingleNode(u"//fdt:CommunicationError"));
}
