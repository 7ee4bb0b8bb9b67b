#include "frame/Device.h"

namespace StandIn {

void AddManagement(ObjectDictionary& vfd, const Device& device) {
  using namespace Wire;
  constexpr std::int64_t kSince1972 = 32 * 1000 * std::int64_t{1'710'000'000 - 63'072'000};  // 2024-03-09
  const struct {
    std::uint32_t index;
    Bytes value;
  } objects[] = {
      // Agent of system management
      {258, U32(0xF83C0000)},  // services that it supports
      {259, U32(96'000)},      // T1, T2 and T3, in 1/32 milliseconds
      {260, U32(1'920'000)},
      {261, U32(480'000)},
      // Synchronization and scheduling
      {262, Time(kSince1972)},  // current time
      {263, U32(0)},            // difference of the local time
      {264, U8(5)},             // interval of clock synchronization, in seconds
      {265, Time(kSince1972)},  // time last received
      {266, U8(0x10)},          // primary publisher of the time
      {267, U8(0x10)},          // present publisher
      {269, U32(32'000)},       // duration of a macrocycle
      // Address assignment
      {270, Characters(32, device.id.ToUtf8())},
      {271, Characters(32, device.tag.ToUtf8())},
      {272, U8(0xFF)},  // operational after power-up
  };
  for (const auto& [index, value] : objects) vfd.Add(index, {value}, false);
}

}  // namespace StandIn
