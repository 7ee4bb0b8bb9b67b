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
  bool PrepareDataSet() override;
  TransferResult Transfer(const Text& invokeId) override;
  bool WriteParameter(ParameterId id);

  IContainerServices& frame_;
  const std::vector<ParameterId> parameterIds_;
};
