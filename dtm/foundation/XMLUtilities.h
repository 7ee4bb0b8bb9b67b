#pragma once

#include "platform/xml/Xml.h"

/// Reads and edits documents by queries. What is missing reads as the empty text unless it must exist; writing creates
/// attributes, never elements. An empty node raises code 551 where nothing else is said.
class CXMLUtilities {
 public:
  /// The value of the first selected node. Code 558 when it must exist and does not. Elements have no value: select
  /// their attributes or "text()".
  static Text GetNodeValue(const XmlNode& node, const Text& query, bool mustExist = false);
  /// Sets the value of the first selected node, or the text of an element. Does nothing without a node.
  static void SetNodeValue(const XmlNode& node, const Text& query, const Text& value);
  /// False for an empty node.
  static bool NodeExists(const XmlNode& node, const Text& query);

  /// An attribute of the first selected element, or of the node itself when the query is empty. "tag" also finds an
  /// attribute written "fdt:tag". Code 558 or 545 when the element or the attribute must exist and does not.
  static Text GetAttributeValue(const XmlNode& node, const Text& elementQuery, const Text& name,
                                bool mustExist = false);
  /// Changes the attribute in its place or adds it behind the others. Does nothing when no element is selected.
  static void SetAttributeValue(const XmlNode& node, const Text& elementQuery, const Text& name, const Text& value);
  static void RemoveXMLAttribute(const XmlNode& node, const Text& name);

  /// An empty parent raises E_POINTER here.
  static void AppendChild(const XmlNode& parent, const XmlNode& child, bool clone = false, bool asFirst = false);
  static void AppendChildAt(const XmlNode& root, const Text& query, const XmlNode& child, bool clone = false,
                            bool asFirst = false);
  /// Inserts behind the leading children that have one of the names, with or without prefix, and the comments among
  /// them: the names are those that a schema wants before the child.
  static void InsertAfterLeadingSiblings(const XmlNode& parent, const XmlNode& child, const std::vector<Text>& names);
  static void RemoveXMLElement(const XmlNode& node);
  static void ReplaceXMLElement(const XmlNode& oldNode, const XmlNode& newNode);
  /// A copy that stands in no tree, under another name when one is given.
  static XmlNode CloneNode(const XmlNode& source, const Text& newName = {});
};
