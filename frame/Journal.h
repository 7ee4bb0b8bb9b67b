#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <optional>
#include <ostream>
#include <stdexcept>
#include <thread>
#include <vector>

#include "platform/com/Variant.h"
#include "platform/threads/Waitable.h"

namespace StandIn {

/// Ends a run: with exit code 1 when something expected did not come about, with 2 when it makes no sense to go on.
struct RunError : std::runtime_error {
  RunError(int exitCode, const Text& reason) : std::runtime_error(reason.ToUtf8()), exitCode(exitCode) {}
  int exitCode;
};

/// Values as the journal writes them: texts in braces, with \n and \t for line breaks and tabs; TRUE and FALSE; decimal
/// numbers; "object" or "null" for a pointer; "empty" for a variant that holds nothing.
Text Printed(const Text& text);
Text Printed(const Variant& value);
inline Text Printed(const GUID& id) { return id.ToText(); }
inline Text Printed(const IUnknown* object) { return object ? u"object" : u"null"; }
Text PrintedNumber(std::int64_t number);
template <std::integral T>
Text Printed(T value) {
  // A VARIANT_BOOL is the only 16-bit number with a sign that the interfaces know.
  if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, VARIANT_BOOL>) {
    if (value == 0) return u"FALSE";
    if (value == T(VARIANT_TRUE)) return u"TRUE";
  }
  return PrintedNumber(static_cast<std::int64_t>(value));
}

/// The calls between a frame, its DTM, the device and the stand-in controls, one line each and in their order; and
/// which of them the frame refuses. Belongs to the frame's thread.
class Journal {
 public:
  /// Prints each line as well when there is somewhere to print it.
  explicit Journal(std::ostream* out = nullptr) : out_(out) {}

  const std::vector<Text>& Lines() const { return lines_; }
  void Add(const Text& line);
  void Clear() { lines_.clear(); }
  /// Sees each new line before the call that it tells of goes on.
  std::function<void(const Text& line)> onLine;

  /// Serves the thread until a line holds the text, and gives that line; nothing when the limit in milliseconds runs
  /// out. Looks at the lines from the given position on.
  std::optional<Text> WaitFor(std::u16string_view text, std::size_t from = 0, std::uint32_t limit = 10000);

  /// Adds "receiver < method arguments...". A result means that the call ends here and answers that.
  template <typename... Arguments>
  std::optional<HRESULT> Called(const Text& receiver, const char16_t* method, const Arguments&... arguments) {
    if (IsForeignCall(method)) return kWrongThread;
    Text line = receiver + u" < " + method;
    (void(line += u" " + Printed(arguments)), ...);
    Add(line);
    return Refusal(method);
  }
  /// Adds "method -> result out...". Of the call's arguments, those for results are printed.
  template <typename... Arguments>
  void Answered(const char16_t* method, HRESULT result, const Arguments&... arguments) {
    Text line = method + AnswerText(result);
    (void(line += PrintedResult(arguments)), ...);
    Add(line);
  }

  /// From now on the method answers FALSE, or fails with the result.
  void Refuse(const Text& method, HRESULT result = S_OK) { refusals_[method] = result; }
  void Allow(const Text& method) { refusals_.erase(method); }
  void AllowAll() { refusals_.clear(); }
  std::optional<HRESULT> Refusal(std::u16string_view method) const;

  /// Notes a call that came on another thread than the journal's, where nothing of the frame may be touched.
  bool IsForeignCall(const char16_t* method);
  /// The method of such a call; null when there was none.
  const char16_t* ForeignCall() const { return foreignCall_; }

 private:
  static constexpr HRESULT kWrongThread = static_cast<HRESULT>(0x8001010E);

  static Text AnswerText(HRESULT result);
  template <typename T>
  static Text PrintedResult(const T& argument) {
    if constexpr (std::is_pointer_v<T> && !std::derived_from<std::remove_pointer_t<T>, IUnknown>) {
      return u" " + Printed(*argument);
    } else {
      return {};
    }
  }

  const std::thread::id home_ = std::this_thread::get_id();
  std::ostream* const out_;
  std::vector<Text> lines_;
  Event added_{false};
  std::map<Text, HRESULT> refusals_;
  std::atomic<const char16_t*> foreignCall_ = nullptr;
};

}  // namespace StandIn
