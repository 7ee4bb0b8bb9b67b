#include "dtm/DeviceModel/services/ObserveService.h"

#include <algorithm>

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XmlBuilder.h"

void CObserveService::AddObservedParameter(ParameterId id) {
  if (std::ranges::find(observed_, id) != observed_.end()) return;
  observed_.push_back(id);
  controls_.NotifyAll(UpdateKind::kObservedParametersChanged, {});
}

void CObserveService::RemoveObservedParameter(ParameterId id) {
  if (std::erase(observed_, id) > 0) controls_.NotifyAll(UpdateKind::kObservedParametersChanged, {});
}

Text CObserveService::GetObserveParameters() const try {
  const CVirtualMemory& store = parameters_.GetVirtualMemory(kOnlineParameters);
  CXmlBuilder xml;
  xml.AddElement(u"ObserveUIParams");
  for (const ParameterId id : observed_) {
    const CParameterBase* parameter = store.GetParameter(id);
    if (!parameter) continue;
    const auto* value = dynamic_cast<const CPrimitiveParameter*>(parameter);
    xml.AddElement(u"Parameter");
    xml.SetAttribute(u"parameterID", CConversions::ToString(id));
    xml.SetAttribute(u"name", parameter->GetName());
    xml.SetAttribute(u"label", GetText(parameter->GetLabel()));
    xml.SetAttribute(u"unit", value ? value->GetUnitText() : Text());
    xml.MoveToParent();
  }
  return xml.GetXML();
} catch (...) {
  LogCaughtException();
  return {};
}
