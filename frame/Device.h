#pragma once

#include "frame/ObjectDictionary.h"

namespace StandIn {

/// A simulated VXM in a healthy plant: eight segments, six of them in use. It answers at every node address, and takes
/// that at which its VFDs are reached for its own.
struct Device {
  Device();

  /// The virtual field device of a tag; null when there is none.
  ObjectDictionary* FindVfd(std::u16string_view vfdTag);
  void SetAddress(std::uint8_t address);

  /// Its VFDs by their tags.
  static constexpr char16_t kManagementTag[] = u"MIB";
  static constexpr char16_t kBlocksTag[] = u"FBAP";

  const Text tag = u"VXM-01";
  const Text id = u"42524D0001-VXM-0000042017";

  ObjectDictionary management;
  ObjectDictionary blocks;
};

/// The objects of the ten blocks with their views.
void AddBlocks(ObjectDictionary& vfd);
/// The management information base, at the indexes that the capabilities file gives.
void AddManagement(ObjectDictionary& vfd, const Device& device);

}  // namespace StandIn
