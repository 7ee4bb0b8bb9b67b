/*
 * Holds a transfer's own copy of a store's applied values and the list of parameters received into
 * it. While the image is attached, the store's SetParameterRawValue hands incoming bytes to
 * Receive, which changes nothing but the copy and the parameter's time stamp. Commit then carries
 * the received values into the store, or CopyTo makes the whole copy the content of the online
 * store.
 */
#include "dtm/DeviceModel/stores/TransferImage.h"

#include <algorithm>
#include <ctime>

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/foundation/BaseException.h"

CTransferImage::CTransferImage(CVirtualMemory& store) : store_(store) {
  const CAutoLock lock(store_.GetLock());
  image_ = store_.values_;
  store_.transfer_ = this;
}

CTransferImage::~CTransferImage() {
  const CAutoLock lock(store_.GetLock());
  store_.transfer_ = nullptr;
}

void CTransferImage::Receive(CPrimitiveParameter& parameter, std::span<const std::uint8_t> bytes) {
  // Checked before copying, since the target holds exactly the raw size.
  if (bytes.size() != parameter.GetRawSize()) throw CBaseException(Here(), 551, u"The value has another length.");
  std::ranges::copy(bytes, parameter.GetValueWrapper().In(image_).begin());
  parameter.SetTimeStamp(std::time(nullptr));
  received_.push_back(&parameter);
}

void CTransferImage::Commit(std::uint32_t editRound) {
  std::vector<bool> changed;
  {
    const CAutoLock lock(store_.GetLock());  // whoever saves gets all of them or none
    for (const CPrimitiveParameter* parameter : received_) {
      const CValueWrapper& value = parameter->GetValueWrapper();
      const auto received = value.In(image_), applied = value.In(store_.values_);
      const auto round = store_.appliedInRound_.find(parameter->GetParameterId());
      // With editRound 5, a value applied in round 6 stays, while one applied in round 4 gives way
      // to the device's.
      const bool isOverruled = round != store_.appliedInRound_.end() && round->second > editRound;
      changed.push_back(!isOverruled && !std::ranges::equal(received, applied));
      if (!changed.back()) continue;
      // Must come before the applied value is overwritten: afterwards an untouched parameter would
      // differ from its edited copy and look like an edit of the user.
      if (value.IsUnmodified()) std::ranges::copy(received, value.In(store_.GetImage(true)).begin());
      std::ranges::copy(received, applied.begin());
    }
  }
  // Listeners are told only after the lock is released, and also of values that did not change.
  for (std::size_t i = 0; i < received_.size(); ++i) {
    received_[i]->OnRawValueSet(changed[i]);
    store_.NotifyReceived(*received_[i], changed[i]);
  }
}

bool CTransferImage::IsLikeTheStore() const {
  const CAutoLock lock(store_.GetLock());
  return store_.values_ == image_;
}

void CTransferImage::CopyTo(CVirtualMemory& online) const {
  {
    const CAutoLock lock(online.GetLock());
    for (const ParameterId id : online.GetParameterIds()) {
      CPrimitiveParameter* parameter = online.FindPrimitiveParameter(id);
      if (!parameter) continue;
      const CValueWrapper& value = parameter->GetValueWrapper();
      // Compared before SetBuffer replaces the bytes; a value that differs and was not received
      // has no known reading time.
      if (!std::ranges::equal(value.GetRawBytes(), value.In(image_))) parameter->SetTimeStamp(CParameterBase::kNever);
    }
    online.SetBuffer(image_, false);
    for (const CPrimitiveParameter* parameter : received_) {
      CPrimitiveParameter& twin = online.GetPrimitiveParameter(parameter->GetParameterId());
      twin.SetTimeStamp(parameter->GetTimeStamp());
      twin.SetValueValid(true);
    }
  }
  online.NotifyUpdaters(false);
}
