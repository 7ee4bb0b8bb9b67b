/*
 * Tests the reading of CFF files in layers: single values through CCffValueParser, single lines
 * through ParseLine of the section classes, whole texts through ReadCffFile, and files on disk
 * through CCffExtractor, which keeps its result from one Parse to the next. Read and Failure feed
 * a text in as a stream and give back the parsed file or the message of the exception. The last
 * test reads the shipped VXM.cff and pins down its blocks, its identity and the layout of its
 * object indexes.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "dtm/FF/CffExtractor.h"
#include "dtm/FF/CffValueParser.h"

using testing::HasSubstr;
using testing::Pair;

namespace {

CCffFile Read(const std::string& text) {
  std::istringstream input(text);
  return ReadCffFile(input);
}

/// The failure's text, or nothing.
std::string Failure(const std::string& text) {
  try {
    Read(text);
    return {};
  } catch (const std::exception& e) {
    return e.what();
  }
}

// Comparing the result shows at once that no key is missing and none is extra. The keys come in
// the order of the map.
template <typename Map>
std::vector<int> Keys(const Map& map) {
  std::vector<int> keys;
  for (const auto& entry : map) keys.push_back(entry.first);
  return keys;
}

}  // namespace

TEST(CffValues, NumbersBooleansAndTexts) {
  std::uint8_t byte = 0;
  std::uint32_t number = 0;
  bool flag = false;
  Text text;
  // A refused value must throw and leave the target as it was. SkipsOrRefusesBadValues relies on
  // this when a bad second SlotTime keeps the first.
  const auto refused = [](std::u16string_view value, auto& member) {
    const auto before = member;
    EXPECT_ANY_THROW(CCffValueParser::Parse(value, member)) << Text(value);
    EXPECT_EQ(member, before);
  };

  // The hexadecimal prefix may have either case, and a leading zero does not mean octal: "010" is
  // ten, not eight.
  for (const auto& [value, expected] : {std::pair(u"0x1F", 31), {u"0X1f", 31}, {u"010", 10}, {u"+7", 7}}) {
    CCffValueParser::Parse(value, byte);
    EXPECT_EQ(byte, expected);
  }
  // Hexadecimal digits need their prefix, and 256 is one more than a byte holds.
  for (const auto value : {u"", u"-1", u"1F", u"0x", u"256", u"0x100", u"1 2"}) refused(value, byte);
  CCffValueParser::Parse(u"0xFFFFFFFF", number);
  EXPECT_EQ(number, 0xFFFFFFFF);
  // This is 0xFFFFFFFF plus one, which would wrap to 0 if the overflow went unnoticed.
  refused(u"4294967296", number);

  for (const auto value : {u"0xFF", u"255", u"TRUE", u"1"}) {
    // The flag starts with the opposite value, so a Parse that writes nothing is noticed.
    flag = false;
    CCffValueParser::Parse(value, flag);
    EXPECT_TRUE(flag) << Text(value);
  }
  for (const auto value : {u"0X00", u"False", u"0", u""}) {
    flag = true;
    CCffValueParser::Parse(value, flag);
    EXPECT_FALSE(flag) << Text(value);
  }
  // 0x01 is refused although the plain 1 above means true.
  for (const auto value : {u"0x01", u"yes"}) refused(value, flag);

  // At most one quote goes from each end, and either may be missing. Blanks inside the quotes and
  // a quote in the middle stay.
  for (const auto& [value, expected] :
       {std::pair(u"\"a b \"", u"a b "), {u"\"a", u"a"}, {u"a\"", u"a"}, {u"\"", u""}, {u"\"a\"b\"", u"a\"b"}}) {
    CCffValueParser::Parse(value, text);
    EXPECT_EQ(text, expected);
  }
}

TEST(CffSections, LinesOfWords) {
  CDeviceHeader device;
  // Words are told apart by case and collect over several lines. Class31 and Class32 give 0x60,
  // the lower-case class11 adds nothing, and Class11 in the next line brings the missing 0x01.
  device.ParseLine(u"CommClass=Class31 ++ Class32+class11");
  EXPECT_EQ(device.CommClass, 0x60);
  device.ParseLine(u"commclassic=Class11");  // only the length of the key counts
  EXPECT_EQ(device.CommClass, 0x61);

  CSmCapabilities capabilities;
  // The bits are combined, not summed: 0x00080000 twice would add up to 0x00100000. The number
  // between the words is ignored.
  capabilities.ParseLine(u"SM_SUPPORT=SCHEDULE_FB+SCHEDULE_FB+0xC0000000");
  capabilities.ParseLine(u"SM_SUPPORT=SCHEDULE_FB");
  EXPECT_EQ(capabilities.SM_SUPPORT, 0x00080000u) << "a word given twice must not become its neighbour";

  // Blanks around a plus are allowed. A number must stand alone here, so QUB+0x30 is refused while
  // 0x32 is taken. An empty value means 0 for FasDllSDAP but is refused for FasDllTimelinessClass,
  // and TRUE must be in capitals.
  const struct {
    const char16_t* line;
    std::uint8_t CNmVcrUsage::*member;
    int expected;  // -1: refused
  } rows[] = {
      {u"FasArTypeAndRole=QUB + SERVER", &CNmVcrUsage::FasArTypeAndRole, 0x32},
      {u"FasArTypeAndRole=0x32", &CNmVcrUsage::FasArTypeAndRole, 0x32},
      {u"FasArTypeAndRole=QUB+0x30", &CNmVcrUsage::FasArTypeAndRole, -1},
      {u"FasDllSDAP=NORMAL+AUTH_SOURCE+ORDERED+SCHEDULED", &CNmVcrUsage::FasDllSDAP, 0x9A},
      {u"FasDllSDAP=", &CNmVcrUsage::FasDllSDAP, 0},
      {u"FasDllTimelinessClass=SUB_UPDATE+PUB_UPDATE+DUPLICATION", &CNmVcrUsage::FasDllTimelinessClass, 0x2A},
      {u"FasDllTimelinessClass=", &CNmVcrUsage::FasDllTimelinessClass, -1},
      {u"FasDllResidualActivitySupported=TRUE", &CNmVcrUsage::FasDllResidualActivitySupported, 1},
      {u"FasDllResidualActivitySupported=FALSE", &CNmVcrUsage::FasDllResidualActivitySupported, 0},
      {u"FasDllResidualActivitySupported=RESIDUAL", &CNmVcrUsage::FasDllResidualActivitySupported, 1},
      {u"FasDllResidualActivitySupported=true", &CNmVcrUsage::FasDllResidualActivitySupported, -1},
  };
  for (const auto& row : rows) {
    CNmVcrUsage usage;
    if (row.expected < 0) {
      EXPECT_ANY_THROW(usage.ParseLine(row.line)) << Text(row.line);
    } else {
      usage.ParseLine(row.line);
      EXPECT_EQ(usage.*row.member, row.expected) << Text(row.line);
    }
  }
  CNmVcrUsage usage;
  usage.ParseLine(u"FasDllLocalAddr=0xF7");
  EXPECT_EQ(usage.FasDllLocalAddr, 247u);
  // FREE has to overwrite the 247 from the line before, so the 0 is not just the initial value.
  usage.ParseLine(u"FasDllLocalAddr=FREE");
  EXPECT_EQ(usage.FasDllLocalAddr, 0u);
}

TEST(CffSections, FmsFeatures) {
  using Words = std::array<std::uint32_t, 2>;
  // A comma separates the two 32-bit halves and a plus joins words within one. READ is 0x00200000
  // in either half, and an unknown word such as BAD leaves its half at 0 without a failure.
  for (const auto& [value, expected] : {std::pair(u"ALL_FMS", Words{0xFFFFFF80, 0}),
                                        {u"0x00300000", Words{0x00300000, 0}},
                                        {u"READ+WRITE,INFO_REPORT", Words{0x00300000, 0x00008000}},
                                        {u"BAD,READ", Words{0, 0x00200000}}}) {
    CNmRestrictions restrictions;
    // Both halves start with a bit set, to show that the line replaces them, even a half that the
    // value does not mention.
    restrictions.FmsFeaturesSupported = {1, 1};
    restrictions.ParseLine(u"FmsFeaturesSupported=" + Text(value));
    EXPECT_EQ(restrictions.FmsFeaturesSupported, expected) << Text(value);
  }
}

TEST(CffFile, JoinsAndCleansLines) {
  // A backslash joins the next line that has content and drops what follows it on its own line.
  // The blank line and the comment line are passed over, so FileDate becomes "1 " and "2=3". The
  // first Description stands before any header and is ignored.
  const CCffFile file = Read(
      "Description=before any header\r\n"
      "  [File Header]  // comment\r\n"
      "Description = \"http://x\" // comment\r\n"
      "FileDate=1 \\ dropped\r\n"
      "\r\n"
      "  // nothing here\r\n"
      "   2=3\r\n"
      "CffVersion=\"\x80\"");
  // The slashes inside the quotes are kept; only those after the closing quote start a comment.
  EXPECT_EQ(file.FileHeader.Description, u"http://x");
  EXPECT_EQ(file.FileHeader.FileDate, u"1 2=3");
  // The byte 0x80 is the euro sign as in Windows-1252; it would not be valid UTF-8. This member
  // keeps its quotes, while Description loses them.
  EXPECT_EQ(file.FileHeader.CffVersion, u"\"€\"");
}

TEST(CffFile, KeepsTheFirstSectionOfANumber) {
  const CCffFile file = Read(
      "[Device VFD 1]\nRevision=a\n[SM VFD 0x02]\nVFD_TAG=x\n[Device VFD 1]\nModelName=b\n"
      "[Device VFD 2]\n[Device VFD 1]\nRevision=c\n"
      "[SM VFD 0]\nVFD_TAG=zero\nVFD_REF=7\n");
  EXPECT_EQ(Keys(file.DeviceVfds), (std::vector{1, 2}));
  // The second section 1 still adds its ModelName, but the third, which comes after section 2, no
  // longer changes the Revision.
  EXPECT_EQ(file.DeviceVfds.at(1).Revision, u"a");
  EXPECT_EQ(file.DeviceVfds.at(1).ModelName, u"b");
  // The number in the header was written as 0x02.
  EXPECT_EQ(file.SystemManagement.FindVfd(2)->VFD_TAG, u"x");
  EXPECT_EQ(file.SystemManagement.FindVfd(0)->VFD_TAG, u"zero");
  EXPECT_EQ(file.SystemManagement.FindVfd(0)->VFD_REF, 7);
  EXPECT_EQ(file.SystemManagement.FindVfd(1), nullptr);
  EXPECT_EQ(file.SystemManagement.Vfds.size(), 2u) << "looking for a number must not add it";
}

TEST(CffFile, TellsBlocksApart) {
  const CCffFile file = Read(
      "[VFD 2 Function Block 1]\nBLOCK_TYPE=\"Analog Function\"\nVendorName=\"Maker of Channels]\"\nBlock_Index=500\n"
      "[VFD 2 Function Block 11]\nBlock_Index=600\nProfile_Revision=2\nProfile=0x0101\n"
      "[VFD 2 Transducer Block 1]\nBlock_Index=300\n"
      "[VFD 2 Resource Block]\nBlock_Index=400\n"
      // What follows describes no block of the device.
      "[VFD 2 Resource Block Defaults]\nMANUFAC_ID=0x42524D\nBlock_Index=1\n"
      "[VFD 2 Function Block Type 1]\nBlock_Index=2\n[VFD 2 Transducer Block 1 Defaults]\nBlock_Index=3\n"
      "[VFD 2 Transducer Block 1 Example Values]\nBlock_Index=4\n[VFD 2 Function Block 1 Capability Level 1]\n"
      "Block_Index=5\n[VFD 2 Something]\nBlock_Index=6\n"
      "[VFD 2 Channels]\nChannel1=\"a\"\nChannel2=\"b\"\n");
  const auto& blocks = file.FunctionBlocks.Blocks;
  // Blocks are filed under their Block_Index, not in the order of the file. The indexes 1 to 6 of
  // the other sections would turn up here if one were taken for a block. The VendorName that ends
  // like a header must not end its section either.
  EXPECT_EQ(Keys(blocks), (std::vector{300, 400, 500, 600}));
  EXPECT_EQ(blocks.at(300).Kind, CPermanentBlock::ETransducer);
  EXPECT_EQ(blocks.at(400).Kind, CPermanentBlock::EResource);
  EXPECT_EQ(blocks.at(500).BLOCK_TYPE, u"\"Analog Function\"");
  // The whole number counts: block 11 is not block 1 with something behind it.
  EXPECT_EQ(blocks.at(600).Index, 11);
  EXPECT_EQ(blocks.at(600).Profile, 0x101);
  EXPECT_EQ(blocks.at(600).Profile_Revision, 2);
  EXPECT_EQ(file.FunctionBlocks.ResourceBlockDefaults.at(2).MANUFAC_ID, 0x42524Du);
  // The number comes from the key, "Channel2".
  EXPECT_EQ(file.Channels.at(2).ChannelNumber, 2);
  EXPECT_EQ(file.Channels.at(2).ChannelText, u"b");
}

TEST(CffFile, SkipsOrRefusesBadValues) {
  const CCffFile file = Read(
      "[NM Restrictions]\nSlotTime=5\nSlotTime=x\nMaxEntries=256\nStatisticsSupported=FALSE\n"
      "VersionOfNmSpecSupported=2\nMediumAndDataRatesSupported=0x1a2b\nPowerMode\n"
      "[VFD 2 OD Directory]\nNumberOfActionObjects=70000\nNumberOfLinkObjectsInTheVfd=1\n");
  // SlotTime=x is skipped and the 5 stays. MaxEntries=256 does not fit, and PowerMode without an
  // equals sign is no failure.
  EXPECT_EQ(file.NetworkManagement.Restrictions.SlotTime, 5);
  EXPECT_EQ(file.NetworkManagement.Restrictions.MaxEntries, 0);
  // VersionOfNmSpecSupported starts with the name of another member, Version; the value must reach
  // the longer one only.
  EXPECT_EQ(file.NetworkManagement.Restrictions.VersionOfNmSpecSupported, 2);
  EXPECT_EQ(file.NetworkManagement.Restrictions.Version, 0);
  // This member is a text: the prefix goes and the digits become capitals.
  EXPECT_EQ(file.NetworkManagement.Restrictions.MediumAndDataRatesSupported, u"1A2B");
  // 70000 exceeds 65535 and is skipped here, whereas the same number in the next check ends the
  // reading.
  EXPECT_EQ(file.FunctionBlocks.OdDirectories.at(2).NumberOfActionObjects, 0);
  EXPECT_EQ(file.FunctionBlocks.OdDirectories.at(2).NumberOfLinkObjectsInTheVfd, 1);

  EXPECT_EQ(Failure("\n[NM OD Directory]\n\nVcrList\\\nOdIndex=70000\n"),
            "Line 4, VcrListOdIndex=70000: Value is out of range");
  // A header that needs a number is refused when the number is missing, malformed or too large, or
  // when text follows it. [Device Header] is refused when no file type comes before it, and also
  // after DownloadFile.
  for (const char* text :
       {"[Device VFD one]", "[Device VFD]", "[Device VFD1]", "[Device VFD 1] more", "[SM VFD 300]", "[NM VCR Usage]",
        "[VFD 2 Function Block]", "[NM Restrictions]\n[SM VFD x]", "[VFD 2 Channels]\nChannel=x", "[Device Header]",
        "[File Header]\nFileType=DownloadFile\n[Device Header]",
        "[file header]\nFileType=CapabilitiesFile\n[Device Header]"}) {
    EXPECT_THAT(Failure(text), HasSubstr("Line ")) << text;
  }
}

TEST(CffExtractor, ForgetsAnEarlierFile) {
  const std::string path = testing::TempDir() + "CffExtractorTest.cff";
  // The temporary stream closes at the end of the statement, so the text is on disk before Parse
  // opens the file. Each call replaces the earlier content.
  const auto write = [&](const char* text) { std::ofstream(path) << text; };
  CCffExtractor extractor;
  write("[SM Capability]\nSM_SUPPORT=TIME_SLAVE\n[SM VFD 1]\nVFD_TAG=MIB\n");
  EXPECT_TRUE(extractor.Parse(Text::FromUtf8(path)));
  EXPECT_EQ(extractor.GetSystemManagement().FindVfd(1)->VFD_TAG, u"MIB");
  write("[SM Capability]\nSM_SUPPORT=SCHEDULE_FB\n");
  EXPECT_TRUE(extractor.Parse(Text::FromUtf8(path)));
  // The words of SM_SUPPORT collect, so TIME_SLAVE from the first file would still show if the
  // extractor were not cleared.
  EXPECT_EQ(extractor.GetSystemManagement().Capabilities.SM_SUPPORT, 0x00080000u);
  EXPECT_EQ(extractor.GetSystemManagement().FindVfd(1), nullptr);

  write("[SM Capability]\nSM_SUPPORT=SCHEDULE_FB\n[SM VFD x]\n");
  EXPECT_FALSE(extractor.Parse(Text::FromUtf8(path)));
  // The good line before the bad header was read already, yet nothing of it may remain after a
  // failure.
  EXPECT_EQ(extractor.GetSystemManagement().Capabilities.SM_SUPPORT, 0u);
  write("");
  EXPECT_TRUE(extractor.Parse(Text::FromUtf8(path)));
  // An empty file was fine a moment ago; a missing one must fail.
  std::filesystem::remove(path);
  EXPECT_FALSE(extractor.Parse(Text::FromUtf8(path)));
  EXPECT_FALSE(extractor.Parse(Text::FromUtf8(testing::TempDir()))) << "a folder is no empty file";
  EXPECT_FALSE(extractor.Parse(u""));
}

// The manager, the bus information and the simulated device all follow this file.
TEST(DeviceFile, DescribesTheDevice) {
  CCffExtractor extractor;
  ASSERT_TRUE(extractor.Parse(Text::FromUtf8(SOURCE_ROOT "/deploy/XML/VXM.cff")));
  const CSystemManagement& system = extractor.GetSystemManagement();
  // The lines below use the pointers from FindVfd without a check, so the test has to stop here if
  // a number is missing.
  ASSERT_EQ(Keys(system.Vfds), (std::vector{1, 2}));
  EXPECT_EQ(system.FindVfd(1)->VFD_TAG, u"MIB");
  EXPECT_EQ(system.FindVfd(2)->VFD_TAG, u"FBAP");

  std::vector<int> resourceBlocks;
  for (const auto& [index, block] : extractor.GetFBAP().Blocks) {
    if (block.Kind == CPermanentBlock::EResource) resourceBlocks.push_back(index);
  }
  EXPECT_EQ(resourceBlocks, std::vector{400});
  EXPECT_EQ(Keys(extractor.GetFBAP().Blocks), (std::vector{400, 2000, 2100, 2200, 2300, 2400, 2500, 2600, 2700, 2800}));
  const CVfdResourceBlockDefaults& identity = extractor.GetFBAP().ResourceBlockDefaults.at(2);
  // The same number as 0x42524D.
  EXPECT_EQ(identity.MANUFAC_ID, 4346445u);
  // Adding 0 turns the members into int, so both vectors have the same type.
  EXPECT_EQ((std::vector{identity.DEV_TYPE + 0, identity.DEV_REV + 0, identity.DD_REV + 0}), (std::vector{1, 1, 1}));

  // The management objects follow each other: a group that overlaps another would show the other's values.
  const CSmOdDirectory& sm = system.OdDirectory;
  const CNmOdDirectory& nm = extractor.GetNetworkManagement().OdDirectory;
  const std::pair<int, int> groups[] = {
      {sm.SmAgentStartingOdIndex, sm.NumberOfSmAgentObjects},
      {sm.SyncAndSchedulingStartingOdIndex, sm.NumberOfSyncAndSchedulingObjects},
      {sm.AddressAssignmentStartingOdIndex, sm.NumberOfAddressAssignmentObjects},
      {sm.VfdListStartingOdIndex, sm.NumberOfVfdListObjects},
      {sm.FbScheduleStartingOdIndex, 1 + sm.NumberOfFbScheduleObjects},
      {nm.StackMgtOdIndex, nm.NumberOfObjectsInStackManagement},
      {nm.VcrListOdIndex, nm.NumberOfObjectsInVcrList},
      {nm.DlmeBasicOdIndex, nm.NumberOfObjectsInDllBasic},
      {nm.DlmeLinkMasterOdIndex, nm.NumberOfObjectsInDllLme},
      {nm.LinkScheduleListOdIndex, nm.NumberOfObjectsInDllLinkSchedule},
      {nm.PlmeBasicOdIndex, nm.NumberOfObjectsInPhyLme},
  };
  // Each group must start exactly where the one before ends, so a gap fails like an overlap. A
  // group of 3 objects at 258 puts the next at 261. The schedule group takes one index more than
  // its count says.
  int next = 258;
  for (const auto& [start, count] : groups) {
    EXPECT_EQ(start, next);
    next = start + count;
  }
  // Two objects come first, then three for each entry: 10 entries would make 32.
  EXPECT_EQ(nm.NumberOfObjectsInVcrList, 2 + 3 * extractor.GetNetworkManagement().Restrictions.MaxEntries);
}
