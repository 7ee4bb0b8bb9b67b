/*
 * Turns the bytes of one number in the store into an integer, a double or a text, and back.
 * ReadBits gathers the bytes into a 64-bit pattern, which GetInt64 and GetDouble interpret by the
 * value type. SetInt64 ends in SetDouble, so both setters pass the same range check.
 */
#include "dtm/DeviceModel/parameters/NumberWrapper.h"

#include <bit>
#include <cmath>
#include <stdexcept>

#include "dtm/DeviceModel/stores/BinaryBuffer.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/StandardError.h"
#include "platform/text/Format.h"

// The type must be one that FindValueType knows, as its entry gives the size and is kept by
// reference.
CNumberWrapper::CNumberWrapper(ParameterId id, CVirtualMemory& store, EValueType type)
    : CValueWrapper(id, store, FindValueType(type)->bytes), type_(*FindValueType(type)) {}

std::uint64_t CNumberWrapper::ReadBits() const {
  std::uint8_t bytes[8];
  const std::span<std::uint8_t> value(bytes, GetSize());
  Read(value);
  return ReadNumber(value);
}

std::int64_t CNumberWrapper::GetInt64() const {
  if (type_.IsReal()) throw CStandardError();
  const std::uint64_t bits = ReadBits();
  if (type_.minimum == 0) return static_cast<std::int64_t>(bits);
  // For a one-byte type holding 0xFF, unused is 56: the byte moves to the top, and the signed
  // shift back yields -1.
  const int unused = 64 - 8 * type_.bytes;  // the sign moves to the top and fills them on the way back
  return static_cast<std::int64_t>(bits << unused) >> unused;
}

double CNumberWrapper::GetDouble() const {
  if (type_.code == EDouble) return std::bit_cast<double>(ReadBits());
  if (type_.code == EFloat) return std::bit_cast<float>(static_cast<std::uint32_t>(ReadBits()));
  return static_cast<double>(GetInt64());
}

void CNumberWrapper::SetDouble(double value) {
  // The check comes before the conversion, so a refused number leaves the stored bytes as they
  // were.
  if (!type_.Holds(value)) throw std::range_error(FormatOutOfRangeText(type_.minimum, type_.maximum).ToUtf8());
  std::uint64_t bits;
  if (type_.code == EDouble) {
    bits = std::bit_cast<std::uint64_t>(value);
  } else if (type_.code == EFloat) {
    bits = std::bit_cast<std::uint32_t>(static_cast<float>(value));
  } else {
    // -1.4 rounds to -1, which as an unsigned pattern has all bits set.
    bits = static_cast<std::uint64_t>(std::llround(value));
  }
  std::uint8_t bytes[8];
  const std::span<std::uint8_t> target(bytes, GetSize());
  WriteNumber(bits, target);
  Write(target);
}

Text CNumberWrapper::GetValueAsString() const {
  return type_.IsReal() ? CConversions::ToString(GetDouble()) : Format(u"%d", GetInt64());
}

Text FormatOutOfRangeText(double minimum, double maximum) {
  return Format(GetText(u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE"), minimum, maximum);
}
