#pragma once

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"

/// What enumerations and bit enumerations share: an unsigned number with texts for its possible values. The user gives
/// and reads it in decimal.
class CEnumParameterBase : public CPrimitiveParameter {
 public:
  CEnumParameterBase(ParameterId id, Text name, CVirtualMemory& store, EValueType type);

  bool SetFromEngineeringValue(const Text& text, Text& message) override;

  /// The text keys of the first possible value, or bit mask, that equals the whole number; else "UNKNOWN_VALUE".
  Text GetValueDescription(std::uint32_t value) const;
  Text GetValueHelp(std::uint32_t value) const;

 protected:
  virtual bool Accepts(std::uint32_t value) const = 0;
  const CPossibleEnumValue* FindValue(std::uint32_t value) const;
};

/// An enumeration of 1 to 4 bytes, EEnum8 to EEnum32. The user can choose possible values only.
class CEnumParameter final : public CEnumParameterBase {
 public:
  using CEnumParameterBase::CEnumParameterBase;

  void ApplyDefaultValue() override;
  Text GetCurrentValueDescription() const;
  /// The position of the current value among the possible ones; 0 when it is none of them.
  std::size_t GetCurrentValueIndex() const;

 private:
  bool Accepts(std::uint32_t value) const override { return FindValue(value) != nullptr; }
};

/// A set of flags of 1 to 4 bytes, EBitEnum8 to EBitEnum32. Its possible values are bit masks.
class CBitEnumParameter final : public CEnumParameterBase {
 public:
  using CEnumParameterBase::CEnumParameterBase;

  void ApplyDefaultValue() override;

 private:
  bool Accepts(std::uint32_t) const override { return true; }
};
