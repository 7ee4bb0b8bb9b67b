#pragma once

#include <cstdint>

/// The ids of a segment's parameters begin with the code of its block. Segments count from 1.
namespace SegmentBlock {

constexpr int kCount = 8;

constexpr bool Exists(int segment) { return segment >= 1 && segment <= kCount; }
/// Block 3, between those of the first two segments, is the resource block.
constexpr std::uint32_t Base(int segment) { return static_cast<std::uint32_t>(segment == 1 ? 2 : segment + 2) << 24; }

/// Of a parameter's id from that base, under the name that the device gives the parameter.
enum Offset : std::uint32_t {
  RESET_MIN_MAX = 0x12C000,
  RESET_SEG_LIMITS = 0x12D000,
  NUM_FD = 0x12E000,
  NUM_FD_LIM_HI = 0x12F000,
  NUM_FD_LIM_LO = 0x130000,
  OUT_VOLTAGE = 0x133000,
  OUT_VOLTAGE_LIM_HI = 0x134000,
  OUT_VOLTAGE_LIM_HIHI = 0x135000,
  OUT_VOLTAGE_LIM_LO = 0x136000,
  OUT_VOLTAGE_LIM_LOLO = 0x137000,
  OUT_CURRENT = 0x13A000,
  OUT_CURRENT_LIM_HI = 0x13B000,
  OUT_CURRENT_LIM_HIHI = 0x13C000,
  SIG_LEV_MIN = 0x13F000,
  SIG_LEV_MIN_LIM_LO = 0x140000,
  SIG_LEV_MIN_LIM_LOLO = 0x141000,
  SIG_LEV_MAX = 0x144000,
  SIG_LEV_MAX_LIM_HI = 0x145000,
  SIG_LEV_MAX_LIM_HIHI = 0x146000,
  NOISE = 0x149000,
  NOISE_LIM_HI = 0x14A000,
  NOISE_LIM_HIHI = 0x14B000,
  JITTER_PEAK = 0x14E000,
  JITTER_PEAK_LIM_HI = 0x14F000,
  JITTER_PEAK_LIM_HIHI = 0x150000,
  DEV_DIAG_1 = 0x15D000,

  // The members of a field device's record, from the id of that.
  FD_ADDRESS = 0x16,
  FD_JITTER_AKT = 0x17,
  FD_JITTER_MAX = 0x18,
  FD_JITTER_STATUS = 0x19,
  FD_SIGLEV_AKT = 0x1A,
  FD_SIGLEV_MIN = 0x1B,
  FD_SIGLEV_MAX = 0x1C,
  FD_LIVE = 0x1E,
  FD_STATUS = 0x1F,
};

}  // namespace SegmentBlock
