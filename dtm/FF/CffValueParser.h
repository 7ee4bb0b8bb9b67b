#pragma once

#include <array>
#include <span>

#include "dtm/FF/CffKeywords.h"
#include "platform/text/Text.h"

/// How a capabilities file writes values. Each operation stores into the member that it is given;
/// a value that it refuses throws what CConversions throws.
class CCffValueParser {
 public:
  /// Numbers are decimal, or hexadecimal when "0x" stands in them.
  static void Parse(std::u16string_view value, std::uint8_t& member);
  static void Parse(std::u16string_view value, std::uint16_t& member);
  static void Parse(std::u16string_view value, std::uint32_t& member);
  static void Parse(std::u16string_view value, bool& member);
  /// Texts lose one double quote at each end.
  static void Parse(std::u16string_view value, Text& member);

  /// Sets the bits of the words that "+" joins, beside those that the member has. False when a word is unknown.
  template <typename T>
  static bool ParseWords(std::u16string_view value, std::span<const CCffKeyword> words, T& member) {
    std::uint32_t codes = 0;
    const bool known = FindWords(value, words, codes);
    member = static_cast<T>(member | codes);
    return known;
  }

  /// The same, unless a word is unknown: then the whole value is a number.
  template <typename T>
  static void ParseWordsOrNumber(std::u16string_view value, std::span<const CCffKeyword> words, T& member) {
    if (!ParseWords(value, words, member)) Parse(value, member);
  }

  /// One list of FMS services, or two with a comma between them.
  static void ParseFmsFeatures(std::u16string_view value, std::array<std::uint32_t, 2>& member);

 private:
  static bool FindWords(std::u16string_view value, std::span<const CCffKeyword> words, std::uint32_t& codes);
};
