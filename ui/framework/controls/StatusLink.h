#pragma once

#include <optional>

#include "platform/windows/Widgets.h"
#include "platform/xml/Xml.h"
#include "ui/framework/model/States.h"

class IUIController;

/// The icon of a status value. While there is something to report, a click on it leads to the view that tells more.
class CStatusLink {
 public:
  explicit CStatusLink(IUIController& controller) : controller_(controller) {}
  CStatusLink(const CStatusLink&) = delete;
  CStatusLink& operator=(const CStatusLink&) = delete;

  /// The window stays its owner's, who destroys it or drops its callbacks before this goes.
  void Connect(const Gui::Picture& icon);
  const Gui::Picture& Icon() const { return icon_; }
  /// A missing or empty attribute changes nothing; one that is no number raises.
  void ReadLinkedViewId(const XmlNode& node);
  void ShowStatus(std::uint32_t status);
  /// The icon of a status that is not available is faded, and still leads on.
  void SetAvailable(bool available);

 private:
  void ShowIcon() const;

  IUIController& controller_;
  Gui::Picture icon_;
  ViewId linkedViewId_ = 0;
  std::uint32_t status_ = 0;
  bool available_ = true;
};

/// Nothing for a text that is no unsigned number.
std::optional<std::uint32_t> ToStatusValue(const Text& text);
