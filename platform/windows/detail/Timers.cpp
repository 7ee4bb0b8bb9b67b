/*
 * Runs the timers of all windows from one schedule, ordered by due time, with a single QTimer set
 * to the earliest turn. Each tick puts the timer's next turn into the schedule before its callback
 * runs, so the callback may stop or restart it. The clock shares this state: it can be stopped and
 * moved on by hand, which ticks the timers in order without real waiting.
 */
#include "platform/windows/detail/Timers.h"

#include <QDateTime>
#include <QTimer>
#include <chrono>
#include <limits>

#include "platform/windows/Application.h"
#include "platform/windows/detail/WindowData.h"
#include "platform/windows/detail/Windows.h"

namespace Gui {

namespace {

using Milliseconds = std::int64_t;

struct Schedule {
  struct Entry {
    Window::Data* window;
    int id;
  };
  // The counter keeps keys unique and lets timers that are due together tick in order of entry.
  std::map<std::pair<Milliseconds, std::uint64_t>, Entry> turns;
  std::uint64_t lastTurn = 0;
  std::vector<const Callback*> ticking;
  std::unique_ptr<QTimer> alarm;

  struct Moment {
    Milliseconds ticks, sinceEpoch;
  };
  std::optional<Moment> stoppedAt;
  Milliseconds advanced = 0;
} schedule;

Milliseconds RealTicks() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

Milliseconds Ticks() { return (schedule.stoppedAt ? schedule.stoppedAt->ticks : RealTicks()) + schedule.advanced; }

Milliseconds NextDue() {
  return schedule.turns.empty() ? std::numeric_limits<Milliseconds>::max() : schedule.turns.begin()->first.first;
}

void TickWhatIsDue();

void SetAlarm() {
  if (schedule.stoppedAt || schedule.turns.empty()) {
    if (schedule.alarm) schedule.alarm->stop();
    return;
  }
  if (!schedule.alarm) {
    schedule.alarm = std::make_unique<QTimer>();
    schedule.alarm->setSingleShot(true);
    schedule.alarm->setTimerType(Qt::PreciseTimer);
    schedule.alarm->callOnTimeout([] { Windows::Get().Post(TickWhatIsDue); });
  }
  // An alarm cut short by the limit finds nothing due and sets itself again.
  schedule.alarm->start(std::clamp<Milliseconds>(NextDue() - Ticks(), 0, std::numeric_limits<int>::max()));
}

void Enter(Window::Data& window, int id, Milliseconds due) {
  // Stop needs the key to take the turn out, so the timer keeps it.
  schedule.turns[window.timers.at(id).turn = {due, ++schedule.lastTurn}] = {&window, id};
  SetAlarm();
}

void TickFirst() {
  const Milliseconds due = NextDue(), now = Ticks();
  const auto [window, id] = schedule.turns.extract(schedule.turns.begin()).mapped();
  // A copy, so that the callback lives on while it runs, even if it stops its own timer.
  const Window::Data::Timer timer = window->timers.at(id);
  // With a period of 100 and due at 1000: at 1030 the next turn is 1100, at 1250 it is 1350.
  Enter(*window, id, (due + timer.period > now ? due : now) + timer.period);  // missed ticks are not made up for
  // A tick that waits, or shows a message, is not overtaken by its own next one.
  if (std::ranges::count(schedule.ticking, timer.tick.get())) return;
  schedule.ticking.push_back(timer.tick.get());
  window->Run(*timer.tick);
  schedule.ticking.pop_back();
}

void TickWhatIsDue() {
  // The time is read once, so turns entered meanwhile wait for the next alarm and cannot hold the
  // loop.
  for (const Milliseconds now = Ticks(); !schedule.stoppedAt && NextDue() <= now;) TickFirst();
  SetAlarm();
}

}  // namespace

void Timers::Start(Window::Data& window, int id, std::uint32_t milliseconds, Callback tick) {
  const auto replaced = Stop(window, id);
  // A period of zero would keep Advance in its loop for ever.
  const std::uint32_t period = std::max(milliseconds, 1u);
  window.timers[id] = {std::make_shared<Callback>(std::move(tick)), period, {}};
  Enter(window, id, Ticks() + period);
}

std::shared_ptr<Callback> Timers::Stop(Window::Data& window, int id) {
  const auto timer = window.timers.extract(id);
  if (!timer) return nullptr;
  schedule.turns.erase(timer.mapped().turn);
  SetAlarm();
  return timer.mapped().tick;
}

int Timers::Count() { return static_cast<int>(schedule.turns.size()); }

void Timers::Reset() { schedule = {}; }

std::int64_t Timers::MillisecondsSinceEpoch() {
  const Milliseconds real = schedule.stoppedAt ? schedule.stoppedAt->sinceEpoch : QDateTime::currentMSecsSinceEpoch();
  return real + schedule.advanced;
}

LocalTime Clock::Now() {
  const QDateTime now = QDateTime::fromMSecsSinceEpoch(Timers::MillisecondsSinceEpoch());
  const QDate date = now.date();
  const QTime time = now.time();
  return {date.year(), date.month(), date.day(), time.hour(), time.minute(), time.second(), time.msec()};
}

std::uint32_t Clock::TickCount() { return static_cast<std::uint32_t>(Ticks()); }

void Clock::Stop() {
  if (!schedule.stoppedAt) schedule.stoppedAt = {RealTicks(), QDateTime::currentMSecsSinceEpoch()};
  SetAlarm();
}

void Clock::Advance(std::uint32_t milliseconds, const std::function<void()>& afterTick) {
  const auto moveTo = [](Milliseconds time) { schedule.advanced += std::max<Milliseconds>(time - Ticks(), 0); };
  const Milliseconds end = Ticks() + milliseconds;
  while (NextDue() <= end) {
    // The clock moves first, so that the callback sees its due time. Timers of 300 and 500,
    // started at 0 with the clock stopped, tick at 300, 500, 600, 900 and 1000 in an advance of
    // 1000.
    moveTo(NextDue());
    TickFirst();
    if (afterTick) afterTick();
  }
  moveTo(end);
  SetAlarm();
}

}  // namespace Gui
