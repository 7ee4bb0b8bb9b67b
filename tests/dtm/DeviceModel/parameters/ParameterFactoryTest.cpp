/*
 * These tests check that the factory creates a working parameter for the value types it supports,
 * refuses others, and shares one description between stores. The first test sends every table row
 * through the same steps: create, look up in the store, show the fresh value, receive bytes, then
 * type a text and compare the stored bytes. The second runs the same creation calls against two
 * stores and compares the results. A recording service keeps the registered names and log lines
 * for inspection.
 */
#include <gmock/gmock.h>

#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/Conversions.h"
#include "tests/dtm/DeviceModel/Recorders.h"

using testing::ElementsAre;
using testing::Pair;

namespace {

TEST(ParameterFactory, MakesAParameterOfEveryValueTypeThatShowsAndTakesTextAndBytes) {
  // Integers are stored with the low byte first, but not every type follows that. EPackedAscii
  // puts four characters of 6 bits into 3 bytes, and a short text is padded with spaces: "A"
  // becomes 06 08 20. ETime holds milliseconds and then days since 1984, so E8030000 3930 is 1000
  // ms and 12345 days. EFFTimeValue counts 1/32 ms, so 1 ms is stored as 32, or hex 20.
  // EFFDateAndTime starts with the high byte: 762A is 30250 ms.
  struct {
    EValueType type;
    std::uint32_t length;
    const char16_t* fresh;     // shown after creation
    const char16_t* received;  // bytes in the order of the store
    const char16_t* shown;
    const char16_t* typed;
    const char16_t* stored;
  } const cases[] = {
      {EUInt8, 0, u"0", u"C8", u"200", u"7", u"07"},
      {EUInt16, 0, u"0", u"60EA", u"60000", u"258", u"0201"},
      {EUInt24, 0, u"0", u"010000", u"1", u"66051", u"030201"},
      {EUInt32, 0, u"0", u"00286BEE", u"4000000000", u"1", u"01000000"},
      {EInt8, 0, u"0", u"FE", u"-2", u"-128", u"80"},
      {EInt16, 0, u"0", u"38FF", u"-200", u"-2", u"FEFF"},
      {EInt24, 0, u"0", u"FFFFFF", u"-1", u"2", u"020000"},
      {EInt32, 0, u"0", u"90EEFEFF", u"-70000", u"1", u"01000000"},
      {EFloat, 0, u"0.00", u"0000CC41", u"25.50", u"-2", u"000000C0"},
      {EDouble, 0, u"0.00", u"0000000000000040", u"2.00", u"1", u"000000000000F03F"},
      {EEnum8, 0, u"5", u"09", u"9", u"6", u"06"},
      {EEnum16, 0, u"5", u"0001", u"256", u"6", u"0600"},
      {EEnum24, 0, u"5", u"000001", u"65536", u"6", u"060000"},
      {EEnum32, 0, u"5", u"00000001", u"16777216", u"6", u"06000000"},
      {EBitEnum8, 0, u"0", u"81", u"129", u"6", u"06"},
      {EBitEnum16, 0, u"0", u"0080", u"32768", u"6", u"0600"},
      {EBitEnum24, 0, u"0", u"000080", u"8388608", u"6", u"060000"},
      {EBitEnum32, 0, u"0", u"00000080", u"2147483648", u"6", u"06000000"},
      {EPackedAscii, 4, u"????", u"0420C4", u"ABCD", u"A", u"060820"},
      {EAscii, 3, u"", u"41E400", u"A\u00E4", u"B", u"420000"},
      {EBitString, 16, u"0000000000000000", u"0102", u"0000000100000010", u"1000000000000000", u"8000"},
      {EOctetString, 2, u"0000", u"0A1B", u"0A1B", u"ff01", u"FF01"},
      {ETime, 0, u"1984-01-01 00:00:00.000", u"E80300003930", u"2017-10-19 00:00:01.000", u"1984-01-02 00:00:00.002",
       u"020000000100"},
      {EFFVisible, 4, u"", u"41422020", u"AB  ", u"~", u"7E000000"},
      {EFFTimeValue, 0, u"1972-01-01 00:00:00.000", u"E07F5E03FC210000", u"2008-12-31 23:59:59.999",
       u"1972-01-01 00:00:00.001", u"2000000000000000"},
      {EFFDateAndTime, 0, u"2000-00-00 00:00:00.000 0 0", u"762A2D8D6F060A", u"2010-06-15 13:45:30.250 3 1",
       u"1999-12-31 00:00:00.001 5 0", u"00010000BF0C63"},
      {EFFDuration, 0, u"0-0", u"881300000100", u"5000-1", u"86400000-0", u"005C26050000"},
      {EFFValueArray, 0, u"0000", u"0102", u"0102", u"1;1:FF;", u"01FF"},
      {EBoolean, 0, u"false", u"FF", u"true", u"1", u"01"},
  };
  CVirtualMemory store(nullptr, u"", true);
  const CParameterFactory factory(store, nullptr);
  const auto options = std::make_shared<CParameterOptions>();
  // The enum rows start at 5, the first listed value, because 0 is not in this list. The bit enums
  // start at 0, which means no bit is set. Received values outside the list, such as 9, are still
  // accepted and shown.
  options->possibleValues = {{5, u"five", u""}, {6, u"six", u""}};
  for (const auto& c : cases) {
    SCOPED_TRACE(GetValueTypeName(c.type));
    // A value array needs an element type and a count, so it has its own creation method. Create
    // refuses that type, as the loop at the end of this test shows.
    CPrimitiveParameter* parameter = c.type == EFFValueArray
                                         ? &factory.CreateValueArray(c.type, u"", EUInt8, 2, options)
                                         : factory.Create(c.type, u"", c.type, c.length, options);
    ASSERT_TRUE(parameter);
    // The type number doubles as the parameter id, which keeps the ids distinct as long as no type
    // appears twice in the table.
    EXPECT_EQ(&store.GetPrimitiveParameter(c.type), parameter);
    EXPECT_EQ(parameter->GetValueType(), c.type);
    EXPECT_EQ(parameter->GetEngineeringValue(), c.fresh);

    // Bytes are received before text is typed, and the value array row depends on that order: its
    // text replaces the second element alone, so the received 01 remains and the result is 01FF.
    EXPECT_TRUE(parameter->SetRawValue(CConversions::to_byte_array(c.received)));
    EXPECT_EQ(parameter->GetEngineeringValue(), c.shown);
    Text message;
    EXPECT_TRUE(parameter->SetFromEngineeringValue(c.typed, message)) << message;
    EXPECT_EQ(CConversions::ToHexString(parameter->GetRawValue()), c.stored);
  }

  // Counted before the refused calls to prove that a refusal returns null and also leaves no
  // parameter behind. That is why the id 1000 can be used again and again.
  const std::size_t count = store.GetParameterCount();
  for (const EValueType type : {EUInt40, EInt64, EIndex8, EDate, ECustomDate, EFFValueArray}) {
    EXPECT_FALSE(factory.Create(1000, u"", type)) << GetValueTypeName(type);
  }
  EXPECT_EQ(store.GetParameterCount(), count);
}

TEST(ParameterFactory, FillsTwoStoresFromOneDescriptionAndRegistersNamesOnce) {
  RecordingServices services;
  CVirtualMemory online(&services, u"OnlineParameters", true);
  CVirtualMemory offline(&services, u"OfflineParameters", false);
  const auto options = std::make_shared<CParameterOptions>();
  options->defaultValue = 42;
  options->ranges = {{0, 100}};
  // The second factory has no services, so it registers no names. Both factories are given the
  // same options object.
  for (const auto& factory : {CParameterFactory(online, &services), CParameterFactory(offline, nullptr)}) {
    factory.Create(1, u"TB_SEG__ST_REV", EUInt32, 0, options);
    factory.Create(2, u"", EUInt8);
    factory.Create(3, u"TAG_DESC", EFFVisible, 32);
    factory.Create(4, u"OCTETS", EOctetString, 2);
    factory.CreateValueArray(5, u"TRANSDUCER_DIRECTORY", 2, 1);
  }
  // Five parameters are created but two names are registered. Parameter 2 has no name, and the
  // visible string 3 and the value array 5 do not appear in the list either.
  EXPECT_THAT(services.names, ElementsAre(Pair(1, u"TB_SEG__ST_REV"), Pair(4, u"OCTETS")));
  // Comparing addresses shows that both stores refer to the same description and not to equal
  // copies.
  EXPECT_EQ(&online.GetParameter(1)->GetOptions(), &offline.GetParameter(1)->GetOptions());
  EXPECT_EQ(offline.GetPrimitiveParameter(1).GetEngineeringValue(), u"42");
  // Equal buffers mean that the same calls in the same order give both stores the same layout and
  // the same initial values, including the default 42.
  EXPECT_EQ(online.GetBuffer(false), offline.GetBuffer(false));
  EXPECT_THAT(services.log, ElementsAre());
}

}  // namespace
