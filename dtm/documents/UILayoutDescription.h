#pragma once

#include "platform/xml/Xml.h"

enum class ViewLayout { SingleColumn, Dummy };

/// Writes views into the document by which the controls lay out their pages.
class CUILayoutDescription {
 public:
  /// The layout description may stand anywhere in the document; one without it gets it as its root.
  explicit CUILayoutDescription(const XmlDocument& document);

  XmlNode AddGenericView(std::uint32_t viewId, ViewLayout layout = ViewLayout::SingleColumn,
                         bool autoSizeLabels = false, std::uint32_t helpContextId = 0);
  /// Adds to the last view; without one it raises E_POINTER.
  XmlNode AddCaptionControl(std::uint32_t controlId, const Text& label);
  Text GetXML() const { return applicationArea_.OwnerDocument().Xml(); }

  // What describes the value of a control, for the element of any control.

  /// The range that the user's input must lie in. A later call replaces it.
  static void AddValidator(const XmlNode& control, bool isReal, const Text& minimum, const Text& maximum);
  /// Adds one choice.
  static void AddChoiceCollection(const XmlNode& control, const Text& caption, const Text& tag);
  /// Adds one bit.
  static void AddBitEnumeratorList(const XmlNode& control, const Text& label, std::uint32_t value, const Text& tooltip,
                                   const Text& status);

 private:
  XmlNode applicationArea_;
  XmlNode view_;
};
