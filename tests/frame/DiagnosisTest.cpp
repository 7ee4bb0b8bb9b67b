/*
 * Checks the rules that the device model applies to its numbered blocks, without any frame. A
 * write goes into the object dictionary and is then passed to ActOnWrite, which carries out
 * commands such as resets, while Rate derives alarms and status from the values and limits
 * present. The tests read the same dictionary afterwards and compare it with a second device that
 * is left as constructed. LivingPlant is the moving part: it measures again and again, and its
 * results must keep to the same rules.
 */
#include <gmock/gmock.h>

#include <set>

#include "frame/Device.h"
#include "frame/Diagnosis.h"

namespace StandIn {
namespace {

using ::testing::ElementsAre;
using Indexes = std::vector<std::uint32_t>;

struct Diagnosis : testing::Test {
  // Storing alone has no effect beyond the block itself; ActOnWrite needs the new value in place,
  // so it comes second.
  void Write(std::uint32_t index, const Bytes& value) {
    blocks.Write(index, 0, value);
    ActOnWrite(blocks, index);
  }
  // Reads the bytes as one big-endian hexadecimal number, so the bytes 01 02 give 258. An empty
  // block or a value above the range of int makes std::stoi throw.
  int Number(std::uint32_t index, std::uint32_t member = 0) const {
    return std::stoi(ToHex(blocks.Read(index, member)).ToUtf8(), nullptr, 16);
  }

  const Device factory;
  Device device;
  // Refers into device, which must therefore be declared before it.
  ObjectDictionary& blocks = device.blocks;
};

TEST_F(Diagnosis, AResetRestoresTheLimitsThatItNamesAndNoOthers) {
  const Indexes segment{2118, 2119, 2123, 2124, 2125, 2126, 2130, 2131, 2135, 2136, 2140, 2141, 2145, 2146, 2150, 2151};
  const Indexes supplies{2815, 2816, 2817, 2818, 2822, 2823, 2824, 2825};
  const struct {
    std::uint32_t reset;
    int choice;
    Indexes restored;
  } cases[] = {{2116, 0, {}},
               {2116, 1, segment},
               {2116, 2, {2123, 2124, 2125, 2126}},
               {2116, 3, {2130, 2131}},
               {2116, 4, {2135, 2136, 2140, 2141}},
               {2116, 5, {2145, 2146}},
               {2116, 6, {2150, 2151}},
               {2116, 7, {}},
               {2216, 1, {}},
               {2829, 1, {2815, 2816, 2817, 2818}},
               {2829, 2, {2822, 2823, 2824, 2825}},
               {2829, 3, supplies},
               {2829, 7, {}}};
  // The results are gathered in this order, so the expected lists must keep it too.
  Indexes limits = segment;
  limits.insert(limits.end(), supplies.begin(), supplies.end());
  for (const auto& [reset, choice, expected] : cases) {
    // Fills every limit with bytes of 7 first. A limit that equals the factory's afterwards was
    // restored by this reset and not left over from the case before.
    for (const std::uint32_t limit : limits) Write(limit, Bytes(blocks.Read(limit).size(), 7));
    Write(reset, Wire::U8(choice));
    Indexes restored;
    for (const std::uint32_t limit : limits) {
      if (blocks.Read(limit) == factory.blocks.Read(limit)) restored.push_back(limit);
    }
    EXPECT_EQ(restored, expected) << reset << " " << choice;
    // The command reads back as 0, even where the choice restored nothing.
    EXPECT_EQ(Number(reset), 0);
  }
}

// Writing 0 is no command, writing 1 is. It copies present values into the remembered ones: member
// 2 goes to member 3, and member 5 to both 6 and 7.
TEST_F(Diagnosis, TheRecordsStartAgainWithThePresentValues) {
  Write(2115, {0});
  EXPECT_EQ(blocks.Read(2164), factory.blocks.Read(2164));
  Write(2115, {1});
  EXPECT_EQ(Number(2115), 0);
  for (const std::uint32_t record : {2164, 2172}) {
    const Bytes signal = factory.blocks.Read(record, 5), jitter = factory.blocks.Read(record, 2);
    EXPECT_THAT((std::array{blocks.Read(record, 3), blocks.Read(record, 6), blocks.Read(record, 7)}),
                ElementsAre(jitter, signal, signal));
  }
  EXPECT_EQ(blocks.Read(2064), factory.blocks.Read(2064));
}

// The delivered values already agree with their own rating, so Rate may not change a single block.
TEST_F(Diagnosis, RatesTheHealthyPlantAsItIsDelivered) {
  Rate(blocks);
  for (const std::uint32_t index : blocks.Indexes()) EXPECT_EQ(blocks.Read(index), factory.blocks.Read(index)) << index;
}

TEST_F(Diagnosis, AlarmsAndStatusFollowTheLimits) {
  // The segment has 28.4 V, and an alarm ends 2 % inside its limit.
  const struct {
    std::uint32_t limit;
    float value;
    std::uint32_t alarms;
    int status;
  } steps[] = {{2023, 28.5F, 0, 2},    {2023, 28, 0x20, 4}, {2024, 28, 0x30, 5}, {2024, 30, 0x20, 4},
               {2023, 28.5F, 0x20, 4}, {2023, 29.5F, 0, 2}, {2025, 29, 0x40, 4}, {2026, 29, 0xC0, 5}};
  // The steps build on each other. A limit of 28.5 gives no alarm at first, but in the fifth step
  // it keeps the alarm 0x20, since 2 % below it is 27.93, less than 28.4. With 29.5 that mark is
  // 28.91 and the alarm ends.
  for (const auto& [limit, value, alarms, status] : steps) {
    Write(limit, Wire::Real(value));
    Rate(blocks);
    EXPECT_EQ(blocks.Read(2027), Wire::Bits(1, alarms)) << limit << " " << value;
    EXPECT_THAT((std::array{Number(2028), Number(2056), Number(2835, 3)}), testing::Each(status));
  }

  // The limits of the last steps would still raise alarms; with 2014 at 0 they no longer count,
  // and the status is 1.
  Write(2014, {0});
  Write(2002, Wire::Characters(32, "Dryer"));
  Write(2824, Wire::Real(25));
  Rate(blocks);
  EXPECT_THAT((std::array{Number(2027), Number(2028), Number(2064, 10), Number(2835, 3)}), ElementsAre(0, 1, 1, 1));
  EXPECT_EQ(blocks.Read(2835, 1), Wire::Characters(32, "Dryer"));
  // The changed limit touches one supply's status, and 2834 shows that 4 rather than the 2 of
  // 2820.
  EXPECT_THAT((std::array{Number(2820), Number(2827), Number(2834)}), ElementsAre(2, 4, 4));
}

TEST_F(Diagnosis, ThePlantWandersAndOneFieldDeviceStaysWeak) {
  LivingPlant plant(blocks);
  std::set<Bytes> voltages;
  for (int i = 0; i < 100; ++i) {
    plant.Measure();
    voltages.insert(blocks.Read(2022));
    Indexes ill;
    for (std::uint32_t index = 2000; index < 2800; ++index) {
      // The last two digits tell the kind of block: 2269 leaves 69 and lies among the records from
      // 64 to 95, whose status is member 10, while 2256 leaves 56.
      if (index % 100 >= 64 && index % 100 < 96 && Number(index, 10) > kGood) ill.push_back(index);
      if (index % 100 == 56 && Number(index) > kGood) ill.push_back(index);
    }
    ASSERT_THAT(ill, ElementsAre(2256, 2269));
    ASSERT_EQ(Number(2837, 4), kOutOfSpecification);
    // The level in 2234 has to be that of the weak device, and the device's member 6 may never lie
    // above its present level.
    ASSERT_EQ(Number(2234), Number(2269, 5));
    ASSERT_LE(Number(2269, 6), Number(2269, 5));
  }
  // Rounding may repeat a voltage, so 100 rounds need to give just over half as many different
  // ones.
  EXPECT_GT(voltages.size(), 50U);
  EXPECT_EQ(blocks.Read(2622), Wire::Real(0));
}

}  // namespace
}  // namespace StandIn
