#pragma once

#include "dtm/foundation/NamespaceManagers.h"
#include "platform/com/Variant.h"

/// Writes a tree from the top down, always at a current element. Without one it stands at the document.
class CXmlBuilder {
 public:
  /// Starts a new document.
  CXmlBuilder() : document_(XmlDocument::Create()) {}
  CXmlBuilder(const XmlDocument& document, const XmlNode& element) : document_(document), element_(element) {}

  /// Appends an element and descends into it.
  void AddElement(const Text& name, const Text& namespaceUri = {});
  /// Sets an attribute of the current element; without one it raises E_POINTER.
  void SetAttribute(const Text& name, const Variant& value) { element_.SetAttribute(name, value.ToText()); }
  void MoveToParent();
  /// The whole document.
  Text GetXML() const { return document_.Xml(); }

 private:
  XmlDocument document_;
  XmlNode element_;
};

/// Walks the values of the nodes that a query selects in a text.
class CXmlNodeValueEnumerator {
 public:
  void Load(const Text& xml, const Text& query, bool validate = false, const CNamespaceManager& namespaces = {});
  /// Selects again and stands before the first node, as after Load.
  void Reset();
  bool MoveNext();
  /// Raises E_POINTER while it stands on no node.
  Text GetValue() const { return current_.Value(); }

 private:
  XmlDocument document_;
  Text query_;
  std::vector<XmlNode> nodes_;
  std::size_t next_ = 0;
  XmlNode current_;
};

/// The answer to a request that failed, with an FDT communication error: see CommunicationErrorToString.
Text BuildCommunicationErrorXml(std::int32_t error, const Text& tag, const Text& errorCode = {},
                                const Text& descriptor = {}, const Text& namespaceUri = {});
bool IsCommunicationError(const Text& xml);
