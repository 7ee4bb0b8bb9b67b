#pragma once

#include "dtm/foundation/NamespaceManagers.h"
#include "dtm/foundation/Threading.h"

/// Turns every XML text and file of the module into a document. Any thread may load; the document is the caller's.
class CXMLLoader {
 public:
  /// Both raise code 526, with a report of the place as message, for what does not parse or is not valid.
  XmlDocument LoadFromString(const Text& xml, bool validate = false, const CNamespaceManager& namespaces = {});
  XmlDocument LoadFromFile(const Text& path, bool validate = false, const CNamespaceManager& namespaces = {});

  /// Raises code 526 for a text that cannot be loaded. The name tells where the text comes from.
  void Validate(const Text& name, const Text& xml, bool validate = true);
  /// The same check, which logs the failure.
  bool IsValid(const Text& name, const Text& xml, bool validate = true);

  /// The report of the last text or file that did not load.
  Text GetLastParseError() const;

  /// Raises code 526 unless the document declares the namespace.
  static void CheckNamespace(const XmlDocument& document, const Text& name);

 private:
  template <typename Parse>
  XmlDocument Load(bool validate, const CNamespaceManager& namespaces, Parse parse);

  mutable Threading::CCriticalSection lock_;
  Text lastParseError_;
};

/// The module's one loader.
CXMLLoader& GetXMLLoader();
