/*
 * Gives each parameter its description, a common default record until one is set or edited.
 */
#include "dtm/DeviceModel/parameters/ParameterBase.h"

CParameterBase::CParameterBase(ParameterId id, Text name, CVirtualMemory& store)
    : store_(store), name_(std::move(name)), id_(id) {}

const CParameterOptions& CParameterBase::GetOptions() const {
  static const CParameterOptions kDefaults;
  return options_ ? *options_ : kDefaults;
}

CParameterOptions& CParameterBase::EditOptions() {
  // A shared record is copied first; a reference from an earlier GetOptions does not follow the
  // edit.
  if (!options_ || options_.use_count() > 1) options_ = std::make_shared<CParameterOptions>(GetOptions());
  return *options_;
}
