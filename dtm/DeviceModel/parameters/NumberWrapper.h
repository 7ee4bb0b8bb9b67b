#pragma once

#include "dtm/DeviceModel/parameters/ValueWrapper.h"

/// A value that is kept as one number: integers, real numbers, enumerations, bit enumerations and the boolean.
/// Whole types round half away from zero.
class CNumberWrapper final : public CValueWrapper {
 public:
  CNumberWrapper(ParameterId id, CVirtualMemory& store, EValueType type);

  bool IsNumeric() const override { return true; }
  std::int64_t GetInt64() const override;
  void SetInt64(std::int64_t value) override { SetDouble(static_cast<double>(value)); }
  double GetDouble() const override;
  /// Throws std::range_error, with a text for the user, for a number beyond the type.
  void SetDouble(double value) override;
  Text GetValueAsString() const override;

 private:
  std::uint64_t ReadBits() const;

  const ValueType& type_;
};

/// Tells the user which values are allowed.
Text FormatOutOfRangeText(double minimum, double maximum);
