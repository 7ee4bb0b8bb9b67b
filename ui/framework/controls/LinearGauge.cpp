/*
 * Converts limits to a percent scale and paints a value on it. GaugeSections picks the coloured
 * sections and the range from the limits that are present, and its PositionOf puts values on that
 * scale. SetReading stores a whole reading, sets the window's text and icon and asks for a
 * repaint; Paint draws from the reading and takes the sign back from the canvas.
 */
#include "ui/framework/controls/LinearGauge.h"

#include <cmath>

#include "platform/text/Format.h"
#include "ui/framework/util/SharedIcons.h"

namespace {

using namespace GaugeColors;

// The bar lies level with the status icon beside the window. Its margins leave room for a pointer at either end.
constexpr Gui::Rect kBar = {6, 12, CLinearGaugeHost::kSize.width - 12, 10};
// The half width of 5 fits into the bar's side margin of 6, so the pointer is not cut off at the
// ends.
constexpr int kPointerHalfWidth = 5, kPointerHeight = 9;
constexpr int kTickLength = 3, kLabelWidth = 48;
constexpr Gui::Font kLabelFont = {.pixels = 9};

// The scale from -10 to 110 covers the bar's pixels 6 to 293: 0 falls on 30, 50 on 150 and 100 on
// 269.
int XOf(double position) {
  const double share = (position - GaugeSections::kLowerEnd) / (GaugeSections::kUpperEnd - GaugeSections::kLowerEnd);
  return kBar.x + static_cast<int>(std::lround(share * (kBar.width - 1)));
}

}  // namespace

GaugeSections::GaugeSections(const GaugeLimits& limits) {
  const auto& [lolo, lo, hi, hihi] = limits;
  // The sections with their ends as values; the first ends at the base, the last but one at the highest limit.
  if (lolo && lo && hi && hihi) {
    // Limits of 10, 30, 70 and 90 give the base 10 and the range 80, so the sections end at 0, 25,
    // 75, 100 and 110.
    sections_ = {{*lolo, kYellow}, {*lo, kBlue}, {*hi, kGreen}, {*hihi, kBlue}, {{}, kYellow}};
  } else if (lolo && lo && hi) {
    sections_ = {{*lolo, kYellow}, {*lo, kBlue}, {*hi, kGreen}, {{}, kGrey}};
  } else if (!lolo && hi && hihi) {
    // Without a lower limit the scale starts at the value 0: 50 and 80 end the green at 62.5 and
    // the blue at 100.
    sections_ = {{lo.value_or(0), kGrey}, {*hi, kGreen}, {*hihi, kBlue}, {{}, kYellow}};
  } else if (lo && hi) {
    sections_ = {{*lo, kYellow}, {*hi, kGreen}, {{}, kYellow}};
  }
  if (!sections_.empty()) {
    base_ = sections_.front().end;
    range_ = sections_[sections_.size() - 2].end - base_;
  }
  // Other combinations of limits leave the range 0, for which PositionOf returns nothing. A
  // negative range needs its own test, since PositionOf would accept it.
  if (range_ < 0 || !PositionOf(base_)) sections_ = {{{}, kGrey}};
  // Limits in the wrong order must not make a value look good that is beyond one of them.
  double start = 0;
  // For 0, 60, 40 and 100 the third end is raised from 40 to 60: the green section gets no width,
  // and a value of 50 lies in the blue.
  for (Section& section : sections_)
    start = section.end = std::clamp(PositionOf(section.end).value_or(0), start, 100.0);
  // The last end was a mere placeholder until now.
  sections_.back().end = kUpperEnd;
}

std::optional<double> GaugeSections::PositionOf(double value) const {
  if (range_ == 0 || !std::isfinite(range_)) return std::nullopt;
  // With base 10 and range 80, the value 200 gives 237.5 and is held at 110, so a pointer far out
  // stays on the bar.
  return std::clamp((value - base_) * 100 / range_, kLowerEnd, kUpperEnd);
}

Gui::Window CLinearGaugeHost::Create(const Gui::Window& parent) {
  canvas_ = Gui::Canvas::Create(parent, {0, 0, kSize.width, kSize.height}, Gui::Canvas::Kind::Gauge);
  canvas_.OnPaint([this](Gui::Surface& surface) { Paint(surface); });
  return canvas_;
}

void CLinearGaugeHost::SetReading(const GaugeReading& reading) {
  if (reading == reading_) return;
  reading_ = reading;
  canvas_.SetText(reading.pointer ? Format(u"%.1f %%", *reading.pointer) : Text());
  canvas_.SetIcon(reading.available ? Gui::Image() : CSharedIcons::GetIcon(Icons::kNotAvailable));
  canvas_.Repaint();
}

void CLinearGaugeHost::Paint(Gui::Surface& surface) const {
  const auto shade = [this](Gui::Color color) {
    return reading_.available ? color : Gui::Mix(color, Gui::Colors::kFace, 65);
  };

  int left = kBar.x;
  for (const auto& [end, color] : reading_.sections.GetSections()) {
    const int right = XOf(end);
    surface.Fill({left, kBar.y, right - left, kBar.height}, shade(color));
    // The end of the scale is no limit and gets no mark, so a lone grey section has none.
    if (end < GaugeSections::kUpperEnd) {
      surface.Line({right, kBar.Bottom()}, {right, kBar.Bottom() + kTickLength}, Gui::Colors::kGreyText);
    }
    left = right;
  }
  surface.Outline(kBar, shade(Gui::Colors::kGreyText));

  // This comes to 26, which leaves 11 of the window's 37 pixels for the labels.
  const int labelTop = kBar.Bottom() + kTickLength + 1;
  for (const auto& [position, label] : {std::pair{0, reading_.lowLabel}, {100, reading_.highLabel}}) {
    surface.Write({XOf(position) - kLabelWidth / 2, labelTop, kLabelWidth, kSize.height - labelTop}, label,
                  Gui::Colors::kGreyText, kLabelFont, Gui::Align::Center);
  }

  if (reading_.pointer) {
    const int x = XOf(*reading_.pointer);
    const Gui::Color color = shade(Gui::Colors::kText);
    // The half pixel centres the triangle on the line at x. Its tip reaches one pixel into the
    // bar.
    const double middle = x + 0.5, tip = kBar.y + 1, top = tip - kPointerHeight;
    const Gui::PointF corners[] = {{middle - kPointerHalfWidth, top}, {middle + kPointerHalfWidth, top}, {middle, tip}};
    surface.Line({x, kBar.y}, {x, kBar.Bottom() - 1}, color);
    surface.Polygon(corners, color, color);
  }

  // Drawn last, so that it lies over the bar, midway between the two labels.
  if (const Gui::Image sign = canvas_.GetIcon()) {
    const Gui::Size size = sign.GetSize();
    surface.Draw({XOf(50) - size.width / 2, kSize.height - size.height, size.width, size.height}, sign);
  }
}
