#pragma once

#include "dtm/DeviceModel/IDeviceTables.h"

/// The VXM: the device itself, its resource block and its eight segments.
class CDeviceTables : public IDeviceTables {
 public:
  bool AddParameters(CVirtualMemory& online, CVirtualMemory& offline, ICommonServices& services) const override;
  void AddCommands(CCommandAssembler& assembler, CCommandSelector& selector, const Text& vfdTag) const override;
  void AddMenus(CMenuBuilder& menus) const override;
  std::vector<DeviceView> GetViews(const Text& vfdTag) const override;
  DeviceTransfers GetTransfers() const override;
  DeviceIdentity GetExpectedIdentity() const override;
};
