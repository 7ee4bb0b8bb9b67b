#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "dtm/DeviceModel/IDeviceTables.h"
#include "dtm/DeviceModel/parameters/ParameterOptions.h"

/// A parameter as every store holds it.
struct DeviceParameter {
  ParameterId id;
  Text name;
  EValueType type;
  std::uint16_t length;                        ///< of a text
  std::shared_ptr<CParameterOptions> options;  ///< the same for all parameters of one row; never changed
};

/// An object of the device's dictionary, which one service reads or writes.
struct DeviceObject {
  std::uint16_t index;
  ParameterId id;  ///< that of the parameter, or of the record as a whole: no store has a parameter of that id
  Text name;       ///< without that of the block; empty for the one that describes the block
  /// The parameter, or the members in their order on the wire. Of a value array the parameter that describes its
  /// elements, then the array.
  std::vector<DeviceParameter> parameters;

  bool IsRecord() const { return parameters.back().id != id; }
  bool DescribesBlock() const { return name.empty(); }
  /// Throws for an unknown name.
  const DeviceParameter& GetMember(std::u16string_view name) const;
};

struct DeviceBlock {
  Text name;
  int segment;  ///< from 1 to 8; 0 for a block that belongs to none
  std::vector<DeviceObject> objects;
  std::unordered_map<std::u16string_view, std::size_t> positions;  ///< of the objects, by their names

  /// Throws for an unknown name.
  const DeviceObject& GetObject(std::u16string_view name) const;
};

/// The function blocks of the device, in the order of their values in a store's image. They are made at the first call,
/// for the whole module.
const std::vector<DeviceBlock>& GetDeviceBlocks();
/// Positions of the blocks that belong to no segment.
constexpr std::size_t kDeviceBlock = 0;
constexpr std::size_t kResourceBlock = 2;

/// The only kind of device that the DTM serves.
constexpr DeviceIdentity kDeviceIdentity = {
    .manufacturerId = 4346445, .deviceType = 1, .deviceRevision = 1, .ddRevision = 1};
