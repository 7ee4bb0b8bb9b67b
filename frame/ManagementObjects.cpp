#include "frame/Device.h"

namespace StandIn {

namespace {

constexpr std::uint32_t kFirstObject = 256;
constexpr std::uint32_t kWireStatistics = 255;
constexpr std::uint32_t kDataLinkSettings = 306;
constexpr std::size_t kAddress = 4;  // among these settings

}  // namespace

void AddManagement(ObjectDictionary& vfd, const Device& device) {
  using namespace Wire;
  constexpr std::int64_t kSince1972 = 32 * 1000 * std::int64_t{1'710'000'000 - 63'072'000};  // 2024-03-09
  constexpr int kConnections = 8;

  std::uint32_t next = kFirstObject;
  const auto add = [&](std::initializer_list<Bytes> members) { vfd.Add(next++, members, false); };

  // Directories of system and of network management. The second one refers to the statistics of the channel.
  add({Bytes(42)});
  Bytes directory(42);
  directory[24] = kWireStatistics;
  add({directory});

  // Agent of system management
  add({U32(0xF83C0000)});  // services that it supports
  add({U32(96'000)});      // T1, T2 and T3, in 1/32 milliseconds
  add({U32(1'920'000)});
  add({U32(480'000)});
  // Synchronization and scheduling
  add({Time(kSince1972)});  // current time
  add({U32(0)});            // difference of the local time
  add({U8(5)});             // interval of clock synchronization, in seconds
  add({Time(kSince1972)});  // time last received
  add({U8(0x10)});          // primary publisher of the time
  add({U8(0x10)});          // present publisher
  add({U8(0)});
  add({U32(32'000)});  // duration of a macrocycle
  // Address assignment
  add({Characters(32, device.id.ToUtf8())});
  add({Characters(32, device.tag.ToUtf8())});
  add({U8(0xFF)});  // operational after power-up
  // VFDs
  add({U32(1), Characters(32, "MIB")});
  add({U32(2), Characters(32, "FBAP")});
  // Schedule of the function blocks: the device has none
  add({U16(1)});
  for (int i = 0; i < 2; ++i) add({U32(0), U16(0), U32(0)});

  // Communication stack: roles, addresses, delivery, version, functions, FMS services
  add({U32(0x04080000), U32(0), U16(8), U16(8), U8(0x98), U16(0x0105), U16(0x13), U8(0)});
  // Connections (VCRs): control, characteristics, then the settings, state and statistics of each. The first leads to
  // the management VFD, the last one sends alerts, the others lead to the blocks. A host uses the first two.
  add({U8(0)});
  add({U32(1), U16(kConnections), U16(1), U16(kConnections), U16(0), U8(0xFF), U16(0x0100), U16(kConnections)});
  const std::uint32_t firstConnection = next;
  for (int i = 0; i < kConnections; ++i) {
    const bool isSource = i == kConnections - 1;
    add({U16(isSource ? 0x4400 : 0x3200), U32(0xF8 + i), U32(0), U8(0x3B), U16(60'000), U16(60'000), U16(128), U8(0xFF),
         U16(0), U16(0), U32(0), U16(0), U32(0), U32(i == 0 ? 1 : 2), U8(0), U8(isSource ? 0 : 1),
         Bits(4, isSource ? 0x100000 : 0), Bits(4, isSource ? 0x040000 : 0x30C0)});
  }
  for (int i = 0; i < kConnections; ++i) {
    const bool isOpen = i < 2;
    add({U8(isOpen), U8(0), U8(isOpen), U8(0), U8(0), U8(isOpen), U32(isOpen ? 0x1020 + i : 0), U8(1), U8(1)});
  }
  for (std::uint32_t i = 0; i < kConnections; ++i) {
    add({U16(firstConnection + i), U8(0), U16(i == 0), U8(0), U16(0), U16(1200 - 100 * i), U16(1210 - 100 * i), U16(0),
         U16(0)});
  }

  // Data link layer: characteristics, settings and statistics
  add({U8(1), U8(0xFF), U8(2), U32(2), U32(0)});
  add({U16(8), U8(4), U8(5), U8(0), U16(0), U8(12), U8(4), U8(0), U8(0), U8(0)});
  add({U32(48'211), U32(1'902'334), U32(0), U32(2), U32(0)});
  // Link master: capabilities, settings, whether it is the primary one, live list, token hold times, class at power-up,
  // current and configured settings of the link, statistics, last values
  const auto addLinkSettings = [&](int slotTime) {
    add({U16(slotTime), U8(4), U8(5), U8(0x30), U16(0), U8(12), U8(0xBA), U8(0), U8(0), U8(0), U8(4)});
  };
  add({U16(0x0300)});
  add({U8(8), U16(86), U16(276), U16(4096), U16(276), U32(5000), U16(12), U16(2000)});
  add({U8(0)});
  Bytes liveList(64);
  liveList[2] = 0x88;
  add({liveList});
  const Bytes holdTimes(128, 1);
  add({holdTimes, holdTimes, holdTimes, holdTimes, holdTimes, holdTimes, holdTimes, holdTimes});
  add({U8(1)});
  addLinkSettings(8);
  addLinkSettings(10);
  add({U16(1)});
  add({U16(0x3400), Bytes(16), U16(0x3400), Bytes(16), U16(0), Bytes(16), U16(0), Bytes(16)});
  // Schedules of the link: active one, characteristics, descriptions of two schedules, and these
  add({U16(1)});
  add({U8(2), U8(1), U16(1), U16(next + 3), Time(kSince1972)});
  for (int i = 1; i <= 2; ++i) add({U16(i), U32(32'000), U16(1)});
  for (int i = 1; i <= 2; ++i) add({U16(i), U32(32'000)});
  // Physical layer: characteristics, states of the channels, settings
  add({U16(0x0100), U32(0x49000000), Bytes(12), U16(1), U8(1), U8(1)});
  add({U8(1), U8(0), U8(0), U8(0), U8(0), U8(0), U8(0), U8(0)});
  add({U8(0), U8(0), U8(1), U8(1), U8(1), U8(0x49), U8(1)});

  vfd.Add(kWireStatistics, {U8(1), U32(48'211), U32(1'902'334), U16(0), U16(0), U16(3)}, false);
  // How the dictionary describes itself: as 41 bytes of version 1, without types, variable lists and programs
  vfd.Add(0,
          {U8(41), U16(0), U8(0), U8(0), U8(0), U16(1), U32(0), U16(0), U32(0), U16(kFirstObject),
           U16(next - kFirstObject), Bytes(20)},
          false);
}

void Device::SetAddress(std::uint8_t address) {
  Bytes settings = management.Read(kDataLinkSettings);
  if (settings.size() <= kAddress) return;
  settings[kAddress] = address;
  management.Set(kDataLinkSettings, std::move(settings));
}

}  // namespace StandIn
