#pragma once

#include <map>
#include <memory>

#include "platform/text/Text.h"

struct XmlNodeData;

/// XDR schemas, by the namespace that they describe. Documents are checked against them while they load.
/// Copies share the schemas.
class XmlSchemaCache {
 public:
  bool Contains(const Text& namespaceUri) const { return schemas_.contains(namespaceUri); }
  /// Raises XmlParseError when the file holds no schema.
  void AddFile(const Text& namespaceUri, const Text& path);

  /// For the parser, at the start and at the end of each element. They raise XmlParseError, still without a place, when
  /// the element does not conform to the schema of its namespace; without a schema it always does.
  void CheckAttributes(const XmlNodeData& element) const;
  void CheckContent(const XmlNodeData& element) const;

 private:
  struct Schema;
  const Schema* Find(const Text& namespaceUri) const;

  std::map<Text, std::shared_ptr<const Schema>> schemas_;
};
