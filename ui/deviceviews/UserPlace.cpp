#include "ui/deviceviews/UserPlace.h"

#include <algorithm>

#include "ui/framework/views/TabbedApplicationViewBase.h"

IApplicationView* ShownPageOf(IApplicationView* view) {
  const auto* const tabbed = dynamic_cast<CTabbedApplicationViewBase*>(view);
  return tabbed ? tabbed->GetActivePage() : view;
}

std::vector<IApplicationView*> PagesOf(IApplicationView& view) {
  const auto* const tabbed = dynamic_cast<CTabbedApplicationViewBase*>(&view);
  if (!tabbed) return {&view};
  std::vector<IApplicationView*> pages;
  for (const auto& page : tabbed->GetPages()) pages.push_back(page.get());
  return pages;
}

CUserPlace::CUserPlace(IUIController& controller)
    : controller_(controller),
      viewId_(controller.GetActiveViewId()),
      focus_(controller.GetFrameWindow().Parent().FocusedWindow()) {
  IApplicationView* const view = controller.FindView(viewId_);
  const IApplicationView* const page = ShownPageOf(view);
  if (!page) return;
  const auto pages = PagesOf(*view);
  tab_ = static_cast<int>(std::ranges::find(pages, page) - pages.begin());
  scrollOffset_ = page->GetScrollOffset();
  const auto stops = view->GetHwnd().TabStops();
  if (const auto stop = std::ranges::find(stops, focus_); stop != stops.end()) field_ = stop - stops.begin();
}

void CUserPlace::RestoreTab() const {
  auto* const tabbed = dynamic_cast<CTabbedApplicationViewBase*>(controller_.FindView(viewId_));
  if (tabbed && tab_ < std::ssize(tabbed->GetPages())) tabbed->SelectPage(tab_);
}

void CUserPlace::RestoreScrollAndFocus() const {
  IApplicationView* const view = controller_.FindView(viewId_);
  IApplicationView* const page = ShownPageOf(view);
  if (!page || controller_.GetActiveViewId() != viewId_) return;
  if (focus_.IsVisible()) {
    focus_.SetFocus();
  } else if (const auto stops = view->GetHwnd().TabStops(); field_ && *field_ < stops.size()) {
    stops[*field_].SetFocus();
  }
  if (scrollOffset_) page->SetScrollOffset(*scrollOffset_);
}
