#include "platform/windows/Application.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QScopedValueRollback>
#include <QThread>
#include <QTimer>
#include <clocale>
#include <cstdio>
#include <limits>
#include <optional>

#include "platform/threads/EventLoop.h"
#include "platform/windows/detail/Focus.h"
#include "platform/windows/detail/Input.h"
#include "platform/windows/detail/Look.h"
#include "platform/windows/detail/Timers.h"
#include "platform/windows/detail/Windows.h"

namespace Gui {

namespace {

/// Leaves out what Qt says about having no desktop.
void PrintMessage(QtMsgType, const QMessageLogContext&, const QString& message) {
  if (message.contains(u"XDG_RUNTIME_DIR") || message.startsWith(u"This plugin does not support")) return;
  std::fprintf(stderr, "%s\n", qUtf8Printable(message));
}

/// What must be settled before Qt starts.
struct Start {
  explicit Start(Application::Screen screen) {
    const bool offscreen = screen == Application::Screen::Offscreen && qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM");
    count = offscreen ? 3 : 1;
    words[count] = nullptr;
    qInstallMessageHandler(PrintMessage);
    QApplication::setDesktopSettingsAware(false);
    qputenv("QT_NO_GLIB", "1");  // the loop below counts on the order in which Qt's own dispatcher works
  }

  char option[10] = "-platform", platform[10] = "offscreen";
  char* words[4] = {program_invocation_name, option, platform, nullptr};
  int count;
};

/// Joins the thread's queue and Qt's loop. The platform's waits serve the queue and sleep here; a loop that Qt runs
/// itself, as under a modal box, serves the queue before it sleeps.
class QtApplication final : private Start, public QApplication, private EventLoop {
 public:
  explicit QtApplication(Application::Screen screen) : Start(screen), QApplication(count, words) {
    qunsetenv("QT_NO_GLIB");
    std::setlocale(LC_ALL, "C");  // Qt has set the user's
    setQuitOnLastWindowClosed(false);
    ApplyLook();
    windows_.emplace();
    connect(this, &QApplication::focusChanged, this, [this](QWidget* from, QWidget* to) {
      if (windows_) Focus::Follow(from, to);
    });
    connect(events_, &QAbstractEventDispatcher::awake, this, [this] { ++rounds_; });
    connect(events_, &QAbstractEventDispatcher::aboutToBlock, this, [this] { BeforeSleep(); });
    SetEventLoop(this);
  }

  ~QtApplication() override {
    SetEventLoop(nullptr);
    windows_.reset();
    Timers::Reset();
  }

  bool notify(QObject* receiver, QEvent* event) override {
    if (QThread::currentThread() != thread() || !windows_) return QApplication::notify(receiver, event);
    const bool fromScreen = event->spontaneous() && receiver->isWindowType();
    const bool fromKeys = event->type() == QEvent::Shortcut || event->type() == QEvent::InputMethod;
    if ((fromScreen || fromKeys) && IsInOwnSleep() && !sleep_->takesInput && input_.Drop(*event)) return true;
    if (!receiver->isWidgetType() && !receiver->isWindowType()) return QApplication::notify(receiver, event);

    const Windows::InUse inUse;
    if (!receiver->isWidgetType()) return QApplication::notify(receiver, event);
    const QPointer widget(static_cast<QWidget*>(event->isInputEvent() ? receiver : nullptr));
    const bool handled = input_.Take(*static_cast<QWidget*>(receiver), *event) || QApplication::notify(receiver, event);
    if (widget) input_.Finish(*widget, *event);
    return handled;
  }

  /// False when there were none.
  bool HandleEvents(QEventLoop::ProcessEventsFlags flags) {
    if (!windows_->IsInUse() && thread()->loopLevel() == 0) sendPostedEvents(nullptr, QEvent::DeferredDelete);
    return events_->processEvents(flags);
  }

 private:
  struct Sleeping {
    int loopLevel;
    bool takesInput;
    std::uint64_t round;
  };

  void Sleep(std::uint32_t limit, bool takesInput) noexcept override {
    const QScopedValueRollback<std::optional<Sleeping>> scope(sleep_,
                                                              {{thread()->loopLevel(), takesInput, rounds_ + 1}});
    QTimer alarm;
    alarm.setSingleShot(true);
    alarm.setTimerType(Qt::PreciseTimer);
    if (limit != INFINITE) alarm.start(std::min<std::uint32_t>(limit, std::numeric_limits<int>::max()));
    HandleEvents(QEventLoop::WaitForMoreEvents);
  }

  void WakeUp() noexcept override { events_->wakeUp(); }

  bool IsInOwnSleep() const { return sleep_ && sleep_->loopLevel == thread()->loopLevel(); }

  void BeforeSleep() {
    const std::uint64_t round = IsInOwnSleep() ? sleep_->round : rounds_;
    try {
      if (!IsInOwnSleep()) PumpMessages();
    } catch (...) {
      PrintCaughtException();
      WakeUp();
    }
    if (rounds_ != round) WakeUp();  // a loop inside this round may have used up the call to wake
  }

  QAbstractEventDispatcher* const events_ = eventDispatcher();
  std::optional<Windows> windows_;
  Input input_;
  std::optional<Sleeping> sleep_;  ///< the innermost
  std::uint64_t rounds_ = 0;
};

QtApplication* running = nullptr;

}  // namespace

struct Application::Data {
  QtApplication application;
};

Application::Application(Screen screen) : data_(new Data{QtApplication(screen)}) { running = &data_->application; }

Application::~Application() { running = nullptr; }

bool Application::Exists() { return running != nullptr; }

bool Application::HasDisplay() {
  return !qEnvironmentVariableIsEmpty("DISPLAY") || !qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY");
}

void Application::ProcessEvents() {
  // Whatever is posted, to the thread or to Qt, wakes Qt's loop, and that counts as an event.
  do {
    PumpMessages();
  } while (running && running->HandleEvents(QEventLoop::AllEvents));
}

int Application::WindowCount() { return running ? Windows::Get().Count() : 0; }

int Application::TimerCount() { return Timers::Count(); }

}  // namespace Gui
