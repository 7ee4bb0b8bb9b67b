#pragma once

#include "ui/deviceviews/SegmentLimitsDlgBase.h"

namespace Online {

class CSegmentLimitsDlg final : public CSegmentLimitsDlgBase {
 public:
  explicit CSegmentLimitsDlg(const DialogSite& site);
};

}  // namespace Online
