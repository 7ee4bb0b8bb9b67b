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
  /// The signal and jitter limits stand in two places. A bad one that is mended in the other loses its mark.
  void RecheckStoredValues() {
    for (CSegmentLimitEditControl& edit : *this) edit.RecheckStoredValue();
  }
  StatusLevel GetStatusLevel() const { return Worst(&CSegmentLimitEditControl::GetStatus); }
  StatusLevel GetInputLevel() const { return Worst(&CSegmentLimitEditControl::GetInputLevel); }

 private:
  StatusLevel Worst(StatusLevel (CSegmentLimitEditControl::*level)() const) const {
    StatusLevel worst = kLevelNormal;
    for (const CSegmentLimitEditControl& edit : *this) worst = std::max(worst, (edit.*level)());
    return worst;
  }
};

}  // namespace Offline
