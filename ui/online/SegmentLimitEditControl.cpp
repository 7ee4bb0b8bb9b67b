#include "ui/online/SegmentLimitEditControl.h"

#include "ui/online/DeviceRequests.h"

namespace Online {

void CSegmentLimitEditControl::OnAccepted() {
  RequestWrite(site_, GetParameterId());
  RequestReadBack(site_, GetParameterId());
}

}  // namespace Online
