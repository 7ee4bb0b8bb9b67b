#pragma once

#include <QPointer>
#include <QWidget>

#include "platform/windows/Window.h"

class QKeyEvent;
class QMouseEvent;

namespace Gui {

/// What mouse and keys do alike in all kinds of window: focus, clicks, Return, Tab, F1 and tooltips.
class Input {
 public:
  /// Sees every event of a widget before Qt does. True when nothing is left to do.
  bool Take(QWidget& receiver, QEvent& event);
  /// Follows an event that Take has left to Qt, or not.
  void Finish(QWidget& receiver, const QEvent& event);
  /// Throws away an event from the screen, if it is input. A drag or a pressed button ends without effect.
  bool Drop(QEvent& event);

 private:
  bool Press(Window::Data& window, QWidget& receiver, const QMouseEvent& event);
  bool Release(Window::Data& window, const QMouseEvent& event);
  bool KeyDown(Window::Data& window, const QKeyEvent& event);
  bool KeyUp(Window::Data& window, const QKeyEvent& event);

  QPointer<QWidget> pressed_;
  Window clickBegunIn_, enterBegunIn_;
  bool keyBegunInPopup_ = false;
};

}  // namespace Gui
