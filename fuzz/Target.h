#pragma once

#include <filesystem>
#include <source_location>
#include <string_view>

#include "platform/text/Text.h"

/// A way by which something from outside comes in. Its inputs are kept in the folder of its name below corpus/.
struct Target {
  /// "run" takes any input whatever: it returns, or ends the process by a failed check. Each input meets the same
  /// state, so that one alone shows the fault that it has found.
  Target(const char* name, void (*run)(std::string_view input));

  const char* const name;
  void (*const run)(std::string_view input);
};

/// Ends the process when the condition does not hold.
void Check(bool condition, const Text& detail = {}, std::source_location place = std::source_location::current());

/// The input as a text: UTF-8, or UTF-16 behind the mark FF FE, which can also carry what no file does.
Text ToText(std::string_view input);
/// Takes the first line from the front of the input, without its end.
std::string_view TakeLine(std::string_view& input);

/// The input as a file, for as long as this lives.
class InputFile {
 public:
  explicit InputFile(std::string_view input);
  ~InputFile() { std::filesystem::remove(path_); }
  InputFile(const InputFile&) = delete;
  InputFile& operator=(const InputFile&) = delete;
  Text Path() const { return Text::FromUtf8(path_.string()); }

 private:
  const std::filesystem::path path_;
};

/// Whether the work ends without an exception. Refusing an input by one is as good as taking it.
template <typename Work>
bool Succeeds(const Work& work) {
  try {
    work();
    return true;
  } catch (...) {
    return false;
  }
}
