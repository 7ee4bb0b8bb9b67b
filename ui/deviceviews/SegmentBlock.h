#pragma once

#include <cstdint>

/// The ids of a segment's parameters begin with the code of its block. Segments count from 1.
namespace SegmentBlock {

constexpr int kCount = 8;

constexpr bool Exists(int segment) { return segment >= 1 && segment <= kCount; }
/// Block 3, between those of the first two segments, is the resource block.
constexpr std::uint32_t Base(int segment) { return static_cast<std::uint32_t>(segment == 1 ? 2 : segment + 2) << 24; }

}  // namespace SegmentBlock
