#include "ui/framework/controls/FdtCaptionControl.h"

namespace {

constexpr int kLineMargin = 2, kLineHeight = 2;

}  // namespace

void CFdtCaptionControl::Create() {
  label_ = AddWindow(Gui::Label::Create(ViewWindow(), metrics_.ControlAlone()));
  label_.SetFont(Gui::kBoldFont);
  label_.SetEllipsis();
  label_.CenterVertically();
  separator_ = AddWindow(CSeparator::Create(ViewWindow(), {}));
  LayoutSeparator();
}

void CFdtCaptionControl::SetLabel(const Text& text) {
  label_.SetText(text);
  LayoutSeparator();
}

void CFdtCaptionControl::UpdateData(const XmlNode& data) {
  ApplyLabel(data, label_);
  LayoutSeparator();
}

void CFdtCaptionControl::SetLabelWidth(int width) {
  CFdtControlBase::SetLabelWidth(width);
  metrics_.controlWidth = std::max(metrics_.controlWidth, width);
  label_.Resize(metrics_.ControlAlone().Extent());
  LayoutSeparator();
}

void CFdtCaptionControl::LayoutSeparator() {
  const Text text = label_.GetText();
  const int start = (text.empty() ? 0 : CGlobalUtilities::GetTextWidth(text + u" ", Gui::kBoldFont)) + kLineMargin;
  const int length = std::max(layoutLabelWidth_ - kLineMargin - start, 0);
  const Gui::Rect caption = label_.GetRect();
  separator_.SetRect({caption.x + start, caption.y + (caption.height - 1) / 2, length, kLineHeight});
  separator_.Show(length > kLineHeight);
}
