#pragma once

#include "ui/framework/controls/NumberPatterns.h"

/// What may be typed into the field of a limit, and which number it means.
class CNumberEntry {
 public:
  /// Without a known type or format, every number may.
  explicit CNumberEntry(const Text& valueType = {}, const Text& editFormat = {});

  /// The character, typed over the selection, keeps the text a number of the type, or on the way to one.
  bool Accepts(const Text& text, std::pair<int, int> selection, char16_t character) const;
  /// Hexadecimal with such a format; nothing for a text that is no number.
  std::optional<double> ToNumber(const Text& text) const;

  double GetTypeMinimum() const { return typeMinimum_; }
  double GetTypeMaximum() const { return typeMaximum_; }

 private:
  CNumberPattern pattern_;
  double typeMinimum_ = -1.7e308, typeMaximum_ = 1.7e308;
};
