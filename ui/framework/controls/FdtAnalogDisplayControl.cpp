#include "ui/framework/controls/FdtAnalogDisplayControl.h"

#include "platform/text/Format.h"
#include "ui/framework/controls/NumberPatterns.h"

namespace {

constexpr Gui::Color kPanel = Gui::Rgb(30, 36, 43), kDigits = Gui::Rgb(0, 255, 0);
constexpr Gui::Color kDimmedPanel = Gui::Rgb(222, 225, 230), kDimmedDigits = Gui::Colors::kGreyText;
constexpr Gui::Font kFont = {.pixels = 15, .bold = true};
constexpr int kCornerRadius = 3, kMargin = 8;
constexpr int kUnitSlack = 10;

}  // namespace

Gui::Window CAnalogDisplayHost::Create(const Gui::Window& parent, const Gui::Rect& rect) {
  canvas_ = Gui::Canvas::Create(parent, rect, Gui::Canvas::Kind::Display);
  canvas_.OnPaint([this](Gui::Surface& surface) { Paint(surface); });
  return canvas_;
}

void CAnalogDisplayHost::SetValue(const Text& value) {
  const std::optional<double> number = NumberIn(value);
  Text text = number ? Format(Format(u"%%.%uf", precision_), *number) : value;
  if (text == canvas_.GetText()) return;
  const auto fits = [&] { return Gui::TextExtent(text, kFont).width <= canvas_.GetRect().width - 2 * kMargin; };
  // With digits cut off it would read as another number.
  if (number && !fits()) text = Format(u"%g", *number);
  canvas_.SetText(text);
  canvas_.SetCut(!fits());
}

void CAnalogDisplayHost::SetDimmed(bool dimmed) {
  if (std::exchange(dimmed_, dimmed) != dimmed) canvas_.Repaint();
}

void CAnalogDisplayHost::Paint(Gui::Surface& surface) const {
  const auto [width, height] = canvas_.ClientSize();
  surface.Fill({0, 0, width, height}, dimmed_ ? kDimmedPanel : kPanel, kCornerRadius);
  surface.Write({kMargin, 0, width - 2 * kMargin, height}, canvas_.GetText(), dimmed_ ? kDimmedDigits : kDigits, kFont,
                Gui::Align::Right);
}

void CFdtAnalogDisplayControl::Create() {
  if (!noLabel_) CreateLabel();
  CreateStatusIcon();
  statusIcon_.SetHelpId(helpContextId_);
  AddWindow(display_.Create(ViewWindow(), metrics_.Control()));
  CreateUnit();
  unit_.CenterVertically();
}

void CFdtAnalogDisplayControl::UpdateData(const XmlNode& data) {
  UpdateQuietly([&] {
    ApplyValidator(data);
    ApplyAvailable(data);
    value_ = CGlobalUtilities::GetXmlValue(data, u"./@value", value_);
    if (const auto format = ParseEditFormat(data.GetAttribute(u"editFormat")); format && format->decimals) {
      display_.SetPrecision(static_cast<std::uint8_t>(*format->decimals));
    }
    display_.SetValue(value_);
    ApplySemanticError(data);
    ApplyUnit(data, unit_);
    FitUnitWidth();
    ApplyLabel(data, label_);
    ApplyTooltip(data, label_);
    ApplyRefreshing(data);
    ApplyEnabled(data);
    ApplyVisible(data);
    ApplyHelpContextId(data);
    statusIcon_.SetHelpId(helpContextId_);
    UpdateStatus();
  });
}

Gui::Size CFdtAnalogDisplayControl::GetSize() const {
  const Gui::Size size = CFdtControlBase::GetSize();
  return {size.width, std::max(size.height, metrics_.controlHeight)};
}

void CFdtAnalogDisplayControl::UpdateStatus() {
  display_.SetDimmed(!available_);
  CFdtControlBase::UpdateStatus();
}

void CFdtAnalogDisplayControl::FitUnitWidth() {
  const Gui::Rect unit = unit_.GetRect();
  const int needed = CGlobalUtilities::GetTextWidth(unit_.GetText());
  if (unit.width < needed) unit_.Resize({needed + kUnitSlack, unit.height});
}
