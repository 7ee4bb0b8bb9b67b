#pragma once

#include <string>
#include <vector>

#include "platform/text/Text.h"

/// Writes XML text from the top down, without a tree: for what is written often and read by others. An element's
/// attributes come before what stands inside it.
class XmlTextWriter {
 public:
  /// The name must outlive the element.
  XmlTextWriter& BeginElement(std::u16string_view name);
  XmlTextWriter& Attribute(std::u16string_view name, std::u16string_view value);
  XmlTextWriter& EndElement();
  Text GetXml() const { return text_; }

  /// Adds ' name="value"'. Characters that XML cannot hold at all, which devices may send, become U+FFFD.
  static void WriteAttribute(std::u16string& out, std::u16string_view name, std::u16string_view value);
  static void WriteEscaped(std::u16string& out, std::u16string_view text, bool inAttribute);

 private:
  void CloseTag();

  std::u16string text_;
  std::vector<std::u16string_view> open_;
  bool inTag_ = false;
};
