/*
 * Turns the plain colours, fonts and rectangles of the windows into painting calls of Qt.
 * Measuring and writing share one font conversion, so a text is measured in the form in which it
 * is written. An image keeps its source, an SVG drawing or pixels, unchanged beside a size and a
 * mark for fading. The pixels for a screen are made in Render, which Draw calls and which keeps
 * its last result for the next paint.
 */
#include "platform/windows/Painting.h"

#include <QFile>
#include <QFontMetricsF>
#include <QSvgRenderer>
#include <QWidget>
#include <cmath>
#include <map>

#include "platform/text/Paths.h"
#include "platform/windows/detail/Conversions.h"
#include "platform/windows/detail/PainterSurface.h"

namespace Gui {

QFont ToQt(const Font& font) {
  QFont result(QStringLiteral("DejaVu Sans Condensed"));
  // Qt refuses a pixel size below 1 and would keep its own default instead.
  result.setPixelSize(std::max(font.pixels, 1));
  result.setBold(font.bold);
  result.setUnderline(font.underlined);
  result.setHintingPreference(QFont::PreferVerticalHinting);  // so a text is as wide on every screen
  return result;
}

namespace {

// The advance ends where a next letter would start, and a negative right bearing is ink beyond
// that. An advance of 30.2 with a bearing of -0.5 gives 30.7, rounded up to a width of 31. An
// empty text has no last letter to ask about, but still the height of a line.
Size Measure(const Text& text, const Font& font) {
  const QFontMetricsF metrics(ToQt(font));
  const QString line = ToQt(text);
  // A last letter such as "r" reaches beyond its advance, and a label without room for that wraps.
  const double overhang = line.isEmpty() ? 0 : std::max(-metrics.rightBearing(line.back()), 0.0);
  return {static_cast<int>(std::ceil(metrics.horizontalAdvance(line) + overhang)), qRound(metrics.height())};
}

}  // namespace

Size TextExtent(const Text& text, const Font& font) {
  // To shape a text takes longer than to make its window, and dialogs repeat theirs by the dozen.
  constexpr std::size_t kMostKnown = 256;
  // Underlining is not part of the key, since it changes neither the advance nor the height.
  static std::map<std::tuple<Text, int, bool>, Size> known;
  // Clearing comes before the new entry goes in; afterwards it would take away the entry that is
  // about to be answered.
  if (known.size() > kMostKnown) known.clear();
  const auto [entry, isNew] = known.try_emplace({text, font.pixels, font.bold});
  if (isNew) entry->second = Measure(text, font);
  return entry->second;
}

/// Holds nothing that needs the Application, which an image may outlive.
struct Image::Data {
  QByteArray drawing;  ///< SVG; else there are pixels
  QImage pixels;
  Size size;
  int number = 0;
  bool faded = false;
  mutable QImage lastRendered{};
};

Image::Image(Data data) : data_(std::make_shared<const Data>(std::move(data))) {}

Image Image::Load(const Text& path, int number) {
  QFile file(NativePath(path));
  if (path.empty() || !file.open(QIODevice::ReadOnly)) return {};
  const QByteArray bytes = file.readAll();
  // SVG goes by the file's name, because it stays a drawing to be rendered at each size. For other
  // files Qt finds the format from the bytes.
  if (file.fileName().endsWith(u".svg", Qt::CaseInsensitive)) {
    const QSvgRenderer renderer(bytes);
    return renderer.isValid() ? Image({bytes, {}, FromQt(renderer.defaultSize()), number}) : Image();
  }
  const QImage pixels = QImage::fromData(bytes);
  return pixels.isNull() ? Image() : Image({{}, pixels, FromQt(pixels.size()), number});
}

Size Image::GetSize() const { return data_ ? data_->size : Size{}; }

int Image::Number() const { return data_ ? data_->number : 0; }

// Only the size to draw at changes. The source goes along whole, so making an image small and then
// large again loses nothing.
Image Image::Scaled(Size size) const {
  if (!data_ || size == data_->size) return *this;
  return Image({data_->drawing, data_->pixels, size, data_->number, data_->faded});
}

Image Image::WithoutBackground(std::optional<Color> color) const {
  if (!data_ || data_->pixels.isNull()) return *this;
  QImage pixels = data_->pixels.convertToFormat(QImage::Format_ARGB32);
  // This format has 4 bytes for each pixel and no gaps between the rows, so one span covers the
  // picture and its front is the top-left pixel.
  const std::span all(reinterpret_cast<QRgb*>(pixels.bits()), pixels.sizeInBytes() / sizeof(QRgb));
  if (std::ranges::any_of(all, [](QRgb pixel) { return qAlpha(pixel) != 255; })) return *this;
  const QRgb background = color ? ToQColor(*color).rgb() : all.front();
  // Only exact matches become transparent; a pixel blended with the background at an edge keeps
  // its colour.
  std::ranges::replace(all, background, qRgba(0, 0, 0, 0));
  return Image({{}, pixels, data_->size, data_->number, data_->faded});
}

// Sets a mark that Render applies to its own copy, so fading twice makes nothing paler. The result
// has data of its own, and so compares unequal to the image that it came from.
Image Image::Faded() const {
  return data_ ? Image({data_->drawing, data_->pixels, data_->size, data_->number, true}) : *this;
}

bool Image::IsFaded() const { return data_ && data_->faded; }

namespace {

// Needs the format without premultiplied alpha, as the new values are written that way. Opaque
// pure red, 255, 0, 0, becomes grey 87 with alpha 127.
void Fade(QImage& image) {
  image.convertTo(QImage::Format_ARGB32);
  for (QRgb& pixel : std::span(reinterpret_cast<QRgb*>(image.bits()), image.sizeInBytes() / sizeof(QRgb))) {
    const int grey = qGray(pixel);
    pixel = qRgba(grey, grey, grey, qAlpha(pixel) / 2);
  }
}

}  // namespace

// Gives the pixels for a size on a screen of that density: 16 x 16 at 1.5 gives 24 x 24. No image,
// or an empty size, gives a null QImage.
QImage Render(const Image& image, Size size, double density) {
  const Image::Data* data = image.Get();
  const QSize dots = ToQt(size) * density;
  if (!data || dots.isEmpty()) return {};
  QImage& rendered = data->lastRendered;
  // The size in dots is enough to recognise the kept result, since source and fading never change
  // within one Data. Only one size is kept, so drawing by turns at two sizes renders each time.
  if (rendered.size() == dots) return rendered;
  if (data->drawing.isEmpty()) {
    rendered = data->pixels.scaled(dots, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
  } else {
    rendered = QImage(dots, QImage::Format_ARGB32_Premultiplied);
    // A new QImage has undefined contents, which would show wherever the drawing leaves gaps.
    rendered.fill(Qt::transparent);
    // It ends with this block, before Fade converts the image that it paints on.
    QPainter painter(&rendered);
    QSvgRenderer(data->drawing).render(&painter);
  }
  if (data->faded) Fade(rendered);
  return rendered;
}

namespace {

/// A pen of one pixel covers whole pixels when it runs through their middles.
QRectF ThroughEdgePixels(const Rect& rect) { return QRectF(ToQt(rect)).adjusted(0.5, 0.5, -0.5, -0.5); }

bool IsEmpty(const Rect& rect) { return rect.width <= 0 || rect.height <= 0; }

}  // namespace

PainterSurface::PainterSurface(QWidget* widget) : painter(widget) {
  painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
}

void PainterSurface::Fill(const Rect& rect, Color color, int cornerRadius) {
  if (IsEmpty(rect)) return;
  painter.setPen(Qt::NoPen);
  painter.setBrush(ToQColor(color));
  painter.drawRoundedRect(ToQt(rect), cornerRadius, cornerRadius);
}

void PainterSurface::FillGradient(const Rect& rect, Color left, Color right) {
  if (IsEmpty(rect)) return;
  QLinearGradient gradient(rect.x, 0, rect.Right(), 0);
  gradient.setColorAt(0, ToQColor(left));
  gradient.setColorAt(1, ToQColor(right));
  painter.fillRect(ToQt(rect), gradient);
}

void PainterSurface::Outline(const Rect& rect, Color color, int cornerRadius) {
  if (IsEmpty(rect)) return;
  painter.setPen(QPen(ToQColor(color), 1, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
  painter.setBrush(Qt::NoBrush);
  painter.drawRoundedRect(ThroughEdgePixels(rect), cornerRadius, cornerRadius);
}

// Moved by half a pixel, a line from (2, 3) to (8, 3) runs at height 3.5 and fills row 3 exactly,
// both end pixels included.
void PainterSurface::Line(Point from, Point to, Color color) {
  painter.setPen(ToQColor(color));
  painter.drawLine(QLineF(from.x, from.y, to.x, to.y).translated(0.5, 0.5));
}

void PainterSurface::Ellipse(const Rect& rect, Color fill, Color edge) {
  if (IsEmpty(rect)) return;
  painter.setPen(ToQColor(edge));
  painter.setBrush(ToQColor(fill));
  painter.drawEllipse(ThroughEdgePixels(rect));
}

// The corners are taken as they are, without the half pixel that the other outlines get.
void PainterSurface::Polygon(std::span<const PointF> corners, Color fill, Color edge) {
  QPolygonF polygon;
  for (const PointF& corner : corners) polygon.append({corner.x, corner.y});
  painter.setPen(ToQColor(edge));
  painter.setBrush(ToQColor(fill));
  painter.drawPolygon(polygon);
}

void PainterSurface::Write(const Rect& rect, const Text& text, Color color, const Font& font, Align align) {
  painter.setPen(ToQColor(color));
  painter.setFont(ToQt(font));
  painter.drawText(ToQt(rect), ToQt(align) | Qt::AlignVCenter | Qt::TextSingleLine, ToQt(text));
}

void PainterSurface::Draw(const Rect& rect, const Image& image) {
  // Rendered in the dots of the device but drawn into plain pixels, so a dense screen gets its
  // full detail.
  painter.drawImage(ToQt(rect), Render(image, rect.Extent(), painter.device()->devicePixelRatioF()));
}

}  // namespace Gui
