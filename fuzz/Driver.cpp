/*
 * Runs a chosen fuzz target over the inputs named on the command line, and then over changed
 * copies of them until the time is up. main lets LLVMFuzzerInitialize choose the target, reads the
 * inputs, sets the handlers and hands one input after another to Run. Change builds new inputs
 * with the custom mutator and crossover, and the mutator may call back to LLVMFuzzerMutate here.
 * Run keeps its input in a global before it starts, because KeepInput is called without arguments
 * when the process is about to end.
 */
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <random>
#include <string>
#include <vector>

// Stands for libFuzzer where the compiler has none: takes the same options, as far as it has them, and runs the kept
// inputs and then changed ones. It cannot see which of these lead to new places in the code, so it serves to keep
// faults out; finding them is for the long runs with libFuzzer.

extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv);
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size);
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maximumSize,
                                               unsigned seed);
extern "C" std::size_t LLVMFuzzerCustomCrossOver(const std::uint8_t* data, std::size_t size, const std::uint8_t* other,
                                                 std::size_t otherSize, std::uint8_t* out, std::size_t maximumSize,
                                                 unsigned seed);
/// There with a sanitizer only.
extern "C" [[gnu::weak]] void __sanitizer_set_death_callback(void (*callback)());

namespace {

using Bytes = std::vector<std::uint8_t>;

// Shared by LLVMFuzzerMutate and Change, so the order of the draws is part of what a seed repeats.
std::minstd_rand randomness;

/// A flipped bit, or a range that is removed or written twice.
extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t maximumSize) {
  // An empty input has no byte to choose, and the remainder by its size would divide by zero.
  if (size == 0) return 0;
  const std::size_t begin = randomness() % size;
  // The range is cut at the end of the data: with size 10, begin 7 and a drawn length of 6, it is
  // 3 bytes long.
  const std::size_t length = std::min<std::size_t>(1 + randomness() % 8, size - begin);
  const auto choice = randomness() % 4;
  if (choice == 0) {
    std::copy(data + begin + length, data + size, data + begin);
    return size - length;
  }
  if (choice == 1 && size + length <= maximumSize) {
    // The tail moves up by the length while the range itself stays in place, so it is there twice.
    // Source and goal overlap, hence the copy from the back. Without room for this, the bit flip
    // below is done instead.
    std::copy_backward(data + begin, data + size, data + size + length);
    return size + length;
  }
  data[begin] ^= static_cast<std::uint8_t>(1 << randomness() % 8);
  return size;
}

Bytes Read(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

Bytes Change(const std::vector<Bytes>& inputs) {
  const auto pick = [&] { return inputs[randomness() % inputs.size()]; };
  Bytes input = pick();
  std::size_t size = input.size();
  // The buffer is larger than the input so that changes can make it grow: 100 bytes may become
  // 4196. Up to the last line, size tells how much of it is in use.
  const std::size_t maximumSize = size + 4096;
  input.resize(maximumSize);
  for (auto changes = 1 + randomness() % 4; changes > 0; --changes) {
    const auto seed = static_cast<unsigned>(randomness());
    if (randomness() % 4 > 0) {
      size = LLVMFuzzerCustomMutator(input.data(), size, maximumSize, seed);
    } else {
      const Bytes other = pick();
      // The crossover reads the present input while it writes, so it gets a buffer of its own, of
      // the same full size for the changes that follow.
      Bytes crossed(maximumSize);
      size =
          LLVMFuzzerCustomCrossOver(input.data(), size, other.data(), other.size(), crossed.data(), maximumSize, seed);
      input = std::move(crossed);
    }
  }
  input.resize(size);
  return input;
}

/// The input that runs, for the moment at which it ends the process.
Bytes current;

void KeepInput() {
  constexpr char kFile[] = "failed-input";
  std::ofstream(kFile, std::ios::binary).write(reinterpret_cast<const char*>(current.data()), std::ssize(current));
  std::cerr << "The input lies in " << std::filesystem::absolute(kFile) << std::endl;
}

void Run(Bytes input, unsigned limit) {
  // Stored before the alarm is set, so that a handler finds this input and not the one before. A
  // limit of 0 sets no alarm.
  current = std::move(input);
  alarm(limit);
  LLVMFuzzerTestOneInput(current.data(), current.size());
  alarm(0);
}

}  // namespace

int main(int argc, char** argv) {
  LLVMFuzzerInitialize(&argc, &argv);
  unsigned seed = 1, seconds = 0, limit = 60;
  std::vector<Bytes> inputs;
  for (const std::string& argument : std::vector<std::string>(argv + 1, argv + argc)) {
    const auto take = [&](const std::string& option, unsigned& value) {
      if (argument.starts_with(option)) value = static_cast<unsigned>(std::stoul(argument.substr(option.size())));
    };
    take("-seed=", seed);
    take("-max_total_time=", seconds);
    take("-timeout=", limit);
    // Options are no inputs; this also passes over those that LLVMFuzzerInitialize has read, such
    // as --target=.
    if (argument.starts_with("-")) continue;
    if (!std::filesystem::is_directory(argument)) {
      inputs.push_back(Read(argument));
      continue;
    }
    std::vector<std::filesystem::path> files(std::filesystem::directory_iterator(argument), {});
    // A directory is listed in no fixed order. Change picks by index, so without sorting the same
    // seed could give other inputs.
    std::ranges::sort(files);
    for (const auto& file : files) inputs.push_back(Read(file));
  }
  if (inputs.empty()) {
    std::cerr << "There is no input to begin with." << std::endl;
    return 2;
  }

  if (__sanitizer_set_death_callback) __sanitizer_set_death_callback(KeepInput);
  // The process ends even when this handler returns, since abort sees to that. A failed Check and
  // the alarm below both come through here.
  std::signal(SIGABRT, [](int) { KeepInput(); });
  std::signal(SIGALRM, [](int) {
    std::cerr << "This input takes too long." << std::endl;
    std::abort();
  });
  for (const Bytes& input : inputs) Run(input, limit);
  randomness.seed(seed);
  // With no time given, the end is now and the kept inputs are the whole run.
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
  std::size_t count = 0;
  for (; std::chrono::steady_clock::now() < end; ++count) Run(Change(inputs), limit);
  std::cout << inputs.size() << " kept inputs and " << count << " changed ones" << std::endl;
}
