#include "dtm/DeviceModel/commands/CommandSelector.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

void CCommandSelector::AddCommand(ParameterId id, const CFFCommand& command) {
  const CFFCommand*& first = commands_[command.direction][id];
  if (!first) first = &command;
}

const CFFCommand* CCommandSelector::FindCommand(ParameterId id, CFFCommand::Direction direction) const {
  return commands_[direction].Find(id);
}

const CFFCommand& CCommandSelector::GetCommandForParameter(ParameterId id, CFFCommand::Direction direction) const {
  if (const CFFCommand* command = FindCommand(id, direction)) return *command;
  const bool read = direction == CFFCommand::Read;
  services_.GetLogger().Log(
      IDeviceModelLogger::Severity::Error,
      Format(read ? u"No command to read parameter with ID %d" : u"No command to write parameter with ID %d", id), {});
  throw CBaseException::WithDescription(
      Here(), GetText(read ? u"COMMAND_SELECTOR_NO_COMMAND_READ" : u"COMMAND_SELECTOR_NO_COMMAND_WRITE"));
}
