/*
 * Compares, trims, changes, joins and splits UTF-16 texts, and moves them to and from streams.
 * Several operations rely on npos, which the standard searches give for no match: used as a count
 * it means the rest, and with 1 added it wraps to 0. The stream pair shares one form, a byte count
 * ahead of the characters, and CheckTransfer turns failed or short transfers into exceptions.
 */
#include "dtm/foundation/StringUtilities.h"

#include <algorithm>
#include <stdexcept>

#include "platform/text/Format.h"

namespace {

constexpr std::u16string_view kWhitespace = u" \n\t\r";

char16_t FoldAscii(char16_t c) { return c >= u'A' && c <= u'Z' ? c + 32 : c; }

/// Letters of the Latin-1, Greek and Cyrillic ranges keep their two cases a fixed step apart.
char16_t Lower(char16_t c) {
  // 0xD7 is the multiplication sign, which lies among the Latin-1 capitals but has no small form.
  if ((c >= u'A' && c <= u'Z') || (c >= 0xC0 && c <= 0xDE && c != 0xD7) || (c >= 0x391 && c <= 0x3A9) ||
      (c >= 0x410 && c <= 0x42F)) {
    return c + 32;
  }
  // These capitals lie 80 below their small forms, not 32: 0x401 becomes 0x451.
  if (c >= 0x400 && c <= 0x40F) return c + 80;
  return c;
}

char16_t Upper(char16_t c) {
  // The final sigma 0x3C2 would otherwise become 0x3A2, which is no letter.
  if (c == 0xF7 || c == 0x3C2) return c;
  if (c >= 0x450 && c <= 0x45F) return c - 80;
  // Tries the code 32 lower and accepts it only if Lower leads back: 0x61 gives 0x41, while 0x31
  // stays, as Lower leaves 0x11 alone.
  return c >= 32 && Lower(c - 32) == c ? c - 32 : c;
}

template <typename Function>
Text Map(std::u16string_view text, Function function) {
  std::u16string out(text);
  std::transform(out.begin(), out.end(), out.begin(), function);
  return out;
}

// A short transfer can come with S_OK, so the message names S_FALSE for it. Any result but S_OK
// counts as a failure.
void CheckTransfer(HRESULT result, std::uint32_t done, std::uint32_t wanted, const char16_t* message) {
  if (result != S_OK || done != wanted) {
    throw std::runtime_error(Format(message, result != S_OK ? result : S_FALSE).ToUtf8());
  }
}

constexpr const char16_t* kWriteFailed = u"CStringUtilities::WriteToStream: Failed writing to stream. HRESULT=%d";
constexpr const char16_t* kReadFailed = u"CStringUtilities::ReadFromStream: Failed reading from stream. HRESULT=%d";

}  // namespace

bool CStringUtilities::IsEqual(std::u16string_view a, std::u16string_view b, bool ignoreCase) {
  // Given both ends, equal also compares the lengths, so a mere prefix does not match.
  return ignoreCase ? std::equal(a.begin(), a.end(), b.begin(), b.end(),
                                 [](char16_t x, char16_t y) { return FoldAscii(x) == FoldAscii(y); })
                    : a == b;
}

Text CStringUtilities::ToLower(std::u16string_view text) { return Map(text, Lower); }
Text CStringUtilities::ToUpper(std::u16string_view text) { return Map(text, Upper); }

Text CStringUtilities::TrimLeft(std::u16string_view text) {
  // Without any other character the search gives npos, which min cuts to the size: substr must not
  // start beyond the end.
  return text.substr(std::min(text.find_first_not_of(kWhitespace), text.size()));
}

Text CStringUtilities::TrimRight(std::u16string_view text) {
  return text.substr(0, text.find_last_not_of(kWhitespace) + 1);
}

Text CStringUtilities::Trim(std::u16string_view text) { return TrimLeft(TrimRight(text)); }

Text CStringUtilities::Replace(const Text& text, std::u16string_view token, std::u16string_view replacement) {
  const std::size_t at = text.find(token);
  if (at == Text::npos) return text;
  std::u16string out(text.view());
  return out.replace(at, token.size(), replacement);
}

Text CStringUtilities::GetTextAfterLastOf(std::u16string_view text, std::u16string_view characters) {
  return text.substr(text.find_last_of(characters) + 1);
}

Text CStringUtilities::GetTextBeforeFirstOf(std::u16string_view text, std::u16string_view characters) {
  return text.substr(0, text.find_first_of(characters));
}

Text CStringUtilities::Mid(std::u16string_view text, std::size_t start, std::size_t count) {
  // Subtracting after the first test cannot wrap, as start + count could: "abcde" from 3 gives
  // "de" for 2 characters and nothing for 3.
  return start <= text.size() && count <= text.size() - start ? Text(text.substr(start, count)) : Text();
}

Text CStringUtilities::Combine(const Text& first, std::u16string_view second, std::u16string_view separator) {
  // At most one separator goes from the second text: "a/" and "/b" give "a/b", but "a" and "//b"
  // give "a//b".
  if (second.starts_with(separator)) second.remove_prefix(separator.size());
  return (first.ends_with(separator) ? first : first + separator) + second;
}

void CStringUtilities::Split(std::u16string_view text, std::vector<Text>& pieces, std::u16string_view characters) {
  for (;;) {
    const std::size_t end = text.find_first_of(characters);
    // "a;;b" at ";" gives "a", "" and "b"; an empty text gives one empty piece.
    pieces.emplace_back(text.substr(0, end));
    if (end == text.npos) return;
    text.remove_prefix(end + 1);
  }
}

void CStringUtilities::WriteToStream(const Text& text, IStream* stream) {
  if (!stream) throw std::invalid_argument("CStringUtilities::WriteToStream: Stream is null");
  std::string bytes;
  // Lowest byte first: "ab" has 4 bytes, written as 4, 0, 0, 0.
  for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(text.size() * 2 >> shift);
  bytes += text.ToUtf16Le();
  std::uint32_t written = 0;
  const auto length = static_cast<std::uint32_t>(bytes.size());
  const HRESULT result = stream->Write(bytes.data(), length, &written);
  CheckTransfer(result, written, length, kWriteFailed);
}

Text CStringUtilities::ReadFromStream(IStream* stream) {
  if (!stream) throw std::invalid_argument("CStringUtilities::ReadFromStream: Stream is null");
  std::string bytes;
  const auto append = [&](std::uint32_t count) {
    std::uint32_t read = 0;
    const std::size_t size = bytes.size();
    bytes.resize(size + count);
    const HRESULT result = stream->Read(bytes.data() + size, count, &read);
    CheckTransfer(result, read, count, kReadFailed);
  };
  append(4);
  std::uint32_t left = 0;
  for (int i = 3; i >= 0; --i) left = left << 8 | static_cast<std::uint8_t>(bytes[i]);
  if (left % 2 != 0) throw std::runtime_error("CStringUtilities::ReadFromStream: Odd byte count");
  bytes.clear();
  // In pieces: the count may be a lie, so memory grows only with what arrives.
  while (left > 0) {
    // A count of 100000 is read as 65536 and then 34464 bytes.
    const std::uint32_t count = std::min(left, 0x10000u);
    append(count);
    left -= count;
  }
  return Text::FromUtf16Le(bytes);
}
