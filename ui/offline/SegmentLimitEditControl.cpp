#include "ui/offline/SegmentLimitEditControl.h"

namespace Offline {

ValueState CSegmentLimitEditControl::Judge(const Text& text) const {
  ValueState state = ::CSegmentLimitEditControl::Judge(text);
  if (text != GetValueText()) {
    // Whatever is wrong with an entry, it is invalid: "not available" is for a stored value that is no number.
    if (!state.available) return {.error = FormatRangeMessage()};
    if (const Text refusal = GetRefusalOf(text); !refusal.empty()) return {.error = refusal};
  }
  state.modified = state.modified || GetDescription()->IsModified();
  return state;
}

void CSegmentLimitEditControl::OnStatusChanged() {
  if (statusListener_) statusListener_->UpdateStatus(0);
}

}  // namespace Offline
