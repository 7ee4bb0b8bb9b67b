/*
 * Flattens each tree into a sorted list of attribute paths with values, so that order no longer
 * matters but the number of equal entries does.
 */
#include "dtm/foundation/XMLComparer.h"

#include <algorithm>

namespace {

using Entries = std::vector<Text>;

// The start node's name is not in the paths: from a, a child b with an attribute c of 1 gives
// "/b/c:1".
void Collect(const XmlNode& node, const Text& path, Entries& entries) {
  for (const XmlNode& attribute : node.Attributes()) {
    const Text name = attribute.Name();
    if (name.find(u"xmlns") == Text::npos) entries.push_back(path + u"/" + name + u":" + attribute.Value());
  }
  for (const XmlNode& child : node.ChildNodes()) {
    if (child.Type() == XmlNodeType::Element) Collect(child, path + u"/" + child.Name(), entries);
  }
}

Entries SortedEntries(const XmlNode& node) {
  Entries entries;
  Collect(node, {}, entries);
  std::sort(entries.begin(), entries.end());
  return entries;
}

}  // namespace

bool CXMLComparer::Compare(const XmlNode& a, const XmlNode& b) { return SortedEntries(a) == SortedEntries(b); }
