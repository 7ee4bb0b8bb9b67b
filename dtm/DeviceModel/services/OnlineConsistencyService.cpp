#include "dtm/DeviceModel/services/OnlineConsistencyService.h"

#include "dtm/DeviceModel/communication/CommunicationService.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/LanguageSupport.h"

bool COnlineConsistencyService::CreateConsistentOnlineDataSet(bool readAll) noexcept {
  state_ = State::Reading;
  bool succeeded = false;
  try {
    succeeded = !cancelRequested_ && ReadParameters(readAll);
  } catch (...) {
    LogCaughtException();
    succeeded = false;
  }
  if (!succeeded) communication_.GetCommunicationOptimizer().Reset();
  State reading = State::Reading;
  state_.compare_exchange_strong(reading, succeeded          ? State::Consistent
                                          : cancelRequested_ ? State::Inconsistent
                                                             : State::Failed);

  controls_.NotifyAll(UpdateKind::kConsistencyProgress, u"100");
  notification_.SignalProgress({}, 100, true);
  const char16_t* outcome = succeeded ? u"success" : cancelRequested_ ? u"canceled" : u"error";
  controls_.NotifyAll(UpdateKind::kConsistencyEnded, outcome);
  notification_.SignalProgress({}, 100, false);
  cancelRequested_ = false;
  return succeeded;
}

/// False when it was canceled, or an answer was of no use. A value that the device refuses does not count: the user has
/// been told, and everything else can be worked with all the same.
bool COnlineConsistencyService::ReadParameters(bool readAll) {
  notification_.SignalProgress({}, 0, true);
  controls_.NotifyAll(UpdateKind::kConsistencyStarted, {});
  controls_.NotifyAll(UpdateKind::kConsistencyProgress, u"0");

  std::vector<ParameterId> due =
      readAll ? onlineStore_.GetReadableParameterIds() : onlineStore_.GetParameterIdsWithUpdaters();
  std::erase_if(due, [this](ParameterId id) { return !communication_.GetCommunicationOptimizer().IsReadNeeded(id); });
  bool succeeded = true;
  for (std::size_t i = 0; i < due.size(); ++i) {
    if (cancelRequested_) return false;
    try {
      communication_.ReadParameter(due[i]);
    } catch (...) {
      succeeded = false;
      if (!CCommunicationService::IsAnswerTooShort(CaughtException())) break;
    }
    const auto percent = static_cast<std::uint16_t>((i + 1) * 100 / due.size());
    notification_.SignalProgress(GetText(u"ONLINE_CONSISTENCY_LOADING"), percent, true);
    controls_.NotifyAll(UpdateKind::kConsistencyProgress, CConversions::ToString(std::uint32_t{percent}));
  }
  onlineStore_.NotifyUpdaters(true);
  return succeeded;
}
