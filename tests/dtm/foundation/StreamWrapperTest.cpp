/*
 * Fixes the byte form that CStreamWrapper gives to a Variant, and the form of a CRepository built
 * from it, by comparing hex dumps and reading them back. The streams are in memory and keep one
 * position for reading and writing, so a test must go back to the start between the two. A refused
 * value must leave the position where the value began. FailureOf turns the outcome of a call into
 * a text that can be compared.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/Repository.h"
#include "dtm/foundation/StreamWrapper.h"

namespace {

ComPtr<IStream> StreamOf(std::u16string_view hex) {
  const auto bytes = CConversions::to_byte_array(hex, true);
  const auto stream = CreateMemoryStream();
  stream->Write(bytes.data(), static_cast<std::uint32_t>(bytes.size()), nullptr);
  // Without this a reader would start behind the bytes just written.
  stream->Seek(0, StreamOrigin::Start, nullptr);
  return stream;
}

Text BytesOf(const ComPtr<IStream>& stream) {
  // At most 200 bytes are dumped, and the position is then behind them, so callers seek again
  // before they read on.
  std::uint8_t bytes[200];
  std::uint32_t count = 0;
  stream->Seek(0, StreamOrigin::Start, nullptr);
  stream->Read(bytes, sizeof bytes, &count);
  return CConversions::ToHexString({bytes, count});
}

template <typename Action>
Text FailureOf(Action action) {
  try {
    action();
  } catch (const CBaseException& e) {
    return CConversions::ToString(std::uint32_t{e.GetErrorCode()}) + u" " + e.GetMessage();
  } catch (const std::exception& e) {
    return Text::FromUtf8(e.what());
  }
  return u"none";
}

// A stream call that fails is reported as code 522, with its HRESULT as the message.
const Text kStreamFails = u"522 " + CConversions::ToString(E_FAIL);
const Text kStreamRefuses = u"522 " + CConversions::ToString(E_ACCESSDENIED);

}  // namespace

TEST(StreamWrapper, ValuesKeepTheirStoredForm) {
  struct Case {
    Variant value;
    Text bytes;
  };
  // Two bytes of type come first, then the value, low bytes first. A text has a count in bytes
  // that includes its closing zero: AB takes 4 plus 2, so 6. The empty value is followed by an
  // empty text, a null object by 16 zero bytes.
  const Case cases[] = {
      {{}, u"0000020000000000"},
      {u"", u"0800020000000000"},
      {u"AB", u"080006000000410042000000"},
      {-1, u"0300FFFFFFFF"},
      {1.0, u"0500000000000000F03F"},
      {Variant::Bool(true), u"0B00FFFF"},
      {Variant::Whole(VT_I1, -2), u"1000FE"},
      {Variant::Whole(VT_UI1, 254), u"1100FE"},
      {Variant::Whole(VT_UI4, 0xFFFFFFFE), u"1300FEFFFFFF"},
      {Variant::Whole(VT_CY, -10000), u"0600F0D8FFFFFFFFFFFF"},
      {Variant::Whole(VT_UI8, -1), u"1500FFFFFFFFFFFFFFFF"},
      {Variant::Real(VT_R4, 0.5), u"04000000003F"},
      {Variant(nullptr, VT_DISPATCH), u"090000000000000000000000000000000000"},
  };
  for (const Case& c : cases) {
    const auto stream = CreateMemoryStream();
    CStreamWrapper(stream).WriteVariant(c.value);
    EXPECT_EQ(BytesOf(stream), c.bytes);
    stream->Seek(0, StreamOrigin::Start, nullptr);
    EXPECT_EQ(CStreamWrapper(stream).ReadVariant(), c.value) << c.bytes;
  }
  EXPECT_EQ(CStreamWrapper(StreamOf(u"0800 00000000")).ReadVariant(), Variant(u""));  // a null text of older writers
}

TEST(StreamWrapper, RefusedValuesLeaveTheStreamWhereTheyBegin) {
  const std::pair<const char16_t*, Text> cases[] = {
      {u"", kStreamFails},                                         // the end
      {u"0300 FFFF", kStreamFails},                                // cut short
      {u"0800 01000000 00", kStreamFails},                         // no room for the closing zero
      {u"0800 04000000 41004200", kStreamFails},                   // no closing zero
      {u"0800 01001000 4100", kStreamRefuses},                     // too long
      {u"0D00 01000000000000000000000000000000", kStreamRefuses},  // an object of some class
      {u"0100 02000000 0000", u"522 " + CConversions::ToString(DISP_E_TYPEMISMATCH)},
  };
  for (const auto& [bytes, failure] : cases) {
    // The four bytes in front make the value begin at 4, so going back to the start of the stream
    // would not pass.
    CStreamWrapper stream(StreamOf(Text(u"01000000") + bytes));
    stream.ReadDWORD();
    EXPECT_EQ(FailureOf([&] { stream.ReadVariant(); }), failure) << Text(bytes);
    // GetDataSize gives the present position here, right behind the DWORD.
    EXPECT_EQ(stream.GetDataSize(), 4u) << Text(bytes);
  }
}

TEST(StreamWrapper, FindsWhereADataSetBegins) {
  const auto stream = StreamOf(u"01000000 02000000");
  CStreamWrapper wrapper(stream);
  EXPECT_EQ(wrapper.ReadDWORD(), 1u);
  // Marks the present position, 4, to which RestoreSeekPointer returns below.
  wrapper.FindInitialReadPosition();
  EXPECT_EQ(wrapper.ReadDWORD(), 2u);
  EXPECT_EQ(wrapper.GetDataSize(), 8u);
  wrapper.RestoreSeekPointer();
  EXPECT_EQ(wrapper.ReadDWORD(), 2u);
  EXPECT_EQ(FailureOf([&] { wrapper.ReadDWORD(); }), kStreamFails);
  // The position is at the end, where no data can follow, so this goes back to the start.
  wrapper.FindInitialReadPosition();
  EXPECT_EQ(wrapper.ReadDWORD(), 1u);
  EXPECT_EQ(FailureOf([] { CStreamWrapper(nullptr).ReadString(); }), u"528 ");
}

TEST(StreamWrapper, CopiesWhatIsThere) {
  const auto source = CreateMemoryStream();
  const std::string bytes(100000, 'x');
  source->Write(bytes.data(), 100000, nullptr);
  source->Seek(10, StreamOrigin::Start, nullptr);
  const auto target = CreateMemoryStream();
  EXPECT_EQ(CopyStream(*source, *target, 70000), 70000u);
  // Copies what is left: 100000 less the 10 skipped and the 70000 copied is 29990.
  EXPECT_EQ(CopyStream(*source, *target, 0xFFFFFFFF), 29990u);
  EXPECT_EQ(CStreamWrapper(target).GetDataSize(), 99990u);
}

TEST(Repository, IsStoredInTheOrderOfItsNames) {
  CRepository repository;
  EXPECT_TRUE(repository.IsModified());
  repository.SetItem(u"a", 1);
  repository.SetItem(u"Ab", 2);
  repository.SetItem(u"A", Variant());
  const auto stream = CreateMemoryStream();
  CStreamWrapper wrapper(stream);
  repository.SaveToStream(wrapper);
  // Names are ordered by character code, capitals first: A, Ab, a. The leading 3 counts the items.
  // A name has its length in bytes but, unlike a text value, no closing zero, so A is 2 and 4100.
  EXPECT_EQ(BytesOf(stream),
            u"03000000"
            u"020000004100"
            u"0000020000000000"
            u"0400000041006200"
            u"030002000000"
            u"020000006100"
            u"030001000000");
  wrapper.ResetSeekPointer();
  CRepository loaded;
  loaded.SetItem(u"a", 3);
  loaded.SetItem(u"stays", 4);
  loaded.LoadFromStream(wrapper);
  // Loading clears the mark that a new repository starts with, replaces a, and keeps names that
  // the stream does not have.
  EXPECT_FALSE(loaded.IsModified());
  EXPECT_EQ(loaded.GetItem(u"a"), Variant(1));
  EXPECT_TRUE(loaded.GetItem(u"A").IsEmpty());
  EXPECT_EQ(loaded.GetItem(u"stays"), Variant(4));
  // Names are case-sensitive: Ab is there, AB is not.
  EXPECT_EQ(FailureOf([&] { loaded.GetItem(u"AB"); }), u"CRepository: Item not found");
}

TEST(Repository, TakesOnlyWhatWillLoadAgain) {
  CRepository repository;
  repository.ClearModified();
  // With the closing zero this makes 0x80000 characters or 0x100000 bytes, the most that
  // ReadVariant takes; one character more is refused by SetItem already.
  const Text longest(0x7FFFF, u'x');
  const ComPtr<IUnknown> object = CreateMemoryStream();
  EXPECT_THROW(repository.SetItem(u"a", longest + u"x"), std::invalid_argument);
  EXPECT_THROW(repository.SetItem(u"a", object), std::invalid_argument);
  // Refused items must not mark the repository as modified.
  EXPECT_FALSE(repository.IsModified());
  repository.SetItem(u"a", longest);
  CStreamWrapper stream(CreateMemoryStream());
  repository.SaveToStream(stream);
  stream.ResetSeekPointer();
  CRepository loaded;
  loaded.LoadFromStream(stream);
  EXPECT_EQ(loaded.GetItem(u"a"), Variant(longest));
}
