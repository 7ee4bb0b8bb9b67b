#pragma once

#include "platform/windows/Window.h"

namespace Gui::Timers {

void Start(Window::Data& window, int id, std::uint32_t milliseconds, Callback tick);
/// Answers the timer's callback, for the caller to drop when it suits him.
std::shared_ptr<Callback> Stop(Window::Data& window, int id);
int Count();
/// What the clock shows, without a time zone.
std::int64_t MillisecondsSinceEpoch();
/// The Application ends: the next one finds a clock that runs.
void Reset();

}  // namespace Gui::Timers
