#include "dtm/DeviceModel/stores/BinaryBuffer.h"

#include <stdexcept>

#include "dtm/foundation/Conversions.h"

std::uint64_t ReadNumber(std::span<const std::uint8_t> bytes) {
  std::uint64_t number = 0;
  for (std::size_t i = bytes.size(); i-- > 0;) number = number << 8 | bytes[i];
  return number;
}

void WriteNumber(std::uint64_t number, std::span<std::uint8_t> bytes) {
  for (std::uint8_t& byte : bytes) {
    byte = static_cast<std::uint8_t>(number);
    number >>= 8;
  }
}

std::size_t CBinaryBuffer::Grow(std::size_t count) {
  const std::size_t offset = bytes_.size();
  bytes_.resize(offset + count);
  return offset;
}

std::span<std::uint8_t> CBinaryBuffer::Read(std::size_t offset, std::size_t count) {
  if (offset > bytes_.size() || count > bytes_.size() - offset) {
    throw std::runtime_error("Invalid index at CBinaryBuffer::Read");
  }
  return std::span(bytes_).subspan(offset, count);
}

Text CBinaryBuffer::ToHexString() const { return CConversions::ToHexString(bytes_); }

void CBinaryBuffer::FromHexString(std::u16string_view hex) { bytes_ = CConversions::to_byte_array(hex); }
