#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// An explanation between other controls. Its width is fixed, its height grows with the text.
class CFdtStaticTextControl final : public CFdtControlBase {
 public:
  explicit CFdtStaticTextControl(const ControlSite& site) : CFdtControlBase(site.Plain(), {.controlWidth = 400}) {}

  void Create() override;
  Text GetTypeName() const override { return u"FdtStaticTextControl"; }
  void SetLabel(const Text& text) override;
  void UpdateData(const XmlNode& data) override;
};
