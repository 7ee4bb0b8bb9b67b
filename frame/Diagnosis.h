#pragma once

#include <random>

#include "frame/ObjectDictionary.h"

// What the simulated device does by itself with the objects of its blocks.

namespace StandIn {

/// How the device rates a value, a segment or itself; higher is worse.
enum Status { kNotRated, kNotMonitored, kGood, kMaintenanceRequired = 4, kOutOfSpecification };

constexpr std::uint32_t kDeviceBlock = 2800;
/// Segments count from 1 to 8.
constexpr std::uint32_t SegmentBlock(int number) { return static_cast<std::uint32_t>(1900 + 100 * number); }

/// Carries out the reset that a host has asked for by writing that object, if any. The object then reads 0 again.
void ActOnWrite(ObjectDictionary& blocks, std::uint32_t index);

/// Makes all alarms and status values follow the measured values and their limits.
void Rate(ObjectDictionary& blocks);

/// The plant behind the device: its values wander around those that it was found with, and one field device is weak.
class LivingPlant {
 public:
  static constexpr int kWeakSegment = 3, kWeakDevice = 6;

  explicit LivingPlant(ObjectDictionary& blocks);
  /// The device measures and rates everything once more.
  void Measure();

 private:
  struct Wandering {
    std::uint32_t index, member;
    double middle, reach;
    double offset = 0;  ///< from the middle, in reaches
  };

  ObjectDictionary& blocks_;
  std::vector<Wandering> values_;
  std::minstd_rand random_;
};

}  // namespace StandIn
