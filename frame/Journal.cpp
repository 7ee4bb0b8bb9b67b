/*
 * Turns values into journal text, stores the lines and lets a caller wait for one. Add stores a
 * line, prints it when there is a stream, sets added_ and calls onLine last. WaitFor searches the
 * same lines and sleeps on added_ between searches, serving messages meanwhile, so the awaited
 * line may come from a call that arrives during the wait. IsForeignCall has to be asked before
 * Add, since lines_ has no lock.
 */
#include "frame/Journal.h"

#include <algorithm>
#include <chrono>

#include "platform/text/Format.h"

namespace StandIn {

Text Printed(const Text& text) {
  std::u16string printed = u"{";
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char16_t c = text[i];
    // Drops the first half of a CR LF pair, so that the pair gives one \n; a lone CR still gives
    // one below.
    if (c == u'\r' && i + 1 < text.size() && text[i + 1] == u'\n') continue;
    if (c == u'\n' || c == u'\r') {
      printed += u"\\n";
    } else if (c == u'\t') {
      printed += u"\\t";
    } else {
      printed += c;
    }
  }
  return printed + u"}";
}

Text Printed(const Variant& value) {
  switch (value.Type()) {
    case VT_EMPTY:
      return u"empty";
    case VT_BSTR:
      return Printed(value.TextValue());
    case VT_BOOL:
      // The cast picks the VARIANT_BOOL branch of the template, which prints TRUE or FALSE instead
      // of -1 or 0.
      return Printed(static_cast<VARIANT_BOOL>(value.WholeValue()));
    case VT_DISPATCH:
    case VT_UNKNOWN:
      return Printed(value.Object().Get());
    default:
      return value.ToText();
  }
}

Text PrintedNumber(std::int64_t number) { return Format(u"%d", number); }

void Journal::Add(const Text& line) {
  lines_.push_back(line);
  if (out_) *out_ << line << std::endl;
  added_.Set();
  // Comes last because the callback may add lines itself; by then this one is in its place.
  if (onLine) onLine(line);
}

std::optional<Text> Journal::WaitFor(std::u16string_view text, std::size_t from, std::uint32_t limit) {
  using Clock = std::chrono::steady_clock;
  const auto deadline = Clock::now() + std::chrono::milliseconds(limit);
  while (true) {
    // The minimum keeps a position behind the last line from running past the end.
    const auto found = std::find_if(lines_.begin() + static_cast<std::ptrdiff_t>(std::min(from, lines_.size())),
                                    lines_.end(), [&](const Text& line) { return line.find(text) != Text::npos; });
    if (found != lines_.end()) {
      added_.Set();  // this call may run inside another wait, which has to look too
      return *found;
    }
    from = lines_.size();
    // Rounded up, so that a remainder of 0.3 ms still waits 1 ms instead of ending the wait early.
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - Clock::now()).count();
    if (left <= 0) return {};
    WaitForAny({&added_}, static_cast<std::uint32_t>(left), Serve::Messages);
  }
}

std::optional<HRESULT> Journal::Refusal(std::u16string_view method) const {
  const auto refusal = refusals_.find(Text(method));
  return refusal == refusals_.end() ? std::nullopt : std::optional(refusal->second);
}

bool Journal::IsForeignCall(const char16_t* method) {
  if (std::this_thread::get_id() == home_) return false;
  // Keeps the bare pointer, so the name has to outlive the journal, as a literal does. A later
  // foreign call replaces an earlier one.
  foreignCall_ = method;
  return true;
}

Text Journal::AnswerText(HRESULT result) { return Format(u" -> 0x%08X", result); }

}  // namespace StandIn
