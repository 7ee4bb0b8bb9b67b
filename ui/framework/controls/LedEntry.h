#pragma once

#include "platform/windows/Widgets.h"

/// The colour of a bit whose status is "failure", "warning" and so on; green for a text that names none.
Gui::Color LedColorOf(std::u16string_view status);

/// The LED of the mask 0 says that no bit is set.
constexpr bool IsLedLit(std::uint32_t mask, std::uint32_t value) {
  return mask == 0 ? value == 0 : (mask & value) != 0;
}

/// One LED with its label. Being disabled does not change how the LED looks.
class CLedEntry {
 public:
  static constexpr int kSize = 20;

  /// The caller owns the two windows, and destroys them before this goes.
  CLedEntry(const Gui::Window& parent, std::uint32_t value);
  CLedEntry(const CLedEntry&) = delete;
  CLedEntry& operator=(const CLedEntry&) = delete;

  std::uint32_t GetValue() const { return value_; }
  const Gui::Canvas& GetLedWindow() const { return led_; }
  const Gui::Label& GetLabelWindow() const { return label_; }
  int GetWidth() const { return kLabelOffset + label_.GetRect().width; }
  /// As it is painted while lit.
  Gui::Color GetColor() const;

  /// The label becomes as wide as its text.
  void SetLabel(const Text& text);
  void SetColor(Gui::Color color);
  /// For a state that may no longer hold.
  void SetFaded(bool faded);
  void MoveTo(Gui::Point place);

 private:
  static constexpr int kLabelOffset = 25;

  void Paint(Gui::Surface& surface) const;

  const std::uint32_t value_;
  const Gui::Canvas led_;
  const Gui::Label label_;
  Gui::Color color_ = LedColorOf({});
  bool faded_ = false;
};
