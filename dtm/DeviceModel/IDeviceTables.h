#pragma once

#include <vector>

#include "dtm/DeviceModel/commands/FFCommand.h"

class CCommandAssembler;
class CCommandSelector;
class CMenuBuilder;
class COperations;
class CVirtualMemory;
class ICommonServices;

/// What the resource block of a device says of its kind.
struct DeviceIdentity {
  std::uint32_t manufacturerId;
  std::uint16_t deviceType;
  std::uint8_t deviceRevision;
  std::uint8_t ddRevision;

  bool operator==(const DeviceIdentity&) const = default;
};

/// What an upload reads and a download writes, one after the other. What is named twice is transferred twice.
struct DeviceTransfers {
  std::vector<Text> uploadedViews;  ///< read first
  std::vector<ParameterId> uploadedParameters;
  std::vector<ParameterId> downloadedParameters;
};

/// Many values of a block at a time, in one object of the device or a few.
struct DeviceView {
  Text name;
  std::vector<CFFCommand> reads;  ///< one for each object
};

/// The device as data. A device model that starts is filled by these operations, each once and in this order.
class IDeviceTables {
 public:
  virtual ~IDeviceTables() = default;

  /// Adds the same parameters in the same order to both stores, and their names to the services. A block that fails
  /// ends early and is logged. The result is false then: the images of such stores must be neither saved nor loaded.
  virtual bool AddParameters(CVirtualMemory& online, CVirtualMemory& offline, ICommonServices& services) const = 0;
  /// The commands address their objects by this tag. One that fails is thrown; those before it stay.
  virtual void AddCommands(CCommandAssembler& assembler, CCommandSelector& selector, const Text& vfdTag) const = 0;
  /// A device without methods adds none.
  virtual void AddMethods(COperations&) const {}
  /// Describes the menus of the controls and the views that they open.
  virtual void AddMenus(CMenuBuilder& menus) const = 0;

  /// The views address their objects by this tag.
  virtual std::vector<DeviceView> GetViews(const Text& vfdTag) const = 0;
  virtual DeviceTransfers GetTransfers() const = 0;
  /// The values that the frame can use as process values: each becomes a channel of the DTM.
  virtual std::vector<ParameterId> GetChannelParameters() const { return {}; }
  virtual DeviceIdentity GetExpectedIdentity() const = 0;
};
