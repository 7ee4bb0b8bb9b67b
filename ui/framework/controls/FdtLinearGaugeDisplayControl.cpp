#include "ui/framework/controls/FdtLinearGaugeDisplayControl.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"
#include "ui/framework/controls/NumberPatterns.h"
#include "ui/framework/controls/descriptors/EnumParameterDescriptor.h"
#include "ui/framework/model/IUIController.h"

namespace {

constexpr int kIconRise = 8, kGaugeRise = 16;

Text LegendLineOf(const IParameterDescription& limit) {
  const Text value = CStringUtilities::Trim(limit.GetValue() + u" " + limit.GetUnit());
  return limit.GetLabel() + u": " + value;
}

}  // namespace

void CFdtLinearGaugeDisplayControl::Create() {
  AddWindow(gauge_.Create(ViewWindow())).SetHelpId(helpContextId_);
  const int x = CLinearGaugeHost::kSize.width + metrics_.controlToUnitGap;
  link_.Connect(AddWindow(Gui::Picture::Create(ViewWindow(), {x, 0, RowMetrics::kIconSize, RowMetrics::kIconSize})));
}

void CFdtLinearGaugeDisplayControl::ReadAttributes(const XmlNode& element) {
  const auto read = [&](std::u16string_view name) {
    const Text id = element.GetAttribute(name);
    return id.empty() ? 0 : CConversions::ToUnsignedLong(id);
  };
  link_.ReadLinkedViewId(element);
  valueId_ = read(u"gaugeValueParamId");
  loloId_ = read(u"loloParamId");
  loId_ = read(u"loParamId");
  hiId_ = read(u"hiParamId");
  hihiId_ = read(u"hihiParamId");

  GaugeReading reading;
  reading.lowLabel = loloId_ ? u"LOLO" : loId_ ? u"LO" : u"";
  reading.highLabel = hihiId_ ? u"HIHI" : hiId_ ? u"HI" : u"";
  gauge_.SetReading(reading);
}

void CFdtLinearGaugeDisplayControl::SetPosition(Gui::Point place) {
  gauge_.Window().MoveTo({place.x, place.y - kGaugeRise});
  link_.Icon().MoveTo({place.x + CLinearGaugeHost::kSize.width + metrics_.controlToUnitGap, place.y - kIconRise});
}

void CFdtLinearGaugeDisplayControl::UpdateData(const XmlNode& data) {
  UpdateQuietly([&] {
    ApplyAvailable(data);
    link_.SetAvailable(available_);
    if (const auto status = CGlobalUtilities::FindXmlValue(data, u"./@value")) statusText_ = status;
    ApplyTooltip(data, link_.Icon());
    ApplyEnabled(data);
    ApplyVisible(data);
    ApplyHelpContextId(data);
    gauge_.Window().SetHelpId(helpContextId_);
    statusText_ ? RefreshGauge() : UpdateStatus();
  });
}

void CFdtLinearGaugeDisplayControl::UpdateStatus() {
  GaugeReading reading = GetReading();
  reading.available = available_;
  gauge_.SetReading(reading);
}

void CFdtLinearGaugeDisplayControl::RefreshGauge() {
  // Should the DTM fail to answer, no pointer of an earlier value may stay.
  GaugeReading reading = GetReading();
  reading.pointer.reset();
  reading.available = false;
  try {
    UpdateStatusIcon();
    Text legend;
    reading.sections = GaugeSections({GetLimitValue(loloId_, 0, legend), GetLimitValue(loId_, 0, legend),
                                      GetLimitValue(hiId_, 100, legend), GetLimitValue(hihiId_, 100, legend)});
    gauge_.Window().SetToolTip(legend);
    if (const IParameterDescription* value = Describe(valueId_)) {
      if (const auto number = NumberIn(value->GetValue())) reading.pointer = reading.sections.PositionOf(*number);
      reading.available = available_ && value->IsAvailable();
    }
  } catch (...) {
    LogCaughtException();
  }
  gauge_.SetReading(reading);
}

void CFdtLinearGaugeDisplayControl::UpdateStatusIcon() {
  const IParameterDescription* own = Describe(CConversions::ToUnsignedLong(GetTag()));
  if (!own) return;
  link_.ShowStatus(ToStatusValue(*statusText_).value_or(0));
  const auto* choices = dynamic_cast<const CEnumParameterDescriptor*>(own);
  link_.Icon().SetToolTip(choices && ToStatusValue(own->GetValue()) ? choices->GetCurrentValueCaption() : Text());
}

std::optional<double> CFdtLinearGaugeDisplayControl::GetLimitValue(std::uint32_t parameterId, double defaultValue,
                                                                   Text& legend) const {
  if (parameterId == 0) return std::nullopt;
  try {
    // A limit is read once and soon counts as old, so its availability says nothing.
    if (const IParameterDescription* limit = Describe(parameterId)) {
      if (!limit->GetLabel().empty()) legend += (legend.empty() ? u"" : u"\n") + LegendLineOf(*limit);
      return NumberIn(limit->GetValue()).value_or(defaultValue);
    }
  } catch (...) {
    LogCaughtException();
  }
  return defaultValue;
}

const IParameterDescription* CFdtLinearGaugeDisplayControl::Describe(std::uint32_t parameterId) const {
  IDirectParameterAccess* factory = controller_.GetParameterDescriptionFactory();
  return factory ? factory->GetParameterDescription(controller_.GetModelKind(), parameterId) : nullptr;
}
