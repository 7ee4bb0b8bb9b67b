#include "dtm/DeviceModel/services/ParameterChannels.h"

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/documents/Channel.h"
#include "dtm/documents/DeviceType.h"
#include "dtm/foundation/IChannelAdministration.h"
#include "dtm/foundation/XMLLoader.h"

namespace {

const char16_t* GetFFDataType(EValueType type) {
  switch (type) {
    case EUInt8:
    case EEnum8:
    case EBitEnum8:
      return u"Unsigned8";
    case EUInt16:
    case EEnum16:
    case EBitEnum16:
      return u"Unsigned16";
    case EUInt24:
    case EUInt32:
    case EEnum24:
    case EEnum32:
    case EBitEnum24:
    case EBitEnum32:
      return u"Unsigned32";
    case EInt8:
      return u"Integer8";
    case EInt16:
      return u"Integer16";
    case EInt24:
    case EInt32:
      return u"Integer32";
    case EFloat:
    case EDouble:
      return u"FloatingPoint";
    case EOctetString:
      return u"Octet";
    case EDate:
      return u"Date";
    case ETime:
      return u"Time";
    case EFFVisible:
      return u"Visible";
    case EFFTimeValue:
      return u"TimeValue";
    case EBoolean:
      return u"Boolean";
    default:
      return u"other";
  }
}

Text DescribeChannel(const CPrimitiveParameter& parameter, const Text& channelId, std::uint32_t number,
                     const CDeviceType& deviceType) {
  const XmlDocument document = GetXMLLoader().LoadFromString(
      u"<?xml version='1.0'?><FDT xmlns='x-schema:FdtFFChannelParameterSchema.xml'"
      u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:fftypes='x-schema:FdtFFDataTypesSchema.xml'>"
      u"<FDTChannelType><fdt:VersionInformation/></FDTChannelType></FDT>");
  const XmlNode root = document.DocumentElement();
  SetVersionInformation(root.FirstChild().FirstChild(),
                        {parameter.GetName(), deviceType.GetVerInfo_Vendor(), deviceType.GetVerInfo_Version(),
                         deviceType.GetVerInfo_Date()});
  AppendElement(root, u"FDTChannel",
                {{u"fdt:tag", channelId},
                 {u"fdt:id", channelId},
                 {u"protectedByChannelAssignment", u"0"},
                 {u"number", CConversions::ToString(number)},
                 {u"dataType", GetFFDataType(parameter.GetValueType())},
                 {u"fdt:signalType", u"output"}});
  return document.Xml();
}

}  // namespace

bool OfferParameterChannels(const CVirtualMemory& store, const std::vector<ParameterId>& ids,
                            const CDeviceType& deviceType, const ChannelOwner& owner,
                            IChannelAdministration& channels) {
  std::uint32_t number = 0;
  for (const ParameterId id : ids) {
    const CPrimitiveParameter* parameter = store.FindPrimitiveParameter(id);
    if (!parameter) return false;
    const Text channelId = parameter->GetName() + u"_Id";
    const ComPtr<CChannel> channel(new CChannel(kProcessValueChannel, owner));
    channel->SetChannelId(channelId);
    channel->AddSupportedProtocol(kFFH1ProtocolId, u"FF H1");
    CheckResult(channel->SetParameterXML(DescribeChannel(*parameter, channelId, ++number, deviceType)));
    channels.RegisterChannel(channelId, channel.Get());
  }
  return number != 0;
}
