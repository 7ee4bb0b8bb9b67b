/*
 * Reads the control data of strings, bit sets, dates, times and value arrays into typed members.
 * Each constructor calls Fill in its own body, so that the virtual Read already reaches the
 * override where there is one; a later Refresh takes the same path. The overrides run the base
 * first, because the value and its type come from there. The two list readers search with //,
 * which covers the whole document, so the text must describe one parameter alone.
 */
#include "ui/framework/controls/descriptors/OtherParameterDescriptors.h"

#include <algorithm>
#include <cstdlib>

#include "dtm/foundation/Conversions.h"
#include "platform/text/Format.h"

CStringParameterDescriptor::CStringParameterDescriptor(std::int32_t application, std::uint32_t parameterId,
                                                       IParameterAccess* access, const Text& controlData)
    : CParameterDescriptor(parameterId, access) {
  Fill(application, controlData);
}

CBitEnumParameterDescriptor::CBitEnumParameterDescriptor(std::int32_t application, std::uint32_t parameterId,
                                                         IParameterAccess* access, const Text& controlData)
    : CParameterDescriptor(parameterId, access) {
  Fill(application, controlData);
}

const CBitEnumerator* CBitEnumParameterDescriptor::FindBit(std::uint32_t mask) const {
  // Searched from the back: with masks 1, 2, 2 a search for 2 finds the third entry. Masks must be
  // equal, so 3 finds nothing there. The pointer lasts until the next Read clears the list.
  const auto found = std::ranges::find(bits_.rbegin(), bits_.rend(), mask, &CBitEnumerator::mask);
  return found != bits_.rend() ? &*found : nullptr;
}

void CBitEnumParameterDescriptor::Read(const XmlNode& data) {
  CParameterDescriptor::Read(data);
  // Cleared before the search, so control data without a list leave no bits from an earlier
  // reading.
  bits_.clear();
  const XmlNode list = data.SelectSingleNode(u"//BitEnumeratorList");
  if (!list) return;
  for (const XmlNode& bit : list.SelectNodes(u"BitEnumerator")) {
    const std::uint32_t value = CConversions::ToUnsignedLong(bit.GetAttribute(u"value"));
    bits_.push_back({bit.GetAttribute(u"label"), bit.GetAttribute(u"tooltip"), value});
  }
}

CDateOrTimeParameterDescriptor::CDateOrTimeParameterDescriptor(std::int32_t application, std::uint32_t parameterId,
                                                               IParameterAccess* access, const Text& controlData)
    : CParameterDescriptor(parameterId, access) {
  Fill(application, controlData);
}

void CDateOrTimeParameterDescriptor::Read(const XmlNode& data) {
  CParameterDescriptor::Read(data);
  // This is the type just read, not the one the object was created for. Any type not listed leaves
  // the parts alone.
  switch (GetValueType()) {
    case ValueTypeCode::kDate:
      return ParseDate();
    case ValueTypeCode::kTime:
    case ValueTypeCode::kFFDuration:
      return ParseMillisecondsAndDays();
    case ValueTypeCode::kFFTimeValue:
      return ParseTimeValue();
    case ValueTypeCode::kFFDateAndTime:
      return ParseFFDateTime();
  }
}

namespace {

// Narrows the scanned numbers to the smaller fields without a range check: month 13 is stored as
// 13.
void SetDate(DateAndTimeParts& parts, std::int32_t year, std::int32_t month, std::int32_t day) {
  parts.year = static_cast<std::uint16_t>(year);
  parts.month = static_cast<std::uint8_t>(month);
  parts.day = static_cast<std::uint8_t>(day);
}

}  // namespace

void CDateOrTimeParameterDescriptor::ParseDate() {
  std::int32_t year, month, day;
  // Scanned into locals, because the date fields are narrower than the integers Scan fills. They
  // are used only when all three were read: 2024-03-15 is taken, while 2024-03 yields two and
  // changes nothing.
  if (Scan(GetValue(), u"%04d-%02d-%02d", {&year, &month, &day}) == 3) SetDate(parts_, year, month, day);
}

void CDateOrTimeParameterDescriptor::ParseMillisecondsAndDays() {
  // Scan writes into a copy, since a text such as 500 fills the milliseconds before the days are
  // found missing. 43200000-2 becomes 43200000 milliseconds and 2 days.
  DateAndTimeParts read = parts_;
  if (Scan(GetValue(), u"%d-%d", {&read.milliseconds, &read.days}) == 2) parts_ = read;
}

void CDateOrTimeParameterDescriptor::ParseTimeValue() {
  parts_.timeValue = std::strtoll(GetValue().ToUtf8().c_str(), nullptr, 10);
}

void CDateOrTimeParameterDescriptor::ParseFFDateTime() {
  DateAndTimeParts read = parts_;
  std::int32_t year, month, day;
  // 2024-03-15 08:30:05.250 5 1 yields all nine numbers, ending with 250 milliseconds, day of week
  // 5 and summer time 1. With fewer, the partly filled copy is dropped.
  if (Scan(GetValue(), u"%04d-%02d-%02d %02d:%02d:%02d.%03d %01d %01d",
           {&year, &month, &day, &read.hour, &read.minute, &read.second, &read.milliseconds, &read.dayOfWeek,
            &read.summerTime}) != 9) {
    return;
  }
  SetDate(read, year, month, day);
  parts_ = read;
}

std::unique_ptr<CDateOrTimeParameterDescriptor> CreateDateOrTimeDescriptor(std::int32_t application,
                                                                           std::uint32_t parameterId,
                                                                           IParameterAccess* access,
                                                                           const Text& controlData) {
  const XmlNode data = CParameterDescriptor::FindControlData(controlData);
  // The text is parsed here to choose the class, and again by the constructor. The class then
  // stays, even if a Refresh brings another type.
  switch (data ? CParameterDescriptor::ParseValueType(data) : ValueTypeCode::kUnknown) {
    case ValueTypeCode::kDate:
      return std::make_unique<CDateParameterDescriptor>(application, parameterId, access, controlData);
    case ValueTypeCode::kTime:
      return std::make_unique<CTimeParameterDescriptor>(application, parameterId, access, controlData);
    case ValueTypeCode::kFFTimeValue:
      return std::make_unique<CFFTimeValueParameterDescriptor>(application, parameterId, access, controlData);
    case ValueTypeCode::kFFDateAndTime:
      return std::make_unique<CFFDateTimeParameterDescriptor>(application, parameterId, access, controlData);
    case ValueTypeCode::kFFDuration:
      return std::make_unique<CFFDurationParameterDescriptor>(application, parameterId, access, controlData);
    default:
      return nullptr;
  }
}

CFFValueArrayParameterDescriptor::CFFValueArrayParameterDescriptor(std::int32_t application, std::uint32_t parameterId,
                                                                   IParameterAccess* access, const Text& controlData)
    : CParameterDescriptor(parameterId, access) {
  Fill(application, controlData);
}

void CFFValueArrayParameterDescriptor::Read(const XmlNode& data) {
  CParameterDescriptor::Read(data);
  elements_.clear();
  const XmlNode array = data.SelectSingleNode(u"//FFValueArray");
  if (!array) return;
  elementType_ = array.GetAttribute(u"elementType");
  elementValueType_ = array.GetAttribute(u"valueType");
  for (const XmlNode& element : array.SelectNodes(u"ArrayElement")) {
    // Nothing is converted, so an odd index or value cannot raise and cut the list short.
    elements_.push_back(
        {element.GetAttribute(u"index"), element.GetAttribute(u"value"), element.GetAttribute(u"description")});
  }
}
