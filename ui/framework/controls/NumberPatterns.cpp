/*
 * Decides whether the text of a number field has the right form, also while it is being typed.
 * SetValueType and SetEditFormat choose a pattern and its limits; Match takes a text apart from
 * the front and counts its digits, and Matches holds the counts against the limits. IsPartialInput
 * covers keystrokes that lead to a number by way of a text that may not match yet, and Keystroke
 * works out the texts before and after such a character.
 */
#include "ui/framework/controls/NumberPatterns.h"

#include <algorithm>

#include "dtm/foundation/Conversions.h"

namespace {

using Class = NumberType::Class;
using Kind = EditFormat::Kind;
using View = std::u16string_view;

// The last figure counts the characters of the longest text, sign included: "-128" makes 4 for
// EInt8.
constexpr NumberType kTypes[] = {
    {u"EUInt8", Class::Unsigned, 0, 255, 3},           {u"EUInt16", Class::Unsigned, 0, 65535, 5},
    {u"EUInt24", Class::Unsigned, 0, 16777215, 8},     {u"EUInt32", Class::Unsigned, 0, 4294967295, 10},
    {u"EInt8", Class::Signed, -128, 127, 4},           {u"EInt16", Class::Signed, -32768, 32767, 6},
    {u"EInt24", Class::Signed, -8388608, 8388607, 8},  {u"EInt32", Class::Signed, -2147483648, 2147483647, 11},
    {u"EFloat", Class::Floating, -3.4e38, 3.4e38, 40}, {u"EDouble", Class::Floating, -1.7e308, 1.7e308, 310},
};

constexpr View kDigits = u"0123456789", kHexDigits = u"0123456789ABCDEFabcdef", kExponent = u"eE";

/// Takes the leading characters that belong to a set off the text.
View Take(View& text, View set, std::size_t most = View::npos) {
  // From "12.5" the digits take "12" and leave ".5". If all characters belong to the set,
  // find_first_not_of gives npos and the whole text is taken.
  const View taken = text.substr(0, std::min(text.find_first_not_of(set), most));
  text.remove_prefix(taken.size());
  return taken;
}

bool TakeOne(View& text, View set) { return !Take(text, set, 1).empty(); }

// No digits means that the number was left out, which differs from a 0.
std::optional<std::uint32_t> NumberOf(View digits) {
  return digits.empty() ? std::nullopt : std::optional(CConversions::ToUnsignedLong(digits));
}

}  // namespace

const NumberType* FindNumberType(View name) {
  const auto type = std::ranges::find(kTypes, name, &NumberType::name);
  return type == std::end(kTypes) ? nullptr : type;
}

std::optional<EditFormat> ParseEditFormat(View format) {
  if (!TakeOne(format, u"%")) return std::nullopt;
  const View width = Take(format, kDigits);
  // What follows the width is compared as a whole, so a trailing character makes the format
  // unknown.
  if (format == u"d") return EditFormat{Kind::Decimal, NumberOf(width), {}};
  if (format == u"x" || format == u"X") return EditFormat{Kind::Hexadecimal, NumberOf(width), {}};
  const bool hasPoint = TakeOne(format, u".");
  const View decimals = Take(format, kDigits);
  // "%5.2f" arrives here as "f" with 5 and 2 taken off; "%f" passes with neither, but a point
  // needs digits after it.
  if (format != u"f" || (hasPoint && decimals.empty())) return std::nullopt;
  return EditFormat{Kind::Floating, NumberOf(width), NumberOf(decimals)};
}

void CNumberPattern::SetValueType(View name) {
  const NumberType* type = FindNumberType(name);
  if (!type) return;
  type_ = type;
  longestText_ = type->longestText;
  pattern_ = type->valueClass == Class::Floating ? Pattern::NumberInside
             : type->valueClass == Class::Signed ? Pattern::SignedDigits
                                                 : Pattern::Digits;
}

void CNumberPattern::SetEditFormat(View text) {
  const std::optional<EditFormat> format = ParseEditFormat(text);
  if (!format) return;
  format_ = format->kind;
  if (format_ == Kind::Floating) {
    pattern_ = Pattern::FixedPoint;
    // A number that is left out keeps the earlier limit: "%5f" after "%5.2f" still allows 2
    // decimals.
    integerDigitLimit_ = format->width.value_or(integerDigitLimit_);
    fractionDigitLimit_ = format->decimals.value_or(fractionDigitLimit_);
  } else {
    pattern_ = IsHexadecimal() ? Pattern::HexDigits : Pattern::SignedDigits;
    digitLimit_ = format->width.value_or(digitLimit_);
  }
}

std::optional<CNumberPattern::DigitCounts> CNumberPattern::Match(View text) const {
  DigitCounts digits;
  if (pattern_ == Pattern::Anything) return digits;
  // "abc12.5x" is read from the "1". Without a digit the text becomes empty and fails the test for
  // whole digits below.
  if (pattern_ == Pattern::NumberInside) text.remove_prefix(std::min(text.find_first_of(kDigits), text.size()));
  if (pattern_ == Pattern::SignedDigits || pattern_ == Pattern::FixedPoint) TakeOne(text, u"-");
  digits.whole = Take(text, pattern_ == Pattern::HexDigits ? kHexDigits : kDigits).size();
  // A fixed point number may lack whole digits, so ".5", a lone "-" and the empty text pass; the
  // field can thus be cleared and refilled.
  if (digits.whole == 0 && pattern_ != Pattern::FixedPoint) return std::nullopt;

  if (pattern_ == Pattern::NumberInside || pattern_ == Pattern::FixedPoint) {
    if (TakeOne(text, u".")) digits.fraction = Take(text, kDigits).size();
    if (TakeOne(text, kExponent)) {
      TakeOne(text, u"-");
      // The exponent may still be without digits, as in "1e". A third digit stays in the text and
      // makes a fixed point number fail.
      Take(text, kDigits, 2);
    }
  }
  // What is left over does not belong to the form; NumberInside alone tolerates it.
  if (!text.empty() && pattern_ != Pattern::NumberInside) return std::nullopt;
  return digits;
}

bool CNumberPattern::Matches(View text) const {
  const std::optional<DigitCounts> digits = Match(text);
  if (!digits) return false;
  if (!format_) return text.size() <= longestText_;
  const auto within = [](std::size_t count, std::uint32_t limit) { return limit == 0 || count <= limit; };
  // The sign is not counted: "%3d" accepts "-123".
  if (format_ != Kind::Floating) return within(digits->whole, digitLimit_);
  // The width limits the whole digits alone: "%5.2f" accepts "12345.67" but not "123456.7".
  return within(digits->whole, integerDigitLimit_) && within(digits->fraction, fractionDigitLimit_);
}

// A lone "-" fails the digit patterns, so without this a negative number could not be started.
// Unsigned types and a field without a type allow no such steps.
bool CNumberPattern::IsPartialInput(View rest, char16_t character) const {
  if (!type_ || type_->valueClass == Class::Unsigned) return false;
  if (rest.empty() && character == u'-') return true;
  if (type_->valueClass != Class::Floating) return false;
  if (character == u'e' || character == u'E') return rest.find_first_of(kExponent) == View::npos;
  // A minus may also follow the exponent sign, as in "1e-".
  return character == u'-' && (rest.ends_with(u'e') || rest.ends_with(u'E'));
}

double CNumberPattern::ToNumber(View text) const {
  return IsHexadecimal() ? CConversions::ToUnsignedLong(text, 16) : CConversions::ToDouble(text);
}

Keystroke::Keystroke(const Text& text, std::pair<int, int> selection, char16_t character) {
  // In "1234" with 1 to 3 selected, typing "x" gives the rest "14" and the result "1x4". The
  // selection must lie within the text, since substr raises when its start is beyond the end.
  const Text before = text.substr(0, selection.first), after = text.substr(selection.second);
  rest = before + after;
  result = before + View(&character, 1) + after;
}

std::optional<double> NumberIn(std::u16string_view text) {
  try {
    return CConversions::ToDouble(text);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}
