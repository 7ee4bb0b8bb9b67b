#include "ui/framework/controls/FdtStaticTextControl.h"

void CFdtStaticTextControl::Create() { label_ = AddWindow(Gui::Label::Create(ViewWindow(), metrics_.ControlAlone())); }

void CFdtStaticTextControl::SetLabel(const Text& text) {
  const Gui::Size extent = Gui::TextExtent(text);
  const int lines = extent.width / std::max(metrics_.controlWidth, 1) + 1;
  label_.SetText(text);
  // Lines that break at words are not full, so there may be more of them than the length says.
  const int height = std::max({metrics_.controlHeight, lines * extent.height, label_.TextHeight()});
  label_.Resize({metrics_.controlWidth, height});
}

void CFdtStaticTextControl::UpdateData(const XmlNode& data) {
  if (const auto text = CGlobalUtilities::FindXmlValue(data, u"./@label")) SetLabel(*text);
}
