/*
 * Lays out a plot for one size and paints it. The constructor does the layout once: scales from
 * the axes and the samples, then the area between the axes, then grid, marks and labels as plain
 * rectangles and texts. Paint replays these lists and draws the curves last, from the content
 * itself. A label that would touch an earlier one is refused, so the order in which the parts are
 * added is also their priority.
 */
#include "platform/windows/detail/PlotPicture.h"

#include <QDateTime>
#include <QFontMetrics>
#include <cmath>

#include "platform/windows/detail/Conversions.h"
#include "platform/windows/detail/PainterSurface.h"

namespace Gui {

namespace {

using Side = Plot::Side;

constexpr int kMargin = 8, kGap = 3, kTickLength = 4, kRowHeight = 18;
constexpr int kLeastTickDistance = 30, kLeastTimeLabelGap = 14;
constexpr int kDashLength = 6, kSwatchLength = 16;
constexpr double kCurveWidth = 1.5, kDotRadius = 2;
constexpr Color kGridColor = Mix(Colors::kWindow, Colors::kLine, 35);

int Round(double value) { return static_cast<int>(std::lround(value)); }

/// The least of 1, 2 and 5 times a power of ten that is no smaller.
double RoundStep(double least) {
  // The argument must be above zero, which FindScale ensures for TicksOf. 0.3 gives the power 0.1
  // and the result 0.5; 7 gives the power 1, none of the factors reaches it, and the result is 10.
  const double power = std::pow(10, std::floor(std::log10(least)));
  for (const int factor : {1, 2, 5}) {
    if (factor * power >= least) return factor * power;
  }
  return 10 * power;
}

/// The same for seconds, in steps that a clock shows as round.
std::int64_t RoundTimeStep(double least) {
  for (const int step : {1, 2, 5, 10, 15, 30, 60, 120, 300, 600, 900, 1800, 3600, 7200, 10800, 14400, 21600, 43200}) {
    if (step >= least) return step;
  }
  return std::llround(std::ceil(least / kSecondsOfDay) * kSecondsOfDay);
}

Text TimeText(std::int64_t secondsSinceEpoch, const Text& format) {
  return FromQt(QDateTime::fromSecsSinceEpoch(secondsSinceEpoch).toString(ToQt(format).replace("nn", "mm")));
}

/// Paints a curve in the pixels of the screen. However many points fall into one column, they cost one bar from the
/// lowest to the highest: a day of samples is painted as fast as a minute, and no spike is lost.
class CurvePen {
 public:
  // The pen is a whole number of device pixels wide, 2 at density 1 and 3 at density 2, so that
  // bars have sharp edges.
  CurvePen(QPainter& painter, Color color, double density)
      : painter_(painter), color_(ToQColor(color)), width_(Round(kCurveWidth * density)), dot_(kDotRadius * density) {
    painter_.setBrush(color_);
    painter_.setPen(QPen(color_, width_, Qt::SolidLine, Qt::RoundCap));
  }

  /// The points of one column.
  struct Column {
    double x, first, last, top, bottom;
    bool followsGap;
  };

  void Add(const Column& column) {
    if (column.followsGap) Lift();
    double top = column.top, bottom = column.bottom;
    // A column within a pen's width of the last one is joined by stretching its bar to where the
    // curve ended, not by a sloping line. With a pen of 2, an end at 40 and a column from 50 to
    // 60, the bar covers the rows 39 to 60.
    const bool isNear = length_ > 0 && column.x - end_.x() <= width_;
    if (isNear) {
      top = std::min(top, end_.y());
      bottom = std::max(bottom, end_.y());
    } else if (length_ > 0) {
      painter_.drawLine(end_, QPointF(column.x, column.first));
    }
    if (isNear || top < bottom) {
      const double half = width_ / 2.0;
      painter_.fillRect(Round(column.x - half), Round(top - half), width_, Round(bottom) - Round(top) + width_, color_);
    }
    end_ = {column.x, column.last};
    ++length_;
  }

  /// Ends the line. A point that stands alone would not be seen without a dot.
  void Lift() {
    // The pen adds half its width around the ellipse, so that is taken off first: at density 1 a
    // radius of 2 - 1 plus half a pen of 2 makes 2.
    if (std::exchange(length_, 0) == 1) painter_.drawEllipse(end_, dot_ - width_ / 2.0, dot_ - width_ / 2.0);
  }

 private:
  QPainter& painter_;
  const QColor color_;
  const int width_;
  const double dot_;
  QPointF end_;
  int length_ = 0;
};

}  // namespace

PlotPicture::PlotPicture(const PlotContent& content, const Text& title, Size size) : content_(content), size_(size) {
  // ScaleAt and FindScale hand out pointers into scales_, so it must not grow after this loop.
  for (const Plot::YAxis& axis : content.yAxes) scales_.push_back(ScaleOf(axis));

  // From the top down: title, legend, the titles of the y axes, the curves, the times, and their title.
  area_.y = kGap + 3 * kRowHeight;
  // A height of 300 with an axis title leaves 300 - 57 - 4 - 36 - 3 = 200. TicksOf needs this
  // height, and the width below needs the texts of the ticks.
  area_.height = size.height - area_.y - kTickLength - kRowHeight * (content.xAxis.title.empty() ? 1 : 2) - kGap;
  AddLabel({size.width / 2, kGap + kRowHeight / 2}, Align::Center, title, Colors::kText, kBoldFont);
  AddLegend(kGap + kRowHeight * 3 / 2);

  const Scale *left = ScaleAt(Side::Left), *right = ScaleAt(Side::Right);
  const std::vector<Tick> leftTicks = TicksOf(left), rightTicks = TicksOf(right);
  // Without an axis there is room for half a time, which may stand at the very end.
  const int halfTime = TextExtent(TimeText(0, content.xAxis.labelFormat), content.xAxis.labelFont).width / 2 + kGap;
  const auto roomFor = [&](const Scale* scale, const std::vector<Tick>& ticks) {
    int room = halfTime;
    for (const Tick& tick : ticks) {
      room = std::max(room, TextExtent(tick.text, scale->axis->labelFont).width + kMargin + kGap + kTickLength);
    }
    return room;
  };
  area_.x = roomFor(left, leftTicks);
  area_.width = size.width - area_.x - roomFor(right, rightTicks);
  // PaintCurve divides by the width less 1, and X by the span. The negated comparison also catches
  // a span that is not a number. The empty area tells Paint to leave out the curves; title and
  // legend stay.
  if (area_.width < 2 || area_.height < 2 || !(content.xAxis.span > 0)) {
    area_ = {};
    return;
  }

  AddXAxis();
  if (left) AddYAxis(*left, leftTicks, true);
  // The right axis brings a grid only when there is no left one, so that two grids never mix.
  if (right) AddYAxis(*right, rightTicks, !left);
  for (const Plot::LimitLine& line : content.limits) AddLimitLine(line);
}

/// With the point before, from which a line leads into sight.
PlotPicture::Samples PlotPicture::InSight(const PlotContent::Curve& curve) const {
  // The binary search needs samples in order of time. With a start of 10 and samples at 8, 9 and
  // 12, it finds 12 and steps back to 9, unless 12 follows a gap. When all samples lie before the
  // start, the range is empty.
  auto first = std::ranges::lower_bound(curve.samples, content_.xAxis.start, {}, &Plot::Sample::time);
  if (first != curve.samples.begin() && first != curve.samples.end() && !first->followsGap) --first;
  return {first, curve.samples.end()};
}

PlotPicture::Scale PlotPicture::ScaleOf(const Plot::YAxis& axis) const {
  const double start = axis.start, end = start + (axis.span > 0 ? axis.span : 1);
  double low = start, high = end;
  std::optional<Color> color;
  for (const PlotContent::Curve& curve : content_.curves) {
    if (curve.yAxis != axis.name) continue;
    color = color ? Colors::kText : curve.color;
    for (const Plot::Sample& sample : InSight(curve)) {
      // A value that is not a number fails both comparisons and leaves the scale as it is.
      if (sample.value < low) low = sample.value;
      if (sample.value > high) high = sample.value;
    }
  }
  // An outlier keeps clear of the frame, but what cannot be negative gets no negative ticks for that.
  const double air = (high - low) / 20;
  // On an axis from 0 to 10 an outlier of 14 gives 0.7 of air and a top of 14.7. On one from 2 to
  // 10 a value of 0.1 stops at 0 instead of going below it.
  if (high > end) high += air;
  if (low < start) low = low < 0 ? low - air : std::max(low - air, 0.0);
  return {&axis, low, high, color.value_or(Colors::kText)};
}

const PlotPicture::Scale* PlotPicture::FindScale(const Text& name) const {
  const auto found = std::ranges::find(scales_, name, [](const Scale& scale) { return scale.axis->name; });
  // Null also for a range that is zero, infinite or not a number, since Y divides by it. Whatever
  // hangs on that axis is then left out.
  return found == scales_.end() || !std::isnormal(found->high - found->low) ? nullptr : &*found;
}

const PlotPicture::Scale* PlotPicture::ScaleAt(Side side) const {
  const auto found = std::ranges::find(scales_, side, [](const Scale& scale) { return scale.axis->side; });
  return found == scales_.end() ? nullptr : FindScale(found->axis->name);
}

std::vector<PlotPicture::Tick> PlotPicture::TicksOf(const Scale* scale) const {
  std::vector<Tick> ticks;
  if (!scale) return ticks;
  // A height of 200 allows 6 steps. A scale from 0 to 14.7 then needs at least 2.45 a step, which
  // becomes 5: ticks at 0, 5 and 10.
  const int most = std::max(area_.height / kLeastTickDistance, 3);
  const double step = RoundStep((scale->high - scale->low) / most);
  // The tiny addends here and below absorb rounding errors: a logarithm a hair below -1 would
  // otherwise give the step 0.1 two decimals, and a tick right on an end of the scale could be
  // lost.
  const int decimals = std::max(-static_cast<int>(std::floor(std::log10(step) + 1e-9)), 0);
  const bool isHuge = std::max(-scale->low, scale->high) >= 1e7;
  const double first = std::ceil(scale->low / step - 1e-9);
  for (int index = 0; index <= most; ++index) {
    const double value = (first + index) * step;
    if (value > scale->high + step * 1e-9) break;
    ticks.push_back({value, FromQt(isHuge ? QString::number(value, 'g', 4) : QString::number(value, 'f', decimals))});
  }
  return ticks;
}

double PlotPicture::X(double time) const {
  // Less 1, so that the end of the span falls on the last column and not beside it. Y does the
  // same with rows.
  return area_.x + (time - content_.xAxis.start) / content_.xAxis.span * (area_.width - 1);
}

double PlotPicture::Y(const Scale& scale, double value) const {
  return area_.y + (scale.high - value) / (scale.high - scale.low) * (area_.height - 1);
}

bool PlotPicture::AddLabel(Point anchor, Align align, const Text& text, Color color, const Font& font) {
  const Size extent = TextExtent(text, font);
  const int shift = align == Align::Left ? 0 : align == Align::Center ? extent.width / 2 : extent.width;
  const QRect rect(anchor.x - shift, anchor.y - extent.height / 2, extent.width, extent.height);
  const auto touches = [&](const Plot::Label& label) {
    return ToQt(label.rect).adjusted(-kGap, 0, kGap, 0).intersects(rect);
  };
  if (text.empty() || !QRect({}, ToQt(size_)).contains(rect) || std::ranges::any_of(labels_, touches)) return false;
  labels_.push_back({FromQt(rect), text, color, font});
  return true;
}

void PlotPicture::AddYAxis(const Scale& scale, const std::vector<Tick>& ticks, bool hasGrid) {
  const bool isLeft = scale.axis->side == Side::Left;
  const int x = isLeft ? area_.x : area_.Right() - 1;
  const int labelX = isLeft ? x - kTickLength - kGap : x + 1 + kTickLength + kGap;
  const Align align = isLeft ? Align::Right : Align::Left;
  marks_.push_back({{x, area_.y, 1, area_.height}, scale.color});
  for (const Tick& tick : ticks) {
    const int y = Round(Y(scale, tick.value));
    if (hasGrid) grid_.push_back({{area_.x, y, area_.width, 1}, kGridColor});
    marks_.push_back({{isLeft ? x - kTickLength : x + 1, y, kTickLength, 1}, scale.color});
    AddLabel({labelX, y}, align, tick.text, scale.color, scale.axis->labelFont);
  }
  // Above the numbers; a long one begins at the window's edge instead.
  const int y = area_.y - kRowHeight + kGap;
  if (!AddLabel({labelX, y}, align, scale.axis->title, scale.color, kBoldFont)) {
    AddLabel({isLeft ? kGap : size_.width - kGap, y}, isLeft ? Align::Left : Align::Right, scale.axis->title,
             scale.color, kBoldFont);
  }
}

void PlotPicture::AddXAxis() {
  const Plot::XAxis& axis = content_.xAxis;
  const double start = axis.start * kSecondsOfDay, span = axis.span * kSecondsOfDay;
  const int room = TextExtent(TimeText(0, axis.labelFormat), axis.labelFont).width + kLeastTimeLabelGap;
  // The seconds that one label takes up: an hour on 600 pixels with a room of 50 makes 300, which
  // is a step already.
  const std::int64_t step = RoundTimeStep(span * room / area_.width);
  const int zone = QDateTime::fromSecsSinceEpoch(std::llround(start)).offsetFromUtc();
  const int y = area_.Bottom() + kTickLength + kRowHeight / 2;
  // Rounding is done in local time and then taken back. With an offset of 3600, a step of 21600
  // and a start of 1000, the first tick is 21600 - 3600 = 18000, which local clocks show as 06:00.
  for (auto time = std::llround(std::ceil((start + zone) / step)) * step - zone; time <= start + span; time += step) {
    const int x = Round(X(time / kSecondsOfDay));
    grid_.push_back({{x, area_.y, 1, area_.height}, kGridColor});
    marks_.push_back({{x, area_.Bottom(), 1, kTickLength}, Colors::kGreyText});
    AddLabel({x, y + 1}, Align::Center, TimeText(time, axis.labelFormat), Colors::kText, axis.labelFont);
  }
  AddLabel({area_.x + area_.width / 2, y + kRowHeight}, Align::Center, axis.title, Colors::kText, kBoldFont);
}

void PlotPicture::AddLegend(int y) {
  if (content_.curves.empty()) return;
  constexpr int kAround = kSwatchLength + kGap + 2 * kMargin;
  // Each curve gets an equal share of the width, and longer titles are cut. Two curves on 600
  // pixels have 300 - 35 = 265 each for text.
  const int room = size_.width / static_cast<int>(content_.curves.size()) - kAround;
  const QFontMetrics metrics(ToQt(Font()));
  std::vector<Text> titles;
  // Every entry ends in a gap of twice kMargin; starting half of it to the right centres what is
  // visible. Two titles of 65 on 600 pixels begin at 308 - 100 = 208 and end at 392.
  int x = size_.width / 2 + kMargin;
  for (const PlotContent::Curve& curve : content_.curves) {
    titles.push_back(FromQt(metrics.elidedText(ToQt(curve.title), Qt::ElideRight, room)));
    x -= (TextExtent(titles.back()).width + kAround) / 2;
  }
  for (std::size_t index = 0; index < titles.size(); ++index) {
    if (AddLabel({x + kSwatchLength + kGap, y}, Align::Left, titles[index], Colors::kText)) {
      marks_.push_back({{x, y - 1, kSwatchLength, 2}, content_.curves[index].color});
    }
    x += TextExtent(titles[index]).width + kAround;
  }
}

std::optional<int> PlotPicture::HeightOf(const Plot::LimitLine& line) const {
  const Scale* const scale = FindScale(line.yAxis);
  if (!scale || !(line.position >= scale->low && line.position <= scale->high)) return std::nullopt;
  return Round(Y(*scale, line.position));
}

void PlotPicture::AddLimitLine(const Plot::LimitLine& line) {
  const std::optional<int> y = HeightOf(line);
  if (!y) return;
  const Plot::YAxis& axis = *FindScale(line.yAxis)->axis;
  const bool isLeft = axis.side == Side::Left;
  const Color color = Mix(line.color, Rgb(0, 0, 0), 35);  // a pale one must show on white
  // The limits of both axes often lie at the same height: the dashes of one then fill the gaps of the other.
  for (int x = area_.x + (isLeft ? 0 : kDashLength); x < area_.Right(); x += 2 * kDashLength) {
    marks_.push_back({{x, *y, std::min(kDashLength, area_.Right() - x), 1}, color});
  }

  // The value stands beside its axis, if it can on the side of the line that faces away from the good values.
  const Text text = FromQt(QString::number(line.position)) + (axis.title.empty() ? Text() : u" " + axis.title);
  // In the lower half the first try is below the line, in the upper half above it: at 100, with
  // the middle at 157, the label is tried at 91 and then at 109.
  const int away = *y > area_.y + area_.height / 2 ? kRowHeight / 2 : -kRowHeight / 2;
  for (const int labelY : {*y + away, *y - away}) {
    // The line itself is among those tested, but it is kRowHeight / 2 = 9 away and so passes the
    // limit of 8.
    const auto crosses = [&](const Plot::LimitLine& other) {
      const std::optional<int> otherY = HeightOf(other);
      return otherY && std::abs(*otherY - labelY) < kMargin;
    };
    if (labelY - kMargin < area_.y || labelY + kMargin > area_.Bottom()) continue;
    if (std::ranges::any_of(content_.limits, crosses)) continue;
    const Point anchor{isLeft ? area_.x + 2 * kGap : area_.Right() - 2 * kGap, labelY};
    if (AddLabel(anchor, isLeft ? Align::Left : Align::Right, text, Mix(color, Colors::kText, 30))) break;
  }
}

void PlotPicture::Paint(PainterSurface& surface) const {
  QPainter& painter = surface.painter;
  const Rect bounds{0, 0, size_.width, size_.height};
  painter.setRenderHint(QPainter::Antialiasing, false);
  painter.fillRect(ToQt(bounds), ToQColor(Colors::kWindow));
  for (const Mark& mark : grid_) painter.fillRect(ToQt(mark.rect), ToQColor(mark.color));
  const auto frame = [&](const Rect& rect, Color color) {
    for (const Rect& edge : {Rect{rect.x, rect.y, rect.width, 1}, Rect{rect.x, rect.Bottom() - 1, rect.width, 1},
                             Rect{rect.x, rect.y, 1, rect.height}, Rect{rect.Right() - 1, rect.y, 1, rect.height}}) {
      painter.fillRect(ToQt(edge), ToQColor(color));
    }
  };
  frame(bounds, Colors::kLine);
  frame(area_, Colors::kLine);
  for (const Mark& mark : marks_) painter.fillRect(ToQt(mark.rect), ToQColor(mark.color));
  for (const Plot::Label& label : labels_) surface.Write(label.rect, label.text, label.color, label.font);
  if (area_ == Rect{}) return;

  painter.setRenderHint(QPainter::Antialiasing);
  // The left edge is strict, as the sample before the start lies beyond it; elsewhere a curve may
  // spread over the frame. The rectangle is in widget units, so it must be set before the scaling
  // to device pixels.
  painter.setClipRect(ToQt(area_).adjusted(0, -kGap, kGap, kGap));
  const double density = painter.device()->devicePixelRatioF();
  painter.scale(1 / density, 1 / density);
  // The first channel lies on top.
  for (auto curve = content_.curves.rbegin(); curve != content_.curves.rend(); ++curve) {
    if (const Scale* const scale = FindScale(curve->yAxis)) PaintCurve(surface, *curve, *scale);
  }
}

void PlotPicture::PaintCurve(PainterSurface& surface, const PlotContent::Curve& curve, const Scale& scale) const {
  const double density = surface.painter.device()->devicePixelRatioF();
  // One column is one device pixel: half a day over 600 of them is 72 seconds.
  const double daysOfColumn = content_.xAxis.span / ((area_.width - 1) * density);
  const auto height = [&](double value) { return (Y(scale, value) + 0.5) * density; };
  CurvePen pen(surface.painter, curve.color, density);
  const Samples samples = InSight(curve);
  for (auto next = samples.begin(), end = samples.end(); next != end;) {
    const Plot::Sample first = *next;
    // Columns are cut from all time, not from the axis, so that the curve keeps its shape while the axis moves on.
    const double columnEnd = (std::floor(first.time / daysOfColumn) + 1) * daysOfColumn;
    double last = first.value, low = last, high = last;
    // Moves on before it tests, so each round uses up at least one sample. A gap ends the column
    // early, and the rest of it becomes a column of its own.
    while (++next != end) {
      const Plot::Sample& sample = *next;
      if (sample.time >= columnEnd || sample.followsGap) break;
      last = sample.value;
      if (last < low) low = last;
      if (last > high) high = last;
    }
    const double x = (X(columnEnd - daysOfColumn / 2) + 0.5) * density;
    pen.Add({x, height(first.value), height(last), height(high), height(low), first.followsGap});
  }
  // The last run may be a single point that still needs its dot.
  pen.Lift();
}

}  // namespace Gui
