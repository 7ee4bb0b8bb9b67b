#pragma once

#include <atomic>

#include "dtm/DeviceModel/services/TransferService.h"
#include "dtm/DeviceModel/stores/BinaryBuffer.h"

class CFFViewService;
class CVirtualMemory;

/// Reads the device into the data set. Edits that were not applied are dropped when it is requested. An upload that is
/// canceled, breaks off or never begins leaves the data set as it was, with these edits and those made meanwhile.
class CUploadService final : public CTransferService {
 public:
  CUploadService(const CUpDownLoadEnvironment& environment, CFFViewService& views, const DeviceTransfers& transfers)
      : CTransferService(environment, u"UPLOAD_SERVICE_PROGRESS"),
        views_(views),
        viewNames_(transfers.uploadedViews),
        parameterIds_(transfers.uploadedParameters) {}

  /// Whether the data set is half read at the moment. From any thread.
  bool IsReading() const { return isReading_; }

 private:
  struct Images {
    CBinaryBuffer edited;
    CBinaryBuffer applied;
  };

  bool PrepareDataSet() override;
  void RestoreDataSet() override { Restore(GetImagesToKeep()); }
  TransferResult Transfer(const Text& invokeId) override;
  bool ReadView(const Text& name);
  bool ReadParameter(ParameterId id);

  CVirtualMemory& GetOfflineStore() const;
  Images CopyImages() const;
  Images GetImagesToKeep() const;
  void Restore(Images images);

  CFFViewService& views_;
  const std::vector<Text> viewNames_;
  const std::vector<ParameterId> parameterIds_;
  std::atomic<bool> isReading_ = false;
  Images requested_;  ///< as they were at the last request; under the lock of the stores
};
