/*
 * Holds the building blocks for FDT elements. CreateElement makes an element for the right
 * document without placing it, and the other functions append such elements or nest them into
 * units and ranges. Callers that need a certain position, such as a unit in front of ranges, take
 * the unplaced element and insert it themselves.
 */
#include "dtm/documents/FdtElements.h"

XmlNode CreateElement(const XmlNode& node, std::u16string_view name, XmlAttributes attributes) {
  static const Text dataTypes = u"x-schema:FDTDataTypesSchema.xml";
  const XmlNode element = node.OwnerDocument().CreateElement(name, name.starts_with(u"fdt:") ? dataTypes : Text());
  for (const auto& [attribute, value] : attributes) element.SetAttribute(attribute, value);
  return element;
}

XmlNode AppendElement(const XmlNode& parent, std::u16string_view name, XmlAttributes attributes) {
  return parent.AppendChild(CreateElement(parent, name, attributes));
}

XmlNode GetOrAppendElement(const XmlNode& parent, std::u16string_view name) {
  // The path is relative, so only a direct child matches; an element of that name further down is
  // not reused.
  const XmlNode element = parent.SelectSingleNode(name);
  return element ? element : AppendElement(parent, name);
}

void SetVersionInformation(const XmlNode& element, const VersionInformation& information) {
  element.SetAttribute(u"name", information.name);
  element.SetAttribute(u"vendor", information.vendor);
  element.SetAttribute(u"version", information.version);
  element.SetAttribute(u"date", information.date);
}

XmlNode CreateUnit(const XmlNode& node, const Text& unit) {
  const XmlNode element = CreateElement(node, u"fdt:Unit");
  const XmlNode variable = AppendElement(AppendElement(element, u"fdt:EnumeratorVariable"), u"fdt:Variable");
  AppendElement(variable, u"fdt:EnumeratorEntry", {{u"index", u"1"}, {u"name", unit}});
  return element;
}

// Both bounds are written each time; an empty text becomes an empty number attribute, not a
// missing element.
void AppendRange(const XmlNode& ranges, const Text& lower, const Text& upper) {
  const XmlNode range = AppendElement(ranges, u"fdt:Range");
  AppendElement(AppendElement(range, u"fdt:LowerRange"), u"fdt:NumberData", {{u"number", lower}});
  AppendElement(AppendElement(range, u"fdt:UpperRange"), u"fdt:NumberData", {{u"number", upper}});
}
