#pragma once

#include "ui/deviceviews/SegmentLimitsDlgBase.h"
#include "ui/online/LimitGroup.h"

namespace Online {

/// The limits as the device has them, with a list that has it set them back to the factory's.
class CSegmentLimitsDlg final : public CSegmentLimitsDlgBase {
 public:
  explicit CSegmentLimitsDlg(const DialogSite& site);

  /// The fields are empty and locked until their values have been read.
  void Activate() override;
  /// Whatever the fields show.
  StatusLevel GetStatusLevel() const override { return kLevelModified; }
  void UpdateUI(std::int32_t kind, const Text& text) override;
  void UpdateTexts() override;

 private:
  CLimitGroup limits_;
};

}  // namespace Online
