#pragma once

#include "ui/deviceviews/SegmentFDConfigDlgBase.h"
#include "ui/online/LimitGroup.h"

namespace Online {

/// Has the segment's records read once a minute while it is active, and shows each value as it comes. A list has the
/// device record its lowest and highest values anew.
class CSegmentFDConfigDlg final : public CSegmentFDConfigDlgBase {
 public:
  explicit CSegmentFDConfigDlg(const DialogSite& site);

  void OnDeactivate() override;
  void UpdateUI(std::int32_t kind, const Text& text) override;

 private:
  void BindLimits(int segment) override { limits_.Bind(segment); }
  void FetchValues() override;
  void SetupPages() override;
  /// They have no icon that could mark them as old, and would go on calling their devices good.
  void ClearRecords();
  void RequestViewData3() const;
  void OnParameterUpdated(std::uint32_t parameterId);

  CLimitGroup limits_;
};

}  // namespace Online
