/*
 * Binds the limit edits to the segment that the base class names, fills them and the pages from
 * the data set, and passes the worst level among the limits on to the controller.
 */
#include "ui/offline/SegmentFDConfigDlg.h"

#include "ui/deviceviews/SegmentBlock.h"

namespace Offline {

namespace {

/// The signal limits take fractions here, which the DTM rounds.
std::vector<ValueBinding> AsFloats(std::vector<ValueBinding> bindings) {
  for (ValueBinding& binding : bindings) binding.valueType = u"EFloat";
  return bindings;
}

}  // namespace

CSegmentFDConfigDlg::CSegmentFDConfigDlg(const DialogSite& site)
    : CSegmentFDConfigDlgBase(site, ResetCombo::Without, StatusIconSet::Offline),
      limits_(site_, window_, AsFloats(Bindings())) {
  limits_.SetStatusListener(this);
}

void CSegmentFDConfigDlg::BindLimits(int segment) { limits_.Bind(SegmentBlock::Base(segment)); }

void CSegmentFDConfigDlg::FetchValues() {
  limits_.RefreshAll();
  for (CSegmentFDConfigDetailsDlg& page : pages_) page.RefreshAll();
}

// Each limit edit calls this when its status changes. GetSummarizedInfo answers from the two
// stored levels, so they are brought up to date before the controller refreshes the view's state.
void CSegmentFDConfigDlg::UpdateStatus(std::uint32_t) {
  if (level_ == limits_.GetStatusLevel() && inputLevel_ == limits_.GetInputLevel()) return;
  level_ = limits_.GetStatusLevel();
  inputLevel_ = limits_.GetInputLevel();
  controller_.RefreshViewState(GetViewId());
}

}  // namespace Offline
