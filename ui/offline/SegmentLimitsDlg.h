#pragma once

#include "ui/deviceviews/SegmentLimitsDlgBase.h"
#include "ui/offline/LimitGroup.h"

namespace Offline {

/// A notification of the edit model to its dialogs, without text: the stored values may have changed.
constexpr std::int32_t kStoredValuesChanged = 1800;

/// The limits as the data set has them. The view that it stands in hears of each change of their status.
class CSegmentLimitsDlg final : public CSegmentLimitsDlgBase {
 public:
  explicit CSegmentLimitsDlg(const DialogSite& site);

  void Activate() override;
  StatusLevel GetStatusLevel() const override { return limits_.GetStatusLevel(); }
  StatusLevel GetInputLevel() const override { return limits_.GetInputLevel(); }
  void AttachToView(IApplicationView& view) override;
  void SetOwnerWindow(const Gui::Window& owner) override;
  void UpdateUI(std::int32_t kind, const Text& text) override;

  /// Shows the stored limits again, also while it is not active.
  void RefreshValues() { limits_.RevertAll(); }

 private:
  CLimitGroup limits_;
};

}  // namespace Offline
