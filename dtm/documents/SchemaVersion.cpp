/*
 * Splits a version text into its four numeric parts.
 */
#include "dtm/documents/SchemaVersion.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"

void SchemaVersion::Parse(const Text& text) {
  if (!CStringUtilities::Contains(text, u".")) throw CBaseException(Here(), 573);
  major = CConversions::ToUnsignedLong(CStringUtilities::GetTextBeforeFirstOf(text, u"."));
  const Text digits = CStringUtilities::GetTextAfterLastOf(text, u".");
  std::uint32_t* const parts[] = {&minor, &release, &build};
  for (std::size_t i = 0; i < std::size(parts) && i < digits.size(); ++i) {
    *parts[i] = digits[i] >= u'0' && digits[i] <= u'9' ? digits[i] - u'0' : 0;
  }
}
