#include "dtm/DeviceModel/ui/ParameterDescriptionBuilder.h"

#include <ctime>

#include "dtm/DeviceModel/parameters/EnumParameter.h"
#include "dtm/DeviceModel/parameters/FFValueArray.h"
#include "dtm/DeviceModel/parameters/ImageParameter.h"
#include "dtm/DeviceModel/parameters/NumericParameter.h"
#include "dtm/DeviceModel/parameters/StringParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/xml/TextWriter.h"

namespace {

Text ToText(std::size_t number) { return CConversions::ToString(static_cast<std::uint32_t>(number)); }
const char16_t* FlagToText(bool flag) { return flag ? u"1" : u"0"; }

const char16_t* GetHandlingName(ParameterHandling handling) {
  switch (handling) {
    case ParameterHandlingRead:
      return u"ParameterHandlingRead";
    case ParameterHandlingWrite:
      return u"ParameterHandlingWrite";
    case ParameterHandlingBoth:
      return u"ParameterHandlingBoth";
    default:
      return u"ParameterHandlingNone";
  }
}

/// The status that a set bit means.
const char16_t* GetCategoryName(int category) {
  constexpr const char16_t* kNames[] = {
      u"ok",     u"warning", u"error", u"normal", u"maintenance_required", u"out_of_specification", u"function_check",
      u"failure"};
  return category > 0 && category < static_cast<int>(std::size(kNames)) ? kNames[category] : kNames[0];
}

void AddNumericDescription(XmlTextWriter& data, const CNumericParameter& parameter) {
  data.Attribute(u"min", parameter.GetMinimumText()).Attribute(u"max", parameter.GetMaximumText());
  const Text& own = parameter.GetOptions().editFormat;
  const Text format = own.empty() ? parameter.GetDisplayFormat() : own;
  if (!format.empty()) data.Attribute(u"editFormat", format);
}

void AddStringDescription(XmlTextWriter& data, const CStringParameter& parameter) {
  const std::size_t charactersPerUnit = parameter.GetValueType() == EOctetString ? 2 : 1;
  data.Attribute(u"stringLength", ToText(parameter.GetLength() * charactersPerUnit));
}

void AddEnumDescription(XmlTextWriter& data, const CEnumParameter& parameter) {
  data.Attribute(u"selectedIndex", ToText(parameter.GetCurrentValueIndex())).BeginElement(u"ChoiceCollection");
  for (const CPossibleEnumValue& value : parameter.GetOptions().possibleValues) {
    data.BeginElement(u"Choice")
        .Attribute(u"caption", GetText(value.descriptionKey))
        .Attribute(u"tag", ToText(value.value))
        .EndElement();
  }
  data.EndElement();
}

void AddBitEnumDescription(XmlTextWriter& data, const CBitEnumParameter& parameter) {
  data.BeginElement(u"BitEnumeratorList");
  for (const CPossibleEnumValue& bit : parameter.GetOptions().possibleValues) {
    data.BeginElement(u"BitEnumerator")
        .Attribute(u"label", GetText(bit.descriptionKey))
        .Attribute(u"value", ToText(bit.value))
        .Attribute(u"tooltip", bit.helpKey.empty() ? Text() : GetText(bit.helpKey))
        .Attribute(u"status", GetCategoryName(bit.category))
        .EndElement();
  }
  data.EndElement();
}

void AddValueArrayDescription(XmlTextWriter& data, const CFFValueArray& array) {
  const CPrimitiveParameter& element = array.GetVirtualMemory().GetPrimitiveParameter(array.GetElementId());
  data.BeginElement(u"FFValueArray")
      .Attribute(u"elementType", GetParameterTypeName(element.GetParameterType()))
      .Attribute(u"valueType", GetValueTypeName(element.GetValueType()));
  for (std::size_t i = 0; i < array.GetElementCount(); ++i) {
    data.BeginElement(u"ArrayElement")
        .Attribute(u"index", ToText(i))
        .Attribute(u"value", array.GetElementAsHex(i))
        .Attribute(u"description", array.GetElementDescription(i))
        .EndElement();
  }
  data.EndElement();
}

void AddValueDescription(XmlTextWriter& data, const CPrimitiveParameter& parameter, const CParameterState& state) {
  data.Attribute(u"parameterID", ToText(parameter.GetParameterId()));
  if (!parameter.GetHelp().empty()) data.Attribute(u"tooltip", GetText(parameter.GetHelp()));
  if (parameter.IsDynamic() && parameter.GetVirtualMemory().IsOnline()) data.Attribute(u"refreshing", u"1");
  if (state.invalid) data.Attribute(u"semanticError", state.invalidText);
  data.Attribute(u"handling", GetHandlingName(parameter.GetParameterHandling()))
      .Attribute(u"visible", FlagToText(parameter.GetOptions().visible))
      .Attribute(u"valueType", GetValueTypeName(parameter.GetValueType()));
  switch (CParameterDescriptionBuilder::GetDescriptionKind(parameter)) {
    case kNumericDescription:
      return AddNumericDescription(data, static_cast<const CNumericParameter&>(parameter));
    case kStringDescription:
      return AddStringDescription(data, static_cast<const CStringParameter&>(parameter));
    case kEnumDescription:
      return AddEnumDescription(data, static_cast<const CEnumParameter&>(parameter));
    case kBitEnumDescription:
      return AddBitEnumDescription(data, static_cast<const CBitEnumParameter&>(parameter));
    case kValueArrayDescription:
      return AddValueArrayDescription(data, static_cast<const CFFValueArray&>(parameter));
    default:
      return;
  }
}

}  // namespace

Text CParameterDescriptionBuilder::GetParameterDescription(const CVirtualMemory& store, ParameterId id,
                                                           bool enabled) const {
  try {
    if (const CParameterBase* parameter = store.FindParameter(id)) return Describe(*parameter, enabled);
  } catch (...) {
    LogCaughtException();
  }
  return u"<ControlData />";
}

Text CParameterDescriptionBuilder::Describe(const CParameterBase& parameter, bool enabled) const {
  const auto* value = dynamic_cast<const CPrimitiveParameter*>(&parameter);
  const auto* image = dynamic_cast<const CImageParameter*>(&parameter);
  const CParameterState state = EvaluateParameterState(parameter);
  const bool readOnly = value && value->GetParameterHandling() == ParameterHandlingRead;
  const bool writeOnly = value && value->GetParameterHandling() == ParameterHandlingWrite;
  XmlTextWriter data;
  data.BeginElement(u"ControlData")
      .Attribute(u"tag", value || image ? ToText(parameter.GetParameterId()) : Text())
      .Attribute(u"name", value ? value->GetName() : Text())
      .Attribute(u"label", value ? GetText(value->GetLabel()) : Text())
      .Attribute(u"value", value && !writeOnly ? value->GetEngineeringValue() : Text())
      .Attribute(u"unit", value ? value->GetUnitText() : Text())
      .Attribute(u"dynamic", u"0")
      .Attribute(u"available", FlagToText(state.available))
      .Attribute(u"enabled", FlagToText(enabled && !readOnly))
      .Attribute(u"modified", FlagToText(state.modified));
  if (value) AddValueDescription(data, *value, state);
  if (image) data.Attribute(u"imagePath", MakeAbsolutePath(GetText(image->GetImagePath())));
  return data.EndElement().GetXml();
}

ParameterDescriptionKind CParameterDescriptionBuilder::GetDescriptionKind(const CParameterBase& parameter) {
  const EParameterType type = parameter.GetParameterType();
  if (type != EPrimitive) return type > EReferenceStruct ? kPlainDescription : kNoDescription;
  const ValueType& valueType = static_cast<const CPrimitiveParameter&>(parameter).GetValueWrapper().GetType();
  switch (valueType.family) {
    case EValueFamily::Numeric:
      return kNumericDescription;
    case EValueFamily::String:
      return kStringDescription;
    case EValueFamily::Enum:
      return kEnumDescription;
    case EValueFamily::BitEnum:
      return kBitEnumDescription;
    case EValueFamily::Time:
      return kTimeDescription;
    default:
      return valueType.code == EFFValueArray ? kValueArrayDescription : kPlainDescription;
  }
}

CParameterState CParameterDescriptionBuilder::EvaluateParameterState(const CParameterBase& parameter) const {
  const bool online = parameter.GetVirtualMemory().IsOnline();
  CParameterState state;
  const auto* value = dynamic_cast<const CPrimitiveParameter*>(&parameter);
  if (!value) return state;
  if (online && parameter.IsReadable()) {
    state.available = std::time(nullptr) - parameter.GetTimeStamp() <= std::int64_t{maximumValueAge_};
  }
  if (!value->GetOptions().visible) return state;
  if (online && !value->IsValueValid()) state.available = false;
  if (value->GetParameterHandling() == ParameterHandlingWrite) state.available = true;
  state.invalid = !value->CheckValidity(state.invalidText);
  state.modified = !value->GetValueWrapper().IsUnmodified();
  return state;
}
