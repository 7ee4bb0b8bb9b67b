#pragma once

#include "platform/windows/Window.h"

namespace Gui {

/// Shows one page of plain HTML from a file. It has no menu and no shortcuts, and loads nothing from a network.
class Browser : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static Browser Create(const Window& parent, const Rect& rect);

  /// The address is the path of the file. The page is blank when that cannot be read.
  void Navigate(const Text& address) const;
  /// Before every page, also the program's, with the address as it was given; false keeps the one that is shown.
  void OnBeforeNavigate(std::function<bool(const Text& address)> callback) const;
  /// The user has clicked a link that leads away from this machine's files.
  void OnNewWindow(std::function<void(const Text& address)> callback) const;
};

}  // namespace Gui
