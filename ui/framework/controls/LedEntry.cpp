/*
 * Draws an LED with its label and maps status names to colours. The constructor makes both
 * windows, and MoveTo places them as a pair. The setters store the colour state and ask for a
 * repaint when it changes; Paint then reads that state, but takes lit or unlit from the canvas
 * itself.
 */
#include "ui/framework/controls/LedEntry.h"

namespace {

constexpr Gui::Color kGreen = Gui::Rgb(0, 255, 0), kYellow = Gui::Rgb(255, 255, 0), kRed = Gui::Rgb(255, 0, 0),
                     kBlue = Gui::Rgb(0, 0, 255), kOrange = Gui::Rgb(255, 128, 0);

// Names are compared exactly, case included; several share a colour.
constexpr std::pair<std::u16string_view, Gui::Color> kStatusColors[] = {
    {u"ok", kGreen},
    {u"warning", kYellow},
    {u"error", kRed},
    {u"normal", kGreen},
    {u"maintenance_required", kBlue},
    {u"out_of_specification", kYellow},
    {u"function_check", kOrange},
    {u"failure", kRed},
};

// The lens spans 2 to 18 in the window of 20, which leaves a margin of 2 on all sides; the gleam
// lies in its upper left part.
constexpr Gui::Rect kLens = {2, 2, 16, 16}, kGleam = {6, 5, 5, 4};
constexpr Gui::Color kUnlit = Gui::Rgb(222, 225, 230);

}  // namespace

Gui::Color LedColorOf(std::u16string_view status) {
  for (const auto& [name, color] : kStatusColors) {
    if (name == status) return color;
  }
  return kGreen;
}

CLedEntry::CLedEntry(const Gui::Window& parent, std::uint32_t value)
    : value_(value),
      led_(Gui::Canvas::Create(parent, {0, 0, kSize, kSize}, Gui::Canvas::Kind::Led)),
      label_(Gui::Label::Create(parent, {kLabelOffset, 0, 0, kSize})) {
  led_.OnPaint([this](Gui::Surface& surface) { Paint(surface); });
  label_.CenterVertically();
}

void CLedEntry::SetLabel(const Text& text) {
  if (text == label_.GetText()) return;
  label_.Resize({Gui::TextExtent(text).width, kSize});
  label_.SetText(text);
  // Paint does not draw this text; it only names the LED's window.
  led_.SetText(text);
}

void CLedEntry::SetColor(Gui::Color color) {
  if (std::exchange(color_, color) != color) led_.Repaint();
}

void CLedEntry::SetFaded(bool faded) {
  if (std::exchange(faded_, faded) != faded) led_.Repaint();
}

Gui::Color CLedEntry::GetColor() const { return faded_ ? Gui::Mix(color_, kUnlit, 75) : color_; }

void CLedEntry::MoveTo(Gui::Point place) {
  led_.MoveTo(place);
  // At x = 100 the label starts at 125, 5 beyond the LED's right edge. GetWidth counts on the same
  // offset.
  label_.MoveTo({place.x + kLabelOffset, place.y});
}

void CLedEntry::Paint(Gui::Surface& surface) const {
  // Unlit it has no colour at all: a pale red would look like a mild alarm.
  if (!led_.IsLit()) return surface.Ellipse(kLens, kUnlit, Gui::Mix(Gui::Colors::kLine, Gui::Colors::kText, 15));
  // Rim and gleam derive from the same colour, so fading reaches all parts of the LED.
  const Gui::Color color = GetColor(), gleam = Gui::Mix(color, Gui::Colors::kWindow, 65);
  surface.Ellipse(kLens, color, Gui::Mix(color, Gui::Colors::kText, 55));
  surface.Ellipse(kGleam, gleam, gleam);
}
