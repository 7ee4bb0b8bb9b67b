/*
 * Checks how the DTMs linked below another are found through the frame, read, and given new bus
 * addresses. Refresh asks the frame for their tags, loads the parameters of each and keeps the bus
 * information in a form that depends on the protocol. ApplyBusInformation writes a new address
 * into a child's parameters and updates the list only when the child has really taken it. The bus
 * information is tested first on its own, from XML text and without a frame.
 */
#include <gmock/gmock.h>

#include "dtm/documents/ChildBusInformation.h"
#include "dtm/documents/DTMProxy.h"
#include "dtm/documents/LinkedDTMList.h"
#include "tests/dtm/documents/FakeDtm.h"

namespace {

using testing::HasSubstr;
using testing::StartsWith;

// One id is in lower case and the other in upper case, and both must be recognised. Braces around
// an id are not accepted, as a later check shows.
constexpr char16_t kHart[] = u"036d1498-387b-11d4-86e1-00e0987270b9";
constexpr char16_t kProfibus[] = u"036D1499-387B-11D4-86E1-00E0987270B9";

Text Parameters(const char16_t* busInformation) {
  return Format(
      u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:DtmDeviceType>"
      u"<fdt:VersionInformation name='Valve'/></fdt:DtmDeviceType><DtmDevice fdt:tag='V1'>%s</DtmDevice></FDT>",
      busInformation);
}

// The attribute text goes into the XML unescaped, so callers write entities themselves, as in 'a
// &lt; b'.
Text Slave(const char16_t* attributes) {
  return Parameters(Format(u"<BusInformation><SlaveAddress %s/></BusInformation>", attributes).c_str());
}
Text Bus(const char16_t* attributes) {
  return Parameters(Format(u"<BusInformation><MasterSlaveBus %s/></BusInformation>", attributes).c_str());
}

std::unique_ptr<CBusInformation> Read(const char16_t* protocol, const Text& xml) {
  // An unknown protocol gives a null pointer, so only the two ids above may be passed here.
  std::unique_ptr<CBusInformation> information = CreateBusInformation(protocol);
  information->Parse(xml);
  return information;
}

/// A HART device and one that offers no parameters.
struct LinkedDTMs : testing::Test {
  LinkedDTMs() { frame.children = {{u"A", device}, {u"B", ComPtr<IDispatch>(new ComObjectWithout)}}; }
  struct ComObjectWithout : ComObject<IDispatch> {};

  const ComPtr<FakeChild> device{new FakeChild(Slave(u"slaveAddress='5'"))};
  FakeFrame frame;
};

}  // namespace

TEST(ChildBusInformation, IsWrittenAsItWasRead) {
  const char16_t* const empty = u"";
  const struct {
    const char16_t* protocol;
    Text parameters;
    const char* written;
  } cases[] = {
      {kHart, Slave(u"slaveAddress='012' fdt:readAccess='1' fdt:writeAccess=''"),
       "<BusInformation xmlns=\"x-schema:DTMParameterSchema.xml\" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
       "<SlaveAddress slaveAddress=\"012\" fdt:readAccess=\"1\"/></BusInformation>"},
      {kHart,
       u"<FDT xmlns:d='x-schema:FDTDataTypesSchema.xml'><BusInformation>"
       u"<SlaveAddress slaveAddress='5' d:writeAccess='0'/></BusInformation></FDT>",
       "<BusInformation xmlns=\"x-schema:DTMParameterSchema.xml\" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
       "<SlaveAddress slaveAddress=\"5\" fdt:writeAccess=\"0\"/></BusInformation>"},
      {kHart, Parameters(u"<BusInformation/>"),
       "<BusInformation xmlns=\"x-schema:DTMParameterSchema.xml\"><SlaveAddress slaveAddress=\"\"/></BusInformation>"},
      {kProfibus, Bus(u"busAddress='012' busMasterConfigurationPart='a &lt; b'"),
       "<BusInformation xmlns=\"x-schema:DTMParameterSchema.xml\">"
       "<MasterSlaveBus busAddress=\"12\" busMasterConfigurationPart=\"a &lt; b\"/></BusInformation>"},
      {kProfibus, Parameters(empty),
       "<BusInformation xmlns=\"x-schema:DTMParameterSchema.xml\">"
       "<MasterSlaveBus busAddress=\"\" busMasterConfigurationPart=\"\"/></BusInformation>"},
  };
  for (const auto& [protocol, parameters, written] : cases) {
    EXPECT_EQ(Read(protocol, parameters)->GetClonedNode().Xml().ToUtf8(), written);
  }
  EXPECT_EQ(CreateBusInformation(u"{036D1498-387B-11D4-86E1-00E0987270B9}"), nullptr);
}

TEST(ChildBusInformation, RefusesAddressesThatAreNone) {
  const auto failure = [](const char16_t* protocol, const Text& xml) { return Failure([&] { Read(protocol, xml); }); };
  EXPECT_EQ(failure(kHart, Slave(u"")), "558 //BusInformation/SlaveAddress/@slaveAddress");
  EXPECT_EQ(failure(kHart, Slave(u"slaveAddress='5x'")), "550 Input format is not valid");
  // PROFIBUS insists on its address once BusInformation exists, whereas HART accepts the same
  // empty element. It also needs the configuration part, which the next check leaves out.
  EXPECT_THAT(failure(kProfibus, Parameters(u"<BusInformation/>")), StartsWith("558"));
  EXPECT_THAT(failure(kProfibus, Bus(u"busAddress='5'")), StartsWith("558"));
}

TEST(ChildBusInformation, ComparesAddressesAsTheirBusDoes) {
  const auto same = [](const char16_t* protocol, const Text& a, const Text& b) {
    return Read(protocol, a)->IsSameBusAddress(*Read(protocol, b));
  };
  // Access rights play no part in the comparison. HART compares the address text, so '5' and '05'
  // differ.
  EXPECT_TRUE(same(kHart, Slave(u"slaveAddress='5' fdt:readAccess='1'"), Slave(u"slaveAddress='5'")));
  EXPECT_FALSE(same(kHart, Slave(u"slaveAddress='5'"), Slave(u"slaveAddress='05'")));
  const auto bus = [](const char16_t* address, const char16_t* part) {
    return Bus(Format(u"busAddress='%s' busMasterConfigurationPart='%s'", address, part).c_str());
  };
  // PROFIBUS compares numbers, so 5 equals 05, but the configuration part has to match too. The
  // address 256, one more than a byte can hold, does not even match itself.
  EXPECT_TRUE(same(kProfibus, bus(u"5", u"A"), bus(u"05", u"A")));
  EXPECT_FALSE(same(kProfibus, bus(u"5", u"A"), bus(u"5", u"B")));
  EXPECT_FALSE(same(kProfibus, bus(u"256", u"A"), bus(u"256", u"A")));
  // Both are empty here, yet information of different protocols does not match.
  EXPECT_FALSE(Read(kHart, Parameters(u""))->IsSameBusAddress(*Read(kProfibus, Parameters(u""))));
}

TEST_F(LinkedDTMs, AreReadFromTheProject) {
  CLinkedDTMList list(frame);
  // The child B offers no parameters and is skipped without a failure, so one bad entry does not
  // spoil the list.
  list.Refresh(u"S", u"S/1", kHart);
  ASSERT_EQ(list.GetCount(), 1u);  // the other cannot be read
  EXPECT_EQ(list.GetAt(0).systemTag, u"A");
  EXPECT_EQ(list.GetAt(0).tag, u"V1");
  EXPECT_EQ(list.GetAt(0).deviceTypeName, u"Valve");
  EXPECT_THAT(list.GetAt(0).busInformation->BuildXml().ToUtf8(), HasSubstr("slaveAddress=\"5\""));
  EXPECT_EQ(Failure([&] { list.GetAt(1); }), "513 ");

  EXPECT_EQ(Failure([&] { list.Refresh(u"S", u"S/1", u"none"); }), "557 none");
  // The unknown protocol matters only once there is a child to read, so an empty project raises
  // nothing.
  frame.children.clear();
  EXPECT_EQ(Failure([&] { list.Refresh(u"S", u"S/1", u"none"); }), "");
}

TEST_F(LinkedDTMs, TakeAnotherAddress) {
  CLinkedDTMList list(frame);
  list.Refresh(u"S", u"S/1", kHart);
  // Only the bus information is replaced: the tag V1 survives in the child's parameters, and the
  // list shows the new address as well.
  list.ApplyBusInformation(0, Slave(u"slaveAddress='7'"));
  EXPECT_THAT(device->parameters.ToUtf8(), HasSubstr("<SlaveAddress slaveAddress=\"7\"/>"));
  EXPECT_THAT(device->parameters.ToUtf8(), HasSubstr("fdt:tag=\"V1\""));
  EXPECT_THAT(list.GetAt(0).busInformation->BuildXml().ToUtf8(), HasSubstr("slaveAddress=\"7\""));

  const auto apply = [&] { list.ApplyBusInformation(0, Slave(u"slaveAddress='8'")); };
  // The child still reports success here but keeps address 7. The call fails with 541 all the
  // same, so the child's answer alone is not relied on, and the list keeps 7 too.
  device->stores = false;
  EXPECT_EQ(Failure(apply), "541 ");
  device->accepts = false;
  EXPECT_EQ(Failure(apply), "541 ");
  EXPECT_THAT(list.GetAt(0).busInformation->BuildXml().ToUtf8(), HasSubstr("slaveAddress=\"7\""));
}

TEST_F(LinkedDTMs, AreNamedWhenTheyCannotBeReached) {
  // The frame does not know C, which gives 539. It does know B, but B lacks the interface, so the
  // failure is 540 with the interface's name, and the reference to B must still be given back for
  // the frame's count to end at 0.
  EXPECT_EQ(Failure([&] { CDTMProxy(frame, u"C").GetParameterDocument(); }), "539 ");
  EXPECT_EQ(Failure([&] { CDTMProxy(frame, u"B").GetParameterDocument(); }), "540 IDtmParameter");
}
