#pragma once

#include "dtm/documents/BusInformation.h"
#include "dtm/foundation/IContainerServices.h"

struct CLinkedDTM {
  Text systemTag;
  Text tag = {};
  Text deviceTypeName = {};
  std::unique_ptr<CBusInformation> busInformation;
};

/// The DTMs that the project has below a channel, as they were when they were last read.
class CLinkedDTMList {
 public:
  explicit CLinkedDTMList(IContainerServices& frame) : frame_(frame) {}

  /// Reads them anew. One that cannot be read is logged and left out. Code 557 when there are some, of a protocol whose
  /// bus information is not known.
  void Refresh(const Text& systemTag, const Text& channelPath, const Text& protocolId);

  std::size_t GetCount() const { return linkedDTMs_.size(); }
  /// Code 513 for an index that is not below the count.
  const CLinkedDTM& GetAt(std::size_t index) const;
  /// Gives the DTM the bus information of a document, and reads it anew. Code 541 when it does not take it.
  void ApplyBusInformation(std::size_t index, const Text& busInformation);

 private:
  bool ReadDTMInfo(CLinkedDTM& linkedDTM);

  IContainerServices& frame_;
  std::vector<CLinkedDTM> linkedDTMs_;
};
