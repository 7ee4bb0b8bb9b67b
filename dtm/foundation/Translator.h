#pragma once

#include "platform/xml/Xml.h"

class CTranslator {
 public:
  /// The text of the key for "{KEY}"; any other text as it is.
  static Text Translate(const Text& text);
  /// Puts the text of the key in the place of every attribute value "{KEY}" in the node's whole document.
  static void TranslateAttributeValues(const XmlNode& node);
};
