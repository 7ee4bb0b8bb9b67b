/*
 * Changes an input with an eye to its XML: it finds elements, attributes, values and numbers by a
 * plain search, without a parser, so that it also works on damaged text. The two entry points copy
 * the bytes into a string, let Splice or ReplaceNumber change it, and Store it back. When nothing
 * fitting is found, they turn to changes that know nothing of XML. Choices inside this code come
 * from a generator made from the given seed.
 */
#include <algorithm>
#include <cstdint>
#include <cstring>
#include <optional>
#include <random>
#include <string>
#include <string_view>

// Changes inputs in the ways of the fuzzer, and in ways that leave XML well-formed: so what reads a document's content
// is reached too, and not the parser alone.

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t maximumSize);

namespace {

using Random = std::minstd_rand;

// A range of bytes from begin up to, but not including, end. It holds for the text in which it was
// found, and no longer once that text is changed in front of it.
struct Piece {
  std::size_t begin, end;
  std::string_view In(std::string_view text) const { return text.substr(begin, end - begin); }
};
/// Gives the first piece of its kind behind a place; none when there is none.
using Finder = std::optional<Piece> (*)(std::string_view text, std::size_t from);

constexpr auto npos = std::string_view::npos;

/// With all that is inside.
std::optional<Piece> FindElement(std::string_view text, std::size_t from) {
  // End tags, declarations and comments cannot begin an element.
  const auto isStart = [&](std::size_t at) { return std::string_view("/?!").find(text[at + 1]) == npos; };
  std::size_t begin = text.find('<', from);
  while (begin != npos && begin + 1 < text.size() && !isStart(begin)) begin = text.find('<', begin + 1);
  int depth = 0;
  for (std::size_t tag = begin; tag != npos;) {
    const std::size_t end = text.find('>', tag);
    // With a closing bracket found, the characters read below lie inside the text. Without one the
    // element is cut off and counts as none.
    if (end == npos) break;
    if (text[tag + 1] == '/') {
      --depth;
    } else if (text[end - 1] != '/') {
      ++depth;
    }
    // In "<a><b/></a>" the depth goes 1, 1, 0, so the piece is the whole text, 0 to 11. A lone
    // "<b/>" stays at 0 and ends at once.
    if (depth <= 0) return Piece{begin, end + 1};
    tag = text.find('<', end);
  }
  return {};
}

/// What stands between the quotes.
std::optional<Piece> FindValue(std::string_view text, std::size_t from) {
  // npos is the largest value, so if one kind of quote is missing, the minimum is the place of the
  // other.
  const std::size_t equals = std::min(text.find("=\"", from), text.find("='", from));
  if (equals == npos) return {};
  // Looks for the same quote that opened the value. In a="1'2" the value runs from 3 to 6, with
  // the single quote inside it.
  const std::size_t end = text.find(text[equals + 1], equals + 2);
  return end == npos ? std::nullopt : std::optional(Piece{equals + 2, end});
}

/// With the blank in front.
std::optional<Piece> FindAttribute(std::string_view text, std::size_t from) {
  const auto value = FindValue(text, from);
  // In <t a="1"> the value begins at 6 and the blank is at 2, so the piece is 2 to 8 and its
  // removal leaves <t>. If a bracket comes before any blank, there is no attribute name to take
  // along.
  const std::size_t blank = value ? text.find_last_of(" \n<", value->begin) : npos;
  return blank == npos || text[blank] == '<' ? std::nullopt : std::optional(Piece{blank, value->end + 1});
}

std::optional<Piece> FindNumber(std::string_view text, std::size_t from) {
  constexpr std::string_view kDigits = "0123456789";
  const std::size_t begin = text.find_first_of(kDigits, from);
  if (begin == npos) return {};
  // Digits up to the end of the text count too. A search that starts inside a number gives its
  // rest: 4096 from the second digit is 096.
  return Piece{begin, std::min(text.find_first_not_of(kDigits, begin), text.size())};
}

constexpr Finder kSpliced[] = {FindElement, FindAttribute, FindValue};

// Values on both sides of the limits of 8, 16, 32 and 64 bit integers, one too large for a double,
// and an empty text.
constexpr std::string_view kNumbers[] = {
    "",           "-1",         "0",          "1",          "15",          "16",    "127",
    "128",        "255",        "256",        "32767",      "32768",       "65535", "65536",
    "2147483647", "2147483648", "4294967295", "4294967296", "-2147483649", "1e999", "18446744073709551616"};

std::optional<Piece> Pick(Finder find, std::string_view text, Random& random) {
  // The added 1 allows an empty text. If nothing follows the random place, the search starts once
  // more at the front.
  const auto piece = find(text, random() % (text.size() + 1));
  return piece ? piece : find(text, 0);
}

/// Removes a piece of the text, or puts one of the source in its place or in front of it.
bool Splice(std::string& text, std::string_view source, Random& random) {
  // One kind serves for both, so an element meets an element and a value a value; mixing them
  // would break the XML.
  const Finder find = kSpliced[random() % std::size(kSpliced)];
  const auto target = Pick(find, text, random);
  const auto donor = Pick(find, source, random);
  if (!target || !donor) return false;
  const std::string added(random() % 4 == 0 ? "" : donor->In(source));
  // Cutting nothing puts the piece in front of the target, and adding nothing removes the target.
  // About half the calls replace and a quarter insert.
  text.replace(target->begin, random() % 3 == 0 ? 0 : target->end - target->begin, added);
  return true;
}

bool ReplaceNumber(std::string& text, Random& random) {
  const auto number = Pick(FindNumber, text, random);
  if (number) text.replace(number->begin, number->end - number->begin, kNumbers[random() % std::size(kNumbers)]);
  return number.has_value();
}

std::size_t Store(const std::string& text, std::uint8_t* data, std::size_t maximumSize) {
  // The buffer holds no more than maximumSize, so a text that has grown beyond it loses its end.
  const std::size_t size = std::min(text.size(), maximumSize);
  std::memcpy(data, text.data(), size);
  return size;
}

}  // namespace

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maximumSize,
                                               unsigned seed) {
  Random random(seed);
  std::string text(reinterpret_cast<const char*>(data), size);
  const auto choice = random() % 4;
  const bool isChanged = choice == 0   ? ReplaceNumber(text, random)
                         : choice <= 2 ? Splice(text, std::string(text), random)
                                       : false;
  // data is still as it came when no change was made, so the general change starts from the
  // original bytes.
  return isChanged ? Store(text, data, maximumSize) : LLVMFuzzerMutate(data, size, maximumSize);
}

extern "C" std::size_t LLVMFuzzerCustomCrossOver(const std::uint8_t* data, std::size_t size, const std::uint8_t* other,
                                                 std::size_t otherSize, std::uint8_t* out, std::size_t maximumSize,
                                                 unsigned seed) {
  Random random(seed);
  std::string text(reinterpret_cast<const char*>(data), size);
  const std::string_view source(reinterpret_cast<const char*>(other), otherSize);
  if (!Splice(text, source, random)) {
    // Joins a beginning of the first with an end of the second: "abcd" cut to 2 and "wxyz" from 3
    // give "abz". Both places may be the very end, which leaves that part whole or empty.
    text.resize(random() % (size + 1));
    text += source.substr(random() % (otherSize + 1));
  }
  return Store(text, out, maximumSize);
}
