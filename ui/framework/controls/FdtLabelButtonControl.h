#pragma once

#include "ui/framework/controls/FdtButtonControl.h"

/// A push button in the row of a parameter: its label stands to the left, and it shows an icon and a text of its own.
class CFdtLabelButtonControl final : public CFdtButtonControl {
 public:
  explicit CFdtLabelButtonControl(const ControlSite& site) : CFdtButtonControl(site, {}) {}

  void Create() override;
  Text GetTypeName() const override { return u"FdtLabelButtonControl"; }
  void SetLabel(const Text& label) override { label_.SetText(label); }
  /// The button has no icon when the file gives none.
  void SetIcon(const Text& path);
  /// Widens the button in steps until the text fits with room to spare; it never shrinks.
  void SetButtonText(const Text& text);
  void UpdateData(const XmlNode& data) override;
};
