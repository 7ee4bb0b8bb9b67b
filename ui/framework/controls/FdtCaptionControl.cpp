#include "ui/framework/controls/FdtCaptionControl.h"

namespace {

constexpr int kLineMargin = 2, kLineHeight = 2;

}  // namespace

Caption Caption::Create(const Gui::Window& parent, const Gui::Rect& rect) {
  const Caption caption{Gui::Label::Create(parent, rect), CSeparator::Create(parent, {})};
  caption.heading.SetFont(Gui::kBoldFont);
  caption.heading.SetEllipsis();
  caption.heading.CenterVertically();
  caption.Layout(0);
  return caption;
}

void Caption::Layout(int columnWidth) const {
  const Gui::Rect rect = heading.GetRect();
  heading.Resize({std::max(rect.width, columnWidth), rect.height});
  const Text text = heading.GetText();
  const int start = (text.empty() ? 0 : CGlobalUtilities::GetTextWidth(text + u" ", Gui::kBoldFont)) + kLineMargin;
  const int length = std::max(columnWidth - kLineMargin - start, 0);
  separator.SetRect({rect.x + start, rect.y + (rect.height - 1) / 2, length, kLineHeight});
  separator.Show(length > kLineHeight);
}

void CFdtCaptionControl::Create() {
  caption_ = Caption::Create(ViewWindow(), metrics_.ControlAlone());
  label_ = AddWindow(caption_.heading);
  AddWindow(caption_.separator);
}

void CFdtCaptionControl::SetLabel(const Text& text) {
  label_.SetText(text);
  caption_.Layout(layoutLabelWidth_);
}

void CFdtCaptionControl::UpdateData(const XmlNode& data) {
  ApplyLabel(data, label_);
  caption_.Layout(layoutLabelWidth_);
}

void CFdtCaptionControl::SetLabelWidth(int width) {
  CFdtControlBase::SetLabelWidth(width);
  caption_.Layout(width);
}
