/*
 * Runs CXMLTagFilter over small documents and compares the result with text written out by hand.
 * The fixture builds a status object and a filter that reads it, and Check passes one filter
 * method, chosen by member pointer, through the same wrapping and comparison. A filter changes a
 * document only while the status does not report the newer version, so the last test switches that
 * version on the shared status and expects the text back unchanged.
 */
#include <gtest/gtest.h>

#include "dtm/core/DTMStatus.h"
#include "dtm/core/XMLTagFilter.h"

namespace {

struct Controls : IUIManager {
  void NotifyAll(std::int32_t, const Text&) override {}
  void NotifyControl(const Text&, std::int32_t, const Text&) override {}
  bool HasControl(const Text&, std::int32_t) const override { return false; }
  bool RequestOpenControl(std::int32_t) override { return false; }
};

// The members are built in the order they are declared, and each takes the one before it, so
// controls, status and filter must stay in this order.
struct XMLTagFilter : testing::Test {
  Controls controls;
  CDTMStatus status{controls, [] { return Text(u"T1"); }};
  CXMLTagFilter filter{status};

  using Operation = Text (CXMLTagFilter::*)(const Text&) const;
  /// Both documents are given without their root element, which declares the prefixes.
  void Check(Operation operation, const Text& attributes, const Text& before, const Text& after) {
    const Text declarations = u" xmlns:fdt=\"f\" xmlns:appId=\"a\"";
    const Text filtered =
        (filter.*operation)(u"<FDT xmlns=\"x\"" + declarations + attributes + u">" + before + u"</FDT>");
    const Text expected = u"<FDT xmlns=\"x\"" + declarations + u">" + after + u"</FDT>";
    // Searching for the expected text lets the filter put something in front of the root element.
    // The extra root attributes appear only in the input, so a match also proves that they were
    // removed.
    EXPECT_NE(filtered.find(expected), Text::npos) << "is       " << filtered << "\nexpected " << expected;
  }
};

}  // namespace

TEST_F(XMLTagFilter, TakesTheNewerPartsOutOfTheParameterDocument) {
  Check(&CXMLTagFilter::FilterParameterDocument, u" fdt:modifiedInDevice=\"1\"",
        u"<fdt:DtmDeviceType dtmDevTypeID=\"1\"/><DtmDevice>"
        u"<BusInformation fdt:busCategory=\"b\" "
        u"n=\"1\"><fdt:BusRedundancy/><SlaveAddress/><UserDefinedBus/></BusInformation>"
        u"<BusInformation n=\"2\"/><BusInformation n=\"3\"/>"
        u"<fdt:UpperRange><fdt:NumberData/><fdt:StringData/></fdt:UpperRange><fdt:UpperRawValue/></DtmDevice>",
        u"<fdt:DtmDeviceType/><DtmDevice><BusInformation n=\"1\"><SlaveAddress/></BusInformation>"
        u"<fdt:UpperRange><fdt:NumberData/></fdt:UpperRange></DtmDevice>");
}

// In the first type the icon without a state wins, path 2, although path 1 comes earlier. The
// second type has no such icon, so the "device" one stays, path 4, and loses its state attribute.
TEST_F(XMLTagFilter, LeavesOneIconAndKnownClassesInTheInformationDocument) {
  Check(
      &CXMLTagFilter::FilterInformationDocument, u"",
      u"<FDTVersion major=\"1\" release=\"1\" build=\"5\"/><DtmDeviceTypes>"
      u"<fdt:DtmDeviceType classificationId=\"universal\">"
      u"<fdt:DeviceIcon deviceGraphicState=\"oem\" path=\"1\"/><fdt:DeviceIcon path=\"2\"/><fdt:DeviceIcon path=\"3\"/>"
      u"</fdt:DtmDeviceType><fdt:DtmDeviceType classificationId=\"flow\">"
      u"<fdt:DeviceIcon deviceGraphicState=\"device\" path=\"4\"/><fdt:DeviceIcon deviceGraphicState=\"oem\"/>"
      u"</fdt:DtmDeviceType></DtmDeviceTypes>",
      u"<FDTVersion major=\"1\"/><DtmDeviceTypes><fdt:DtmDeviceType><fdt:DeviceIcon path=\"2\"/></fdt:DtmDeviceType>"
      u"<fdt:DtmDeviceType classificationId=\"flow\"><fdt:DeviceIcon "
      u"path=\"4\"/></fdt:DtmDeviceType></DtmDeviceTypes>");
}

// The group and the function inside it take their label from their ApplicationId child, which
// disappears. The StandardFunction outside the group stays as it is, and the last list loses only
// fdtCalibration.
TEST_F(XMLTagFilter, TurnsNewStandardFunctionsIntoOrdinaryOnes) {
  Check(
      &CXMLTagFilter::FilterFunctionsDocument, u" defaultFunctionId=\"3\"",
      u"<StandardFunctions moduleId=\"1\"><appId:ApplicationId applicationId=\"fdtMainOperation\"/>"
      u"<StandardFunction id=\"7\" printableStandardFunction=\"1\"><appId:ApplicationId applicationId=\"fdtIdentify\"/>"
      u"</StandardFunction></StandardFunctions>"
      u"<StandardFunction id=\"2\"><appId:ApplicationId applicationId=\"fdtObserve\"/></StandardFunction>"
      u"<Function><appId:FDTApplicationIds><appId:ApplicationId applicationId=\"fdtCalibration\"/>"
      u"<appId:ApplicationId applicationId=\"fdtForce\"/></appId:FDTApplicationIds></Function>",
      u"<Functions label=\"fdtMainOperation\"><Function id=\"7\" label=\"fdtIdentify\" printable=\"1\"/></Functions>"
      u"<StandardFunction id=\"2\"><appId:ApplicationId applicationId=\"fdtObserve\"/></StandardFunction>"
      u"<Function><appId:FDTApplicationIds><appId:ApplicationId applicationId=\"fdtForce\"/></appId:FDTApplicationIds>"
      u"</Function>");
}

TEST_F(XMLTagFilter, KeepsWhatItCannotReadAndWhatTheFrameKnows) {
  // Text that does not parse comes back as it was, with no error.
  EXPECT_EQ(filter.FilterFunctionsDocument(u"<FDT"), u"<FDT");
  status.SetFdtVersion(kFdt121);
  // The single quotes would turn into double ones if the document were parsed and written again,
  // so equality shows that the text itself is handed back.
  const Text document = u"<FDT defaultFunctionId='3'/>";
  EXPECT_EQ(filter.FilterFunctionsDocument(document), document);
}
