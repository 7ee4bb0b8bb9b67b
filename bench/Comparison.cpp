/*
 * Runs each path and its floor as two Google Benchmark entries and prints one table row per pair,
 * from the best times of each. The library decides how often and in what order the runs take
 * place; the times come from clocks read here, and its own report is dropped. TakeArguments has to
 * come first, since it hands the library the filter that IsWanted consults. Compare registers,
 * runs, clears and prints within one call, while CompareMemory only prints the figures it is
 * given.
 */
#include "bench/Comparison.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <iostream>
#include <limits>
#include <regex>

#include "frame/Journal.h"
#include "platform/text/Format.h"

namespace {

double Milliseconds(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// Of the best run in milliseconds: so other programs on the machine count least.
struct Times {
  double elapsed = std::numeric_limits<double>::infinity();
  // Starts from the value of elapsed, so it must stay declared after it.
  double work = elapsed;  ///< processor time of all threads

  bool AreMeasured() const { return work < std::numeric_limits<double>::infinity(); }
};

/// A name by which a profiler tells what is measured from its preparation.
[[gnu::noinline]] void Measured(const std::function<void()>& run) {
  run();
  benchmark::ClobberMemory();
}

// The registered function keeps references to side and best, so both must live until the
// benchmarks have run.
void Register(const std::string& name, const Comparison::Side& side, Times& best) {
  const auto measure = [&side, &best](benchmark::State& state) {
    for (auto _ : state) {
      side.prepare();
      const double elapsed = Milliseconds(CLOCK_MONOTONIC);
      // Read last before the run and first after it, so that reading the other clock does not
      // count as work.
      const double work = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
      Measured(side.run);
      best.work = std::min(best.work, Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - work);
      best.elapsed = std::min(best.elapsed, Milliseconds(CLOCK_MONOTONIC) - elapsed);
    }
  };
  benchmark::RegisterBenchmark(name.c_str(), measure)->UseRealTime();
}

/// The table at the end tells it all.
struct Silent final : benchmark::BenchmarkReporter {
  bool ReportContext(const Context&) override { return true; }
  void ReportRuns(const std::vector<Run>&) override {}
};

Text ToText(double milliseconds) {
  return milliseconds < 1 ? Format(u"%.0f µs", milliseconds * 1000) : Format(u"%.1f ms", milliseconds);
}

constexpr char16_t kRow[] = u"  %-38s%9s%10s%10s%7s%7s   %s\n";

Text Marked(const Text& goal, bool isMissed) { return isMissed ? u"! " + goal : goal; }

}  // namespace

bool TakeArguments(int count, char** arguments) {
  // What the caller gives comes later, and counts.
  char repetitions[] = "--benchmark_repetitions=12", order[] = "--benchmark_enable_random_interleaving=true",
       time[] = "--benchmark_min_time=0.05";
  // Initialize takes out the flags it knows and lowers allCount; anything left besides the
  // program's name makes the result false. count must be at least 1.
  std::vector<char*> all{arguments[0], repetitions, order, time};
  all.insert(all.end(), arguments + 1, arguments + count);
  int allCount = static_cast<int>(all.size());
  all.push_back(nullptr);
  benchmark::Initialize(&allCount, all.data());
  return !benchmark::ReportUnrecognizedArguments(allCount, all.data());
}

bool IsWanted(const std::string& name) { return std::regex_search(name, std::regex(benchmark::GetBenchmarkFilter())); }

void PrintHead() {
  std::cout << "\n"
            << Format(kRow, u"", u"elapsed", u"work", u"floor", u"ratio", u"goal", u"the floor is") << "  "
            << Text(145, u'─') << std::endl;
}

void Compare(const std::vector<Comparison>& comparisons) {
  if (std::ranges::none_of(comparisons, IsWanted, &Comparison::name)) return;
  // Has its full size from the start: the registered functions refer to its elements, which growth
  // would move.
  std::vector<std::pair<Times, Times>> times(comparisons.size());
  for (std::size_t i = 0; i < comparisons.size(); ++i) {
    Register(comparisons[i].name, comparisons[i].path, times[i].first);
    Register(comparisons[i].name + ", floor", comparisons[i].floor, times[i].second);
  }
  Silent silent;
  benchmark::RunSpecifiedBenchmarks(&silent);
  // Drops the functions that refer to times, or the next call would run them again.
  benchmark::ClearRegisteredBenchmarks();

  for (std::size_t i = 0; i < comparisons.size(); ++i) {
    const Comparison& row = comparisons[i];
    const auto& [path, floor] = times[i];
    if (!path.AreMeasured() || !floor.AreMeasured()) continue;  // left out by a filter
    // Compares processor time, not elapsed time. The goal is tested on the unrounded ratio: 3.008
    // ms against 2 ms is 1.504, which prints as 1.50 and still gets the mark at a goal of 1.5.
    const double ratio = path.work / floor.work;
    std::cout << Format(kRow, Text::FromUtf8(row.name), ToText(path.elapsed), ToText(path.work), ToText(floor.work),
                        Format(u"%.2f", ratio), Marked(Format(u"%g", row.goal), ratio > row.goal),
                        Text::FromUtf8(row.floorName))
              << std::flush;
  }
}

void CompareMemory(const std::string& name, const std::string& floorName, std::size_t later, std::size_t earlier) {
  // What the allocator keeps ready for each thread counts as used, and varies by about this much.
  constexpr std::size_t kUncertainty = 32 << 10;
  const auto toText = [](std::size_t bytes) { return Format(u"%u KiB", bytes >> 10); };
  // later stands in the work column and earlier in the floor column. With 1000 KiB before, 1032
  // KiB passes and 1033 KiB gets the mark. earlier must not be 0, as it is the divisor.
  std::cout << Format(kRow, Text::FromUtf8(name), u"", toText(later), toText(earlier),
                      Format(u"%.2f", static_cast<double>(later) / static_cast<double>(earlier)),
                      Marked(u"1", later > earlier + kUncertainty), Text::FromUtf8(floorName))
            << std::flush;
}

void Require(bool isTrue, const char* what) {
  if (!isTrue) throw StandIn::RunError(2, Text(u"this did not work: ") + Text::FromUtf8(what));
}
