/*
 * Describes the visible windows as a list of things, and plays the user on them by sending mouse
 * and key events straight to the Qt widgets. Each action makes a Step, which holds the window and
 * activates its top window. Actions of the mouse then call Reach, to close popups and scroll,
 * before they work out where to click, since both can move the target. The answers tell whether
 * the user could make the gesture, not whether the control acted on it.
 */
#include "platform/windows/Screen.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QKeyEvent>
#include <QMenu>

#include "platform/windows/Widgets.h"
#include "platform/windows/detail/Targets.h"
#include "platform/windows/detail/WindowData.h"
#include "platform/windows/detail/Windows.h"

namespace Gui {

namespace {

// A parent comes before its children, and a hidden window hides all below it.
void Describe(Window::Data& window, std::vector<Thing>& things) {
  if (!window.shown) return;
  window.Describe(things);
  for (Window::Data* child : window.children) Describe(*child, things);
}

// Keeps a description on one line: a text of "a", carriage return, line feed, "b" becomes {a b}.
QString InBraces(const Text& text) { return u'{' + ToQt(text).remove(u'\r').replace(u'\n', u' ') + u'}'; }

/// One step of the user on a window. It has a handle of its own: the caller's may go with what the step does.
class Step {
 public:
  // On a window that is not visible the Step stays false. An open popup is left active here, so
  // that keys can still reach it.
  explicit Step(const Window& target) : window(target) {
    if (!window.IsVisible()) return;
    inUse_.emplace();
    top_ = window.Get()->widget->window();
    if (QApplication::activeWindow() != top_ && !QApplication::activePopupWidget()) QApplication::setActiveWindow(top_);
  }

  explicit operator bool() const { return inUse_.has_value(); }

  /// The mouse goes to the window.
  bool Reach() const {
    if (!*this) return false;
    while (QWidget* popup = QApplication::activePopupWidget()) {
      // A popup that refuses to close would otherwise keep this loop running for ever.
      if (!popup->close()) break;
    }
    QApplication::setActiveWindow(top_);
    ScrollTo(*window.Get());
    return true;
  }

  /// Near the left edge, where a field of several parts has its first.
  bool ClickWindow() const {
    if (!Reach()) return false;
    QWidget* const widget = window.Get()->widget;
    // A field 100 wide is clicked at 10 from its left edge, one 12 wide at 6, so the place stays
    // inside a narrow one.
    const QPoint place(std::min(widget->width() / 2, 10), widget->height() / 2);
    QWidget* const part = widget->childAt(place);
    // An event sent directly is not passed down to the child under the mouse, so the child is
    // looked up and the place converted to its coordinates.
    return Click(part ? Target{part, part->mapFrom(widget, place)} : Target{widget, place});
  }

  static bool Click(const Target& target, Qt::MouseButton button = Qt::LeftButton) {
    // A handler of one event may destroy the widget; the remaining events are then left out.
    const QPointer widget(target.widget);
    if (!widget) return false;
    const QPoint onScreen = widget->mapToGlobal(target.place);
    for (const auto type : {QEvent::MouseMove, QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
      QMouseEvent event(type, target.place, onScreen, type == QEvent::MouseMove ? Qt::NoButton : button,
                        type == QEvent::MouseButtonPress ? button : Qt::NoButton, {});
      // On release, the set of buttons still held is already empty, as Qt reports it.
      if (widget) QApplication::sendEvent(widget, &event);
    }
    return true;
  }

  /// Each event goes to where the keys go by then.
  void Stroke(QKeyCombination key, const QString& text = {}) const {
    // Qt asks with ShortcutOverride first whether the focused widget wants the key for itself, and
    // the same order is kept here.
    for (const auto type : {QEvent::ShortcutOverride, QEvent::KeyPress, QEvent::KeyRelease}) {
      QWidget* const top = QApplication::activePopupWidget() ? QApplication::activePopupWidget() : top_.data();
      QKeyEvent event(type, key.key(), key.keyboardModifiers(), text);
      if (top) QApplication::sendEvent(top->focusWidget() ? top->focusWidget() : top, &event);
    }
  }

  void Type(const Text& text) const {
    // Qt's codes for Latin letters are those of the capitals, so "a" goes as Key_A, while the text
    // with it stays "a".
    for (const QChar character : ToQt(text)) Stroke(static_cast<Qt::Key>(character.toUpper().unicode()), character);
  }

  /// False when the field does not take the focus, and keys would go elsewhere.
  bool SelectAll() const {
    if (!window.HasFocus()) return false;
    Stroke(Qt::CTRL | Qt::Key_A);
    return true;
  }

  /// Clicks the signs of the entry's parents that are closed.
  Target OpenWayTo(TreeItem item, bool sign) const {
    // Works from the outermost parent inwards, because an entry has no place on the screen until
    // all its parents are open. A parent that is open already is not clicked, as that would close
    // it.
    const Tree tree(window);
    const TreeItem parent = tree.ParentOf(item);
    if (parent != kNoItem) {
      const Target parentSign = OpenWayTo(parent, true);
      if (!tree.IsExpanded(parent)) Click(parentSign);
    }
    // Worked out last, since opening the parents moves the entries below them.
    return EntryTarget(tree, item, sign);
  }

  const Window window;

 private:
  std::optional<Windows::InUse> inUse_;
  QPointer<QWidget> top_;
};

}  // namespace

// The text stands in braces even when empty, and an empty name leaves two spaces, so the first
// words keep their order. Icon and points appear whenever they are set, also with 0.
Text Thing::Line() const {
  QStringList words{ToQt(kind), ToQt(name), InBraces(text)};
  if (readOnly) words << "readonly";
  if (disabled) words << "disabled";
  if (selected) words << "selected";
  if (focus) words << "focus";
  if (lit) words << "lit";
  if (icon) words << "icon=" + QString::number(*icon);
  if (points) words << "points=" + QString::number(*points);
  if (cut) words << "cut";
  if (!tip.empty()) words << "tip=" + InBraces(tip);
  return FromQt(words.join(u' '));
}

std::vector<Thing> DescribeScreen(const Window& window) {
  std::vector<Thing> things;
  if (window.IsVisible()) Describe(*window.Get(), things);
  return things;
}

bool SaveScreenshot(const Window& window, const Text& path) {
  // The widget is painted into a picture of its own, so other windows in front of it do not show.
  return window && window.Get()->widget->grab().save(ToQt(path), "PNG");
}

bool User::Click(const Window& window) { return Step(window).ClickWindow(); }

bool User::ClickTab(const Window& tabStrip, int index) {
  const Step step(tabStrip);
  return step.Reach() && Step::Click(TabTarget(step.window, index));
}

bool User::ClickEntry(const Window& tree, TreeItem item) {
  const Step step(tree);
  return item != kNoItem && step.Reach() && Step::Click(step.OpenWayTo(item, false));
}

// An entry without children has no sign to click, and gives false before anything is touched.
bool User::ToggleEntry(const Window& tree, TreeItem item) {
  const Step step(tree);
  return !Tree(tree).ChildrenOf(item).empty() && item != kNoItem && step.Reach() &&
         Step::Click(step.OpenWayTo(item, true));
}

bool User::ChooseFromMenu(const Window& tree, TreeItem item, const Text& line) {
  const Step step(tree);
  const Target entry = step.Reach() ? step.OpenWayTo(item, false) : Target();
  if (!Step::Click(entry, Qt::RightButton)) return false;
  // The right click was made, but a disabled window opens no menu.
  if (!step.window.IsEnabled()) return true;
  // Mouse events sent directly bring no request for a menu with them, so it is sent separately.
  QContextMenuEvent request(QContextMenuEvent::Mouse, entry.place, entry.widget->mapToGlobal(entry.place));
  QApplication::sendEvent(entry.widget, &request);
  // The menu must be open by the time the event returns; one that ran its own loop inside the
  // handler would hold up this call.
  auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
  if (!menu) return false;
  for (QAction* action : menu->actions()) {
    if (action->text() == WithoutMnemonic(line)) return Step::Click({menu, menu->actionGeometry(action).center()});
  }
  // A menu without that line is not left open for the next step.
  menu->close();
  return false;
}

bool User::Type(const Window& field, const Text& text) {
  const Step step(field);
  if (!step.ClickWindow()) return false;
  // The old content is selected first, so typing replaces it. An empty text types nothing, and
  // needs Delete to clear the field.
  if (step.SelectAll()) text.empty() ? step.Stroke(Qt::Key_Delete) : step.Type(text);
  return true;
}

// Without a click or a selection: the text goes to whatever has the focus in that window or in an
// open popup.
void User::TypeOn(const Window& window, const Text& text) {
  if (const Step step(window); step) step.Type(text);
}

bool User::Paste(const Window& field, const Text& text) {
  const Step step(field);
  if (!step.ClickWindow()) return false;
  // Replaces what the clipboard held, and does not put it back.
  QApplication::clipboard()->setText(ToQt(text));
  if (step.SelectAll()) step.Stroke(Qt::CTRL | Qt::Key_V);
  return true;
}

bool User::Key(const Window& window, const Text& name) {
  const Step step(window);
  const QKeySequence sequence(ToQt(name).replace("PageUp", "PgUp").replace("PageDown", "PgDown"),
                              QKeySequence::PortableText);
  // Exactly one stroke is accepted: an empty name, a sequence of several strokes or an unknown key
  // gives false.
  if (!step || sequence.count() != 1 || sequence[0].key() == Qt::Key_unknown) return false;
  const Qt::KeyboardModifiers modifiers = sequence[0].keyboardModifiers();
  const bool shifted = modifiers == Qt::ShiftModifier;
  // Qt reports Shift and Tab together as a key of its own.
  const Qt::Key key = shifted && sequence[0].key() == Qt::Key_Tab ? Qt::Key_Backtab : sequence[0].key();
  QString text;
  // Only a plain or shifted character key carries text: A gives "a", Shift+A gives "A", Ctrl+A
  // gives none. Keys such as F1 have codes beyond this range.
  if (key <= Qt::Key_ydiaeresis && (shifted || !modifiers)) text = shifted ? QChar(key) : QChar(key).toLower();
  step.Stroke(QKeyCombination(modifiers, key), text);
  return true;
}

bool User::OpenList(const Window& comboBox) {
  if (!comboBox || !qobject_cast<QComboBox*>(comboBox.Get()->widget)) return false;
  // A list that is open stays so, without another click.
  return ComboBox(comboBox).IsOpen() || Click(comboBox);
}

bool User::Pick(const Window& comboBox, const Text& entry) {
  const Step step(comboBox);
  const ComboBox list(comboBox);
  if (!OpenList(list)) return false;
  // The click was made but opened nothing, so there is no entry to choose.
  if (!list.IsOpen()) return true;
  const auto* box = static_cast<QComboBox*>(list.Get()->widget);
  // A text that is not found gives row -1, and with it an invalid index.
  const QModelIndex index = box->model()->index(box->findText(ToQt(entry)), 0);
  if (!index.isValid()) {
    list.Close();
    return false;
  }
  // Scrolling comes before the place is taken, as an entry out of sight cannot be clicked. The
  // click goes to the viewport, the widget in which the view shows its entries.
  box->view()->scrollTo(index);
  return Step::Click({box->view()->viewport(), box->view()->visualRect(index).center()});
}

}  // namespace Gui
