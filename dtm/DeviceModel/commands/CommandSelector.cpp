#include "dtm/DeviceModel/commands/CommandSelector.h"

#include <algorithm>

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

namespace {

auto FindPlace(auto& commands, ParameterId id) {
  return std::ranges::lower_bound(commands, id, {}, &std::pair<ParameterId, const CFFCommand*>::first);
}

}  // namespace

void CCommandSelector::AddCommand(ParameterId id, const CFFCommand& command) {
  auto& commands = commands_[command.direction];
  const auto place = FindPlace(commands, id);
  if (place == commands.end() || place->first != id) commands.emplace(place, id, &command);
}

const CFFCommand* CCommandSelector::FindCommand(ParameterId id, CFFCommand::Direction direction) const {
  const auto& commands = commands_[direction];
  const auto place = FindPlace(commands, id);
  return place != commands.end() && place->first == id ? place->second : nullptr;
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
