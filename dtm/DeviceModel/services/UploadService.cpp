#include "dtm/DeviceModel/services/UploadService.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/communication/CommunicationService.h"
#include "dtm/DeviceModel/communication/FFViewService.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/parameters/ValueWrapper.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IPersistenceManager.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

using enum IDeviceModelLogger::Severity;

CVirtualMemory& CUploadService::GetOfflineStore() const {
  return environment_.parameters.GetVirtualMemory(kOfflineParameters);
}

CUploadService::Images CUploadService::CopyImages() const {
  const CAutoLock lock(environment_.parameters.GetLock());
  return {GetOfflineStore().GetBuffer(true), GetOfflineStore().GetBuffer(false)};
}

bool CUploadService::PrepareDataSet() {
  const CAutoLock lock(environment_.parameters.GetLock());
  requested_ = CopyImages();
  if (GetOfflineStore().HasEditChanges()) GetOfflineStore().CancelEdit();
  return true;
}

/// The dropped edits belong to the values that they were made on. When the data set has changed since the request, as
/// by another upload, it stays as it is now.
CUploadService::Images CUploadService::GetImagesToKeep() const {
  const CAutoLock lock(environment_.parameters.GetLock());
  Images current = CopyImages();
  return current.applied == requested_.applied ? requested_ : current;
}

void CUploadService::Restore(Images images) {
  CAutoLock lock(environment_.parameters.GetLock());
  // What the user edited since then stays an edit.
  for (const ParameterId id : GetOfflineStore().GetModifiedParameterIds()) {
    const CValueWrapper& value = GetOfflineStore().GetPrimitiveParameter(id).GetValueWrapper();
    value.Read(images.edited.Read(value.GetOffset(), value.GetSize()));
  }
  GetOfflineStore().SetBuffer(images.edited, true);
  GetOfflineStore().SetBuffer(images.applied, false);
  lock.Unlock();
  GetOfflineStore().NotifyUpdaters(true);
}

TransferResult CUploadService::Transfer(const Text& invokeId) {
  const Images images = GetImagesToKeep();
  const auto read = [this](std::size_t item) {
    return item < viewNames_.size() ? ReadView(viewNames_[item])
                                    : ReadParameter(parameterIds_[item - viewNames_.size()]);
  };
  // The values that arrive are applied at once. What the user edits meanwhile stays an edit, for him to apply.
  isReading_ = true;
  const TransferResult result = TransferItems(invokeId, viewNames_.size() + parameterIds_.size(), read,
                                              [this] { GetOfflineStore().NotifyUpdaters(false); });
  isReading_ = false;
  if (result == TransferResult::Canceled || result == TransferResult::Failed) Restore(images);
  if (result == TransferResult::Canceled) {
    ReportProgress(100);
    return result;
  }
  // The values from the device are in both images, so the store does not count them as changes.
  environment_.dataSet.SetDirty();
  environment_.dataSet.Publish();
  return result;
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
