/*
 * Rates the simulated plant's values and writes the outcome into the same dictionary that holds
 * the values and their limits. LivingPlant shifts the values, RecordDevices draws a segment's
 * extremes from its field devices, and Rate then derives alarms, statuses and summaries; the order
 * matters because each step reads what the one before has stored. ActOnWrite carries out the
 * resets that a write asks for and leaves their effect on alarms to the next Rate. Stored alarms
 * are state too, since hysteresis depends on them.
 */
#include "frame/Diagnosis.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

#include "frame/Device.h"

namespace StandIn {

namespace {

constexpr int kSegments = 8;

/// The alarm bits, which also stand for the limits that raise them.
enum Limit : std::uint32_t { kNoLimit = 0, kHiHi = 0x10, kHi = 0x20, kLo = 0x40, kLoLo = 0x80 };

/// A measured value at its place in a block. Its limits follow it in this order, then its alarms and its status.
struct Measurement {
  std::uint32_t place;
  std::array<Limit, 4> limits;

  // Entries that a shorter list leaves out are kNoLimit. They have to come last, since the loops
  // over the limits stop after this many.
  std::uint32_t LimitCount() const { return 4 - static_cast<std::uint32_t>(std::ranges::count(limits, kNoLimit)); }
  // The count at 17 has two limits, at 18 and 19, so its alarms are at 20 and its status at 21;
  // the voltage follows at 22.
  std::uint32_t AlarmsPlace() const { return place + LimitCount() + 1; }
  std::uint32_t StatusPlace() const { return AlarmsPlace() + 1; }
};

// Places in the device's block.
constexpr Measurement kSupplies[] = {{14, {kHiHi, kHi, kLo, kLoLo}}, {21, {kHiHi, kHi, kLo, kLoLo}}};
constexpr std::uint32_t kResetSupplyLimits = 29, kHysteresis = 30, kDeviceStatus = 34, kFirstSummary = 35;

// Places in a segment's block.
constexpr Measurement kCount{17, {kHi, kLo}}, kVoltage{22, {kHi, kHiHi, kLo, kLoLo}}, kCurrent{29, {kHi, kHiHi}},
    kWeakest{34, {kLo, kLoLo}}, kStrongest{39, {kHi, kHiHi}}, kNoise{44, {kHi, kHiHi}}, kJitter{49, {kHi, kHiHi}};
constexpr std::uint32_t kTag = 2, kIsMonitored = 14, kResetRecords = 15, kResetLimits = 16, kSegmentStatus = 56,
                        kConditionerMode = 58, kConditionerStatus = 63, kFirstDevice = 64, kDevicesStatus = 96;

constexpr int kAllLimits = 1;
// A reset choice of 4 matches two rows, those of the weakest and the strongest signal; 1 matches
// every row.
constexpr struct {
  Measurement measurement;
  int resetBy;  ///< besides kAllLimits
  bool needsDevices;
} kSegmentMeasurements[] = {{kCount, kAllLimits, false}, {kVoltage, 2, false},  {kCurrent, 3, false},
                            {kWeakest, 4, true},         {kStrongest, 4, true}, {kNoise, 5, false},
                            {kJitter, 6, true}};

/// The members of a field device's record.
enum Member : std::uint32_t {
  kDeviceJitter = 2,
  kHighestJitter,
  kJitterStatus,
  kSignal,
  kLowestSignal,
  kHighestSignal,
  kSignalStatus,
  kIsLive,
  kRecordStatus
};

/// The objects of a block as numbers. All that it measures in four bytes is real.
class Block {
 public:
  Block(ObjectDictionary& vfd, std::uint32_t index) : vfd(vfd), index(index) {}

  // Joins the bytes with the highest first: 01 2C gives 300. Four bytes are taken as a real number
  // instead, so an integer of that size must not be read through this.
  double Get(std::uint32_t place, std::uint32_t member = 0) const {
    const Bytes bytes = vfd.Read(index + place, member);
    std::uint32_t number = 0;
    for (const std::uint8_t byte : bytes) number = number << 8 | byte;
    return bytes.size() == 4 ? static_cast<double>(std::bit_cast<float>(number)) : number;
  }
  // Reads the present value first, for its size decides the encoding. Anything but four bytes is
  // rounded and kept from going below zero: 2.6 is stored as 3, and -1 as 0.
  void Put(std::uint32_t place, std::uint32_t member, double value) const {
    const int size = static_cast<int>(vfd.Read(index + place, member).size());
    const Bytes bytes = size == 4 ? Wire::Real(static_cast<float>(value))
                                  : Wire::Number(size, std::max<std::int64_t>(0, std::llround(value)));
    member == 0 ? vfd.Set(index + place, bytes) : vfd.Update(index + place, member, bytes);
  }
  void Put(std::uint32_t place, double value) const { Put(place, 0, value); }

  /// The places of the records of a segment's live field devices.
  std::vector<std::uint32_t> Devices() const {
    std::vector<std::uint32_t> places;
    for (std::uint32_t place = kFirstDevice; place < kDevicesStatus; ++place) {
      if (Get(place, kIsLive) != 0) places.push_back(place);
    }
    return places;
  }

  ObjectDictionary& vfd;
  const std::uint32_t index;
};

// ------------------------------------------------------------------------------------------------------------- resets

void ResetLimits(const Block& block, const Measurement& measurement) {
  // Built at the first reset and not written to, it keeps the limits as a new device has them, at
  // the same indexes.
  static const Device factory;
  for (std::uint32_t i = 1; i <= measurement.LimitCount(); ++i) {
    const std::uint32_t index = block.index + measurement.place + i;
    block.vfd.Set(index, factory.blocks.Read(index));
  }
}

// Starts the records afresh from the present values. The segment's jitter becomes the greatest
// present one, or 0 without live devices.
void ResetRecords(const Block& segment) {
  double jitter = 0;
  for (const std::uint32_t device : segment.Devices()) {
    segment.Put(device, kLowestSignal, segment.Get(device, kSignal));
    segment.Put(device, kHighestSignal, segment.Get(device, kSignal));
    segment.Put(device, kHighestJitter, segment.Get(device, kDeviceJitter));
    jitter = std::max(jitter, segment.Get(device, kDeviceJitter));
  }
  segment.Put(kJitter.place, jitter);
}

// ------------------------------------------------------------------------------------------------------------ ratings

/// The limits that a value violates. One that is raised already ends only when the value is inside by that share of it.
std::uint32_t FindAlarms(const Block& block, const Measurement& measurement, double value, std::uint32_t raised = 0,
                         double hysteresis = 0) {
  // With a high limit of 30 and a hysteresis of 0.02, a new alarm needs more than 30, and a raised
  // one lasts until the value is 29.4 or less. A value equal to the limit raises nothing new.
  std::uint32_t alarms = 0;
  for (std::uint32_t i = 0; i < measurement.LimitCount(); ++i) {
    const Limit kind = measurement.limits[i];
    const double limit = block.Get(measurement.place + 1 + i);
    const double margin = raised & kind ? limit * hysteresis : 0;
    if (kind == kHi || kind == kHiHi ? value > limit - margin : value < limit + margin) alarms |= kind;
  }
  return alarms;
}

Status StatusOf(std::uint32_t alarms) {
  return alarms & (kHiHi | kLoLo) ? kOutOfSpecification : alarms ? kMaintenanceRequired : kGood;
}

Status Enter(const Block& block, const Measurement& measurement, std::uint32_t alarms, Status status) {
  block.vfd.Set(block.index + measurement.AlarmsPlace(), Wire::Bits(1, alarms));
  block.Put(measurement.StatusPlace(), status);
  return status;
}

// Reads the alarms of the last rating before Enter replaces them, because they decide which limits
// get a margin. The hysteresis is a percentage in the device's block and holds for the segments
// too: 2 there becomes 0.02 here.
Status RateValue(const Block& block, const Measurement& measurement) {
  // Turning the bits round for the wire is its own inverse.
  const std::uint32_t raised = Wire::Bits(1, static_cast<std::uint32_t>(block.Get(measurement.AlarmsPlace())))[0];
  // Devices are counted, so their number does not flutter.
  const double hysteresis = block.index != kDeviceBlock && measurement.place == kCount.place
                                ? 0
                                : Block(block.vfd, kDeviceBlock).Get(kHysteresis) / 100;
  const std::uint32_t alarms = FindAlarms(block, measurement, block.Get(measurement.place), raised, hysteresis);
  return Enter(block, measurement, alarms, StatusOf(alarms));
}

// Holds one signal against both the low limits of the weakest and the high limits of the
// strongest, so all devices share their segment's limits. No hysteresis applies: a device's status
// changes as soon as a limit is crossed.
Status RateDevice(const Block& segment, std::uint32_t device, bool isMonitored) {
  const auto rate = [&](std::uint32_t alarms) { return isMonitored ? StatusOf(alarms) : kNotMonitored; };
  const double level = segment.Get(device, kSignal);
  const Status signal = rate(FindAlarms(segment, kWeakest, level) | FindAlarms(segment, kStrongest, level));
  const Status jitter = rate(FindAlarms(segment, kJitter, segment.Get(device, kDeviceJitter)));
  segment.Put(device, kSignalStatus, signal);
  segment.Put(device, kJitterStatus, jitter);
  segment.Put(device, kRecordStatus, std::max(signal, jitter));
  return std::max(signal, jitter);
}

void RateSegment(ObjectDictionary& blocks, int number) {
  const Block segment(blocks, SegmentBlock(number));
  const bool isMonitored = segment.Get(kIsMonitored) != 0;
  const Status unrated = isMonitored ? kNotRated : kNotMonitored;
  const std::vector<std::uint32_t> devices = segment.Devices();

  // The results are maxima, so they rest on the numeric order of Status; the start value stays
  // when nothing rated exceeds it.
  Status physicalLayer = unrated, fieldDevices = unrated;
  for (const auto& [measurement, resetBy, needsDevices] : kSegmentMeasurements) {
    // A value that is not rated has its alarms cleared, so old ones cannot lend it a margin when
    // rating resumes.
    const bool isRated = isMonitored && !(needsDevices && devices.empty());
    const Status status = isRated ? RateValue(segment, measurement) : Enter(segment, measurement, 0, unrated);
    physicalLayer = std::max(physicalLayer, status);
  }
  for (const std::uint32_t device : devices) {
    fieldDevices = std::max(fieldDevices, RateDevice(segment, device, isMonitored));
  }
  const Status conditioners = isMonitored && segment.Get(kConditionerMode) != 0 ? kGood : unrated;
  segment.Put(kSegmentStatus, physicalLayer);
  segment.Put(kDevicesStatus, fieldDevices);
  segment.Put(kConditionerStatus, conditioners);

  // The tag's bytes come first, then one byte for each status in this fixed order. Segment 1 has
  // its summary at place 35, segment 8 at 42.
  Bytes summary = blocks.Read(segment.index + kTag);
  for (const Status status : {conditioners, physicalLayer, fieldDevices}) summary.push_back(status);
  blocks.Set(kDeviceBlock + kFirstSummary + static_cast<std::uint32_t>(number - 1), summary);
}

/// Keeps the field devices' records, and what the segment says of them all.
void RecordDevices(const Block& segment) {
  const std::vector<std::uint32_t> devices = segment.Devices();
  // Without live devices the segment keeps its last values, and the infinite start below is not
  // stored.
  if (devices.empty()) return;
  double weakest = INFINITY, strongest = 0, jitter = 0;
  for (const std::uint32_t device : devices) {
    const auto get = [&](Member member) { return segment.Get(device, member); };
    segment.Put(device, kLowestSignal, std::min(get(kLowestSignal), get(kSignal)));
    segment.Put(device, kHighestSignal, std::max(get(kHighestSignal), get(kSignal)));
    segment.Put(device, kHighestJitter, std::max(get(kHighestJitter), get(kDeviceJitter)));
    weakest = std::min(weakest, get(kSignal));
    strongest = std::max(strongest, get(kSignal));
    // Takes the record just updated, so the segment shows the highest jitter since the last reset,
    // while the two signals are only the present extremes.
    jitter = std::max(jitter, get(kHighestJitter));
  }
  segment.Put(kWeakest.place, weakest);
  segment.Put(kStrongest.place, strongest);
  segment.Put(kJitter.place, jitter);
}

}  // namespace

// Expects the write to be in the dictionary already, as the choice is read from there. An index
// splits into block and place by hundreds, 2116 into 2100 and 16, so blocks have to start at
// multiples of 100.
void ActOnWrite(ObjectDictionary& blocks, std::uint32_t index) {
  const Block block(blocks, index / 100 * 100);
  const std::uint32_t place = index % 100;
  const bool isSegment = block.index >= SegmentBlock(1) && block.index <= SegmentBlock(kSegments);
  const bool isReset = isSegment ? place == kResetRecords || place == kResetLimits
                                 : block.index == kDeviceBlock && place == kResetSupplyLimits;
  if (!isReset) return;
  const int choice = static_cast<int>(block.Get(place));
  if (!isSegment) {
    if (choice == 1 || choice == 3) ResetLimits(block, kSupplies[0]);
    if (choice == 2 || choice == 3) ResetLimits(block, kSupplies[1]);
  } else if (place == kResetRecords) {
    if (choice == 1) ResetRecords(block);
  } else {
    for (const auto& [measurement, resetBy, needsDevices] : kSegmentMeasurements) {
      if (choice == kAllLimits || choice == resetBy) ResetLimits(block, measurement);
    }
  }
  // An unknown choice resets nothing, but the object returns to 0 all the same.
  block.Put(place, 0);
}

void Rate(ObjectDictionary& blocks) {
  for (int number = 1; number <= kSegments; ++number) RateSegment(blocks, number);
  const Block device(blocks, kDeviceBlock);
  // The greater status of the two supplies; the segments do not count.
  device.Put(kDeviceStatus, std::max(RateValue(device, kSupplies[0]), RateValue(device, kSupplies[1])));
}

LivingPlant::LivingPlant(ObjectDictionary& blocks) : blocks_(blocks) {
  // A spur with a corroded contact: just below the factory's limit for the signal.
  const Block ill(blocks, SegmentBlock(kWeakSegment));
  // Set before the middles are taken below, so that the values wander about these. Devices count
  // from 1, hence the one taken off.
  ill.Put(kFirstDevice + kWeakDevice - 1, kSignal, 212);
  ill.Put(kFirstDevice + kWeakDevice - 1, kDeviceJitter, 2.3);

  const auto wander = [&](const Block& block, std::uint32_t place, std::uint32_t member, double reach) {
    const double middle = block.Get(place, member);
    // A value of 0 is left out and so stays 0.
    if (middle != 0) values_.push_back({block.index + place, member, middle, reach});
  };
  for (const Measurement& supply : kSupplies) wander({blocks, kDeviceBlock}, supply.place, 0, 0.3);
  for (int number = 1; number <= kSegments; ++number) {
    const Block segment(blocks, SegmentBlock(number));
    wander(segment, kVoltage.place, 0, 0.3);
    wander(segment, kCurrent.place, 0, 6);
    wander(segment, kNoise.place, 0, 6);
    for (const std::uint32_t device : segment.Devices()) {
      wander(segment, device, kSignal, 14);
      wander(segment, device, kDeviceJitter, 0.2);
    }
  }
  // The dictionary holds rated values as soon as the plant is made.
  Measure();
}

void LivingPlant::Measure() {
  std::uniform_real_distribution<double> step(-0.3, 0.3);
  for (Wandering& value : values_) {
    // Each step draws the offset back by a twentieth before adding chance, and the bounds of 1
    // keep a value within its reach: 212 with a reach of 14 stays between 198 and 226.
    value.offset = std::clamp(0.95 * value.offset + step(random_), -1.0, 1.0);
    Block(blocks_, value.index).Put(0, value.member, value.middle + value.offset * value.reach);
  }
  for (int number = 1; number <= kSegments; ++number) RecordDevices({blocks_, SegmentBlock(number)});
  Rate(blocks_);
}

}  // namespace StandIn
