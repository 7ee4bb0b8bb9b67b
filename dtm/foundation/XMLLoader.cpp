/*
 * Parses XML, with or without schemas, and keeps the schema cache and the last parse report behind
 * one lock. Strings, files and visits go through Load, which fetches the cache, runs the parse
 * step it is given, applies the namespaces and turns a parse error into code 526. Validate and
 * IsValid build on LoadFromString. Both ways of initializing the cache end in AddSchemas, which
 * extends a copy and then puts it in place, so that a running load keeps the cache it began with.
 */
#include "dtm/foundation/XMLLoader.h"

#include <algorithm>
#include <filesystem>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "platform/text/Format.h"

namespace {

Text Report(const XmlParseError& error) {
  Text report = Format(u"Error #: %x\n Line #: %d\n LinePos #: %d\n Position in File #: %d", error.code, error.line,
                       error.linePosition, error.filePosition);
  if (!error.reason.empty()) report += u"\n Reason in File #: " + error.reason;
  if (!error.sourceText.empty()) report += u"\n Source Text #: " + error.sourceText;
  if (!error.url.empty()) report += u"\n Document URL #: " + error.url;
  return report;
}

Text ValidationFailure(const Text& name, const CBaseException& reason) {
  return u"XML validation at -->" + name + u"<-- failed!\n" + reason.GetMessage();
}

}  // namespace

template <typename Parse>
XmlDocument CXMLLoader::Load(bool validate, const CNamespaceManager& namespaces, Parse parse) {
  // This shared pointer lives through the parse, since the parse step gets only a bare pointer and
  // another thread may replace schemas_ meanwhile.
  const std::shared_ptr<const XmlSchemaCache> schemas = validate ? GetSchemaCache() : nullptr;
  if (validate && !schemas)
    GetLogger().Log(2, {}, Here(), u"XML validation not possible. Schema cache is not available yet!");
  try {
    const XmlDocument document = parse(schemas.get());
    namespaces.Apply(document);
    return document;
  } catch (const XmlParseError& error) {
    const Text report = Report(error);
    // Parsing itself runs without the lock, so loads in other threads are not held up by it.
    const CAutoLock guard(lock_);
    lastParseError_ = report;
    throw CBaseException(Here(), 526, report);
  }
}

XmlDocument CXMLLoader::LoadFromString(const Text& xml, bool validate, const CNamespaceManager& namespaces) {
  return Load(validate, namespaces, [&](const XmlSchemaCache* schemas) { return XmlDocument::Parse(xml, schemas); });
}

XmlDocument CXMLLoader::LoadFromFile(const Text& path, bool validate, const CNamespaceManager& namespaces) {
  return Load(validate, namespaces,
              [&](const XmlSchemaCache* schemas) { return XmlDocument::ParseFile(path, schemas); });
}

void CXMLLoader::VisitString(const Text& xml, const XmlDocument::Visitor& visit) {
  // The document that Load returns is dropped: the caller gets the content through visit alone.
  Load(false, {}, [&](const XmlSchemaCache*) { return XmlDocument::Parse(xml, nullptr, visit); });
}

void CXMLLoader::VisitFile(const Text& path, const XmlDocument::Visitor& visit) {
  Load(false, {}, [&](const XmlSchemaCache*) { return XmlDocument::ParseFile(path, nullptr, visit); });
}

void CXMLLoader::Validate(const Text& name, const Text& xml, bool validate) {
  try {
    LoadFromString(xml, validate);
  } catch (...) {
    // Whatever was raised leaves here as code 526, with its own message after the name.
    throw CBaseException(Here(), 526, ValidationFailure(name, CaughtException()));
  }
}

bool CXMLLoader::IsValid(const Text& name, const Text& xml, bool validate) {
  try {
    LoadFromString(xml, validate);
    return true;
  } catch (...) {
    const CBaseException failure = CaughtException();
    GetLogger().Log(2, {}, Here(), failure.GetErrorText(), ValidationFailure(name, failure));
    return false;
  }
}

Text CXMLLoader::GetLastParseError() const {
  const CAutoLock guard(lock_);
  return lastParseError_;
}

void CXMLLoader::Reset() {
  const CAutoLock guard(lock_);
  lastParseError_ = {};
  schemas_ = nullptr;
}

bool CXMLLoader::InitializeSchemaCache(const Text& directory, const std::vector<Text>& fileNames) {
  std::vector<Text> paths;
  for (const Text& name : fileNames) paths.push_back(CombineFilePath(directory, name));
  return AddSchemas(paths);
}

bool CXMLLoader::InitializeSchemaCacheFromDirectory(const Text& directory, bool recurse) {
  std::vector<Text> paths;
  std::error_code failed;
  std::filesystem::recursive_directory_iterator entry(
      NativePath(directory), std::filesystem::directory_options::skip_permission_denied, failed);
  for (; !failed && entry != std::filesystem::recursive_directory_iterator(); entry.increment(failed)) {
    const std::string name = entry->path().filename();
    // Must come before the increment, which would otherwise enter the folder.
    if (name.starts_with('.') || !recurse) entry.disable_recursion_pending();
    const bool isSchema = CStringUtilities::ToLower(Text::FromUtf8(name)).ends_with(u".xml");
    // The type is tested as well, since a folder may also be named "a.xml".
    if (isSchema && !name.starts_with('.') && entry->is_regular_file(failed))
      paths.push_back(Text::FromUtf8(entry->path().string()));
  }
  // Which of two files of the same name counts must not depend on the file system.
  std::sort(paths.begin(), paths.end());
  return AddSchemas(paths);
}

bool CXMLLoader::AddSchemas(const std::vector<Text>& paths) {
  const CAutoLock guard(lock_);
  lastParseError_ = {};
  // The lock is held from this copy to the exchange below; otherwise two threads adding at once
  // could lose the files of one.
  const auto schemas = schemas_ ? std::make_shared<XmlSchemaCache>(*schemas_) : std::make_shared<XmlSchemaCache>();
  bool added = false;
  for (const Text& path : paths) {
    // The folder does not count: "a/X.xml" and "b/X.xml" both give "x-schema:X.xml", so the second
    // is skipped.
    const Text namespaceUri = u"x-schema:" + CStringUtilities::GetTextAfterLastOf(path, u"\\/");
    if (schemas->Contains(namespaceUri)) continue;
    try {
      schemas->AddFile(namespaceUri, path);
      added = true;
    } catch (...) {
      // One unusable file is logged and passed over; the others are still added.
      LogCaughtException();
      GetLogger().WriteLine(path);
    }
  }
  // Stored even when nothing was added, so a first call without a usable file leaves an empty
  // cache rather than null.
  schemas_ = schemas;
  return added;
}

std::shared_ptr<const XmlSchemaCache> CXMLLoader::GetSchemaCache() const {
  const CAutoLock guard(lock_);
  return schemas_;
}

void CXMLLoader::SetSchemaCache(std::shared_ptr<const XmlSchemaCache> schemas) {
  const CAutoLock guard(lock_);
  schemas_ = std::move(schemas);
}

void CXMLLoader::CheckNamespace(const XmlDocument& document, const Text& name) {
  if (!document.DeclaresNamespace(name)) throw CBaseException(Here(), 526, name);
}

CXMLLoader& GetXMLLoader() {
  // Built on the first call, and once only even when threads arrive together.
  static CXMLLoader loader;
  return loader;
}
