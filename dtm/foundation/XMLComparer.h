#pragma once

#include "platform/xml/Xml.h"

/// Compares what documents say, not how: two are equal when their elements carry the same attributes at the same paths,
/// in whatever order. Texts, comments and namespace declarations do not count.
class CXMLComparer {
 public:
  static bool Compare(const XmlNode& a, const XmlNode& b);
};
