/*
 * Tests the life, callbacks, visibility, timers and description of windows, using the top-level
 * window and the record of the WindowsTest fixture. Callbacks append words to told, and a test
 * compares the words with the order it expects. Tests that depend on time stop the clock first and
 * advance it by hand, so ticks come at exact milliseconds.
 */
#include <stdexcept>

#include "tests/platform/windows/WindowsTest.h"

namespace Gui {
namespace {

using WindowTest = WindowsTest;

TEST_F(WindowTest, DestroyingDropsAllThatAModuleGaveAtOnce) {
  const auto module = std::make_shared<int>();
  const Panel panel = Panel::Create(top);
  const Edit edit = Edit::Create(panel, {});
  panel.SetHandlerGuard([module](const Callback& handler) { handler(); });
  edit.OnChar([module](char16_t) { return true; });
  edit.SetTimer(1, 10, [module] { FAIL(); });
  edit.Post([module] { FAIL(); });
  ShowPopupMenu(edit, {{1, u"Line"}}, [module](int) {});

  panel.Destroy();
  // The guard and the callbacks above each hold a copy of module. A count of 1 means that Destroy
  // released them all at once, before any message was processed.
  EXPECT_EQ(module.use_count(), 1);
  EXPECT_EQ(Application::TimerCount(), 0);
  EXPECT_FALSE(edit);
  EXPECT_FALSE(Label::Create(panel, {}));
  EXPECT_THAT(top.Children(), IsEmpty());
  // A posted or timed callback that had survived would run here and reach its FAIL.
  PumpMessages();
  EXPECT_EQ(Application::WindowCount(), 1);
}

TEST_F(WindowTest, AWindowIsDeletedOnlyAfterItsEventButThenForSure) {
  for (int round = 0; round < 100; ++round) {
    const Panel panel = Panel::Create(top, {0, 0, 100, 100});
    const Button close = Button::Create(panel, {0, 0, 80, 24});
    close.OnClicked([=] {
      close.Destroy();
      panel.Destroy();
      Application::ProcessEvents();
      // Top, panel and button still count here, although two of them are destroyed: the click
      // handler of the button is still running, and deleting the button now would pull it away
      // beneath its own event.
      EXPECT_EQ(Application::WindowCount(), 3);
    });
    User::Click(close);
    ASSERT_TRUE(WaitUntilSettled(5000));
    ASSERT_EQ(Application::WindowCount(), 1);
  }
}

TEST_F(WindowTest, TheNearestGuardRunsEveryKindOfCallback) {
  const Panel panel = Panel::Create(top, {0, 0, 100, 100});
  const Canvas canvas = Canvas::Create(panel, {0, 0, 10, 10}, Canvas::Kind::Pane);
  // Canvas has no guard of its own, so the search must stop at panel; reaching the guard of top
  // fails the test.
  top.SetHandlerGuard([](const Callback&) { FAIL(); });
  panel.SetHandlerGuard([&](const Callback& handler) {
    try {
      handler();
    } catch (const std::runtime_error& failure) {
      told.push_back(failure.what());
    }
  });
  // The generic parameter pack lets one thrower serve callbacks without arguments as well as
  // OnPaint, which passes a Surface.
  const auto fail = [](const char* what) { return [what](auto&...) { throw std::runtime_error(what); }; };
  Clock::Stop();
  canvas.OnSize(fail("size"));
  canvas.OnClicked(fail("click"));
  canvas.OnPaint(fail("paint"));
  canvas.SetTimer(1, 10, fail("tick"));
  canvas.Post(fail("post"));

  canvas.Resize({20, 20});
  User::Click(canvas);
  Clock::Advance(10);
  Application::ProcessEvents();
  // Only neighbouring repeats are dropped, such as two paints in a row; a callback out of its
  // order still fails the comparison.
  told.erase(std::unique(told.begin(), told.end()), told.end());
  EXPECT_THAT(told, ElementsAre("size", "click", "tick", "post", "paint"));
}

TEST_F(WindowTest, AFailureWithoutAGuardIsPrinted) {
  const Button button = Button::Create(top, {0, 0, 80, 24});
  button.OnClicked([] { throw std::runtime_error("no such segment"); });
  testing::internal::CaptureStderr();
  User::Click(button);
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("no such segment"));
}

TEST_F(WindowTest, HiddenAndMovedWindowsKeepTheirPlaceAndState) {
  const Panel first = Panel::Create(top), second = Panel::Create(top);
  const Label shown = Label::Create(first, {5, 6, 70, 20}, u"Shown"), hidden = Label::Create(first, {}, u"Hidden");
  hidden.Show(false);
  hidden.OnSize(Note("size"));
  hidden.SetRect({1, 2, 3, 4});
  EXPECT_THAT(Told(), ElementsAre("size"));

  hidden.SetParent(second);
  shown.SetParent(second);
  // The order is that of the SetParent calls, so hidden comes first.
  EXPECT_THAT(second.Children(), ElementsAre(hidden, shown));
  EXPECT_EQ(shown.GetRect(), (Rect{5, 6, 70, 20}));
  EXPECT_THAT(Lines(), ElementsAre("label - {Shown}"));
  hidden.Show();
  second.Show(false);
  EXPECT_TRUE(hidden.IsShown() && !hidden.IsVisible());
  EXPECT_FALSE(User::Click(shown));
  EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(WindowTest, UpdateLocksNest) {
  const Canvas canvas = Canvas::Create(top, {0, 0, 10, 10}, Canvas::Kind::Led);
  // Uses up the first paint of the new window before a handler listens, so that only the paint
  // caused by SetLit can be noted.
  Application::ProcessEvents();
  canvas.OnPaint([&](Surface&) { told.push_back("paint"); });
  {
    const UpdateLock outer(top);
    { const UpdateLock inner(top); }
    // The inner lock has already ended, yet the outer one must still hold the paint back.
    canvas.SetLit(true);
    Application::ProcessEvents();
    EXPECT_THAT(Told(), IsEmpty());
  }
  Application::ProcessEvents();
  EXPECT_THAT(Told(), ElementsAre("paint"));
}

TEST_F(WindowTest, TimersTickInTheirOrderAndAtTheirTime) {
  Clock::Stop();
  const std::uint32_t start = Clock::TickCount();
  const auto at = [&](std::string name) {
    return [=, this] { told.push_back(name + std::to_string(Clock::TickCount() - start)); };
  };
  const Panel panel = Panel::Create(top);
  top.SetTimer(1, 30, at("a"));
  panel.SetTimer(1, 10, at("replaced"));
  Clock::Advance(5);
  // Setting timer 1 again at 5 ms replaces the one due at 10, so the new one is due at 5 + 40 =
  // 45. It kills itself before it uses its captured tick, so the running callback has to outlive
  // its timer.
  panel.SetTimer(1, 40, [&, tick = at("b")] {
    panel.KillTimer(1);
    tick();
  });
  Clock::Advance(85, Note("."));
  EXPECT_THAT(Told(), ElementsAre("a30", ".", "b45", ".", "a60", ".", "a90", "."));

  const int hour = Clock::Now().hour;
  // Without this, the three hours below would bring 10,800,000 / 30 = 360,000 ticks.
  top.KillTimer(1);
  Clock::Advance(3 * 3600 * 1000);
  EXPECT_NE(Clock::Now().hour, hour);
}

TEST_F(WindowTest, AScreenIsDescribedWithItsMarks) {
  Label::Create(top, {0, 0, 100, 32}, u"Power conditioner status").SetName(u"17");
  Label::Create(top, {0, 0, 60, 13}, u"<b>Two</b> lines");
  const Edit edit = Edit::Create(top, {0, 40, 30, 20});
  edit.SetId(5);
  edit.SetText(u"Too long");
  edit.SetReadOnly(true);
  edit.SetToolTip(u"One\nTwo");
  edit.SetFocus();
  const Canvas led = Canvas::Create(top, {}, Canvas::Kind::Led);
  led.SetLit(true);
  led.Enable(false);
  Canvas::Create(top, {}, Canvas::Kind::Decoration);
  Button::Create(top, {0, 0, 100, 20}, u"R&D", Button::Kind::Radio).SetChecked(true);
  // The unnamed decoration yields no line, a line break in a tip becomes a blank, and markup and
  // "&" stay as they were set. The texts in the boxes of 60 x 13 and 30 x 20 are marked as cut.
  EXPECT_THAT(Lines(), ElementsAre("label 17 {Power conditioner status}", "label - {<b>Two</b> lines} cut",
                                   "edit 5 {Too long} readonly focus cut tip={One Two}", "led - {} disabled lit",
                                   "button - {R&D} selected"));
}

}  // namespace
}  // namespace Gui
