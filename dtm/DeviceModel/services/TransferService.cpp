#include "dtm/DeviceModel/services/TransferService.h"

#include "dtm/DeviceModel/services/FFIdentificationService.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/DeviceModel/stores/TransferImage.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/IDTMStatus.h"
#include "dtm/foundation/LanguageSupport.h"

namespace {

/// Has the communication work on the data set for as long as this lives.
class DataSetSelection {
 public:
  explicit DataSetSelection(CParameters& parameters) : parameters_(parameters), previous_(parameters.GetSelectedId()) {
    parameters.SelectVirtualMemory(kOfflineParameters);
  }
  DataSetSelection(const DataSetSelection&) = delete;
  DataSetSelection& operator=(const DataSetSelection&) = delete;
  ~DataSetSelection() { parameters_.SelectVirtualMemory(previous_); }

 private:
  CParameters& parameters_;
  const int previous_;
};

}  // namespace

CVirtualMemory& CTransferService::GetDataSet() const {
  return environment_.parameters.GetVirtualMemory(kOfflineParameters);
}

bool CTransferService::Request(const Text& invokeId) {
  const std::optional<std::uint32_t> editRound = PrepareDataSet();
  if (!editRound) return false;
  const CAutoLock lock(lock_);
  requests_[invokeId] = {*editRound};
  return true;
}

void CTransferService::Withdraw(const Text& invokeId) {
  RestoreDataSet(GetRequest(invokeId).editRound);
  const CAutoLock lock(lock_);
  requests_.erase(invokeId);
}

bool CTransferService::Cancel(const Text& invokeId) {
  const CAutoLock lock(lock_);
  const auto request = requests_.find(invokeId);
  if (request == requests_.end()) return false;
  request->second.isCanceled = true;
  return true;
}

CTransferService::Requested CTransferService::GetRequest(const Text& invokeId) const {
  const CAutoLock lock(lock_);
  const auto request = requests_.find(invokeId);
  return request != requests_.end() ? request->second : Requested();
}

TransferResult CTransferService::Perform(const Text& invokeId, const OnSuccess& onSuccess) noexcept {
  TransferResult result = TransferResult::Failed;
  try {
    CTransferImage image(GetDataSet());
    const std::uint32_t editRound = GetRequest(invokeId).editRound;
    ReportProgress(0);
    if (GetRequest(invokeId).isCanceled || environment_.identification.IsExpectedDeviceTypeConnected()) {
      constexpr std::uint32_t kPause = 20;
      WaitForAny({}, kPause);
      const TransferResult transferred = TransferItems(invokeId, image);
      if (transferred == TransferResult::Succeeded && onSuccess) onSuccess(image);
      Conclude(transferred, editRound);
      result = transferred;
    } else {
      RestoreDataSet(editRound);
      ReportProgress(100);
      environment_.notification.SignalError(GetText(u"eERROR_CONNECTED_DEVICE"));
    }
  } catch (...) {
    LogCaughtException();
  }
  const CAutoLock lock(lock_);
  requests_.erase(invokeId);
  return result;
}

TransferResult CTransferService::TransferItems(const Text& invokeId, CTransferImage& image) {
  try {
    const DataSetSelection selection(environment_.parameters);
    const std::size_t count = GetItemCount();
    bool succeeded = true;
    if (count == 0) ReportProgress(50);
    for (std::size_t item = 0; item < count && !GetRequest(invokeId).isCanceled; ++item) {
      if (!TransferItem(item)) succeeded = false;
      ReportProgress(item * 100 / count);
    }
    const Requested request = GetRequest(invokeId);
    if (request.isCanceled) return TransferResult::Canceled;
    image.Commit(request.editRound);
    ReportProgress(100);
    if (!succeeded) return TransferResult::Refused;
    const CAutoLock lock(environment_.parameters.GetLock());  // an apply comes before both, or after
    environment_.status.SetDataSetState(image.IsLikeTheStore() ? kDataSetAllDataLoaded : kDataSetValidModified);
    return TransferResult::Succeeded;
  } catch (...) {
    LogCaughtException();
    return TransferResult::Failed;
  }
}

void CTransferService::ReportProgress(std::size_t percent) {
  environment_.notification.SignalProgress(GetText(titleKey_), static_cast<std::uint16_t>(percent), percent != 100);
}
