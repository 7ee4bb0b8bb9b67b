#include "dtm/FF/FFXMLExtractor.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/XMLLoader.h"
#include "platform/text/Format.h"

namespace {

constexpr std::u16string_view kCommunicationReference = u"//@fftypes:communicationReference";

const CNamespaceManager& GetNamespaces() {
  static const CNamespaceManager namespaces = {
      {u"dt", u"urn:schemas-microsoft-com:datatypes"},
      {u"fdt", u"x-schema:FDTDataTypesSchema.xml"},
      {u"fftypes", u"x-schema:FdtFFDataTypesSchema.xml"},
      {u"fdtffdevice", u"x-schema:DtmFFSchema.xml"},
      {u"ffhse", u"x-schema:FdtFFHseCommunicationSchema.xml"},
      {u"ffblock", u"x-schema:FdtFFBlockSchema.xml"},
      {u"fieldbusident", u"x-schema:FDTFieldbusIdentSchema.xml"},
      {u"fms", u"x-schema:FdtFFFmsSchema.xml"},
      {u"ffh1", u"x-schema:FdtFFH1CommunicationSchema.xml"},
  };
  return namespaces;
}

void Convert(const Text& text, Text& value) { value = text; }
void Convert(const Text& text, bool& value) { value = CConversions::ToBool(text); }
void Convert(const Text& text, std::int8_t& value) { value = CConversions::ToInt8(text); }
void Convert(const Text& text, std::uint8_t& value) { value = CConversions::ToUInt8(text); }
void Convert(const Text& text, std::int16_t& value) { value = CConversions::ToInt16(text); }
void Convert(const Text& text, std::uint16_t& value) { value = CConversions::ToUInt16(text); }
void Convert(const Text& text, std::int32_t& value) { value = CConversions::ToInt32(text); }
void Convert(const Text& text, std::uint32_t& value) { value = CConversions::ToUInt32(text); }

template <typename T>
T GetValue(const XmlNode& node) {
  T value;
  Convert(node.Value(), value);
  return value;
}

}  // namespace

void CFFH1XMLExtractor::LoadXML(const Text& answer) {
  answer_ = GetXMLLoader().LoadFromString(answer, false, GetNamespaces());
}

XmlNode CFFH1XMLExtractor::GetNode(std::u16string_view query, bool mustExist) const {
  if (!answer_) throw CBaseException(Here(), 528);
  const XmlNode node = answer_.SelectSingleNode(query);
  if (!node && mustExist) throw CBaseException(Here(), 545, query);
  return node;
}

template <typename T>
T CFFH1XMLExtractor::Get(std::u16string_view query) const {
  return GetValue<T>(GetNode(query, true));
}

template <typename T>
T CFFH1XMLExtractor::Get(std::u16string_view query, std::u16string_view otherQuery) const {
  const XmlNode node = GetNode(query, false);
  return GetValue<T>(node ? node : GetNode(otherQuery, true));
}

template <typename T>
std::optional<T> CFFH1XMLExtractor::Find(std::u16string_view query) const {
  const XmlNode node = GetNode(query, false);
  return node ? std::optional(GetValue<T>(node)) : std::nullopt;
}

Text CFFH1XMLExtractor::FindText(std::u16string_view query) const { return Find<Text>(query).value_or(Text()); }

std::optional<CSmStandardResponse> CFFH1XMLExtractor::GetSmStandardResponse() const {
  if (!Contains(u"//SmStandardResponse")) return {};
  return CSmStandardResponse{.communicationReference = Get<Text>(kCommunicationReference),
                             .reasonCode = ParseSmResult(Get<Text>(u"//@reasonCode")),
                             .smService = ParseSmService(Get<Text>(u"//@fftypes:smServiceID"))};
}

std::optional<CFmsServiceError> CFFH1XMLExtractor::GetFmsServiceError() const {
  if (!Contains(u"//fms:FmsServiceError")) return {};
  CFmsServiceError error{.communicationReference = Get<Text>(kCommunicationReference), .errorInfo = GetErrorInfo()};
  if (!Contains(u"//fms:CommonErrorType")) error.index = Get<std::uint32_t>(u"//@fdt:index");
  return error;
}

std::optional<CFmsInitiateError> CFFH1XMLExtractor::GetFmsInitiateError() const {
  if (!Contains(u"//fms:FmsInitiateError")) return {};
  return CFmsInitiateError{
      .communicationReference = FindText(kCommunicationReference),
      .errorInfo = GetErrorInfo(),
      .maxFmsPduSendingCalled = Find<std::uint8_t>(u"//@maxFmsPduSendingCalled"),
      .maxFmsPduReceivingCalled = Find<std::uint8_t>(u"//@maxFmsPduReceivingCalled"),
      .fmsFeaturesSupported = FindText(u"//@fftypes:fmsFeaturesSupported"),
  };
}

CErrorInfo CFFH1XMLExtractor::GetErrorInfo() const {
  CErrorInfo info{
      .errorClass = Get<std::int8_t>(u"//@errorClass"),
      .errorCode = Get<std::int8_t>(u"//@errorCode"),
      .additionalCode = Find<std::int16_t>(u"//@additionalCode"),
      .additionalDescription = FindText(u"//@additionalDescription"),
  };
  if (Contains(u"//fms:ErrorDescription")) info.description = {GetEnumeratorEntry(0), GetEnumeratorEntry(1)};
  return info;
}

CEnumeratorEntry CFFH1XMLExtractor::GetEnumeratorEntry(int position) const {
  const Text entry = Format(u"//fms:ErrorDescription/fdt:EnumeratorEntry[%d]/", position);
  return {.index = Get<std::uint32_t>(entry + u"@index"),
          .name = Get<Text>(entry + u"@name"),
          .descriptor = FindText(entry + u"@descriptor")};
}

void CFFH1XMLExtractor::GetSmReply(CSmIdentifyResponse& reply) const {
  reply = {.communicationReference = Get<Text>(kCommunicationReference)};
  for (int position = 0;; ++position) {
    const Text entry = Format(u"//SmIdentifyResponseEntry[%d]", position);
    if (!Contains(entry)) return;
    reply.entries.push_back(
        {.tag = Get<Text>(entry + u"/@fdt:tag"), .deviceId = Get<Text>(entry + u"/@fftypes:devID")});
  }
}

void CFFH1XMLExtractor::GetSmReply(CSmReplyPhysicalDevice& reply) const {
  reply.deviceId = Get<Text>(u"//@fftypes:devID", u"//@devID");
}

void CFFH1XMLExtractor::GetSmReply(CSmReplyVFD& reply) const {
  reply = {.vfdRef = Get<std::uint32_t>(u"//@fftypes:vfdRef", u"//@vfdRef"),
           .versionOd = Get<std::int16_t>(u"//@fftypes:versionOd"),
           .moreVcrl = Find<bool>(u"//@moreVCRL")};
  const auto count = Get<std::uint32_t>(u"//@fftypes:listCount", u"//@listCount");
  for (std::uint32_t position = 0; position < count; ++position) {
    reply.indexList.push_back(
        Get<std::uint32_t>(Format(u"//fftypes:IndexList/fftypes:Index[%u]/@fdt:index", position)));
  }
}

void CFFH1XMLExtractor::GetSmReply(CSmReplyFB& reply) const {
  GetSmReply(static_cast<CSmReplyVFD&>(reply));
  reply.index = Get<std::uint32_t>(u"//@fdt:index");
}

CFmsInitiateResponse CFFH1XMLExtractor::GetFmsInitiateResponse() const {
  return {.communicationReference = Get<Text>(kCommunicationReference),
          .versionOd = Find<std::int16_t>(u"//@fftypes:versionOd"),
          .profileNumberCalled = Find<std::uint16_t>(u"//@profileNumberCalled"),
          .accessProtectionSupportedCalled = Find<bool>(u"//@accessProtectionSupportedCalled"),
          .passwordAndAccessGroupsCalled = Find<std::uint16_t>(u"//@passwordAndAccessGroupsCalled")};
}

EFmsService CFFH1XMLExtractor::GetResponseType() const { return ParseFmsService(Get<Text>(u"//@responseType")); }
Text CFFH1XMLExtractor::GetByteArray() const {
  const auto data = Find<Text>(u"//@fdt:byteArray");
  return data ? *data : FindText(u"//@byteArray");
}
ELogicalStatus CFFH1XMLExtractor::GetLogicalStatus() const {
  return ParseLogicalStatus(Get<Text>(u"//@logicalStatus"));
}
EPhysicalStatus CFFH1XMLExtractor::GetPhysicalStatus() const {
  return ParsePhysicalStatus(Get<Text>(u"//@physicalStatus"));
}
Text CFFH1XMLExtractor::GetVendor() const { return Get<Text>(u"//@fdt:vendor"); }
Text CFFH1XMLExtractor::GetModelName() const { return Get<Text>(u"//@modelName"); }
Text CFFH1XMLExtractor::GetRevision() const { return Get<Text>(u"//@revision"); }
bool CFFH1XMLExtractor::GetMoreFollows() const { return Get<bool>(u"//@moreFollows"); }
std::uint8_t CFFH1XMLExtractor::GetNumberOfObjectDescriptions() const {
  return static_cast<std::uint8_t>(Get<std::int32_t>(u"//@numberOfObjectDescriptions"));
}
