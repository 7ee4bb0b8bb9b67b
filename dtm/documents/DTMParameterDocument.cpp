#include "dtm/documents/DTMParameterDocument.h"

#include <algorithm>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "dtm/foundation/Translator.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

namespace {

constexpr char16_t kTag[] = u"//FDT/DtmDevice/@fdt:tag";
constexpr char16_t kDataSetState[] = u"//FDT/@fdt:dataSetState";

void RemoveIfPresent(const XmlNode& element) {
  if (element) CXMLUtilities::RemoveXMLElement(element);
}

/// Tells the frame which protocols the channel speaks and what it is there for.
void WriteChannelInformation(const ComPtr<IFdtChannel>& channel, const XmlNode& reference) {
  const ComPtr<IChannelConfiguration> configuration = channel.Query<IChannelConfiguration>();
  if (!configuration) return;
  std::uint32_t capabilities = 0;
  CheckResult(configuration->GetCapabilityFlags(&capabilities));
  Text protocols;
  // A channel without protocols refuses to list them.
  if (Failed(configuration->GetSupportedProtocolsXML(&protocols)) || protocols.empty()) return;

  const XmlNode information = AppendElement(reference, u"fdt:ChannelInformation");
  const std::vector<XmlNode> categories =
      GetXMLLoader().LoadFromString(protocols, true, GetFdtCommonNamespaceManager()).SelectNodes(u"//fdt:BusCategory");
  if (!categories.empty()) {
    const XmlNode list = AppendElement(information, u"fdt:BusCategories");
    for (const XmlNode& category : categories) {
      AppendElement(list, u"fdt:BusCategory", {{u"busCategory", category.GetAttribute(u"busCategory")}});
    }
  }
  const XmlNode modes = AppendElement(information, u"fdt:ChannelModes");
  std::uint32_t flag = 1;
  for (const char16_t* mode : {u"communication", u"moduleSlot", u"processValue"}) {
    if (capabilities & flag) AppendElement(modes, u"fdt:ChannelMode", {{u"channelMode", mode}});
    flag <<= 1;
  }
}

}  // namespace

void CDTMParameterDocument::LoadDefaultTemplate() {
  LoadTemplate(
      u"<?xml version='1.0'?>"
      u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'"
      u" fdt:storageState='persistent' fdt:dataSetState='default'>"
      u"<fdt:DtmDeviceType/><DtmDevice fdt:tag=''/></FDT>");
}

void CDTMParameterDocument::LoadTemplate(const Text& xml) {
  // No text keys here: what a user typed may well stand in braces.
  document_ = GetXMLLoader().LoadFromString(xml, false, GetFdtCommonNamespaceManager());
}

void CDTMParameterDocument::LoadTemplateFromFile(const Text& path) {
  const XmlDocument document = GetXMLLoader().LoadFromFile(path, false, GetFdtCommonNamespaceManager());
  CTranslator::TranslateAttributeValues(document);
  document_ = document;
}

Text CDTMParameterDocument::GetParameters(const ParameterDocumentSource& dtm) {
  GetLogger().Log(5, {}, Here());
  try {
    if (!document_) throw CBaseException(Here(), 528);
    SetTag(dtm.status.GetDtmTag());
    CXMLUtilities::SetNodeValue(document_, u"//FDT/@fdt:storageState",
                                dtm.dataSet.IsDirty() ? u"transient" : u"persistent");
    SetDataSetState(dtm.status.GetDataSetState());
    FillDeviceType(dtm.deviceType);
    FillChannels(dtm.channels);
    if (dtm.status.IsFdtVersion121()) SetModifiedInDevice(dtm.status.GetIsModifiedInDevice());
    dtm.complete(*this);
    return GetXML();
  } catch (...) {
    RethrowCaughtException();
  }
}

Text CDTMParameterDocument::GetTag() const { return CXMLUtilities::GetNodeValue(document_, kTag); }
void CDTMParameterDocument::SetTag(const Text& tag) { CXMLUtilities::SetNodeValue(document_, kTag, tag); }

EDataSetState CDTMParameterDocument::GetDataSetState() const {
  return static_cast<EDataSetState>(StringToDataSetState(CXMLUtilities::GetNodeValue(document_, kDataSetState)));
}

void CDTMParameterDocument::SetDataSetState(EDataSetState state) {
  CXMLUtilities::SetNodeValue(document_, kDataSetState, DataSetStateToString(state));
}

bool CDTMParameterDocument::GetModifiedInDevice() const {
  return CConversions::ToBool(CXMLUtilities::GetNodeValue(document_, u"//FDT/@fdt:modifiedInDevice"));
}

void CDTMParameterDocument::SetModifiedInDevice(bool modified) {
  CXMLUtilities::SetAttributeValue(document_, u"//FDT", u"fdt:modifiedInDevice", CConversions::ToString(modified));
}

void CDTMParameterDocument::InsertBusInformation(const CBusInformation& busInformation) {
  const XmlNode element = busInformation.GetClonedNode();
  RemoveIfPresent(document_.SelectSingleNode(u"//BusInformation"));
  CXMLUtilities::InsertAfterLeadingSiblings(document_.SelectSingleNode(u"//DtmDevice"), element,
                                            {u"ChannelReferences"});
}

bool CDTMParameterDocument::HasExportedVariables() const {
  return CXMLUtilities::NodeExists(document_, u"/FDT/DtmDevice/ExportedVariables");
}

void CDTMParameterDocument::FillDeviceType(const CDeviceType& deviceType) {
  const XmlNode copy = deviceType.GetNode();
  RemoveIfPresent(document_.SelectSingleNode(u"//fdt:DtmDeviceType"));
  CXMLUtilities::AppendChildAt(document_, u"//FDT", copy, false, true);
}

void CDTMParameterDocument::FillChannels(IChannelAdministration& channels) {
  RemoveIfPresent(document_.SelectSingleNode(u"//DtmDevice/fdt:ChannelReferences"));
  const ComPtr<IChannelCollection> collection = channels.GetChannelCollection();
  std::int32_t count = 0;
  CheckResult(collection->GetCount(&count));

  // The topology inside a device has references of its own to its channels.
  const bool hasTopology = CXMLUtilities::NodeExists(document_, u"//InternalTopology");
  const auto isReferenced = [&](const Text& id) {
    const std::vector<XmlNode> ids = document_.SelectNodes(u"//fdt:ChannelReference/@idref");
    return std::any_of(ids.begin(), ids.end(), [&](const XmlNode& other) { return other.Value() == id; });
  };

  XmlNode references;
  for (std::int32_t i = 1; i <= count; ++i) {
    IFdtChannel* item = nullptr;
    CheckResult(collection->GetItem(Variant(i), &item));
    const ComPtr<IFdtChannel> channel = ComPtr<IFdtChannel>::Attach(item);
    if (!channel) continue;
    Text path;
    CheckResult(channel->GetChannelPath(&path));
    const Text id = CStringUtilities::GetTextAfterLastOf(path, u"/");
    if (hasTopology && isReferenced(id)) continue;
    if (!references) {
      references = CreateElement(document_, u"fdt:ChannelReferences");
      CXMLUtilities::AppendChildAt(document_, u"//DtmDevice", references, false, true);
    }
    WriteChannelInformation(channel, AppendElement(references, u"fdt:ChannelReference", {{u"idref", id}}));
  }
}
