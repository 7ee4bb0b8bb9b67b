#include "dtm/DeviceModel/services/OnlinePrinting.h"

#include <algorithm>
#include <set>

#include "dtm/DeviceModel/communication/CommunicationService.h"
#include "dtm/DeviceModel/ui/MenuItems.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IDTMStatus.h"

namespace {

void AppendParameters(const CDocumentSection& section, std::vector<ParameterId>& ids) {
  ids.insert(ids.end(), section.parameters.begin(), section.parameters.end());
  for (const CDocumentSection& inner : section.sections) AppendParameters(inner, ids);
}

}  // namespace

CDocumentSection CollectViewParameters(const CMenuItem& entry, const CVirtualMemory& store, std::uint32_t userBits) {
  CDocumentSection section = {entry.GetLabelText()};
  for (const CMenuElement& element : entry.elements) {
    const bool isValue = element.kind == EMenuElementKind::Parameter || element.kind == EMenuElementKind::FloatBar;
    if (!element.visible || !isValue) continue;
    const CParameterBase* parameter = ResolveNestedParameter(store, element.id, element.memberPath);
    if (parameter) section.parameters.push_back(parameter->GetParameterId());
  }
  for (const auto& child : entry.children) {
    const bool isShown = child->kind == EMenuItemKind::Tab ? child->visible : child->IsShownTo(userBits);
    if (isShown) section.sections.push_back(CollectViewParameters(*child, store, userBits));
  }
  return section;
}

bool UploadParametersForOnlinePrinting(const CDocumentSection& section, CCommunicationService& communication,
                                       const IDTMStatus& status, const std::stop_token& canceled) {
  std::vector<ParameterId> ids;
  AppendParameters(section, ids);
  std::set<const CFFCommand*> reads;  // each brings all values of its object
  bool complete = true;
  for (const ParameterId id : ids) {
    const CFFCommand* read = communication.GetCommandSelector().FindCommand(id, CFFCommand::Read);
    if (!read || !reads.insert(read).second) continue;
    if (canceled.stop_requested() || !IsCommunicationState(status.GetState())) return false;
    try {
      // Also what a control has asked for: its read comes when the printout is done.
      if (!communication.ReadParameter(id)) complete = false;
    } catch (...) {
      LogCaughtException();
      complete = false;
      if (!CCommunicationService::IsAnswerTooShort(CaughtException())) break;  // the device may be gone
    }
  }
  return complete;
}
