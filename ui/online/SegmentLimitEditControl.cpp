#include "ui/online/SegmentLimitEditControl.h"

#include "ui/online/DeviceRequests.h"

namespace Online {

void CSegmentLimitEditControl::OnAccepted() {
  RequestWrite(site_, GetParameterId());
  // Only a read tells what the device has made of the value, and makes it available again.
  RequestRead(site_, GetParameterId());
}

}  // namespace Online
