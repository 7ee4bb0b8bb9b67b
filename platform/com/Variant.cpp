/*
 * Turns a Variant into text by the index of the alternative held, so the cases must follow the
 * order of types in Variant::Value.
 */
#include "platform/com/Variant.h"

#include "platform/text/Format.h"

Text Variant::ToText() const {
  switch (value_.index()) {
    case 0:
      return {};
    case 1:
      if (type_ == VT_BOOL) return WholeValue() ? u"True" : u"False";
      // The whole number counts ten-thousandths: 12345 gives 1.2345.
      if (type_ == VT_CY) return Format(u"%.15g", static_cast<double>(WholeValue()) / 10000);
      return Format(u"%d", WholeValue());
    case 2:
      return Format(type_ == VT_R4 ? u"%.7g" : u"%.15g", RealValue());
    case 3:
      return TextValue();
    default:
      throw ComError(DISP_E_TYPEMISMATCH);
  }
}
