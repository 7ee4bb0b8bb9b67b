#pragma once

#include "platform/text/Text.h"

namespace StandIn {

/// A word of a scenario. A text in braces is one word, and never stands for anything but itself.
struct Word {
  Text text;
  bool isQuoted = false;

  bool Is(std::u16string_view plain) const { return !isQuoted && text == plain; }
  /// A decimal number, or a hexadecimal one behind "0x". Raises RunError for anything else.
  std::int64_t Number() const;
};

/// What is left of a line of a scenario. A word that starts with "#" begins a comment.
class Words {
 public:
  explicit Words(const Text& line);

  bool AtEnd() const { return left_.empty() || left_.front() == u'#'; }
  /// Raises RunError when there is none.
  Word Next();
  /// All that is left, as it stands. There only a "#" between blanks begins a comment, for a text may be about "##key".
  Text Rest();

 private:
  void SkipBlanks();

  const Text line_;
  std::u16string_view left_;
};

}  // namespace StandIn
