#pragma once

#include "ui/framework/controls/descriptors/ParameterDescriptor.h"

/// A number with the limits of its range.
class CNumericParameterDescriptor final : public CParameterDescriptor {
 public:
  CNumericParameterDescriptor(std::int32_t application, std::uint32_t parameterId, IParameterAccess* access,
                              const Text& controlData);

  /// As the DTM wrote them, padding included; empty when it gave none.
  const Text& GetMin() const { return min_; }
  const Text& GetMax() const { return max_; }

 private:
  void Read(const XmlNode& data) override;

  Text min_, max_;
};
