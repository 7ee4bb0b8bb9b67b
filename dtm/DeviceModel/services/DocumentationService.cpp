#include "dtm/DeviceModel/services/DocumentationService.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/parameters/EnumParameter.h"
#include "dtm/DeviceModel/parameters/NumericParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/DeviceModel/ui/MenuBuilder.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IDTMStatus.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/ProgressTicker.h"
#include "dtm/foundation/XMLLoader.h"

namespace {

using enum IDeviceModelLogger::Severity;

Text GetDisplayText(const CPrimitiveParameter& parameter) {
  if (const auto* choice = dynamic_cast<const CEnumParameter*>(&parameter)) {
    return GetText(choice->GetCurrentValueDescription());
  }
  if (!dynamic_cast<const CBitEnumParameter*>(&parameter)) return parameter.GetEngineeringValue();
  const std::int64_t bits = parameter.GetValueWrapper().GetInt64();
  Text text;
  for (const CPossibleEnumValue& bit : parameter.GetOptions().possibleValues) {
    if (bits & bit.value) text += (text.empty() ? u"" : u" | ") + GetText(bit.descriptionKey);
  }
  return text;
}

}  // namespace

bool CDocumentationService::AddDocumentation(std::int32_t functionId, const Text& title,
                                             const CDocumentSection& content) {
  return documentations_.try_emplace(functionId, title, content, Text(), kOfflineParameters).second;
}

bool CDocumentationService::AddOnlineDocumentation(std::int32_t functionId, const Text& title, const Text& progId,
                                                   int storeId) {
  return documentations_.try_emplace(functionId, title, CDocumentSection(), progId, storeId).second;
}

bool CDocumentationService::RegisterFunctionDocumentation(std::int32_t functionId, const Text& xml) {
  const CAutoLock lock(lock_);
  return userDocumentations_.try_emplace(functionId, xml).second;
}

bool CDocumentationService::UnregisterFunctionDocumentation(std::int32_t functionId) {
  const CAutoLock lock(lock_);
  return userDocumentations_.erase(functionId) != 0;
}

Text CDocumentationService::GetDocumentation(const CDocumentationRequest& request) {
  try {
    CAutoLock lock(lock_);
    const auto own = userDocumentations_.find(request.functionId);
    if (own != userDocumentations_.end()) {
      // The frame may do with less than a valid document.
      if (!GetXMLLoader().IsValid(u"user documentation", own->second)) {
        services_.GetLogger().Log(Error, u"Failed to validate user documentation XML", {});
      }
      return own->second;
    }
    lock.Unlock();
    const auto documentation = documentations_.find(request.functionId);
    if (documentation == documentations_.end()) return {};
    const Text document = WriteDocument(request, documentation->second);
    return request.canceled.stop_requested() ? Text() : document;
  } catch (...) {
    LogCaughtException();
    notification_.SignalError(GetText(u"DOCUMENTATION_SERVICE_CONSTRUCTING_ERROR"));
    return {};
  }
}

Text CDocumentationService::WriteDocument(const CDocumentationRequest& request, const Documentation& documentation) {
  const Text& title = documentation.title;
  CDocumentation document(title.empty() ? request.dtm.name + u" " + request.dtm.version : title, request.dtm,
                          status_.GetDtmTag());
  const CDocumentSection content =
      documentation.progId.empty() ? documentation.content : PrepareOnlinePrinting(request, documentation);
  if (!content.name.empty()) document.SetListName(content.name);
  InsertSection(document, content, parameters_.GetVirtualMemory(documentation.storeId));
  return document.GetXML();
}

CDocumentSection CDocumentationService::PrepareOnlinePrinting(const CDocumentationRequest& request,
                                                              const Documentation& documentation) {
  CProgressTicker progress(&notification_);
  progress.RunProgress(1500, 1, GetText(u"DOCUMENTATION_PREPARE_DOCUMENTATION_PROGRESS_TITLE"));
  const CNavigationTree* menu = menus_.FindNavigationTree(documentation.progId);
  if (!menu) return {};
  const CDocumentSection views = CollectViewParameters(menu->root, parameters_.GetVirtualMemory(documentation.storeId),
                                                       ComputeUserMask(request.user));
  if (documentation.storeId != kOnlineParameters) return views;

  const bool complete =
      request.online && UploadParametersForOnlinePrinting(views, communication_, status_, request.canceled);
  if (!complete && !request.canceled.stop_requested()) notification_.SignalError(GetText(u"ERROR_UPLOAD_PRINT"));
  return views;
}

void CDocumentationService::InsertSection(CDocumentation& document, const CDocumentSection& section,
                                          const CVirtualMemory& store) {
  for (const ParameterId id : section.parameters) {
    if (const CPrimitiveParameter* parameter = store.FindPrimitiveParameter(id)) {
      InsertDocumentVariable(document, *parameter);
    }
  }
  for (const CDocumentSection& inner : section.sections) {
    document.PushVariableList(inner.name.empty() ? Text(u"General") : inner.name);
    InsertSection(document, inner, store);
    document.PopVariableList();
  }
}

void CDocumentationService::InsertDocumentVariable(CDocumentation& document, const CPrimitiveParameter& parameter) {
  try {
    document.AddDocumentVariable(GetText(parameter.GetLabel()), GetDisplayText(parameter));
    document.AddUnit(parameter.GetUnitText());
    const auto* number = dynamic_cast<const CNumericParameter*>(&parameter);
    if (!number || number->HasTypeRange()) return;
    const std::vector<CNumericRange>& ranges = number->GetOptions().ranges;
    for (std::size_t i = 0; i < ranges.size(); ++i) {
      if (ranges[i] != CNumericRange()) document.AddRange(number->GetMinimumText(i), number->GetMaximumText(i));
    }
  } catch (...) {
    services_.GetLogger().Log(Error,
                              u"CDocumentationService::InsertDocumentVariable - failed to create <DocumentVariable> "
                              u"for Parameter",
                              CaughtException().GetErrorText());
  }
}
