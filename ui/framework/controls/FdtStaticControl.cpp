#include "ui/framework/controls/FdtStaticControl.h"

namespace {

constexpr int kMargin = 10;
constexpr Gui::Rect kBand = {0, 0, 400, 20}, kHeading = {kMargin, 0, kBand.width - kMargin, kBand.height};
constexpr Gui::Color kStart = Gui::Rgb(32, 151, 64), kEnd = Gui::Rgb(140, 200, 90);

}  // namespace

void CFdtStaticControl::Create() {
  band_ = AddWindow(Gui::Canvas::Create(ViewWindow(), kBand, Gui::Canvas::Kind::Label));
  band_.OnPaint([this](Gui::Surface& surface) {
    surface.FillGradient(kBand, kStart, kEnd);
    surface.Write(kHeading, band_.GetText(), Gui::Colors::kWindow, Gui::kBoldFont);
  });
}

void CFdtStaticControl::SetLabel(const Text& label) {
  band_.SetText(label);
  band_.SetCut(CGlobalUtilities::GetTextWidth(label, Gui::kBoldFont) > kHeading.width);
}
