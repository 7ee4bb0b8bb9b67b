/*
 * Binds the limit edits to the dialog's segment, fills them, and lets them report to the view that
 * the dialog stands in.
 */
#include "ui/offline/SegmentLimitsDlg.h"

#include "interfaces/UpdateKinds.h"
#include "ui/deviceviews/SegmentBlock.h"

namespace Offline {

CSegmentLimitsDlg::CSegmentLimitsDlg(const DialogSite& site)
    : CSegmentLimitsDlgBase(site, Selector::Without), limits_(site_, window_, Bindings()) {}

void CSegmentLimitsDlg::Activate() {
  CSegmentLimitsDlgBase::Activate();
  if (GetSegment() == 0) return;
  limits_.Bind(SegmentBlock::Base(GetSegment()));
  if (site_.access) limits_.RefreshAll();
}

void CSegmentLimitsDlg::AttachToView(IApplicationView& view) {
  CSegmentLimitsDlgBase::AttachToView(view);
  limits_.SetStatusListener(&view);
}

// The edits hold a plain pointer to the view. It is cleared before the owner changes, and they
// report to nobody until AttachToView names a view again.
void CSegmentLimitsDlg::SetOwnerWindow(const Gui::Window& owner) {
  limits_.SetStatusListener(nullptr);
  CSegmentLimitsDlgBase::SetOwnerWindow(owner);
}

void CSegmentLimitsDlg::UpdateUI(std::int32_t kind, const Text& text) {
  if (kind == kStoredValuesChanged) RefreshValues();
  if (kind == UpdateKind::kNavigationStatus) limits_.RecheckStoredValues();
  CSegmentLimitsDlgBase::UpdateUI(kind, text);
}

}  // namespace Offline
