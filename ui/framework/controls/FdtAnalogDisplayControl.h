#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// A measured value in bright digits on a dark panel, with label, status icon and unit. A value that is no number is
/// shown as it comes, one that is not available is dimmed.
class CFdtAnalogDisplayControl final : public CFdtControlBase {
 public:
  explicit CFdtAnalogDisplayControl(const ControlSite& site) : CFdtControlBase(site) {}

  /// Before Create.
  void SetNoLabel(bool noLabel) { noLabel_ = noLabel; }
  void Create() override;
  Text GetTypeName() const override { return u"FdtAnalogDisplay"; }
  void UpdateData(const XmlNode& data) override;
  /// A control height that is set after Create only claims more room in the layout.
  Gui::Size GetSize() const override;

 private:
  std::optional<Text> GetValidationError() override { return Validate(value_); }
  void UpdateStatus() override;
  void ShowValue();
  void FitUnitWidth();
  void Paint(Gui::Surface& surface) const;

  Gui::Canvas display_;
  Text value_;
  std::uint8_t precision_ = 0;
  bool dimmed_ = false;
  bool noLabel_ = false;
};
