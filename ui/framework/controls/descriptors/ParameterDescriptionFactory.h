#pragma once

#include <map>
#include <memory>

#include "interfaces/DtmInterfaces.h"
#include "ui/framework/controls/descriptors/IParameterDescription.h"

/// Keeps one descriptor for each parameter that was asked for. It saves the objects, not the calls: every request
/// gets the DTM's current control data, and raises the COM error when that call fails.
class CParameterDescriptionFactory final : public IDirectParameterAccess {
 public:
  explicit CParameterDescriptionFactory(ComPtr<IParameterAccess> access) : access_(std::move(access)) {}

  IParameterDescription* GetParameterDescription(std::int32_t application, std::uint32_t parameterId) override;

 private:
  std::unique_ptr<IParameterDescription> CreateDescriptor(std::int32_t application, std::uint32_t parameterId) const;

  const ComPtr<IParameterAccess> access_;
  /// Null for a parameter that has no description: it is not asked for again.
  std::map<std::uint32_t, std::unique_ptr<IParameterDescription>> descriptors_;
};
