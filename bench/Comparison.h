#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

/// A path of the system beside its floor: the least that any program would have to do for it.
struct Comparison {
  struct Side {
    std::function<void()> run;
    std::function<void()> prepare = [] {};  ///< before each run, and not measured
  };

  std::string name;
  std::string floorName;
  double goal;  ///< how many times the work of its floor the path may take
  Side path, floor;
};

/// Takes the arguments of Google Benchmark. False when it does not know one.
bool TakeArguments(int count, char** arguments);
/// Whether --benchmark_filter leaves a row of that name in the table.
bool IsWanted(const std::string& name);

void PrintHead();
/// Measures both sides of each comparison in turns and prints them side by side, with a mark where a goal is missed.
void Compare(const std::vector<Comparison>& comparisons);
/// The row of something that must not grow, in bytes.
void CompareMemory(const std::string& name, const std::string& floorName, std::size_t later, std::size_t earlier);

/// Ends the program when a path has not done what it is measured for.
void Require(bool isTrue, const char* what);
