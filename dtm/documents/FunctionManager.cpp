/*
 * Keeps the registered functions beside an XML template and turns both into the document that the
 * frame shows as a menu. GetXML loads the template afresh, translates it, fills in states, labels
 * and paths, and stores the result. Availability checks read that stored result and not the
 * present state, so the frame is judged by what it was last told. Calls then go from the id in the
 * call document to the registered entry, and on to its command or its control.
 */
#include "dtm/documents/FunctionManager.h"

#include <algorithm>

#include "dtm/documents/FunctionCall.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/Translator.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "platform/com/Classes.h"
#include "platform/text/Format.h"

namespace {

// The root attributes follow the last namespace directly, so a text that is not empty must begin
// with a blank. Keys in braces stay until GetXML translates them.
Text BuildTemplate(const Text& rootAttributes, const Text& entries) {
  return Format(
      u"<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'"
      u" xmlns:appId='x-schema:FDTApplicationIdSchema.xml'%s>"
      u"<Functions label='{dtmFunctions}' fdt:name='' help=''>%s</Functions></FDT>",
      rootAttributes, entries);
}

/// The entry of a function. Its state and its label are set each time the frame asks.
Text BuildEntry(const CFunction& function) {
  constexpr char16_t kStatus[] = u"<Status toggle='0' checked='0' hidden='0' enabled='0' separator='0'/>";
  const Text printable = CConversions::ToString(function.printable);
  // A standard function gets no label, and its printable flag has another attribute name, which is
  // why CheckFunctionAvailable looks at both names.
  if (function.applicationId != 0) {
    return Format(
        u"<StandardFunction fdt:name='%d' help='' printableStandardFunction='%s' functionId='%d'>%s"
        u"<appId:ApplicationId applicationId='%s'/></StandardFunction>",
        function.id, printable, function.id, kStatus, ApplicationIdToString(function.applicationId));
  }
  return Format(u"<Function fdt:name='%d' help='' printable='%s' label='' %s functionId='%d'>%s</Function>",
                function.id, printable, function.progId.empty() ? u"hasGUI='0'" : u"hasGUI='1' resizable='1'",
                function.id, kStatus);
}

constexpr char16_t kManual[] =
    u"<Document label='{DEVICE_MANUAL_NAME}' help='{DEVICE_MANUAL_HELP}' path='{DEVICE_MANUAL_FILENAME}'>"
    u"<MimeType mime-type='application/pdf'/></Document>";

std::vector<XmlNode> SelectEntries(const XmlDocument& document, std::int32_t functionId) {
  // Matches elements of any name, so one query finds standard and own functions alike. The root's
  // defaultFunctionId is a different attribute and does not match.
  return document.SelectNodes(Format(u"//*[@functionId='%d']", functionId));
}

}  // namespace

CFunctionManager::CFunctionManager(const IDTMStatus& status, const IUIManager& controls, IDTMNotification& notification)
    : status_(status), controls_(controls), notification_(notification) {
  // An empty template gives the other methods a document to work on before anything is registered;
  // until then each id is refused as not available.
  LoadTemplate(BuildTemplate({}, {}));
}

void CFunctionManager::RegisterFunctions(std::vector<CFunction> functions, std::int32_t defaultFunctionId) {
  Text entries;
  for (auto function = functions.begin(); function != functions.end(); ++function) {
    const auto hasSameId = [&](const CFunction& other) { return other.id == function->id; };
    // Compares only with the functions in front: for the ids 1, 2, 1 the third one finds the
    // first. Nothing has been stored by then, so an earlier registration survives the exception.
    if (std::any_of(functions.begin(), function, hasSameId)) throw CBaseException(Here(), 523);
    entries += BuildEntry(*function);
  }
  const Text defaultFunction = defaultFunctionId == 0 ? Text() : Format(u" defaultFunctionId='%d'", defaultFunctionId);

  const CAutoLock lock(lock_);
  // LoadTemplate enters the same lock again, so the lock must allow that to its own thread.
  // Holding it here keeps other threads from seeing the new template with the old functions, which
  // are replaced only after the template has loaded.
  LoadTemplate(BuildTemplate(defaultFunction, entries + kManual));
  functions_ = std::move(functions);
}

void CFunctionManager::LoadTemplate(const Text& xml) {
  // Loaded before any member changes, so a text that fails to load leaves the previous template in
  // use.
  const XmlDocument document = GetXMLLoader().LoadFromString(xml);
  const CAutoLock lock(lock_);
  template_ = xml;
  document_ = document;
}

Text CFunctionManager::GetXML(const Text& operationPhase) {
  const std::int32_t phase = GetOperationPhase(operationPhase);
  const CAutoLock lock(lock_);
  // Translating overwrites the keys, so each call starts from the untouched template; otherwise a
  // change of language would find no keys to replace.
  const XmlDocument document = GetXMLLoader().LoadFromString(template_);
  CTranslator::TranslateAttributeValues(document);
  for (const CFunction& function : functions_) {
    const Text enabled = CConversions::ToString(IsEnabled(function, phase));
    const Text label = GetLanguageSupport().HasText(function.label) ? GetText(function.label) : function.label;
    for (const XmlNode& entry : SelectEntries(document, function.id)) {
      CXMLUtilities::SetNodeValue(entry, u"Status/@enabled", enabled);
      // An empty label leaves the one that the template brought along.
      if (!label.empty()) CXMLUtilities::SetNodeValue(entry, u"./@label", label);
    }
  }
  const Text folder = GetModuleFolder();
  // Has to come after the translation, because the manual's path is a key until then and only its
  // text is a file name.
  for (const XmlNode& path : document.SelectNodes(u"//Document/@path")) {
    path.SetValue(CombineFilePath(folder, path.Value()));
  }
  // Stored last, so a call that fails before this leaves availability as the frame last heard it.
  document_ = document;
  return document.Xml();
}

bool CFunctionManager::IsEnabled(const CFunction& function, std::int32_t operationPhase) const {
  const std::vector<std::int32_t>& phases = function.operationPhases;
  // Phase 0 and an empty list both pass. With the phases 2 and 3, for example, phase 1 is refused,
  // while 0 goes on to the tests below.
  if (operationPhase != 0 && !phases.empty() && std::ranges::find(phases, operationPhase) == phases.end()) return false;
  const bool isCommunicating = IsCommunicationState(status_.GetState());
  if (function.enableMode == kWhenCommunicating && !isCommunicating) return false;
  if (function.enableMode == kWhenNotCommunicating && isCommunicating) return false;
  return function.progId.empty() || !controls_.HasControl(function.progId, function.id);
}

void CFunctionManager::CheckFunctionAvailable(std::int32_t functionId, bool forPrinting) const {
  const CAutoLock lock(lock_);
  const std::vector<XmlNode> entries = SelectEntries(document_, functionId);
  // Printing asks only for the printable flag, so a function that is disabled at the moment can
  // still be printed. Only the first entry with the id counts.
  const bool isAvailable =
      !entries.empty() && (forPrinting ? entries[0].GetAttribute(u"printable") == u"1" ||
                                             entries[0].GetAttribute(u"printableStandardFunction") == u"1"
                                       : CXMLUtilities::GetNodeValue(entries[0], u"./Status/@enabled") == u"1");
  if (!isAvailable) throw CBaseException(Here(), 530, CConversions::ToString(functionId));
}

CFunction CFunctionManager::GetFunction(std::int32_t id) const {
  const CAutoLock lock(lock_);
  const auto function = std::ranges::find(functions_, id, &CFunction::id);
  // An id that only the template knows gives an entry with neither control nor command: running it
  // reports failure, and asking for its control raises code 530.
  return function == functions_.end() ? CFunction{id} : *function;
}

void CFunctionManager::ExecuteFunction(const Text& invokeId, const Text& functionCall) const {
  const std::int32_t id = GetFunctionId(functionCall);
  CheckFunctionAvailable(id, false);
  // This is a copy, and the lock is free again, so a long command does not block the other
  // methods.
  const CFunction function = GetFunction(id);
  if (!function.progId.empty()) throw CBaseException(Here(), 530, Format(u"%d (is user interface!)", id));
  try {
    // A function without a command reports false. A command that throws is also reported as failed
    // before the exception goes on, so the frame is not left waiting for its end.
    notification_.SignalFunctionFinished(invokeId, function.command && function.command(invokeId));
  } catch (...) {
    notification_.SignalFunctionFinished(invokeId, false);
    RethrowCaughtException();
  }
}

Text CFunctionManager::FindActiveXProgId(const Text& functionCall) const {
  const Text progId = GetFunction(GetFunctionId(functionCall)).progId;
  if (progId.empty()) throw CBaseException(Here(), 530, functionCall);
  return progId;
}

Text CFunctionManager::FindActiveXClassId(const Text& functionCall) const {
  const Text progId = FindActiveXProgId(functionCall);
  const auto control = std::ranges::find(RegisteredClasses(), progId, &RegisteredClass::progId);
  if (control == RegisteredClasses().end()) throw CBaseException(Here(), 535, progId);
  // The text has 38 characters, braces included; 36 from position 1 leave the bare id.
  return control->classId.ToText().view().substr(1, 36);
}
