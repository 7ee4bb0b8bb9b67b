/*
 * Checks a byte buffer: its growth and range checks, its hexadecimal text form and the byte order
 * of stored numbers.
 */
#include <gmock/gmock.h>

#include "dtm/DeviceModel/stores/BinaryBuffer.h"

using testing::ElementsAre;

TEST(BinaryBuffer, GrowsAndNeverReadsPastItsEnd) {
  CBinaryBuffer buffer({1, 2});
  EXPECT_EQ(buffer.Grow(1), 2u);
  EXPECT_THAT(buffer.Read(1, 2), ElementsAre(2, 0));
  EXPECT_THROW(buffer.Read(1, 3), std::runtime_error);
  EXPECT_THROW(buffer.Read(4, 0), std::runtime_error);
  // 1 + SIZE_MAX wraps round to 0, so a range check on that sum would let this read through.
  EXPECT_THROW(buffer.Read(1, SIZE_MAX), std::runtime_error);
}

TEST(BinaryBuffer, IsStoredAsHexText) {
  CBinaryBuffer buffer;
  buffer.FromHexString(u"0a1B");
  EXPECT_EQ(buffer.ToHexString(), u"0A1B");
  EXPECT_ANY_THROW(buffer.FromHexString(u"0a1"));
  EXPECT_ANY_THROW(buffer.FromHexString(u"0a1x"));
  // The refused texts have left the old bytes in place.
  EXPECT_EQ(buffer.ToHexString(), u"0A1B");
  buffer.FromHexString(u"");
  EXPECT_EQ(buffer.GetSize(), 0u);
}

TEST(BinaryBuffer, KeepsNumbersLowestByteFirst) {
  std::uint8_t bytes[3];
  WriteNumber(0x123456, bytes);
  EXPECT_THAT(bytes, ElementsAre(0x56, 0x34, 0x12));
  EXPECT_EQ(ReadNumber(bytes), 0x123456u);
}
