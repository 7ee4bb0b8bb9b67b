#include "ui/framework/controls/FdtComboBoxControl.h"

#include "ui/framework/controls/ControlDescription.h"

void CFdtComboBoxControl::Create() {
  CreateLabel();
  CreateStatusIcon();
  list_ = AddWindow(Gui::ComboBox::Create(ViewWindow(), metrics_.Control()));
  list_.OnChosen([this](bool fromList) { OnChosen(fromList); });
  CreateUnit();
}

void CFdtComboBoxControl::SetChoices(const CChoiceCollection& choices) {
  choices_ = choices;
  list_.Clear();
  for (const CChoice& choice : choices_) list_.Add(choice.GetCaption());
}

void CFdtComboBoxControl::UpdateData(const XmlNode& data) {
  ApplyValue(data);
  ApplyAvailable(data);
  ApplySemanticError(data);
  ApplyTooltip(data, label_);
  ApplyUnit(data, unit_);
  ApplyLabel(data, label_);
  ApplyRefreshing(data);
  ApplyEnabled(data);
  ApplyVisible(data);
  ApplyModified(data);
  UpdateStatus();
}

void CFdtComboBoxControl::ApplyChoices(const XmlNode& data) {
  const XmlNode collection = data.SelectSingleNode(u".//ChoiceCollection");
  if (!collection) return;
  const CChoiceCollection choices = ControlDescription::ReadChoices(collection);
  if (choices != choices_) SetChoices(choices);
}

void CFdtComboBoxControl::ApplyValue(const XmlNode& data) {
  ApplyChoices(data);
  const std::optional<Text> value = CGlobalUtilities::FindXmlValue(data, u"./@value");
  list_.Select(value ? choices_.SelectByTag(*value) : -1);
}

void CFdtComboBoxControl::OnChosen(bool) {
  SendSelection();
  UpdateStatus();
}

void CFdtComboBoxControl::SendSelection() {
  const int index = list_.Selection();
  CComboBoxSetEvent event(Source(), choices_.GetChoice(index), index);
  FireSetEvent(event);
}
