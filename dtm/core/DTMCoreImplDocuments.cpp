#include "dtm/core/DTMCoreImpl.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/XMLUtilities.h"
#include "platform/text/Format.h"

// The bus information of the device, its address and its tag, as frame and DTM exchange them in the parameter document.

namespace {

/// A value that the document tells other programs in a form of their own.
struct ExportedVariable {
  const char16_t* name;
  const char16_t* dataType;
  const char16_t* element;
  const char16_t* attribute;

  XmlNode Find(const CDTMParameterDocument& document) const {
    return document.GetDocument().SelectSingleNode(Format(u"//fdt:DtmVariable[@name='%s']", name));
  }
  void Write(const CDTMParameterDocument& document, const XmlNode& variables, const Text& value) const {
    XmlNode variable = Find(document);
    if (!variable) {
      variable = AppendElement(variables, u"fdt:DtmVariable", {{u"name", name}});
      const XmlNode variant =
          AppendElement(AppendElement(variable, u"fdt:Value"), u"fdt:Variant", {{u"dataType", dataType}});
      AppendElement(variant, element);
    }
    CXMLUtilities::SetAttributeValue(variable, Text(u".//") + element, attribute, value);
  }
};

constexpr ExportedVariable kTag{u"Vfd.0.PdTag", u"ascii", u"fdt:StringData", u"string"};
constexpr ExportedVariable kAddress{u"Vfd.0.Address", u"int", u"fdt:NumberData", u"number"};

void WriteExportedVariables(const CDTMParameterDocument& document, const Text& tag, std::uint32_t address) {
  const XmlNode device = document.GetDocument().SelectSingleNode(u"//DtmDevice");
  const XmlNode variables = GetOrAppendElement(GetOrAppendElement(device, u"ExportedVariables"), u"fdt:DtmVariables");
  variables.SetAttribute(u"name", u"DTM Variables");
  kTag.Write(document, variables, tag);
  kAddress.Write(document, variables, CConversions::ToString(address));
}

/// Builds the bus information, from the device if that can be done now. One complete reading is enough: later the
/// controls may ask for another. True for that one.
bool BuildBusInformation(CDevice& device) {
  bool isRead = false;
  const auto read = [&] { isRead = device.busInformation.Build(true); };
  const bool isWanted = !device.isBusInformationRead && IsCommunicationState(device.dtm.status.GetState());
  if (!isWanted || !device.worker.RunAlone(read)) device.busInformation.Build(false);
  if (isRead) device.isBusInformationRead = true;
  return isRead;
}

/// The frame may change the address in any of three places.
std::uint16_t FindChangedAddress(const CFFBusInfoBuilder& current, const CFFBusInfoBuilder& changed,
                                 const CDTMParameterDocument& document) {
  const std::uint16_t address = current.GetThisNode();
  if (changed.GetThisNode() != address) return changed.GetThisNode();
  if (changed.GetNodeId() != current.GetNodeId()) return changed.GetNodeId();
  const XmlNode variable = kAddress.Find(document);
  if (!variable) return address;
  return CConversions::ToUInt16(
      CXMLUtilities::GetAttributeValue(variable, Text(u".//") + kAddress.element, kAddress.attribute));
}

}  // namespace

void CDTMCoreImpl::CompleteParameterDocument(CDTMParameterDocument& document) try {
  CDevice& device = Device();
  const bool isNew = BuildBusInformation(device);
  document.InsertBusInformation(device.busInformation);
  WriteExportedVariables(document, dtm_.tag.GetValue(), device.busInformation.GetThisNode());
  // Whoever saves gets only what was published. The frame may come back here meanwhile.
  if (isNew) dtm_.dataSet.SaveChanges();
} catch (...) {
  LogCaughtException(dtm_.status.GetDtmTag());  // the frame gets the rest of the document
}

bool CDTMCoreImpl::AcceptParameterDocument(const CDTMParameterDocument& document) {
  CDevice& device = Device();
  CFFBusInfoBuilder& busInformation = device.busInformation;
  const bool hasBusInformation = CXMLUtilities::NodeExists(document.GetDocument(), u"//BusInformation");

  // Nothing changes before all of the document is known to be good.
  const std::unique_ptr<CBusInformation> changed = busInformation.Clone();
  if (hasBusInformation) document.ParseBusInformation(*changed);
  const std::uint16_t address =
      FindChangedAddress(busInformation, dynamic_cast<const CFFBusInfoBuilder&>(*changed), document);
  const bool isMoved = address != busInformation.GetThisNode();
  if (isMoved) device.access.SetDeviceNodeId(address);

  if (hasBusInformation) document.ParseBusInformation(busInformation);
  if (isMoved) {
    busInformation.SetThisNode(address);
    busInformation.SetNodeId(address);
  }
  // A document without a tag does not take away the user's.
  const bool isRenamed = CXMLUtilities::NodeExists(document.GetDocument(), u"//DtmDevice/@fdt:tag") &&
                         document.GetTag() != dtm_.tag.GetValue();
  if (isRenamed) dtm_.tag.SetIfDifferent(document.GetTag());
  return isMoved || isRenamed;
}
