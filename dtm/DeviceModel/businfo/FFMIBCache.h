#pragma once

#include "dtm/DeviceModel/businfo/BusInfoDocument.h"
#include "dtm/DeviceModel/businfo/FFMIBRecords.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"

class CFFCommunicationService;

/// Reads the management information base of the device, and keeps what each kind of object held last.
///
/// One thread at a time reads. What the device refuses, or answers with less than the object has, gives nothing, and
/// the user is told; a single value may have any length from one byte on. Without any answer the reads throw.
class CFFMIBCache {
 public:
  CFFMIBCache(ICommonServices& services, CFFCommunicationService& communication);

  /// The values that the record shows. The index is that in the object dictionary.
  BusInfoValues Read(MibRecord record, std::uint16_t index);
  /// The object is too long for one answer: its elements come one by one, and what they lack counts as zeros.
  BusInfoValues ReadMaxTokenHoldTime(std::uint16_t index);
  /// The object that tells where the wire statistics of the channels lie; nothing unless it has that many bytes.
  std::vector<std::uint8_t> ReadWireStatisticsReferences(std::size_t length);
  /// Tells the user that what the object says cannot be.
  void ReportImpossible(std::uint16_t index);
  /// How often Read has given values.
  std::uint32_t GetReadCount() const { return readCount_; }

 private:
  std::optional<BusInfoValues> Take(MibRecord record, std::uint16_t index, const Text& data);
  Text Show(const MibField& field, const Text& data) const;

  CVirtualMemory store_;
  CFFCommunicationService& communication_;
  std::uint32_t readCount_ = 0;
};
