#pragma once

#include <bit>
#include <memory>
#include <span>

#include "platform/com/Variant.h"

/// A buffer of bytes that grows as it is written, raw or as numbers in its byte order. Reading at or past its size
/// raises; a number that is cut off by the end is filled up with zero bytes.
class CBinaryData {
 public:
  using Bytes = std::span<const std::uint8_t>;
  /// Numbers have their least significant byte first with every other byte order.
  static constexpr std::int32_t kReversed = 1;

  CBinaryData() = default;
  explicit CBinaryData(std::uint32_t capacity) { Reserve(capacity); }
  explicit CBinaryData(Bytes bytes) { Assign(bytes); }
  CBinaryData(const CBinaryData&) = default;
  CBinaryData& operator=(const CBinaryData&) = default;
  void CopyFrom(const CBinaryData& other) { *this = other; }
  /// The used bytes alone.
  bool operator==(const CBinaryData& other) const;

  /// Never shrinks.
  void Reserve(std::uint32_t capacity);
  void Free();
  /// Size 0, and all of the storage zero.
  void Reset(std::uint32_t capacity = 0);
  /// Takes the storage over.
  void Attach(std::vector<std::uint8_t> bytes);
  /// No bytes free the storage.
  void Assign(Bytes bytes);
  void SetByteOrder(std::int32_t order) { byteOrder_ = order; }
  std::uint32_t GetSize() const { return size_; }
  std::uint32_t GetCapacity() const { return static_cast<std::uint32_t>(storage_.size()); }
  Bytes GetData() const { return {storage_.data(), size_}; }
  bool IsEmpty() const { return size_ == 0; }
  static void SwapBytes(std::span<std::uint8_t> bytes);

  std::uint8_t& operator[](std::uint32_t index);
  /// As many as there are; returns their number.
  std::uint32_t Read(std::span<std::uint8_t> destination, std::uint32_t position) const;
  void Write(Bytes bytes, std::uint32_t position);
  /// As one number, in the byte order. Every append returns where it began.
  std::uint32_t AppendBytes(Bytes bytes) { return WriteOrdered(bytes, size_); }

  std::int8_t ReadInt8(std::uint32_t position) const { return ReadValue<std::int8_t>(position); }
  std::int16_t ReadInt16(std::uint32_t position) const { return ReadValue<std::int16_t>(position); }
  std::int32_t ReadInt32(std::uint32_t position) const { return ReadValue<std::int32_t>(position); }
  std::uint8_t ReadUInt8(std::uint32_t position) const { return ReadValue<std::uint8_t>(position); }
  std::uint16_t ReadUInt16(std::uint32_t position) const { return ReadValue<std::uint16_t>(position); }
  std::uint32_t ReadUInt32(std::uint32_t position) const { return ReadValue<std::uint32_t>(position); }
  float ReadFloat(std::uint32_t position) const { return ReadValue<float>(position); }
  float ReadSingle(std::uint32_t position) const { return ReadValue<float>(position); }
  double ReadDouble(std::uint32_t position) const { return ReadValue<double>(position); }
  std::int32_t ReadInt24(std::uint32_t position) const;
  std::uint32_t ReadUInt24(std::uint32_t position) const { return ReadValue<std::uint32_t, 3>(position); }

  void WriteInt8(std::int8_t value, std::uint32_t position) { WriteValue(value, position); }
  void WriteInt16(std::int16_t value, std::uint32_t position) { WriteValue(value, position); }
  void WriteInt32(std::int32_t value, std::uint32_t position) { WriteValue(value, position); }
  void WriteUInt8(std::uint8_t value, std::uint32_t position) { WriteValue(value, position); }
  void WriteUInt16(std::uint16_t value, std::uint32_t position) { WriteValue(value, position); }
  void WriteUInt32(std::uint32_t value, std::uint32_t position) { WriteValue(value, position); }
  void WriteFloat(float value, std::uint32_t position) { WriteValue(value, position); }
  void WriteSingle(float value, std::uint32_t position) { WriteValue(value, position); }
  void WriteDouble(double value, std::uint32_t position) { WriteValue(value, position); }
  void WriteInt24(std::int32_t value, std::uint32_t position) { Write24(value, kMostInt24, position, "Int24"); }
  void WriteUInt24(std::uint32_t value, std::uint32_t position) { Write24(value, kMostUInt24, position, "UInt24"); }

  std::uint32_t AppendInt8(std::int8_t value) { return WriteValue(value, size_); }
  std::uint32_t AppendInt16(std::int16_t value) { return WriteValue(value, size_); }
  std::uint32_t AppendInt32(std::int32_t value) { return WriteValue(value, size_); }
  std::uint32_t AppendUInt8(std::uint8_t value) { return WriteValue(value, size_); }
  std::uint32_t AppendUInt16(std::uint16_t value) { return WriteValue(value, size_); }
  std::uint32_t AppendUInt32(std::uint32_t value) { return WriteValue(value, size_); }
  std::uint32_t AppendFloat(float value) { return WriteValue(value, size_); }
  std::uint32_t AppendSingle(float value) { return WriteValue(value, size_); }
  std::uint32_t AppendDouble(double value) { return WriteValue(value, size_); }
  std::uint32_t AppendInt24(std::int32_t value) { return Write24(value, kMostInt24, size_, "an Int24"); }
  std::uint32_t AppendUInt24(std::uint32_t value) { return Write24(value, kMostUInt24, size_, "an UInt24"); }

  /// A count of 32 bits, then as many UTF-16 units, least significant byte first.
  Text ReadString(std::uint32_t position, std::uint32_t& consumed) const;
  void WriteString(const Text& text, std::uint32_t position, std::uint32_t& written);

  Text ToHexString() const;
  /// The count is lowered to the size; a range that still runs past the end raises.
  Text ToHexString(std::uint32_t position, std::uint32_t count) const;
  void FromHexString(const Text& text, bool removeSpaces);
  /// An empty array changes nothing.
  void FromSafeArray(const SAFEARRAY* array);
  void FromVariant(const Variant& value);
  Variant ToVariant() const { return Variant::Array({GetData().begin(), GetData().end()}); }

 private:
  static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");
  static constexpr std::int64_t kMostInt24 = 0x7FFFFF, kMostUInt24 = 0xFFFFFF;

  template <typename T, std::size_t size = sizeof(T)>
  T ReadValue(std::uint32_t position) const {
    T value{};
    const std::span bytes(reinterpret_cast<std::uint8_t*>(&value), size);
    Read(bytes, position);
    if (byteOrder_ == kReversed) SwapBytes(bytes);
    return value;
  }
  template <typename T, std::size_t size = sizeof(T)>
  std::uint32_t WriteValue(T value, std::uint32_t position) {
    return WriteOrdered({reinterpret_cast<const std::uint8_t*>(&value), size}, position);
  }
  // Both return the position.
  std::uint32_t WriteOrdered(Bytes bytes, std::uint32_t position);
  std::uint32_t Write24(std::int64_t value, std::int64_t most, std::uint32_t position, const char* type);
  /// Raises unless all of them are used bytes.
  Bytes Range(std::uint64_t position, std::uint64_t count) const;

  std::vector<std::uint8_t> storage_;  ///< as large as the capacity
  std::uint32_t size_ = 0;
  std::int32_t byteOrder_ = 0;
};
