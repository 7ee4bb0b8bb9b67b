/*
 * Reads, changes and moves the nodes of XML documents, picked out by queries or handed over
 * directly. CheckArgument and SelectElement serve the methods: the first raises code 551 for
 * unusable arguments, the second narrows a query to an element. The readers raise 558 or 545 for a
 * missing item only if it must exist, and otherwise give an empty text. The setters pass over a
 * query without a match.
 */
#include "dtm/foundation/XMLUtilities.h"

#include <algorithm>

#include "dtm/foundation/BaseException.h"

namespace {

// The default argument is evaluated at the call, so the exception carries the place of the check
// that failed.
void CheckArgument(bool valid, std::source_location place = std::source_location::current()) {
  if (!valid) throw CBaseException(Here(place), 551);
}

XmlNode SelectElement(const XmlNode& node, const Text& query) {
  // An empty query means the node itself; anything but an element comes back as a null node.
  const XmlNode element = query.empty() ? node : node.SelectSingleNode(query);
  return element && element.Type() == XmlNodeType::Element ? element : XmlNode();
}

}  // namespace

Text CXMLUtilities::GetNodeValue(const XmlNode& node, const Text& query, bool mustExist) {
  CheckArgument(static_cast<bool>(node));
  const XmlNode selected = node.SelectSingleNode(query);
  if (!selected && mustExist) throw CBaseException(Here(), 558, query);
  return selected ? selected.Value() : Text();
}

void CXMLUtilities::SetNodeValue(const XmlNode& node, const Text& query, const Text& value) {
  // Unlike in GetNodeValue, a null node is no error here: nothing is set.
  const XmlNode selected = node ? node.SelectSingleNode(query) : XmlNode();
  if (!selected) return;
  // In the DOM an element has no value of its own, so its text content is set instead.
  if (selected.Type() == XmlNodeType::Element) {
    selected.SetInnerText(value);
  } else {
    selected.SetValue(value);
  }
}

bool CXMLUtilities::NodeExists(const XmlNode& node, const Text& query) { return node && node.SelectSingleNode(query); }

Text CXMLUtilities::GetAttributeValue(const XmlNode& node, const Text& elementQuery, const Text& name, bool mustExist) {
  CheckArgument(static_cast<bool>(node));
  const XmlNode element = SelectElement(node, elementQuery);
  if (!element) {
    if (mustExist) throw CBaseException(Here(), 558, elementQuery);
    return {};
  }
  for (const XmlNode& attribute : element.Attributes()) {
    // The name may come with or without its prefix: "id" finds "x:id" as well, and the first match
    // counts.
    if (attribute.BaseName() == name || attribute.Name() == name) return attribute.Value();
  }
  if (mustExist) throw CBaseException(Here(), 545, name);
  return {};
}

void CXMLUtilities::SetAttributeValue(const XmlNode& node, const Text& elementQuery, const Text& name,
                                      const Text& value) {
  CheckArgument(static_cast<bool>(node));
  const XmlNode element = elementQuery.empty() ? node : node.SelectSingleNode(elementQuery);
  if (!element) return;
  // The document may write the attribute's prefix otherwise.
  if (const XmlNode attribute = element.SelectSingleNode(u"./@" + name)) {
    attribute.SetValue(value);
  } else {
    element.SetAttribute(name, value);
  }
}

void CXMLUtilities::RemoveXMLAttribute(const XmlNode& node, const Text& name) {
  CheckArgument(node && node.Type() == XmlNodeType::Element);
  node.RemoveAttribute(name);
}

void CXMLUtilities::AppendChild(const XmlNode& parent, const XmlNode& child, bool clone, bool asFirst) {
  // In the DOM a null reference node means the end; a parent without children gives one for
  // asFirst too.
  parent.InsertBefore(clone ? child.CloneNode() : child, asFirst ? parent.FirstChild() : XmlNode());
}

void CXMLUtilities::AppendChildAt(const XmlNode& root, const Text& query, const XmlNode& child, bool clone,
                                  bool asFirst) {
  AppendChild(root.SelectSingleNode(query), child, clone, asFirst);
}

void CXMLUtilities::InsertAfterLeadingSiblings(const XmlNode& parent, const XmlNode& child,
                                               const std::vector<Text>& names) {
  const std::vector<XmlNode> children = parent.ChildNodes();
  // The search stops at the first other node: with the names a and b, the children a, comment, b,
  // c, b put the new one before c.
  const auto next = std::find_if_not(children.begin(), children.end(), [&](const XmlNode& sibling) {
    return sibling.Type() == XmlNodeType::Comment ||
           std::find(names.begin(), names.end(), sibling.Name()) != names.end() ||
           std::find(names.begin(), names.end(), sibling.BaseName()) != names.end();
  });
  parent.InsertBefore(child, next == children.end() ? XmlNode() : *next);
}

void CXMLUtilities::RemoveXMLElement(const XmlNode& node) {
  // A detached node has no parent to be removed from and raises 551.
  CheckArgument(node && node.ParentNode());
  node.ParentNode().RemoveChild(node);
}

void CXMLUtilities::ReplaceXMLElement(const XmlNode& oldNode, const XmlNode& newNode) {
  CheckArgument(oldNode && newNode && oldNode.ParentNode());
  try {
    oldNode.ParentNode().ReplaceChild(newNode, oldNode);
  } catch (const ComError&) {
    // A replacement that the DOM refuses is reported with the same code as a bad argument.
    throw CBaseException(Here(), 551);
  }
}

XmlNode CXMLUtilities::CloneNode(const XmlNode& source, const Text& newName) {
  CheckArgument(static_cast<bool>(source));
  return source.CloneNode(newName);
}
