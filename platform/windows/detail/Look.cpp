#include "platform/windows/detail/Look.h"

#include <QApplication>
#include <QProxyStyle>
#include <QToolTip>

#include "platform/windows/detail/Conversions.h"

namespace Gui {

namespace {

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
        return 0;
      default:
        return QProxyStyle::styleHint(hint, option, widget, result);
    }
  }
};

QPalette LightPalette() {
  using enum QPalette::ColorRole;
  QPalette palette(ToQColor(Colors::kFace), ToQColor(Colors::kFace));
  const std::pair<QPalette::ColorRole, Color> colors[] = {
      {Base, Colors::kWindow},      {AlternateBase, Colors::kFace},     {ToolTipBase, Colors::kWindow},
      {Highlight, Colors::kAccent}, {HighlightedText, Colors::kWindow}, {ToolTipText, Colors::kText},
      {Link, Colors::kAccent},      {LinkVisited, Colors::kAccent},     {PlaceholderText, Colors::kGreyText},
      {Mid, Colors::kLine}};
  for (const auto& [role, color] : colors) palette.setColor(role, ToQColor(color));
  for (const auto role : {WindowText, Text, ButtonText}) {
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
  QApplication::setStyle(new Style);
  QApplication::setPalette(LightPalette());
  QApplication::setFont(ToQt(Font{}));
  QApplication::setEffectEnabled(Qt::UI_General, false);
  QToolTip::setPalette(LightPalette());
  QToolTip::setFont(ToQt(Font{}));
}

}  // namespace Gui
