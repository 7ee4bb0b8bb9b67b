#pragma once

#include <atomic>

#include "dtm/DeviceModel/parameters/ParameterBase.h"
#include "interfaces/DtmInterfaces.h"

/// What controls show of a value besides the value itself.
struct CParameterState {
  bool available = true;
  bool modified = false;
  bool invalid = false;
  Text invalidText = {};
};

/// Describes parameters to the controls that show them. Any thread may ask.
class CParameterDescriptionBuilder {
 public:
  /// The "ControlData" element of a parameter; it is "<ControlData />" for an unknown id, and for a parameter that
  /// cannot be described, which is logged.
  Text GetParameterDescription(const CVirtualMemory& store, ParameterId id, bool enabled = true) const;
  static ParameterDescriptionKind GetDescriptionKind(const CParameterBase& parameter);

  CParameterState EvaluateParameterState(const CParameterBase& parameter) const;

  /// A value that the device sent more seconds ago counts as not available, like one that it never sent.
  void SetMaximumValueAge(std::uint32_t seconds) { maximumValueAge_ = seconds; }

 private:
  Text Describe(const CParameterBase& parameter, bool enabled) const;

  std::atomic<std::uint32_t> maximumValueAge_ = 10;
};
