#pragma once

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"

/// A number: one of the types from EUInt8 to EUInt32, EInt8 to EInt32, EFloat and EDouble.
class CNumericParameter final : public CPrimitiveParameter {
 public:
  CNumericParameter(ParameterId id, Text name, CVirtualMemory& store, EValueType type);

  Text GetEngineeringValue() const override;
  /// A number that the type can hold is stored even when no range allows it; the result is false then all the same.
  bool SetFromEngineeringValue(const Text& text, Text& message) override;
  void ApplyDefaultValue() override;
  /// Also false after a text that was no number, until another one is taken, the device sends the value or edits end.
  bool CheckValidity(Text& message) const override;

  /// Whether a raw value lies in one of the ranges.
  bool IsInRange(double raw) const;
  /// Whether the only range is the type's own.
  bool HasTypeRange() const;

  /// The bounds of a range in engineering units; where it is open or missing, the type's limits.
  Text GetMinimumText(std::size_t range = 0) const { return GetBoundText(range, false); }
  Text GetMaximumText(std::size_t range = 0) const { return GetBoundText(range, true); }

  /// The template of the display format: the parameter's own, else the value type's.
  Text GetDisplayFormat() const;

 private:
  bool SetEngineeringValue(double value, Text& message);
  /// Comes from the device alone: nobody can be asked to enter another.
  bool IsMeasured() const { return GetParameterHandling() == ParameterHandlingRead; }
  Text FormatEngineeringValue(double value) const;
  Text GetBoundText(std::size_t range, bool upper) const;
  Text GetOutOfRangeText() const;
};
