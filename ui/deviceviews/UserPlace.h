#pragma once

#include "ui/framework/model/IUIController.h"

/// Where the user is at this moment, so that a rebuild can leave him there: view, tab, scroll position and field.
class CUserPlace {
 public:
  explicit CUserPlace(IUIController& controller);

  ViewId GetViewId() const { return viewId_; }
  bool IsInField() const { return field_.has_value(); }

  /// Before the new view is activated.
  void RestoreTab() const;
  /// Once it shows its values, which decide what can take the focus.
  void RestoreScrollAndFocus() const;

 private:
  IUIController& controller_;
  const ViewId viewId_;
  int tab_ = 0;
  std::optional<Gui::Point> scrollOffset_;
  Gui::Window focus_;
  std::optional<std::size_t> field_;  ///< of the view's tab stops, for when the window with the focus is gone
};

/// What is in sight of a view: the active page of a tabbed one, else the view itself. Null for none.
IApplicationView* ShownPageOf(IApplicationView* view);
/// All pages of a tabbed view, else the view itself.
std::vector<IApplicationView*> PagesOf(IApplicationView& view);
