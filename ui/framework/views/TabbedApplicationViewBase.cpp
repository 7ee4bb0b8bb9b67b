/*
 * Shows one of several views under a strip of tabs and lets the group act as a single view.
 * CTabbedControl owns the pages and switches their windows; CTabbedApplicationViewBase owns the
 * window around them and passes calls on to the shown page, or to all pages for edit states,
 * summaries and custom dialogs. A choice in the strip runs through OnSelChange and SelectPage to
 * OnTabChanged, which deactivates the old page and activates the new one. SelectPage called
 * directly changes the page without that notice.
 */
#include "ui/framework/views/TabbedApplicationViewBase.h"

#include "ui/framework/model/IUIController.h"
#include "ui/framework/model/UIEvents.h"

namespace {

constexpr int kMargin = 3;  // between the strip's frame and a page
constexpr int kTabGap = 5;  // between the tabs and a page

void ShowPage(const Gui::Window& page, bool show) {
  page.Show(show);
  page.Enable(show);
}

}  // namespace

CTabbedControl::CTabbedControl(const Gui::Window& parent, ITabChangedHandler& handler, Gui::TabStrip::Side side)
    : handler_(handler), side_(side), strip_(Gui::TabStrip::Create(parent)) {
  strip_.SetSide(side);
  strip_.OnSelected([this](int index) { OnSelChange(index); });
}

void CTabbedControl::AddPage(const Text& caption, std::unique_ptr<IApplicationView> page) {
  // Hidden before it joins the others, so that at most the current page is visible. The first page
  // is then shown through SelectPage, without telling the handler.
  ShowPage(page->GetHwnd(), false);
  pages_.push_back(std::move(page));
  strip_.AddTab(caption);
  if (pages_.size() == 1) SelectPage(0);
}

void CTabbedControl::SelectPage(int index) {
  // An index out of range or the page already shown changes nothing.
  if (index < 0 || index >= std::ssize(pages_) || pages_[index].get() == current_) return;
  const Gui::Window before = current_ ? current_->GetHwnd() : Gui::Window();
  // Asked before the page is hidden and disabled, as it cannot be relied on to hold the focus
  // after that.
  const bool hadFocus = static_cast<bool>(before.FocusedWindow());
  ShowPage(before, false);

  // Set before the strip is told: should Select report the same index back, OnSelChange would find
  // the page current and stop there.
  current_ = pages_[index].get();
  strip_.Select(index);
  PositionPage();
  ShowPage(current_->GetHwnd(), true);
  // Focus that was elsewhere, for instance on the strip while the user moves along the tabs, is
  // left there. Otherwise it goes to the first tab stop of the new page, or to the strip if the
  // page has none.
  if (!hadFocus) return;
  const std::vector<Gui::Window> stops = current_->GetHwnd().TabStops();
  (stops.empty() ? static_cast<const Gui::Window&>(strip_) : stops.front()).SetFocus();
}

void CTabbedControl::OnSelChange(int index) {
  IApplicationView* const before = current_;
  SelectPage(index);
  // Comparing the pages keeps a click on the current tab from deactivating and activating it
  // again.
  if (current_ != before) handler_.OnTabChanged(current_, before);
}

void CTabbedControl::SetRect(const Gui::Rect& rect) {
  strip_.SetRect(rect);
  PositionPage();
}

Gui::Rect CTabbedControl::GetDisplayRect() const {
  const Gui::Rect all = strip_.GetRect();
  using enum Gui::TabStrip::Side;
  // The side with the tabs gives way to them, the other three to the margin. For a strip of 400 by
  // 300 at {0, 0} with tabs 20 high on top, the page gets {3, 25, 394, 272}. A strip too small for
  // its insets yields a size of 0, not a negative one.
  const auto inset = [this](Gui::TabStrip::Side side) {
    return side == side_ ? strip_.TabHeight() + kTabGap : kMargin;
  };
  return {all.x + inset(Left), all.y + inset(Top), std::max(all.width - inset(Left) - inset(Right), 0),
          std::max(all.height - inset(Top) - inset(Bottom), 0)};
}

void CTabbedControl::PositionPage() const {
  if (!current_) return;
  current_->GetHwnd().SetRect(GetDisplayRect());
  // Page and strip are siblings that overlap, so the page has to be brought above the strip.
  current_->GetHwnd().Raise();
}

CTabbedApplicationViewBase::CTabbedApplicationViewBase(IUIController& controller, const Gui::Window& parent,
                                                       ViewId viewId, Gui::TabStrip::Side side)
    : controller_(controller), viewId_(viewId), window_(Gui::Panel::Create(parent)), tabs_(window_, *this, side) {
  window_.Show(false);
  window_.OnSize([this] { tabs_.SetRect({0, 0, window_.ClientSize().width, window_.ClientSize().height}); });
  window_.OnHelp([this](std::uint32_t helpId) { controller_.RequestHelp(viewId_, helpId); });
}

void CTabbedApplicationViewBase::OnActivate() {
  // A second activation without a deactivation in between does nothing.
  if (!std::exchange(isActive_, true)) OnTabChanged(GetActivePage(), nullptr);
}

void CTabbedApplicationViewBase::OnDeactivate() {
  isActive_ = false;
  OnTabChanged(nullptr, GetActivePage());
}

void CTabbedApplicationViewBase::OnTabChanged(IApplicationView* newPage, IApplicationView* oldPage) {
  // The pages' dialogs call the DTM as they come and go.
  controller_.RunAsEvent([&] {
    // The old page goes before the new one comes, and the event follows once the new page is
    // active. Either may be null: there is no old page on activation and no new one on
    // deactivation.
    if (oldPage) oldPage->OnDeactivate();
    if (!newPage) return;
    newPage->OnActivate();
    controller_.FireEvent(CViewActivatedEvent(newPage->GetViewId()));
  });
}

Text CTabbedApplicationViewBase::GetListOfControls() const {
  return GetActivePage() ? GetActivePage()->GetListOfControls() : u"<ListOfControls/>";
}

void CTabbedApplicationViewBase::UpdateData(const Text& controlData) {
  if (GetActivePage()) GetActivePage()->UpdateData(controlData);
}

void CTabbedApplicationViewBase::UpdateUI(std::int32_t kind, const Text& text) {
  if (GetActivePage()) GetActivePage()->UpdateUI(kind, text);
}

void CTabbedApplicationViewBase::UpdateEditStates() {
  for (const auto& page : GetPages()) page->UpdateEditStates();
}

ViewSummarizedInfo CTabbedApplicationViewBase::GetSummarizedInfo() const {
  ViewSummarizedInfo worst;
  StatusLevel inputLevel = kLevelNormal;
  for (const auto& page : GetPages()) {
    // Of pages with the same level the first one supplies the summary. The input level is gathered
    // apart, since a page with a lower status can have the higher input level.
    if (page->GetStatusLevel() > worst.level) worst = page->GetSummarizedInfo();
    inputLevel = std::max(inputLevel, page->GetSummarizedInfo().inputLevel);
  }
  // The summary was copied from a page and carries its id, so it is replaced by that of the whole
  // view.
  worst.viewId = viewId_;
  worst.inputLevel = inputLevel;
  return worst;
}

void CTabbedApplicationViewBase::DetachCustomDialogs() {
  for (const auto& page : GetPages()) page->DetachCustomDialogs();
}
