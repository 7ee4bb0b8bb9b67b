#pragma once

#include "ui/deviceviews/SegmentFDConfigDlgBase.h"

namespace Offline {

class CSegmentFDConfigDlg final : public CSegmentFDConfigDlgBase {
 public:
  explicit CSegmentFDConfigDlg(const DialogSite& site);

  /// Shows the stored limits again, after they were applied, dropped or transferred.
  void RefreshValues();
};

}  // namespace Offline
