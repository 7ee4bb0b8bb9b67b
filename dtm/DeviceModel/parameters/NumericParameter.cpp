/*
 * Converts between the raw number in the store and the engineering value that the user sees, and
 * judges whether the number is allowed. Typed text and the default value both go through
 * SetEngineeringValue, which undoes the scaling, stores what the type can hold and then tests the
 * ranges. CheckValidity later judges the stored raw value again, together with the memory of a
 * text that was no number.
 */
#include "dtm/DeviceModel/parameters/NumericParameter.h"

#include <algorithm>
#include <cmath>

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

CNumericParameter::CNumericParameter(ParameterId id, Text name, CVirtualMemory& store, EValueType type)
    : CPrimitiveParameter(id, std::move(name), store, type) {}

Text CNumericParameter::GetEngineeringValue() const {
  // With factor 0.1 and offset 5, raw 15 shows as 2; SetEngineeringValue goes back by 2 / 0.1 - 5
  // = 15.
  const double value = GetOptions().scalingFactor * (GetValueWrapper().GetDouble() + GetOptions().offset);
  if (GetType().IsReal()) {
    if (std::isnan(value)) return u"-/-";
    // The test follows the scaling, so a negative factor turns plus infinity into "<<<".
    if (std::isinf(value)) return value > 0 ? u">>>" : u"<<<";
  }
  return FormatEngineeringValue(value);
}

bool CNumericParameter::SetFromEngineeringValue(const Text& text, Text& message) {
  double value;
  try {
    value = CConversions::ToDouble(text);
  } catch (...) {
    message = GetText(u"EDMERROR_INVALID_NUMBER_FORMAT");
    // The store still holds the previous number, which may well be valid; without this mark
    // CheckValidity would accept it in place of the typed text.
    RefuseText();
    return false;
  }
  return SetEngineeringValue(value, message);
}

// Without a default the engineering value is 0, which need not be raw 0: an offset of -5 makes it
// raw 5. A failure is not reported.
void CNumericParameter::ApplyDefaultValue() {
  Text ignored;
  SetEngineeringValue(GetOptions().defaultValue.value_or(0), ignored);
}

bool CNumericParameter::SetEngineeringValue(double value, Text& message) {
  ForgetRefusedText();
  const double raw = value / GetOptions().scalingFactor - GetOptions().offset;
  if (GetType().Holds(raw)) {
    GetValueWrapper().SetDouble(raw);
    if (IsInRange(raw)) return true;
  }
  message = GetOutOfRangeText();
  return false;
}

bool CNumericParameter::CheckValidity(Text& message) const {
  if (IsTextRefused()) {
    message = GetText(u"EDMERROR_INVALID_NUMBER_FORMAT");
    return false;
  }
  const double raw = GetValueWrapper().GetDouble();
  if (!GetType().Holds(raw) || !IsInRange(raw)) {
    // A measured NaN or infinity gets a text of its own instead of the allowed limits.
    message = IsMeasured() && !std::isfinite(raw) ? GetText(u"MEASURED_VALUE_IS_NO_NUMBER") : GetOutOfRangeText();
    return false;
  }
  // The linked check comes last, so it sees only values that type and ranges allow.
  return CPrimitiveParameter::CheckValidity(message);
}

bool CNumericParameter::IsInRange(double raw) const {
  // Undoing the scaling can miss a bound by a hair: 0.3 / 0.1 gives 2.9999999999999996, which a
  // minimum of 3 must still accept.
  constexpr double kTolerance = 1e-05;
  const auto& ranges = GetOptions().ranges;
  return ranges.empty() || std::ranges::any_of(ranges, [raw](const CNumericRange& range) {
           return raw >= range.minimum - kTolerance && raw <= range.maximum + kTolerance;
         });
}

// The bounds must match exactly. A parameter without ranges gives false, although it allows the
// whole type.
bool CNumericParameter::HasTypeRange() const {
  const auto& ranges = GetOptions().ranges;
  return ranges.size() == 1 && ranges.front() == CNumericRange{GetType().minimum, GetType().maximum};
}

Text CNumericParameter::GetDisplayFormat() const {
  const CNumberFormat& own = GetOptions().displayFormat;
  return own.empty() ? Text(GetType().displayFormat) : own.GetText();
}

Text CNumericParameter::FormatEngineeringValue(double value) const {
  const CNumberFormat& format = GetOptions().displayFormat;
  return GetType().IsReal() ? format.FormatFloatingValue(value) : format.FormatIntegerValue(value);
}

Text CNumericParameter::GetBoundText(std::size_t range, bool upper) const {
  const auto& ranges = GetOptions().ranges;
  if (range < ranges.size()) {
    const double bound = upper ? ranges[range].maximum : ranges[range].minimum;
    if (std::fabs(bound) != DBL_MAX) return FormatEngineeringValue(GetOptions().scalingFactor * bound);
  }
  return CConversions::ToString(upper ? GetType().maximum : GetType().minimum);
}

Text CNumericParameter::GetOutOfRangeText() const {
  // Only the first range is named, narrowed to the type's limits; without ranges the open default
  // leaves just those limits.
  const CNumericRange range = GetOptions().ranges.empty() ? CNumericRange() : GetOptions().ranges.front();
  const double scale = GetOptions().scalingFactor;
  const double minimum = scale * std::max(range.minimum, GetType().minimum);
  const double maximum = scale * std::min(range.maximum, GetType().maximum);
  if (IsMeasured()) return Format(GetText(u"MEASURED_VALUE_OUT_OF_RANGE"), minimum, maximum);
  return FormatOutOfRangeText(minimum, maximum);
}
