#include "platform/text/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string>

namespace {

bool IsDigit(char16_t c) { return c >= u'0' && c <= u'9'; }
bool IsSpace(char16_t c) { return c == u' ' || (c >= u'\t' && c <= u'\r'); }

/// One "%" placeholder of a template.
struct Placeholder {
  bool left = false, zero = false, plus = false, blank = false, alternate = false;
  int width = 0;
  int precision = -1;
  char16_t conversion = 0;
  std::size_t length = 0;

  /// Reads the placeholder at the front of the text; conversion stays 0 when there is none.
  explicit Placeholder(std::u16string_view text) {
    constexpr int kMost = 1000;  // a template from a file must not ask for a text of any size
    std::size_t i = 1;
    const auto number = [&] {
      int value = 0;
      for (; i < text.size() && IsDigit(text[i]); ++i) value = std::min(kMost, value * 10 + (text[i] - u'0'));
      return value;
    };
    for (; i < text.size(); ++i) {
      if (text[i] == u'-')
        left = true;
      else if (text[i] == u'0')
        zero = true;
      else if (text[i] == u'+')
        plus = true;
      else if (text[i] == u' ')
        blank = true;
      else if (text[i] == u'#')
        alternate = true;
      else
        break;
    }
    width = number();
    if (i < text.size() && text[i] == u'.') {
      ++i;
      precision = number();
    }
    while (i < text.size() && (text[i] == u'l' || text[i] == u'h')) ++i;
    if (i < text.size() && std::u16string_view(u"diuxXfFeEgGs%").find(text[i]) != std::u16string_view::npos) {
      conversion = text[i];
      length = i + 1;
    }
  }
};

std::string WholeDigits(std::uint64_t value, int base, int precision) {
  char buffer[24];
  std::string digits(buffer, std::to_chars(buffer, std::end(buffer), value, base).ptr);
  if (precision > static_cast<int>(digits.size())) digits.insert(0, precision - digits.size(), '0');
  return digits;
}

std::string RealDigits(double value, char16_t conversion, int precision) {
  if (std::isnan(value)) return "nan";
  if (std::isinf(value)) return "inf";
  const auto style = conversion == u'f' || conversion == u'F'   ? std::chars_format::fixed
                     : conversion == u'e' || conversion == u'E' ? std::chars_format::scientific
                                                                : std::chars_format::general;
  std::string buffer(400 + std::max(precision, 6), '\0');
  const auto end =
      std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, style, precision < 0 ? 6 : precision);
  buffer.resize(end.ptr - buffer.data());
  return buffer;
}

void Pad(std::u16string& out, const Placeholder& place, std::u16string_view sign, std::u16string_view body,
         bool zeros) {
  const std::size_t length = sign.size() + body.size();
  const std::size_t fill = static_cast<std::size_t>(place.width) > length ? place.width - length : 0;
  if (!place.left && !zeros) out.append(fill, u' ');
  out += sign;
  if (!place.left && zeros) out.append(fill, u'0');
  out += body;
  if (place.left) out.append(fill, u' ');
}

}  // namespace

Text FormatArguments(std::u16string_view format, std::initializer_list<FormatArgument> arguments) {
  std::u16string out;
  const FormatArgument* next = arguments.begin();
  for (std::size_t i = 0; i < format.size();) {
    const std::size_t plain = std::min(format.find(u'%', i), format.size()) - i;
    out += format.substr(i, plain);
    i += plain;
    if (i == format.size()) break;
    const Placeholder place(format.substr(i));
    if (place.conversion == 0) {
      out += format[i++];
      continue;
    }
    const auto written = format.substr(i, place.length);
    i += place.length;
    if (place.conversion == u'%') {
      out += u'%';
      continue;
    }
    if (next == arguments.end()) {
      out += written;
      continue;
    }
    const FormatArgument& argument = *next++;
    const auto wanted = place.conversion == u's' ? FormatArgument::Kind::Text
                        : std::u16string_view(u"diuxX").find(place.conversion) != std::u16string_view::npos
                            ? FormatArgument::Kind::Whole
                            : FormatArgument::Kind::Real;
    if (argument.kind_ != wanted) {
      out += written;
      continue;
    }
    if (wanted == FormatArgument::Kind::Text) {
      const auto text = place.precision < 0 ? argument.text_ : argument.text_.substr(0, place.precision);
      Pad(out, place, {}, text, false);
      continue;
    }
    std::string digits;
    bool negative = false;
    bool zeros = place.zero;
    if (wanted == FormatArgument::Kind::Real) {
      negative = std::signbit(argument.real_) && !std::isnan(argument.real_);
      digits = RealDigits(std::fabs(argument.real_), place.conversion, place.precision);
      zeros = zeros && std::isfinite(argument.real_);
    } else {
      const bool isSigned = place.conversion == u'd' || place.conversion == u'i';
      negative = isSigned && argument.negative_;
      std::uint64_t value = negative ? 0 - argument.whole_ : argument.whole_;
      if (!isSigned && argument.bits_ == 32) value &= 0xFFFFFFFF;
      digits = WholeDigits(value, place.conversion == u'x' || place.conversion == u'X' ? 16 : 10, place.precision);
      if (place.alternate && value != 0 && (place.conversion == u'x' || place.conversion == u'X'))
        digits.insert(0, "0x");
      zeros = zeros && place.precision < 0;
    }
    if (std::u16string_view(u"XFEG").find(place.conversion) != std::u16string_view::npos) {
      std::transform(digits.begin(), digits.end(), digits.begin(),
                     [](char c) { return c >= 'a' && c <= 'z' ? c - 32 : c; });
    }
    const std::u16string_view sign = negative ? u"-" : place.plus ? u"+" : place.blank ? u" " : u"";
    Pad(out, place, sign, std::u16string(digits.begin(), digits.end()), zeros);
  }
  return out;
}

int Scan(std::u16string_view text, std::u16string_view pattern, std::initializer_list<std::int32_t*> fields) {
  const auto skipSpace = [&] {
    while (!text.empty() && IsSpace(text.front())) text.remove_prefix(1);
  };
  int read = 0;
  for (std::size_t i = 0; i < pattern.size();) {
    if (IsSpace(pattern[i])) {
      skipSpace();
      ++i;
      continue;
    }
    if (pattern[i] != u'%') {
      if (text.empty() || text.front() != pattern[i]) return read;
      text.remove_prefix(1);
      ++i;
      continue;
    }
    std::size_t width = 0;
    for (++i; i < pattern.size() && IsDigit(pattern[i]); ++i) width = width * 10 + (pattern[i] - u'0');
    ++i;  // the "d"
    if (width == 0) width = text.size();
    skipSpace();
    std::size_t used = 0;
    const bool negative = !text.empty() && text.front() == u'-';
    if (negative || (!text.empty() && text.front() == u'+')) ++used;
    const std::size_t firstDigit = used;
    constexpr std::int64_t kBeyond = INT32_MAX + std::int64_t{2};
    std::int64_t value = 0;
    for (; used < std::min(width, text.size()) && IsDigit(text[used]); ++used) {
      value = std::min(kBeyond, value * 10 + (text[used] - u'0'));
    }
    if (used == firstDigit || value > INT32_MAX + std::int64_t{negative} ||
        static_cast<std::size_t>(read) == fields.size()) {
      return read;
    }
    *fields.begin()[read++] = static_cast<std::int32_t>(negative ? -value : value);
    text.remove_prefix(used);
  }
  return read;
}
