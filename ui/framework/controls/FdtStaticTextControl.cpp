#include "ui/framework/controls/FdtStaticTextControl.h"

void CFdtStaticTextControl::Create() { label_ = AddWindow(Gui::Label::Create(ViewWindow(), metrics_.ControlAlone())); }

void CFdtStaticTextControl::SetLabel(const Text& text) {
  const Gui::Size extent = Gui::TextExtent(text);
  const int lines = extent.width / std::max(metrics_.controlWidth, 1) + 1;
  label_.SetText(text);
  label_.Resize({metrics_.controlWidth, std::max(metrics_.controlHeight, lines * extent.height)});
}

void CFdtStaticTextControl::UpdateData(const XmlNode& data) {
  if (const auto text = CGlobalUtilities::FindXmlValue(data, u"./@label")) SetLabel(*text);
}
