/*
 * Declares the toolbar, whose buttons and separators share one list of items.
 */
#pragma once

#include "platform/windows/Widgets.h"
#include "ui/framework/areas/FrameArea.h"
#include "ui/framework/model/Areas.h"

class CToolbarArea final : public CFrameArea, public IToolbarArea {
 public:
  explicit CToolbarArea(IUIController& controller);
  void Create(const Gui::Window& parent) override;

  void AddButton(int id, const Gui::Image& icon, Kind kind, const Text& text) override;
  void AddButton(int id, int resourceId, Kind kind, const Text& text) override;
  void AddButton(int id, const Text& path, Kind kind, const Text& text) override;
  void AddSeparator() override;
  void RemoveButton(int id) override;
  void EnableButton(int id, bool enable) override;

 private:
  struct Item {
    std::optional<int> id;  ///< none for a separator
    Gui::Owned<Gui::Window> window;
    // Kept apart from the window, because the tooltip of a disabled button shows another text and
    // this one has to come back on enabling.
    Text text;
  };

  void Enable(const Item& item, bool enable) const;
  /// A disabled button says that it is.
  Text GetButtonToolTip(const Item& item, bool isEnabled) const;
  void RecalcLayout();

  // In the order of adding, which is the order from left to right.
  std::vector<Item> items_;
};
