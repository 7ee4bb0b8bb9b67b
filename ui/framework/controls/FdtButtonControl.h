#pragma once

#include "ui/framework/controls/FdtControlBase.h"

using CAtlButtonBase = Gui::Button;

/// A push button that fires its action, with its tag as the argument.
class CFdtButtonControl : public CFdtControlBase {
 public:
  explicit CFdtButtonControl(const ControlSite& site) : CFdtButtonControl(site, {.controlWidth = 180}) {}

  void Create() override;
  /// Works on the button of a dialog, in place of Create.
  void AttachToWindow(const Gui::Button& button);
  Text GetTypeName() const override { return u"FdtButtonControl"; }
  void SetLabel(const Text& label) override { button_.SetText(label); }
  void UpdateData(const XmlNode& data) override;
  void UpdateEditState() override { EnableInput(IsEditable()); }
  void EnableInput(bool enable) override { button_.Enable(enable); }
  void SetActionId(std::uint32_t id) { actionId_ = id; }

 protected:
  CFdtButtonControl(const ControlSite& site, const RowMetrics& metrics) : CFdtControlBase(site.Plain(), metrics) {}
  void Connect(const Gui::Button& button);

  CAtlButtonBase button_;

 private:
  void OnClicked();

  std::uint32_t actionId_ = 0xFFFFFFFF;
};
