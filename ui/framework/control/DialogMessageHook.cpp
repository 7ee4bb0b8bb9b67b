#include "ui/framework/control/DialogMessageHook.h"

#include "platform/windows/Containers.h"

namespace {

/// Every scrolling view around the window brings it into sight.
void NotifyFocusChange(const Gui::Window& focus) {
  for (Gui::Window outer = focus.Parent(); outer; outer = outer.Parent()) Gui::ScrollView(outer).ScrollIntoView(focus);
}

}  // namespace

void CDialogMessageHook::Install(const Gui::Window& control) {
  control.OnTabKey([this, control](bool backwards) { return MoveFocus(control.FocusedWindow(), backwards); });
}

bool CDialogMessageHook::Register(std::size_t slot, const Gui::Window& pane) {
  if (slot < panes_.size()) panes_[slot] = pane;
  return slot < panes_.size();
}

bool CDialogMessageHook::MoveFocus(const Gui::Window& focus, bool backwards) const {
  // The round of all stops. A focus that is no stop itself stands in it before those of its pane.
  std::vector<Gui::Window> round;
  bool hasStop = false;
  for (const Gui::Window& pane : panes_) {
    const std::vector<Gui::Window> stops = pane.TabStops();
    hasStop = hasStop || !stops.empty();
    if (pane.Contains(focus) && std::ranges::count(stops, focus) == 0) round.push_back(focus);
    round.insert(round.end(), stops.begin(), stops.end());
  }
  const std::size_t place = std::ranges::find(round, focus) - round.begin();
  if (!hasStop || place == round.size()) return false;

  const Gui::Window& next = round[(place + (backwards ? round.size() - 1 : 1)) % round.size()];
  if (next == focus) focus.ClearFocus(Gui::FocusLoss::Left);
  next.SetFocus(Gui::FocusLoss::Left);
  NotifyFocusChange(next);
  return true;
}
