/*
 * Hands out one descriptor per parameter id and keeps it for the life of the factory. The first
 * request creates it from the kind and text that the DTM returns. Later ones refresh the kept
 * object, so pointers given out earlier stay valid and show the new data.
 */
#include "ui/framework/controls/descriptors/ParameterDescriptionFactory.h"

#include "ui/framework/controls/descriptors/EnumParameterDescriptor.h"
#include "ui/framework/controls/descriptors/NumericParameterDescriptor.h"
#include "ui/framework/controls/descriptors/OtherParameterDescriptors.h"

IParameterDescription* CParameterDescriptionFactory::GetParameterDescription(std::int32_t application,
                                                                             std::uint32_t parameterId) {
  const auto known = descriptors_.find(parameterId);
  if (known == descriptors_.end()) {
    // The descriptor is created before the map changes, so a call that raises leaves no entry and
    // the next request tries again. One just created needs no Refresh.
    return descriptors_.emplace(parameterId, CreateDescriptor(application, parameterId)).first->second.get();
  }
  if (known->second) known->second->Refresh(application);
  return known->second.get();
}

std::unique_ptr<IParameterDescription> CParameterDescriptionFactory::CreateDescriptor(std::int32_t application,
                                                                                      std::uint32_t parameterId) const {
  std::int32_t kind = kNoDescription;
  Text data;
  // A failed call raises here, before it could pass for a parameter without a description. The
  // cast keeps the bits: id 4294967295 goes out as -1.
  CheckResult(access_->GetParameterDescription(application, static_cast<std::int32_t>(parameterId), &kind, &data));
  IParameterAccess* const access = access_.Get();
  switch (kind) {
    case kNumericDescription:
      return std::make_unique<CNumericParameterDescriptor>(application, parameterId, access, data);
    case kStringDescription:
      return std::make_unique<CStringParameterDescriptor>(application, parameterId, access, data);
    case kEnumDescription:
      return std::make_unique<CEnumParameterDescriptor>(application, parameterId, access, data);
    case kBitEnumDescription:
      return std::make_unique<CBitEnumParameterDescriptor>(application, parameterId, access, data);
    case kTimeDescription:
      return CreateDateOrTimeDescriptor(application, parameterId, access, data);
    case kValueArrayDescription:
      return std::make_unique<CFFValueArrayParameterDescriptor>(application, parameterId, access, data);
    default:
      return nullptr;
  }
}
