#pragma once

#include "platform/windows/Containers.h"
#include "platform/xml/Xml.h"
#include "ui/framework/model/IUIController.h"

/// Builds the navigation and the views of a UILayoutDescription.
class CLayoutDescriptionParser {
 public:
  explicit CLayoutDescriptionParser(IUIController& controller) : controller_(controller) {}

  /// A text that is not XML changes nothing. With new entries the selection returns to the view that it had, else to
  /// the first entry. A faulty view raises and leaves nothing behind; those before it stay.
  void Parse(const Text& description);

 private:
  /// Whether there are entries.
  bool ParseNavigationArea(const XmlNode& document);
  void ParseEntry(Gui::TreeItem parent, const XmlNode& entry);
  void ParseApplicationArea(const XmlNode& document);
  /// A view, or a page of a tabbed one.
  std::unique_ptr<IApplicationView> ParseGenericView(const XmlNode& element, const Gui::Window& parent);
  std::unique_ptr<IApplicationView> ParseTabbedContainer(const XmlNode& element, const Gui::Window& parent);

  IUIController& controller_;
};
