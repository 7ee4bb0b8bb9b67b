#pragma once

#include "platform/windows/detail/WindowData.h"

/// The layer keeps the focus itself, one for each root, and Qt's follows: Qt's own also goes with every popup and
/// activation, and wanders to the next field when one is hidden.
namespace Gui::Focus {

/// Tells the window that had it, then the one that gets it.
void Give(Window::Data& window, FocusLoss why, Qt::FocusReason reason);
/// If the focus is in that window, nobody has it afterwards.
void Clear(Window::Data& window, FocusLoss why);
/// Makes a change after which the window cannot keep the focus, then tells who had it that it was taken.
void TakeFor(Window::Data& window, const Callback& change);
/// Lets the keys go to a new root, unless they have somewhere to go.
void Start(Window::Data& root);
/// Qt has moved its focus. Unless that was for the layer, a menu or the activation of a window, the user went on.
void Follow(QWidget* from, QWidget* to);

}  // namespace Gui::Focus
