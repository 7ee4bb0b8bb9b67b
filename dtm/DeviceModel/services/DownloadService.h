#pragma once

#include "dtm/DeviceModel/services/TransferService.h"

class IContainerServices;

/// Writes the data set into the device. When there are edits that were not applied, a request first asks the user
/// whether they may be dropped.
class CDownloadService final : public CTransferService {
 public:
  CDownloadService(const CUpDownLoadEnvironment& environment, IContainerServices& frame,
                   const DeviceTransfers& transfers)
      : CTransferService(environment, u"DOWNLOAD_SERVICE_PROGRESS"),
        frame_(frame),
        parameterIds_(transfers.downloadedParameters) {}

 private:
  std::optional<std::uint32_t> PrepareDataSet() override;
  std::size_t GetItemCount() const override { return parameterIds_.size(); }
  bool TransferItem(std::size_t item) override;
  void Conclude(TransferResult result, std::uint32_t editRound) override;

  IContainerServices& frame_;
  const std::vector<ParameterId> parameterIds_;
};
