#pragma once

#include "ui/deviceviews/SegmentFDConfigDetailsDlg.h"
#include "ui/framework/views/ApplicationViewBase.h"

/// The view of a segment's field devices: eight pages of four, and below them the limits that they are held against.
/// One object serves all segments.
class CSegmentFDConfigDlgBase : public CApplicationViewBase {
 public:
  /// Binds everything to a segment from 1 to 8, or with another number to the same again. The fields are empty then,
  /// and what was typed and not committed is gone.
  void SetSegment(int segment);
  /// 0 while there is none.
  int GetSegmentNumber() const { return segment_; }

  /// Of its limits.
  static std::vector<ValueBinding> Bindings();

  /// Shows the first page.
  void OnActivate() final;
  void UpdateUI(std::int32_t kind, const Text& text) override;

 protected:
  static constexpr int kResetComboId = 347;
  enum class ResetCombo { Without, With };

  /// With a hidden window in the frame window, which has its help id.
  CSegmentFDConfigDlgBase(const DialogSite& site, ResetCombo resetCombo, StatusIconSet icons);

  virtual void BindLimits(int segment) = 0;
  /// The view has come into sight.
  virtual void FetchValues() = 0;
  /// Sets all texts and tooltips.
  virtual void SetupPages();

  const DialogSite site_;
  std::deque<CSegmentFDConfigDetailsDlg> pages_;

 private:
  void OnTabChanged(int index) const;

  const ResetCombo resetCombo_;
  Gui::TabStrip tabs_;
  int segment_ = 0;
};
