#pragma once

#include "dtm/foundation/NamespaceManagers.h"
#include "dtm/foundation/Threading.h"
#include "platform/xml/SchemaCache.h"

/// Turns every XML text and file of the module into a document. Any thread may load; the document is the caller's.
/// Validating loads check a document against the schemas of its namespaces. Before there is a schema cache, they only
/// log that.
class CXMLLoader {
 public:
  /// Both raise code 526, with a report of the place as message, for what does not parse or is not valid.
  XmlDocument LoadFromString(const Text& xml, bool validate = false, const CNamespaceManager& namespaces = {});
  XmlDocument LoadFromFile(const Text& path, bool validate = false, const CNamespaceManager& namespaces = {});

  /// The same without validation, for long documents that are only read once.
  void VisitString(const Text& xml, const XmlDocument::Visitor& visit);
  void VisitFile(const Text& path, const XmlDocument::Visitor& visit);

  /// Raises code 526 for a text that cannot be loaded. The name tells where the text comes from.
  void Validate(const Text& name, const Text& xml, bool validate = true);
  /// The same check, which logs the failure.
  bool IsValid(const Text& name, const Text& xml, bool validate = true);

  /// The report of the last text or file that did not load.
  Text GetLastParseError() const;

  /// Forgets the last report and the schemas.
  void Reset();

  /// Both add schema files to the cache, which they create, and say whether any was added. A file "X.xml" holds the
  /// schema of the namespace "x-schema:X.xml"; the first one of a name counts.
  bool InitializeSchemaCache(const Text& directory, const std::vector<Text>& fileNames);
  /// Takes every ".xml" file, except in files and folders whose name begins with a dot.
  bool InitializeSchemaCacheFromDirectory(const Text& directory, bool recurse);
  /// Null before there is one.
  std::shared_ptr<const XmlSchemaCache> GetSchemaCache() const;
  void SetSchemaCache(std::shared_ptr<const XmlSchemaCache> schemas);

  /// Raises code 526 unless the document declares the namespace.
  static void CheckNamespace(const XmlDocument& document, const Text& name);

 private:
  template <typename Parse>
  XmlDocument Load(bool validate, const CNamespaceManager& namespaces, Parse parse);

  bool AddSchemas(const std::vector<Text>& paths);

  mutable Threading::CCriticalSection lock_;  ///< of both members
  Text lastParseError_;
  std::shared_ptr<const XmlSchemaCache> schemas_;  ///< replaced, never changed: loads go on with the one they have
};

/// The module's one loader.
CXMLLoader& GetXMLLoader();
