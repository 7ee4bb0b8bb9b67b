#include "dtm/DeviceModel/services/UploadService.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/communication/CommunicationService.h"
#include "dtm/DeviceModel/communication/FFViewService.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IPersistenceManager.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

using enum IDeviceModelLogger::Severity;

std::optional<std::uint32_t> CUploadService::PrepareDataSet() { return GetDataSet().SetEditsAside(); }

void CUploadService::RestoreDataSet(std::uint32_t editRound) { GetDataSet().RestoreEditsAside(editRound); }

bool CUploadService::TransferItem(std::size_t item) {
  return item < viewNames_.size() ? ReadView(viewNames_[item]) : ReadParameter(parameterIds_[item - viewNames_.size()]);
}

void CUploadService::Conclude(TransferResult result, std::uint32_t editRound) {
  if (result == TransferResult::Canceled || result == TransferResult::Failed) {
    RestoreDataSet(editRound);
  } else {
    GetDataSet().ForgetEditsAside(editRound);
    GetDataSet().NotifyUpdaters(false);
  }
  if (result == TransferResult::Canceled) return ReportProgress(100);
  // The store does not count values from the device as changes.
  environment_.dataSet.SetDirty();
  environment_.dataSet.Publish();
}

bool CUploadService::ReadView(const Text& name) {
  try {
    return views_.ReadView(name);
  } catch (...) {
    const Text message = Format(GetText(u"UPLOAD_SERVICE_ERROR_READING_VIEW"), name);
    environment_.services.GetLogger().Log(Error, u"Error during upload", message);
    RethrowCaughtException();
  }
}

bool CUploadService::ReadParameter(ParameterId id) {
  try {
    return environment_.communication.ReadParameter(id);
  } catch (...) {
    const Text name = environment_.services.GetNameLookup().GetNameForId(id);
    const Text message = Format(GetText(u"UPLOAD_SERVICE_ERROR_READING_PARAM"), name, id);
    environment_.services.GetLogger().Log(Error, u"Error during upload", message);
    RethrowCaughtException();
  }
}
