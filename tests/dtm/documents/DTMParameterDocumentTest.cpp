/*
 * Checks how CDTMParameterDocument collects the state of a DTM into XML and reads such XML back.
 * The fixture bundles the status, data set, device type, channels and a completing callback into
 * one source, and GetParameters writes them into the loaded template. The source is read anew on
 * each call, so a test changes a fake and calls again to see old values replaced and not repeated.
 * The last test covers the dirty flag of the bus information by itself.
 */
#include <fstream>

#include "dtm/documents/DTMParameterDocument.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/com/Object.h"
#include "tests/dtm/documents/Documents.h"

namespace {

struct Status : IDTMStatus {
  DtmState GetState() const override { return DtmState::Running; }
  void SetState(DtmState, const Text&) override {}
  void VerifyCondition(DtmCallCondition) const override {}
  EDataSetState GetDataSetState() const override { return kDataSetInvalidModified; }
  void SetDataSetState(EDataSetState) override {}
  bool GetIsModifiedInDevice() const override { return true; }
  void SetIsModifiedInDevice(bool) override {}
  // The braces look like a placeholder of a template and the angle brackets like markup. The tag
  // must come out with the braces untouched and the opening bracket escaped.
  Text GetDtmTag() const override { return u"{Pump} <1>"; }
  Text GetSystemTag() const override { return {}; }
  bool IsFdtVersion121() const override { return isFdt121; }

  bool isFdt121 = false;
};

struct DataSet : IPersistenceManager {
  bool Lock() override { return true; }
  void Unlock() override {}
  void SetDirty() override {}
  bool IsDirty() const override { return dirty; }
  void Publish() override {}
  Variant GetItem(const Text&) const override { return {}; }
  void SetItem(const Text&, const Variant&) override {}

  // Decides the storage state in the document: 'persistent' while false, 'transient' while true.
  bool dirty = false;
};

// Answers only the path, the capability flags and the protocols, which is all the parameter
// document needs. Everything else returns E_NOTIMPL.
struct Channel : ComObject<IFdtChannel, IChannelConfiguration> {
  Channel(Text path, std::uint32_t flags, Text protocols)
      : path(std::move(path)), flags(flags), protocols(std::move(protocols)) {}

  HRESULT GetChannelPath(Text* out) override { return *out = path, S_OK; }
  HRESULT GetCapabilityFlags(std::uint32_t* out) override { return *out = flags, S_OK; }
  HRESULT GetSupportedProtocolsXML(Text* out) override {
    *out = protocols;
    // Empty protocols stand for a channel that cannot tell them, so one fake covers both the good
    // and the failing case.
    return protocols.empty() ? E_FAIL : S_OK;
  }

  HRESULT GetChannelParameters(const Text&, const Text&, Text*) override { return E_NOTIMPL; }
  HRESULT SetChannelParameters(const Text&, const Text&, const Text&, VARIANT_BOOL*) override { return E_NOTIMPL; }
  HRESULT SetParameterXML(const Text&) override { return E_NOTIMPL; }
  HRESULT GetParameterXML(Text*) override { return E_NOTIMPL; }
  HRESULT IsChannelProtected(VARIANT_BOOL*) override { return E_NOTIMPL; }
  HRESULT GetChannelId(Text*) override { return E_NOTIMPL; }
  HRESULT SetChannelId(const Text&) override { return E_NOTIMPL; }
  HRESULT GetChannelTag(Text*) override { return E_NOTIMPL; }
  HRESULT SetChannelTag(const Text&) override { return E_NOTIMPL; }
  HRESULT AddSupportedProtocol(const Text&, const Text&) override { return E_NOTIMPL; }

  const Text path;
  const std::uint32_t flags;
  const Text protocols;
};

struct Channels : ComObject<IChannelCollection>, IChannelAdministration {
  HRESULT GetItem(const Variant& key, IFdtChannel** channel) override {
    *channel = ComPtr(list.at(key.WholeValue() - 1)).Detach();
    return S_OK;
  }
  HRESULT GetCount(std::int32_t* count) override { return *count = static_cast<std::int32_t>(list.size()), S_OK; }
  void RegisterChannel(const Text&, IFdtChannel*) override {}
  ComPtr<IChannelCollection> GetChannelCollection() override { return this; }

  std::vector<ComPtr<IFdtChannel>> list;
};

struct BusAddress : CBusInformation {
  void Parse(const Text& xml) override {
    // The leading // finds the address both in a whole parameter document and in a bare
    // BusInformation element.
    address = GetXMLLoader().LoadFromString(xml).SelectSingleNode(u"//BusInformation/Bus/@address").Value();
    // Marks the object as changed although it was only loaded. ReadFromXML has to clear the flag
    // after Parse, which the last test checks.
    SetDirty();
  }
  Text BuildXml() const override {
    return u"<FDT><BusInformation><Bus address='" + address + u"'/></BusInformation></FDT>";
  }
  bool IsSameBusAddress(const CBusInformation& other) const override {
    // The cast to a reference throws std::bad_cast when the other object is of a different class.
    return dynamic_cast<const BusAddress&>(other).address == address;
  }
  std::unique_ptr<CBusInformation> Clone() const override { return std::make_unique<BusAddress>(*this); }

  Text address;
};

// Ends inside the start tag of FDT, so whoever uses it adds further attributes, if needed, and
// then the closing bracket.
constexpr char16_t kHead[] =
    u"<?xml version='1.0'?>"
    u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' ";
constexpr char16_t kType[] =
    u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml' deviceTypeId='1'>"
    u"<fdt:VersionInformation name='VXM'/></fdt:DtmDeviceType>";

struct DTMParameterDocument : testing::Test {
  Status status;
  DataSet dataSet;
  const CDeviceType deviceType{kType};
  ComPtr<Channels> channels{new Channels};
  BusAddress bus;
  // Needs channels to exist already, so it is declared after it. The callback reads bus only when
  // it runs, so an address set later in a test still reaches the document.
  ParameterDocumentSource dtm{status, dataSet, deviceType, *channels,
                              [&](CDTMParameterDocument& own) { own.InsertBusInformation(bus); }};
  CDTMParameterDocument document;
};

}  // namespace

TEST_F(DTMParameterDocument, TellsTheStateOfTheDtm) {
  EXPECT_EQ(document.GetXML(), u"");
  // Without a template there is nothing to fill: GetXML gives empty text, but GetParameters fails
  // with 528.
  EXPECT_EQ(ErrorCode([&] { document.GetParameters(dtm); }), 528);
  document.LoadDefaultTemplate();
  bus.address = u"17";
  const auto expected = [](const Text& states, const Text& address) {
    return Rewritten(kHead + states + u">" + kType +
                     u"<DtmDevice fdt:tag='{Pump} &lt;1&gt;'><BusInformation>"
                     u"<Bus address='" +
                     address + u"'/></BusInformation></DtmDevice></FDT>");
  };
  // The status says that the device was modified, yet the attribute is missing, because isFdt121
  // is still false. It appears in the second run.
  EXPECT_EQ(document.GetParameters(dtm),
            expected(u"fdt:storageState='persistent' fdt:dataSetState='invalidModified'", u"17"));

  // Once more, over what the first time wrote, for a frame that knows more.
  dataSet.dirty = true;
  status.isFdt121 = true;
  bus.address = u"18";
  EXPECT_EQ(
      document.GetParameters(dtm),
      expected(u"fdt:storageState='transient' fdt:dataSetState='invalidModified' fdt:modifiedInDevice='1'", u"18"));
  EXPECT_EQ(document.GetDataSetState(), kDataSetInvalidModified);
  EXPECT_TRUE(document.GetModifiedInDevice());
}

TEST_F(DTMParameterDocument, RefersToTheChannels) {
  const Text protocols =
      u"<FDT xmlns='x-schema:DTMProtocolsSchema.xml'><BusCategories xmlns='x-schema:FDTDataTypesSchema.xml'>"
      u"<BusCategory busCategory='H1' busCategoryName='x'/><BusCategory busCategory='HSE'/></BusCategories></FDT>";
  // Four cases: a full channel, an empty place that is skipped, a channel without bus categories
  // or modes, and one whose protocols fail. Flags 5, which is 4 + 1, give two modes and 0 gives an
  // empty list. The last channel gets a bare reference, even though its flags are 1.
  channels->list = {new Channel(u"dtm/AI 'one'", 5, protocols), nullptr, new Channel(u"two", 0, u"<FDT/>"),
                    new Channel(u"dtm/two", 1, u"")};
  // Replaces the callback of the fixture, so that no bus information is added to the expected
  // text.
  dtm.complete = [](CDTMParameterDocument&) {};
  const Text information =
      u"<fdt:ChannelReference idref=\"AI 'one'\"><fdt:ChannelInformation><fdt:BusCategories>"
      u"<fdt:BusCategory busCategory='H1'/><fdt:BusCategory busCategory='HSE'/></fdt:BusCategories><fdt:ChannelModes>"
      u"<fdt:ChannelMode channelMode='communication'/><fdt:ChannelMode channelMode='processValue'/>"
      u"</fdt:ChannelModes></fdt:ChannelInformation></fdt:ChannelReference>";
  const Text second =
      u"<fdt:ChannelReference idref='two'><fdt:ChannelInformation><fdt:ChannelModes/></fdt:ChannelInformation>"
      u"</fdt:ChannelReference>";
  const auto expected = [&](const Text& references, const Text& more) {
    return Rewritten(kHead + Text(u">") + kType + u"<DtmDevice><fdt:ChannelReferences>" + references +
                     u"</fdt:ChannelReferences>" + more + u"</DtmDevice></FDT>");
  };

  // This template names neither the states nor the tag, and the expected text has neither of them.
  document.LoadTemplate(kHead + Text(u"><DtmDevice/></FDT>"));
  // The idref is the part of the path after the slash, so "two" and "dtm/two" give the same one
  // and both are listed.
  const Text all = expected(information + second + u"<fdt:ChannelReference idref='two'/>", {});
  EXPECT_EQ(document.GetParameters(dtm), all);
  // A second run must replace the references of the first and not append to them.
  EXPECT_EQ(document.GetParameters(dtm), all);

  // A topology inside the device refers to some of them itself.
  const Text topology = u"<InternalTopology><fdt:ChannelReference idref=\"AI 'one'\"/></InternalTopology>";
  document.LoadTemplate(kHead + Text(u"><DtmDevice>") + topology + u"</DtmDevice></FDT>");
  // The channel 'one' is left to the topology. Of the two channels called 'two' only the first is
  // listed here, unlike above. The references go in front of the topology.
  EXPECT_EQ(document.GetParameters(dtm), expected(second, topology));
}

TEST_F(DTMParameterDocument, ReadsWhatAFrameSends) {
  const Text sent = Rewritten(kHead + Text(u"fdt:storageState='transient' fdt:dataSetState='validModified'>") + kType +
                              u"<DtmDevice fdt:tag='{Pump}'><fdt:ChannelReferences/><BusInformation><Bus address='20'/>"
                              u"</BusInformation><ExportedVariables/></DtmDevice></FDT>");
  document.LoadTemplate(sent);
  EXPECT_EQ(document.GetXML(), sent);
  // No text is known for this placeholder, so it stays in its braces.
  EXPECT_EQ(document.GetTag(), u"{Pump}");
  EXPECT_EQ(document.GetDataSetState(), kDataSetValidModified);
  EXPECT_FALSE(document.GetModifiedInDevice());
  EXPECT_TRUE(document.HasExportedVariables());

  document.ParseBusInformation(bus);
  EXPECT_EQ(bus.address, u"20");
  document.InsertBusInformation(bus);
  // Index 1 is the second child, between the channel references and the exported variables, so the
  // new element has taken the place of the old one.
  EXPECT_EQ(document.GetDocument().SelectNodes(u"//DtmDevice/*").at(1).Name(), u"BusInformation");

  EXPECT_EQ(ErrorCode([&] { document.LoadTemplate(u""); }), 526);
  // The failed load must leave the document that was there before.
  EXPECT_EQ(document.GetXML(), sent);

  const std::string path = testing::TempDir() + "parameters.xml";
  // The stream is a temporary, so the file is written and closed at the end of this statement,
  // before it is loaded.
  std::ofstream(path) << "<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmDevice fdt:tag='{TAG}'/></FDT>";
  GetLanguageSupport().SetText(u"TAG", u"New device");
  document.LoadTemplateFromFile(Text::FromUtf8(path));
  GetLanguageSupport().Clear();
  EXPECT_EQ(document.GetTag(), u"New device");
}

TEST(BusInformation, IsDirtyUntilItIsSavedOrLoaded) {
  BusAddress bus;
  EXPECT_TRUE(bus.IsDirty());
  // There is no Bus element to read, so the call fails and the object has to stay dirty.
  EXPECT_NE(ErrorCode([&] { bus.ReadFromXML(u"<BusInformation/>"); }), 0);
  EXPECT_TRUE(bus.IsDirty());
  bus.ReadFromXML(u"<BusInformation><Bus address='20'/></BusInformation>");
  EXPECT_FALSE(bus.IsDirty());
  const auto copy = bus.Clone();
  // The original is clean at this point, but its copy has not been saved or loaded itself and so
  // starts dirty, with the same address.
  EXPECT_TRUE(copy->IsDirty());
  EXPECT_TRUE(copy->IsSameBusAddress(bus));
}
