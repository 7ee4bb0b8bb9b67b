#pragma once

#include <map>

#include "dtm/DeviceModel/commands/FFCommand.h"

class CCommunicationOptimizer;
class CParameters;
class CPrimitiveParameter;
class INameLookup;

/// Owns the device's commands, and turns the values of their parameters into the bytes of the wire and back.
/// Add the commands before other threads see it. The other operations also take commands that it does not own.
class CCommandAssembler {
 public:
  /// Commands without a target store work on the one that is selected in the parameters; one must be selected by then.
  CCommandAssembler(const CParameters& parameters, INameLookup& names, CCommunicationOptimizer& optimizer)
      : parameters_(parameters), names_(names), optimizer_(optimizer) {}

  /// Returns the command of that number: the first one stays. Its number becomes a name of the name lookup.
  const CFFCommand& AddCommand(CFFCommand command);
  /// Null for an unknown number.
  const CFFCommand* GetCommand(std::uint32_t number) const;

  /// The parameters whose values the command carries, in their order. Throws when its store lacks one.
  std::vector<CPrimitiveParameter*> GetParameters(const CFFCommand& command) const;

  /// What a write sends, as hexadecimal text; nothing for a read.
  Text AssembleRequestData(const CFFCommand& command) const;
  /// Stores the values that a read brought, as hexadecimal text; a write brings none. A response that is shorter than
  /// its values throws code 555 and stores nothing.
  void DisassembleResponseData(const CFFCommand& command, const Text& response);
  /// Marks the values of a read as not valid and tells the listeners.
  void InvalidateResponseParameters(const CFFCommand& command);

 private:
  CVirtualMemory& GetStore(const CFFCommand& command) const;

  const CParameters& parameters_;
  INameLookup& names_;
  CCommunicationOptimizer& optimizer_;
  std::map<std::uint32_t, CFFCommand> commands_;
};
