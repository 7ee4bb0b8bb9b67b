/*
 * Holds the list of targets, the helpers that they share and the entry points that libFuzzer or
 * its substitute calls. Targets enter the list while static objects are constructed, before main.
 * LLVMFuzzerInitialize then selects one by name, and LLVMFuzzerTestOneInput passes it the inputs.
 */
#include "fuzz/Target.h"

#include <unistd.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <vector>

#include "dtm/foundation/RingLogger.h"

namespace {

// Targets in other files may be constructed before the variables of this one, so the list is made
// at its first use.
std::vector<const Target*>& Targets() {
  static std::vector<const Target*> targets;
  return targets;
}

const Target* selected = nullptr;

}  // namespace

Target::Target(const char* name, void (*run)(std::string_view input)) : name(name), run(run) {
  Targets().push_back(this);
}

void Check(bool condition, const Text& detail, std::source_location place) {
  if (condition) return;
  std::cerr << place.file_name() << ":" << place.line() << ": this does not hold. " << detail << std::endl;
  // Ends the process rather than throwing, so code that catches exceptions cannot swallow a failed
  // check.
  std::abort();
}

Text ToText(std::string_view input) {
  constexpr std::string_view kUtf16Mark = "\xFF\xFE";
  return input.starts_with(kUtf16Mark) ? Text::FromUtf16Le(input.substr(kUtf16Mark.size())) : Text::FromUtf8(input);
}

std::string_view TakeLine(std::string_view& input) {
  const std::string_view line = input.substr(0, input.find('\n'));
  // "ab\ncd" gives "ab" and leaves "cd". Without a line break the line is the whole input, and the
  // minimum keeps the removal from going past its end.
  input.remove_prefix(std::min(line.size() + 1, input.size()));
  return line;
}

InputFile::InputFile(std::string_view input)
    : path_(std::filesystem::temp_directory_path() / ("fuzz" + std::to_string(getpid()))) {
  // The stream is a temporary and closes here, so the content is on disk before the path is used.
  // The name depends on the process alone: two of these at once would share a file.
  std::ofstream(path_, std::ios::binary) << input;
}

// ------------------------------------------------------------------------------------------ what libFuzzer looks for

extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
  // Closes one attribute and opens the next; the last quote comes with Configure below. For
  // --log=a.txt the result is outFile='a.txt' logLevel='5'.
  Text log = u"/dev/null' logLevel='1";
  for (const std::string_view argument : std::vector<const char*>(*argv, *argv + *argc)) {
    const auto take = [&](std::string_view option, auto use) {
      if (argument.starts_with(option)) use(argument.substr(option.size()));
    };
    take("--log=", [&](std::string_view file) { log = Text::FromUtf8(file) + u"' logLevel='5"; });
    take("--target=", [](std::string_view name) {
      const auto found = std::ranges::find(Targets(), name, &Target::name);
      // An unknown name selects nothing, which leads to the list of names and exit code 2.
      if (found != Targets().end()) selected = *found;
    });
  }
  GetLogger().Configure(u"<Configuration outFile='" + log + u"'/>");
  if (selected) return 0;
  std::cerr << "Choose one with --target=NAME; --log=FILE tells what it does. There are:";
  for (const Target* target : Targets()) std::cerr << " " << target->name;
  std::cerr << std::endl;
  std::exit(2);
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  selected->run({reinterpret_cast<const char*>(data), size});
  return 0;
}
