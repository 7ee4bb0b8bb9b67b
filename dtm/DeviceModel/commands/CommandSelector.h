#pragma once

#include "dtm/DeviceModel/commands/FFCommand.h"
#include "dtm/DeviceModel/parameters/ParameterMap.h"

class ICommonServices;

/// Tells which command reads a parameter, and which one writes it. Fill it before other threads see it.
class CCommandSelector {
 public:
  explicit CCommandSelector(ICommonServices& services) : services_(services) {}

  /// Keeps a reference to the command. The first command of a parameter stays, for each direction.
  void AddCommand(ParameterId id, const CFFCommand& command);

  /// Null when there is none.
  const CFFCommand* FindCommand(ParameterId id, CFFCommand::Direction direction) const;
  /// Logs and throws code 512 when there is none.
  const CFFCommand& GetCommandForParameter(ParameterId id, CFFCommand::Direction direction) const;

 private:
  ICommonServices& services_;
  CParameterMap<const CFFCommand> commands_[2];  // by direction
};
