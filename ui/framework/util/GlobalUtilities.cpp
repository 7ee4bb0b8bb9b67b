#include "ui/framework/util/GlobalUtilities.h"

#include "dtm/foundation/FilePaths.h"

XmlDocument CGlobalUtilities::LoadXmlDocument(const Text& xml) {
  try {
    return XmlDocument::Parse(xml);
  } catch (const XmlParseError&) {
    return {};
  }
}

std::optional<Text> CGlobalUtilities::FindXmlValue(const XmlNode& node, std::u16string_view path) {
  const XmlNode found = node.SelectSingleNode(path);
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
  const XmlNode element = node && !elementPath.empty() ? node.SelectSingleNode(elementPath) : node;
  if (element) element.SetAttribute(name, value);
  return static_cast<bool>(element);
}

Text CGlobalUtilities::GetModuleDirectory() { return GetModuleFolder(); }
