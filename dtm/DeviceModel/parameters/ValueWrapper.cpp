#include "dtm/DeviceModel/parameters/ValueWrapper.h"

#include <algorithm>

#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/StandardError.h"

CValueWrapper::CValueWrapper(ParameterId id, CVirtualMemory& store, std::size_t size)
    : store_(store), id_(id), size_(static_cast<std::uint32_t>(size)), offset_(store.AllotBytes(size_)) {}

std::int64_t CValueWrapper::GetInt64() const { throw CStandardError(); }
void CValueWrapper::SetInt64(std::int64_t) { throw CStandardError(); }
double CValueWrapper::GetDouble() const { throw CStandardError(); }
void CValueWrapper::SetDouble(double) { throw CStandardError(); }
Text CValueWrapper::GetValueAsString() const { throw CStandardError(); }

std::span<std::uint8_t> CValueWrapper::GetBytes(bool edited) const {
  return store_.GetImage(edited).GetBytes().subspan(offset_, size_);
}

std::span<const std::uint8_t> CValueWrapper::GetRawBytes() const { return GetBytes(false); }

bool CValueWrapper::SetRawBytes(std::span<const std::uint8_t> bytes) {
  if (bytes.size() != size_) throw CBaseException(Here(), 551, u"The value has another length.");
  CAutoLock lock(store_.GetLock());
  if (std::ranges::equal(bytes, GetBytes(false))) return false;
  std::ranges::copy(bytes, GetBytes(false).begin());
  std::ranges::copy(bytes, GetBytes(true).begin());
  return true;
}

bool CValueWrapper::IsEqual(const CValueWrapper& other) const {
  CAutoLock lock(store_.GetLock());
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
  if (position > size_ || count > size_ - position) throw CBaseException(Here(), 513);
  return GetBytes(true).subspan(position, count);
}

void CValueWrapper::Read(std::span<std::uint8_t> bytes, std::size_t position) const {
  CAutoLock lock(store_.GetLock());
  std::ranges::copy(GetEditedPart(position, bytes.size()), bytes.begin());
}

void CValueWrapper::Write(std::span<const std::uint8_t> bytes, std::size_t position) {
  {
    CAutoLock lock(store_.GetLock());
    const auto target = GetEditedPart(position, bytes.size());
    if (std::ranges::equal(bytes, target)) return;
    std::ranges::copy(bytes, target.begin());
  }
  store_.OnParameterValueChanged(id_);
}
