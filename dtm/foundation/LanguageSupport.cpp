#include "dtm/foundation/LanguageSupport.h"

#include <cerrno>
#include <fstream>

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

std::string ReadFile(const Text& path) {
  errno = 0;
  std::ifstream file(NativePath(path), std::ios::binary | std::ios::ate);
  const std::streamoff size = file ? std::streamoff{file.tellg()} : -1;
  if (size < 0) throw CBaseException(Here(), static_cast<std::uint16_t>(errno));
  if (size > UINT32_MAX) throw CBaseException(Here(), 515);
  std::string bytes(static_cast<std::size_t>(size), '\0');
  file.seekg(0);
  if (!file.read(bytes.data(), size)) throw CBaseException(Here(), static_cast<std::uint16_t>(errno));
  return bytes;
}

}  // namespace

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
  const XmlDocument document = CXMLLoader().LoadFromFile(path);
  Take(ReadTexts(document, languageId), path, languageId, keepExisting);
}

void CLanguageSupport::SetLanguageFromString(const Text& xml, const Text& languageId, bool keepExisting) {
  const XmlDocument document = CXMLLoader().LoadFromString(xml);
  Take(ReadTexts(document, languageId), {}, languageId, keepExisting);
}

void CLanguageSupport::SetLanguageFromBinaryFile(const Text& path, bool keepExisting) {
  {
    const CAutoLock lock(lock_);
    if (path == file_) return;
  }
  const std::string file = ReadFile(path);
  std::string_view left = file;
  std::uint32_t languageId = 0;
  Texts texts;
  const bool hasLanguage = left.size() > 4 && TakeNumber(left, languageId);
  Text key, text;
  while (hasLanguage && TakeText(left, key) && TakeText(left, text)) texts[key] = text;
  Take(std::move(texts), path, hasLanguage ? CConversions::ToString(languageId) : Text(), keepExisting);
}

CLanguageSupport::Texts CLanguageSupport::ReadTexts(const XmlDocument& document, const Text& languageId) {
  Text code;
  for (const XmlNode& language : document.SelectNodes(u"//languages/language")) {
    if (language.GetAttribute(u"lcid") == languageId) {
      code = language.GetAttribute(u"code");
      break;
    }
  }
  if (code.empty()) throw CBaseException(Here(), 520, languageId);

  Texts texts;
  for (const XmlNode& locale : document.SelectNodes(u"//locale")) {
    if (locale.GetAttribute(u"code") != code) continue;
    const Text key = locale.ParentNode().GetAttribute(u"key");
    if (!key.empty()) texts[key] = locale.InnerText();
  }
  return texts;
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
