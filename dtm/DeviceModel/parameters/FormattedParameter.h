#pragma once

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"

/// A parameter of several bytes that the user reads and types in a form of its own.
class CFormattedParameter : public CPrimitiveParameter {
 public:
  Text GetEngineeringValue() const final;
  /// The text that already shows writes nothing, so that what it does not tell of the value stays.
  bool SetFromEngineeringValue(const Text& text, Text& message) final;

 protected:
  CFormattedParameter(ParameterId id, Text name, CVirtualMemory& store, EValueType type, std::size_t size);

 private:
  std::vector<std::uint8_t> ReadBytes() const;

  virtual Text ToText(std::span<const std::uint8_t> bytes) const = 0;
  /// Changes a copy of the current bytes as the text says. False, with a message for the user, when it is refused.
  virtual bool FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const = 0;
};
