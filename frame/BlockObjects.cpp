#include <algorithm>
#include <sstream>
#include <string>

#include "frame/Device.h"
#include "frame/Diagnosis.h"

namespace StandIn {

namespace {

using namespace Wire;

/// Lays the objects of one block behind each other, from the block's own index on.
class Block {
 public:
  Block(ObjectDictionary& vfd, std::uint32_t index) : vfd_(vfd), first_(index), next_(index) {}

  /// What a host may only read.
  void Value(std::initializer_list<Bytes> members) { vfd_.Add(next_++, members, false); }
  void Value(const Bytes& value) { Value({value}); }
  /// What a host may also write.
  void Setting(std::initializer_list<Bytes> members) { vfd_.Add(next_++, members, true); }
  void Setting(const Bytes& value) { Setting({value}); }

  /// A measured value, its limits, its alarm bits and its status.
  void Measurement(const Bytes& value, std::initializer_list<Bytes> limits, Status status = kGood) {
    Value(value);
    for (const Bytes& limit : limits) Setting(limit);
    Value(Bits(1, 0));
    Value(U8(status));
  }

  /// The block's views, each as the objects that it shows: "1 5-6" are the first, fifth and sixth behind the block.
  void Views(std::uint32_t index, std::initializer_list<const char*> views) {
    for (const char* view : views) {
      std::vector<std::uint32_t> shown;
      std::istringstream ranges(view);
      for (std::uint32_t from; ranges >> from;) {
        std::uint32_t to = from;
        if (ranges.peek() == '-') ranges.ignore() >> to;
        for (; from <= to; ++from) shown.push_back(first_ + from);
      }
      vfd_.AddView(index++, std::move(shown));
    }
  }

 private:
  ObjectDictionary& vfd_;
  const std::uint32_t first_;
  std::uint32_t next_;
};

struct BlockRecord {
  std::string tag;
  std::string description;
  int ddItem;
  int profile;
  int parameters;
  int viewsIndex;
  int numberOfView3;
};

void AddUpdateEvent(Block& block) { block.Setting({U8(0), U8(0), Time(0), U16(0), U16(0)}); }
/// Nothing to report: neither acknowledged nor unacknowledged. Newer alarms have a wider sub-code.
void AddAlarm(Block& block, int subCodeSize = 2) {
  block.Setting({U8(0), U8(0), Time(0), Number(subCodeSize, 0), U8(0)});
}

void AddHeader(Block& block, const BlockRecord& record) {
  block.Setting({Characters(32, record.tag), U32(0), U32(record.ddItem), U16(1), U16(record.profile),
                 U16(record.profile ? 1 : 0), U32(0), U32(0), U16(record.parameters), U16(0), U16(record.viewsIndex),
                 U8(record.numberOfView3), U8(1)});
  block.Value(U16(3));                                // ST_REV
  block.Setting(Characters(32, record.description));  // TAG_DESC
  block.Setting(U16(0));                              // STRATEGY
  block.Setting(U8(0));                               // ALERT_KEY
  const Bytes automatic = Bits(1, 0x08);
  block.Setting({automatic, automatic, Bits(1, 0x98), automatic});  // MODE_BLK; also permits manual, out of service
  block.Value(Bits(2, 0));                                          // BLOCK_ERR
}

void AddTransducerHeader(Block& block, const BlockRecord& record) {
  AddHeader(block, record);
  AddUpdateEvent(block);
  AddAlarm(block);
  block.Value(U16(0));             // TRANSDUCER_DIRECTORY
  block.Value(U16(0xFFFF));        // TRANSDUCER_TYPE: other
  block.Value(U8(0));              // XD_ERROR
  block.Value(U32(0));             // COLLECTION_DIRECTORY
  block.Value({U8(0x80), U8(0)});  // PRIMARY_VALUE_D: good
}

struct Segment {
  const char* description;
  int fieldDevices;  ///< none: the segment is switched off
  float voltage;
};
constexpr Segment kPlant[] = {
    {"Reactor 1", 12, 28.4F},
    {"Reactor 2", 9, 28.5F},
    {"Distillation column", 16, 28.1F},
    {"Tank farm", 6, 28.6F},
    {"Boiler house", 11, 28.3F},
    {"Cooling water", 4, 28.7F},
    {"", 0, 0},
    {"", 0, 0},
};

struct FieldDevice {
  int address = 248;  ///< that of a place without a device
  float jitter = 0, jitterPeak = 0;
  int signal = 0, lowestSignal = 0, highestSignal = 0;
  bool live = false;
};

/// The further out on the cable, the weaker the signal; the other differences are those of devices.
FieldDevice MakeFieldDevice(int segment, int number) {
  const int spread = (7 * number + 5 * segment) % 11;
  const int signal = 905 - 14 * number + 3 * spread;
  const float jitter = 0.3F + 0.1F * static_cast<float>(spread % 7);
  return {19 + number, jitter, jitter + 0.4F, signal, signal - 22, signal + 17, true};
}

void AddSegment(ObjectDictionary& vfd, int number) {
  const Segment& segment = kPlant[number - 1];
  const bool on = segment.fieldDevices > 0;
  const Status status = on ? kGood : kNotMonitored;
  FieldDevice devices[32];
  int current = 0, weakest = on ? 0xFFFF : 0, strongest = 0;
  float jitterPeak = 0;
  for (int i = 0; i < segment.fieldDevices; ++i) {
    const FieldDevice& device = devices[i] = MakeFieldDevice(number, i + 1);
    current += 17 + i % 4;
    weakest = std::min(weakest, device.signal);
    strongest = std::max(strongest, device.signal);
    jitterPeak = std::max(jitterPeak, device.jitterPeak);
  }

  const int views = 4000 + 20 * (number - 1);
  Block block(vfd, SegmentBlock(number));
  AddTransducerHeader(block, {"TB_SEG_" + std::to_string(number), segment.description, 0x00020300, 0, 96, views, 7});
  block.Setting(U8(on));                                                 // SEGMENT_ENABLE
  block.Setting(U8(0));                                                  // RESET_MIN_MAX
  block.Setting(U8(0));                                                  // RESET_SEG_LIMITS
  block.Measurement(U8(segment.fieldDevices), {U8(32), U8(0)}, status);  // NUM_FD: high, low
  block.Measurement(Real(segment.voltage), {Real(30.4F), Real(30.4F), Real(15), Real(15)}, status);  // OUT_VOLTAGE
  block.Measurement(U16(current), {U16(500), U16(500)}, status);                                     // OUT_CURRENT
  block.Measurement(U16(weakest), {U16(230), U16(230)}, status);                                     // SIG_LEV_MIN
  block.Measurement(U16(strongest), {U16(1200), U16(1200)}, status);                                 // SIG_LEV_MAX
  block.Measurement(U16(on ? 12 + 2 * number : 0), {U16(50), U16(50)}, status);                      // NOISE
  block.Measurement(Real(jitterPeak), {Real(3.2F), Real(3.2F)}, status);                             // JITTER_PEAK
  block.Value(Bits(1, on ? 0x88 : 0));    // OTHER_DIAG: powered, communicating
  block.Value(Bits(1, 0));                // UNBALANCE
  block.Value(U8(status));                // STATUS_SEGMENT
  block.Value(Bits(1, on ? 0x08 : 0));    // VUR_GENERAL: redundant pair
  block.Value(U8(on ? 2 : 0));            // VUR_MODE: redundant
  block.Setting(Characters(32, ""));      // VUR_COMMENT
  block.Setting(U8(0));                   // DIS_RED_WARN_VUR
  block.Value(Bits(1, 0));                // DEV_FAIL_VUR
  block.Value(Characters(32, ""));        // DIAG_MESSAGE_VUR
  block.Value(U8(status));                // STATUS_VUR
  for (const FieldDevice& d : devices) {  // DEV_DIAG_1 to 32
    const Status rating = d.live ? kGood : kNotRated;
    block.Value({U8(d.address), Real(d.jitter), Real(d.jitterPeak), U8(rating), U16(d.signal), U16(d.lowestSignal),
                 U16(d.highestSignal), U8(rating), U8(d.live), U8(rating)});
  }
  block.Value(U8(status));  // STATUS_FD
  block.Views(static_cast<std::uint32_t>(views),
              {"1 5-6 10-11 13 17 20-22 27-29 32-34 37-39 42-44 47-49 52-53 56-57 63 96",
               "1 10 14-16 18-19 23-26 30-31 35-36 40-41 45-46 50-51",
               "1 5-6 10-11 13 17 20-22 27-29 32-34 37-39 42-44 47-49 52-56 63", "1 57-58 60-62 64-67", "1 68-73",
               "1 74-79", "1 80-85", "1 86-91", "1 92-96", "1 3-4 10 59"});
}

void AddDeviceBlock(ObjectDictionary& vfd) {
  Block block(vfd, kDeviceBlock);
  AddTransducerHeader(block, {"TB_VXM", "Segment diagnostics", 0x00020200, 0, 42, 4160, 4});
  for (const float supply : {24.1F, 24.3F}) {  // SUPPLY_A, SUPPLY_B
    block.Measurement(Real(supply), {Real(30), Real(30), Real(19), Real(19)});
  }
  block.Value(U8(1));                      // RED_SUPPLY_ENABLE
  block.Setting(U8(0));                    // RESET_VXM_LIMITS
  block.Setting(U8(2));                    // GRENZWERT_HYSTERESE
  block.Value(U8(0));                      // DEV_FAILURE_VXM
  block.Value(Bits(4, 0));                 // DEV_FAILURE_DETAILS
  block.Value(Characters(32, ""));         // DIAG_MESSAGE_VXM
  block.Value(U8(kGood));                  // STATUS_VXM
  for (const Segment& segment : kPlant) {  // SEG_STATUS_1 to 8
    const Status status = segment.fieldDevices > 0 ? kGood : kNotMonitored;
    block.Value({Characters(32, segment.description), U8(status), U8(status), U8(status)});
  }
  block.Views(4160, {"1 5-6 10-11 13-14 19-21 26-28 30-34", "1 10 15-18 22-25 29",
                     "1 5-6 10-11 13-14 19-21 26-28 30-34", "1 35-37", "1 38-40", "1 41-42", "1 3-4 10"});
}

/// What is written on a unit: product, serial number, hardware and firmware revision.
void AddUnit(Block& block, const std::string& product, int serialNumber, const char* firmware) {
  const bool there = !product.empty();
  block.Value({Characters(24, product), Characters(16, there ? "00000" + std::to_string(serialNumber) : ""),
               Characters(1, there ? "B" : ""), Characters(8, there ? firmware : "")});
}

void AddResourceBlock(ObjectDictionary& vfd) {
  Block block(vfd, 400);
  AddHeader(block, {"RESOURCE_2", "Cabinet 7", 0x00020100, 0x0133, 88, 3000, 10});
  block.Value(U8(4));  // RS_STATE: online
  block.Setting({U8(0), U8(0), U16(0), U32(0), U8(0), U16(0), U32(0), Real(0), Characters(32, ""), Characters(32, ""),
                 Number(7, 0), Number(6, 0), Number(6, 0), Bits(2, 0), Time(0)});  // TEST_RW
  block.Value(Characters(32, ""));                                                 // DD_RESOURCE
  block.Value(U32(0x42524D));                                                      // MANUFAC_ID
  block.Value(U16(1));                                                             // DEV_TYPE
  block.Value(U8(1));                                                              // DEV_REV
  block.Value(U8(1));                                                              // DD_REV
  block.Setting({Bits(1, 0), Bits(1, 0)});                                         // GRANT_DENY
  block.Value(Bits(2, 0x0001));                                                    // HARD_TYPES: scalar inputs
  block.Setting(U8(1));                                                            // RESTART: run
  block.Value(Bits(2, 0x000A));                                                    // FEATURES: reports, soft write lock
  block.Setting(Bits(2, 0x0002));                                                  // FEATURE_SEL
  block.Value(Bits(2, 0x0001));                                                    // CYCLE_TYPE: scheduled
  block.Setting(Bits(2, 0x0001));                                                  // CYCLE_SEL
  block.Value(U32(3200));                                                          // MIN_CYCLE_T
  block.Value(U16(0));                                                             // MEMORY_SIZE
  block.Value(U32(0));                                                             // NV_CYCLE_T
  block.Value(Real(62.5F));                                                        // FREE_SPACE
  block.Value(Real(71));                                                           // FREE_TIME
  block.Setting(U32(640'000));                                                     // SHED_RCAS
  block.Setting(U32(640'000));                                                     // SHED_ROUT
  block.Value(U8(1));                                                              // FAULT_STATE: clear
  block.Setting(U8(1));                                                            // SET_FSTATE: off
  block.Setting(U8(1));                                                            // CLR_FSTATE: off
  block.Value(U8(3));                                                              // MAX_NOTIFY
  block.Setting(U8(3));                                                            // LIM_NOTIFY
  block.Setting(U32(640'000));                                                     // CONFIRM_TIME
  block.Setting(U8(1));                                                            // WRITE_LOCK: not locked
  AddUpdateEvent(block);
  AddAlarm(block);                                                  // BLOCK_ALM
  block.Setting({Bits(2, 0), Bits(2, 0), Bits(2, 0), Bits(2, 0)});  // ALARM_SUM
  block.Setting(Bits(2, 0));                                        // ACK_OPTION
  block.Setting(U8(0));                                             // WRITE_PRI
  AddAlarm(block);                                                  // WRITE_ALM
  block.Value(U16(6));                                              // ITK_VER
  block.Value(U16(1));                                              // FD_VER
  // Field diagnostics, each for failure, out of specification, maintenance and function check
  for (int i = 0; i < 4; ++i) block.Value(Bits(4, 0));  // FD_..._ACTIVE
  for (const std::uint32_t map : {0xF00000FFU, 0x0F000000U, 0x00FF0000U, 0x0000FF00U}) block.Setting(Bits(4, map));
  for (int i = 0; i < 4; ++i) block.Setting(Bits(4, 0));  // FD_..._MASK
  for (int i = 0; i < 4; ++i) AddAlarm(block, 4);         // FD_..._ALM
  for (int i = 0; i < 4; ++i) block.Setting(U8(0));       // FD_..._PRI
  block.Setting({Bits(4, 0), Bits(4, 0), U8(1)});         // FD_SIMULATE: disabled
  block.Value(U16(0));                                    // FD_RECOMMEN_ACT
  for (int i = 0; i < 3; ++i) block.Value(Bits(4, 0));    // FD_EXTENDED_ACTIVE_1 to 3
  AddUnit(block, "VXM-8", 42017, "1.04.02");              // DEVICE_DATA_VXM
  AddUnit(block, "VXM-CARRIER-8", 38111, "1.00");         // DEVICE_DATA_TR
  for (int i = 0; i < 16; ++i) {                          // DEVICE_DATA_VUR1 to 16, two for each segment
    AddUnit(block, kPlant[i / 2].fieldDevices > 0 ? "VXM-PS-28" : "", 51200 + i, "2.01.00");
  }
  block.Value(Characters(16, "H1 3.2.1"));  // FW_REV_H1INTERFACE
  block.Setting(Characters(32, ""));        // COMMENT
  block.Value(U8(1));                       // RED_VUR_SUPP
  block.Views(3000, {"1 5-7 25 28 37 43-46 64", "1 14 18 20 23-24 26-27 32-34", "1 5-7 25 28 37 43-46 63-68", "1 69-70",
                     "1 71-72", "1 73-74", "1 75-76", "1 77-78", "1 79-80", "1 81-82", "1 83-84", "1 85-88",
                     "1 3-4 10-13 15 17 19 21-22 31 38-39 41 47-54 59-62"});
}

}  // namespace

void AddBlocks(ObjectDictionary& vfd) {
  AddResourceBlock(vfd);
  AddDeviceBlock(vfd);
  for (int number = 1; number <= 8; ++number) AddSegment(vfd, number);
}

}  // namespace StandIn
