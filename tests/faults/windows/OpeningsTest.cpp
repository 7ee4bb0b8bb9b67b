#include <gtest/gtest.h>
#include <malloc.h>

#include <fstream>
#include <iostream>
#include <sstream>

#include "frame/windows/SimulatedUser.h"
#include "frame/windows/UserSteps.h"
#include "platform/com/Classes.h"
#include "platform/windows/Application.h"
#include "tests/faults/Walks.h"

// OPENINGS says how often each control is opened and closed.

/// There with a sanitizer only, which has a heap of its own.
extern "C" [[gnu::weak]] std::size_t __sanitizer_get_current_allocated_bytes();

namespace {

std::int64_t BytesInUse() {
  if (__sanitizer_get_current_allocated_bytes) return __sanitizer_get_current_allocated_bytes();
  const struct mallinfo2 heap = mallinfo2();
  return heap.uordblks + heap.hblkhd;
}

/// However many openings there are. Queues take their memory in blocks; the usual heap also counts those that it keeps
/// at hand for each thread.
std::int64_t Wobble() { return __sanitizer_get_current_allocated_bytes ? 8'000 : 500'000; }

bool IsLoaded(const std::string& module) {
  std::stringstream maps;
  maps << std::ifstream("/proc/self/maps").rdbuf();
  return maps.str().find("/lib" + module + ".so") != std::string::npos;
}

struct Visit {
  const char16_t* function;
  const char* module;
  /// Makes the windows and starts the timers that an opening alone does not.
  void (*work)(const StandIn::SimulatedUser& user);

  friend void PrintTo(const Visit& visit, std::ostream* out) { *out << visit.module; }
};

void LookAround(const StandIn::SimulatedUser& user) {
  user.SelectPath(u"Segment 1/Field devices");
  user.SelectView(u"2293760");
  user.ChooseTab(u"Limits");
}

class Openings : public testing::TestWithParam<Visit> {
 protected:
  Openings() {
    Gui::Clock::Stop();
    frame_.Start(u"maintenance");
    frame_.SetNodeAddress(20);
    frame_.GoOnline();
  }
  ~Openings() override { frame_.Stop(); }

  void OpenAndClose() {
    ASSERT_TRUE(host_.Show(GetParam().function));
    StandIn::SettleWithWindows();
    ASSERT_TRUE(IsLoaded(GetParam().module));
    GetParam().work(StandIn::SimulatedUser(host_.Front()));
    StandIn::SettleWithWindows();
    ASSERT_TRUE(host_.Dismiss(GetParam().function));
    StandIn::SettleWithWindows();
    frame_.journal->Clear();
    ASSERT_EQ(Gui::Application::WindowCount(), 1) << "only the desk may stay";
    ASSERT_EQ(Gui::Application::TimerCount(), 0);
  }

  const Apartment apartment_;
  const Gui::Application application_{Gui::Application::Screen::Offscreen};
  const Gui::Owned<Gui::Panel> desk_ = Gui::Panel::CreateTopLevel(u"Desk", StandIn::ControlHost::kSize);
  StandIn::Frame frame_;
  StandIn::ControlHost host_{frame_, desk_};
};

TEST_P(Openings, LeaveNothingBehind) {
  // The first ones fill the caches of fonts and styles. Each of these has to load the module anew.
  for (int i = 0; i < 3; ++i) {
    ASSERT_NO_FATAL_FAILURE(OpenAndClose());
    FreeUnusedModules();
    ASSERT_FALSE(IsLoaded(GetParam().module));
  }
  // The style keeps the face of each button that it has painted, in a cache with a limit of its own.
  const Gui::UpdateLock unpainted(desk_);
  ASSERT_NO_FATAL_FAILURE(OpenAndClose());
  const std::uint32_t openings = GetSetting("OPENINGS", 10);
  const std::int64_t atFirst = BytesInUse();
  for (std::uint32_t i = 0; i < openings; ++i) ASSERT_NO_FATAL_FAILURE(OpenAndClose());
  const std::int64_t growth = BytesInUse() - atFirst;
  std::cout << openings << " openings, " << growth << " bytes more in use\n";
  EXPECT_LT(growth, Wobble());
  FreeUnusedModules();
  EXPECT_FALSE(IsLoaded(GetParam().module));
}

constexpr Visit kVisits[] = {
    {u"online", "VXMOnline", LookAround},
    {u"offline", "VXMOffline", LookAround},
    {u"observe", "VXMObserveUI",
     [](const StandIn::SimulatedUser& user) {
       user.Pick(u"203", u"Segment voltage");
       user.ClickText(u"Start");
     }},
    {u"about", "VXMAboutUI", [](const StandIn::SimulatedUser&) {}},
};
INSTANTIATE_TEST_SUITE_P(Controls, Openings, testing::ValuesIn(kVisits),
                         [](const auto& info) { return info.param.module; });

}  // namespace
