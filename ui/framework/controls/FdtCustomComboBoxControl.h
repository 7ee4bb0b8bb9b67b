#pragma once

#include "ui/framework/controls/FdtComboBoxControl.h"

/// A drop-down list that commits only the choice that the user settles on, and that once: in the open list, by Enter or
/// by leaving. Until then control data spare it. When it is not editable it is grey, but its list can be looked at.
class CFdtCustomComboBoxControl final : public CFdtComboBoxControl {
 public:
  using CFdtComboBoxControl::CFdtComboBoxControl;

  void Create() override;
  Text GetTypeName() const override { return u"FdtCustomComboBoxControl"; }
  void UpdateEditState() override;
  bool IsEditable() const override { return !readOnly_ && CFdtComboBoxControl::IsEditable(); }
  /// For a list whose entries start something that cannot be undone: leaving takes a step back, and commits nothing.
  void RequireConfirmation() { needsConfirmation_ = true; }

 private:
  void ApplyValue(const XmlNode& data) override;
  void OnChosen(bool fromList) override;
  bool IsModified() const override { return modified_ || (valueIndex_ && *valueIndex_ != list_.Selection()); }
  bool HasUncommittedChoice() const { return list_.Selection() != restoreIndex_; }
  void OnKillFocus(Gui::FocusLoss why);
  void CommitSelection();
  void DropUncommittedChoice();

  std::optional<int> valueIndex_;  ///< if the last control data had a value; -1 for one that is no choice
  int restoreIndex_ = -1;          ///< what was last reported or committed
  bool isCommitted_ = false;       ///< since the user came to the list, or last chose from it
  bool isChosen_ = false;          ///< he has chosen an entry, and that is neither committed nor taken back
  bool wasEditable_ = true;
  bool needsConfirmation_ = false;
};
