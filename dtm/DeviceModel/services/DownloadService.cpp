#include "dtm/DeviceModel/services/DownloadService.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/communication/CommunicationService.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/documents/UserDialog.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IPersistenceManager.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

bool CDownloadService::PrepareDataSet() {
  CVirtualMemory& offline = environment_.parameters.GetVirtualMemory(kOfflineParameters);
  if (!offline.HasEditChanges()) return true;
  const EMessageAnswer answer =
      CUserDialog(frame_).ShowDialog(kMessageQuestion, GetText(u"DOWNLOAD_SERVICE_PROGRESS"),
                                     GetText(u"DOWNLOAD_SERVICE_UNAPPLIED_DATA"), kButtonsOkCancel, kDefaultCancel);
  return answer == kAnswerOk && offline.CancelEdit();
}

TransferResult CDownloadService::Transfer(const Text& invokeId) {
  const TransferResult result = TransferItems(invokeId, parameterIds_.size(),
                                              [this](std::size_t item) { return WriteParameter(parameterIds_[item]); });
  environment_.dataSet.Publish();
  return result;
}

bool CDownloadService::WriteParameter(ParameterId id) {
  try {
    return environment_.communication.WriteParameter(id, true);
  } catch (...) {
    const Text name = environment_.services.GetNameLookup().GetNameForId(id);
    environment_.services.GetLogger().Log(IDeviceModelLogger::Severity::Error, {},
                                          Format(GetText(u"DOWNLOAD_SERVICE_ERROR_WRITING_PARAM"), name));
    RethrowCaughtException();
  }
}
