#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "platform/text/Text.h"

namespace Gui {

/// Lets the calling thread, an apartment, have windows while it lives. The thread then sleeps in the windows' loop:
/// RunMessageLoop serves windows and queue alike, and a wait with Serve::Messages paints but takes no input.
class Application {
 public:
  enum class Screen {
    Desktop,
    Offscreen,  ///< unless QT_QPA_PLATFORM names another
  };
  explicit Application(Screen screen);
  ~Application();
  Application(const Application&) = delete;
  Application& operator=(const Application&) = delete;

  static bool Exists();
  /// Whether there is a desktop to open windows on.
  static bool HasDisplay();
  /// Serves the thread's queue and what the windows have to do, painting and deleting too, until nothing is left.
  static void ProcessEvents();
  /// What is there at all: windows that are not yet deleted, and running timers.
  static int WindowCount();
  static int TimerCount();

 private:
  struct Data;
  const std::unique_ptr<Data> data_;
};

struct LocalTime {
  int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0, millisecond = 0;
};

/// The one clock of the windows' timers, and the time of day of the controls.
namespace Clock {

LocalTime Now();
/// Milliseconds; they wrap at 32 bits.
std::uint32_t TickCount();

/// From now on the clock moves by Advance alone.
void Stop();
/// Every timer that falls due ticks, in its order and at its time; the callback follows each tick.
void Advance(std::uint32_t milliseconds, const std::function<void()>& afterTick = {});

}  // namespace Clock

}  // namespace Gui
