#include <gmock/gmock.h>

#include <algorithm>
#include <numeric>
#include <set>

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/IMenuBuilder.h"
#include "dtm/DeviceModel/commands/CommandAssembler.h"
#include "dtm/DeviceModel/commands/CommunicationOptimizer.h"
#include "dtm/DeviceModel/parameters/EnumParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/DtmSpecific/DeviceTables.h"
#include "dtm/DtmSpecific/TextKeys.h"
#include "dtm/foundation/StandardError.h"
#include "frame/Device.h"
#include "platform/text/Format.h"

using testing::ElementsAre;

namespace {

/// Names by id and the other way, fast enough for all of them. A name can be made to fail.
class Names : public ICommonServices, public IDeviceModelLogger, public INameLookup {
 public:
  IDeviceModelLogger& GetLogger() override { return *this; }
  INameLookup& GetNameLookup() override { return *this; }
  // The tables are expected to raise no log entry, not even in the test where a block fails.
  void Log(Severity, const Text& message, const Text& detail) override { ADD_FAILURE() << message << detail; }
  Text GetNameForId(std::uint32_t) const override { return {}; }
  // An unknown name gives 0, not an exception.
  std::uint32_t GetIDForName(const Text& name) const override { return ids.contains(name) ? ids.at(name) : 0; }
  void Register(std::uint32_t id, const Text& name) override {
    // Thrown before the name is entered, so that filling a block breaks off at a chosen parameter.
    if (name == refused) throw CStandardError(u"refused");
    // A second registration of a name fails the test, whichever id it brings.
    EXPECT_TRUE(ids.emplace(name, id).second) << name;
  }
  void Unregister(const Text&) override {}
  bool HasName(const Text& name) const override { return ids.contains(name); }
  bool HasId(std::uint32_t) const override { return false; }

  std::map<Text, std::uint32_t> ids;
  Text refused;
};

// Both stores are filled in the body of the constructor, when all members exist. The names come
// before the stores, which keep a pointer to them.
struct Device {
  Device() { complete = tables.AddParameters(online, offline, names); }

  // The value as the user sees it in the online store, formatted and padded.
  Text Get(ParameterId id) const { return online.GetPrimitiveParameter(id).GetEngineeringValue(); }

  CDeviceTables tables;
  Names names;
  CVirtualMemory online{&names, u"OnlineParameters", true};
  CVirtualMemory offline{&names, u"OfflineParameters", false};
  bool complete;
};

// Adds the commands to the filled stores. The order of the members matters: the optimizer is built
// on the selector, and the assembler on the stores and the optimizer.
struct DeviceWithCommands : Device {
  DeviceWithCommands() { tables.AddCommands(assembler, selector, u"VFD"); }

  // The length of the object that a command carries: the raw sizes of its items, added up from the
  // online store.
  std::size_t CountBytes(const CFFCommand& command) const {
    return std::accumulate(
        command.items.begin(), command.items.end(), std::size_t{0},
        [&](std::size_t sum, auto& item) { return sum + online.GetPrimitiveParameter(item.id).GetRawSize(); });
  }

  CParameters stores;
  CCommandSelector selector{names};
  CCommunicationOptimizer optimizer{selector};
  CCommandAssembler assembler{stores, names, optimizer};
};

// Saved data sets hold the image of a store as it lies.
TEST(DeviceTables, LaysOutBothStoresAsSavedDataSetsHaveThem) {
  const Device device;
  EXPECT_TRUE(device.complete);
  EXPECT_EQ(device.online.GetParameterCount(), 3587u);
  EXPECT_EQ(device.online.GetParameterIds(), device.offline.GetParameterIds());
  EXPECT_EQ(device.online.GetBuffer(false).GetSize(), 9190u);
  // Fresh stores hold the same defaults, byte for byte.
  EXPECT_TRUE(device.online.GetBuffer(false) == device.offline.GetBuffer(false));

  std::vector<std::size_t> blockStarts;
  for (ParameterId block = 1; block <= 10; ++block) {
    // The first element of the block, such as 0x02000001 for block 2; its offset is where the
    // block begins.
    blockStarts.push_back(device.online.GetPrimitiveParameter(block << 24 | 1).GetValueWrapper().GetOffset());
  }
  // Each segment takes 906 bytes, for instance 1420 - 514 for block 2, while the resource block
  // takes 2848 - 1420 = 1428. The last segment ends at 8284 + 906 = 9190, the size of the buffer.
  EXPECT_THAT(blockStarts, ElementsAre(0, 514, 1420, 2848, 3754, 4660, 5566, 6472, 7378, 8284));
}

/// The bytes of consecutive objects in the device.
struct Lengths {
  // A run of neighbouring objects of equal length: {2, 2} means two objects of two bytes each, not
  // one of four.
  int count;
  std::size_t bytes;
};

TEST(DeviceTables, ReadsObjectsOfTheLengthThatTheDeviceSends) {
  // Every block begins with these seven objects. In the device block at 2800 the transducer part
  // thus starts at 2807, and after seven more objects the device part at 2814.
  const std::vector<Lengths> kHead = {{1, 62}, {1, 2}, {1, 32}, {1, 2}, {1, 1}, {1, 4}, {1, 2}};
  const std::vector<Lengths> kTransducer = {{1, 14}, {1, 13}, {2, 2}, {1, 1}, {1, 4}, {1, 2}};
  const std::vector<Lengths> kDevice = {{5, 4}, {2, 1}, {5, 4}, {6, 1}, {1, 4}, {1, 32}, {1, 1}, {8, 35}};
  // With the 14 objects before them, these 83 make 97, so segment 1 covers the indexes 2000 to
  // 2096.
  const std::vector<Lengths> kSegment = {{8, 1},  {5, 4}, {2, 1},  {3, 2}, {2, 1},   {3, 2}, {2, 1},
                                         {3, 2},  {2, 1}, {3, 2},  {2, 1}, {3, 4},   {2, 1}, {5, 1},
                                         {1, 32}, {2, 1}, {1, 32}, {1, 1}, {32, 19}, {1, 1}};
  const std::vector<Lengths> kResource = {{1, 1},  {1, 112}, {1, 32}, {1, 4}, {1, 2},   {2, 1},  {2, 2},  {1, 1},
                                          {4, 2},  {1, 4},   {1, 2},  {5, 4}, {5, 1},   {1, 4},  {1, 1},  {1, 14},
                                          {1, 13}, {1, 8},   {1, 2},  {1, 1}, {1, 13},  {2, 2},  {12, 4}, {4, 15},
                                          {4, 1},  {1, 9},   {1, 2},  {3, 4}, {18, 49}, {1, 16}, {1, 32}, {1, 1}};

  const DeviceWithCommands device;
  std::map<int, std::size_t> lengths;
  // Commands are numbered without gaps from 0, and a null pointer marks the end.
  for (std::uint32_t number = 0; const CFFCommand* command = device.assembler.GetCommand(number); ++number) {
    if (command->direction == CFFCommand::Read) lengths[command->objectIndex] = device.CountBytes(*command);
  }
  const auto expectBlock = [&](int index, std::initializer_list<std::vector<Lengths>> parts) {
    for (const auto& part : parts) {
      for (const auto& [count, bytes] : part) {
        for (int i = 0; i < count; ++i, ++index) {
          // An object that no command reads appears here with 0 bytes and fails. Checked objects
          // are erased, so whatever is left at the end is an object that nobody expected.
          EXPECT_EQ(lengths[index], bytes) << index;
          lengths.erase(index);
        }
      }
    }
  };
  expectBlock(2800, {kHead, kTransducer, kDevice});
  expectBlock(400, {kHead, kResource});
  // The segments lie 100 indexes apart: the first at 2000, the eighth at 2700.
  for (int segment = 0; segment < 8; ++segment) expectBlock(2000 + 100 * segment, {kHead, kTransducer, kSegment});
  EXPECT_TRUE(lengths.empty());
}

TEST(DeviceTables, StartsWithTheDefaultsOfTheDevice) {
  const Device device;
  const std::pair<ParameterId, Text> kValues[] = {
      {0x01000002, u"1"},      // DD_MEMBER
      {0x01104000, u"0"},      // ALERT_KEY, though 1 is the lowest that the user can choose
      {0x0110A000, u"65535"},  // TRANSDUCER_TYPE
      {0x0110B000, u"0"},      // XD_ERROR, which has no text for it
      {0x0110F000, u" 30.0"},  // SUPPLY_A_LIMIT_HIHI
      {0x0212B000, u"1"},      // SEGMENT_ENABLE
      {0x02134000, u" 30.4"},  // OUT_VOLTAGE_LIM_HI
      {0x0A150000, u"  3.2"},  // JITTER_PEAK_LIM_HIHI
      {0x0A17C016, u"248"},    // DEV_DIAG_32.FD_ADDRESS
      {0x0318F000, u"1.00"},   // FREE_SPACE
      {0x031B4036, u"1"},      // FD_SIMULATE.ENABLE_DISABLE
      {0x02102000, u""},       // TAG_DESC
  };
  // Numbers are compared with the padding of their display format, as in " 30.0".
  for (const auto& [id, value] : kValues) EXPECT_EQ(device.Get(id), value) << id;

  const DeviceIdentity identity = device.tables.GetExpectedIdentity();
  EXPECT_EQ(identity, (DeviceIdentity{4346445, 1, 1, 1}));
  // The identity that a device must have and the defaults in the resource block come from the same
  // tables and must agree.
  EXPECT_EQ(device.Get(0x03181000), Format(u"%u", identity.manufacturerId));
  EXPECT_EQ(device.Get(0x03182000), Format(u"%u", identity.deviceType));
  EXPECT_EQ(device.Get(0x03183000), Format(u"%u", identity.deviceRevision));
  EXPECT_EQ(device.Get(0x03184000), Format(u"%u", identity.ddRevision));
}

TEST(DeviceTables, DescribesValuesByKeysThatFollowFromTheirNames) {
  const Device device;
  struct Case {
    ParameterId id;
    std::uint32_t value;
    Text description;
    Text help;
    int category = 0;
  };
  // A key is made of the name of the parameter without its block, the value in decimal and the
  // sort of enumeration: 0x100 of FEATURE_SEL gives "FEATURE_SEL_256_BitEnumDescr". Some values
  // have keys of their own instead, such as "mode_manual", and a value that has no text gives
  // UNKNOWN_VALUE.
  const Case kCases[] = {
      {0x02157000, 3, u"VUR_MODE_3_EnumDescr", u"VUR_MODE_3_EnumHelp"},
      {0x0417C01F, 7, u"FD_STATUS_7_EnumDescr", u"FD_STATUS_7_EnumHelp"},
      {0x031A4000, 0x80000000, u"FD_FAIL_MAP_2147483648_BitEnumDescr", u"FD_FAIL_MAP_2147483648_BitEnumHelp"},
      {0x03189000, 0x100, u"FEATURE_SEL_256_BitEnumDescr", u"FEATURE_SEL_256_BitEnumHelp"},
      {0x03189000, 0x01, u"feature_unicode", u"feature_unicode_help"},
      {0x03181000, 4346445, u"MANUFAC_ID_4346445_EnumDescr", u"mfr_id_help"},
      {0x01105022, 0x10, u"mode_manual", u"mode_manual"},
      {0x01106000, 0x8000, u"subcode_out_of_service", u"subcode_out_of_service_help"},
      {0x0110D020, 0x4A, u"status_uncertain_subst_high_ltd", u"status_uncertain_subst_high_ltd_help"},
      {0x0110D020, 227, u"status_good_cas_init_fs_const", u"status_good_cas_init_fs_const_help"},
      {0x0110D020, 32, u"UNKNOWN_VALUE", u"UNKNOWN_VALUE"},
      {0x01120000, 0x8000, u"DEV_FAILURE_DETAILS_32768_BitEnumDescr", u"DEV_FAILURE_DETAILS_32768_BitEnumHelp", 2},
      {0x0A154000, 0x40, u"UNBALANCE_64_BitEnumDescr", u"UNBALANCE_64_BitEnumHelp", 6},
      {0x0A15A000, 0, u"DEV_FAIL_VUR_0_BitEnumDescr", u"DEV_FAIL_VUR_0_BitEnumHelp"},
      {0x0A15A000, 0x80, u"DEV_FAIL_VUR_128_BitEnumDescr", u"DEV_FAIL_VUR_128_BitEnumHelp", 2},
  };
  for (const Case& expected : kCases) {
    // The cast is to a reference, so a parameter that is no enumeration throws and fails the test.
    const auto& parameter = dynamic_cast<CEnumParameterBase&>(device.offline.GetPrimitiveParameter(expected.id));
    EXPECT_EQ(parameter.GetValueDescription(expected.value), expected.description);
    EXPECT_EQ(parameter.GetValueHelp(expected.value), expected.help);
    const auto& values = parameter.GetOptions().possibleValues;
    const auto value = std::ranges::find(values, expected.value, &CPossibleEnumValue::value);
    // A value that is not among the possible ones counts as category 0, like one that has no
    // category.
    EXPECT_EQ(value != values.end() ? value->category : 0, expected.category) << expected.description;
  }
}

TEST(DeviceTables, SharesDescriptionsBetweenStoresAndSegments) {
  const Device one;
  const Device other;
  // Addresses are compared, not contents: the options of FD_ADDRESS exist once for both stores,
  // for different segments and field devices, and for two separate devices. They can therefore
  // hold nothing that applies to a single one of them.
  const auto* description = &one.online.GetPrimitiveParameter(0x0215D016).GetOptions();
  EXPECT_EQ(&one.offline.GetPrimitiveParameter(0x0A17C016).GetOptions(), description);
  EXPECT_EQ(&other.online.GetPrimitiveParameter(0x0415D016).GetOptions(), description);
}

TEST(DeviceTables, RegistersTheNamesThatTellTheBlock) {
  const Device device;
  // Fewer than the 3587 parameters of a store, because names that several blocks share are not
  // registered.
  EXPECT_EQ(device.names.ids.size(), 3420u);
  EXPECT_EQ(device.names.GetIDForName(u"TB_SEG_2__DEV_DIAG_1__FD_ADDRESS"), 0x0415D016u);
  EXPECT_EQ(device.names.GetIDForName(u"RESB____DD_REVIS"), 0x03000004u);
  EXPECT_EQ(device.names.GetIDForName(u"TEST_RW__VALUE_12"), 0x0317F042u);
  // TAG_DESC stands in every segment, so the name alone could not tell which one is meant. The
  // parameter still carries it, as the check below shows.
  for (const char16_t* name : {u"TAG_DESC", u"BLOCK_ALM__TIME_STAMP", u"TRANSDUCER_DIRECTORY"}) {
    EXPECT_FALSE(device.names.HasName(name)) << Text(name);
  }
  EXPECT_EQ(device.online.GetPrimitiveParameter(0x05102000).GetName(), u"TAG_DESC");
  EXPECT_EQ(device.online.GetPrimitiveParameter(0x031B900E).GetName(), u"RESB__DEVICE_DATA_VXM__PROD_ID");
}

TEST(DeviceTables, GoesOnAfterABlockThatFails) {
  Device device;
  // The stores of the device are full already, so fresh ones are filled here. The names are
  // cleared too, since registering them again would count as duplicates.
  CVirtualMemory online(&device.names, u"OnlineParameters", true);
  CVirtualMemory offline(&device.names, u"OfflineParameters", false);
  device.names.ids.clear();
  device.names.refused = u"TB_SEG_3__STRATEGY";
  EXPECT_FALSE(device.tables.AddParameters(online, offline, device.names));
  // What was added to segment 3 before the refused name stays, what follows in that block is
  // missing, and the later blocks are complete up to the last object of segment 8.
  EXPECT_TRUE(online.HasParameter(0x05102000));
  EXPECT_FALSE(online.HasParameter(0x05104000));
  EXPECT_TRUE(online.HasParameter(0x0A17D000));
  // The refusal leaves the offline store whole, so afterwards the two stores no longer match.
  EXPECT_EQ(offline.GetParameterCount(), 3587u);
}

TEST(DeviceTables, ReadsAndWritesObjectsByNumberedCommands) {
  const DeviceWithCommands device;
  int count = 0;
  while (device.assembler.GetCommand(count)) ++count;
  // The numbers run from 0 to 1545; the last one is among the cases below.
  EXPECT_EQ(count, 1546);

  struct Case {
    std::uint32_t number;
    CFFCommand::Direction direction;
    int subindex;
    int index;
    std::vector<ParameterId> items;
  };
  using enum CFFCommand::Direction;
  // Subindex 0 carries a whole object with all its items, and a higher one writes a single member.
  // Command 306 shows that items follow the order of the bytes in the object, not the order of
  // their ids.
  const Case kCases[] = {
      {11, Write, 3, 2805, {0x01105024}},
      {20, Read, 0, 2809, {0x01109000}},
      {61, Read, 0, 2837, {0x01125012, 0x01125013, 0x01125014, 0x01125015}},
      {306, Read, 0, 435, {0x03107028, 0x0310702C, 0x0310702A, 0x0310702D, 0x0310702E}},
      {314, Write, 4, 437, {0x0319A031}},
      {367, Write, 3, 463, {0x031B4036}},
      {407, Write, 0, 485, {0x031CA00E, 0x031CA00F, 0x031CA010, 0x031CA011}},
      {431, Write, 1, 2108, {0x04108028}},
      {1545, Read, 0, 2796, {0x0A17D000}},
  };
  for (const Case& expected : kCases) {
    const CFFCommand& command = *device.assembler.GetCommand(expected.number);
    EXPECT_EQ(command.number, expected.number);
    EXPECT_EQ(command.direction, expected.direction) << expected.number;
    EXPECT_EQ(command.subindex, expected.subindex) << expected.number;
    EXPECT_EQ(command.objectIndex, expected.index) << expected.number;
    EXPECT_EQ(command.vfdTag, u"VFD");
    std::vector<ParameterId> items;
    for (const CTransactionItem& item : command.items) items.push_back(item.id);
    // Compared in order, since the order decides which bytes belong to which item.
    EXPECT_EQ(items, expected.items) << expected.number;
  }
}

TEST(DeviceTables, FindsTheCommandOfAWholeObjectForEachParameter) {
  const DeviceWithCommands device;
  constexpr int kNone = -1;
  struct Case {
    ParameterId id;
    int read;
    int write;
  };
  // A member is found through the command of its whole object: 0x02105022 gives 81 and 82, like
  // the object itself. An element without a command of its own, such as BLOCK_TAG, gives none at
  // all, even where its object can be read.
  const Case kCases[] = {
      {0x02000000, 73, kNone},     // the block object
      {0x02000001, kNone, kNone},  // its BLOCK_TAG
      {0x01101000, 1, kNone},      // ST_REV
      {0x02105022, 81, 82},        // MODE_BLK.TARGET
      {0x02105023, 81, 82},        // MODE_BLK.ACTUAL, which no one else may change, goes with the others
      {0x02105000, 81, 82},        // MODE_BLK
      {0x02109000, 93, kNone},     // TRANSDUCER_DIRECTORY
      {0x02109001, kNone, kNone},  // and its element
      {0x0716301F, 1007, 1008},    // DEV_DIAG_7.FD_STATUS
      {0x031CC000, 409, 410},      // COMMENT
  };
  // A command that isn't found becomes -1, as 0 is a valid number.
  const auto find = [&](ParameterId id, CFFCommand::Direction direction) {
    const CFFCommand* command = device.selector.FindCommand(id, direction);
    return command ? static_cast<int>(command->number) : kNone;
  };
  for (const auto& [id, read, write] : kCases) {
    EXPECT_EQ(find(id, CFFCommand::Read), read) << id;
    EXPECT_EQ(find(id, CFFCommand::Write), write) << id;
  }
}

// Fills a simulated device with recognizable objects, reads each view from it and compares the
// bytes with the items that the tables list for that view.
TEST(DeviceTables, ReadsViewsAsTheDeviceSendsThem) {
  const DeviceWithCommands device;
  StandIn::Device simulated;
  // No two values are alike, so that none can stand in the place of another.
  std::map<ParameterId, StandIn::Bytes> values;
  std::uint32_t count = 0;
  // Only read commands describe a complete object here, so they supply both the objects and the
  // values to look for.
  for (std::uint32_t number = 0; const CFFCommand* command = device.assembler.GetCommand(number); ++number) {
    if (command->direction != CFFCommand::Read) continue;
    StandIn::Bytes object;
    for (const CTransactionItem& item : command->items) {
      StandIn::Bytes& value = values[item.id];
      value.resize(device.online.GetPrimitiveParameter(item.id).GetRawSize());
      // Multiplies a running count and keeps bits 24 to 31 of the product, which scatters
      // neighbouring bytes: count 1 gives 0x9E and count 2 gives 0x3C.
      for (std::uint8_t& byte : value) byte = static_cast<std::uint8_t>(++count * 2654435761 >> 24);
      object.insert(object.end(), value.begin(), value.end());
    }
    simulated.blocks.Set(command->objectIndex, object);
  }

  std::set<Text> names;
  std::set<std::uint16_t> indexes;
  for (const DeviceView& view : device.tables.GetViews(u"VFD")) {
    names.insert(view.name);
    for (const CFFCommand& read : view.reads) {
      // The items strung together in the order of the tables; one that is swapped, missing or of
      // another length changes the bytes.
      StandIn::Bytes expected;
      for (const CTransactionItem& item : read.items) {
        expected.insert(expected.end(), values[item.id].begin(), values[item.id].end());
      }
      EXPECT_EQ(simulated.blocks.Read(read.objectIndex), expected) << view.name << " " << read.objectIndex;
      EXPECT_EQ(read.vfdTag, u"VFD");
      indexes.insert(read.objectIndex);
    }
  }
  // A view may take several reads, so there are more indexes than views.
  EXPECT_EQ(indexes.size(), 100u);
  const auto uploaded = device.tables.GetTransfers().uploadedViews;
  // Both ways: no view is described without being uploaded, and none is uploaded without a
  // description.
  EXPECT_EQ(names, std::set(uploaded.begin(), uploaded.end()));
}

TEST(DeviceTables, TransfersWhatTheDeviceCanReadAndWrite) {
  const DeviceWithCommands device;
  const DeviceTransfers transfers = device.tables.GetTransfers();
  // Four views for each of ten blocks, so the views of the second block start at position 4. The
  // set makes sure that none is listed twice.
  EXPECT_EQ(std::set(transfers.uploadedViews.begin(), transfers.uploadedViews.end()).size(), 40u);
  EXPECT_EQ(transfers.uploadedViews.front(), u"tb_vxm_view_1");
  EXPECT_EQ(transfers.uploadedViews[4], u"__res_2_view_1");
  EXPECT_EQ(transfers.uploadedViews.back(), u"tb_seg_8_view_4");
  // The tags of the segments come first, then those of the device and of the resource block.
  EXPECT_THAT(transfers.uploadedParameters, ElementsAre(0x02102000, 0x04102000, 0x05102000, 0x06102000, 0x07102000,
                                                        0x08102000, 0x09102000, 0x0A102000, 0x01102000, 0x03102000));
  const auto& downloads = transfers.downloadedParameters;
  // Has to stop the test on failure, because the iterators below rely on this size.
  ASSERT_EQ(downloads.size(), 180u);
  EXPECT_THAT(std::vector(downloads.begin(), downloads.begin() + 4),
              ElementsAre(0x01102000, 0x01112000, 0x01111000, 0x01110000));
  // Segment 2 starts at position 31. Its tag is listed twice, before and after SEGMENT_ENABLE, so
  // the list must not be turned into a set or sorted.
  EXPECT_THAT(std::vector(downloads.begin() + 31, downloads.begin() + 36),
              ElementsAre(0x04102000, 0x0412B000, 0x04102000, 0x04159000, 0x04158000));
  EXPECT_THAT(std::vector(downloads.end() - 2, downloads.end()), ElementsAre(0x03102000, 0x031CC000));
  // A download is of use only for what some command can write.
  for (const ParameterId id : downloads) EXPECT_TRUE(device.selector.FindCommand(id, CFFCommand::Write)) << id;
}

TEST(DeviceTables, NamesSegmentsInTheMenusByTheirTag) {
  // Keeps the latest label for each id. It is declared before the device because the updaters go
  // on using it after RunUpdaters.
  struct Menus : IMenuBuilder {
    void SetMenuItemLabel(std::uint32_t id, const Text& label) override { labels[id] = label; }
    std::map<std::uint32_t, Text> labels;
  } menus;
  Device device;
  const auto setTag = [](const CVirtualMemory& store, ParameterId id, const Text& tag) {
    Text message;
    EXPECT_TRUE(store.GetPrimitiveParameter(id).SetFromEngineeringValue(tag, message)) << message;
  };
  setTag(device.online, 0x04102000, u"Boiler house");
  // A tag set before RunUpdaters reports nothing yet; the labels appear once the updaters have a
  // builder.
  EXPECT_TRUE(menus.labels.empty());

  device.offline.RunUpdaters(&menus);
  device.online.RunUpdaters(&menus);
  // Every segment gets a label, with or without a tag.
  EXPECT_EQ(menus.labels.size(), 8u);
  EXPECT_EQ(menus.labels[0xEE0001], u"Segment 1");
  EXPECT_EQ(menus.labels[0xEE0002], u"Segment 2 - Boiler house");

  // From here on a change reaches the menus at once, and the blank at the end of the tag is kept.
  setTag(device.offline, 0x0A102000, u"Pump 7 ");
  EXPECT_EQ(menus.labels[0xEE0008], u"Segment 8 - Pump 7 ");
  device.online.SetParameterRawValue(0x0A102000, std::vector<std::uint8_t>(32));
  EXPECT_EQ(menus.labels[0xEE0008], u"Segment 8 - Pump 7 ") << "the device sent the tag that the store had";
  std::vector<std::uint8_t> received(32);
  // The zero bytes after the letter end the text, so they don't show up in the label.
  received[0] = 'A';
  device.online.SetParameterRawValue(0x0A102000, received);
  EXPECT_EQ(menus.labels[0xEE0008], u"Segment 8 - A");
}

TEST(DeviceTables, ListsTheKeysForTheLanguageFile) {
  std::map<Text, Text> uses;
  // A key that several parameters use is listed just once.
  for (const auto& [key, use] : GetTextKeys()) EXPECT_TRUE(uses.emplace(key, use).second) << key;
  // The use names one parameter as an example: the label serves all segments, but segment 1 is the
  // one mentioned. A missing key would give an empty text here and fail.
  EXPECT_EQ(uses[u"NOISE_LIM_HI_Label"], u"label of TB_SEG_1__NOISE_LIM_HI");
  EXPECT_EQ(uses[u"unit_code_1240"], u"unit of TB_VXM__SUPPLY_A");
  EXPECT_EQ(uses[u"VUR_MODE_3_EnumHelp"], u"help for value 3 of TB_SEG_1__VUR_MODE");
}

}  // namespace
