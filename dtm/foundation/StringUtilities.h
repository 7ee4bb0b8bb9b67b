#pragma once

#include <vector>

#include "platform/com/Stream.h"

/// Text operations that the whole system shares. White space means blank, line feed, tab and carriage return.
class CStringUtilities {
 public:
  /// With ignoreCase, the letters A to Z equal their small forms.
  static bool IsEqual(std::u16string_view a, std::u16string_view b, bool ignoreCase);
  static Text ToLower(std::u16string_view text);
  static Text ToUpper(std::u16string_view text);
  static Text TrimLeft(std::u16string_view text);
  static Text TrimRight(std::u16string_view text);
  static Text Trim(std::u16string_view text);
  /// Replaces the first occurrence only: this is how message templates are filled.
  static Text Replace(const Text& text, std::u16string_view token, std::u16string_view replacement);
  static bool Contains(std::u16string_view text, std::u16string_view token) { return text.find(token) != text.npos; }
  static bool StartsWith(std::u16string_view text, std::u16string_view token) { return text.starts_with(token); }
  static bool EndsWith(std::u16string_view text, std::u16string_view token) { return text.ends_with(token); }
  /// The whole text when it holds none of the characters.
  static Text GetTextAfterLastOf(std::u16string_view text, std::u16string_view characters);
  static Text GetTextBeforeFirstOf(std::u16string_view text, std::u16string_view characters);
  /// Empty unless the text has all those characters.
  static Text Mid(std::u16string_view text, std::size_t start, std::size_t count);
  /// With exactly one separator between the two.
  static Text Combine(const Text& first, std::u16string_view second, std::u16string_view separator);
  /// Appends the pieces between any of the characters, empty ones too.
  static void Split(std::u16string_view text, std::vector<Text>& pieces, std::u16string_view characters);

  static std::int32_t GetByteLength(std::u16string_view text) { return static_cast<std::int32_t>(text.size() * 2); }
  /// The form of a text in stored data: its byte count in 4 bytes, then UTF-16, all little-endian.
  static void WriteToStream(const Text& text, IStream* stream);
  static Text ReadFromStream(IStream* stream);
};
