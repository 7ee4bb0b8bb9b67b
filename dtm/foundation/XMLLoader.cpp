#include "dtm/foundation/XMLLoader.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/RingLogger.h"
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
  const CAutoLock guard(lock_);
  if (validate) GetLogger().Log(2, Here(), u"XML validation not possible. Schema cache is not available yet!");
  try {
    const XmlDocument document = parse();
    namespaces.Apply(document);
    return document;
  } catch (const XmlParseError& error) {
    lastParseError_ = Report(error);
    throw CBaseException(Here(), 526, lastParseError_);
  }
}

XmlDocument CXMLLoader::LoadFromString(const Text& xml, bool validate, const CNamespaceManager& namespaces) {
  return Load(validate, namespaces, [&] { return XmlDocument::Parse(xml); });
}

XmlDocument CXMLLoader::LoadFromFile(const Text& path, bool validate, const CNamespaceManager& namespaces) {
  return Load(validate, namespaces, [&] { return XmlDocument::ParseFile(path); });
}

void CXMLLoader::Validate(const Text& name, const Text& xml, bool validate) {
  try {
    LoadFromString(xml, validate);
  } catch (...) {
    throw CBaseException(Here(), 526, ValidationFailure(name, CaughtException()));
  }
}

bool CXMLLoader::IsValid(const Text& name, const Text& xml, bool validate) {
  try {
    LoadFromString(xml, validate);
    return true;
  } catch (...) {
    const CBaseException failure = CaughtException();
    GetLogger().Log(2, Here(), failure.GetErrorText(), ValidationFailure(name, failure));
    return false;
  }
}

Text CXMLLoader::GetLastParseError() const {
  const CAutoLock guard(lock_);
  return lastParseError_;
}

void CXMLLoader::CheckNamespace(const XmlDocument& document, const Text& name) {
  if (!document.DeclaresNamespace(name)) throw CBaseException(Here(), 526, name);
}

CXMLLoader& GetXMLLoader() {
  static CXMLLoader loader;
  return loader;
}
