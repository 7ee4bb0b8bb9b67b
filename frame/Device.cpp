/*
 * Fills a new device's two dictionaries and finds either by its exact tag.
 */
#include "frame/Device.h"

namespace StandIn {

Device::Device() {
  AddManagement(management, *this);
  AddBlocks(blocks);
}

ObjectDictionary* Device::FindVfd(std::u16string_view vfdTag) {
  if (vfdTag == kManagementTag) return &management;
  return vfdTag == kBlocksTag ? &blocks : nullptr;
}

}  // namespace StandIn
