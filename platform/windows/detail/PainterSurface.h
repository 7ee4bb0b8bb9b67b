#pragma once

#include <QPainter>

#include "platform/windows/Painting.h"

namespace Gui {

/// Paints on a widget, for the time of its paint event.
class PainterSurface final : public Surface {
 public:
  explicit PainterSurface(QWidget* widget);

  void Fill(const Rect& rect, Color color, int cornerRadius = 0) override;
  void FillGradient(const Rect& rect, Color left, Color right) override;
  void Outline(const Rect& rect, Color color, int cornerRadius = 0) override;
  void Line(Point from, Point to, Color color) override;
  void Ellipse(const Rect& rect, Color fill, Color edge) override;
  void Polygon(std::span<const PointF> corners, Color fill, Color edge) override;
  void Write(const Rect& rect, const Text& text, Color color, const Font& font = {},
             Align align = Align::Left) override;
  void Draw(const Rect& rect, const Image& image) override;

  QPainter painter;
};

/// The image with just the pixels that it takes at that size on a screen of that density.
QImage Render(const Image& image, Size size, double density);

}  // namespace Gui
