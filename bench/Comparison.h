#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

/// A path of the system beside its floor: the least that any program would have to do for it.
struct Comparison {
  std::string path;
  std::string floor;
  std::optional<double> goal;  ///< how many times the work of its floor the path may take
  std::function<void()> runPath;
  std::function<void()> runFloor;
};

/// Measures both sides of each comparison in turns and prints them side by side, with a mark where a goal is missed.
/// The arguments are those of Google Benchmark.
void Compare(const std::vector<Comparison>& comparisons, int count, char** arguments);
