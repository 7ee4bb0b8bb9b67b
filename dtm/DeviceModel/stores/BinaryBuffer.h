#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "platform/text/Text.h"

/// A whole number of up to 8 bytes as the stores keep it: lowest byte first, without a sign.
std::uint64_t ReadNumber(std::span<const std::uint8_t> bytes);
void WriteNumber(std::uint64_t number, std::span<std::uint8_t> bytes);

/// A growing run of bytes: the image of a store, a request or a response.
class CBinaryBuffer {
 public:
  CBinaryBuffer() = default;
  explicit CBinaryBuffer(std::vector<std::uint8_t> bytes) : bytes_(std::move(bytes)) {}

  std::size_t GetSize() const { return bytes_.size(); }
  std::span<const std::uint8_t> GetBytes() const { return bytes_; }
  std::span<std::uint8_t> GetBytes() { return bytes_; }

  /// Adds zeros and returns their offset.
  std::size_t Grow(std::size_t count);
  /// The bytes at an offset. Throws when they do not all lie in the buffer.
  std::span<std::uint8_t> Read(std::size_t offset, std::size_t count);

  /// Two upper-case digits a byte.
  Text ToHexString() const;
  /// Replaces the contents; a text that is no hexadecimal number leaves them as they are and throws.
  void FromHexString(std::u16string_view hex);

  bool operator==(const CBinaryBuffer&) const = default;

 private:
  std::vector<std::uint8_t> bytes_;
};
