#pragma once

#include "platform/windows/Window.h"

class QWidget;

namespace Gui {

/// For a host that is made of Qt widgets itself: a panel that fills its widget, now and at every later size.
Window PanelIn(QWidget* host);

}  // namespace Gui
