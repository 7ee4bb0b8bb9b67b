#pragma once

#include <optional>
#include <vector>

#include "platform/windows/Widgets.h"

/// The limits that a measured value has, from the lowest to the highest. The user may have set them in any order.
struct GaugeLimits {
  std::optional<double> lolo, lo, hi, hihi;
};

namespace GaugeColors {
constexpr Gui::Color kYellow = Gui::Rgb(236, 230, 0), kBlue = Gui::Rgb(142, 180, 227), kGreen = Gui::Rgb(122, 186, 0),
                     kGrey = Gui::Rgb(195, 195, 195);
}

/// A scale in percent: 0 is the lowest limit, or the value 0 without a lower one, and 100 the highest limit.
class GaugeSections {
 public:
  static constexpr double kLowerEnd = -10, kUpperEnd = 110;

  /// Each begins where the one before it ends.
  struct Section {
    double end;
    Gui::Color color;
    bool operator==(const Section&) const = default;
  };

  /// An inner limit counts only between the outer ones. When those leave no room, there is one grey section.
  explicit GaugeSections(const GaugeLimits& limits = {});

  const std::vector<Section>& GetSections() const { return sections_; }
  /// Between the ends of the scale; nothing when there is no range.
  std::optional<double> PositionOf(double value) const;

  bool operator==(const GaugeSections&) const = default;

 private:
  double base_ = 0, range_ = 0;
  std::vector<Section> sections_;
};

/// What a gauge shows.
struct GaugeReading {
  GaugeSections sections;
  std::optional<double> pointer;
  /// Else all is faded and carries the sign of a value that is not available.
  bool available = true;
  Text lowLabel, highLabel;  ///< at 0 and at 100

  bool operator==(const GaugeReading&) const = default;
};

/// The window of a gauge: a bar of coloured sections, a pointer above it, and below a mark at each limit and a label at
/// the outer two. A described screen gives the pointer's position as its text.
class CLinearGaugeHost {
 public:
  static constexpr Gui::Size kSize = {300, 37};

  CLinearGaugeHost() = default;
  CLinearGaugeHost(const CLinearGaugeHost&) = delete;
  CLinearGaugeHost& operator=(const CLinearGaugeHost&) = delete;

  /// The caller owns the window, and destroys it before this goes.
  Gui::Window Create(const Gui::Window& parent);
  const Gui::Window& Window() const { return canvas_; }
  const GaugeReading& GetReading() const { return reading_; }
  void SetReading(const GaugeReading& reading);

 private:
  void Paint(Gui::Surface& surface) const;

  Gui::Canvas canvas_;
  GaugeReading reading_;
};
