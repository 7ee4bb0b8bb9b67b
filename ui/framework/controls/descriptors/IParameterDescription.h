#pragma once

#include <cstdint>

#include "platform/text/Text.h"

/// What the DTM last said of one parameter.
class IParameterDescription {
 public:
  virtual ~IParameterDescription() = default;
  virtual const Text& GetLabel() const = 0;
  virtual const Text& GetTooltip() const = 0;
  /// As the DTM shows it.
  virtual const Text& GetValue() const = 0;
  virtual const Text& GetUnit() const = 0;
  virtual const Text& GetName() const = 0;
  /// The code of the device model; 0 for an unknown type.
  virtual std::int32_t GetValueType() const = 0;
  virtual bool IsModified() const = 0;
  /// False while the value is not known to be the device's.
  virtual bool IsAvailable() const = 0;
  /// Asks the DTM again.
  virtual void Refresh(std::int32_t application) = 0;
};

class IDirectParameterAccess {
 public:
  virtual ~IDirectParameterAccess() = default;
  /// Freshly read, and the same object each time, which lives as long as this; null for a parameter without one.
  virtual IParameterDescription* GetParameterDescription(std::int32_t application, std::uint32_t parameterId) = 0;
};
