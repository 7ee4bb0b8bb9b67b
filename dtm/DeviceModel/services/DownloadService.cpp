#include "dtm/DeviceModel/services/DownloadService.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/communication/CommunicationService.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/documents/UserDialog.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IPersistenceManager.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

std::optional<std::uint32_t> CDownloadService::PrepareDataSet() {
  if (GetDataSet().HasEditChanges()) {
    const EMessageAnswer answer =
        CUserDialog(frame_).ShowDialog(kMessageQuestion, GetText(u"DOWNLOAD_SERVICE_PROGRESS"),
                                       GetText(u"DOWNLOAD_SERVICE_UNAPPLIED_DATA"), kButtonsOkCancel, kDefaultCancel);
    if (answer != kAnswerOk || !GetDataSet().CancelEdit()) return {};
  }
  return GetDataSet().GetEditRound();
}

void CDownloadService::Conclude(TransferResult, std::uint32_t) { environment_.dataSet.Publish(); }

bool CDownloadService::TransferItem(std::size_t item) {
  const ParameterId id = parameterIds_[item];
  try {
    return environment_.communication.WriteParameter(id, true);
  } catch (...) {
    const Text name = environment_.services.GetNameLookup().GetNameForId(id);
    environment_.services.GetLogger().Log(IDeviceModelLogger::Severity::Error, {},
                                          Format(GetText(u"DOWNLOAD_SERVICE_ERROR_WRITING_PARAM"), name));
    RethrowCaughtException();
  }
}
