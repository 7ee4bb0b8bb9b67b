#pragma once

#include "dtm/DeviceModel/parameters/FFValueArray.h"

class ICommonServices;

/// Adds parameters to a store. Stores that hold the same parameters are filled by one factory each, with the same
/// descriptions, which the twins then share.
class CParameterFactory {
 public:
  /// With services, the names that are unique in the device are entered in the name lookup: one of the stores does it.
  CParameterFactory(CVirtualMemory& store, ICommonServices* services) : store_(store), services_(services) {}

  /// The parameter holds its default value. Only texts have a length, see CStringParameter. For a value type that no
  /// parameter can have the result is null and nothing is added.
  CPrimitiveParameter* Create(ParameterId id, const Text& name, EValueType type, std::uint32_t length = 0,
                              std::shared_ptr<CParameterOptions> options = {}) const;
  /// The parameter that describes an element must be in the store.
  CFFValueArray& CreateValueArray(ParameterId id, const Text& name, ParameterId elementId, std::uint16_t elementCount,
                                  std::shared_ptr<CParameterOptions> options = {}) const;

 private:
  template <class Parameter>
  Parameter& Add(std::unique_ptr<Parameter> parameter, std::shared_ptr<CParameterOptions> options) const;

  CVirtualMemory& store_;
  ICommonServices* services_;
};
