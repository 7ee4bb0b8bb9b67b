/*
 * Checks how parameter values become the hex text of a command and how a response becomes values
 * again. The fixture puts parameters into one selected store; Write assembles a record from them
 * and Read takes one apart into them. Further tests cover commands that name another store, the
 * lookup of the command for a parameter, and the optimizer that keeps a record from being
 * requested twice.
 */
#include <gmock/gmock.h>

#include <thread>

#include "dtm/DeviceModel/commands/CommandAssembler.h"
#include "dtm/DeviceModel/commands/CommunicationOptimizer.h"
#include "dtm/DeviceModel/parameters/NumericParameter.h"
#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/BaseException.h"
#include "tests/dtm/DeviceModel/Recorders.h"

using testing::ElementsAre;

namespace {

// Members are declared in order of dependence: the services come first, then the store that uses
// them, and the assembler last because it refers to the stores and the optimizer.
class CommandAssemblerTest : public testing::Test {
 protected:
  // A command without a targetStore works on the selected store, so one has to be selected before
  // Read or Write can find a parameter.
  CommandAssemblerTest() {
    stores.AddVirtualMemory(store, kOnlineParameters);
    stores.SelectVirtualMemory(kOnlineParameters);
  }

  CPrimitiveParameter& Add(ParameterId id, EValueType type, std::uint32_t length = 0) {
    return *CParameterFactory(store, nullptr).Create(id, u"", type, length);
  }
  // The direction has to be given here, because AssembleRequestData returns empty text for a
  // command that reads.
  Text Write(std::vector<CTransactionItem> items) {
    return assembler.AssembleRequestData({.direction = CFFCommand::Write, .items = std::move(items)});
  }
  // Leaves the direction at its default, which is treated as reading. A response to a writing
  // command would be ignored.
  void Read(std::vector<CTransactionItem> items, const Text& response) {
    assembler.DisassembleResponseData({.items = std::move(items)}, response);
  }
  Text Show(ParameterId id) { return store.GetPrimitiveParameter(id).GetEngineeringValue(); }

  RecordingServices services;
  CVirtualMemory store{&services, u"", true};
  CParameters stores;
  CCommandSelector selector{services};
  CCommunicationOptimizer optimizer{selector};
  CCommandAssembler assembler{stores, services.GetNameLookup(), optimizer};
};

// Puts values of many types into a single record, so that one type with the wrong width would
// shift everything behind it. Writing the values back must give the same record.
TEST_F(CommandAssemblerTest, TurnsEachKindOfValueIntoItsFormOnTheWireAndBack) {
  // Thirty zero bytes fill the 32-byte texts up behind their two bytes of content. The visible
  // text is shown without them, the octet string with them.
  const Text zeros30(60, u'0');
  // In the date, 762A is 30250 ms, 2D is minute 45, 8D is hour 13 plus the summer time bit, and 6F
  // is weekday 3 and day 15. ETime is 1000 ms into day 9678 from the start of 1984. Bit
  // enumerations count from the highest bit on the wire, so 8000 is 1 and 00000001 is 2147483648;
  // the plain enumeration 0102 is simply 258.
  struct {
    EValueType type;
    std::uint32_t length;  // of texts
    Text wire;
    Text shown;
  } const cases[] = {
      {EUInt8, 0, u"01", u"1"},
      {EInt8, 0, u"FE", u"-2"},
      {EInt16, 0, u"FF38", u"-200"},
      {EInt32, 0, u"FFFEEE90", u"-70000"},
      {EUInt8, 0, u"C8", u"200"},
      {EUInt16, 0, u"EA60", u"60000"},
      {EUInt32, 0, u"EE6B2800", u"4000000000"},
      {EFloat, 0, u"41CC0000", u"25.50"},
      {EFFVisible, 32, u"4142" + zeros30, u"AB"},
      {EOctetString, 32, u"0A1B" + zeros30, u"0A1B" + zeros30},
      {EFFDateAndTime, 0, u"762A2D8D6F060A", u"2010-06-15 13:45:30.250 3 1"},
      {ETime, 0, u"000003E825CE", u"2010-07-01 00:00:01.000"},
      {EFFDuration, 0, u"000013880001", u"5000-1"},
      {EBitString, 16, u"8000", u"0000000100000000"},
      {EFFTimeValue, 0, u"000021FC035E7FE0", u"2008-12-31 23:59:59.999"},
      {EEnum16, 0, u"0102", u"258"},
      {EBitEnum16, 0, u"8000", u"1"},
      {EBitEnum32, 0, u"00000001", u"2147483648"},
  };
  std::vector<CTransactionItem> items;
  Text record;
  for (const auto& value : cases) {
    // Ids run upwards from 100 in the order of the table.
    items.push_back(
        {.id = Add(100 + static_cast<ParameterId>(items.size()), value.type, value.length).GetParameterId()});
    record += value.wire;
  }
  // 105 is the sixth case, the 16-bit 60000. An array of two such elements takes four bytes, which
  // are the 01020304 added below.
  CParameterFactory(store, nullptr).CreateValueArray(200, u"", 105, 2);
  items.push_back({.id = 200});
  record += u"01020304";

  // The June and July dates fall into summer time under this rule and the December one does not,
  // so a conversion through local time would show. tzset makes the C library take up the change.
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);  // nothing of this may depend on it
  tzset();
  Read(items, record);
  for (std::size_t i = 0; i < std::size(cases); ++i) EXPECT_EQ(Show(items[i].id), cases[i].shown) << cases[i].wire;
  EXPECT_EQ(Show(200), u"01020304");
  EXPECT_EQ(Write(items), record);
  // The environment belongs to the whole process, so the setting is removed for the tests that
  // follow.
  unsetenv("TZ");
  tzset();
}

// Neighbouring items with masks share bytes as long as their bits do not overlap; otherwise a new
// group of bytes starts. In each case the two values must come out as 5 and 3 and go back to the
// same text.
TEST_F(CommandAssemblerTest, PacksBitFieldsIntoSharedBytes) {
  Add(1, EUInt8);
  Add(2, EUInt8);
  Add(3, EUInt16);
  // F0 and 0F fit into one byte, 53. A mask of F00 needs two bytes, and the following 0F still
  // fits into the second, giving 0503. An item without a mask, or a constant, ends the sharing: in
  // 05123430 the last field has a byte of its own.
  struct {
    std::vector<CTransactionItem> items;
    Text wire;
  } const cases[] = {
      {{{.id = 1, .bitMask = 0xF0}, {.id = 2, .bitMask = 0x0F}}, u"53"},
      {{{.id = 1, .bitMask = 0x0F}, {.id = 2, .bitMask = 0x0F}}, u"0503"},                     // the same bits
      {{{.id = 1, .bitMask = 0xF0}, {.id = 2, .bitMask = 0x0F, .byteLength = 2}}, u"500003"},  // more bytes
      {{{.id = 1, .bitMask = 0xF00}, {.id = 2, .bitMask = 0x0F}}, u"0503"},                    // fewer bytes
      {{{.id = 1, .bitMask = 0x0F}, {.id = 3}, {.id = 2, .bitMask = 0xF0}}, u"05123430"},
      {{{.id = 1, .bitMask = 0xFF000000}, {.constant = 0x7F}, {.id = 2}}, u"050000007F03"},
  };
  for (const auto& [items, wire] : cases) {
    // Clears the three parameters, one, one and two bytes, so that 5 and 3 cannot be left over
    // from the previous case.
    Read({{.id = 1}, {.id = 2}, {.id = 3}}, u"00000000");
    Read({{.id = 3}}, u"1234");
    Read(items, wire);
    EXPECT_EQ(Show(1) + u" " + Show(2), u"5 3") << wire;
    EXPECT_EQ(Write(items), wire);
  }
}

// A response is stored completely or not at all. Parameter 1 could be decoded from most of these
// texts, yet it must keep its old value.
TEST_F(CommandAssemblerTest, StoresNothingFromABadResponse) {
  Add(1, EUInt8);
  Add(2, EBitEnum16);
  const std::vector<CTransactionItem> items = {{.id = 1}, {.id = 2}};
  Read(items, u"018000FF");  // what a newer device adds is ignored
  try {
    // The first byte would make parameter 1 a 2, but one byte is left for a value of two.
    Read(items, u"0240");
    FAIL();
  } catch (const CBaseException& failure) {
    EXPECT_EQ(failure.GetErrorCode(), 555);
  }
  EXPECT_ANY_THROW(Read({{.id = 1}, {.id = 2, .bitMask = 0x100}}, u"0240"));
  // An odd number of digits does not make whole bytes.
  EXPECT_ANY_THROW(Read(items, u"02400"));
  // The length is sufficient here, but there is no parameter 9.
  EXPECT_ANY_THROW(Read({{.id = 1}, {.id = 9}}, u"02400000"));
  EXPECT_EQ(Show(1) + u" " + Show(2), u"1 1");
}

// An item may name a collection together with a path to one of its members. Member 7 of collection
// 3 is parameter 2, so the 05 lands there.
TEST_F(CommandAssemblerTest, ReachesMembersOfCollections) {
  Add(1, EUInt8);
  Add(2, EUInt8);
  using Members = std::map<std::int32_t, CCollectionParameter::Member>;
  store.AddParameter(std::make_unique<CCollectionParameter>(3, u"", store, EReferenceStruct, Members{{7, {2}}}));
  const auto path = std::make_shared<const ParameterPath>(ParameterPath{{7}});
  const std::vector<CTransactionItem> items = {{.id = 3, .path = path}, {.id = 1}};
  Read(items, u"0506");
  EXPECT_EQ(Show(2) + Show(1), u"56");
  EXPECT_EQ(Write(items), u"0506");
  // Without a path the item names the collection itself, which has no single value to store.
  EXPECT_ANY_THROW(Read({{.id = 3}, {.id = 1}}, u"0506"));
}

// Parameter 1 exists in both stores. With targetStore set, storing, invalidating and listing must
// touch the one in the named store, although the other store is selected.
TEST_F(CommandAssemblerTest, UsesTheStoreThatACommandNames) {
  CVirtualMemory other{&services, u"", true};
  RecordingControls controls;
  other.SetChangeNotifier(&controls);
  other.AddListener(u"A");
  auto& there = other.AddParameter(std::make_unique<CNumericParameter>(1, u"", other, EUInt8));
  Add(1, EUInt8);
  const CFFCommand read = {.items = {{.id = 1}}, .targetStore = &other};
  assembler.DisassembleResponseData(read, u"05");
  // The 5 is the value in the named store, the 0 the untouched one in the selected store.
  EXPECT_EQ(there.GetEngineeringValue() + Show(1), u"50");
  controls.told.clear();
  assembler.InvalidateResponseParameters(read);
  EXPECT_FALSE(there.IsValueValid());
  EXPECT_TRUE(store.GetPrimitiveParameter(1).IsValueValid());
  EXPECT_THAT(controls.told, ElementsAre(u"A 100 1"));
  EXPECT_THAT(assembler.GetParameters(read), ElementsAre(&there));
}

// Handling a response does nothing for a writing command, neither storing nor invalidating, and a
// reading command has no request data.
TEST_F(CommandAssemblerTest, MovesDataOnlyTheWayOfTheCommand) {
  Add(1, EUInt8);
  const CFFCommand write = {.direction = CFFCommand::Write, .items = {{.id = 1}}};
  assembler.DisassembleResponseData(write, u"05");
  assembler.InvalidateResponseParameters(write);
  EXPECT_TRUE(store.GetPrimitiveParameter(1).IsValueValid());
  EXPECT_EQ(Show(1), u"0");
  EXPECT_EQ(assembler.AssembleRequestData({.items = {{.id = 1}}}), u"");
}

// Adding a number again returns the command already there, and no second name is registered for
// it.
TEST_F(CommandAssemblerTest, KeepsTheFirstCommandOfANumberAndNamesIt) {
  const CFFCommand& first = assembler.AddCommand({.number = 7, .objectIndex = 2000});
  EXPECT_EQ(&assembler.AddCommand({.number = 7, .objectIndex = 2001}), &first);
  EXPECT_EQ(assembler.GetCommand(7)->objectIndex, 2000);
  EXPECT_EQ(assembler.GetCommand(8), nullptr);
  assembler.AddCommand({.number = 29998});
  assembler.AddCommand({.number = 29999});
  using Name = std::pair<std::uint32_t, Text>;
  // Names are registered under the number plus 30000, so 7 becomes 30007 and 29998 becomes 59998,
  // but 29999 keeps its own number.
  EXPECT_THAT(services.names, ElementsAre(Name(30007, u"7"), Name(59998, u"29998"), Name(29999, u"29999")));
}

// One thread stores responses while the other assembles requests. A mixture such as FFFF0000 would
// mean that a value was sent half updated.
TEST_F(CommandAssemblerTest, SendsARecordAsItWasAtOneMoment) {
  Add(1, EUInt32);
  const std::vector<CTransactionItem> items = {{.id = 1}};
  std::thread device([&] {
    for (int i = 0; i < 500; ++i) Read(items, i % 2 ? u"FFFFFFFF" : u"00000000");
  });
  for (int i = 0; i < 500; ++i) EXPECT_THAT(Write(items), testing::AnyOf(u"FFFFFFFF", u"00000000"));
  // The thread uses items and the fixture by reference, so it must have ended before they go out
  // of scope.
  device.join();
}

TEST_F(CommandAssemblerTest, FindsTheCommandOfAParameter) {
  const CFFCommand& read = assembler.AddCommand({.number = 5});
  const CFFCommand& write = assembler.AddCommand({.number = 6, .direction = CFFCommand::Write});
  selector.AddCommand(2, read);
  selector.AddCommand(1, read);
  // Parameter 1 already has a reading command, so this second one must not replace it.
  selector.AddCommand(1, assembler.AddCommand({.number = 9}));
  selector.AddCommand(3, write);
  EXPECT_EQ(&selector.GetCommandForParameter(1, CFFCommand::Read), &read);
  EXPECT_EQ(&selector.GetCommandForParameter(3, CFFCommand::Write), &write);
  // FindCommand answers with null where GetCommandForParameter logs and throws.
  EXPECT_EQ(selector.FindCommand(3, CFFCommand::Read), nullptr);
  EXPECT_THROW(selector.GetCommandForParameter(2, CFFCommand::Write), CBaseException);
  EXPECT_THROW(selector.GetCommandForParameter(3, CFFCommand::Read), CBaseException);
  EXPECT_THAT(services.log, ElementsAre(u"0 No command to write parameter with ID 2 | ",
                                        u"0 No command to read parameter with ID 3 | "));
}

// IsReadNeeded does more than ask: a true answer also marks the whole record as requested. That is
// why parameter 2 is no longer needed once 1 has been asked for, and why the order of these calls
// matters.
TEST_F(CommandAssemblerTest, AsksForEachRecordOnlyOnce) {
  Add(1, EUInt8);
  Add(2, EUInt8);
  const CFFCommand& record = assembler.AddCommand({.number = 5, .items = {{.id = 1}, {.id = 2}}});
  for (const ParameterId id : {1, 2}) selector.AddCommand(id, record);
  // No command reads parameter 3, so there is nothing to request.
  EXPECT_FALSE(optimizer.IsReadNeeded(3));
  EXPECT_TRUE(optimizer.IsReadNeeded(1));
  EXPECT_FALSE(optimizer.IsReadNeeded(2));
  // Forgetting one parameter releases the record it belongs to, so its neighbour may be requested
  // again.
  optimizer.ForgetParameter(1);
  EXPECT_TRUE(optimizer.IsReadNeeded(2));
  optimizer.Reset();
  EXPECT_TRUE(optimizer.IsReadNeeded(2));
  // Once the response has been taken apart the request is settled, and the same record may be
  // asked for anew.
  assembler.DisassembleResponseData(record, u"0102");
  EXPECT_TRUE(optimizer.IsReadNeeded(1));
}

}  // namespace
