#pragma once

#include <vector>

#include "platform/xml/Xml.h"

/// What a schema says of the text of an attribute or element.
class XmlSimpleType {
 public:
  /// Any text.
  XmlSimpleType() = default;
  /// Reads "type", "values", "minLength" and "maxLength" of a declaration.
  explicit XmlSimpleType(const XmlNode& declaration);

  bool IsAnyText() const { return type_.empty(); }
  bool Accepts(std::u16string_view text) const;

 private:
  Text type_;
  std::vector<Text> values_;
  std::size_t minLength_ = 0;
  std::size_t maxLength_ = SIZE_MAX;
};
