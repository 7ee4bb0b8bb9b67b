#pragma once

#include <functional>
#include <vector>

#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/IDTMStatus.h"
#include "dtm/foundation/IUIManager.h"
#include "dtm/foundation/Threading.h"
#include "platform/xml/Xml.h"

/// When a function can be used.
enum EFunctionEnableMode : std::int32_t { kWhenCommunicating, kWhenNotCommunicating, kAlways };

/// Something that the user can do with the DTM: an entry of the frame's menu. A control does the work, which the frame
/// opens, or a command, which the DTM runs.
struct CFunction {
  std::int32_t id;
  /// For a standard function of FDT, see ApplicationIdToString. The frame has its own texts for these.
  std::int32_t applicationId = 0;
  Text progId = {};  ///< of the control; while it is open, the function cannot be used again
  EFunctionEnableMode enableMode = kAlways;
  bool printable = false;
  Text label = {};                                         ///< a text key, or the text itself
  std::vector<std::int32_t> operationPhases = {};          ///< in which it can be used; empty for all
  std::function<bool(const Text& invokeId)> command = {};  ///< answers its success
};

/// The functions of a DTM and the document that tells the frame of them. The frame's thread calls all of it; printing
/// also asks for controls and availability on the DTM's worker.
class CFunctionManager {
 public:
  CFunctionManager(const IDTMStatus& status, const IUIManager& controls, IDTMNotification& notification);

  /// The functions in the order of the menu, which ends with the device's manual. They replace those of an earlier
  /// call; two with the same id are refused with code 523. A frame may start the default function by a double click.
  void RegisterFunctions(std::vector<CFunction> functions, std::int32_t defaultFunctionId = 0);
  /// Replaces the document only: of the registered functions, it offers those whose "functionId" it has.
  /// "{KEY}" in an attribute becomes the text of the key.
  void LoadTemplate(const Text& xml);

  /// The functions document in the present state and language. Takes an operation-phase document.
  Text GetXML(const Text& operationPhase);

  /// Throws code 530 unless the frame was last told that the function can be used, or printed.
  void CheckFunctionAvailable(std::int32_t functionId, bool forPrinting) const;
  /// Runs the command of a function; the notification tells the frame its end.
  void ExecuteFunction(const Text& invokeId, const Text& functionCall) const;

  /// The control behind a function. Code 530 when there is none.
  Text FindActiveXProgId(const Text& functionCall) const;
  /// Its class id, without braces. Code 535 when the control is not installed.
  Text FindActiveXClassId(const Text& functionCall) const;

 private:
  bool IsEnabled(const CFunction& function, std::int32_t operationPhase) const;
  /// A function without control and command when there is none.
  CFunction GetFunction(std::int32_t id) const;

  const IDTMStatus& status_;
  const IUIManager& controls_;
  IDTMNotification& notification_;

  mutable Threading::CCriticalSection lock_;  // for what follows
  std::vector<CFunction> functions_;
  Text template_;         ///< the document without states, and with keys in place of texts
  XmlDocument document_;  ///< as the frame got it last
};
