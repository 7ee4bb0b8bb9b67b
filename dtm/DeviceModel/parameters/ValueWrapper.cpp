/*
 * Reads and writes one value at a fixed place in the images of its store. Numbers pass through
 * ReadBits and Read on the way out and through SetDouble and Write on the way in, and these work
 * on the edited image. Write tells the store of a change; the functions for raw, applied and
 * reverted values copy between images without telling it.
 */
#include "dtm/DeviceModel/parameters/ValueWrapper.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <stdexcept>

#include "dtm/DeviceModel/stores/TransferImage.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/StandardError.h"
#include "platform/text/Format.h"

// For numbers the width of the type counts and the size passed in is ignored. The offset is
// allotted from size_, so size_ must stay declared before offset_.
CValueWrapper::CValueWrapper(ParameterId id, CVirtualMemory& store, const ValueType& type, std::size_t size)
    : store_(store),
      type_(type),
      id_(id),
      size_(type.IsNumber() ? type.bytes : static_cast<std::uint32_t>(size)),
      offset_(store.AllotBytes(size_)) {}

// ------------------------------------------------------------------------------------------------------------ numbers

std::uint64_t CValueWrapper::ReadBits() const {
  // Also protects the buffer below: no number type is wider than 8 bytes, while other values may
  // be.
  if (!IsNumeric()) throw CStandardError();
  std::uint8_t bytes[8];
  const std::span<std::uint8_t> value(bytes, GetSize());
  Read(value);
  return ReadNumber(value);
}

std::int64_t CValueWrapper::GetInt64() const {
  if (type_.IsReal()) throw CStandardError();
  const std::uint64_t bits = ReadBits();
  // A minimum of 0 marks the unsigned types, which need no sign.
  if (type_.minimum == 0) return static_cast<std::int64_t>(bits);
  // For EInt8 56 bits are unused: the byte 0xFE moves to the top and comes back as -2.
  const int unused = 64 - 8 * type_.bytes;  // the sign moves to the top and fills them on the way back
  return static_cast<std::int64_t>(bits << unused) >> unused;
}

double CValueWrapper::GetDouble() const {
  if (type_.code == EDouble) return std::bit_cast<double>(ReadBits());
  if (type_.code == EFloat) return std::bit_cast<float>(static_cast<std::uint32_t>(ReadBits()));
  return static_cast<double>(GetInt64());
}

void CValueWrapper::SetDouble(double value) {
  if (!IsNumeric()) throw CStandardError();
  // Refuses before any byte changes, NaN included.
  if (!type_.Holds(value)) throw std::range_error(FormatOutOfRangeText(type_.minimum, type_.maximum).ToUtf8());
  std::uint64_t bits;
  if (type_.code == EDouble) {
    bits = std::bit_cast<std::uint64_t>(value);
  } else if (type_.code == EFloat) {
    bits = std::bit_cast<std::uint32_t>(static_cast<float>(value));
  } else {
    // Rounds half away from zero as Holds does, so a number that passed cannot round out of the
    // limits. A negative one keeps its low bytes: -2 as EInt8 is 0xFE.
    bits = static_cast<std::uint64_t>(std::llround(value));
  }
  std::uint8_t bytes[8];
  const std::span<std::uint8_t> target(bytes, GetSize());
  WriteNumber(bits, target);
  Write(target);
}

Text CValueWrapper::GetValueAsString() const {
  return type_.IsReal() ? CConversions::ToString(GetDouble()) : Format(u"%d", GetInt64());
}

Text FormatOutOfRangeText(double minimum, double maximum) {
  return Format(GetText(u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE"), minimum, maximum);
}

// -------------------------------------------------------------------------------------------------------------- bytes

std::span<std::uint8_t> CValueWrapper::GetBytes(bool edited) const { return In(store_.GetImage(edited)); }

std::span<const std::uint8_t> CValueWrapper::GetRawBytes() const {
  return store_.transfer_ ? In(store_.transfer_->image_) : GetBytes(false);
}

bool CValueWrapper::SetRawBytes(std::span<const std::uint8_t> bytes) {
  // The length must match exactly, since a longer value would run into the bytes of its neighbour.
  if (bytes.size() != size_) throw CBaseException(Here(), 551, u"The value has another length.");
  CAutoLock lock(store_.GetLock());
  // Compares with the applied value alone. If that differs, both images are overwritten and a
  // pending edit is lost.
  if (std::ranges::equal(bytes, GetBytes(false))) return false;
  std::ranges::copy(bytes, GetBytes(false).begin());
  std::ranges::copy(bytes, GetBytes(true).begin());
  return true;
}

bool CValueWrapper::IsEqual(const CValueWrapper& other) const {
  CAutoLock lock(store_.GetLock());
  // Values of different length are unequal.
  return std::ranges::equal(GetBytes(false), other.GetBytes(false));
}

bool CValueWrapper::IsUnmodified() const {
  CAutoLock lock(store_.GetLock());
  return std::ranges::equal(GetBytes(false), GetBytes(true));
}

void CValueWrapper::ApplyEditValue() {
  CAutoLock lock(store_.GetLock());
  std::ranges::copy(GetBytes(true), GetBytes(false).begin());
}

void CValueWrapper::RevertEditValue() {
  CAutoLock lock(store_.GetLock());
  std::ranges::copy(GetBytes(false), GetBytes(true).begin());
}

std::span<std::uint8_t> CValueWrapper::GetEditedPart(std::size_t position, std::size_t count) const {
  // Testing the position first keeps the subtraction from wrapping, and no sum can overflow. With
  // size 4, position 2 and count 3 throw, while position 4 and count 0 pass.
  if (position > size_ || count > size_ - position) throw CBaseException(Here(), 513);
  return GetBytes(true).subspan(position, count);
}

void CValueWrapper::Read(std::span<std::uint8_t> bytes, std::size_t position) const {
  CAutoLock lock(store_.GetLock());
  std::ranges::copy(GetEditedPart(position, bytes.size()), bytes.begin());
}

void CValueWrapper::Write(std::span<const std::uint8_t> bytes, std::size_t position) {
  {
    // The inner block gives this lock back before the store is told of the change.
    CAutoLock lock(store_.GetLock());
    const auto target = GetEditedPart(position, bytes.size());
    // Writing the same bytes again is no change, so the store is not told.
    if (std::ranges::equal(bytes, target)) return;
    std::ranges::copy(bytes, target.begin());
  }
  store_.OnParameterValueChanged(id_);
}
