#include "ui/framework/controls/FdtButtonControl.h"

#include "ui/framework/model/IUIController.h"

void CFdtButtonControl::Create() { Connect(Gui::Button::Create(ViewWindow(), metrics_.ControlAlone())); }

void CFdtButtonControl::AttachToWindow(const Gui::Button& button) {
  SetAttached(true);
  Connect(button);
}

void CFdtButtonControl::Connect(const Gui::Button& button) {
  button_ = AddWindow(button);
  button_.OnClicked([this] { OnClicked(); });
}

void CFdtButtonControl::UpdateData(const XmlNode& data) {
  ApplyTooltip(data, button_);
  ApplyEnabled(data);
  if (const auto label = CGlobalUtilities::FindXmlValue(data, u"./@label")) SetLabel(*label);
}

void CFdtButtonControl::OnClicked() {
  CActionEvent event(static_cast<std::int32_t>(actionId_));
  event.SetActionArgument(GetTag());
  controller_.FireEvent(event);
}
