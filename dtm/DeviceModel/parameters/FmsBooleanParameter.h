#pragma once

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"

/// A boolean in one byte: every value but 0 is true. It shows "true" or "false" and takes a number from 0 to 255.
class CFmsBooleanParameter final : public CPrimitiveParameter {
 public:
  CFmsBooleanParameter(ParameterId id, Text name, CVirtualMemory& store);

  Text GetEngineeringValue() const override;
  bool SetFromEngineeringValue(const Text& text, Text& message) override;
  void ApplyDefaultValue() override { GetValueWrapper().SetInt64(0); }
};
