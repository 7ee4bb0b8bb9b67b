/*
 * Keeps bytes in a vector whose length is the capacity, with size_ marking how many of them are in
 * use. Numbers and strings are stored through Write, which grows the storage and raises the size,
 * and they are read through Range, which refuses anything outside the used bytes. Numbers follow
 * the byte order both ways. The count before a string does so too, but its units do not.
 */
#include "dtm/foundation/BinaryData.h"

#include <algorithm>
#include <stdexcept>

#include "dtm/foundation/Conversions.h"

namespace {

constexpr std::uint32_t kCountSize = 4;  // before a string

std::uint32_t CheckedSize(std::uint64_t size) {
  if (size > UINT32_MAX) throw std::length_error("Invalid index at CBinaryData::Write");
  return static_cast<std::uint32_t>(size);
}

}  // namespace

bool CBinaryData::operator==(const CBinaryData& other) const { return std::ranges::equal(GetData(), other.GetData()); }

void CBinaryData::Reserve(std::uint32_t capacity) {
  if (capacity <= GetCapacity()) return;
  storage_.resize(capacity);
  // The resize zeroes only the bytes it adds. Those between size_ and the old capacity may hold
  // leftovers of longer content, which this clears.
  std::fill(storage_.begin() + size_, storage_.end(), 0);
}

void CBinaryData::Free() { Attach({}); }

void CBinaryData::Reset(std::uint32_t capacity) {
  storage_.assign(std::max(capacity, GetCapacity()), 0);
  size_ = 0;
}

void CBinaryData::Attach(std::vector<std::uint8_t> bytes) {
  // Measured before the move, which empties the source; a refused size leaves the buffer as it
  // was.
  size_ = CheckedSize(bytes.size());
  storage_ = std::move(bytes);
}

void CBinaryData::Assign(Bytes bytes) {
  if (bytes.empty()) return Free();
  Write(bytes, 0);
  // Write never lowers the size, so shorter content needs this: 4 bytes over 10 would otherwise
  // still count as 10.
  size_ = CheckedSize(bytes.size());
}

void CBinaryData::SwapBytes(std::span<std::uint8_t> bytes) { std::ranges::reverse(bytes); }

std::uint8_t& CBinaryData::operator[](std::uint32_t index) {
  if (index >= size_) throw std::invalid_argument("Invalid index at CBinaryData::operator[]");
  return storage_[index];
}

CBinaryData::Bytes CBinaryData::Range(std::uint64_t position, std::uint64_t count) const {
  if (position + count > size_) throw std::runtime_error("Invalid index at CBinaryData::Read");
  return GetData().subspan(position, count);
}

std::uint32_t CBinaryData::Read(std::span<std::uint8_t> destination, std::uint32_t position) const {
  // Refuses a start at or past the size, so that the subtraction below cannot wrap. With 10 bytes,
  // reading 4 at position 8 copies 2.
  Range(position, 1);
  const Bytes bytes = Range(position, std::min<std::uint64_t>(destination.size(), size_ - position));
  std::ranges::copy(bytes, destination.begin());
  return static_cast<std::uint32_t>(bytes.size());
}

void CBinaryData::Write(Bytes bytes, std::uint32_t position) {
  const std::uint32_t end = std::max(size_, CheckedSize(position + std::uint64_t{bytes.size()}));
  const std::vector copy(bytes.begin(), bytes.end());  // they may be its own, which move when it grows
  Reserve(end);
  std::ranges::copy(copy, storage_.begin() + position);
  size_ = end;
}

std::uint32_t CBinaryData::WriteOrdered(Bytes bytes, std::uint32_t position) {
  Write(bytes, position);
  if (byteOrder_ == kReversed) SwapBytes(std::span(storage_).subspan(position, bytes.size()));
  return position;
}

std::int32_t CBinaryData::ReadInt24(std::uint32_t position) const {
  const std::int64_t value = ReadUInt24(position);
  // 0xFFFFFF is 16777215 and gives -1; 0x800000 gives -8388608, the lowest value.
  return static_cast<std::int32_t>(value > kMostInt24 ? value - kMostUInt24 - 1 : value);
}

std::uint32_t CBinaryData::Write24(std::int64_t value, std::int64_t most, std::uint32_t position, const char* type) {
  if (value > most) throw std::range_error(std::string("Value is too large for ") + type);
  // Stores the three lowest bytes of the value, which lie first in memory.
  return WriteValue<std::int64_t, 3>(value, position);
}

Text CBinaryData::ReadString(std::uint32_t position, std::uint32_t& consumed) const {
  consumed = 0;
  const std::uint64_t count = ReadUInt32(position);
  const Bytes units = Range(std::uint64_t{position} + kCountSize, count * 2);
  // Two units take 4 bytes after the count, so 8 are consumed.
  consumed = kCountSize + static_cast<std::uint32_t>(units.size());
  return Text::FromUtf16Le({reinterpret_cast<const char*>(units.data()), units.size()});
}

void CBinaryData::WriteString(const Text& text, std::uint32_t position, std::uint32_t& written) {
  written = 0;
  const std::string units = text.ToUtf16Le();
  // Checked before the count is written, so a text that would end past 32 bits leaves the buffer
  // unchanged.
  const std::uint32_t end = CheckedSize(std::uint64_t{position} + kCountSize + units.size());
  WriteUInt32(static_cast<std::uint32_t>(text.size()), position);
  Write({reinterpret_cast<const std::uint8_t*>(units.data()), units.size()}, position + kCountSize);
  written = end - position;
}

Text CBinaryData::ToHexString() const { return CConversions::ToHexString(GetData()); }

Text CBinaryData::ToHexString(std::uint32_t position, std::uint32_t count) const {
  return CConversions::ToHexString(Range(position, std::min(count, size_)));
}

void CBinaryData::FromHexString(const Text& text, bool removeSpaces) {
  Assign(CConversions::to_byte_array(text, removeSpaces));
}

void CBinaryData::FromSafeArray(const SAFEARRAY* array) {
  if (!array) throw std::invalid_argument("Pointer to SAFEARRAY is NULL");
  if (!array->empty()) Assign(*array);
}

void CBinaryData::FromVariant(const Variant& value) {
  if (value.Type() != VT_ARRAY_UI1) throw std::invalid_argument("Variant does not contain a SAFEARRAY");
  // FromSafeArray ignores an empty array, so the old bytes have to go first. A variant of another
  // type has already been refused with the buffer intact.
  Free();
  FromSafeArray(value.ArrayValue());
}
