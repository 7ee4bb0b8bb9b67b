#pragma once

#include <optional>
#include <utility>

#include "platform/windows/Painting.h"
#include "platform/xml/Xml.h"

/// Sets a flag while it lives, and gives it its earlier value back: these nest.
class CAutoFlag {
 public:
  explicit CAutoFlag(bool& flag) : flag_(flag), before_(std::exchange(flag, true)) {}
  ~CAutoFlag() { flag_ = before_; }
  CAutoFlag(const CAutoFlag&) = delete;
  CAutoFlag& operator=(const CAutoFlag&) = delete;

 private:
  bool& flag_;
  const bool before_;
};

class CGlobalUtilities {
 public:
  static int GetTextWidth(const Text& text, const Gui::Font& font = {}) { return Gui::TextExtent(text, font).width; }
  static int GetTextHeight(const Text& text, const Gui::Font& font = {}) { return Gui::TextExtent(text, font).height; }

  /// No document when the text is not XML.
  static XmlDocument LoadXmlDocument(const Text& xml);
  static XmlDocument LoadXmlDocumentFromFile(const Text& path);
  /// The value of the attribute that the path selects, which may be empty; nothing when there is none. A null node
  /// raises E_POINTER.
  static std::optional<Text> FindXmlValue(const XmlNode& node, std::u16string_view path);
  static Text GetXmlValue(const XmlNode& node, std::u16string_view path, const Text& defaultValue = {}) {
    return FindXmlValue(node, path).value_or(defaultValue);
  }
  /// False when the path selects nothing.
  static bool SetXmlValue(const XmlNode& node, std::u16string_view path, const Text& value);
  /// An empty path stands for the node itself. False when there is no such element.
  static bool SetXmlAttribute(const XmlNode& node, std::u16string_view elementPath, std::u16string_view name,
                              const Text& value);
  /// With copies of those of the source.
  static void ReplaceChildNodes(const XmlNode& destination, const XmlNode& source);

  /// Half away from zero.
  static double RoundDecimal(double value, int decimals);
  static Text FormatUnsigned(std::uint32_t value);

  /// The folder of the control's module, with a separator at its end.
  static Text GetModuleDirectory();
};
