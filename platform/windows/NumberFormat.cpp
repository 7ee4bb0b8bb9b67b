#include "platform/windows/NumberFormat.h"

#include <QLocale>
#include <cmath>
#include <utility>

#include "platform/windows/detail/Conversions.h"

namespace Gui {

namespace {

Text standIn;

QLocale UserLocale() {
  const QLocale locale = standIn.empty() ? QLocale::system() : QLocale(ToQt(standIn));
  // These numbers are for other programs to read, which know no other digits.
  return locale.zeroDigit() == u"0" ? locale : QLocale::c();
}

}  // namespace

Text FormatUserNumber(double value) {
  if (!std::isfinite(value)) return {};
  const QString written = QString::number(std::abs(value), 'f', 6);
  const int hundredths = (written.right(6).toInt() + 5'000) / 10'000;
  const double whole = written.chopped(7).toDouble() + hundredths / 100;

  const QLocale locale = UserLocale();
  const bool isNegative = value < 0 && (whole > 0 || hundredths > 0);
  // Some locales put a mark of the writing direction before the sign.
  const QString sign = isNegative ? locale.negativeSign().right(1) : QString();
  return FromQt(sign + locale.toString(whole, 'f', 0) + locale.decimalPoint() +
                QString::number(hundredths % 100).rightJustified(2, u'0'));
}

UserLocaleStandIn::UserLocaleStandIn(const Text& name) : before_(std::exchange(standIn, name)) {}

UserLocaleStandIn::~UserLocaleStandIn() { standIn = before_; }

}  // namespace Gui
