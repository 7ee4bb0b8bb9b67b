#pragma once

#include <optional>

#include "platform/windows/Window.h"

namespace Gui {

/// Curves over time, with a y axis on either side, limit lines and a legend. Its text is its title. Channels and limit
/// lines belong to a y axis by its name, and are not drawn without it. It takes no input.
class Plot : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static Plot Create(const Window& parent, const Rect& rect);

  /// The windows' clock in days. Summer time changes the labels of the times, not the times.
  static double Now();

  /// In days. It moves on by itself when a sample falls behind its end.
  struct XAxis {
    double start = 0, span = 1;
    /// "hh", "nn" and "ss" stand for hours, minutes and seconds of the local time.
    Text labelFormat = u"hh:nn:ss";
    Text title = {};
    Font labelFont = {};
  };
  void SetXAxis(const XAxis& axis) const;
  XAxis GetXAxis() const;

  enum class Side { Left, Right };
  /// It has the colour of its channel, and shows more than its range as long as a point in sight lies outside.
  struct YAxis {
    Text name, title;
    double start = 0, span = 1;
    /// There is room for one on each; a further one scales its channels unseen.
    Side side = Side::Left;
    Font labelFont = {};
  };
  /// Adds the axis, or replaces that of its name.
  void SetYAxis(const YAxis& axis) const;
  std::vector<YAxis> YAxes() const;
  void RemoveYAxes() const;

  struct LimitLine {
    Text yAxis;
    double position = 0;
    Color color = 0;
  };
  void AddLimitLine(const LimitLine& line) const;
  std::vector<LimitLine> LimitLines() const;
  void RemoveLimitLines() const;

  struct Channel {
    Text name, title, yAxis;
    Color color = 0;
    /// A full channel drops its oldest point.
    std::size_t capacity = 1;
  };
  /// Adds the channel, or changes that of its name, which keeps its points.
  void SetChannel(const Channel& channel) const;
  std::vector<Channel> Channels() const;
  void RemoveChannels() const;

  struct Sample {
    double time = 0, value = 0;
    /// No line leads to it.
    bool followsGap = false;
  };
  /// Places the value at the current time, and answers the index of its point. A value that is not finite gets none,
  /// and leaves a gap in the curve.
  std::optional<std::size_t> Append(const Text& channel, double value) const;
  std::vector<Sample> Samples(const Text& channel) const;
  /// The channels stay.
  void ClearData() const;

  struct Label {
    Rect rect;
    Text text;
    Color color = Colors::kText;
    Font font = {};
  };
  /// Every text as it is painted. One that finds no room of its own is left out.
  std::vector<Label> Labels() const;
};

}  // namespace Gui
