#include "ui/framework/controls/FdtCustomComboBoxControl.h"

void CFdtCustomComboBoxControl::Create() {
  CFdtComboBoxControl::Create();
  list_.OnEnter([this] { CommitSelection(); });
  list_.OnKillFocus(
      [this](Gui::FocusLoss why) { why == Gui::FocusLoss::Left ? CommitSelection() : DropUncommittedChoice(); });
}

void CFdtCustomComboBoxControl::UpdateEditState() {
  const bool editable = IsEditable();
  list_.SetReadOnly(!editable);
  if (!std::exchange(wasEditable_, editable) || editable) return;
  list_.Close();
  DropUncommittedChoice();
}

void CFdtCustomComboBoxControl::ApplyValue(const XmlNode& data) {
  std::optional<Text> uncommitted;
  if (list_.Selection() != restoreIndex_ && IsEditable()) uncommitted = choices_.GetChoice(list_.Selection()).GetTag();

  ApplyChoices(data);
  const std::optional<Text> value = CGlobalUtilities::FindXmlValue(data, u"./@value");
  valueIndex_ = value ? std::optional(choices_.SelectByTag(*value)) : std::nullopt;
  restoreIndex_ = valueIndex_.value_or(-1);

  const int chosen = uncommitted ? choices_.SelectByTag(*uncommitted) : -1;
  const int index = chosen >= 0 ? chosen : restoreIndex_;
  // Selecting again would move the mark in an open list away from under the mouse.
  if (index != list_.Selection()) list_.Select(index);
}

void CFdtCustomComboBoxControl::OnChosen(bool fromList) { fromList ? CommitSelection() : UpdateStatus(); }

void CFdtCustomComboBoxControl::CommitSelection() {
  if (!IsEditable()) return DropUncommittedChoice();
  if (IsModified()) {
    restoreIndex_ = list_.Selection();
    SendSelection();
  }
  UpdateStatus();
}

void CFdtCustomComboBoxControl::DropUncommittedChoice() {
  if (list_.Selection() == restoreIndex_) return;
  list_.Select(restoreIndex_);
  UpdateStatus();
}
