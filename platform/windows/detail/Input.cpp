#include "platform/windows/detail/Input.h"

#include <QApplication>
#include <QKeyEvent>
#include <QTextLayout>
#include <QToolTip>

#include "platform/windows/detail/Focus.h"

namespace Gui {

namespace {

using Data = Window::Data;

constexpr int kToolTipWidth = 300, kToolTipBorders = 12, kToolTipMilliseconds = 20'000;

bool IsEnter(const QKeyEvent& event) { return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter; }

bool IsTab(const QKeyEvent& event) {
  return (event.key() == Qt::Key_Tab || event.key() == Qt::Key_Backtab) &&
         !(event.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
}

/// Qt would guess whether a text is markup, and wrap at a width of its own.
QString AsToolTip(const Text& text) {
  const QString plain = ToQt(text).remove(u'\r').replace(u'\n', QChar::LineSeparator);
  QTextLayout layout(plain, QToolTip::font());
  QTextOption option;
  option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
  layout.setTextOption(option);
  QStringList lines;
  layout.beginLayout();
  for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
    line.setLineWidth(kToolTipWidth - kToolTipBorders);
    lines.append(plain.mid(line.textStart(), line.textLength()).trimmed().toHtmlEscaped());
  }
  layout.endLayout();
  return QStringLiteral("<p style='white-space:pre'>%1</p>").arg(lines.join(u"<br>"));
}

bool ShowToolTip(const Data* window, const QHelpEvent& event) {
  while (window && window->toolTip.empty()) window = window->parent;
  if (!window) return false;
  QToolTip::showText(event.globalPos(), AsToolTip(window->toolTip), window->widget, window->widget->rect(),
                     kToolTipMilliseconds);
  return true;
}

bool AskForHelp(const Data* window) {
  for (std::uint32_t helpId = 0; window; window = window->parent) {
    if (helpId == 0) helpId = window->helpId;
    if (!window->help) continue;
    window->help(helpId);
    return true;
  }
  return false;
}

bool OfferTab(const Data* window, bool backwards) {
  for (; window; window = window->parent) {
    if (window->tabKey(backwards) || !window->alive) return true;
  }
  return false;
}

}  // namespace

bool Input::Take(QWidget& receiver, QEvent& event) {
  switch (event.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
      pressed_ = &receiver;
      break;
    case QEvent::MouseButtonRelease:
      pressed_ = nullptr;
      break;
    case QEvent::ShortcutOverride:  // comes before each press; an open list closes on this one already
      keyBegunInPopup_ = receiver.window()->windowType() == Qt::Popup;
      return false;
    case QEvent::FocusOut:
      enterBegunIn_ = {};
      return false;
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
    case QEvent::ToolTip:
    case QEvent::Resize:
      break;
    default:
      return false;
  }
  Data* const window = Data::Of(&receiver);
  if (!window || !window->alive) return false;
  switch (event.type()) {
    case QEvent::KeyPress:
      return KeyDown(*window, static_cast<QKeyEvent&>(event));
    case QEvent::KeyRelease:
      return KeyUp(*window, static_cast<QKeyEvent&>(event));
    case QEvent::ToolTip:
      return ShowToolTip(window, static_cast<QHelpEvent&>(event));
    case QEvent::Resize:
      window->NoticeSize();
      return false;
    case QEvent::MouseButtonRelease:
      return Release(*window, static_cast<QMouseEvent&>(event));
    default:
      return Press(*window, receiver, static_cast<QMouseEvent&>(event));
  }
}

void Input::Finish(QWidget& receiver, const QEvent& event) {
  if (event.type() != QEvent::KeyPress || !IsTab(static_cast<const QKeyEvent&>(event))) return;
  Data* const window = Data::Of(receiver.window()->focusWidget());
  if (window && window->HasFocus()) ScrollTo(*window);
}

// A click commits at the release: a message or a wait between press and release would swallow it.
bool Input::Press(Data& window, QWidget& receiver, const QMouseEvent& event) {
  const bool beginsClick = event.button() == Qt::LeftButton && window.WantsClicks();
  clickBegunIn_ = beginsClick ? window.Handle() : Window();
  if (beginsClick || !window.IsUsable() || !window.FocusesOnPress(receiver)) return beginsClick;
  Focus::Give(window, FocusLoss::Left, Qt::MouseFocusReason);
  return !window.IsUsable();
}

bool Input::Release(Data& window, const QMouseEvent& event) {
  if (event.button() != Qt::LeftButton || std::exchange(clickBegunIn_, {}).Get() != &window) return false;
  if (window.widget->rect().contains(window.widget->mapFromGlobal(event.globalPosition().toPoint()))) window.Click();
  return true;
}

bool Input::KeyDown(Data& window, const QKeyEvent& event) {
  if (IsTab(event)) return OfferTab(&window, event.key() == Qt::Key_Backtab || event.modifiers() & Qt::ShiftModifier);
  if (event.key() == Qt::Key_F1) return event.isAutoRepeat() || AskForHelp(&window);
  if (!IsEnter(event) || !window.HasFocus()) return false;
  if (!std::exchange(keyBegunInPopup_, false) && !event.isAutoRepeat()) enterBegunIn_ = window.Handle();
  return true;
}

bool Input::KeyUp(Data& window, const QKeyEvent& event) {
  if (!IsEnter(event) || event.isAutoRepeat() || std::exchange(enterBegunIn_, {}).Get() != &window) return false;
  if (window.HasFocus()) window.Entered();
  return true;
}

bool Input::Drop(QEvent& event) {
  switch (event.type()) {
    case QEvent::MouseButtonRelease:
      clickBegunIn_ = {};
      if (pressed_) {
        const QPoint nowhere(-10'000, -10'000);
        QMouseEvent release(QEvent::MouseButtonRelease, nowhere, nowhere, Qt::LeftButton, Qt::NoButton, {});
        QApplication::sendEvent(pressed_, &release);
      }
      break;
    case QEvent::KeyRelease:
      enterBegunIn_ = {};
      break;
    case QEvent::Close:
    case QEvent::Shortcut:
    case QEvent::InputMethod:
    case QEvent::DragEnter:
    case QEvent::DragMove:
    case QEvent::Drop:
      break;
    default:
      if (!event.isInputEvent()) return false;
  }
  event.ignore();
  return true;
}

}  // namespace Gui
