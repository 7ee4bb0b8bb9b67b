#pragma once

#include <initializer_list>

#include "platform/xml/Xml.h"

// What the writers of FDT documents share.

/// Names and values, in the order in which they are written.
using XmlAttributes = std::initializer_list<std::pair<std::u16string_view, Text>>;

/// An element for the document that a node belongs to; it stands in no tree yet. The prefix "fdt" is the one of the FDT
/// data types, whatever the document declares. A name without a prefix takes the namespace of the place it is put in.
XmlNode CreateElement(const XmlNode& node, std::u16string_view name, XmlAttributes attributes = {});
XmlNode AppendElement(const XmlNode& parent, std::u16string_view name, XmlAttributes attributes = {});
/// The first child of that name; a missing one is appended.
XmlNode GetOrAppendElement(const XmlNode& parent, std::u16string_view name);

/// The attributes of an "fdt:VersionInformation".
struct VersionInformation {
  Text name;
  Text vendor;
  Text version;
  Text date;  ///< "2024-12-31"
};
void SetVersionInformation(const XmlNode& element, const VersionInformation& information);

/// An "fdt:Unit" that stands in no tree yet: an enumeration with the unit as its only entry.
XmlNode CreateUnit(const XmlNode& node, const Text& unit);
/// Appends an "fdt:Range" to an "fdt:Ranges".
void AppendRange(const XmlNode& ranges, const Text& lower, const Text& upper);
