#pragma once

#include <cstdint>

/// The entries of the controls' navigation, and the dialogs that the controls themselves put into views of it, by the
/// ids under which both sides know them. Segments count from 1 to 8.
namespace MenuIds {

constexpr std::uint32_t kOverview = 0x220000;
constexpr std::uint32_t kDevice = 0x221000;
constexpr std::uint32_t kResourceBlock = 0xCCCC1;
constexpr std::uint32_t kResourceBlockOverview = 0x271000;
constexpr std::uint32_t kResourceDetailsDialogs[] = {0xCCCC2, 0xCCCC3};

constexpr std::uint32_t Segment(int segment) { return 0xEE0000 + segment; }
constexpr std::uint32_t PhysicalLayer(int segment) { return 0x230000 + 0x1000 * (segment - 1); }
constexpr std::uint32_t MeasuredValues(int segment) { return PhysicalLayer(segment) + 1; }
constexpr std::uint32_t Limits(int segment) { return PhysicalLayer(segment) + 2; }
constexpr std::uint32_t PowerConditioners(int segment) { return 0x240000 + 0x1000 * (segment - 1); }
constexpr std::uint32_t FieldDevices(int segment) { return 0xBBBB0 + segment; }
constexpr std::uint32_t SegmentLimitsDialog(int segment) { return 0xAAAA0 + segment; }

}  // namespace MenuIds
