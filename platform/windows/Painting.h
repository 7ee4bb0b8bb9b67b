#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>

#include "platform/text/Text.h"
#include "platform/windows/Geometry.h"

namespace Gui {

/// 0x00BBGGRR, as documents give colours.
using Color = std::uint32_t;
constexpr Color Rgb(int red, int green, int blue) { return red | green << 8 | blue << 16; }

/// The first colour with so many percent of the second in it.
constexpr Color Mix(Color first, Color second, int percent) {
  const auto part = [&](int shift) {
    return ((first >> shift & 255) * (100 - percent) + (second >> shift & 255) * percent) / 100;
  };
  return Rgb(part(0), part(8), part(16));
}

/// The one light palette, whatever the desktop's theme.
namespace Colors {
constexpr Color kWindow = Rgb(255, 255, 255);  ///< behind what can be edited
constexpr Color kFace = Rgb(244, 245, 247);    ///< behind everything else
constexpr Color kLine = Rgb(196, 201, 208);
constexpr Color kText = Rgb(28, 32, 38);
constexpr Color kGreyText = Rgb(112, 119, 128);
constexpr Color kAccent = Rgb(23, 92, 168);  ///< selections, links, captions of groups
}  // namespace Colors

/// A form of the one font.
struct Font {
  int pixels = 11;
  bool bold = false;
  bool underlined = false;
  bool operator==(const Font&) const = default;
};
constexpr Font kBoldFont{.bold = true};

/// The room that a text takes on one line.
Size TextExtent(const Text& text, const Font& font = {});

enum class Align { Left, Center, Right };

/// A picture or icon; copies share it. It is drawn as sharp as its file and the screen allow.
class Image {
 public:
  Image() = default;
  /// Any kind of file that Qt reads, SVG too; no image when it cannot be read. The number tells icons apart where a
  /// screen is described.
  static Image Load(const Text& path, int number = 0);

  explicit operator bool() const { return data_ != nullptr; }
  bool operator==(const Image&) const = default;
  Size GetSize() const;
  int Number() const;
  Image Scaled(Size size) const;
  /// Without that colour, else that of its top-left pixel. A picture that has transparency of its own stays as it is.
  Image WithoutBackground(std::optional<Color> color = {}) const;
  /// Pale and without colour, for a sign that may no longer hold.
  Image Faded() const;
  bool IsFaded() const;

  struct Data;
  const Data* Get() const { return data_.get(); }

 private:
  explicit Image(Data data);
  std::shared_ptr<const Data> data_;
};

struct PointF {
  double x = 0, y = 0;
};

/// What a Canvas paints on, for the time of that call. Slanted and round edges are smoothed.
class Surface {
 public:
  virtual void Fill(const Rect& rect, Color color, int cornerRadius = 0) = 0;
  /// From the first colour at the left to the second at the right.
  virtual void FillGradient(const Rect& rect, Color left, Color right) = 0;
  /// A line of one pixel along the inside of the rectangle.
  virtual void Outline(const Rect& rect, Color color, int cornerRadius = 0) = 0;
  virtual void Line(Point from, Point to, Color color) = 0;
  virtual void Ellipse(const Rect& rect, Color fill, Color edge) = 0;
  virtual void Polygon(std::span<const PointF> corners, Color fill, Color edge) = 0;
  /// One line, in the middle of the rectangle's height.
  virtual void Write(const Rect& rect, const Text& text, Color color, const Font& font = {},
                     Align align = Align::Left) = 0;
  virtual void Draw(const Rect& rect, const Image& image) = 0;

 protected:
  ~Surface() = default;
};

}  // namespace Gui
