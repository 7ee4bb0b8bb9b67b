#pragma once

#include "dtm/DeviceModel/services/TransferService.h"

class CFFViewService;

/// Reads the device into the data set. Edits that were not applied are dropped when it is requested. An upload that is
/// canceled, breaks off or never begins leaves the data set as it was, with these edits and those made meanwhile.
class CUploadService final : public CTransferService {
 public:
  CUploadService(const CUpDownLoadEnvironment& environment, CFFViewService& views, const DeviceTransfers& transfers)
      : CTransferService(environment, u"UPLOAD_SERVICE_PROGRESS"),
        views_(views),
        viewNames_(transfers.uploadedViews),
        parameterIds_(transfers.uploadedParameters) {}

 private:
  std::optional<std::uint32_t> PrepareDataSet() override;
  void RestoreDataSet(std::uint32_t editRound) override;
  std::size_t GetItemCount() const override { return viewNames_.size() + parameterIds_.size(); }
  bool TransferItem(std::size_t item) override;
  void Conclude(TransferResult result, std::uint32_t editRound) override;
  bool ReadView(const Text& name);
  bool ReadParameter(ParameterId id);

  CFFViewService& views_;
  const std::vector<Text> viewNames_;
  const std::vector<ParameterId> parameterIds_;
};
