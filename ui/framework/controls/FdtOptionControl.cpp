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
  CreateLabel();
  CreateStatusIcon();
  buttons_.clear();
  for (const CChoice& choice : choices_) {
    const Gui::Rect rect = ButtonRect(buttons_.size());
    const auto& option = buttons_.emplace_back(ViewWindow(), rect, choice.GetCaption(), Gui::Button::Kind::Radio);
    AddWindow(option.Button()).OnClicked([this, tag = choice.GetTag()] { OnOptionSelected(tag); });
    AddWindow(option.ReadOnlyText());
  }
  SyncChecks();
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
