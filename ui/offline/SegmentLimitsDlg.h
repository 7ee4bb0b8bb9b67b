#pragma once

#include "ui/deviceviews/SegmentLimitsDlgBase.h"

namespace Offline {

/// A notification of the edit model to its dialogs, without text: the stored values may have changed.
constexpr std::int32_t kStoredValuesChanged = 1800;

class CSegmentLimitsDlg final : public CSegmentLimitsDlgBase {
 public:
  explicit CSegmentLimitsDlg(const DialogSite& site);
};

}  // namespace Offline
