#pragma once

#include <cstdint>
#include <optional>
#include <utility>

#include "platform/text/Text.h"

/// A numeric value type, by its name in control data.
struct NumberType {
  enum class Class { Floating, Signed, Unsigned };

  std::u16string_view name;
  Class valueClass;
  double minimum, maximum;
  std::size_t longestText;
};

/// Null for a name that is none of "EUInt8" to "EUInt32", "EInt8" to "EInt32", "EFloat" and "EDouble".
const NumberType* FindNumberType(std::u16string_view name);

/// What "%5.2f", "%3d" and "%4X" say; either number may be left out.
struct EditFormat {
  enum class Kind { Floating, Decimal, Hexadecimal };

  Kind kind;
  std::optional<std::uint32_t> width, decimals;
};

/// Nothing for any other form, such as "%u", "%.f" or "%.2lf". A number beyond 32 bits raises.
std::optional<EditFormat> ParseEditFormat(std::u16string_view format);

/// Nothing for a text that is no number, such as the DTM's "-/-", "<<<" and ">>>".
std::optional<double> NumberIn(std::u16string_view text);

/// The form that the text of a number field must have. Until it is told a type or a format, only the empty text has it.
class CNumberPattern {
 public:
  // Each replaces the pattern of the other, and leaves its limits. What they do not know changes nothing.
  void SetValueType(std::u16string_view name);
  void SetEditFormat(std::u16string_view format);
  /// For fields of plain text. A value type sets its own; it counts while there is no edit format.
  void SetLongestText(std::size_t characters) { longestText_ = characters; }

  /// Null until there is one.
  const NumberType* Type() const { return type_; }
  bool IsHexadecimal() const { return format_ == EditFormat::Kind::Hexadecimal; }

  /// Judges form and length, not the range. A floating type without a format asks only for a digit somewhere.
  bool Matches(std::u16string_view text) const;
  /// A sign or the start of an exponent, typed into the text that stays: no number yet, but on the way to one.
  bool IsPartialInput(std::u16string_view rest, char16_t character) const;
  /// Hexadecimal with such a format. A text that is no number raises.
  double ToNumber(std::u16string_view text) const;

 private:
  enum class Pattern { Anything, Digits, SignedDigits, HexDigits, NumberInside, FixedPoint };
  struct DigitCounts {
    std::size_t whole = 0, fraction = 0;
  };
  std::optional<DigitCounts> Match(std::u16string_view text) const;

  Pattern pattern_ = Pattern::Anything;
  const NumberType* type_ = nullptr;
  std::optional<EditFormat::Kind> format_;
  std::size_t longestText_ = 0;
  // 0 is no limit.
  std::uint32_t digitLimit_ = 0, integerDigitLimit_ = 0, fractionDigitLimit_ = 0;
};

/// What a typed character does to the text of a field whose selection it replaces.
struct Keystroke {
  Keystroke(const Text& text, std::pair<int, int> selection, char16_t character);

  Text rest;    ///< without the selection
  Text result;  ///< with the character in its place
};
