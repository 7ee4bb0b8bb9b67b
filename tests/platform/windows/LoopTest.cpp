/*
 * Runs the message loop, waits and timers against real Qt events sent to a host window, where the
 * library's panel is a child. The helpers differ in who turns the loop: WaitWhile runs the work
 * inside a wait that serves messages, LoopWhile inside the message loop itself. Waits paint and
 * serve queued work but drop the user's input, except for a modal box opened within them. Further
 * tests cover the Return key, the host's menu bar, pasting, nested waits and the host's end.
 */
#include <QtTest/qtestkeyboard.h>
#include <QtTest/qtestmouse.h>

#include <QAbstractEventDispatcher>
#include <QClipboard>
#include <QDialog>
#include <QLineEdit>
#include <QMenuBar>
#include <QMimeData>
#include <QWindow>

#include "platform/windows/QtBridge.h"
#include "tests/platform/windows/WindowsTest.h"

namespace Gui {
namespace {

constexpr std::uint32_t kPatience = 10'000;

/// Here the input comes the way that a screen's does, and the windows lie in a host of Qt's.
class LoopTest : public WindowsTest {
 protected:
  LoopTest() {
    // The windows of these tests lie in the host, so the fixture's own top window would merely
    // disturb the count at the end.
    top.Destroy();
    host->resize(300, 200);
    host->show();
    button.OnClicked(Note("clicked"));
    Application::ProcessEvents();
  }

  /// Runs the work out of Qt's loop, whoever turns that next.
  void FromLoop(const Callback& work) { QMetaObject::invokeMethod(qApp, work, Qt::QueuedConnection); }
  void WaitWhile(const Callback& work) {
    Event done(true);
    // Setting the event after the work ends the wait below; until then the captured references
    // stay valid because this function does not return.
    FromLoop([&] { work(), done.Set(); });
    ExpectSoon(done);
  }
  /// A thread that oversleeps finds the signal too, when its limit is over.
  static void ExpectSoon(Event& event) {
    const std::uint32_t start = Clock::TickCount();
    EXPECT_EQ(WaitForAny({&event}, kPatience, Serve::Messages), 0u);
    EXPECT_LT(Clock::TickCount() - start, kPatience / 2);
  }
  void LoopWhile(const Callback& work) {
    FromLoop([&] { work(), PostQuit(); });
    RunMessageLoop();
  }
  void Mouse(QTest::MouseAction action) {
    // The point lies inside the button, which covers 0 to 80 across and 40 to 64 down.
    QTest::mouseEvent(action, host->windowHandle(), Qt::LeftButton, {}, {10, 50});
  }

  // The host is declared first because the members below are created inside it.
  std::unique_ptr<QWidget> host = std::make_unique<QWidget>();
  const Window panel = PanelIn(host.get());
  const Edit field = Field(panel, "field");
  const Button button = Button::Create(panel, {0, 40, 80, 24}, u"Apply");
};

TEST_F(LoopTest, AWaitPaintsAndDropsInputThatTheLoopWouldTake) {
  Event painted(true);
  Canvas::Create(panel, {100, 100, 10, 10}, Canvas::Kind::Led).OnPaint([&](Surface&) { painted.Set(); });
  ExpectSoon(painted);

  field.SetFocus();
  const auto work = [&] {
    QTest::keyClick(host->windowHandle(), 'a');
    Mouse(QTest::MouseClick);
  };
  // The same input is sent twice: dropped during the wait, it must not turn up later either, while
  // the loop delivers it.
  WaitWhile(work);
  Application::ProcessEvents();
  EXPECT_THAT(Told(), IsEmpty());
  LoopWhile(work);
  EXPECT_THAT(Told(), ElementsAre("field left", "clicked"));
  EXPECT_EQ(field.GetText(), u"a");

  // A click that begins before the wait and ends in it must not act.
  Mouse(QTest::MousePress);
  WaitWhile([&] { Mouse(QTest::MouseRelease); });
  EXPECT_THAT(Told(), IsEmpty());
  WaitWhile([&] { User::Click(button); });
  EXPECT_THAT(Told(), ElementsAre("clicked"));
}

TEST_F(LoopTest, ABoxOpenedByACommitInAWaitGetsInputAndServesTheQueue) {
  Dispatcher dispatcher;
  field.OnKillFocus([&](FocusLoss) {
    WaitWhile([&] {
      QDialog box(host.get());
      Event asleep(true);
      // The thread holds the Escape back until the dispatcher is about to sleep. The box then
      // closes only if the posted work wakes its loop and the key gets through despite the outer
      // wait.
      QObject::connect(qApp->eventDispatcher(), &QAbstractEventDispatcher::aboutToBlock, &box, [&] { asleep.Set(); });
      const Thread other = StartThread([&] {
        WaitForAny({&asleep});
        dispatcher.Post([&] { QTest::keyPress(box.windowHandle(), Qt::Key_Escape); });
      });
      box.exec();
      // The thread uses the box and the event, so it must have ended before they go out of scope.
      WaitForAny({&other.Ended()});
      told.push_back("answered");
    });
  });
  field.SetFocus();
  LoopWhile([&] { Mouse(QTest::MouseClick); });
  EXPECT_THAT(Told(), ElementsAre("answered", "clicked"));
}

TEST_F(LoopTest, ReturnActsOnlyWhereItWasPressed) {
  QWindow* const screen = host->windowHandle();
  field.OnEnter(Note("enter"));
  field.SetFocus();
  QTest::keyPress(screen, Qt::Key_Return);
  button.SetFocus();
  QTest::keyRelease(screen, Qt::Key_Return);
  // The press went to the field and the release to the button, so neither acts; the Enter below is
  // pressed and released on the button.
  EXPECT_THAT(Told(), ElementsAre("field taken"));
  QTest::keyClick(screen, Qt::Key_Enter);
  EXPECT_THAT(Told(), ElementsAre("clicked"));
}

TEST_F(LoopTest, TheMenuBarOfTheHostOnlyBorrowsTheKeys) {
  auto* const bar = new QMenuBar(host.get());
  bar->addMenu("&Project");
  bar->show();
  const Panel view = Panel::Create(panel, {0, 80, 200, 40});
  field.SetParent(view);
  // Alt moves Qt's focus to the menu bar and Escape gives it back, so the "5" shows where keys go
  // afterwards.
  const auto visitMenuBar = [&](const Callback& meanwhile) {
    QTest::keyClick(host->windowHandle(), Qt::Key_Alt);
    ASSERT_TRUE(bar->hasFocus());
    meanwhile();
    QTest::keyClick(host->windowHandle(), Qt::Key_Escape);
    QTest::keyClick(host->windowHandle(), '5');
  };

  User::Type(field, u"2");
  visitMenuBar([] {});
  EXPECT_THAT(Told(), IsEmpty());
  EXPECT_EQ(field.GetText(), u"25");

  visitMenuBar([&] { view.Show(false); });
  // Hiding the panel during the visit takes the focus for good, though the menu bar held it at
  // that moment.
  EXPECT_THAT(Told(), ElementsAre("field taken"));
  EXPECT_EQ(field.GetText(), u"25") << "no keys reach a hidden field";
}

TEST_F(LoopTest, MenuAndDropPasteThroughTheFilter) {
  field.OnPaste([](const Text& text) { return u"<" + text + u">"; });
  auto* const box = host->findChild<QLineEdit*>();
  QMimeData dragged;
  dragged.setText("a");
  QDragEnterEvent enter({}, Qt::CopyAction, &dragged, Qt::LeftButton, {});
  QDropEvent drop({}, Qt::CopyAction, &dragged, Qt::LeftButton, {});
  QApplication::sendEvent(box, &enter);
  QApplication::sendEvent(box, &drop);
  EXPECT_TRUE(field.HasFocus()) << "so that leaving it commits";

  const auto openMenu = [&] {
    QContextMenuEvent request(QContextMenuEvent::Mouse, {}, {});
    QApplication::sendEvent(box, &request);
    ASSERT_TRUE(QApplication::activePopupWidget());
  };
  QApplication::clipboard()->setText("b");
  openMenu();
  User::Key(panel, u"P");
  // Drop and menu each went through the filter, which put the brackets around "a" and "b"
  // separately.
  EXPECT_EQ(field.GetText(), u"<a><b>");
  EXPECT_THAT(Told(), IsEmpty());

  openMenu();
  panel.ClearFocus(FocusLoss::Taken);
  EXPECT_FALSE(QApplication::activePopupWidget());
}

TEST_F(LoopTest, ASignalIsNotLostWhileAHandlerWaitsInTurn) {
  for (const Serve serve : {Serve::Nothing, Serve::Messages}) {
    Event outer(true), never(true);
    FromLoop([&] {
      const Thread other = StartThread([&] { outer.Set(); });
      // Waiting for the thread's end makes sure that the outer signal is set while this handler
      // still blocks. The inner waits must not use up the wake-up that the outer wait needs.
      WaitForAny({&other.Ended()}, INFINITE, serve);
      WaitForAny({&never}, 5, serve);
    });
    ExpectSoon(outer);
  }
}

TEST_F(LoopTest, TheThreadSleepsBetweenTicksAndNoTickOvertakesItself) {
  int rounds = 0;
  const QObject counter;
  QObject::connect(qApp->eventDispatcher(), &QAbstractEventDispatcher::awake, &counter, [&] { ++rounds; });
  panel.SetTimer(1, 100, [&] {
    told.push_back("tick");
    Event never(true);
    // Two more ticks fall due during these 250 ms at an interval of 100, and the log must still
    // show one.
    EXPECT_EQ(WaitForAny({&never}, 250, Serve::Messages), WAIT_TIMEOUT);
    panel.KillTimer(1);
    PostQuit();
  });
  RunMessageLoop();
  EXPECT_THAT(Told(), ElementsAre("tick"));
  // The test lasts about 350 ms, so a loop that sleeps wakes a few times, whereas one that polls
  // would far exceed 30.
  EXPECT_LT(rounds, 30);
}

TEST_F(LoopTest, APanelFollowsItsHost) {
  host->resize(400, 300);
  EXPECT_EQ(panel.ClientSize(), (Size{400, 300}));

  auto* const hostsOwn = new QLineEdit(host.get());
  hostsOwn->show();
  User::Click(field);
  hostsOwn->setFocus(Qt::MouseFocusReason);
  EXPECT_THAT(Told(), ElementsAre("field left"));

  User::Click(field);
  // The panel and its field go with the host, so handles to them turn false instead of dangling.
  host.reset();
  EXPECT_FALSE(field);
  PumpMessages();
  EXPECT_EQ(Application::WindowCount(), 0);
}

}  // namespace
}  // namespace Gui
