#pragma once

#include <cstdint>

#include "platform/text/Text.h"

/// Names a parameter in the whole manager: function block (bits 31 to 24), parameter (23 to 12) and record member
/// (11 to 0, where 0 is the whole parameter).
using ParameterId = std::uint32_t;

/// How a value lies in its bytes.
// clang-format off
enum EValueType : std::uint8_t {
  EUInt8 = 10, EUInt16, EUInt24, EUInt32, EUInt40, EUInt48, EUInt56, EUInt64,
  EInt8 = 18, EInt16, EInt24, EInt32, EInt40, EInt48, EInt56, EInt64,
  EIndex8 = 40, EIndex16, EIndex24, EIndex32,
  EFloat = 50, EDouble,
  EEnum8 = 60, EEnum16, EEnum24, EEnum32,
  EBitEnum8 = 70, EBitEnum16, EBitEnum24, EBitEnum32,
  EPackedAscii = 80, EAscii, EBitString, EOctetString,
  EDate = 90, ETime, ECustomDate,
  EFFVisible = 100, EFFTimeValue, EFFDateAndTime, EFFDuration, EFFValueArray,
  EBoolean = 110,
};
// clang-format on

enum EParameterType {
  EPrimitive = 1,
  EReferenceArray,
  EValueStruct,
  EReferenceStruct,
  EUnspecifiedParameterType,  ///< also an index array
  EImageParameter,
};

/// Which way a value travels between the stores and the device.
enum ParameterHandling : std::uint8_t {
  ParameterHandlingRead,
  ParameterHandlingWrite,
  ParameterHandlingBoth,
  ParameterHandlingNone,
};

/// Value types that parameters and controls treat alike.
enum class EValueFamily : std::uint8_t { Other, Numeric, Enum, BitEnum, String, Time };

/// What the system knows of a value type. Those that are kept as a number have their width and limits here.
struct ValueType {
  EValueType code;
  const char16_t* name;
  EValueFamily family = EValueFamily::Other;
  std::uint8_t bytes = 0;
  double minimum = 0;
  double maximum = 0;
  const char16_t* displayFormat = u"";

  bool IsNumber() const { return bytes != 0; }
  bool IsReal() const { return code == EFloat || code == EDouble; }
  /// Whether the value, rounded when the type is whole, lies within the limits.
  bool Holds(double value) const;
};

/// Null for a code that the system does not know.
const ValueType* FindValueType(int code);
/// "EUInt8"; "EUnknownValueType" for an unknown code.
Text GetValueTypeName(int code);
/// "EPrimitive"; "EUnspecifiedParameterType" for a code without a name.
Text GetParameterTypeName(int code);
