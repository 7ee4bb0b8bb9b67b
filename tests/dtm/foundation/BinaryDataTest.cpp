/*
 * Checks CBinaryData as a growing byte buffer with a selectable byte order: typed writes and
 * appends read back at the same offsets, hex text in and out, bounds, and the way through a
 * Variant. Expected contents are given as hex text, which covers the used bytes and not the
 * capacity.
 */
#include <gmock/gmock.h>

#include "dtm/foundation/BinaryData.h"
#include "dtm/foundation/StreamWrapper.h"

namespace {

using testing::StrEq;
using testing::ThrowsMessage;

CBinaryData FromHex(const Text& hex, std::int32_t order = 0) {
  CBinaryData data;
  data.SetByteOrder(order);
  data.FromHexString(hex, true);
  return data;
}

TEST(BinaryDataTest, NumbersAndCountsFollowTheByteOrder) {
  // Order 0 puts the low byte first, order 1 the high byte. The number of 2 bytes stands at 0,
  // that of 3 at 2, the float at 5, the raw bytes at 9 and the string at 11. The string's 4-byte
  // count follows the order, but its characters have the low byte first in both.
  const Text expected[] = {u"3412FEFFFF0000803F0102020000006100E400",
                           u"1234FFFFFE3F800000020100000002"
                           u"6100E400"};
  for (const std::int32_t order : {0, 1}) {
    CBinaryData data = FromHex({}, order);
    data.WriteUInt16(0x1234, 0);
    EXPECT_EQ(data.AppendInt24(-2), 2u);
    EXPECT_EQ(data.AppendFloat(1), 5u);
    data.AppendBytes(FromHex(u"01 02").GetData());
    std::uint32_t size = 0;
    data.WriteString(u"aä", 11, size);
    EXPECT_EQ(size, 8u);
    EXPECT_EQ(data.ToHexString(), expected[order]);

    EXPECT_EQ(data.ReadInt24(2), -2);
    EXPECT_EQ(data.ReadUInt24(2), 0xFFFFFEu);
    EXPECT_EQ(data.ReadSingle(5), 1);
    EXPECT_EQ(data.ReadString(11, size), u"aä");
    // Just 02 and 03 are left at offset 1; the missing bytes count as zeros behind them.
    EXPECT_EQ(FromHex(u"010203", order).ReadUInt32(1), order ? 0x02030000u : 0x0302u);
  }
}

TEST(BinaryDataTest, GrowsWithZerosAndComparesTheUsedBytes) {
  CBinaryData data(2);
  EXPECT_TRUE(data.IsEmpty());
  data.WriteUInt8(7, 3);
  // The buffer is its own source, so growing must not lose the bytes being copied.
  data.AppendBytes(data.GetData());
  EXPECT_EQ(data, FromHex(u"00000007 00000007", 1));
  data.Assign(FromHex(u"FF").GetData());
  EXPECT_EQ(data.GetCapacity(), 8u);
  data.Reset();
  // Byte 0 held FF before the Reset and must now read as zero.
  data.WriteUInt8(1, 1);
  EXPECT_EQ(data.ToHexString(), u"0001");
}

TEST(BinaryDataTest, NothingReachesPastTheEnd) {
  CBinaryData data = FromHex(u"00000080 6100");
  const auto pastTheEnd = ThrowsMessage<std::runtime_error>(StrEq("Invalid index at CBinaryData::Read"));
  std::uint32_t size = 0;
  EXPECT_THAT([&] { data.ReadUInt8(6); }, pastTheEnd);
  EXPECT_THAT([&] { data.ReadString(0, size); }, pastTheEnd) << "twice its count is 0 in 32 bits";
  EXPECT_THAT([&] { data.ToHexString(5, 2); }, pastTheEnd);
  EXPECT_THAT([&] { data.ToHexString(UINT32_MAX, 2); }, pastTheEnd);
  EXPECT_THROW(data[6], std::invalid_argument);
  // The offset plus 4 would wrap to 2 in 32 bits, so the end must not be computed that way.
  EXPECT_THROW(data.WriteUInt32(1, UINT32_MAX - 1), std::length_error);
  EXPECT_THAT([&] { data.AppendInt24(0x800000); },
              ThrowsMessage<std::range_error>(StrEq("Value is too large for an Int24")));
  EXPECT_THROW(data.WriteUInt24(0x1000000, 0), std::range_error);
  EXPECT_ANY_THROW(data.FromHexString(u"0AF", false));
  EXPECT_EQ(data.ToHexString(0, 99), u"000000806100");
}

TEST(BinaryDataTest, TravelsInAVariantThatCannotBeStored) {
  const Variant value = FromHex(u"010203").ToVariant();
  EXPECT_FALSE(CStreamWrapper::IsStorable(value));
  CBinaryData data;
  data.FromVariant(value);
  EXPECT_THROW(data.FromVariant(u"01"), std::invalid_argument);
  const Variant empty = CBinaryData().ToVariant();
  // An empty array passed here leaves the bytes alone, whereas FromVariant below empties the
  // buffer.
  data.FromSafeArray(empty.ArrayValue());
  EXPECT_EQ(data.ToHexString(), u"010203");
  data.FromVariant(empty);
  EXPECT_TRUE(data.IsEmpty());
}

}  // namespace
