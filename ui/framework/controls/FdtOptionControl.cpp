#include "ui/framework/controls/FdtOptionControl.h"

namespace {

constexpr int kSpacing = 10;

}  // namespace

void CFdtOptionControl::SetLayout(bool horizontal, std::uint32_t itemsEachLine) {
  horizontal_ = horizontal;
  itemsEachLine_ = itemsEachLine == 0 ? kOneLine : itemsEachLine;
}

void CFdtOptionControl::SetChoices(const CChoiceCollection& choices) {
  choices_ = choices;
  if (choices_.GetSelectedChoice().IsEmpty()) choices_.SelectByTag(choices_.GetChoice(0).GetTag());
}

void CFdtOptionControl::Create() {
  if (IsAttached()) return;
  CreateLabel();
  CreateStatusIcon();
  buttons_.clear();
  for (const CChoice& choice : choices_) {
    const Gui::Rect rect = ButtonRect(buttons_.size());
    Connect(buttons_.emplace_back(ViewWindow(), rect, choice.GetCaption(), Gui::Button::Kind::Radio), choice.GetTag());
  }
  SyncChecks();
}

void CFdtOptionControl::AttachToDialogItems(const Gui::Label& label, const Gui::Picture& statusIcon,
                                            const CChoiceCollection& choices) {
  AttachLabelAndStatusIcon(label, statusIcon);
  choices_ = {};
  buttons_.clear();
  for (const CChoice& choice : choices) {
    const Gui::Button button(choice.GetValue() ? ViewWindow().Child(choice.GetValue()) : Gui::Window());
    if (!button) continue;
    choices_.Add(choice);
    Connect(buttons_.emplace_back(button, choice.GetCaption()), choice.GetTag());
    if (button.IsChecked()) choices_.SelectByTag(choice.GetTag());
  }
}

void CFdtOptionControl::Connect(const COptionButton& option, const Text& tag) {
  AddWindow(option.Button()).OnClicked([this, tag] { OnOptionSelected(tag); });
  AddWindow(option.ReadOnlyText());
}

Gui::Rect CFdtOptionControl::ButtonRect(std::uint32_t index) const {
  const int line = index / itemsEachLine_, placeInLine = index % itemsEachLine_;
  Gui::Rect rect = metrics_.Control();
  rect.x += (horizontal_ ? placeInLine : line) * (rect.width + kSpacing);
  rect.y += (horizontal_ ? line : placeInLine) * (rect.height + kSpacing);
  return rect;
}

void CFdtOptionControl::UpdateData(const XmlNode& data) {
  ApplyTooltip(data, label_);
  ApplyLabel(data, label_);
  ApplyAvailable(data);
  ApplySemanticError(data);
  ApplyModified(data);
  ApplyRefreshing(data);
  choices_.SelectByTag(CGlobalUtilities::GetXmlValue(data, u"./@value", choices_.GetChoice(0).GetTag()));
  SyncChecks();
  ApplyEnabled(data);
  UpdateStatus();
}

void CFdtOptionControl::SyncChecks() const {
  const Text& selected = choices_.GetSelectedChoice().GetTag();
  int index = 0;
  for (const COptionButton& option : buttons_)
    option.Button().SetChecked(choices_.GetChoice(index++).GetTag() == selected);
}

void CFdtOptionControl::EnableInput(bool enable) {
  for (const COptionButton& option : buttons_) option.SetEditable(enable);
}

void CFdtOptionControl::OnOptionSelected(const Text& tag) {
  if (tag == choices_.GetSelectedChoice().GetTag()) return;
  choices_.SelectByTag(tag);
  SyncChecks();
  COptionSetEvent event(Source(), choices_.GetSelectedChoice());
  FireSetEvent(event);
  UpdateStatus();
}
