#pragma once

#include "dtm/DeviceModel/commands/CommandAssembler.h"
#include "dtm/DeviceModel/commands/CommunicationOptimizer.h"

class CBaseException;
class IDTMNotification;
class IOperations;
class IUIManager;
struct CParameterLinks;

/// Reads and writes parameters through the device's commands. A derived class brings the commands to the bus.
/// Requests may come from any thread as far as the bus access of the derived class allows it.
class CCommunicationService {
 public:
  /// Notification and user interfaces may be null.
  CCommunicationService(const CParameters& parameters, IDTMNotification* notification, ICommonServices& services,
                        IUIManager* controls);
  CCommunicationService(const CCommunicationService&) = delete;
  CCommunicationService& operator=(const CCommunicationService&) = delete;
  virtual ~CCommunicationService() = default;

  // These work on the selected store, and take the id of a whole record too. What the parameter's handling excludes
  // does nothing. False when the device refused, which the user is told, or sent no value. Any other failure is logged,
  // shown to the user, makes every read needed again, and is thrown: see IsAnswerTooShort.

  bool ReadParameter(ParameterId id);
  /// May read the parameters that depend on this one afterwards; the result does not tell of these.
  bool WriteParameter(ParameterId id, bool rereadDependants);

  CCommandSelector& GetCommandSelector() { return selector_; }
  CCommandAssembler& GetCommandAssembler() { return assembler_; }
  CCommunicationOptimizer& GetCommunicationOptimizer() { return optimizer_; }
  /// Such a failure concerns the one object, and whoever shows values goes on with the others. After any other the
  /// device may answer for none.
  static bool IsAnswerTooShort(const CBaseException& failure);

  /// Runs the methods around reads and writes. Without it there are none.
  void SetOperations(IOperations* methods) { methods_ = methods; }

  /// Brings a command to the device and, of a read, the values to their store. The command need not belong to the
  /// command assembler. False as above.
  virtual bool ExecuteCommand(const CFFCommand& command) = 0;

 protected:
  // Call these before a command goes to the device, and after it succeeded. They run the methods that the command's
  // parameters name for this, and throw when one fails.

  /// Before a read this also reads the units of its values, as far as needed.
  void ExecutePossiblePreActions(const CFFCommand& command);
  void ExecutePossiblePostActions(const CFFCommand& command);

  /// Tells the user interfaces when the state changes.
  void SetIsCommunicating(bool communicating) noexcept;
  /// Logs that the bus access gave up an exchange, and tells the user.
  void ReportLostExchange(const CBaseException& failure);
  /// Ends such an exchange: reports it, makes every read needed again and throws; code 512 unless the answer was too
  /// short.
  [[noreturn]] void SignalSyncronizerCommunicationError(const CBaseException& failure);

  IDTMNotification* notification_;
  ICommonServices& services_;
  IUIManager* controls_;

 private:
  bool IsTransferred(ParameterId id, const CFFCommand* command, ParameterHandling handling) const;
  void ExecuteActions(const CFFCommand& command, int CParameterLinks::*action);
  void ReadUnitParameters(const CFFCommand& command);
  void ReadDependants(ParameterId id);
  void ReportFailure(ParameterId id, const Text& title, const Text& key);

  const CParameters& parameters_;
  CCommandSelector selector_;
  CCommunicationOptimizer optimizer_;
  CCommandAssembler assembler_;
  IOperations* methods_ = nullptr;
  std::atomic<bool> communicating_ = false;
  std::atomic<bool> rereadingDependants_ = false;
};
