#pragma once

#include "ui/deviceviews/SegmentLimitEditControl.h"

namespace Online {

/// What the DTM accepts goes to the device, and is read back.
class CSegmentLimitEditControl final : public ::CSegmentLimitEditControl {
 public:
  using ::CSegmentLimitEditControl::CSegmentLimitEditControl;

 private:
  void OnAccepted() override;
};

}  // namespace Online
