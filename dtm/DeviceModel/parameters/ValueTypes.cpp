/*
 * Describes the value types in one constant table and finds a type, its limits and its name by
 * code. FindValueType hands out pointers into the table, which stay valid for the whole run, so
 * others may keep references to a row. Codes without a row lead to null or to a substitute name,
 * not to an exception.
 */
#include "dtm/DeviceModel/parameters/ValueTypes.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

namespace {

using enum EValueFamily;

// Keep the rows in ascending order of their codes: FindValueType searches by halving and could
// miss a row out of place. A row without a width is no number; the length of strings and times
// comes from their parameter.
constexpr ValueType kValueTypes[] = {
    {EUInt8, u"EUInt8", Numeric, 1, 0, 255, u"%u"},
    {EUInt16, u"EUInt16", Numeric, 2, 0, 65535, u"%u"},
    {EUInt24, u"EUInt24", Numeric, 3, 0, 16777215, u"%u"},
    {EUInt32, u"EUInt32", Numeric, 4, 0, 4294967295, u"%u"},
    {EUInt40, u"EUInt40"},
    {EUInt48, u"EUInt48"},
    {EUInt56, u"EUInt56"},
    {EUInt64, u"EUInt64"},
    {EInt8, u"EInt8", Numeric, 1, -128, 127, u"%d"},
    {EInt16, u"EInt16", Numeric, 2, -32768, 32767, u"%d"},
    {EInt24, u"EInt24", Numeric, 3, -8388608, 8388607, u"%d"},
    {EInt32, u"EInt32", Numeric, 4, -2147483648.0, 2147483647, u"%d"},
    {EInt40, u"EInt40"},
    {EInt48, u"EInt48"},
    {EInt56, u"EInt56"},
    {EInt64, u"EInt64"},
    {EIndex8, u"EIndex8"},
    {EIndex16, u"EIndex16"},
    {EIndex24, u"EIndex24"},
    {EIndex32, u"EIndex32"},
    {EFloat, u"EFloat", Numeric, 4, -FLT_MAX, FLT_MAX},
    {EDouble, u"EDouble", Numeric, 8, -DBL_MAX, DBL_MAX},
    {EEnum8, u"EEnum8", Enum, 1, 0, 255},
    {EEnum16, u"EEnum16", Enum, 2, 0, 65535},
    {EEnum24, u"EEnum24", Enum, 3, 0, 16777215},
    {EEnum32, u"EEnum32", Enum, 4, 0, 4294967295},
    {EBitEnum8, u"EBitEnum8", BitEnum, 1, 0, 255},
    {EBitEnum16, u"EBitEnum16", BitEnum, 2, 0, 65535},
    {EBitEnum24, u"EBitEnum24", BitEnum, 3, 0, 16777215},
    {EBitEnum32, u"EBitEnum32", BitEnum, 4, 0, 4294967295},
    {EPackedAscii, u"EPackedAscii", String},
    {EAscii, u"EAscii", String},
    {EBitString, u"EBitString", String},
    {EOctetString, u"EOctetString", String},
    {EDate, u"EDate"},
    {ETime, u"ETime", Time},
    {ECustomDate, u"ECustomDate"},
    {EFFVisible, u"EFFVisible", String},
    {EFFTimeValue, u"EFFTimeValue", Time},
    {EFFDateAndTime, u"EFFDateAndTime", Time},
    {EFFDuration, u"EFFDuration", Time},
    {EFFValueArray, u"EFFValueArray"},
    {EBoolean, u"EBoolean", Other, 1, 0, 255},
};

}  // namespace

bool ValueType::Holds(double value) const {
  // Rounds before comparing, so EUInt8 takes 255.4 as 255 but refuses 255.5, which becomes 256.
  // NaN fails both comparisons and is refused for every type.
  const double stored = IsReal() ? value : std::round(value);
  return stored >= minimum && stored <= maximum;
}

const ValueType* FindValueType(int code) {
  const auto* found =
      std::ranges::lower_bound(kValueTypes, code, {}, [](const ValueType& type) { return int{type.code}; });
  // The search stops at the first code that is not lower, so a gap needs the second test: 30 ends
  // at EIndex8, which is 40, and gives null.
  return found != std::end(kValueTypes) && found->code == code ? found : nullptr;
}

Text GetValueTypeName(int code) {
  const ValueType* type = FindValueType(code);
  return type ? type->name : u"EUnknownValueType";
}

Text GetParameterTypeName(int code) {
  constexpr const char16_t* kNames[] = {u"EPrimitive", u"EReferenceArray", u"EValueStruct", u"EReferenceStruct"};
  // The names start at EPrimitive, which is 1, hence the subtraction.
  if (code >= EPrimitive && code <= EReferenceStruct) return kNames[code - EPrimitive];
  return code == EImageParameter ? u"EImageParameter" : u"EUnspecifiedParameterType";
}
