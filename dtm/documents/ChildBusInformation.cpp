#include "dtm/documents/ChildBusInformation.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "dtm/foundation/XmlBuilder.h"

namespace {

/// The address stands in one element inside "BusInformation".
struct Protocol {
  const char16_t* id;
  const char16_t* required;  ///< a document without this node has no address; with it, the address must be there
  const char16_t* element;
  const char16_t* address;
  const char16_t* configuration;  ///< a second attribute, which belongs to the address; null for none
  std::uint32_t highestAddress;   ///< 0 when the address is a name made of digits: then "05" is not "5"
};

constexpr Protocol kProtocols[] = {
    {u"036D1498-387B-11D4-86E1-00E0987270B9", u"//BusInformation/SlaveAddress", u"SlaveAddress", u"slaveAddress",
     nullptr, 0},
    {u"036D1499-387B-11D4-86E1-00E0987270B9", u"//BusInformation", u"MasterSlaveBus", u"busAddress",
     u"busMasterConfigurationPart", 255},
};

class ChildBusInformation final : public CBusInformation {
 public:
  explicit ChildBusInformation(const Protocol& protocol) : protocol_(protocol) {}

  void Parse(const Text& xml) override;
  Text BuildXml() const override;
  bool IsSameBusAddress(const CBusInformation& other) const override;
  std::unique_ptr<CBusInformation> Clone() const override { return std::make_unique<ChildBusInformation>(*this); }

 private:
  struct Values {
    Text address;
    Text configuration;
    Text readAccess;
    Text writeAccess;
  };

  const Protocol& protocol_;
  Values values_;
};

void ChildBusInformation::Parse(const Text& xml) {
  try {
    values_ = {};
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, false, GetFdtCommonNamespaceManager());
    if (document.SelectSingleNode(protocol_.required)) {
      const auto read = [&, path = Text(u"//BusInformation/") + protocol_.element + u"/@"](const char16_t* attribute,
                                                                                           bool mustExist) {
        return CXMLUtilities::GetNodeValue(document, path + attribute, mustExist);
      };
      Values values{.address = read(protocol_.address, true),
                    .configuration = protocol_.configuration ? read(protocol_.configuration, true) : Text(),
                    .readAccess = read(u"fdt:readAccess", false),
                    .writeAccess = read(u"fdt:writeAccess", false)};
      const std::uint32_t number = CConversions::ToUnsignedLong(values.address);
      if (protocol_.highestAddress != 0) values.address = CConversions::ToString(number);
      values_ = values;
    }
    SetDirty();
  } catch (...) {
    RethrowCaughtException();
  }
}

Text ChildBusInformation::BuildXml() const {
  static const Text parameterDocument = u"x-schema:DTMParameterSchema.xml";
  CXmlBuilder builder;
  builder.AddElement(u"BusInformation", parameterDocument);
  if (!values_.readAccess.empty() || !values_.writeAccess.empty()) {
    builder.SetAttribute(u"xmlns:fdt", u"x-schema:FDTDataTypesSchema.xml");
  }
  builder.AddElement(protocol_.element, parameterDocument);
  builder.SetAttribute(protocol_.address, values_.address);
  if (protocol_.configuration) builder.SetAttribute(protocol_.configuration, values_.configuration);
  if (!values_.readAccess.empty()) builder.SetAttribute(u"fdt:readAccess", values_.readAccess);
  if (!values_.writeAccess.empty()) builder.SetAttribute(u"fdt:writeAccess", values_.writeAccess);
  return builder.GetXML();
}

bool ChildBusInformation::IsSameBusAddress(const CBusInformation& other) const {
  const auto& same = dynamic_cast<const ChildBusInformation&>(other);
  if (&same.protocol_ != &protocol_ || same.values_.address != values_.address ||
      same.values_.configuration != values_.configuration) {
    return false;
  }
  // No two devices share an address that the bus does not have.
  return protocol_.highestAddress == 0 ||
         (!values_.address.empty() && CConversions::ToUnsignedLong(values_.address) <= protocol_.highestAddress);
}

}  // namespace

std::unique_ptr<CBusInformation> CreateBusInformation(const Text& protocolId) {
  for (const Protocol& protocol : kProtocols) {
    if (CStringUtilities::IsEqual(protocol.id, protocolId, true))
      return std::make_unique<ChildBusInformation>(protocol);
  }
  return nullptr;
}
