#include "dtm/foundation/LanguageSupport.h"

#include <cerrno>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"
#include "dtm/foundation/XMLLoader.h"
#include "platform/text/Format.h"
#include "platform/text/Paths.h"

namespace {

/// Takes a number from the front of the bytes; false when too few are left.
bool TakeNumber(std::string_view& bytes, std::uint32_t& number) {
  if (bytes.size() < 4) return false;
  number = 0;
  for (int i = 3; i >= 0; --i) number = number << 8 | static_cast<std::uint8_t>(bytes[i]);
  bytes.remove_prefix(4);
  return true;
}

/// Takes a text: the number of its UTF-16 units, the units, and a closing zero.
bool TakeText(std::string_view& bytes, Text& text) {
  std::uint32_t count = 0;
  if (!TakeNumber(bytes, count) || bytes.size() / 2 <= count) return false;
  text = Text::FromUtf16Le(bytes.substr(0, std::size_t{count} * 2));
  bytes.remove_prefix((std::size_t{count} + 1) * 2);
  return true;
}

}  // namespace

/// Collects the texts of one language from the elements of a document. The list of the languages may come last.
class CLanguageSupport::Reader {
 public:
  explicit Reader(const Text& languageId) : languageId_(languageId) {}

  void operator()(const XmlNode& element) {
    const XmlNode parent = element.ParentNode();
    const Text name = element.Name();
    if (name == u"locale") {
      locales_.push_back({parent.GetAttribute(u"key"), element.GetAttribute(u"code"), element.InnerText()});
      lastHolder_ = parent;
    } else if (name == u"language" && parent.Name() == u"languages") {
      if (!code_ && element.GetAttribute(u"lcid") == languageId_) code_ = element.GetAttribute(u"code");
    } else if (std::exchange(lastHolder_, {}) == element) {
      parent.RemoveChild(element);  // its texts have been taken
    }
  }

  Texts TakeTexts() {
    if (!code_ || code_->empty()) throw CBaseException(Here(), 520, languageId_);
    Texts texts(locales_.size());
    for (auto& [key, code, text] : locales_) {
      if (code == *code_ && !key.empty()) texts[std::move(key)] = std::move(text);
    }
    return texts;
  }

 private:
  struct Locale {
    Text key, code, text;
  };
  const Text languageId_;
  std::optional<Text> code_;
  std::vector<Locale> locales_;
  XmlNode lastHolder_;  ///< of the last text
};

Text CLanguageSupport::GetText(std::u16string_view key) const {
  const CAutoLock lock(lock_);
  const auto text = texts_.find(key);
  return text != texts_.end() ? text->second : missingTextPrefix_ + key;
}

bool CLanguageSupport::HasText(std::u16string_view key) const {
  const CAutoLock lock(lock_);
  return texts_.contains(key);
}

void CLanguageSupport::SetText(const Text& key, const Text& text) {
  const CAutoLock lock(lock_);
  texts_[key] = text;
}

void CLanguageSupport::Clear() {
  const CAutoLock lock(lock_);
  texts_.clear();
  file_ = {};
  language_ = {};
}

void CLanguageSupport::SetMissingTextPrefix(const Text& prefix) {
  const CAutoLock lock(lock_);
  missingTextPrefix_ = prefix;
}

Text CLanguageSupport::GetErrorTextKey(std::uint16_t code) { return Format(u"ERROR_TEXT_%u", code); }

Text CLanguageSupport::GetLanguage() const {
  const CAutoLock lock(lock_);
  return language_;
}

void CLanguageSupport::SetLanguageFromFile(const Text& path, const Text& languageId, bool keepExisting) {
  {
    const CAutoLock lock(lock_);
    if (path == file_ && languageId == language_) return;
  }
  Reader reader(languageId);
  CXMLLoader().VisitFile(path, std::ref(reader));
  Take(reader.TakeTexts(), path, languageId, keepExisting);
}

void CLanguageSupport::SetLanguageFromString(const Text& xml, const Text& languageId, bool keepExisting) {
  Reader reader(languageId);
  CXMLLoader().VisitString(xml, std::ref(reader));
  Take(reader.TakeTexts(), {}, languageId, keepExisting);
}

void CLanguageSupport::SetLanguageFromBinaryFile(const Text& path, bool keepExisting) {
  {
    const CAutoLock lock(lock_);
    if (path == file_) return;
  }
  std::error_code unknown;
  if (std::filesystem::file_size(NativePath(path), unknown) > UINT32_MAX && !unknown) throw CBaseException(Here(), 515);
  const std::optional<std::string> file = ReadWholeFile(path);
  if (!file) throw CBaseException(Here(), static_cast<std::uint16_t>(errno));
  std::string_view left = *file;
  std::uint32_t languageId = 0;
  Texts texts;
  const bool hasLanguage = left.size() > 4 && TakeNumber(left, languageId);
  Text key, text;
  while (hasLanguage && TakeText(left, key) && TakeText(left, text)) texts[key] = text;
  Take(std::move(texts), path, hasLanguage ? CConversions::ToString(languageId) : Text(), keepExisting);
}

void CLanguageSupport::Take(Texts texts, const Text& path, const Text& languageId, bool keepExisting) {
  const CAutoLock lock(lock_);
  if (!keepExisting) Clear();
  texts.merge(texts_);  // what is there already stays: the new texts
  texts_ = std::move(texts);
  file_ = path;
  if (!languageId.empty()) language_ = languageId;
}

CLanguageSupport& GetLanguageSupport() {
  static CLanguageSupport instance;
  return instance;
}

Text GetText(std::u16string_view key) { return GetLanguageSupport().GetText(key); }

Text GetTextWithArgument(std::u16string_view key, const Text& argument) {
  return CStringUtilities::Replace(GetText(key), u"{0}", argument);
}
