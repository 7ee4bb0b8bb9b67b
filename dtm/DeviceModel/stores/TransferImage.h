#pragma once

#include "dtm/DeviceModel/stores/VirtualMemory.h"

/// The values of a store as one transfer sees them: a copy of the applied ones. For as long as it lives, what goes to
/// the device comes from here, and what comes from the device waits here. So the user goes on editing, applying and
/// saving whole data sets, and a transfer that does not end well has nothing to take back. For the transfer's thread.
class CTransferImage {
 public:
  explicit CTransferImage(CVirtualMemory& store);
  CTransferImage(const CTransferImage&) = delete;
  CTransferImage& operator=(const CTransferImage&) = delete;
  ~CTransferImage();

  /// Gives the store what came from the device, and tells its listeners. The user's word is the last: edits stay
  /// edits, and what was applied after that edit round stays.
  void Commit(std::uint32_t editRound);
  /// Whether the store's applied values are these.
  bool IsLikeTheStore() const;
  /// Makes these the values of the online store. Only those that came from the device are news of it.
  void CopyTo(CVirtualMemory& online) const;

 private:
  friend class CValueWrapper;
  friend class CVirtualMemory;

  void Receive(CPrimitiveParameter& parameter, std::span<const std::uint8_t> bytes);

  CVirtualMemory& store_;
  CBinaryBuffer image_;
  std::vector<CPrimitiveParameter*> received_;
};
