#include "frame/Services.h"

#include <algorithm>
#include <array>

#include "frame/Diagnosis.h"
#include "frame/Journal.h"
#include "platform/com/Types.h"
#include "platform/text/Format.h"

namespace StandIn {

namespace {

struct Attribute {
  std::u16string_view name;
  Text value;
};

Text Element(std::u16string_view name, std::initializer_list<Attribute> attributes, std::u16string_view content = {}) {
  std::u16string xml = u"<";
  xml += name;
  for (const Attribute& attribute : attributes) {
    xml += u' ';
    xml += attribute.name;
    xml += u"='";
    for (const char16_t c : attribute.value) {
      switch (c) {
        case u'&':
          xml += u"&amp;";
          break;
        case u'<':
          xml += u"&lt;";
          break;
        case u'\'':
          xml += u"&apos;";
          break;
        default:
          xml += c;
      }
    }
    xml += u'\'';
  }
  if (content.empty()) return xml += u"/>";
  return ((xml += u'>') += content).append(u"</").append(name) += u'>';
}

Attribute Reference(const Text& reference) { return {u"fftypes:communicationReference", reference}; }

std::uint32_t NumberOf(const Text& text) {
  std::uint32_t number = 0;
  for (const char16_t c : text) number = number * 10 + (c - u'0');
  return number;
}
std::uint32_t IndexOf(const Exchange& exchange) { return NumberOf(exchange.Attribute(u".//@fdt:index")); }
std::uint32_t MemberOf(const Exchange& exchange) { return NumberOf(exchange.Attribute(u".//@subIndex")); }

ObjectDictionary& VfdOf(const Exchange& exchange) {
  ObjectDictionary* vfd = exchange.device.FindVfd(exchange.vfdTag);
  if (!vfd) throw FmsError{2, 1};  // the application cannot be reached
  return *vfd;
}

// ---------------------------------------------------------------- what the journal prints behind a service's name

Text Nothing(const Exchange&) { return {}; }
Text VfdTag(const Exchange& exchange) { return u" " + Printed(exchange.vfdTag); }
Text AskedTag(const Exchange& exchange) { return u" " + Printed(exchange.Attribute(u".//@fdt:tag")); }
Text ObjectMember(const Exchange& exchange) {
  const Text member = exchange.Attribute(u".//@subIndex");
  return u" " + exchange.Object() + (member.empty() ? Text() : u"/" + member);
}
Text ObjectAndData(const Exchange& exchange) {
  return ObjectMember(exchange) + u" " + exchange.Attribute(u".//@byteArray");
}

// --------------------------------------------------------------------------------------- the link to the device

Text Connect(Exchange& exchange) { return Element(u"ConnectResponse", {Reference(exchange.reference)}); }

Text Disconnect(Exchange& exchange) {
  exchange.closes = true;
  return Element(u"DisconnectResponse", {Reference(exchange.reference)});
}

Text LinkError(Exchange& exchange, const FmsError& error) {
  if (exchange.request.Name() == u"ConnectRequest") exchange.closes = true;
  return Element(u"fdt:CommunicationError", {{u"communicationError", u"noConnection"},
                                             {u"tag", exchange.device.tag},
                                             {u"errorCode", Format(u"%d.%d", error.errorClass, error.errorCode)}});
}

// --------------------------------------------------------------------------------------------- system management

Text Identify(Exchange& exchange) {
  return Element(
      u"SmIdentifyResponse", {Reference(exchange.reference)},
      Element(u"SmIdentifyResponseEntry", {{u"fdt:tag", exchange.device.tag}, {u"fftypes:devID", exchange.device.id}}));
}

Text StandardResponse(const Exchange& exchange, const char16_t* reason, const char16_t* service) {
  return Element(u"SmStandardResponse",
                 {Reference(exchange.reference), {u"reasonCode", reason}, {u"fftypes:smServiceID", service}});
}
Text IdentifyError(Exchange& exchange, const FmsError&) {
  return StandardResponse(exchange, u"deviceFailedRespondIdentify", u"SmIdentify");
}
Text FindTagError(Exchange& exchange, const FmsError&) {
  return StandardResponse(exchange, u"deviceFailedRespondWhoHasPDTag", u"SmFindTagQuery");
}

/// Where a VFD is found: its number, and the object of the connection through which one reaches it.
Text FoundInVfd(const Exchange& exchange, std::u16string_view vfdTag, const Text& index) {
  const bool isManagement = vfdTag == Device::kManagementTag;
  const Text way = Element(u"fftypes:IndexList", {{u"fftypes:listCount", u"1"}},
                           Element(u"fftypes:Index", {{u"fdt:index", isManagement ? u"281" : u"282"}}));
  const Attribute vfd{u"fftypes:vfdRef", isManagement ? u"1" : u"2"}, version{u"fftypes:versionOd", u"1"};
  if (index.empty()) return Element(u"SmReplyVFD", {Reference(exchange.reference), vfd, version}, way);
  return Element(u"SmReplyFB", {Reference(exchange.reference), vfd, version, {u"fdt:index", index}}, way);
}

Text FindTag(Exchange& exchange) {
  const Text tag = exchange.Attribute(u".//@fdt:tag");
  const Text vfdTag = exchange.Attribute(u".//@fftypes:vfdTag");
  if (exchange.request.SelectSingleNode(u"SmQueryPhysicalDevice")) {
    if (tag != exchange.device.tag) throw FmsError{};
    return Element(u"SmReplyPhysicalDevice", {Reference(exchange.reference), {u"fftypes:devID", exchange.device.id}});
  }
  if (exchange.request.SelectSingleNode(u"SmQueryVFD")) {
    if (tag != exchange.device.tag || !exchange.device.FindVfd(vfdTag)) throw FmsError{};
    return FoundInVfd(exchange, vfdTag, {});
  }
  // A block's tag is the first member of its own object.
  const Bytes wanted = Wire::Characters(32, tag.ToUtf8());
  for (const std::uint32_t index : {400, 2000, 2100, 2200, 2300, 2400, 2500, 2600, 2700, 2800}) {
    if (exchange.device.blocks.Read(index, 1) == wanted) {
      return FoundInVfd(exchange, Device::kBlocksTag, Format(u"%u", index));
    }
  }
  throw FmsError{};
}

// ----------------------------------------------------------------------------------------------------------- FMS

/// The VFD that an initiate asks for: by its tag, or by the way to it.
Text InitiatedVfd(const Exchange& exchange) {
  const Text option = exchange.Attribute(u"@connectOption"), tag = exchange.Attribute(u".//@vfdTag");
  if (!tag.empty()) return tag;
  return option == u"NMAAccess" ? Device::kManagementTag : Device::kBlocksTag;
}
Text InitiatedVfdTag(const Exchange& exchange) { return u" " + Printed(InitiatedVfd(exchange)); }

Text Initiate(Exchange& exchange) {
  exchange.vfdTag = InitiatedVfd(exchange);
  if (exchange.Attribute(u"@fdt:tag") != exchange.device.tag) throw FmsError{2, 1};
  VfdOf(exchange);
  exchange.device.SetAddress(static_cast<std::uint8_t>(NumberOf(exchange.Attribute(u".//@nodeId"))));
  exchange.newReference = NewGuid().ToText().substr(1, 36);
  return Element(u"fms:FmsInitiateResponse", {Reference(exchange.newReference),
                                              {u"fftypes:versionOd", u"1"},
                                              {u"profileNumberCalled", u"0"},
                                              {u"accessProtectionSupportedCalled", u"0"},
                                              {u"passwordAndAccessGroupsCalled", u"0"}});
}

Text InitiateError(Exchange& exchange, const FmsError& error) {
  return Element(u"fms:FmsInitiateError", {Reference(exchange.reference),
                                           {u"errorClass", Format(u"%d", error.errorClass)},
                                           {u"errorCode", Format(u"%d", error.errorCode)}});
}

Text ServiceError(Exchange& exchange, const FmsError& error) {
  const Text index = exchange.Attribute(u".//@fdt:index");
  const Attribute errorClass{u"errorClass", Format(u"%d", error.errorClass)};
  const Attribute errorCode{u"errorCode", Format(u"%d", error.errorCode)};
  if (!index.empty()) {
    return Element(u"fms:FmsServiceError",
                   {Reference(exchange.reference), errorClass, errorCode, {u"fdt:index", index}});
  }
  return Element(u"fms:FmsServiceError", {Reference(exchange.reference), errorClass, errorCode},
                 Element(u"fms:CommonErrorType", {}));
}

Text FmsStandardResponse(const Exchange& exchange, const char16_t* service) {
  return Element(u"fms:FmsStandardResponse", {Reference(exchange.reference), {u"responseType", service}});
}

Text AbortVfd(Exchange& exchange) {
  exchange.closes = true;
  return FmsStandardResponse(exchange, u"FmsAbort");
}

Text GetStatus(Exchange& exchange) {
  return Element(
      u"fms:FmsStatusResponse",
      {Reference(exchange.reference), {u"logicalStatus", u"stateChangesAllowed"}, {u"physicalStatus", u"operational"}});
}

Text IdentifyVfd(Exchange& exchange) {
  return Element(
      u"fms:FmsIdentifyResponse",
      {Reference(exchange.reference), {u"fdt:vendor", u"BREMO"}, {u"modelName", u"VXM"}, {u"revision", u"1"}});
}

Text Read(Exchange& exchange) {
  Bytes value = VfdOf(exchange).Read(IndexOf(exchange), MemberOf(exchange));
  value.resize(std::min(value.size(), exchange.limit));
  return Element(u"fms:FmsReadResponse", {Reference(exchange.reference), {u"fdt:byteArray", ToHex(value)}});
}

Text Write(Exchange& exchange) {
  const auto value = FromHex(exchange.Attribute(u".//@byteArray"));
  if (!value) throw FmsError{5, 5};
  ObjectDictionary& vfd = VfdOf(exchange);
  vfd.Write(IndexOf(exchange), MemberOf(exchange), *value);
  if (&vfd == &exchange.device.blocks) ActOnWrite(vfd, IndexOf(exchange));
  return FmsStandardResponse(exchange, u"FmsWrite");
}

/// Descriptions of an index, a kind (7 for a variable, 9 for a record) and a length each: that of one object, or as
/// many as a message takes from a start index on. Object 0 is itself the description of the dictionary.
Text GetDictionary(Exchange& exchange) {
  constexpr std::size_t kMost = 24;
  const ObjectDictionary& vfd = VfdOf(exchange);
  std::vector<std::uint32_t> indexes = vfd.Indexes();
  const bool single = !exchange.request.SelectSingleNode(u".//fms:StartIndex");
  const auto first = std::ranges::lower_bound(indexes, IndexOf(exchange));
  if (first == indexes.end() || (single && *first != IndexOf(exchange))) throw FmsError{6, 7};
  const auto left = static_cast<std::size_t>(indexes.end() - first);
  const std::size_t count = single ? 1 : std::min(kMost, left);
  Bytes descriptions;
  for (auto index = first; index != first + static_cast<std::ptrdiff_t>(count); ++index) {
    if (*index == 0) {
      descriptions = vfd.Read(0);
      continue;
    }
    const auto isRecord = [&] {
      try {
        return !vfd.Read(*index, 2).empty();
      } catch (const FmsError&) {
        return false;
      }
    };
    for (const Bytes& part : {Wire::U16(*index), Wire::U8(isRecord() ? 9 : 7),
                              Wire::U8(static_cast<std::int64_t>(vfd.Read(*index).size()))}) {
      descriptions.insert(descriptions.end(), part.begin(), part.end());
    }
  }
  return Element(u"fms:FmsGetOdResponse", {Reference(exchange.reference),
                                           {u"moreFollows", !single && count < left ? u"1" : u"0"},
                                           {u"numberOfObjectDescriptions", Format(u"%u", count)},
                                           {u"fdt:byteArray", ToHex(descriptions)}});
}

constexpr Service kAll[] = {
    {u"ConnectRequest", u"connect", Nothing, Connect, LinkError},
    {u"DisconnectRequest", u"disconnect", Nothing, Disconnect, LinkError},
    {u"SmIdentifyRequest", u"identify", Nothing, Identify, IdentifyError},
    {u"SmFindTagQuery", u"find-tag", AskedTag, FindTag, FindTagError},
    {u"fms:FmsInitiateRequest", u"initiate", InitiatedVfdTag, Initiate, InitiateError},
    {u"fms:FmsAbortRequest", u"abort", VfdTag, AbortVfd, ServiceError},
    {u"fms:FmsStatusRequest", u"status", VfdTag, GetStatus, ServiceError},
    {u"fms:FmsIdentifyRequest", u"identify-vfd", VfdTag, IdentifyVfd, ServiceError},
    {u"fms:FmsReadRequest", u"read", ObjectMember, Read, ServiceError},
    {u"fms:FmsWriteRequest", u"write", ObjectAndData, Write, ServiceError},
    {u"fms:FmsGetOdRequest", u"get-od", ObjectMember, GetDictionary, ServiceError},
};

}  // namespace

const std::span<const Service> kServices = kAll;

Text Exchange::Attribute(std::u16string_view query) const {
  const XmlNode attribute = request.SelectSingleNode(query);
  return attribute ? attribute.Value() : Text();
}

Text Exchange::Object() const {
  const Text index = Attribute(u".//@fdt:index");
  return index.empty() || vfdTag != Device::kManagementTag ? index : vfdTag + u":" + index;
}

Text ResponseDocument(const Text& content) {
  return u"<?xml version='1.0'?><FDT xmlns='x-schema:FdtFFH1CommunicationSchema.xml'"
         u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:fftypes='x-schema:FdtFFDataTypesSchema.xml'"
         u" xmlns:fms='x-schema:FdtFFFmsSchema.xml'>" +
         content + u"</FDT>";
}

}  // namespace StandIn
