#pragma once

#include <span>

#include "dtm/DeviceModel/IDeviceTables.h"

class CCommunicationService;

/// Reads whole views of the device's blocks, which takes far fewer services than reading their parameters.
class CFFViewService {
 public:
  /// The communication must live longer.
  CFFViewService(CCommunicationService& communication, std::vector<DeviceView> views)
      : communication_(communication), views_(std::move(views)) {}

  /// Brings the values of a view to the selected store. Does nothing for an unknown name. False when the device refused
  /// one of its objects: the others are read all the same. What else goes wrong is thrown, and ends it there.
  bool ReadView(const Text& name);
  /// None for an unknown name.
  std::span<const CFFCommand> GetReads(const Text& name) const;

 private:
  CCommunicationService& communication_;
  const std::vector<DeviceView> views_;
};
