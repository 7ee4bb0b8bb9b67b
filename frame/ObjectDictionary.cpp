/*
 * Converts values to and from wire bytes and hexadecimal text, and keeps a device's objects under
 * their indexes. An object is one run of bytes plus the sizes of its members; FindMember adds up
 * these sizes to locate a member for Read and Update. Write checks the right to write and then
 * goes through Update, while Set replaces the bytes without either check. Refusals leave as thrown
 * FmsError values.
 */
#include "frame/ObjectDictionary.h"

#include <algorithm>
#include <bit>
#include <numeric>

namespace StandIn {

namespace {

constexpr FmsError kIllegalParameter{5, 5};
constexpr FmsError kAccessDenied{6, 3};
constexpr FmsError kNoSuchMember{6, 4};
constexpr FmsError kNoSuchObject{6, 7};

int DigitValue(char16_t c) {
  if (c >= u'0' && c <= u'9') return c - u'0';
  // Setting bit 32 turns an upper-case letter into its lower-case form: C (0x43) becomes c (0x63)
  // and gives 12.
  const char16_t lower = c | 32;
  return lower >= u'a' && lower <= u'f' ? lower - u'a' + 10 : -1;
}

}  // namespace

Text ToHex(const Bytes& bytes) {
  std::u16string text;
  text.reserve(bytes.size() * 2);
  for (const std::uint8_t byte : bytes) {
    text += u"0123456789ABCDEF"[byte >> 4];
    text += u"0123456789ABCDEF"[byte & 15];
  }
  return text;
}

std::optional<Bytes> FromHex(std::u16string_view text) {
  if (text.size() % 2 != 0) return {};
  Bytes bytes;
  for (std::size_t i = 0; i < text.size(); i += 2) {
    const int high = DigitValue(text[i]), low = DigitValue(text[i + 1]);
    if (high < 0 || low < 0) return {};
    bytes.push_back(static_cast<std::uint8_t>(high << 4 | low));
  }
  return bytes;
}

Bytes Wire::Number(int size, std::int64_t value) {
  Bytes bytes;
  // The cast keeps the lowest byte of each shifted value, so U16(0x1234) gives 12 34 and higher
  // bits are dropped silently.
  for (int i = size - 1; i >= 0; --i) bytes.push_back(static_cast<std::uint8_t>(value >> 8 * i));
  return bytes;
}

Bytes Wire::Real(float value) { return U32(std::bit_cast<std::uint32_t>(value)); }

Bytes Wire::Bits(int size, std::uint32_t value) {
  Bytes bytes(static_cast<std::size_t>(size));
  for (int bit = 0; bit < 8 * size; ++bit) {
    // Bit 18, for example, lands in byte 2 as 0x80 >> 2, so 0x040000 in four bytes becomes 00 00
    // 20 00. The size must not exceed 4, as the value has no more than 32 bits to shift.
    if (value >> bit & 1) bytes[static_cast<std::size_t>(bit / 8)] |= 0x80 >> bit % 8;
  }
  return bytes;
}

Bytes Wire::Characters(std::size_t size, std::string_view text) {
  Bytes bytes(text.begin(), text.end());
  // Also cuts a text that is longer than the field, so the members behind it keep their offsets.
  bytes.resize(size);
  return bytes;
}

void ObjectDictionary::Add(std::uint32_t index, std::initializer_list<Bytes> members, bool writable) {
  Object object;
  object.writable = writable;
  for (const Bytes& member : members) {
    object.value.insert(object.value.end(), member.begin(), member.end());
    object.sizes.push_back(member.size());
  }
  objects_[index] = std::move(object);
}

void ObjectDictionary::AddView(std::uint32_t index, std::vector<std::uint32_t> shown) {
  objects_[index].shown = std::move(shown);
}

Bytes ObjectDictionary::Read(std::uint32_t index, std::uint32_t member) const {
  const Object& object = Find(index);
  if (object.shown.empty()) {
    if (member == 0) return object.value;
    // Bytes that were set may be fewer than the members take.
    const Place place = FindMember(object, member);
    // Limits both ends to the bytes that exist. With sizes 1 and 4 but only 3 bytes set, member 2
    // yields the last two; with 1 byte set it yields none.
    const auto at = [&](std::size_t offset) {
      return object.value.begin() + static_cast<std::ptrdiff_t>(std::min(offset, object.value.size()));
    };
    return {at(place.begin), at(place.end)};
  }
  if (member != 0) throw kNoSuchMember;
  Bytes all;
  for (const std::uint32_t shown : object.shown) {
    // Takes the shown object's own bytes, so a view within a view does not unfold. A shown index
    // that does not exist raises kNoSuchObject for the whole read.
    const Bytes& value = Find(shown).value;
    all.insert(all.end(), value.begin(), value.end());
  }
  return all;
}

void ObjectDictionary::Write(std::uint32_t index, std::uint32_t member, const Bytes& value) {
  // Asked before the member is looked up: a read-only object answers kAccessDenied even for a
  // member it does not have.
  if (!Find(index).writable) throw kAccessDenied;
  Update(index, member, value);
}

void ObjectDictionary::Update(std::uint32_t index, std::uint32_t member, const Bytes& value) {
  // Has to precede objects_[index], which would create a missing object instead of refusing it.
  const Place place = FindMember(Find(index), member);
  Object& object = objects_[index];
  if (value.size() != place.end - place.begin) throw kIllegalParameter;
  // Set may have left fewer bytes than the members take; the gap is filled with zeros before the
  // copy.
  if (object.value.size() < place.end) object.value.resize(place.end);
  std::ranges::copy(value, object.value.begin() + static_cast<std::ptrdiff_t>(place.begin));
}

void ObjectDictionary::Set(std::uint32_t index, Bytes value) {
  const auto [place, isNew] = objects_.try_emplace(index);
  Object& object = place->second;
  if (isNew) object.writable = true;
  // An object that has members keeps their sizes, so its members stay at the same offsets whatever
  // the length of the new bytes. A new one becomes a simple variable.
  if (object.sizes.empty()) object.sizes = {value.size()};
  object.value = std::move(value);
  object.shown.clear();
}

std::vector<std::uint32_t> ObjectDictionary::Indexes() const {
  std::vector<std::uint32_t> indexes;
  for (const auto& [index, object] : objects_) indexes.push_back(index);
  return indexes;
}

ObjectDictionary::Place ObjectDictionary::FindMember(const Object& object, std::uint32_t member) {
  const auto end = [&](std::size_t members) {
    return std::accumulate(object.sizes.begin(), object.sizes.begin() + static_cast<std::ptrdiff_t>(members),
                           std::size_t{0});
  };
  if (member == 0) return {0, end(object.sizes.size())};
  if (member > object.sizes.size()) throw kNoSuchMember;
  // With sizes 2, 4 and 1, member 2 lies from 2 to 6.
  return {end(member - 1), end(member)};
}

const ObjectDictionary::Object& ObjectDictionary::Find(std::uint32_t index) const {
  const auto object = objects_.find(index);
  if (object == objects_.end()) throw kNoSuchObject;
  return object->second;
}

}  // namespace StandIn
