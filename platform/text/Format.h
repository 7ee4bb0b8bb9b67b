#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <type_traits>

#include "platform/text/Text.h"

/// One argument of Format: a whole number, a real number or a text.
class FormatArgument {
 public:
  enum class Kind { Whole, Real, Text };

  template <std::integral T>
  FormatArgument(T value)
      : kind_(Kind::Whole),
        negative_(std::is_signed_v<T> && value < 0),
        bits_(sizeof(T) > 4 ? 64 : 32),
        whole_(static_cast<std::uint64_t>(static_cast<std::int64_t>(value))) {}
  FormatArgument(double value) : kind_(Kind::Real), real_(value) {}
  FormatArgument(std::u16string_view text) : kind_(Kind::Text), text_(text) {}
  FormatArgument(const Text& text) : kind_(Kind::Text), text_(text) {}
  FormatArgument(const char16_t* text) : kind_(Kind::Text), text_(text ? text : u"") {}

 private:
  friend Text FormatArguments(std::u16string_view, std::initializer_list<FormatArgument>);
  Kind kind_;
  bool negative_ = false;
  int bits_ = 32;
  std::uint64_t whole_ = 0;
  double real_ = 0;
  std::u16string_view text_;
};

Text FormatArguments(std::u16string_view format, std::initializer_list<FormatArgument> arguments);

/// Fills a template in the manner of printf, without any locale. Templates may come from a data file: a placeholder
/// without an argument of its kind stays as it is written, and nothing but the given arguments is ever read.
/// Conversions: d i u x X for whole numbers, f e g (and capitals) for real ones, s for texts, %% for "%".
template <typename... Arguments>
Text Format(std::u16string_view format, const Arguments&... arguments) {
  return FormatArguments(format, {FormatArgument(arguments)...});
}

/// Reads whole numbers in the manner of scanf: "%d" with an optional width, a blank for any white space, every other
/// character for itself. Returns how many fields were read; the others keep their values. A number beyond 32 bits is
/// not read.
int Scan(std::u16string_view text, std::u16string_view pattern, std::initializer_list<std::int32_t*> fields);
