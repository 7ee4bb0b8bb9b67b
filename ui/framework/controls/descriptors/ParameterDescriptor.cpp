/*
 * Fetches and parses what all parameter descriptors share. Fill and Refresh both lead to Parse,
 * which finds the ControlData element and passes it to the virtual Read; typed descriptors extend
 * Read for their own data. Fill asks the DTM only when its text is empty.
 */
#include "ui/framework/controls/descriptors/ParameterDescriptor.h"

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"
#include "ui/framework/util/GlobalUtilities.h"

std::optional<std::int32_t> ValueTypeFromName(std::u16string_view name) {
  using namespace ValueTypeCode;
  // clang-format off
  static constexpr std::pair<std::u16string_view, std::int32_t> kNames[] = {
      {u"EUInt8", kUInt8}, {u"EUInt16", kUInt16}, {u"EUInt24", kUInt24}, {u"EUInt32", kUInt32},
      {u"EInt8", kInt8}, {u"EInt16", kInt16}, {u"EInt24", kInt24}, {u"EInt32", kInt32},
      {u"EIndex8", kIndex8}, {u"EIndex16", kIndex16}, {u"EIndex24", kIndex24}, {u"EIndex32", kIndex32},
      {u"EFloat", kFloat}, {u"EDouble", kDouble},
      {u"EEnum8", kEnum8}, {u"EEnum16", kEnum16}, {u"EEnum24", kEnum24}, {u"EEnum32", kEnum32},
      {u"EBitEnum8", kBitEnum8}, {u"EBitEnum16", kBitEnum16}, {u"EBitEnum24", kBitEnum24}, {u"EBitEnum32", kBitEnum32},
      {u"EPackedAscii", kPackedAscii}, {u"EAscii", kAscii}, {u"EBitString", kBitString},
      {u"EDate", kDate}, {u"ETime", kTime},
      {u"EFFVisible", kFFVisible}, {u"EFFTimeValue", kFFTimeValue}, {u"EFFDateAndTime", kFFDateAndTime},
      {u"EFFDuration", kFFDuration}, {u"EFFValueArray", kFFValueArray},
      {u"EBoolean", kBoolean},
      {u"EUnknownValueType", kUnknown},
  };
  // clang-format on
  for (const auto& [known, code] : kNames) {
    // EUInt24 gives 12. The listed EUnknownValueType gives 0, while an unlisted name gives
    // nothing, so a caller can tell the two apart.
    if (CStringUtilities::IsEqual(name, known, true)) return code;
  }
  return std::nullopt;
}

// Must be called from the constructor of a typed class: during the base constructor the virtual
// Read would not reach the override.
void CParameterDescriptor::Fill(std::int32_t application, const Text& controlData) {
  controlData.empty() ? Refresh(application) : Parse(controlData);
}

void CParameterDescriptor::Refresh(std::int32_t application) {
  std::int32_t kind = kNoDescription;
  Text controlData;
  // The kind goes unused, for the object cannot change its class. A failing call raises before any
  // member is touched.
  CheckResult(
      access_->GetParameterDescription(application, static_cast<std::int32_t>(parameterId_), &kind, &controlData));
  Parse(controlData);
}

XmlNode CParameterDescriptor::FindControlData(const Text& controlData) {
  const XmlDocument document = CGlobalUtilities::LoadXmlDocument(controlData);
  return document ? document.SelectSingleNode(u"//ControlData") : XmlNode();
}

void CParameterDescriptor::Parse(const Text& controlData) {
  if (const XmlNode data = FindControlData(controlData)) Read(data);
}

void CParameterDescriptor::Read(const XmlNode& data) {
  ParseCommonAttributes(data);
  valueType_ = ParseValueType(data);
}

void CParameterDescriptor::ParseCommonAttributes(const XmlNode& data) {
  label_ = data.GetAttribute(u"label");
  unit_ = data.GetAttribute(u"unit");
  name_ = data.GetAttribute(u"name");
  value_ = data.GetAttribute(u"value");
  tooltip_ = data.GetAttribute(u"tooltip");
  // Only the exact text 0 makes the value unavailable; a missing attribute counts as available.
  available_ = data.GetAttribute(u"available") != u"0";
  // Stands last since it can raise: by then the texts are set, and an enumeration can still show
  // its value. The value type then keeps its former code.
  modified_ = CConversions::ToBool(data.GetAttribute(u"modified"));
}

std::int32_t CParameterDescriptor::ParseValueType(const XmlNode& data) {
  return ValueTypeFromName(data.GetAttribute(u"valueType")).value_or(ValueTypeCode::kUnknown);
}
