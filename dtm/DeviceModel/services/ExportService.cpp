#include "dtm/DeviceModel/services/ExportService.h"

#include <algorithm>
#include <ranges>

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/parameters/EnumParameter.h"
#include "dtm/DeviceModel/parameters/NumericParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/documents/DTMParameterDocument.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLUtilities.h"

namespace {

using enum IDeviceModelLogger::Severity;

/// Where an "fdt:Variant" holds the value, as the user reads it.
struct ValuePlace {
  std::u16string_view elements;
  std::u16string_view attribute;
  const char16_t* error;  ///< what is logged when the value is refused
};
constexpr ValuePlace kNumber = {u"fdt:NumberData", u"number", u"Error setting numeric parameter"};
constexpr ValuePlace kString = {u"fdt:StringData", u"string", u"Error setting string parameter"};
constexpr ValuePlace kEnumerator = {u"fdt:EnumeratorVariable/fdt:Variable/fdt:EnumeratorEntry", u"index",
                                    u"Error setting enum parameter"};
constexpr ValuePlace kBitEnumerator = {u"fdt:BitEnumeratorVariable/fdt:BitVariable/fdt:EnumeratorEntry", u"index",
                                       u"Error setting bit enum parameter"};

/// The types that can be exchanged, and their names in FDT.
constexpr struct VariableType {
  EValueType type;
  const char16_t* dataType;
  const ValuePlace& place;
} kVariableTypes[] = {
    {EUInt8, u"int", kNumber},
    {EUInt16, u"int", kNumber},
    {EUInt24, u"int", kNumber},
    {EUInt32, u"int", kNumber},
    {EInt8, u"int", kNumber},
    {EInt16, u"int", kNumber},
    {EInt24, u"int", kNumber},
    {EInt32, u"int", kNumber},
    {EFloat, u"float", kNumber},
    {EDouble, u"double", kNumber},
    {EEnum8, u"enumerator", kEnumerator},
    {EBitEnum8, u"bitEnumerator", kBitEnumerator},
    {EBitEnum16, u"bitEnumerator", kBitEnumerator},
    {EBitEnum32, u"bitEnumerator", kBitEnumerator},
    {EPackedAscii, u"packedAscii", kString},
    {EAscii, u"ascii", kString},
};

const VariableType* FindVariableType(EValueType type) {
  const auto* found = std::ranges::find(kVariableTypes, type, &VariableType::type);
  return found != std::end(kVariableTypes) ? found : nullptr;
}

/// Appends the elements, each inside the one before, and returns the last.
XmlNode AppendPath(XmlNode parent, std::u16string_view path) {
  for (const auto name : std::views::split(path, u'/')) {
    parent = AppendElement(parent, std::u16string_view(name.begin(), name.end()));
  }
  return parent;
}

void WriteEnumeration(const XmlNode& value, const CEnumParameterBase& parameter) {
  const auto describe = [&parameter](const XmlNode& entry, std::uint32_t index) {
    entry.SetAttribute(u"index", CConversions::ToString(index));
    entry.SetAttribute(u"name", parameter.GetValueDescription(index));
  };
  describe(value, static_cast<std::uint32_t>(parameter.GetValueWrapper().GetInt64()));
  const XmlNode entries = AppendElement(value.ParentNode().ParentNode(), u"fdt:EnumeratorEntries");
  for (const CPossibleEnumValue& possible : parameter.GetOptions().possibleValues) {
    describe(AppendElement(entries, u"fdt:EnumeratorEntry"), possible.value);
  }
}

void WriteRanges(const XmlNode& variable, const CNumericParameter& parameter) {
  const std::vector<CNumericRange>& ranges = parameter.GetOptions().ranges;
  XmlNode element;
  for (std::size_t i = 0; i < ranges.size(); ++i) {
    if (ranges[i] == CNumericRange()) continue;
    if (!element) element = AppendElement(variable, u"fdt:Ranges");
    AppendRange(element, parameter.GetMinimumText(i), parameter.GetMaximumText(i));
  }
}

void WriteVariable(const XmlNode& variables, const CPrimitiveParameter& parameter) {
  const VariableType* type = FindVariableType(parameter.GetValueType());
  if (!type) return;
  const XmlNode variable = AppendElement(variables, u"fdt:DtmVariable", {{u"name", parameter.GetName()}});
  const XmlNode variant = AppendPath(variable, u"fdt:Value/fdt:Variant");
  variant.SetAttribute(u"dataType", type->dataType);
  variant.SetAttribute(u"byteLength", CConversions::ToString(static_cast<std::uint32_t>(parameter.GetRawSize())));
  const XmlNode value = AppendPath(variant, type->place.elements);
  const auto* number = dynamic_cast<const CNumericParameter*>(&parameter);
  Text reason;
  if (const auto* enumeration = dynamic_cast<const CEnumParameterBase*>(&parameter)) {
    WriteEnumeration(value, *enumeration);
  } else if (number && !number->CheckValidity(reason)) {
    variable.SetAttribute(u"statusFlag", u"invalid");
    value.SetAttribute(type->place.attribute, u"0");
  } else {
    value.SetAttribute(type->place.attribute, parameter.GetEngineeringValue());
  }

  const Text unit = parameter.GetUnitText();
  if (!unit.empty()) variable.AppendChild(CreateUnit(variable, unit));
  if (number) WriteRanges(variable, *number);
  const XmlNode status =
      AppendElement(variable, u"fdt:StatusInformation", {{u"readAccess", u"1"}, {u"writeAccess", u"0"}});
  AppendElement(status, u"fdt:EnumeratorEntry", {{u"index", u"0"}, {u"name", u""}});
}

}  // namespace

bool CExportService::AddExportedVariable(ParameterId id) {
  if (std::ranges::find(exported_, id) != exported_.end()) return false;
  exported_.push_back(id);
  return true;
}

void CExportService::ExportVariables(const CDTMParameterDocument& document) const {
  const XmlDocument& xml = document.GetDocument();
  if (!xml) return;
  try {
    const CVirtualMemory& store = parameters_.GetVirtualMemory(kOfflineParameters);
    const XmlNode exported = CreateElement(xml, u"ExportedVariables");
    const XmlNode variables = AppendElement(exported, u"fdt:DtmVariables", {{u"name", u"DTM Variables"}});
    for (const ParameterId id : exported_) {
      if (const auto* value = dynamic_cast<const CPrimitiveParameter*>(store.GetParameter(id))) {
        WriteVariable(variables, *value);
      }
    }
    const std::vector<XmlNode> replaced = xml.SelectNodes(u"//ExportedVariables");
    if (!exported_.empty()) CXMLUtilities::AppendChildAt(xml, u"/FDT/DtmDevice", exported);
    for (const XmlNode& old : replaced) CXMLUtilities::RemoveXMLElement(old);
  } catch (...) {
    services_.GetLogger().Log(Error, u"Error during export variables in parameter document.",
                              CaughtException().GetMessage());
  }
}

void CExportService::ReadExportedParameters(const CDTMParameterDocument& document) const try {
  const XmlDocument& xml = document.GetDocument();
  if (!CXMLUtilities::NodeExists(xml, u"//ExportedVariables")) return;
  for (const XmlNode& variable : xml.SelectNodes(u"//fdt:DtmVariable")) ReadExportedVariable(variable);
} catch (...) {
  LogCaughtException();
  RethrowCaughtException();
}

void CExportService::ReadExportedVariable(const XmlNode& variable) const {
  Text refusal;
  try {
    if (SetVariableValue(variable, refusal)) return;
  } catch (const CBaseException& failure) {
    refusal = GetText(u"EXPORT_SERVICE_ERROR_SETTING_PARAM") + u" " + failure.GetMessage();
  } catch (...) {
    refusal = GetText(u"EXPORT_SERVICE_ERROR_SETTING_PARAM_UNKNOWN_REASON");
  }
  throw CBaseException::WithDescription(Here(), refusal);
}

bool CExportService::SetVariableValue(const XmlNode& variable, Text& refusal) const {
  const XmlNode access = variable.SelectSingleNode(u"./fdt:StatusInformation/@writeAccess");
  if (access && !CConversions::ToBool(access.Value())) return true;

  const Text name = CXMLUtilities::GetAttributeValue(variable, {}, u"name", true);
  const INameLookup& names = services_.GetNameLookup();
  if (!names.HasName(name)) {
    refusal = GetText(u"EXPORT_SERVICE_UNKNOWN_PARAM") + u" " + name;
    return false;
  }
  CPrimitiveParameter& parameter =
      parameters_.GetVirtualMemory(kOfflineParameters).GetPrimitiveParameter(names.GetIDForName(name));
  const ParameterHandling handling = parameter.GetParameterHandling();
  if (handling != ParameterHandlingWrite && handling != ParameterHandlingBoth) return true;

  const VariableType* type = FindVariableType(parameter.GetValueType());
  if (!type) throw CBaseException(Here(), 551, GetValueTypeName(parameter.GetValueType()));
  const Text value = CXMLUtilities::GetAttributeValue(
      variable, Text(u"./fdt:Value/fdt:Variant/") + type->place.elements, type->place.attribute, true);
  if (parameter.SetFromEngineeringValue(value, refusal)) return true;
  services_.GetLogger().Log(Error, type->place.error, refusal);
  return false;
}
