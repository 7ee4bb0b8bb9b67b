#include "dtm/DeviceModel/services/TransferService.h"

#include "dtm/DeviceModel/services/FFIdentificationService.h"
#include "dtm/DeviceModel/stores/Parameters.h"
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

bool CTransferService::Request(const Text& invokeId) {
  if (!PrepareDataSet()) return false;
  const CAutoLock lock(lock_);
  requests_[invokeId] = false;
  return true;
}

void CTransferService::Withdraw(const Text& invokeId) {
  RestoreDataSet();
  const CAutoLock lock(lock_);
  requests_.erase(invokeId);
}

bool CTransferService::Cancel(const Text& invokeId) {
  const CAutoLock lock(lock_);
  const auto request = requests_.find(invokeId);
  if (request == requests_.end()) return false;
  request->second = true;
  return true;
}

bool CTransferService::IsCanceled(const Text& invokeId) const {
  const CAutoLock lock(lock_);
  const auto request = requests_.find(invokeId);
  return request != requests_.end() && request->second;
}

TransferResult CTransferService::Perform(const Text& invokeId) noexcept {
  TransferResult result = TransferResult::Failed;
  try {
    ReportProgress(0);
    if (IsCanceled(invokeId) || environment_.identification.IsExpectedDeviceTypeConnected()) {
      constexpr std::uint32_t kPause = 20;
      WaitForAny({}, kPause);
      result = Transfer(invokeId);
    } else {
      RestoreDataSet();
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

TransferResult CTransferService::TransferItems(const Text& invokeId, std::size_t count,
                                               const std::function<bool(std::size_t)>& transfer,
                                               const std::function<void()>& complete) {
  try {
    const DataSetSelection selection(environment_.parameters);
    bool succeeded = true;
    if (count == 0) ReportProgress(50);
    for (std::size_t item = 0; item < count && !IsCanceled(invokeId); ++item) {
      if (!transfer(item)) succeeded = false;
      ReportProgress(item * 100 / count);
    }
    if (IsCanceled(invokeId)) return TransferResult::Canceled;
    complete();
    ReportProgress(100);
    if (!succeeded) return TransferResult::Refused;
    environment_.status.SetDataSetState(kDataSetAllDataLoaded);
    return TransferResult::Succeeded;
  } catch (...) {
    LogCaughtException();
    return TransferResult::Failed;
  }
}

void CTransferService::ReportProgress(std::size_t percent) {
  environment_.notification.SignalProgress(GetText(titleKey_), static_cast<std::uint16_t>(percent), percent != 100);
}
