#pragma once

#include <mutex>
#include <unordered_map>

#include "platform/text/Text.h"

/// The display texts of the current language, by text key.
class CLanguageSupport {
 public:
  /// The text of the key; a key without one comes back behind the missing-text prefix, so that it can be seen.
  Text GetText(const Text& key) const;
  bool HasText(const Text& key) const;
  void SetText(const Text& key, const Text& text);
  void Clear();
  void SetMissingTextPrefix(const Text& prefix);
  /// "ERROR_TEXT_519"
  static Text GetErrorTextKey(std::uint16_t code);

 private:
  mutable std::recursive_mutex lock_;
  std::unordered_map<Text, Text> texts_;
  Text missingTextPrefix_ = u"##";
};

CLanguageSupport& GetLanguageSupport();

/// The text of a key in the current language.
Text GetText(const Text& key);
/// The same, with the first "{0}" replaced by the argument.
Text GetTextWithArgument(const Text& key, const Text& argument);
