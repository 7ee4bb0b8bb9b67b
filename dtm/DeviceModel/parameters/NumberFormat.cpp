/*
 * Writes numbers as text by a printf-like template. The constructor turns the template into small
 * letters and finds its conversion letter once; both format methods then go by that letter to pass
 * the value on as a double or as an integer.
 */
#include "dtm/DeviceModel/parameters/NumberFormat.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "dtm/foundation/StringUtilities.h"
#include "platform/text/Format.h"

namespace {

// A doubled percent sign is plain text and is passed over: "100%% %d" gives d. Without a
// placeholder the result is 0.
char16_t FindConversion(std::u16string_view format) {
  for (auto at = format.find(u'%'); at != format.npos; at = format.find(u'%', at + 1)) {
    at = format.find_first_not_of(u"-+ #0123456789.hl", at + 1);
    if (at == format.npos) break;
    if (format[at] != u'%') return format[at];
  }
  return 0;
}

Text FormatWhole(std::u16string_view format, double value) {
  constexpr double kMost = 9e18;
  // NaN becomes 0, and the clamp keeps the cast within 64 bits, beyond which its result is
  // undefined.
  const auto whole = std::isnan(value) ? 0 : static_cast<std::int64_t>(std::clamp(value, -kMost, kMost));
  // Narrow numbers go in narrow, so that a negative one shows 32 bits where the template wants it unsigned.
  const auto narrow = static_cast<std::int32_t>(whole);
  return narrow == whole ? Format(format, narrow) : Format(format, whole);
}

Text FormatDefaultFloatingValue(double value) {
  if (std::fabs(value) > 1e9) return Format(u"%G", value);
  const Text text = Format(u"%.2f", value);
  // A value such as -0.004 rounds to a zero that still has its sign.
  return text == u"-0.00" ? Text(u"0.00") : text;
}

bool IsReal(char16_t conversion) { return conversion == u'f' || conversion == u'e' || conversion == u'g'; }

}  // namespace

CNumberFormat::CNumberFormat(const Text& format)
    : text_(CStringUtilities::ToLower(format)), conversion_(FindConversion(text_)) {}

Text CNumberFormat::FormatIntegerValue(double value) const {
  if (text_.empty()) return FormatWhole(u"%d", value);
  return IsReal(conversion_) ? Format(text_, value) : FormatWhole(text_, value);
}

Text CNumberFormat::FormatFloatingValue(double value) const {
  // A g template counts as none here: 0.5 shows as 0.50.
  if (text_.empty() || conversion_ == u'g') return FormatDefaultFloatingValue(value);
  return IsReal(conversion_) ? Format(text_, value) : FormatWhole(text_, value);
}
