#include "dtm/FF/FFXMLBuilder.h"

#include <concepts>

#include "dtm/foundation/Conversions.h"
#include "platform/xml/Xml.h"

namespace {

/// An attribute that is only written when it has a value.
struct Attribute {
  Attribute(std::u16string_view name, const Text& value) : name(name), value(value) {}
  template <std::integral T>
  Attribute(std::u16string_view name, T value) : name(name), value(CConversions::ToString(value)) {}
  template <typename T>
  Attribute(std::u16string_view name, const std::optional<T>& value) : name(name) {
    if (value) *this = {name, *value};
  }

  std::u16string_view name;
  std::optional<Text> value;
};
using Attributes = std::initializer_list<Attribute>;

Attribute Reference(const Text& communicationReference) {
  return {u"fftypes:communicationReference", communicationReference};
}

struct Namespace {
  std::u16string_view declaration;
  std::u16string_view name;
};
constexpr Namespace kFfH1{u"xmlns", u"x-schema:FdtFFH1CommunicationSchema.xml"};
constexpr Namespace kFdt{u"xmlns:fdt", u"x-schema:FDTDataTypesSchema.xml"};
constexpr Namespace kFfTypes{u"xmlns:fftypes", u"x-schema:FdtFFDataTypesSchema.xml"};
constexpr Namespace kFms{u"xmlns:fms", u"x-schema:FdtFFFmsSchema.xml"};

XmlNode Add(const XmlNode& parent, std::u16string_view name, Attributes attributes = {}) {
  const XmlNode element = parent.AppendChild(parent.OwnerDocument().CreateElement(name));
  for (const Attribute& attribute : attributes) {
    if (attribute.value) element.SetAttribute(attribute.name, *attribute.value);
  }
  return element;
}

/// Starts a document and returns the element of its request. The root declares the namespaces.
XmlNode StartRequest(std::initializer_list<Namespace> namespaces, std::u16string_view name, Attributes attributes) {
  const XmlNode root = Add(XmlDocument::Create(), u"FDT");
  root.SetAttribute(kFfH1.declaration, kFfH1.name);
  for (const Namespace& declared : namespaces) root.SetAttribute(declared.declaration, declared.name);
  return Add(root, name, attributes);
}

Text Finish(const XmlNode& request) { return u"<?xml version=\"1.0\"?>" + request.OwnerDocument().Xml(); }

void AddAddress(const XmlNode& request, const CDataLinkAddress& address) {
  Add(request, u"fftypes:DataLinkAddress",
      {{u"linkId", address.linkId}, {u"nodeId", address.nodeId}, {u"selector", address.selector}});
}

/// Names an object of the dictionary, or one element of it.
void AddVariable(const XmlNode& request, std::uint32_t index, std::optional<std::uint32_t> subIndex) {
  Add(Add(request, u"fms:AccessSpecificationVar"), u"fftypes:Index", {{u"fdt:index", index}});
  if (subIndex) Add(request, u"fftypes:SubIndex", {{u"subIndex", *subIndex}});
}

Text BuildFindTagQuery(const Text& reference, const CDataLinkAddress& address, std::u16string_view name,
                       Attributes attributes) {
  const XmlNode request = StartRequest({kFfTypes, kFdt}, u"SmFindTagQuery", {Reference(reference)});
  AddAddress(request, address);
  Add(request, name, attributes);
  return Finish(request);
}

Text BuildGetOdRequest(const Text& reference, bool allAttributes, bool startFlag, const Text& kind,
                       const Attribute& object) {
  const XmlNode request =
      StartRequest({kFfTypes, kFdt, kFms}, u"fms:FmsGetOdRequest",
                   {Reference(reference), {u"allAttributes", allAttributes}, {u"startFlag", startFlag}});
  const XmlNode specification = Add(request, u"fms:AccessSpecificationOd");
  if (!kind.empty()) Add(specification, kind, {object});
  return Finish(request);
}

}  // namespace

Text CFFH1XMLBuilder::BuildConnectRequest() {
  return u"<?xml version=\"1.0\"?>\t\t<FDT xmlns=\"x-schema:FdtFFH1CommunicationSchema.xml\">\t\t<ConnectRequest/>"
         u"\t\t</FDT>";
}

Text CFFH1XMLBuilder::BuildDisconnectRequest(const Text& communicationReference) {
  return Finish(StartRequest({kFfTypes}, u"DisconnectRequest", {Reference(communicationReference)}));
}

Text CFFH1XMLBuilder::BuildAbort(const Text& communicationReference) {
  return Finish(StartRequest({kFfTypes}, u"Abort", {Reference(communicationReference)}));
}

Text CFFH1XMLBuilder::BuildSmIdentifyRequest(const Text& communicationReference, const CDataLinkAddress& address) {
  const XmlNode request =
      StartRequest({kFms, kFdt, kFfTypes}, u"SmIdentifyRequest", {Reference(communicationReference)});
  AddAddress(request, address);
  return Finish(request);
}

Text CFFH1XMLBuilder::BuildSmFindTagQuery(const Text& communicationReference, const CDataLinkAddress& address,
                                          const CSmQueryPhysicalDevice& query) {
  return BuildFindTagQuery(communicationReference, address, u"SmQueryPhysicalDevice", {{u"fdt:tag", query.tag}});
}

Text CFFH1XMLBuilder::BuildSmFindTagQuery(const Text& communicationReference, const CDataLinkAddress& address,
                                          const CSmQueryVFD& query) {
  return BuildFindTagQuery(communicationReference, address, u"SmQueryVFD",
                           {{u"fdt:tag", query.tag}, {u"fftypes:vfdTag", query.vfdTag}});
}

Text CFFH1XMLBuilder::BuildSmFindTagQuery(const Text& communicationReference, const CDataLinkAddress& address,
                                          const CSmQueryFB& query) {
  return BuildFindTagQuery(communicationReference, address, u"SmQueryFB",
                           {{u"fdt:tag", query.tag}, {u"elementID", query.elementId}});
}

Text CFFH1XMLBuilder::BuildFmsInitiateRequest(const CFmsInitiateRequest& initiate) {
  const XmlNode request =
      StartRequest({kFdt, kFfTypes, kFms}, u"fms:FmsInitiateRequest",
                   {{u"connectOption", ConnectOptionText(initiate.connectOption)},
                    Reference(initiate.communicationReference),
                    {u"fdt:tag", initiate.tag},
                    {u"versionOdCalling", initiate.versionOdCalling},
                    {u"profileNumberCalling", initiate.profileNumberCalling},
                    {u"accessProtectionSupportedCalling", initiate.accessProtectionSupportedCalling},
                    {u"passwordAndAccessGroupsCallingAvailable", initiate.passwordAndAccessGroupsCalling}});
  AddAddress(request, initiate.dataLinkAddress);
  Add(request, u"fftypes:VfdTag", {{u"vfdTag", initiate.vfdTag}});
  return Finish(request);
}

Text CFFH1XMLBuilder::BuildFmsAbortRequest(const Text& communicationReference, EAbortIdentifier identifier,
                                           std::uint8_t reason, const Text& detail) {
  const XmlNode request = StartRequest({kFfTypes, kFms}, u"fms:FmsAbortRequest",
                                       {Reference(communicationReference),
                                        {u"abortIdentifier", AbortIdentifierText(identifier)},
                                        {u"abortReason", reason}});
  if (!detail.empty()) request.SetAttribute(u"abortDetail", detail);
  return Finish(request);
}

Text CFFH1XMLBuilder::BuildFmsStatusRequest(const Text& communicationReference) {
  return Finish(StartRequest({kFfTypes, kFms}, u"fms:FmsStatusRequest", {Reference(communicationReference)}));
}

Text CFFH1XMLBuilder::BuildFmsIdentifyRequest(const Text& communicationReference) {
  return Finish(StartRequest({kFfTypes, kFms}, u"fms:FmsIdentifyRequest", {Reference(communicationReference)}));
}

Text CFFH1XMLBuilder::BuildFmsReadRequest(const Text& communicationReference, std::uint32_t index,
                                          std::optional<std::uint32_t> subIndex) {
  const XmlNode request =
      StartRequest({kFfTypes, kFdt, kFms}, u"fms:FmsReadRequest", {Reference(communicationReference)});
  AddVariable(request, index, subIndex);
  return Finish(request);
}

Text CFFH1XMLBuilder::BuildFmsWriteRequest(const Text& communicationReference, std::uint32_t index,
                                           std::optional<std::uint32_t> subIndex, const Text& data) {
  const XmlNode request =
      StartRequest({kFfTypes, kFdt, kFms}, u"fms:FmsWriteRequest", {Reference(communicationReference)});
  AddVariable(request, index, subIndex);
  Add(request, u"fdt:CommunicationData", {{u"byteArray", data}});
  return Finish(request);
}

Text CFFH1XMLBuilder::BuildFmsGetOdRequest(const Text& communicationReference, bool allAttributes, bool startFlag,
                                           EOdNameKind kind, const Text& name) {
  return BuildGetOdRequest(communicationReference, allAttributes, startFlag, OdKindText(kind), {u"fdt:name", name});
}

Text CFFH1XMLBuilder::BuildFmsGetOdRequest(const Text& communicationReference, bool allAttributes, bool startFlag,
                                           EOdIndexKind kind, std::uint32_t index) {
  return BuildGetOdRequest(communicationReference, allAttributes, startFlag, OdKindText(kind), {u"fdt:index", index});
}
