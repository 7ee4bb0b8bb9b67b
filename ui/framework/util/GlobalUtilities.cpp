/*
 * Small helpers for reading and changing XML, for rounding and for text. The XML functions report
 * a missing target through their result, so callers can try a path without handling an exception
 * for it. They change the nodes they are given in place and save nothing.
 */
#include "ui/framework/util/GlobalUtilities.h"

#include <cmath>

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"

// Parse errors alone become an empty document; other exceptions reach the caller.
XmlDocument CGlobalUtilities::LoadXmlDocument(const Text& xml) {
  try {
    return XmlDocument::Parse(xml);
  } catch (const XmlParseError&) {
    return {};
  }
}

XmlDocument CGlobalUtilities::LoadXmlDocumentFromFile(const Text& path) {
  try {
    return XmlDocument::ParseFile(path);
  } catch (const XmlParseError&) {
    return {};
  }
}

std::optional<Text> CGlobalUtilities::FindXmlValue(const XmlNode& node, std::u16string_view path) {
  const XmlNode found = node.SelectSingleNode(path);
  // Keeps a missing node apart from an empty value. GetXmlValue relies on this: its default
  // replaces the first and not the second.
  if (!found) return std::nullopt;
  return found.Value();
}

bool CGlobalUtilities::SetXmlValue(const XmlNode& node, std::u16string_view path, const Text& value) {
  const XmlNode found = node.SelectSingleNode(path);
  if (found) found.SetValue(value);
  return static_cast<bool>(found);
}

bool CGlobalUtilities::SetXmlAttribute(const XmlNode& node, std::u16string_view elementPath, std::u16string_view name,
                                       const Text& value) {
  // A null node skips the selection and gives false, with an empty path or any other.
  const XmlNode element = node && !elementPath.empty() ? node.SelectSingleNode(elementPath) : node;
  if (element) element.SetAttribute(name, value);
  return static_cast<bool>(element);
}

void CGlobalUtilities::ReplaceChildNodes(const XmlNode& destination, const XmlNode& source) {
  // The copies come first: the source may be the destination, or lie inside it.
  std::vector<XmlNode> copies = source.ChildNodes();
  for (XmlNode& child : copies) child = child.CloneNode();
  // The old children go before the copies are appended, or the copies would be removed with them.
  for (const XmlNode& child : destination.ChildNodes()) destination.RemoveChild(child);
  for (const XmlNode& copy : copies) destination.AppendChild(copy);
}

// Works on one digit more than asked for, adds 5 there away from zero and cuts that digit off. For
// 1.25 and one decimal: 125 + 5 = 130, then 13, then 1.3; -1.25 gives -1.3. With decimals at -1 it
// rounds to tens.
double CGlobalUtilities::RoundDecimal(double value, int decimals) {
  const double withNextDigit = std::pow(10.0, decimals + 1.0) * value + (value >= 0 ? 5 : -5);
  return std::trunc(withNextDigit / 10) / std::pow(10.0, decimals);
}

Text CGlobalUtilities::FormatUnsigned(std::uint32_t value) { return CConversions::ToString(value); }

Text CGlobalUtilities::GetModuleDirectory() { return GetModuleFolder(); }
