#pragma once

#include "ui/deviceviews/SegmentLimitEditControl.h"

namespace Offline {

/// What the DTM accepts waits in its edit session, and counts as modified until that is applied or dropped.
class CSegmentLimitEditControl final : public ::CSegmentLimitEditControl {
 public:
  using ::CSegmentLimitEditControl::CSegmentLimitEditControl;

  /// The view to tell of each new status level; null is none.
  void SetStatusListener(IApplicationView* view) { statusListener_ = view; }
  /// Shows the stored value again, and stays as editable as it is.
  void Revert() { Refresh(!IsReadOnly()); }
  /// The same, but only if the stored value itself is bad, not what the user has typed over it.
  void RecheckStoredValue() {
    if (GetStatus() >= kLevelInvalid && GetText() == GetValueText()) Revert();
  }

 private:
  ValueState Judge(const Text& text) const override;
  void OnStatusChanged() override;

  IApplicationView* statusListener_ = nullptr;
};

}  // namespace Offline
