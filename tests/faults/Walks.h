#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <thread>

#include "platform/text/Text.h"

/// A number from the environment.
std::uint32_t GetSetting(const char* name, std::uint32_t otherwise);

/// Takes one walk after the other, each with the next seed, until one fails. A walk answers the number of its steps.
/// WALK_SEED is the first seed, WALK_SECONDS the time for new walks; with 0 there is just the first.
void TakeWalks(const std::function<int(std::uint32_t seed)>& walk);

/// Keeps the story of a walk, and tells it when the walk fails or crashes. When nothing happens any more, it ends the
/// program with it.
class Watchdog {
 public:
  explicit Watchdog(std::uint32_t seed);
  ~Watchdog();

  void Note(const Text& step);
  void Feed() { isFed_ = true; }

 private:
  void Watch(const std::stop_token& stop);
  static void TellStory();

  std::mutex lock_;
  std::string story_;
  std::atomic<bool> isFed_ = false;
  std::jthread thread_{[this](const std::stop_token& stop) { Watch(stop); }};
};
