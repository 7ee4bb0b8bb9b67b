#pragma once

#include <variant>
#include <vector>

#include "platform/com/Object.h"

/// What a Variant holds; the numbers are part of stored data.
enum VarType : std::uint16_t {
  VT_EMPTY = 0,
  VT_I2 = 2,
  VT_I4 = 3,
  VT_R4 = 4,
  VT_R8 = 5,
  VT_CY = 6,
  VT_DATE = 7,
  VT_BSTR = 8,
  VT_DISPATCH = 9,
  VT_ERROR = 10,
  VT_BOOL = 11,
  VT_UNKNOWN = 13,
  VT_I1 = 16,
  VT_UI1 = 17,
  VT_UI2 = 18,
  VT_UI4 = 19,
  VT_I8 = 20,
  VT_UI8 = 21,
  VT_INT = 22,
  VT_UINT = 23,
  VT_ARRAY_UI1 = 0x2011,
};

/// The one kind of array that a Variant holds: bytes, in one dimension.
using SAFEARRAY = std::vector<std::uint8_t>;

/// A value of one of several types, as the interfaces pass it.
class Variant {
 public:
  Variant() = default;
  Variant(Text text) : type_(VT_BSTR), value_(std::move(text)) {}
  Variant(const char16_t* text) : Variant(Text(text)) {}
  Variant(std::int32_t value) : type_(VT_I4), value_(std::int64_t{value}) {}
  Variant(double value) : type_(VT_R8), value_(value) {}
  Variant(ComPtr<IUnknown> object, VarType type = VT_UNKNOWN) : type_(type), value_(std::move(object)) {}
  static Variant Array(SAFEARRAY bytes) { return {VT_ARRAY_UI1, std::move(bytes)}; }
  static Variant Bool(bool value) { return Whole(VT_BOOL, value ? VARIANT_TRUE : VARIANT_FALSE); }
  /// A value of one of the whole-number types, of VT_CY, VT_ERROR or VT_BOOL.
  static Variant Whole(VarType type, std::int64_t value) { return {type, value}; }
  /// A value of VT_R4, VT_R8 or VT_DATE.
  static Variant Real(VarType type, double value) { return {type, value}; }

  VarType Type() const { return type_; }
  bool IsEmpty() const { return type_ == VT_EMPTY; }
  bool IsText() const { return type_ == VT_BSTR; }

  /// The held value of the matching kind; 0, the empty text or null when it is of another.
  std::int64_t WholeValue() const { return Held<std::int64_t>(); }
  double RealValue() const { return Held<double>(); }
  Text TextValue() const { return Held<Text>(); }
  ComPtr<IUnknown> Object() const { return Held<ComPtr<IUnknown>>(); }
  const SAFEARRAY* ArrayValue() const { return std::get_if<SAFEARRAY>(&value_); }

  /// The value as text whatever its type; an object or array raises DISP_E_TYPEMISMATCH.
  Text ToText() const;

  bool operator==(const Variant&) const = default;

 private:
  using Value = std::variant<std::monostate, std::int64_t, double, Text, ComPtr<IUnknown>, SAFEARRAY>;
  Variant(VarType type, Value value) : type_(type), value_(std::move(value)) {}

  template <typename T>
  T Held() const {
    const T* value = std::get_if<T>(&value_);
    return value ? *value : T();
  }

  VarType type_ = VT_EMPTY;
  Value value_;
};
