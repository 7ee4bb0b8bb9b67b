#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// The window of an analog display: bright digits on a dark panel.
class CAnalogDisplayHost {
 public:
  CAnalogDisplayHost() = default;
  CAnalogDisplayHost(const CAnalogDisplayHost&) = delete;
  CAnalogDisplayHost& operator=(const CAnalogDisplayHost&) = delete;

  /// The caller owns the window, and destroys it before this goes.
  Gui::Window Create(const Gui::Window& parent, const Gui::Rect& rect);
  /// The decimals of the next value.
  void SetPrecision(std::uint8_t precision) { precision_ = precision; }
  /// A text that is no number is shown as it comes.
  void SetValue(const Text& value);
  void SetDimmed(bool dimmed);

 private:
  void Paint(Gui::Surface& surface) const;

  Gui::Canvas canvas_;
  std::uint8_t precision_ = 0;
  bool dimmed_ = false;
};

/// A measured value with label, status icon and unit. One that is not available is dimmed.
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
  void FitUnitWidth();

  CAnalogDisplayHost display_;
  Text value_;
  bool noLabel_ = false;
};
