#include "dtm/DeviceModel/services/OnlineConsistencyService.h"

#include "dtm/DeviceModel/communication/CommunicationService.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/LanguageSupport.h"

COnlineConsistencyService::Result COnlineConsistencyService::CreateConsistentOnlineDataSet(bool readAll) noexcept {
  state_ = State::Reading;
  Result result = Result::Failed;
  try {
    if (!cancelRequested_) result = ReadParameters(readAll);
  } catch (...) {
    LogCaughtException();
  }
  if (result != Result::Succeeded) communication_.GetCommunicationOptimizer().Reset();
  if (result != Result::Succeeded && cancelRequested_) result = Result::Canceled;

  controls_.NotifyAll(UpdateKind::kConsistencyProgress, u"100");
  notification_.SignalProgress({}, 100, true);
  using End = std::pair<State, const char16_t*>;
  const auto [state, outcome] = result == Result::Succeeded  ? End(State::Consistent, u"success")
                                : result == Result::Canceled ? End(State::Inconsistent, u"canceled")
                                                             : End(State::Failed, u"error");
  State reading = State::Reading;
  state_.compare_exchange_strong(reading, state);  // not before: a control that opens meanwhile hears of this end
  controls_.NotifyAll(UpdateKind::kConsistencyEnded, outcome);
  notification_.SignalProgress({}, 100, false);
  cancelRequested_ = false;
  return result;
}

/// A value that the device refuses does not count: the user has been told, and everything else can be worked with all
/// the same.
COnlineConsistencyService::Result COnlineConsistencyService::ReadParameters(bool readAll) {
  notification_.SignalProgress({}, 0, true);
  controls_.NotifyAll(UpdateKind::kConsistencyStarted, {});
  controls_.NotifyAll(UpdateKind::kConsistencyProgress, u"0");

  std::vector<ParameterId> due =
      readAll ? onlineStore_.GetReadableParameterIds() : onlineStore_.GetParameterIdsWithUpdaters();
  std::erase_if(due, [this](ParameterId id) { return !communication_.GetCommunicationOptimizer().IsReadNeeded(id); });
  Result result = Result::Succeeded;
  for (std::size_t i = 0; i < due.size(); ++i) {
    if (cancelRequested_) return Result::Canceled;
    try {
      communication_.ReadParameter(due[i]);
    } catch (...) {
      const bool isShort = CCommunicationService::IsAnswerTooShort(CaughtException());
      result = isShort ? Result::Incomplete : Result::Failed;
      if (!isShort) break;
    }
    const auto percent = static_cast<std::uint16_t>((i + 1) * 100 / due.size());
    notification_.SignalProgress(GetText(u"ONLINE_CONSISTENCY_LOADING"), percent, true);
    controls_.NotifyAll(UpdateKind::kConsistencyProgress, CConversions::ToString(std::uint32_t{percent}));
  }
  onlineStore_.NotifyUpdaters(true);
  return result;
}
