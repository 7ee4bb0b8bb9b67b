#include "platform/text/Text.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <new>
#include <ostream>
#include <stdexcept>

namespace {

constexpr char32_t kReplacement = 0xFFFD;

// Windows-1252 from 0x80 to 0x9F; below and above it agrees with Unicode. Its five unused codes stand for themselves.
constexpr std::array<char16_t, 32> kAnsiHigh = {0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                                0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x008D, 0x017D, 0x008F,
                                                0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                                0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

/// Nearly all texts are nearly all ASCII. This copies such a run from the front, in blocks that the compiler can treat
/// as one, and returns its length.
template <typename From, typename To>
std::size_t CopyAscii(std::basic_string_view<From> text, To* out) {
  using Code = std::make_unsigned_t<From>;
  constexpr std::size_t kBlock = 64;
  std::size_t length = 0;
  for (; length + kBlock <= text.size(); length += kBlock) {
    Code bits = 0;
    for (const From c : text.substr(length, kBlock)) bits |= static_cast<Code>(c);
    if (bits >= 0x80) break;
  }
  while (length < text.size() && static_cast<Code>(text[length]) < 0x80) ++length;
  std::copy_n(text.data(), length, out);
  return length;
}

/// Returns the place behind what it wrote.
char16_t* PutUtf16(char16_t* out, char32_t code) {
  if (code < 0x10000) {
    *out++ = static_cast<char16_t>(code);
  } else {
    code -= 0x10000;
    *out++ = static_cast<char16_t>(0xD800 + (code >> 10));
    *out++ = static_cast<char16_t>(0xDC00 + (code & 0x3FF));
  }
  return out;
}

char* PutUtf8(char* out, char32_t code) {
  const int more = code < 0x80 ? 0 : code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
  constexpr char32_t kFirstMarks[] = {0, 0xC0, 0xE0, 0xF0};
  *out++ = static_cast<char>(kFirstMarks[more] | code >> 6 * more);
  for (int i = more - 1; i >= 0; --i) *out++ = static_cast<char>(0x80 | (code >> 6 * i & 0x3F));
  return out;
}

/// Takes one character from the front of a text that is not empty.
char32_t TakeUtf8(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text.front());
  text.remove_prefix(1);
  if (first < 0x80) return first;
  const int more = first >= 0xF0 && first < 0xF5   ? 3
                   : first >= 0xE0 && first < 0xF0 ? 2
                   : first >= 0xC2 && first < 0xE0 ? 1
                                                   : 0;
  if (more == 0 || text.size() < static_cast<std::size_t>(more)) return kReplacement;
  char32_t code = first & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    const auto next = static_cast<unsigned char>(text[i]);
    if ((next & 0xC0) != 0x80) return kReplacement;
    code = code << 6 | (next & 0x3F);
  }
  constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
  if (code < kSmallest[more] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return kReplacement;
  text.remove_prefix(more);
  return code;
}

}  // namespace

Text::Shared* Text::Allocate(size_type capacity) {
  if (capacity > UINT32_MAX / sizeof(char16_t)) throw std::length_error("Text is too long");
  void* memory = ::operator new(sizeof(Shared) + (capacity + 1) * sizeof(char16_t));
  return new (memory) Shared{1, 0, static_cast<std::uint32_t>(capacity)};
}

void Text::Release(Shared* shared) noexcept {
  // Most texts have one owner, who need not count: nobody else can make a copy meanwhile.
  const bool isLast = shared->references.load(std::memory_order_acquire) == 1 ||
                      shared->references.fetch_sub(1, std::memory_order_acq_rel) == 1;
  if (isLast) ::operator delete(shared);
}

Text::Text(std::u16string_view text) {
  if (!text.empty()) *this += text;
}

Text& Text::operator+=(std::u16string_view more) {
  if (more.empty()) return *this;
  const size_type length = size() + more.size();
  if (!shared_ || shared_->references.load(std::memory_order_acquire) != 1 || shared_->capacity < length) {
    // Room to grow only for texts that are being added to, not for the many that are made once.
    Shared* bigger = Allocate(shared_ ? length + length / 2 : length);
    std::copy_n(c_str(), size(), bigger->Characters());
    bigger->length = static_cast<std::uint32_t>(size());
    std::copy_n(more.data(), more.size(), bigger->Characters() + size());  // "more" may be part of this text
    if (shared_) Release(shared_);
    shared_ = bigger;
  } else {
    std::copy_n(more.data(), more.size(), shared_->Characters() + size());
  }
  shared_->length = static_cast<std::uint32_t>(length);
  shared_->Characters()[length] = 0;
  return *this;
}

Text Text::FromUtf8(std::string_view utf8) {
  return Make(utf8.size(), [utf8](char16_t* const begin) mutable {
    char16_t* out = begin;
    while (!utf8.empty()) {
      const std::size_t ascii = CopyAscii(utf8, out);
      out += ascii;
      utf8.remove_prefix(ascii);
      if (!utf8.empty()) out = PutUtf16(out, TakeUtf8(utf8));
    }
    return static_cast<size_type>(out - begin);
  });
}

std::string Text::ToUtf8() const {
  std::string utf8(size(), '\0');
  const size_type ascii = CopyAscii(view(), utf8.data());
  if (ascii == size()) return utf8;

  utf8.resize(ascii + 3 * (size() - ascii));  // no unit takes more
  char* out = utf8.data() + ascii;
  for (const char16_t* next = begin() + ascii; next != end();) {
    char32_t code = *next++;
    if (code >= 0xD800 && code < 0xDC00 && *next >= 0xDC00 && *next < 0xE000) {  // at the end there is a zero
      code = 0x10000 + ((code - 0xD800) << 10) + (*next++ - 0xDC00);
    } else if (code >= 0xD800 && code < 0xE000) {
      code = kReplacement;
    }
    out = PutUtf8(out, code);
  }
  utf8.resize(out - utf8.data());
  return utf8;
}

Text Text::FromUtf16Le(std::string_view bytes) {
  return Make(bytes.size() / 2, [bytes](char16_t* out) {
    const auto byte = [&](size_type i) { return static_cast<std::uint8_t>(bytes[i]); };
    for (size_type i = 0; i < bytes.size() / 2; ++i) out[i] = static_cast<char16_t>(byte(2 * i) | byte(2 * i + 1) << 8);
    return bytes.size() / 2;
  });
}

std::string Text::ToUtf16Le() const {
  std::string out(size() * 2, '\0');
  char* next = out.data();
  for (const char16_t c : *this) {
    *next++ = static_cast<char>(c);
    *next++ = static_cast<char>(c >> 8);
  }
  return out;
}

Text Text::FromAnsi(std::string_view ansi) {
  std::u16string out;
  out.reserve(ansi.size());
  for (const char c : ansi) {
    const auto byte = static_cast<unsigned char>(c);
    out += byte >= 0x80 && byte < 0xA0 ? kAnsiHigh[byte - 0x80] : static_cast<char16_t>(byte);
  }
  return out;
}

std::string Text::ToAnsi() const {
  std::string out;
  out.reserve(size());
  for (const char16_t c : *this) {
    if (c < 0x80 || (c >= 0xA0 && c < 0x100)) {
      out += static_cast<char>(c);
    } else {
      const auto high = std::find(kAnsiHigh.begin(), kAnsiHigh.end(), c);
      out += high != kAnsiHigh.end() ? static_cast<char>(0x80 + (high - kAnsiHigh.begin())) : '?';
    }
  }
  return out;
}

std::ostream& operator<<(std::ostream& out, const Text& text) { return out << text.ToUtf8(); }
