#include "platform/windows/detail/Focus.h"

#include <QMenuBar>
#include <QScopedValueRollback>

#include "platform/windows/detail/Windows.h"

namespace Gui::Focus {

namespace {

using Data = Window::Data;

bool leading = false;

/// A root on a hidden page of its host must not take the keys from the one in front.
void Lead(QWidget* widget, Qt::FocusReason reason) {
  const QScopedValueRollback scope(leading, true);
  if (widget->isWindow() || widget->isVisibleTo(widget->window())) widget->setFocus(reason);
}

/// Answers who had the focus.
Data* Assign(Data& root, Data* window, bool rests) {
  Data* const had = root.focusRests ? nullptr : root.focus;
  root.focus = window;
  root.focusRests = rests;
  return had;
}

/// The keys go to the root itself, where nobody has the focus.
void Rest(Data& root) {
  Assign(root, &root, true);
  Lead(root.widget, Qt::OtherFocusReason);
}

Data* LivingWindowOf(const QWidget* widget) {
  Data* window = Data::Of(widget);
  return window && window->alive ? window : nullptr;
}

/// Tells a root that the keys go to another part of its top-level window now.
void NoticeDeparture(const QWidget* from, FocusLoss why) {
  Data* const left = LivingWindowOf(from);
  if (!left) return;
  Data& root = left->Root();
  const QWidget* now = root.widget->window()->focusWidget();
  if (now == root.widget || root.widget->isAncestorOf(now)) return;
  if (Data* had = Assign(root, nullptr, false)) had->lostFocus(why);
}

/// If the focus is in that window, it comes to rest outside. Answers who had it.
Data* Withdraw(Data& window) {
  Data& root = window.Root();
  if (!window.Contains(root.focus)) return nullptr;
  if (root.focus->menu) root.focus->menu->close();  // what it would change, nobody would commit
  Data* const rest = window.parent ? window.parent : &root;
  if (root.Contains(Data::Of(root.widget->window()->focusWidget()))) Lead(rest->widget, Qt::OtherFocusReason);
  return Assign(root, rest, true);
}

void Tell(Data* had, Data& has, FocusLoss why) {
  if (had == &has) return;
  if (had) had->lostFocus(why);
  if (has.HasFocus()) has.gotFocus();
}

}  // namespace

void Give(Data& window, FocusLoss why, Qt::FocusReason reason) {
  if (!window.IsUsable()) return;
  const Windows::InUse inUse;
  const QWidget* from = window.widget->window()->focusWidget();
  Data* const had = Assign(window.Root(), &window, false);
  if (had != &window || Data::Of(from) != &window) Lead(window.keys, reason);
  NoticeDeparture(from, why);
  Tell(had, window, why);
}

void TakeFor(Data& window, const Callback& change) {
  const Windows::InUse inUse;
  Data* const had = Withdraw(window);
  {
    const QScopedValueRollback scope(leading, true);  // where Qt moves it now is not the user's doing
    change();
  }
  if (had) had->lostFocus(FocusLoss::Taken);
}

void Clear(Data& window, FocusLoss why) {
  Data* const holder = window.Root().focus;
  if (window.Contains(holder) && holder->HasFocus()) Withdraw(*holder)->lostFocus(why);
}

void Start(Data& root) {
  if (!root.widget->window()->focusWidget()) Rest(root);
}

void Follow(QWidget* from, QWidget* to) {
  // A menu bar only borrows the keys, at a touch of Alt already, and hands them back.
  if (leading || qobject_cast<QMenuBar*>(to)) return;
  const Windows::InUse inUse;
  NoticeDeparture(from, FocusLoss::Left);
  Data* const window = LivingWindowOf(to);
  if (!window || window->Root().focus == window || to != to->window()->focusWidget()) return;
  if (!window->IsUsable()) return Rest(window->Root());  // it was hidden while the menu bar had the keys
  const bool rests = !window->isTabStop && !window->takesKeys;
  Data* const had = Assign(window->Root(), window, rests);
  Tell(had, *window, FocusLoss::Left);
}

}  // namespace Gui::Focus
