#pragma once

#include "dtm/DeviceModel/businfo/BusInfoDocument.h"
#include "dtm/DeviceModel/businfo/FFMIBCache.h"
#include "dtm/FF/CffExtractor.h"

/// Fills the sections of the bus information.
struct FFBusInfoSections {
  BusInfoDocument& document;
  CFFMIBCache& device;
  const CSystemManagement& system;
  const CNetworkManagement& network;

  /// Everything that the capabilities file says.
  void WriteCapabilities();

  // What the device says. A value that it refuses stays as it is; a device that gives no answer makes these throw.

  void WriteSmAgent();
  void WriteSyncAndScheduling();
  void WriteAddressAssignment();
  void WriteFbSchedule();
  void WriteVcrList();
  void WriteDlmeBasic();
  void WriteDlmeLinkMaster();
  void WriteLinkScheduleList();
  void WritePlmeBasic();

 private:
  struct List;
  struct Lists;

  void WriteObject(const Text& section, MibRecord record, std::uint16_t index);
  void WriteObjects(const Text& section, MibRecord objects, std::uint16_t firstIndex);
  BusInfoValues ReadEntry(MibRecord record, std::uint16_t index);
  void WriteEntries(const List& list, std::uint16_t count, std::uint16_t firstIndex);
};
