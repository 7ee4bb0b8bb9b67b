#pragma once

#include <unordered_map>

#include "dtm/foundation/Threading.h"
#include "platform/text/Text.h"

/// The display texts of the current language, by text key. Languages are named by their Windows id in decimal ("1033").
class CLanguageSupport {
 public:
  /// The text of the key; a key without one comes back behind the missing-text prefix, so that it can be seen.
  Text GetText(std::u16string_view key) const;
  bool HasText(std::u16string_view key) const;
  void SetText(const Text& key, const Text& text);
  void Clear();
  void SetMissingTextPrefix(const Text& prefix);
  /// "ERROR_TEXT_519"
  static Text GetErrorTextKey(std::uint16_t code);
  /// Empty before the first language is loaded.
  Text GetLanguage() const;

  /// Reads the texts of one language from a file that holds several. With keepExisting, older texts stay for the keys
  /// that it lacks. Does nothing when that file and language were loaded last. A language that the file does not list
  /// raises code 520, a file that is no document 526; the texts then stay as they are.
  void SetLanguageFromFile(const Text& path, const Text& languageId, bool keepExisting);
  void SetLanguageFromString(const Text& xml, const Text& languageId, bool keepExisting);
  /// The same for a file of one language in the short form. A file that cannot be opened raises the system's error
  /// number.
  void SetLanguageFromBinaryFile(const Text& path, bool keepExisting);

 private:
  /// Lets a text be looked up without making a Text of the key.
  struct KeyHash {
    using is_transparent = void;
    std::size_t operator()(std::u16string_view key) const { return std::hash<std::u16string_view>()(key); }
  };
  using Texts = std::unordered_map<Text, Text, KeyHash, std::equal_to<>>;

  class Reader;
  void Take(Texts texts, const Text& path, const Text& languageId, bool keepExisting);

  mutable Threading::CCriticalSection lock_;  // for all that follows; never held while a file is read
  Texts texts_;
  Text file_;
  Text language_;
  Text missingTextPrefix_ = u"##";
};

CLanguageSupport& GetLanguageSupport();

/// The text of a key in the current language.
Text GetText(std::u16string_view key);
/// The same, with the first "{0}" replaced by the argument.
Text GetTextWithArgument(std::u16string_view key, const Text& argument);
