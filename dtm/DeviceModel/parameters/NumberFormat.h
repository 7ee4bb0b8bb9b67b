#pragma once

#include "platform/text/Text.h"

/// How a number is shown: a template in the manner of printf, read once when it is set.
/// Without a template, real numbers show two decimals, those beyond a thousand million their shortest form.
class CNumberFormat {
 public:
  CNumberFormat() = default;
  CNumberFormat(const Text& format);
  CNumberFormat(const char16_t* format) : CNumberFormat(Text(format)) {}

  /// The template, in small letters.
  const Text& GetText() const { return text_; }
  bool empty() const { return text_.empty(); }

  /// The number of a whole type: decimals are cut off where the template wants none.
  Text FormatIntegerValue(double value) const;
  Text FormatFloatingValue(double value) const;

 private:
  Text text_;
  char16_t conversion_ = 0;  ///< the letter that ends the template's placeholder
};
