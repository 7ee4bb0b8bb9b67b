/*
 * Keeps the axes, limit lines and curves of a plot beside its window. Changes go through Edit,
 * which also asks for a repaint, and painting and Labels each build a PlotPicture from the content
 * of that moment, so both show the same state. On a handle that gives no PlotData, changes do
 * nothing and questions get empty or default answers.
 */
#include "platform/windows/Plot.h"

#include <cmath>

#include "platform/windows/detail/PlotPicture.h"
#include "platform/windows/detail/Timers.h"
#include "platform/windows/detail/WindowData.h"

namespace Gui {

namespace {

struct PlotData : Window::Data {
  // Qt does not clear the background of such a widget before painting, so the picture has to cover
  // all of it.
  explicit PlotData(QWidget* parent) : Data(new PlainWidget(parent)) { widget->setAttribute(Qt::WA_OpaquePaintEvent); }

  PlotPicture Picture() const { return PlotPicture(content, text, ClientSize()); }
  void Paint(PainterSurface& surface) override { Picture().Paint(surface); }

  void Describe(std::vector<Thing>& things) override {
    int points = 0;
    for (const PlotContent::Curve& curve : content.curves) points += static_cast<int>(curve.samples.size());
    things.emplace_back(AsThing(u"plot")).points = points;
  }

  PlotContent content;
};

// The update only requests a paint, so many changes in a row cost one paint, not one each.
template <typename Change>
void Edit(const Window& plot, Change change) {
  if (auto* data = As<PlotData>(plot)) {
    change(data->content);
    data->widget->update();
  }
}

// The reference is to the live content and holds only until the next change; the public getters
// copy from it at once.
const PlotContent& ContentOf(const Window& plot) {
  static const PlotContent kNone;
  const auto* data = As<PlotData>(plot);
  return data ? data->content : kNone;
}

template <typename List>
auto* Named(List& list, const Text& name) {
  const auto found = std::ranges::find_if(list, [&](const auto& entry) { return entry.name == name; });
  return found == list.end() ? nullptr : &*found;
}

// A new entry has no name yet. The caller must assign one, or later searches will not find it.
template <typename Entry>
Entry& NamedOrNew(std::vector<Entry>& list, const Text& name) {
  Entry* const known = Named(list, name);
  return known ? *known : list.emplace_back();
}

// A capacity of 0 counts as 1, so the newest point stays.
void DropOldest(PlotContent::Curve& curve) {
  while (curve.samples.size() > std::max<std::size_t>(curve.capacity, 1)) curve.samples.pop_front();
}

}  // namespace

Plot Plot::Create(const Window& parent, const Rect& rect) { return Plot(Make<PlotData>(parent, rect)); }

double Plot::Now() { return static_cast<double>(Timers::MillisecondsSinceEpoch()) / (1000 * kSecondsOfDay); }

void Plot::SetXAxis(const XAxis& axis) const {
  Edit(*this, [&](PlotContent& content) { content.xAxis = axis; });
}

Plot::XAxis Plot::GetXAxis() const { return ContentOf(*this).xAxis; }

void Plot::SetYAxis(const YAxis& axis) const {
  Edit(*this, [&](PlotContent& content) { NamedOrNew(content.yAxes, axis.name) = axis; });
}

std::vector<Plot::YAxis> Plot::YAxes() const { return ContentOf(*this).yAxes; }

void Plot::RemoveYAxes() const {
  Edit(*this, [](PlotContent& content) { content.yAxes.clear(); });
}

void Plot::AddLimitLine(const LimitLine& line) const {
  Edit(*this, [&](PlotContent& content) { content.limits.push_back(line); });
}

std::vector<Plot::LimitLine> Plot::LimitLines() const { return ContentOf(*this).limits; }

void Plot::RemoveLimitLines() const {
  Edit(*this, [](PlotContent& content) { content.limits.clear(); });
}

void Plot::SetChannel(const Channel& channel) const {
  Edit(*this, [&](PlotContent& content) {
    PlotContent::Curve& curve = NamedOrNew(content.curves, channel.name);
    // Assigns only the Channel part of the curve, so its samples and its gap mark survive.
    static_cast<Channel&>(curve) = channel;
    // The capacity may have become smaller: from 5 points to a capacity of 3, the two oldest go.
    DropOldest(curve);
  });
}

std::vector<Plot::Channel> Plot::Channels() const {
  const std::vector<PlotContent::Curve>& curves = ContentOf(*this).curves;
  return {curves.begin(), curves.end()};
}

void Plot::RemoveChannels() const {
  Edit(*this, [](PlotContent& content) { content.curves.clear(); });
}

// Points stay in order of time, with the newest at the back. An unknown channel is left alone and
// gives no index.
std::optional<std::size_t> Plot::Append(const Text& channel, double value) const {
  std::optional<std::size_t> index;
  Edit(*this, [&](PlotContent& content) {
    PlotContent::Curve* const curve = Named(content.curves, channel);
    if (!curve) return;
    const double now = Now();
    // Where the clock was set back, the times that it goes through again belong to the new points.
    while (!curve->samples.empty() && curve->samples.back().time > now) curve->samples.pop_back();
    // With a start of 10, a span of 1 and the time at 11.25, the start moves to 10.25. A start
    // that lies after the current time is drawn back to it, so the new point is in sight.
    content.xAxis.start = std::min(std::max(content.xAxis.start, now - content.xAxis.span), now);

    // Takes the mark that the last call left and sets that for the next. After 5, NaN, 7 there are
    // two points, and the one for 7 follows a gap.
    const bool followsGap = std::exchange(curve->endsInGap, !std::isfinite(value));
    if (curve->endsInGap) return;
    curve->samples.push_back({now, value, followsGap});
    DropOldest(*curve);
    // Taken after the oldest points are dropped: in a full channel of 3 it is 2 each time, and
    // earlier indexes have moved down by one.
    index = curve->samples.size() - 1;
  });
  return index;
}

std::vector<Plot::Sample> Plot::Samples(const Text& channel) const {
  const PlotContent::Curve* const curve = Named(ContentOf(*this).curves, channel);
  return curve ? std::vector<Sample>(curve->samples.begin(), curve->samples.end()) : std::vector<Sample>();
}

void Plot::ClearData() const {
  Edit(*this, [](PlotContent& content) {
    for (PlotContent::Curve& curve : content.curves) curve.samples.clear();
  });
}

std::vector<Plot::Label> Plot::Labels() const {
  const auto* data = As<PlotData>(*this);
  return data ? data->Picture().Labels() : std::vector<Label>();
}

}  // namespace Gui
