#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// An enumerated value as a drop-down list that commits every choice at once, and is disabled when it is not editable.
class CFdtComboBoxControl : public CFdtControlBase {
 public:
  explicit CFdtComboBoxControl(const ControlSite& site) : CFdtControlBase(site, {.unitWidth = 70}) {}

  void Create() override;
  Text GetTypeName() const override { return u"FdtComboBoxControl"; }
  void UpdateData(const XmlNode& data) override;
  void EnableInput(bool enable) override { list_.Enable(enable); }
  /// After Create.
  void SetChoices(const CChoiceCollection& choices);

 protected:
  /// Takes the choices and the value.
  virtual void ApplyValue(const XmlNode& data);
  virtual void OnChosen(bool fromList);
  void ApplyChoices(const XmlNode& data);
  void SendSelection();

  Gui::ComboBox list_;
  CChoiceCollection choices_;  ///< in the order of the list
};
