#include "dtm/foundation/LanguageSupport.h"

#include "dtm/foundation/StringUtilities.h"
#include "platform/text/Format.h"

Text CLanguageSupport::GetText(const Text& key) const {
  const std::lock_guard guard(lock_);
  const auto text = texts_.find(key);
  return text != texts_.end() ? text->second : missingTextPrefix_ + key;
}

bool CLanguageSupport::HasText(const Text& key) const {
  const std::lock_guard guard(lock_);
  return texts_.contains(key);
}

void CLanguageSupport::SetText(const Text& key, const Text& text) {
  const std::lock_guard guard(lock_);
  texts_[key] = text;
}

void CLanguageSupport::Clear() {
  const std::lock_guard guard(lock_);
  texts_.clear();
}

void CLanguageSupport::SetMissingTextPrefix(const Text& prefix) {
  const std::lock_guard guard(lock_);
  missingTextPrefix_ = prefix;
}

Text CLanguageSupport::GetErrorTextKey(std::uint16_t code) { return Format(u"ERROR_TEXT_%u", code); }

CLanguageSupport& GetLanguageSupport() {
  static CLanguageSupport instance;
  return instance;
}

Text GetText(const Text& key) { return GetLanguageSupport().GetText(key); }

Text GetTextWithArgument(const Text& key, const Text& argument) {
  return CStringUtilities::Replace(GetText(key), u"{0}", argument);
}
