#pragma once

#include "ui/deviceviews/SegmentFDConfigDlgBase.h"
#include "ui/offline/LimitGroup.h"

namespace Offline {

/// Shows records and limits as the data set has them at each activation. Its status level is that of the limits.
class CSegmentFDConfigDlg final : public CSegmentFDConfigDlgBase {
 public:
  explicit CSegmentFDConfigDlg(const DialogSite& site);

  /// Shows the stored limits again, after they were applied, dropped or transferred.
  void RefreshValues() { limits_.RevertAll(); }
  /// After a value was set, maybe in another view.
  void RecheckStoredValues() { limits_.RecheckStoredValues(); }

  void UpdateStatus(std::uint32_t controlId) override;
  ViewSummarizedInfo GetSummarizedInfo() const override { return {level_, GetViewId(), {}, inputLevel_}; }

 private:
  void BindLimits(int segment) override;
  void FetchValues() override;

  CLimitGroup limits_;
  StatusLevel level_ = kLevelNormal, inputLevel_ = kLevelNormal;
};

}  // namespace Offline
