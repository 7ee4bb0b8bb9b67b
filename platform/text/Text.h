#pragma once

#include <atomic>
#include <compare>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>

/// The system's one text type: UTF-16, shared by its copies, a single pointer in size.
/// Offsets, lengths and sort orders count UTF-16 units. A null pointer counts as the empty text.
class Text {
 public:
  using size_type = std::size_t;
  static constexpr size_type npos = std::u16string_view::npos;

  Text() noexcept = default;
  Text(std::nullptr_t) noexcept {}
  Text(const char16_t* text) : Text(text ? std::u16string_view(text) : std::u16string_view()) {}
  Text(std::u16string_view text);
  Text(const std::u16string& text) : Text(std::u16string_view(text)) {}
  Text(size_type count, char16_t character) : Text(std::u16string(count, character)) {}
  Text(const Text& other) noexcept : shared_(other.shared_) {
    if (shared_) ++shared_->references;
  }
  Text(Text&& other) noexcept : shared_(other.shared_) { other.shared_ = nullptr; }
  Text& operator=(Text other) noexcept {
    std::swap(shared_, other.shared_);
    return *this;
  }
  ~Text() {
    if (shared_) Release(shared_);
  }

  /// A text that is written where it will stand: "write" gets room for the largest size and returns the true one.
  template <typename Write>
  static Text Make(size_type largest, Write write) {
    Text text;
    if (largest == 0) return text;
    text.shared_ = Allocate(largest);
    const size_type length = write(text.shared_->Characters());
    text.shared_->length = static_cast<std::uint32_t>(length);
    text.shared_->Characters()[length] = 0;
    return text;
  }

  /// Malformed sequences become U+FFFD.
  static Text FromUtf8(std::string_view utf8);
  std::string ToUtf8() const;

  /// As stored data holds texts. An odd last byte does not count.
  static Text FromUtf16Le(std::string_view bytes);
  std::string ToUtf16Le() const;

  /// The 8-bit code page of files that come from elsewhere: Windows-1252. What it lacks becomes "?".
  static Text FromAnsi(std::string_view ansi);
  std::string ToAnsi() const;

  const char16_t* c_str() const noexcept { return shared_ ? shared_->Characters() : u""; }
  size_type size() const noexcept { return shared_ ? shared_->length : 0; }
  bool empty() const noexcept { return size() == 0; }
  std::u16string_view view() const noexcept { return {c_str(), size()}; }
  operator std::u16string_view() const noexcept { return view(); }
  const char16_t* begin() const noexcept { return c_str(); }
  const char16_t* end() const noexcept { return c_str() + size(); }
  char16_t operator[](size_type index) const noexcept { return c_str()[index]; }

  size_type find(std::u16string_view what, size_type from = 0) const noexcept { return view().find(what, from); }
  bool starts_with(std::u16string_view what) const noexcept { return view().starts_with(what); }
  bool ends_with(std::u16string_view what) const noexcept { return view().ends_with(what); }
  Text substr(size_type from, size_type count = npos) const { return view().substr(from, count); }

  Text& operator+=(std::u16string_view more);

  friend bool operator==(const Text& a, const Text& b) noexcept {
    return a.shared_ == b.shared_ || a.view() == b.view();
  }
  friend bool operator==(const Text& a, std::u16string_view b) noexcept { return a.view() == b; }
  friend bool operator==(const Text& a, const char16_t* b) noexcept {
    return a.view() == std::u16string_view(b ? b : u"");
  }
  friend std::strong_ordering operator<=>(const Text& a, const Text& b) noexcept { return a.view() <=> b.view(); }
  friend std::strong_ordering operator<=>(const Text& a, std::u16string_view b) noexcept { return a.view() <=> b; }

 private:
  struct Shared {
    std::atomic<std::uint32_t> references;
    std::uint32_t length;
    std::uint32_t capacity;
    char16_t* Characters() noexcept { return reinterpret_cast<char16_t*>(this + 1); }
  };
  static Shared* Allocate(size_type capacity);
  static void Release(Shared* shared) noexcept;

  Shared* shared_ = nullptr;
};

inline Text operator+(Text a, std::u16string_view b) { return std::move(a += b); }
inline Text operator+(const char16_t* a, const Text& b) { return std::move(Text(a) += b); }

/// Writes UTF-8.
std::ostream& operator<<(std::ostream& out, const Text& text);

template <>
struct std::hash<Text> {
  // Not noexcept: so the library's containers keep the hash of each entry, in place of computing it again and again.
  std::size_t operator()(const Text& text) const { return std::hash<std::u16string_view>()(text.view()); }
};
