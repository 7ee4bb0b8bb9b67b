#pragma once

#include "ui/deviceviews/CustomDialogBase.h"
#include "ui/deviceviews/LimitGrid.h"

/// The grid of the sixteen alarm limits of one segment.
class CSegmentLimitsDlgBase : public CCustomDialogBase {
 public:
  /// Counts from the next activation. A number other than 1 to 8 changes nothing.
  void SetSegment(int segment);
  /// 0 while there is none.
  int GetSegment() const { return segment_; }
  /// Also lays the grid out for the widths of the texts.
  void UpdateTexts() override;
  static std::vector<ValueBinding> Bindings();

 protected:
  static constexpr int kSelectorId = 254;
  enum class Selector { Without, With };

  CSegmentLimitsDlgBase(const DialogSite& site, Selector selector);

 private:
  std::vector<DialogItem> Items(const LimitGrid& grid) const;

  const Selector selector_;
  int segment_ = 0;
};
