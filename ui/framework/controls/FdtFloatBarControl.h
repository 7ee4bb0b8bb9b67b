#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// A value as a bar between its minimum and maximum, with all three as texts. Outside them it counts as invalid.
class CFdtFloatBarControl final : public CFdtControlBase {
 public:
  explicit CFdtFloatBarControl(const ControlSite& site) : CFdtControlBase(site, {.labelHeight = 24}) {}

  /// Before Create.
  void SetVertical(bool vertical) { vertical_ = vertical; }
  void Create() override;
  Text GetTypeName() const override { return u"FdtFloatBarControl"; }
  void UpdateData(const XmlNode& data) override;

 private:
  struct Figure {
    Gui::Label window;
    std::optional<double> number;  ///< the last one received, if it was one
  };

  std::optional<Text> GetValidationError() override;
  bool HasNumbers() const { return value_.number && minimum_.number && maximum_.number; }
  bool IsInRange() const;
  void UpdateBar();

  Gui::ProgressBar bar_;
  Figure value_, minimum_, maximum_;
  bool vertical_ = false;
};
