/*
 * Gives the application a flat, light appearance on top of Qt's Fusion style. ApplyLook installs a
 * proxy style, one palette and one font; from then on Qt calls the style whenever it measures or
 * paints a control. The style answers for a few hints, the message box icons, the close mark of
 * tabs and the scroll bars, and passes the rest on to Fusion. The drawing helpers set pen and
 * brush without putting them back, so the style's methods save and restore the painter around
 * them.
 */
#include "platform/windows/detail/Look.h"

#include <QApplication>
#include <QDialogButtonBox>
#include <QPainter>
#include <QProxyStyle>
#include <QStyleOption>
#include <QSvgRenderer>
#include <QToolTip>

#include "platform/windows/detail/Conversions.h"

namespace Gui {

namespace {

constexpr Color kTrack = Mix(Colors::kFace, Colors::kLine, 20);
constexpr Color kHandle = Mix(Colors::kLine, Colors::kGreyText, 35);

/// The signs of Qt's own boxes, drawn as the controls' icons are: flat, in their colours, on a grid of 16.
constexpr std::pair<QStyle::StandardPixmap, const char*> kSigns[] = {
    {QStyle::SP_MessageBoxInformation,
     "<circle cx='8' cy='8' r='7' fill='#175ca8'/><path d='M7.25 7h1.5v5h-1.5zM7.25 4h1.5v1.5h-1.5z' fill='#fff'/>"},
    {QStyle::SP_MessageBoxQuestion,
     "<circle cx='8' cy='8' r='7' fill='#175ca8'/><circle cx='8' cy='11.5' r='.85' fill='#fff'/>"
     "<path d='M6 6.3a2 2 0 1 1 3 1.7c-.7.4-1 .6-1 1.3' fill='none' stroke='#fff' stroke-width='1.3'"
     " stroke-linecap='round'/>"},
    {QStyle::SP_MessageBoxWarning,
     "<path d='M8 1.25l7.25 13H.75z' fill='#ffd52e' stroke='#8a6a00' stroke-width='.5' stroke-linejoin='round'/>"
     "<path d='M7.25 5.5h1.5V10h-1.5zM7.25 11h1.5v1.5h-1.5z' fill='#1c2026'/>"},
    {QStyle::SP_MessageBoxCritical,
     "<circle cx='8' cy='8' r='7' fill='#cf2e2a'/><path d='M7.25 4h1.5v5h-1.5zM7.25 10.5h1.5V12h-1.5z' fill='#fff'/>"}};

// Renders the shapes once for each size, so that Qt can pick a sharp pixmap instead of scaling
// one. A new pixmap has undefined pixels, hence the transparent fill, and the painter must end
// before the pixmap is handed to the icon.
QIcon DrawSign(const char* shapes) {
  QSvgRenderer drawing(QByteArray("<svg viewBox='0 0 16 16'>") + shapes + "</svg>");
  QIcon icon;
  for (const int size : {16, 32, 48, 64, 96}) {
    QPixmap pixels(size, size);
    pixels.fill(Qt::transparent);
    QPainter painter(&pixels);
    drawing.render(&painter);
    painter.end();
    icon.addPixmap(pixels);
  }
  return icon;
}

void FillRounded(QPainter& painter, const QRect& rect, Color color, double radius) {
  painter.setPen(Qt::NoPen);
  painter.setBrush(ToQColor(color));
  painter.drawRoundedRect(rect, radius, radius);
}

/// A line through points that are given from the middle of the rectangle.
void Stroke(QPainter& painter, const QRectF& rect, const QPolygonF& points, Color color) {
  painter.setPen(QPen(ToQColor(color), 1.3, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  painter.drawPolyline(points.translated(rect.center()));
}

class Style final : public QProxyStyle {
 public:
  Style() : QProxyStyle(QStringLiteral("Fusion")) {}

  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* result) const override {
    switch (hint) {
      case SH_ComboBox_Popup:  // a list drops down, and keeps to its number of rows
      case SH_DialogButtonBox_ButtonsHaveIcons:
      case SH_EtchDisabledText:
      case SH_Widget_Animation_Duration:
        // Zero means no for the first three, and for the duration it means that animations are not
        // run at all.
        return 0;
      case SH_DialogButtonLayout:  // Yes, No, Cancel on every desktop
        return QDialogButtonBox::WinLayout;
      default:
        return QProxyStyle::styleHint(hint, option, widget, result);
    }
  }

  int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override {
    // 32 is among the sizes of DrawSign, and so are its multiples for denser screens: 48 at 1.5,
    // 64 at 2 and 96 at 3.
    return metric == PM_MessageBoxIconSize ? 32 : QProxyStyle::pixelMetric(metric, option, widget);
  }

  QIcon standardIcon(StandardPixmap wanted, const QStyleOption* option, const QWidget* widget) const override {
    for (const auto& [sign, shapes] : kSigns) {
      if (sign == wanted) return DrawSign(shapes);
    }
    return QProxyStyle::standardIcon(wanted, option, widget);
  }

  void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override {
    if (element != PE_IndicatorTabClose) return QProxyStyle::drawPrimitive(element, option, painter, widget);
    const bool isPointedAt = option->state & State_MouseOver;
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    if (isPointedAt) FillRounded(*painter, option->rect.adjusted(2, 2, -2, -2), Colors::kLine, 3);
    // The first pass draws the falling diagonal from (-3, -3) to (3, 3), the second the rising one
    // from (-3, 3) to (3, -3).
    for (const double reach : {3, -3}) {
      Stroke(*painter, option->rect, QPolygonF({QPointF(-3, -reach), QPointF(3, reach)}),
             isPointedAt ? Colors::kText : Colors::kGreyText);
    }
    painter->restore();
  }

  void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                          const QWidget* widget) const override {
    if (control != CC_ScrollBar) return QProxyStyle::drawComplexControl(control, option, painter, widget);
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    DrawScrollBar(static_cast<const QStyleOptionSlider&>(*option), *painter, widget);
    painter->restore();
  }

 private:
  /// Fusion's handle is lighter than its track, and is taken for the gap.
  void DrawScrollBar(const QStyleOptionSlider& bar, QPainter& painter, const QWidget* widget) const {
    // The places come from the base style, which also decides what a click hits, so the painted
    // parts and the clickable ones agree.
    const auto placeOf = [&](SubControl part) { return subControlRect(CC_ScrollBar, &bar, part, widget); };
    // With an empty range there is nothing to scroll: the handle is left out and the arrows take
    // the line colour.
    const bool canMove = bar.state & State_Enabled && bar.maximum > bar.minimum;
    const auto isInUse = [&](SubControl part) { return canMove && bar.activeSubControls & part; };
    const bool isUpright = bar.orientation == Qt::Vertical;
    painter.fillRect(bar.rect, ToQColor(kTrack));
    if (canMove) {
      // The margins are wide across the bar and narrow along it: an upright slider area 16 wide
      // gives a handle 10 wide, 1 short of the area at either end.
      const QRect handle = placeOf(SC_ScrollBarSlider) - (isUpright ? QMargins(3, 1, 3, 1) : QMargins(1, 3, 1, 3));
      FillRounded(painter, handle, isInUse(SC_ScrollBarSlider) ? Colors::kGreyText : kHandle, 4);
    }
    // The sign of tip turns the arrow. Upright with -1.5 the points are (-3, 1.5), (0, -1.5), (3,
    // 1.5), so it points up, as y grows downwards; 1.5 points down.
    for (const auto& [end, tip] : {std::pair(SC_ScrollBarSubLine, -1.5), std::pair(SC_ScrollBarAddLine, 1.5)}) {
      const QPolygonF arrow =
          isUpright ? QPolygonF({{-3, -tip}, {0, tip}, {3, -tip}}) : QPolygonF({{-tip, -3}, {tip, 0}, {-tip, 3}});
      Stroke(painter, placeOf(end), arrow, isInUse(end) ? Colors::kText : canMove ? Colors::kGreyText : Colors::kLine);
    }
  }
};

QPalette LightPalette() {
  using enum QPalette::ColorRole;
  // This constructor derives all roles from a button and a window colour; the lines below replace
  // those that must be exact.
  QPalette palette(ToQColor(Colors::kFace), ToQColor(Colors::kFace));
  const std::pair<QPalette::ColorRole, Color> colors[] = {
      {Base, Colors::kWindow},      {AlternateBase, Colors::kFace},     {ToolTipBase, Colors::kWindow},
      {Highlight, Colors::kAccent}, {HighlightedText, Colors::kWindow}, {ToolTipText, Colors::kText},
      {Link, Colors::kAccent},      {LinkVisited, Colors::kAccent},     {PlaceholderText, Colors::kGreyText},
      {Mid, Colors::kLine}};
  for (const auto& [role, color] : colors) palette.setColor(role, ToQColor(color));
  for (const auto role : {WindowText, Text, ButtonText}) {
    // Without a group, setColor writes the role for all groups, disabled included. The disabled
    // colours must therefore be set after the general ones, here and below.
    palette.setColor(role, ToQColor(Colors::kText));
    palette.setColor(QPalette::Disabled, role, ToQColor(Colors::kGreyText));
  }
  palette.setColor(QPalette::Disabled, Base, ToQColor(Colors::kFace));
  palette.setColor(QPalette::Disabled, Highlight, ToQColor(Colors::kLine));
  palette.setColor(QPalette::Disabled, HighlightedText, ToQColor(Colors::kText));
  return palette;
}

}  // namespace

void ApplyLook() {
  // The application takes ownership of the style.
  QApplication::setStyle(new Style);
  QApplication::setPalette(LightPalette());
  QApplication::setFont(ToQt(Font{}));
  QApplication::setEffectEnabled(Qt::UI_General, false);
  // Tooltips keep a palette and font of their own, which the application's do not replace.
  QToolTip::setPalette(LightPalette());
  QToolTip::setFont(ToQt(Font{}));
}

}  // namespace Gui
