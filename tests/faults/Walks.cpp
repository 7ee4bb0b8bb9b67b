/*
 * Runs seeded walks in turn and keeps the story of the current one, so that a failure, a crash or
 * a hang prints what led to it. The walk adds to the story and feeds the watchdog, while the
 * watchdog's own thread looks for silence and aborts. These ways out meet in TellStory, which
 * finds the story through onDuty.
 */
#include "tests/faults/Walks.h"

#include <gtest/gtest.h>

#include <condition_variable>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <iostream>

/// There with a sanitizer only.
extern "C" [[gnu::weak]] void __sanitizer_set_death_callback(void (*callback)());

namespace {

std::atomic<const Watchdog*> onDuty = nullptr;

}  // namespace

std::uint32_t GetSetting(const char* name, std::uint32_t otherwise) {
  const char* const setting = std::getenv(name);
  return setting ? static_cast<std::uint32_t>(std::atol(setting)) : otherwise;
}

void TakeWalks(const std::function<int(std::uint32_t seed)>& walk) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(GetSetting("WALK_SECONDS", 5));
  const std::uint32_t firstSeed = GetSetting("WALK_SEED", 1);
  std::uint32_t walks = 0;
  int steps = 0;
  do {
    steps += walk(firstSeed + walks++);
  } while (!testing::Test::HasFailure() && std::chrono::steady_clock::now() < end);
  std::cout << walks << " walks, " << steps << " steps\n";
}

Watchdog::Watchdog(std::uint32_t seed) : story_("WALK_SEED=" + std::to_string(seed) + "\n") {
  onDuty = this;
  const auto die = [](int signal) {
    TellStory();
    std::signal(signal, SIG_DFL);
    std::raise(signal);
  };
  std::signal(SIGABRT, die);
  if (__sanitizer_set_death_callback) {
    __sanitizer_set_death_callback(TellStory);
  } else {
    std::signal(SIGSEGV, die);
  }
}

Watchdog::~Watchdog() {
  if (testing::Test::HasFailure() || std::uncaught_exceptions() > 0) TellStory();
  onDuty = nullptr;
}

void Watchdog::Note(const Text& step) {
  const std::lock_guard lock(lock_);
  story_ += step.ToUtf8() + "\n";
}

void Watchdog::TellStory() {
  // Whoever takes the pointer first prints, so the story comes out once. No lock is taken here,
  // because Watch still holds it when it aborts.
  const Watchdog* const watchdog = onDuty.exchange(nullptr);
  if (!watchdog) return;
  std::fputs(watchdog->story_.c_str(), stdout);
  std::fflush(stdout);
}

void Watchdog::Watch(const std::stop_token& stop) {
  std::unique_lock lock(lock_);
  constexpr std::chrono::seconds kShorterThanAConnect(15);
  do {
    // The wait gives up the lock, so that steps can be noted meanwhile. A hang ends the program 15
    // to 30 seconds after the last feeding.
    std::condition_variable_any().wait_for(lock, stop, kShorterThanAConnect, [] { return false; });
    if (stop.stop_requested()) return;
  } while (isFed_.exchange(false));
  story_ += "It hangs.\n";
  std::abort();
}
