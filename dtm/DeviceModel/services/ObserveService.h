#pragma once

#include <vector>

#include "dtm/DeviceModel/parameters/ValueTypes.h"

class CParameters;
class IUIManager;

/// The parameters whose values the observe control may trace. For the frame's thread only.
class CObserveService {
 public:
  CObserveService(const CParameters& parameters, IUIManager& controls) : parameters_(parameters), controls_(controls) {}

  // The open controls are told of every change of the list.

  void AddObservedParameter(ParameterId id);
  void RemoveObservedParameter(ParameterId id);

  /// The list as an "ObserveUIParams" document, without the parameters that the online store lacks. A failure is logged
  /// and gives the empty text.
  Text GetObserveParameters() const;

 private:
  const CParameters& parameters_;
  IUIManager& controls_;
  std::vector<ParameterId> observed_;
};
