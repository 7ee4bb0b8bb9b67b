#pragma once

#include "platform/text/Text.h"

class CCommandAssembler;
class CCommandSelector;
class CVirtualMemory;
class ICommonServices;
class IDownloadService;
class IOperations;
class IUploadService;

/// The device as data. A device model that starts is filled by these operations, each once and in this order. One that
/// fails ends early: the device model logs the failure and goes on with what was added.
class IDeviceTables {
 public:
  virtual ~IDeviceTables() = default;

  /// Adds the same parameters in the same order to both stores, and their names to the services.
  virtual void AddParameters(CVirtualMemory& online, CVirtualMemory& offline, ICommonServices& services,
                             IOperations* operations) const = 0;
  virtual void AddCommands(CCommandAssembler& assembler, CCommandSelector& selector, const Text& vfdTag) const = 0;
  /// Names what an upload and a download transfer.
  virtual void AddTransfers(IUploadService& upload, IDownloadService& download) const = 0;
};
