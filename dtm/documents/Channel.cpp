#include "dtm/documents/Channel.h"

#include <algorithm>

#include "dtm/documents/FdtElements.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

namespace {

// What the data set keeps of a channel, and where the channel's documents have it.
constexpr char16_t kTag[] = u"tag";
constexpr char16_t kProtection[] = u"protectedByChannelAssignment";
constexpr char16_t kFrameTag[] = u"frameApplicationTag";
constexpr char16_t kTagPath[] = u"/FDT/*/@fdt:tag";
constexpr char16_t kProtectionPath[] = u"/FDT/*/@protectedByChannelAssignment";
constexpr char16_t kFrameTagPath[] = u"//@frameApplicationTag";
constexpr char16_t kIdPath[] = u"/FDT/*/@fdt:id";

constexpr HRESULT Refusal(std::uint16_t code) { return static_cast<HRESULT>(0x80040000u + code); }

XmlDocument Load(const Text& xml, bool validate = false) {
  return GetXMLLoader().LoadFromString(xml, validate, GetFdtCommonNamespaceManager());
}

XmlDocument CreateBasicParameters() {
  return Load(
      u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTBasicChannelParameterSchema.xml'"
      u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
      u"<FDTChannelType><fdt:VersionInformation name=''/></FDTChannelType>"
      u"<FDTBasicChannel fdt:tag='CHANNEL_TAG' fdt:id='CHANNEL_ID'/></FDT>");
}

bool ReadProtection(const XmlDocument& document) {
  return CConversions::ToBool(CXMLUtilities::GetNodeValue(document, kProtectionPath));
}

/// Checks all that is going to be stored, so that a refused document changes nothing.
XmlDocument LoadParameters(const Text& xml, bool validate) {
  const XmlDocument document = Load(xml, validate);
  const Text tag = CXMLUtilities::GetNodeValue(document, kTagPath);
  // It would break the paths that the frame makes of the tag.
  if (CStringUtilities::Contains(tag, u"/")) throw CBaseException(Here(), 559, tag);
  ReadProtection(document);
  return document;
}

}  // namespace

CChannel::CChannel(std::uint32_t capabilities, const ChannelOwner& owner)
    : CFdtCalls(owner.status),
      capabilities_(capabilities),
      owner_(owner),
      parameters_(CreateBasicParameters()),
      protocols_(Load(u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml'"
                      u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories/></FDT>")) {}

HRESULT CChannel::QueryInterface(const GUID& iid, void** object) {
  const bool isForCommunication = iid == IFdtCommunication::IID || iid == IFdtFunctionBlockData::IID;
  const bool isForChildren =
      iid == IFdtChannelSubTopology::IID || iid == IFdtChannelSubTopology2::IID || iid == IFdtChannelScan::IID;
  const bool isRefused = (isForCommunication && !(capabilities_ & (kCommunicationChannel | kModuleSlotChannel))) ||
                         (isForChildren && !(capabilities_ & kCommunicationChannel));
  return ComObject::QueryInterface(isRefused ? GUID() : iid, object);
}

HRESULT CChannel::SetParameterXML(const Text& parameters) {
  if (channelId_.empty()) return Refusal(528);
  try {
    VARIANT_BOOL isProtected = VARIANT_FALSE;
    IsChannelProtected(&isProtected);
    if (isProtected == VARIANT_TRUE) return Refusal(577);
    parameters_ = LoadParameters(parameters, false);
    StoreProperties(parameters_);
    return S_OK;
  } catch (...) {
    LogCaughtException(owner_.status.GetDtmTag());
    return Refusal(526);
  }
}

HRESULT CChannel::GetParameterXML(Text* parameters) {
  if (!parameters) return E_POINTER;
  *parameters = {};
  if (channelId_.empty()) return Refusal(528);
  return Serve(kAnyState, [&] {
    ApplyStoredProperties(parameters_, false);
    *parameters = parameters_.Xml();
  });
}

HRESULT CChannel::IsChannelProtected(VARIANT_BOOL* isProtected) {
  if (!isProtected) return E_POINTER;
  *isProtected = CConversions::ToVariantBool(IsProcessValue() && FindProperty(kProtection) == u"1");
  return S_OK;
}

HRESULT CChannel::GetCapabilityFlags(std::uint32_t* flags) {
  if (!flags) return E_POINTER;
  *flags = capabilities_;
  return S_OK;
}

HRESULT CChannel::GetChannelId(Text* id) {
  if (!id) return E_POINTER;
  *id = channelId_;
  return S_OK;
}

HRESULT CChannel::SetChannelId(const Text& id) {
  if (id == channelId_) return S_OK;
  if (!channelId_.empty()) {
    GetLogger().Log(2, owner_.status.GetDtmTag(), Here(), u"Channel ID ignored. Already set!", id);
    return S_OK;
  }
  channelId_ = id;
  return Serve(kAnyState, [&] { StoreProperties(parameters_); });
}

HRESULT CChannel::GetChannelTag(Text* tag) {
  if (!tag) return E_POINTER;
  *tag = FindProperty(kTag).value_or(Text());
  return S_OK;
}

HRESULT CChannel::SetChannelTag(const Text& tag) {
  return Serve(kAnyState, [&] { SetProperty(kTag, tag); });
}

HRESULT CChannel::GetSupportedProtocolsXML(Text* protocols) {
  if (!protocols) return E_POINTER;
  *protocols = {};
  if (!CXMLUtilities::NodeExists(protocols_, u"//fdt:BusCategory")) return Refusal(528);
  *protocols = protocols_.Xml();
  GetXMLLoader().IsValid(Here(), *protocols);  // a frame may do with a document that its schemas refuse
  return S_OK;
}

HRESULT CChannel::AddSupportedProtocol(const Text& protocolId, const Text& name) {
  return Serve(kAnyState, [&] {
    const XmlNode category = AppendElement(protocols_.SelectSingleNode(u"//fdt:BusCategories"), u"fdt:BusCategory",
                                           {{u"busCategory", protocolId}, {u"busCategoryName", name}});
    AppendElement(category, u"fdt:CommunicationTypeEntry", {{u"communicationType", CommunicationTypeToString(0)}});
  });
}

HRESULT CChannel::GetChannelPath(Text* path) {
  return Answer(DtmCallCondition::Channel, path,
                [&] { return CombineSlashPath(owner_.status.GetSystemTag(), channelId_); });
}

HRESULT CChannel::GetChannelParameters(const Text&, const Text& protocolId, Text* parameters) {
  return Answer(DtmCallCondition::Channel, parameters, [&] {
    Text answer = owner_.handler ? owner_.handler->GetChannelParameters(channelId_, protocolId) : Text();
    if (CStringUtilities::IsEqual(answer, u"UNSUPPORTED", true)) return Text();
    if (!answer.empty()) return answer;
    if (IsProtocolSupported(protocolId)) {
      GetParameterXML(&answer);
      return answer;
    }
    GetLogger().Log(2, owner_.status.GetDtmTag(), Here(),
                    u"Protocol is not supported. Did you forget to call AddSupportedProtocol()?", protocolId);
    const XmlDocument basic = CreateBasicParameters();
    ApplyStoredProperties(basic, true);
    return basic.Xml();
  });
}

HRESULT CChannel::SetChannelParameters(const Text&, const Text& protocolId, const Text& parameters,
                                       VARIANT_BOOL* accepted) {
  const HRESULT result = Answer(DtmCallCondition::Channel, accepted, [&] {
    struct DataSetLock {
      explicit DataSetLock(IPersistenceManager& dataSet) : dataSet(dataSet) {
        if (!dataSet.Lock()) throw CBaseException(Here(), 561);
      }
      ~DataSetLock() { dataSet.Unlock(); }
      IPersistenceManager& dataSet;
    } const lock(owner_.dataSet);

    const XmlDocument document = LoadParameters(parameters, true);
    if (CXMLUtilities::GetNodeValue(document, kIdPath) != channelId_) throw CBaseException(Here(), 526, parameters);
    if (owner_.handler && !owner_.handler->AcceptChannelParameters(channelId_, protocolId, parameters)) {
      throw CBaseException(Here(), 569, channelId_);
    }
    if (!IsProtocolSupported(protocolId)) throw CBaseException(Here(), 557, protocolId);
    StoreProperties(document);
    owner_.dataSet.Publish();
    return true;
  });
  if (accepted && *accepted != VARIANT_TRUE) {
    owner_.notification.SignalError(CBaseException(Here(), 569).GetErrorText());
  }
  return result;
}

bool CChannel::IsProtocolSupported(std::u16string_view protocolId) const {
  const std::vector<XmlNode> protocols = protocols_.SelectNodes(u"//@busCategory");
  return std::ranges::any_of(protocols, [&](const XmlNode& protocol) {
    return CStringUtilities::IsEqual(protocol.Value(), protocolId, true);
  });
}

std::optional<Text> CChannel::FindProperty(std::u16string_view name) const {
  try {
    return owner_.dataSet.GetItem(u"ChannelProperty::" + channelId_ + u"::" + name).TextValue();
  } catch (const std::runtime_error&) {
    return std::nullopt;
  }
}

void CChannel::SetProperty(std::u16string_view name, const Text& value) {
  owner_.dataSet.SetItem(u"ChannelProperty::" + channelId_ + u"::" + name, value);
}

void CChannel::StoreProperties(const XmlDocument& document) {
  SetProperty(kTag, CXMLUtilities::GetNodeValue(document, kTagPath));
  if (!IsProcessValue()) return;
  SetProperty(kProtection, CConversions::ToString(ReadProtection(document)));
  const Text frameTag = CXMLUtilities::GetNodeValue(document, kFrameTagPath);
  if (!frameTag.empty()) SetProperty(kFrameTag, frameTag);
}

void CChannel::ApplyStoredProperties(const XmlDocument& document, bool tagOnly) const {
  const auto apply = [&](const char16_t* name, const char16_t* path) {
    if (const std::optional<Text> value = FindProperty(name)) CXMLUtilities::SetNodeValue(document, path, *value);
  };
  CXMLUtilities::SetNodeValue(document, kIdPath, channelId_);
  apply(kTag, kTagPath);
  if (tagOnly || !IsProcessValue()) return;
  apply(kProtection, kProtectionPath);
  apply(kFrameTag, kFrameTagPath);
}
