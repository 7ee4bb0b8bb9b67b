#include "frame/Words.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "frame/Journal.h"

namespace StandIn {

namespace {
constexpr std::u16string_view kBlanks = u" \t\r";
}

std::int64_t Word::Number() const {
  const std::string digits = text.ToUtf8();
  const bool isHex = digits.starts_with("0x");
  const char* const end = digits.data() + digits.size();
  std::int64_t number = 0;
  const auto read = std::from_chars(digits.data() + (isHex ? 2 : 0), end, number, isHex ? 16 : 10);
  if (read.ec != std::errc() || read.ptr != end) throw RunError(2, u"not a number: " + text);
  return number;
}

Words::Words(const Text& line) : line_(line), left_(line_) { SkipBlanks(); }

void Words::SkipBlanks() { left_.remove_prefix(std::min(left_.find_first_not_of(kBlanks), left_.size())); }

Word Words::Next() {
  if (AtEnd()) throw RunError(2, u"a word is missing");
  Word word;
  if (left_.front() == u'{') {
    word.isQuoted = true;
    std::size_t end = 0;
    for (int depth = 0; end < left_.size(); ++end) {
      if (left_[end] == u'{') ++depth;
      if (left_[end] == u'}' && --depth == 0) break;
    }
    if (end == left_.size()) throw RunError(2, u"a closing brace is missing");
    word.text = left_.substr(1, end - 1);
    left_.remove_prefix(end + 1);
  } else {
    word.text = left_.substr(0, left_.find_first_of(kBlanks));
    left_.remove_prefix(word.text.size());
  }
  SkipBlanks();
  return word;
}

Text Words::Rest() {
  std::u16string_view rest = std::exchange(left_, {});
  for (std::size_t sign = 0; (sign = rest.find(u'#', sign)) != rest.npos; ++sign) {
    const auto isBlank = [&](std::size_t at) { return at >= rest.size() || kBlanks.find(rest[at]) != rest.npos; };
    if (!isBlank(sign - 1) || !isBlank(sign + 1)) continue;
    rest = rest.substr(0, sign);
    break;
  }
  const std::size_t last = rest.find_last_not_of(kBlanks);
  return rest.substr(0, last == rest.npos ? 0 : last + 1);
}

}  // namespace StandIn
