/*
 * Pins down the simulated device's data: how many bytes its objects and views have, how values are
 * laid out, and which error an improper access raises. Most checks go through the blocks
 * dictionary, whose Read, Write and Set work on the same stored bytes that the views show.
 * Expected sizes are written as runs and compared index by index.
 */
#include <gmock/gmock.h>

#include "frame/Device.h"

namespace StandIn {
namespace {

using ::testing::ElementsAreArray;

// Both ends are included. Read throws for an index without an object, so a gap in the range fails
// the test instead of being skipped.
std::vector<std::size_t> Sizes(const ObjectDictionary& vfd, std::uint32_t first, std::uint32_t last) {
  std::vector<std::size_t> sizes;
  for (std::uint32_t index = first; index <= last; ++index) sizes.push_back(vfd.Read(index).size());
  return sizes;
}

/// {count, size} pairs written out.
std::vector<std::size_t> Repeat(std::initializer_list<std::pair<std::size_t, std::size_t>> runs) {
  std::vector<std::size_t> sizes;
  // The pair {5, 4} adds five entries of size 4.
  for (const auto& [count, size] : runs) sizes.insert(sizes.end(), count, size);
  return sizes;
}

// The 14 sizes with which both kinds of transducer block begin. The tests append the rest: 29 more
// make the 43 objects from 2800 to 2842, and 83 more make the 97 of a segment.
const std::vector<std::size_t> kTransducerHeader{62, 2, 32, 2, 1, 4, 2, 14, 13, 2, 2, 1, 4, 2};

TEST(Device, ObjectsHaveTheSizesOfTheDevice) {
  const Device device;
  std::vector<std::size_t> vxm = kTransducerHeader, segment = kTransducerHeader;
  for (const std::size_t size : Repeat({{5, 4}, {2, 1}, {5, 4}, {6, 1}, {1, 4}, {1, 32}, {1, 1}, {8, 35}}))
    vxm.push_back(size);
  for (const std::size_t size :
       Repeat({{8, 1}, {5, 4}, {2, 1}, {3, 2}, {2, 1},  {3, 2}, {2, 1},  {3, 2}, {2, 1},   {3, 2},
               {2, 1}, {3, 4}, {2, 1}, {5, 1}, {1, 32}, {2, 1}, {1, 32}, {1, 1}, {32, 19}, {1, 1}}))
    segment.push_back(size);
  EXPECT_THAT(Sizes(device.blocks, 2800, 2842), ElementsAreArray(vxm));
  // Eight segments, 100 indexes apart; the last one ends at 2796, below the block at 2800.
  for (std::uint32_t base = 2000; base <= 2700; base += 100) {
    EXPECT_THAT(Sizes(device.blocks, base, base + 96), ElementsAreArray(segment)) << base;
  }
  EXPECT_THAT(
      Sizes(device.blocks, 400, 488),
      ElementsAreArray(Repeat({{1, 62}, {1, 2}, {1, 32}, {1, 2},  {1, 1}, {1, 4},   {1, 2},  {1, 1},  {1, 112}, {1, 32},
                               {1, 4},  {1, 2}, {2, 1},  {2, 2},  {1, 1}, {4, 2},   {1, 4},  {1, 2},  {5, 4},   {5, 1},
                               {1, 4},  {1, 1}, {1, 14}, {1, 13}, {1, 8}, {1, 2},   {1, 1},  {1, 13}, {2, 2},   {12, 4},
                               {4, 15}, {4, 1}, {1, 9},  {1, 2},  {3, 4}, {18, 49}, {1, 16}, {1, 32}, {1, 1}})));
}

TEST(Device, ViewsHaveTheSizesOfTheDevice) {
  const Device device;
  EXPECT_THAT(Sizes(device.blocks, 4160, 4166), ElementsAreArray({65, 37, 65, 107, 107, 72, 7}));
  // Eight groups of ten views, one group for each segment block, 20 indexes apart.
  for (std::uint32_t first = 4000; first <= 4140; first += 20) {
    EXPECT_THAT(Sizes(device.blocks, first, first + 9),
                ElementsAreArray({48, 49, 48, 114, 116, 116, 116, 116, 79, 39}));
  }
  EXPECT_THAT(Sizes(device.blocks, 3000, 3012),
              ElementsAreArray({40, 30, 110, 100, 100, 100, 100, 100, 100, 100, 100, 100, 67}));
}

TEST(Device, ValuesLieOnTheWireAsTheDeviceSendsThem) {
  const Device device;
  EXPECT_EQ(ToHex(device.blocks.Read(410)), u"0042524D");   // a number, highest byte first
  EXPECT_EQ(ToHex(device.blocks.Read(2023)), u"41F33333");  // 30.4
  EXPECT_EQ(ToHex(device.blocks.Read(2005)), u"10101910");  // bit 3 travels as bit 4
  // The bit order is reversed across the whole width: the lowest bit of the value becomes the top
  // bit of the first byte, and below, the highest becomes the last bit of the fourth.
  EXPECT_EQ(ToHex(Wire::Bits(2, 1)), u"8000");
  EXPECT_EQ(ToHex(Wire::Bits(4, 0x80000000)), u"00000001");
}

TEST(Device, MembersViewsAndSetBytesAreTheSameData) {
  Device device;
  ObjectDictionary& blocks = device.blocks;
  blocks.Write(2005, 1, {0x80});
  EXPECT_EQ(ToHex(blocks.Read(2005)), u"80101910");
  // Skips four hex digits, which are two bytes, to reach the four bytes of 2005 inside the view.
  EXPECT_EQ(ToHex(blocks.Read(4000)).substr(4, 8), u"80101910");

  blocks.Set(2470, *FromHex(u"2041200000412800000001F401C20258000102"));
  // Members 1 to 4 take 1, 4, 4 and 1 bytes, so member 5 starts at offset 10 and holds 01F4.
  EXPECT_EQ(ToHex(blocks.Read(2470, 5)), u"01F4");
  EXPECT_THAT(ToHex(blocks.Read(4084)), ::testing::Truly([](const Text& view) {
                return view.find(u"2041200000412800000001F401C20258000102") != Text::npos;
              }));
  blocks.Set(2470, {0x20, 0x41});  // a device may have fewer bytes than it should
  // Member 2 starts at offset 1, where a single byte is left. Member 5 would start past the end
  // and reads as empty, without an error.
  EXPECT_EQ(ToHex(blocks.Read(2470, 2)), u"41");
  EXPECT_EQ(ToHex(blocks.Read(2470, 5)), u"");
}

TEST(Device, RefusesWhatADeviceRefuses) {
  Device device;
  // Gives class and code of the FmsError, or {0, 0} when nothing is thrown. Other exceptions pass
  // through and fail the test.
  const auto error = [](auto access) {
    try {
      access();
    } catch (const FmsError& e) {
      return std::pair(e.errorClass, e.errorCode);
    }
    return std::pair(0, 0);
  };
  EXPECT_EQ(error([&] { device.blocks.Read(399); }), std::pair(6, 7));
  EXPECT_EQ(error([&] { device.blocks.Read(2005, 5); }), std::pair(6, 4));
  // Two bytes are the right length for 2001, so the refusal is not about size.
  EXPECT_EQ(error([&] { device.blocks.Write(2001, 0, {0, 1}); }), std::pair(6, 3));
  // Member 0 means the whole object, and one byte does not fill its four. Unlike Set, Write
  // refuses a wrong length, and the read below shows that the old value stays.
  EXPECT_EQ(error([&] { device.blocks.Write(2005, 0, {0x10}); }), std::pair(5, 5));
  EXPECT_EQ(ToHex(device.blocks.Read(2005)), u"10101910");
}

}  // namespace
}  // namespace StandIn
