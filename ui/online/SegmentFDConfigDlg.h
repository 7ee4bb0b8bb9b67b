#pragma once

#include "ui/deviceviews/SegmentFDConfigDlgBase.h"

namespace Online {

class CSegmentFDConfigDlg final : public CSegmentFDConfigDlgBase {
 public:
  explicit CSegmentFDConfigDlg(const DialogSite& site);
};

}  // namespace Online
