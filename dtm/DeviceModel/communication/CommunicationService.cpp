#include "dtm/DeviceModel/communication/CommunicationService.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/parameters/IOperations.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

namespace {

using enum IDeviceModelLogger::Severity;

constexpr const char16_t* kSynchronizerError = u"Error during communication with synchronizer!";
constexpr const char16_t* kActionError = u"Error executing action";

}  // namespace

CCommunicationService::CCommunicationService(const CParameters& parameters, IDTMNotification* notification,
                                             ICommonServices& services, IUIManager* controls)
    : notification_(notification),
      services_(services),
      controls_(controls),
      parameters_(parameters),
      selector_(services),
      optimizer_(selector_),
      assembler_(parameters, services.GetNameLookup(), optimizer_) {}

bool CCommunicationService::ReadParameter(ParameterId id) {
  try {
    const CFFCommand* command = selector_.FindCommand(id, CFFCommand::Read);
    const bool succeeded = !IsTransferred(id, command, ParameterHandlingRead) || !command || ExecuteCommand(*command);
    optimizer_.ForgetParameter(id);
    return succeeded;
  } catch (...) {
    const CBaseException failure = CaughtException();
    ReportFailure(id, u"Error reading parameter", u"COMMUNICATION_SERVICE_ERROR_READING_PARAM");
    throw failure;
  }
}

bool CCommunicationService::WriteParameter(ParameterId id, bool rereadDependants) {
  try {
    if (!IsTransferred(id, selector_.FindCommand(id, CFFCommand::Write), ParameterHandlingWrite)) return true;
    const bool succeeded = ExecuteCommand(selector_.GetCommandForParameter(id, CFFCommand::Write));
    if (rereadDependants) ReadDependants(id);
    return succeeded;
  } catch (...) {
    const CBaseException failure = CaughtException();
    ReportFailure(id, u"Error writing parameter", u"ERROR_WRITING_PARAM");
    throw failure;
  }
}

/// Whether the parameter's handling lets its value go this way. An id that only commands know, that of a whole record,
/// has no handling. Throws for an unknown id.
bool CCommunicationService::IsTransferred(ParameterId id, const CFFCommand* command, ParameterHandling handling) const {
  const CVirtualMemory& store = *parameters_.GetSelected();
  if (command && !store.HasParameter(id)) return true;
  const ParameterHandling own = store.GetPrimitiveParameter(id).GetParameterHandling();
  return own == handling || own == ParameterHandlingBoth;
}

void CCommunicationService::ReportFailure(ParameterId id, const Text& title, const Text& key) {
  const CParameterBase* parameter = parameters_.GetSelected()->FindParameter(id);
  const Text message = parameter ? Format(GetText(key), GetText(parameter->GetLabel()))
                                 : Format(GetText(u"COMMUNICATION_SERVICE_PARAM_NOT_EXIST"), id);
  services_.GetLogger().Log(Error, title, message);
  if (notification_) notification_->SignalError(message);
  optimizer_.Reset();
}

void CCommunicationService::ExecutePossiblePreActions(const CFFCommand& command) {
  if (command.direction == CFFCommand::Write) return ExecuteActions(command, &CParameterLinks::preWriteAction);
  ExecuteActions(command, &CParameterLinks::preReadAction);
  if (!rereadingDependants_) ReadUnitParameters(command);
}

void CCommunicationService::ExecutePossiblePostActions(const CFFCommand& command) {
  ExecuteActions(command, command.direction == CFFCommand::Write ? &CParameterLinks::postWriteAction
                                                                 : &CParameterLinks::postReadAction);
}

void CCommunicationService::ExecuteActions(const CFFCommand& command, int CParameterLinks::*action) {
  if (!methods_) return;
  for (const CPrimitiveParameter* parameter : assembler_.GetParameters(command)) {
    const int methodId = parameter->GetLinks().*action;
    if (methodId == 0) continue;
    bool succeeded = false;
    try {
      succeeded = methods_->CallMethod(methodId, {});
    } catch (...) {
      services_.GetLogger().Log(Error, kActionError, CaughtException().GetErrorText());
    }
    if (!succeeded) throw CBaseException::WithDescription(Here(), kActionError);
  }
}

void CCommunicationService::ReadUnitParameters(const CFFCommand& command) {
  const auto parameters = assembler_.GetParameters(command);
  std::set<ParameterId> units;
  for (const CPrimitiveParameter* parameter : parameters) {
    if (const auto* unit = parameter->GetLinks().unitParameter) units.insert(unit->GetParameterId());
  }
  for (const CPrimitiveParameter* parameter : parameters) units.erase(parameter->GetParameterId());
  for (const ParameterId unit : units) {
    if (optimizer_.IsReadNeeded(unit)) ReadParameter(unit);
  }
}

void CCommunicationService::ReadDependants(ParameterId id) {
  const auto* parameter = dynamic_cast<const CPrimitiveParameter*>(parameters_.GetSelected()->FindParameter(id));
  if (!parameter) return;
  std::set<ParameterId> due;
  for (const CPrimitiveParameter* dependant : parameter->GetLinks().dependants) {
    if (optimizer_.IsReadNeeded(dependant->GetParameterId())) due.insert(dependant->GetParameterId());
  }
  const struct Rereading {
    std::atomic<bool>& flag;
    explicit Rereading(std::atomic<bool>& flag) : flag(flag) { flag = true; }
    ~Rereading() { flag = false; }
  } rereading(rereadingDependants_);
  for (const ParameterId dependant : due) ReadParameter(dependant);
}

void CCommunicationService::SetIsCommunicating(bool communicating) noexcept {
  try {
    if (communicating_.exchange(communicating) == communicating || !controls_) return;
    controls_->NotifyDtmInfo(u"isCommunicating", CConversions::ToString(communicating));
  } catch (...) {
    LogCaughtException();
  }
}

bool CCommunicationService::IsAnswerTooShort(const CBaseException& failure) {
  constexpr std::uint16_t kTooShort = 555;
  return failure.GetErrorCode() == kTooShort;
}

void CCommunicationService::ReportLostExchange(const CBaseException& failure) {
  services_.GetLogger().Log(Error, kSynchronizerError, failure.Format(u"%s %m %d"));
  const Text key = IsAnswerTooShort(failure) ? u"DEVICE_ANSWER_TOO_SHORT" : u"DEVICE_COMMUNICATION_ERROR";
  if (notification_) notification_->SignalError(GetText(key));
}

void CCommunicationService::SignalSyncronizerCommunicationError(const CBaseException& failure) {
  ReportLostExchange(failure);
  optimizer_.Reset();
  SetIsCommunicating(false);
  if (IsAnswerTooShort(failure)) failure.Rethrow(Here());
  throw CBaseException::WithDescription(Here(), kSynchronizerError);
}
