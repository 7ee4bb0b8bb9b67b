#pragma once

#include <deque>
#include <ranges>

#include "platform/windows/Plot.h"

namespace Gui {

class PainterSurface;

constexpr double kSecondsOfDay = 86'400;

/// What a plot has been given.
struct PlotContent {
  struct Curve : Plot::Channel {
    std::deque<Plot::Sample> samples;  ///< in the order of their times
    bool endsInGap = false;
  };

  Plot::XAxis xAxis;
  std::vector<Plot::YAxis> yAxes;
  std::vector<Plot::LimitLine> limits;
  std::vector<Curve> curves;
};

/// Where everything of a plot goes at one size. The content must outlive it.
class PlotPicture {
 public:
  PlotPicture(const PlotContent& content, const Text& title, Size size);

  const std::vector<Plot::Label>& Labels() const { return labels_; }
  void Paint(PainterSurface& surface) const;

 private:
  using Samples = std::ranges::subrange<std::deque<Plot::Sample>::const_iterator>;

  /// A y axis as it is shown.
  struct Scale {
    const Plot::YAxis* axis;
    double low, high;
    Color color;
  };
  struct Mark {
    Rect rect;
    Color color;
  };
  struct Tick {
    double value;
    Text text;
  };

  Samples InSight(const PlotContent::Curve& curve) const;
  Scale ScaleOf(const Plot::YAxis& axis) const;
  const Scale* FindScale(const Text& name) const;
  const Scale* ScaleAt(Plot::Side side) const;
  std::vector<Tick> TicksOf(const Scale* scale) const;
  double X(double time) const;
  double Y(const Scale& scale, double value) const;
  /// Nothing for a line that is not in sight.
  std::optional<int> HeightOf(const Plot::LimitLine& line) const;

  /// False when it would leave the window or touch an earlier one.
  bool AddLabel(Point anchor, Align align, const Text& text, Color color, const Font& font = {});
  void AddYAxis(const Scale& scale, const std::vector<Tick>& ticks, bool hasGrid);
  void AddXAxis();
  void AddLegend(int y);
  void AddLimitLine(const Plot::LimitLine& line);
  void PaintCurve(PainterSurface& surface, const PlotContent::Curve& curve, const Scale& scale) const;

  const PlotContent& content_;
  const Size size_;
  Rect area_;  ///< between the axes
  std::vector<Scale> scales_;
  std::vector<Mark> grid_, marks_;
  std::vector<Plot::Label> labels_;
};

}  // namespace Gui
