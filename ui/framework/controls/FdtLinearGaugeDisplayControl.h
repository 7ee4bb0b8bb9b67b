#pragma once

#include "ui/framework/controls/FdtControlBase.h"
#include "ui/framework/controls/LinearGauge.h"
#include "ui/framework/controls/StatusLink.h"

class IParameterDescription;

/// A measured value between its limits, and beside it the icon of the status that the device gives it. The status is
/// the control's own parameter; with each of its control data it asks the DTM for the value and the limits.
/// The tooltip of the bar names the limits: two may coincide, and one may be borrowed from another measurement.
class CFdtLinearGaugeDisplayControl final : public CFdtControlBase {
 public:
  explicit CFdtLinearGaugeDisplayControl(const ControlSite& site)
      : CFdtControlBase(site, {.controlToUnitGap = 5}), link_(site.controller) {}

  void Create() override;
  Text GetTypeName() const override { return u"FdtLinearGaugeDisplay"; }
  /// The ids of the linked view, the value and the limits. One that is no number raises.
  void ReadAttributes(const XmlNode& element);
  void UpdateData(const XmlNode& data) override;
  /// The windows reach above the place, which puts the bar level with the display of the value in the other column.
  void SetPosition(Gui::Point place) override;

  const GaugeReading& GetReading() const { return gauge_.GetReading(); }

 private:
  /// The level stays normal: the display of the value speaks for both.
  void UpdateStatus() override;
  void RefreshGauge();
  void UpdateStatusIcon();
  /// Nothing for a limit that the gauge does not have. One that it has adds its line to the legend.
  std::optional<double> GetLimitValue(std::uint32_t parameterId, double defaultValue, Text& legend) const;
  const IParameterDescription* Describe(std::uint32_t parameterId) const;

  CLinearGaugeHost gauge_;
  CStatusLink link_;
  std::optional<Text> statusText_;
  // 0 is none.
  std::uint32_t valueId_ = 0, loloId_ = 0, loId_ = 0, hiId_ = 0, hihiId_ = 0;
};
