#pragma once

#include <map>

#include "dtm/DeviceModel/stores/VirtualMemory.h"

/// The ids under which the device model keeps its stores.
enum VirtualMemoryId {
  kOfflineParameters = 1,  ///< the data set
  kOnlineParameters = 2,   ///< the values as they are in the device
};

/// The parameter stores of a device model, which owns them. One of them is selected: that on which reading, writing and
/// showing parameters work. Callable from any thread once the stores are added.
class CParameters {
 public:
  /// False, without effect, when the id is in use.
  bool AddVirtualMemory(CVirtualMemory& store, int id);
  /// Throws std::invalid_argument for an unknown id, as do the next two.
  CVirtualMemory& GetVirtualMemory(int id) const;
  void SelectVirtualMemory(int id);
  int GetSelectedId() const;
  /// Null until a store is selected.
  CVirtualMemory* GetSelected() const { return selected_; }

  /// The one lock of all values and images. Its owner may take it again. Never call the frame while holding it.
  Threading::CCriticalSection* GetLock() { return &lock_; }

 private:
  std::map<int, CVirtualMemory*> stores_;
  std::atomic<CVirtualMemory*> selected_ = nullptr;
  Threading::CCriticalSection lock_;
};
