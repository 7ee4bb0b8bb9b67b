#include "ui/framework/controls/FdtLabelButtonControl.h"

namespace {

constexpr int kWidthStep = 75;
constexpr double kRoomForText = 1.3;

}  // namespace

void CFdtLabelButtonControl::Create() {
  if (IsAttached()) return;
  CreateLabel();
  Connect(Gui::Button::Create(ViewWindow(), metrics_.Control()));
}

void CFdtLabelButtonControl::SetIcon(const Text& path) {
  const Gui::Image icon = Gui::Image::Load(path);
  button_.SetImage(icon ? icon.Scaled({RowMetrics::kIconSize, RowMetrics::kIconSize}) : icon);
}

void CFdtLabelButtonControl::SetButtonText(const Text& text) {
  const double needed = kRoomForText * CGlobalUtilities::GetTextWidth(text);
  while (metrics_.controlWidth < needed) {
    metrics_.controlWidth += kWidthStep;
    button_.Resize({metrics_.controlWidth, button_.GetRect().height});
  }
  button_.SetText(text);
}

void CFdtLabelButtonControl::UpdateData(const XmlNode& data) {
  CFdtButtonControl::UpdateData(data);
  if (const auto text = CGlobalUtilities::FindXmlValue(data, u"./@buttonText")) SetButtonText(*text);
}
