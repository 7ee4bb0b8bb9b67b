#include "bench/Comparison.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <iostream>
#include <limits>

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
  double work = elapsed;  ///< processor time of all threads

  bool AreMeasured() const { return work < std::numeric_limits<double>::infinity(); }
};

void Register(const std::string& name, const std::function<void()>& run, Times& best) {
  const auto measure = [&run, &best](benchmark::State& state) {
    for (auto _ : state) {
      const double elapsed = Milliseconds(CLOCK_MONOTONIC);
      const double work = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
      run();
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

constexpr char16_t kRow[] = u"  %-30s%9s%9s%9s%7s%6s   %s\n";

}  // namespace

void Compare(const std::vector<Comparison>& comparisons, int count, char** arguments) {
  // What the caller gives comes later, and counts.
  char repetitions[] = "--benchmark_repetitions=12", order[] = "--benchmark_enable_random_interleaving=true",
       time[] = "--benchmark_min_time=0.05";
  std::vector<char*> all{arguments[0], repetitions, order, time};
  all.insert(all.end(), arguments + 1, arguments + count);
  int allCount = static_cast<int>(all.size());
  all.push_back(nullptr);
  benchmark::Initialize(&allCount, all.data());
  if (benchmark::ReportUnrecognizedArguments(allCount, all.data())) return;

  std::vector<std::pair<Times, Times>> times(comparisons.size());
  for (std::size_t i = 0; i < comparisons.size(); ++i) {
    Register(comparisons[i].path, comparisons[i].runPath, times[i].first);
    Register(comparisons[i].path + ", floor", comparisons[i].runFloor, times[i].second);
  }
  Silent silent;
  benchmark::RunSpecifiedBenchmarks(&silent);

  std::cout << Format(kRow, u"", u"elapsed", u"work", u"floor", u"ratio", u"goal", u"the floor is") << "  "
            << Text(110, u'─') << "\n";
  for (std::size_t i = 0; i < comparisons.size(); ++i) {
    const auto& [path, floor] = times[i];
    if (!path.AreMeasured() || !floor.AreMeasured()) continue;  // left out by a filter
    const std::optional<double> goal = comparisons[i].goal;
    const double ratio = path.work / floor.work;
    std::cout << Format(kRow, Text::FromUtf8(comparisons[i].path), ToText(path.elapsed), ToText(path.work),
                        ToText(floor.work), Format(u"%.1f", ratio),
                        goal ? Format(ratio > *goal ? u"! %.0f" : u"%.0f", *goal) : Text(),
                        Text::FromUtf8(comparisons[i].floor));
  }
  std::cout << "\n  Work is the processor time of all threads, in the best of many runs. Reading and uploading cost "
               "more when their\n"
               "  threads wake each other across cores; \"taskset -c 0 make bench\" keeps path and floor on the same "
               "one.\n\n";
}
