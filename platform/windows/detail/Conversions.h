#pragma once

#include <QColor>
#include <QFont>
#include <QRect>
#include <QString>

#include "platform/windows/Painting.h"

namespace Gui {

inline QString ToQt(const Text& text) {
  return QString(reinterpret_cast<const QChar*>(text.c_str()), static_cast<qsizetype>(text.size()));
}
inline Text FromQt(const QString& text) {
  return std::u16string_view(reinterpret_cast<const char16_t*>(text.constData()), text.size());
}
/// For the widgets that take "&" for the mark of a mnemonic.
inline QString WithoutMnemonic(const Text& text) { return ToQt(text).replace(u'&', QStringLiteral("&&")); }

inline QRect ToQt(const Rect& rect) { return {rect.x, rect.y, rect.width, rect.height}; }
inline Rect FromQt(const QRect& rect) { return {rect.x(), rect.y(), rect.width(), rect.height()}; }
inline QSize ToQt(Size size) { return {size.width, size.height}; }
inline Size FromQt(QSize size) { return {size.width(), size.height()}; }
inline QColor ToQColor(Color color) { return QColor(color & 0xFF, color >> 8 & 0xFF, color >> 16 & 0xFF); }
inline Qt::Alignment ToQt(Align align) {
  return align == Align::Left ? Qt::AlignLeft : align == Align::Center ? Qt::AlignHCenter : Qt::AlignRight;
}
QFont ToQt(const Font& font);

}  // namespace Gui
