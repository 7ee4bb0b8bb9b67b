/*
 * Drives a bus information builder against a simulated device and judges it by the XML it
 * produces. The fixture parses the capabilities file, connects the builder to it, to a cache of
 * device objects, a frame and the open controls. Build(false) fills the document from the
 * capabilities alone, Build(true) also reads MIB objects from the device. Tests change or break
 * single objects between builds and then look up attributes by path, so a value that survives from
 * an earlier build is as telling as a new one.
 */
#include <filesystem>
#include <fstream>

#include "dtm/DeviceModel/businfo/FFBusInfoBuilder.h"
#include "dtm/DeviceModel/businfo/FFMIBCache.h"
#include "dtm/FF/CffExtractor.h"
#include "dtm/foundation/RingLogger.h"
#include "platform/text/Paths.h"
#include "tests/dtm/DeviceModel/ConnectedDevice.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Resolved once during static initialization, so a relative SOURCE_ROOT is taken against the
// directory in which the test binary starts.
const Text kTemplate =
    Text::FromUtf8(std::filesystem::absolute(SOURCE_ROOT "/deploy/XML/FdtFFH1ManagementTemplate.xml").string());

// Starts each test with a connected builder that has not built anything yet. What differs between
// tests is how the device behind the link answers.
struct FFBusInfoBuilderTest : ConnectedDevice {
  FFBusInfoBuilderTest() {
    // A constructor cannot use ASSERT macros, which return from the function, so a capabilities
    // file that does not parse is recorded as a failure and the test still runs.
    EXPECT_TRUE(capabilities.Parse(Text::FromUtf8(SOURCE_ROOT "/deploy/XML/VXM.cff")));
    builder.Connect(capabilities, cache, frame, controls);
  }
  // Replaces what the device holds under an index, written as two hex digits per byte. "0320" for
  // 259 is two bytes, 0x0320, and T1 reads 800 after the next Build(true).
  void SetObject(std::uint32_t index, std::u16string_view hex) {
    link->device.management.Set(index, *StandIn::FromHex(hex));
  }
  /// An attribute of the document; "(none)" when the element or the attribute is missing.
  Text Value(const Text& path) const { return ValueIn(builder.BuildXml(), path); }
  // The leading "//" lets a path begin at any depth, so callers give just enough of it to be
  // unambiguous. Positions in brackets count from 0 here: in a list of eight the last entry is
  // [7], and in a list of two [2] gives "(none)".
  static Text ValueIn(const Text& xml, const Text& path) {
    const XmlNode value = XmlDocument::Parse(xml).SelectSingleNode(u"//" + path);
    return value ? value.Value() : Text(u"(none)");
  }
  struct Expectation {
    Text path;
    Text value;
  };
  // Builds the document once, so that the whole list of expectations is held against the same
  // state. The path is printed on failure because the values alone would not tell which entry was
  // wrong.
  void Expect(std::initializer_list<Expectation> expectations) const {
    const Text xml = builder.BuildXml();
    for (const auto& [path, value] : expectations) EXPECT_EQ(ValueIn(xml, path), value) << path;
  }

  // The builder is declared last and so destroyed first, before the capabilities and the cache
  // that Connect hands to it.
  CCffExtractor capabilities;
  CFFMIBCache cache{services, communication};
  CFFBusInfoBuilder builder{kTemplate};
};

/// "read MIB:279" for each index of the ranges.
std::vector<Text> Reads(std::initializer_list<std::pair<int, int>> ranges) {
  std::vector<Text> reads;
  for (const auto& [first, last] : ranges) {
    // Both ends belong to the range: {259, 267} gives nine reads, and {313, 313} gives one.
    for (int index = first; index <= last; ++index) reads.push_back(Format(u"read MIB:%d", index));
  }
  return reads;
}

}  // namespace

// Build(false) must work without a single access to the device. What the capabilities know is
// filled in, while the rest keeps its place as empty text, zero bits or a list of length 0.
TEST_F(FFBusInfoBuilderTest, HoldsTheCapabilitiesWithoutAskingTheDevice) {
  EXPECT_TRUE(builder.Build(false));
  EXPECT_THAT(journal->Lines(), IsEmpty());
  // The steps are reported even though nothing is read. The final 100 is in brackets because it
  // comes with the show flag off, which tells the frame that progress can go away.
  EXPECT_EQ(frame.progress, u"1 10 20 30 50 60 80 [100]");
  EXPECT_THAT(controls.told, ElementsAre(u"all 700 1", u"all 700 10", u"all 700 20", u"all 700 30", u"all 700 50",
                                         u"all 700 60", u"all 700 80", u"all 700 100"));
  Expect({
      {u"fftypes:SmSupport/@smSupport", u"f83c0000"},
      {u"VfdList/@fftypes:listCount", u"2"},
      {u"VfdRefEntry[1]/fftypes:VfdRef/@vfdRef", u"2"},
      {u"VfdRefEntry[1]/fftypes:VfdTag/@vfdTag", u"FBAP"},
      {u"FasArTypesAndRolesSupported/@fasArTypesAndRolesSupported", u"04080000"},
      {u"MaxDlsapAddressesSupported/@maxDlsapAddressesSupported", u"8"},
      {u"VersionOfNmSpecSupported/@fftypes:versionNumber", u"0105"},
      {u"StackCapabilities/FmsFeaturesSupported/@fftypes:fmsFeaturesSupported", u"00001000c0300400"},
      {u"MaxEntries/@maxEntries", u"8"},
      {u"DynamicsSupportedFlag/@dynamicsSupportedFlag", u"1"},
      {u"DlmeBasicCharacteristics/Version/@fftypes:versionNumber", u"01"},
      {u"DlDeviceConformance/@dlDeviceConformance", u"00000002"},
      {u"DlmeLinkMasterCapabilities/@dlmeLinkMasterCapabilities", u"3"},
      {u"MaxSchedulingOverhead/@maxSchedulingOverhead", u"8"},
      {u"IecVersion/@fftypes:versionNumber", u"0001"},
      {u"MediumAndDataRatesSupported/@mediumAndDataRatesSupported", u"4900000000000000"},
      // What only the device knows
      {u"ListOfFbStartEntries/@fftypes:listCount", u"2"},
      {u"FbStartEntry[1]/fftypes:VfdRef/@vfdRef", u""},
      {u"ScheduleDescriptor/fftypes:MacrocycleDuration/@macroCycleDuration", u""},
      {u"ListOfScheduleDomains/ScheduleDomain/@fftypes:domain", u""},
      {u"ChannelStates/@channelStates", u"0000000000000000"},
      {u"ListOfVcrStaticEntries/@fftypes:listCount", u"0"},
  });
}

// Follows one complete reading through its whole life: the order of accesses, the values, a second
// build without the device, and a save and load that must neither alter the document nor mark it
// as changed.
TEST_F(FFBusInfoBuilderTest, ReadsTheWholeDeviceOnceAndKeepsIt) {
  EXPECT_TRUE(builder.Build(true));
  EXPECT_THAT(frame.errors, IsEmpty());
  // The order matters as well as the set, since the lists are compared element by element. Indexes
  // between the ranges, such as 268 or 305, must not be asked for at all.
  std::vector<Text> expected = Reads({{259, 267}, {269, 272}, {275, 277}, {279, 304}, {306, 307}, {310, 311}});
  // Object 312 is read member by member, 1 to 8, in contrast to the other objects, which are read
  // whole.
  for (int member = 1; member <= 8; ++member) expected.push_back(Format(u"read MIB:312/%d", member));
  for (const Text& read : Reads({{313, 313}, {309, 309}, {314, 323}, {325, 326}, {257, 257}, {255, 255}})) {
    expected.push_back(read);
  }
  // Accesses() also empties its record, so the later call in this test sees just what came after
  // this line.
  EXPECT_EQ(Accesses(), expected);

  Expect({
      {u"T2/@t2", u"1920000"},
      {u"fftypes:CurrentTime/@timeValue", u"02024-03-09 16:00:00.000"},
      {u"TimeLastReceived/@timeLastReceived", u"0080DE91EE2F0000"},
      {u"fftypes:DeviceId/@devID", u"42524D0001-VXM-0000042017"},
      {u"fftypes:PdTag/@fdt:tag", u"VXM-01"},
      {u"fftypes:OperationalPowerup/@operationalPowerup", u"1"},
      {u"FbSchedule/Version/@fftypes:versionNumber", u"0001"},
      {u"ListCharacteristics/Version/@fftypes:versionNumber", u"01"},
      {u"ListOfVcrStaticEntries/@fftypes:listCount", u"8"},
      {u"VcrStaticEntry[0]/FmsVfdId/@fmsVfdId", u"1"},
      {u"VcrStaticEntry[7]/FasArTypeAndRole/@fasArTypeAndRole", u"4400"},
      {u"VcrStaticEntry[0]/FasDllResidualActivitySupported/@fasDllResidualActivitySupported", u"1"},
      {u"VcrStaticEntry[0]/FmsFeaturesSupported/@fftypes:fmsFeaturesSupported",
       u"0000000000000000000000000000000011000000001100000000000000000000"},
      {u"VcrDynamicEntry[1]/FasDllActualRemoteAddress/@fasDllActualRemoteAddress", u"4129"},
      {u"VcrStatisticsEntry[7]/VcrStaticEntryOdIndex/@fdt:index", u"288"},
      {u"VcrStatisticsEntry[7]/ClearVcrStatistics/@clearVcrStatistics", u"false"},
      {u"DlmeBasicInfo/ThisNode/@thisNode", u"20"},
      {u"NumOfGoodDlpduReceived/@numOfGoodDlpduReceived", u"1902334"},
      {u"PrimaryLinkMasterFlag/@primaryLinkMasterFlag", u"false"},
      {u"MaxSchedulingOverhead/@maxSchedulingOverhead", u"8"},
      {u"DlmeCurrentLinkSettings/DlmeLinkSettings/SlotTime/@slotTime", u"8"},
      {u"DlmeConfiguredLinkSettings/DlmeLinkSettings/SlotTime/@slotTime", u"10"},
      {u"FrameControlOctetNminus1/@frameControlOctetNminus1", u"3400"},
      {u"LinkScheduleActivation/@fftypes:scheduleActivation", u"1"},
      {u"ScheduleDescriptor[1]/Version/@fftypes:versionNumber", u"02"},
      {u"ScheduleDomain[1]/@fftypes:domain", u"000200007D00"},
      {u"ChannelStates/@channelStates", u"0100000000000000"},
      {u"MediaTypeSelected/@mediaTypeSelected", u"73"},
      {u"ListOfMmeWireStatistics/@fftypes:listCount", u"1"},
      {u"MmeWireStatistics/ChannelNumber/@channelNumber", u"1"},
      {u"MmeWireStatistics/NumEndActivityBeforeEndData/@numEndActivityBeforeEndData", u"3"},
  });
  // After a full reading no attribute in the whole document may be left empty. This catches a
  // value that is missing from the list above.
  const Text read = builder.BuildXml();
  for (const XmlNode& value : XmlDocument::Parse(read).SelectNodes(u"//@*")) EXPECT_FALSE(value.Value().empty());

  // A build without the device must not fall back to the bare capabilities: what was read before
  // stays, and nothing is read again.
  EXPECT_TRUE(builder.Build(false));
  EXPECT_EQ(builder.BuildXml(), read);
  EXPECT_THAT(Accesses(), IsEmpty());

  // A second builder takes over the saved text. Loading leaves it not dirty, and so does a build
  // from the capabilities that changes nothing.
  CFFBusInfoBuilder loaded(kTemplate);
  loaded.ReadFromXML(builder.WriteToXML());
  EXPECT_FALSE(loaded.IsDirty());
  EXPECT_EQ(loaded.BuildXml(), read);
  EXPECT_EQ(loaded.GetClonedNode().Xml(), read);
  loaded.Connect(capabilities, cache, frame, controls);
  EXPECT_TRUE(loaded.Build(false));
  EXPECT_EQ(loaded.BuildXml(), read);
  EXPECT_FALSE(loaded.IsDirty());
  // T1 becomes 1 on the device, so the next reading really alters the document, and that sets the
  // dirty flag.
  SetObject(259, u"00000001");
  EXPECT_TRUE(loaded.Build(true));
  EXPECT_TRUE(loaded.IsDirty());
}

// Refused objects do not make Build fail. Numbers such as T1 fall back to 0 and others become
// empty, while their neighbours keep what the device said: 283 is VcrStaticEntry[2], so [2] is
// empty and [3] still has its address.
TEST_F(FFBusInfoBuilderTest, ARefusedObjectCostsOnlyItsOwnValues) {
  for (const int index : {259, 272, 283, 290, 312, 315, 321, 255}) Refuse(Format(u"MIB:%d", index));
  EXPECT_TRUE(builder.Build(true));
  // Seven of the refused objects give one message each. Object 312 is read in eight members, each
  // of them refused, which adds eight.
  EXPECT_EQ(frame.errors.size(), 7u + 8u);
  Expect({
      {u"T1/@t1", u"0"},
      {u"T2/@t2", u"1920000"},
      {u"fftypes:OperationalPowerup/@operationalPowerup", u"0"},
      {u"ListOfVcrStaticEntries/@fftypes:listCount", u"8"},
      {u"VcrStaticEntry[2]/FasDllLocalAddr/@fasDllLocalAddr", u""},
      {u"VcrStaticEntry[3]/FasDllLocalAddr/@fasDllLocalAddr", u"251"},
      {u"VcrDynamicEntry[1]/FasState/@fasState", u""},
      {u"MaxTokenHoldTime/@maxTokenHoldTime", u"00"},
      {u"BootOperatFunctionalClass/@bootOperatFunctionalClass", u"1"},
      {u"DlmeCurrentLinkSettings/DlmeLinkSettings/SlotTime/@slotTime", u"8"},
      {u"DlmeConfiguredLinkSettings/DlmeLinkSettings/SlotTime/@slotTime", u"0"},
      {u"ScheduleDescriptor[1]/Version/@fftypes:versionNumber", u""},
      {u"MmeWireStatistics/ChannelNumber/@channelNumber", u"1"},
      {u"MmeWireStatistics/TotalGoodMsgsSent/@totalGoodMsgsSent", u""},
  });

  // Without the lengths of the lists, the lists stay.
  link->TreatAllWell();
  EXPECT_TRUE(builder.Build(true));
  const Text complete = builder.BuildXml();
  // 280 carries the lengths of the VCR lists and 319 that of the schedule list. The document must
  // come out identical to the complete one, so no list may be cut and no value blanked.
  for (const char16_t* object : {u"MIB:280", u"MIB:319", u"MIB:0"}) Refuse(object);
  EXPECT_TRUE(builder.Build(true));
  EXPECT_EQ(builder.BuildXml(), complete);
}

// Starts from a complete reading, so an answer that cannot be used shows up either as the older
// value or as an emptied one, and the expectations tell which. T2, for example, stays at 1920000
// when five bytes arrive.
TEST_F(FFBusInfoBuilderTest, TakesAnswersOfUnexpectedForm) {
  EXPECT_TRUE(builder.Build(true));
  SetObject(259, u"0320");        // fewer bytes than usual
  SetObject(260, u"0102030405");  // more than the value can have
  // Read as a signed 32-bit number, FFFFFFF6 is -10.
  SetObject(263, u"FFFFFFF6");    // negative
  SetObject(272, u"00");          // false
  SetObject(281, u"3300");        // a record that ends early
  // 0x03E8 is 1000 and appears as the version. The 0002 sets the static list to two entries, and
  // the final 0001 sets the statistics list to one, so the lists of eight shrink.
  SetObject(280,
            u"000003E8"
            u"0000"
            u"0000"
            u"0002"
            u"0000"
            u"00"
            u"0000"
            u"0001");
  // The second byte announces one schedule. 0x012C is 300 and is shown as version 0300, and the
  // time of all ones is -1, just before the start of 1972.
  SetObject(319,
            u"00"
            u"01"
            u"012C"
            u"0000"
            u"FFFFFFFFFFFFFFFF");  // no schedule, and a time before 1972
  SetObject(257, u"00");
  // Every member of 312 now answers with one byte, far fewer than its share of the table.
  link->Treat(u"MIB:312", {.kind = StandIn::Treatment::AnswerShort, .bytes = 1});
  EXPECT_TRUE(builder.Build(true));
  Expect({
      {u"T1/@t1", u"800"},
      {u"T2/@t2", u"1920000"},
      {u"LocalTimeDiff/@localTimeDiff", u"-10"},
      {u"fftypes:OperationalPowerup/@operationalPowerup", u"0"},
      {u"ListCharacteristics/Version/@fftypes:versionNumber", u"1000"},
      {u"ListOfVcrStaticEntries/@fftypes:listCount", u"2"},
      {u"VcrStaticEntry[0]/FasArTypeAndRole/@fasArTypeAndRole", u""},
      {u"VcrStaticEntry[1]/FasArTypeAndRole/@fasArTypeAndRole", u"3200"},
      {u"VcrStaticEntry[2]/FasArTypeAndRole/@fasArTypeAndRole", u"(none)"},
      {u"ListOfVcrStatisticsEntries/@fftypes:listCount", u"1"},
      {u"ListOfScheduleDescriptors/@fftypes:listCount", u"1"},
      {u"ActiveScheduleVersion/@fftypes:versionNumber", u"0300"},
      {u"ActiveScheduleStartingTime/@activeScheduleStartingTime", u"01971-12-31 23:59:59.999"},
      {u"MmeWireStatistics/TotalGoodMsgsSent/@totalGoodMsgsSent", u"48211"},
  });
  // Each of the eight members fills 128 bytes, or 256 digits, whatever it delivered, which makes
  // 2048 digits. Digits 254 and 255 are the padded end of the first member, and 256 to 259 are the
  // 01 of the second followed by padding. Without the padding later members would slide forward.
  const Text holdTimes = Value(u"MaxTokenHoldTime/@maxTokenHoldTime");
  EXPECT_EQ(holdTimes.size(), 2048u);
  EXPECT_EQ(holdTimes.substr(254, 6), u"000100");

  // With all counts at zero the entries themselves must disappear too, not just the count
  // attribute.
  SetObject(280,
            u"00000001"
            u"0000"
            u"0000"
            u"0000"
            u"0000"
            u"00"
            u"0000"
            u"0000");
  EXPECT_TRUE(builder.Build(true));
  Expect({{u"ListOfVcrDynamicEntries/@fftypes:listCount", u"0"}, {u"VcrDynamicEntry/FmsState/@fmsState", u"(none)"}});
}

// One object at a time is made useless, by an empty answer, a too short one or a refusal. Build
// still succeeds, and the user gets exactly one message that names the index.
TEST_F(FFBusInfoBuilderTest, TellsTheUserOnceOfEachObjectThatIsOfNoUse) {
  using StandIn::Treatment;
  GetLanguageSupport().SetText(u"MIB_OBJECT_UNUSABLE", u"unusable %d");
  constexpr Treatment kEmpty{.kind = Treatment::AnswerShort}, kOneByte{.kind = Treatment::AnswerShort, .bytes = 1};
  // Object 312 is the interesting case: its eight members all come back short, and still one
  // message is expected, not eight.
  const std::pair<int, Treatment> faults[] = {
      {259, kEmpty},   {275, kEmpty},   {281, kOneByte},
      {312, kOneByte}, {257, kOneByte}, {0, {.kind = Treatment::Refuse, .error = {6, 3}}},
  };
  for (const auto& [index, treatment] : faults) {
    // Takes back the fault of the previous round, so each message can belong to the current index
    // alone.
    link->TreatAllWell();
    link->Treat(u"MIB:322", kEmpty);  // a schedule that is not in use is no fault
    link->Treat(Format(u"MIB:%d", index), treatment);
    frame.errors.clear();
    EXPECT_TRUE(builder.Build(true));
    EXPECT_THAT(frame.errors, ElementsAre(Format(u"unusable %d", index)));
  }
}

// Losing the device differs from a refusal: reading stops at once and Build returns false, but
// what was read before the loss is kept and what was not reached stays as it was.
TEST_F(FFBusInfoBuilderTest, ALostDeviceEndsTheReadingButLosesNoValue) {
  EXPECT_TRUE(builder.Build(true));
  // 281 is read before the loss and 284 would come after it. Both get new contents, so the
  // document shows how far the reading got: entry 0 turns to 1111, entry 3 stays at 3200.
  SetObject(281, Text(92, u'1'));
  SetObject(284, Text(92, u'1'));
  // Discards the accesses of the first build, so that back() below speaks of the second one.
  Accesses();
  frame.progress = {};
  Lose(u"MIB:283");
  EXPECT_FALSE(builder.Build(true));
  EXPECT_EQ(Accesses().back(), u"read MIB:283");
  // Progress still runs through to the closing [100], so the frame is not left with an open
  // progress display.
  EXPECT_EQ(frame.progress, u"1 10 20 30 50 60 80 [100]");
  Expect({
      {u"ListOfVcrStaticEntries/@fftypes:listCount", u"8"},
      {u"VcrStaticEntry[0]/FasArTypeAndRole/@fasArTypeAndRole", u"1111"},
      {u"VcrStaticEntry[2]/FasArTypeAndRole/@fasArTypeAndRole", u"3200"},
      {u"VcrStaticEntry[3]/FasArTypeAndRole/@fasArTypeAndRole", u"3200"},
      {u"DlmeBasicInfo/SlotTime/@slotTime", u"8"},
  });

  link->TreatAllWell();
  Lose(u"MIB:0");
  EXPECT_FALSE(builder.Build(true)) << "the last question counts too";
}

// Calls into the builder while its own Build is under way must neither block nor start a second
// reading. The journal callback makes them at a fixed point, when the device gets the request for
// object 283.
TEST_F(FFBusInfoBuilderTest, MayBeUsedWhileItReadsTheDevice) {
  EXPECT_TRUE(builder.Build(false));
  const Text other = builder.BuildXml();
  int calls = 0;
  journal->onLine = [&](const Text& line) {
    if (line != u"device < read MIB:283") return;
    ++calls;
    // A nested Build is turned down in both forms. Had it read the device, the callback would have
    // run again and calls would not be 1.
    EXPECT_FALSE(builder.Build(true));
    EXPECT_FALSE(builder.Build(false));
    builder.SetNodeId(33);
    EXPECT_EQ(builder.GetNodeId(), 33);
    builder.Parse(other);  // the frame brings another document
  };
  EXPECT_TRUE(builder.Build(true));
  EXPECT_EQ(calls, 1);
  // The 33 was set in the document that Parse then replaced, so it is gone. The eight entries that
  // were read nevertheless end up in the new document.
  EXPECT_EQ(builder.GetNodeId(), 0);
  EXPECT_EQ(Value(u"ListOfVcrDynamicEntries/@fftypes:listCount"), u"8");
}

// Builds on a worker while the test thread goes on using the same builder. The result is atomic
// because the worker writes it.
TEST_F(FFBusInfoBuilderTest, BuildsOnAThreadOfItsOwn) {
  std::atomic<bool> succeeded = false;
  Threading::ThreadInfo worker = Threading::CThreadRunner::Run([&] { succeeded = builder.Build(true); });
  // Waits in short steps and serves messages in between, so this thread stays responsive for as
  // long as the worker runs.
  while (WaitForAny({&worker.Ended()}, 1, Serve::Messages) == WAIT_TIMEOUT) {
    // 20 is also the address the device reports, so the check holds whether or not the worker has
    // stored its own value in the meantime.
    builder.SetThisNode(20);
    EXPECT_EQ(builder.GetThisNode(), 20);
    EXPECT_FALSE(builder.BuildXml().empty());
  }
  EXPECT_TRUE(succeeded);
}

// A document that cannot be used must leave the present one as it is, and copies must not share
// state with their source.
TEST_F(FFBusInfoBuilderTest, KeepsItsDocumentUntilItHasABetterOne) {
  builder.SetNodeId(17);
  builder.SetThisNode(18);
  // The angle brackets must survive being written as XML and read back.
  builder.SetPdTag(u"FT <7>");
  const Text before = builder.BuildXml();
  // Empty text is no error and changes nothing, unlike the three texts below. One of those is not
  // well formed, and two lack elements the builder needs.
  builder.Parse({});
  for (const Text& bad : {Text(u"<a"), Text(u"<FDT/>"), Text(u"<FDT><BusInformation/></FDT>")}) {
    EXPECT_THROW(builder.Parse(bad), CBaseException) << bad;
  }
  EXPECT_EQ(builder.BuildXml(), before);
  EXPECT_EQ(Value(u"fftypes:PdTag/@fdt:tag"), u"FT <7>");

  // The clone has the same bus address until the original moves to 19. It keeps its own document
  // after that.
  const std::unique_ptr<CBusInformation> copy = builder.Clone();
  EXPECT_EQ(copy->BuildXml(), before);
  EXPECT_TRUE(copy->IsSameBusAddress(builder));
  builder.SetThisNode(19);
  EXPECT_FALSE(copy->IsSameBusAddress(builder));
  EXPECT_EQ(copy->BuildXml(), before);

  // A document of another frame may lack what it need not have.
  builder.Parse(
      u"<FDT xmlns='a'><BusInformation><ListOfH1NmaVfds xmlns='b' xmlns:fftypes='c'><H1NmaVfd>"
      u"<NMIB><DlmeBasic><DlmeBasicInfo><ThisNode thisNode='300'/></DlmeBasicInfo></DlmeBasic></NMIB>"
      u"</H1NmaVfd></ListOfH1NmaVfds></BusInformation></FDT>");
  // 300 is outside what GetThisNode accepts, so it throws instead of returning a cut-off number.
  // After saving and loading, both addresses read as 0.
  EXPECT_THROW(builder.GetThisNode(), std::exception);
  CFFBusInfoBuilder loaded(kTemplate);
  loaded.ReadFromXML(builder.WriteToXML());
  EXPECT_EQ(loaded.GetNodeId() + loaded.GetThisNode(), 0);
  // The sparse document has hardly any elements, so this build must create the missing ones before
  // it can fill them.
  EXPECT_TRUE(builder.Build(true));
  EXPECT_EQ(builder.GetThisNode(), 20);
  Expect({{u"ListOfH1NmaVfds/@fftypes:listCount", u"1"},
          {u"LastValues/FrameControlOctetN/@frameControlOctetN", u"3400"},
          {u"ListOfVcrStaticEntries/@fftypes:listCount", u"8"}});
  // Created elements must take the default namespace in force at their place, here "b" from
  // ListOfH1NmaVfds. With another one, a reader that minds namespaces would not find them.
  const XmlNode added = XmlDocument::Parse(builder.BuildXml()).SelectSingleNode(u"//LastValues/FrameControlOctetN");
  EXPECT_EQ(added.NamespaceUri(), u"b");
}

// A builder whose template is missing holds no document. Setters then do nothing, getters give 0,
// Build fails before it reports any progress, and saving gives empty text. Loading a document from
// elsewhere makes it fully usable.
TEST_F(FFBusInfoBuilderTest, LivesWithoutATemplate) {
  CFFBusInfoBuilder empty(u"/missing.xml");
  empty.Connect(capabilities, cache, frame, controls);
  empty.SetNodeId(0);
  empty.SetPdTag(u"T");
  EXPECT_EQ(empty.GetNodeId() + empty.GetThisNode(), 0);
  EXPECT_FALSE(empty.Build(true));
  EXPECT_EQ(frame.progress, u"");
  EXPECT_EQ(empty.WriteToXML(), u"");
  empty.ReadFromXML({});
  empty.ReadFromXML(builder.WriteToXML());
  EXPECT_TRUE(empty.Build(true));
}

// When the capabilities say nothing about the number of VCR objects, the count that the device
// gives in object 280 decides.
TEST_F(FFBusInfoBuilderTest, TakesTheLengthsOfTheVcrListsFromTheDevice) {
  std::string file = ReadWholeFile(Text::FromUtf8(SOURCE_ROOT "/deploy/XML/VXM.cff")).value();
  // Turns the entry into a comment. If the name were not in the file, insert would throw for the
  // invalid position, so the test cannot pass by accident.
  file.insert(file.find("NumberOfObjectsInVcrList"), "// ");
  const std::string path = testing::TempDir() + "WithoutVcrCount.cff";
  // The stream is a temporary that closes at the end of the statement, so the file is complete
  // before it is parsed.
  std::ofstream(path) << file;
  CCffExtractor silent;
  ASSERT_TRUE(silent.Parse(Text::FromUtf8(path)));
  builder.Connect(silent, cache, frame, controls);
  const auto expectWholeLists = [&] {
    EXPECT_TRUE(builder.Build(true));
    Expect({{u"NumCurrentlyConfigured/@numCurrentlyConfigured", u"8"},
            {u"ListOfVcrStaticEntries/@fftypes:listCount", u"8"},
            {u"ListOfVcrStatisticsEntries/@fftypes:listCount", u"8"}});
  };
  expectWholeLists();
  EXPECT_THAT(frame.errors, IsEmpty());

  // Static entries start at 281, so a ninth would be 289, where the dynamic entries begin. The
  // count of 9 is therefore not taken, the lists stay at eight, and the user is told. No text is
  // set for the message here, so its key appears behind "##".
  SetObject(280, u"000000010008000100090000FF01000008");  // nine would reach into the next group of objects
  expectWholeLists();
  EXPECT_THAT(frame.errors, ElementsAre(u"##MIB_OBJECT_UNUSABLE"));
}
