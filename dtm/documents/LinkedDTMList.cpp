/*
 * Takes a snapshot of the DTMs linked below a channel by asking the frame for their system tags
 * and each DTM for its parameter document. ReadDTMInfo serves both the first reading and the one
 * after a change.
 */
#include "dtm/documents/LinkedDTMList.h"

#include "dtm/documents/ChildBusInformation.h"
#include "dtm/documents/DTMProxy.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/XMLUtilities.h"

void CLinkedDTMList::Refresh(const Text& systemTag, const Text& channelPath, const Text& protocolId) {
  linkedDTMs_.clear();
  for (const Text& tag : frame_.GetLinkedDTMs(systemTag, channelPath)) {
    CLinkedDTM linkedDTM{.systemTag = tag, .busInformation = CreateBusInformation(protocolId)};
    // Tested inside the loop, so an unknown protocol does no harm while the channel has no DTMs.
    if (!linkedDTM.busInformation) throw CBaseException(Here(), 557, protocolId);
    // Indexes count only the readable ones: of A, B and C with B unreadable, index 1 is C.
    if (ReadDTMInfo(linkedDTM)) linkedDTMs_.push_back(std::move(linkedDTM));
  }
}

const CLinkedDTM& CLinkedDTMList::GetAt(std::size_t index) const {
  if (index >= linkedDTMs_.size()) throw CBaseException(Here(), 513);
  return linkedDTMs_[index];
}

void CLinkedDTMList::ApplyBusInformation(std::size_t index, const Text& busInformation) {
  // Parsing into a copy keeps the entry unchanged if the document is refused.
  const std::unique_ptr<CBusInformation> changed = GetAt(index).busInformation->Clone();
  changed->Parse(busInformation);
  CDTMProxy(frame_, GetAt(index).systemTag).SetBusInformation(*changed);
  ReadDTMInfo(linkedDTMs_[index]);
}

bool CLinkedDTMList::ReadDTMInfo(CLinkedDTM& linkedDTM) {
  try {
    const CDTMParameterDocument document = CDTMProxy(frame_, linkedDTM.systemTag).GetParameterDocument();
    linkedDTM.tag = document.GetTag();
    linkedDTM.deviceTypeName =
        CXMLUtilities::GetNodeValue(document.GetDocument(), u"//fdt:DtmDeviceType/fdt:VersionInformation/@name");
    document.ParseBusInformation(*linkedDTM.busInformation);
    return true;
  } catch (...) {
    LogCaughtException();
    return false;
  }
}
