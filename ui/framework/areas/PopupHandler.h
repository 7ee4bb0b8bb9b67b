#pragma once

#include "platform/windows/Containers.h"

class INavigationArea;
class ITextResource;

/// The menu of the navigation tree, and what its lines do.
class CPopupHandler {
 public:
  virtual ~CPopupHandler() = default;
  const std::vector<Gui::MenuEntry>& GetMenu() const { return menu_; }
  virtual void OnCommand(int command) = 0;

 protected:
  explicit CPopupHandler(std::vector<Gui::MenuEntry> menu) : menu_(std::move(menu)) {}

 private:
  const std::vector<Gui::MenuEntry> menu_;
};

/// Collapses or expands the whole tree.
class CDefaultPopupHandler final : public CPopupHandler {
 public:
  CDefaultPopupHandler(INavigationArea& area, const ITextResource& texts);
  void OnCommand(int command) override;

 private:
  INavigationArea& area_;
};
