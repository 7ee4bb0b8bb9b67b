#pragma once

#include "ui/deviceviews/ValueEdits.h"
#include "ui/offline/SegmentLimitEditControl.h"

namespace Offline {

/// The limit edits of a dialog. Role and write permission decide whether they take input, the DTM's state does not.
class CLimitGroup : public CValueEdits<CSegmentLimitEditControl> {
 public:
  using CValueEdits::CValueEdits;

  void SetStatusListener(IApplicationView* view) {
    for (CSegmentLimitEditControl& edit : *this) edit.SetStatusListener(view);
  }
  void RefreshAll() {
    for (CSegmentLimitEditControl& edit : *this) edit.Refresh(true);
  }
  void RevertAll() {
    for (CSegmentLimitEditControl& edit : *this) edit.Revert();
  }
  /// The signal and jitter limits stand in two places. A bad one that is mended in the other must not forbid Apply.
  void RecheckStoredValues() {
    for (CSegmentLimitEditControl& edit : *this) edit.RecheckStoredValue();
  }
  /// The worst one.
  StatusLevel GetStatusLevel() const {
    StatusLevel worst = kLevelNormal;
    for (const CSegmentLimitEditControl& edit : *this) worst = std::max(worst, edit.GetStatus());
    return worst;
  }
};

}  // namespace Offline
