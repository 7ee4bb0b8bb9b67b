#include "ui/framework/controls/FdtCustomComboBoxControl.h"

void CFdtCustomComboBoxControl::Create() {
  CFdtComboBoxControl::Create();
  list_.OnEnter([this] {
    if (!isCommitted_) CommitSelection();
  });
  list_.OnKillFocus([this](Gui::FocusLoss why) { OnKillFocus(why); });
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
  if (HasUncommittedChoice() && IsEditable()) uncommitted = choices_.GetChoice(list_.Selection()).GetTag();

  ApplyChoices(data);
  const std::optional<Text> value = CGlobalUtilities::FindXmlValue(data, u"./@value");
  valueIndex_ = value ? std::optional(choices_.SelectByTag(*value)) : std::nullopt;
  restoreIndex_ = valueIndex_.value_or(-1);

  const int chosen = uncommitted ? choices_.SelectByTag(*uncommitted) : -1;
  const int index = chosen >= 0 ? chosen : restoreIndex_;
  // Selecting again would move the mark in an open list away from under the mouse.
  if (index == list_.Selection()) return;
  list_.Select(index);
  isChosen_ = false;
}

void CFdtCustomComboBoxControl::OnChosen(bool fromList) {
  isCommitted_ = false;
  isChosen_ = true;
  fromList ? CommitSelection() : UpdateStatus();
}

void CFdtCustomComboBoxControl::OnKillFocus(Gui::FocusLoss why) {
  // Only a new choice: every commit is a write, which may start a reset in the device.
  const bool commits = why == Gui::FocusLoss::Left && HasUncommittedChoice() && !needsConfirmation_;
  commits ? CommitSelection() : DropUncommittedChoice();
  isCommitted_ = false;
}

void CFdtCustomComboBoxControl::CommitSelection() {
  const bool hasValue = valueIndex_ || modified_;
  if (!IsEditable() || !hasValue) return DropUncommittedChoice();
  // An entry that failed and could not be read back stays on show, and must be able to start again.
  const bool isRetry = std::exchange(isChosen_, false) && needsConfirmation_ && !available_;
  // The way back to the reported value counts too, while the report is older than the last commit.
  if (IsModified() || HasUncommittedChoice() || isRetry) {
    isCommitted_ = true;
    restoreIndex_ = list_.Selection();
    SendSelection();
  }
  UpdateStatus();
}

void CFdtCustomComboBoxControl::DropUncommittedChoice() {
  isChosen_ = false;
  if (!HasUncommittedChoice()) return;
  list_.Select(restoreIndex_);
  UpdateStatus();
}
