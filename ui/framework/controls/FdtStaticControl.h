#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// A fixed heading, bold on a green gradient.
class CFdtStaticControl final : public CFdtControlBase {
 public:
  explicit CFdtStaticControl(const ControlSite& site) : CFdtControlBase(site.Plain()) {}

  void Create() override;
  Text GetTypeName() const override { return u"FdtStaticControl"; }
  void SetLabel(const Text& label) override;
  /// It looks the same either way.
  void EnableInput(bool enable) override { band_.Enable(enable); }

 private:
  using CGradientStaticT = Gui::Canvas;

  CGradientStaticT band_;
};
