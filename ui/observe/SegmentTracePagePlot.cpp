/*
 * Keeps the plot in step with the selections: a time axis, a channel for a chosen parameter, and y
 * axes with lines at their limits. The chart description leads from a parameter id to its channel
 * data and its axis. CreatePlot has to come first, since the other methods work on its plot_.
 * During use, AcquireSample calls RescaleYAxes when a limit is announced, and reads values through
 * ReadParameterValue, as the limit lines do.
 */
#include "dtm/foundation/Conversions.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/observe/EditModel.h"
#include "ui/observe/SegmentTracePageDlg.h"

namespace Observe {

namespace {

constexpr Gui::Point kPlotPlace{11, 11};
constexpr Gui::Font kAxisFont{.pixels = 12};
constexpr Gui::Color kFirstColor = 0x0000FF, kSecondColor = 0xFF0000;
constexpr Gui::Color kFirstLimitColor = 0xFF80FF, kSecondLimitColor = 0xFFFF80;

/// How far an axis reaches beyond a limit, as a share of that.
constexpr double kBeyondLimit = 0.2;
// Stands in when the upper limit is missing or not above the start of the axis.
constexpr double kSpanWithoutLimit = 10;

// A minute is 1/1440 of a day, so 10 minutes give 0.006944444.
constexpr double MinutesToDays(std::uint32_t minutes) { return minutes * 0.0006944444; }

}  // namespace

void CSegmentTracePageDlg::CreatePlot() {
  if (plot_) return;
  const Gui::Rect frame = window_.Child(kPlotFrame).GetRect();
  plot_ = Gui::Plot::Create(window_, {kPlotPlace.x, kPlotPlace.y, frame.width, frame.height});
  plot_.SetText(chart_.label);
  ConfigureTimeAxis();
}

void CSegmentTracePageDlg::StretchPlot(Gui::Size extra) {
  const Gui::Window frame = window_.Child(kPlotFrame);
  // Measured from the frame, which keeps its size, and not from the plot, so repeated calls do not
  // add up.
  const Gui::Size size{frame.GetRect().width + extra.width, frame.GetRect().height + extra.height};
  // Taken before the plot is resized, because it is the difference to the present width: from 450
  // to 500 the settings move by 50.
  const int shift = size.width - plot_.GetRect().width;
  for (const Gui::Window& item : window_.Children()) {
    if (item != frame && item != plot_) item.MoveTo({item.GetRect().x + shift, item.GetRect().y});
  }
  plot_.Resize(size);
}

void CSegmentTracePageDlg::ConfigureTimeAxis() {
  plot_.SetXAxis({.start = Gui::Plot::Now(),
                  .span = MinutesToDays(timeSpanSeconds_ / 60),
                  .labelFormat = u"hh:nn:ss",
                  .labelFont = kAxisFont});
}

void CSegmentTracePageDlg::ApplyChannels() {
  // Without this, channels of parameters that are no longer chosen would stay.
  // ApplyChannelCapacity alone leaves the channels and their points in place.
  plot_.RemoveChannels();
  ApplyChannelCapacity();
}

void CSegmentTracePageDlg::ApplyChannelCapacity() {
  for (const ParameterId id : {firstParameterId_, secondParameterId_}) {
    if (const CParameterData* const parameter = chart_.FindParameter(id)) AddParameterChannel(*parameter);
  }
}

void CSegmentTracePageDlg::AddParameterChannel(const CParameterData& parameter) {
  // The interval must not be zero. Both divisions drop the remainder: 3600 s at 10 s are 360
  // points, and 15 more for each full hundred make a capacity of 405; 600 s at 10 s give just 60.
  const std::size_t inSpan = timeSpanSeconds_ / updateIntervalSeconds_;
  // The id as text is the channel's name, and AcquireSample appends under the same text.
  plot_.SetChannel({.name = CConversions::ToString(parameter.id),
                    .title = parameter.label,
                    .yAxis = parameter.yAxis,
                    .color = parameter.id == firstParameterId_ ? kFirstColor : kSecondColor,
                    .capacity = inSpan + 15 * (inSpan / 100)});
}

void CSegmentTracePageDlg::ApplyYAxes() {
  plot_.RemoveYAxes();
  RescaleYAxes();
}

void CSegmentTracePageDlg::RescaleYAxes() {
  const Gui::UpdateLock update(plot_);
  // The lines are drawn anew below, so the old ones would pile up with each announced limit.
  plot_.RemoveLimitLines();
  const CYAxisData* const first = chart_.FindAxisOf(firstParameterId_);
  const CYAxisData* const second = chart_.FindAxisOf(secondParameterId_);
  if (first) ConfigureYAxis(*first, true);
  // Two parameters on the same axis share it on the left. A second axis goes to the right, even
  // when the first parameter has none.
  if (second && second != first) ConfigureYAxis(*second, false);
}

void CSegmentTracePageDlg::ConfigureYAxis(const CYAxisData& axis, bool first) {
  // A limit counts however long ago it was read.
  const auto drawLimit = [&](ParameterId id) {
    const std::optional<double> limit = id == 0 ? std::nullopt : ReadParameterValue(id).value;
    if (limit) plot_.AddLimitLine({axis.name, *limit, first ? kFirstLimitColor : kSecondLimitColor});
    return limit;
  };
  const double low = drawLimit(axis.minParameterId).value_or(0);
  // Moves away from the limit on either side of zero: 10 gives 8, and -10 gives -12.
  const double start = low > 0 ? low - kBeyondLimit * low : low + kBeyondLimit * low;
  // Without an upper limit this equals the start, which selects kSpanWithoutLimit. With limits 10
  // and 100 the axis starts at 8 and spans 120 - 8 = 112.
  const double high = drawLimit(axis.maxParameterId).value_or(start);
  plot_.SetYAxis({.name = axis.name,
                  .title = axis.unit,
                  .start = start,
                  .span = high > start ? (high + kBeyondLimit * high) - start : kSpanWithoutLimit,
                  .side = first ? Gui::Plot::Side::Left : Gui::Plot::Side::Right,
                  .labelFont = kAxisFont});
}

bool CSegmentTracePageDlg::IsLimitOfChosen(ParameterId id) const {
  const auto isLimitOf = [&](ParameterId parameter) {
    const CYAxisData* const axis = chart_.FindAxisOf(parameter);
    return axis && (id == axis->minParameterId || id == axis->maxParameterId);
  };
  return isLimitOf(firstParameterId_) || isLimitOf(secondParameterId_);
}

CSegmentTracePageDlg::Reading CSegmentTracePageDlg::ReadParameterValue(ParameterId id) const {
  const XmlDocument document = CGlobalUtilities::LoadXmlDocument(model_.GetParameterDescription(id));
  // Any text but "0" counts as available.
  const bool isAvailable = CGlobalUtilities::GetXmlValue(document, u"//ControlData/@available") != u"0";
  const Text value = CGlobalUtilities::GetXmlValue(document, u"//ControlData/@value");
  try {
    // The two parts stay separate because a limit line needs just the number, while a sample also
    // needs the availability.
    return {CConversions::ToDouble(value), isAvailable};
  } catch (const std::exception&) {
    return {std::nullopt, isAvailable};
  }
}

}  // namespace Observe
