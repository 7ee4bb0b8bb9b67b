#pragma once

#include "ui/deviceviews/ValueEdits.h"
#include "ui/framework/views/ApplicationViewBase.h"

/// The view of a segment's field devices: eight pages of four, and below them the limits that they are held against.
/// One object serves all segments.
class CSegmentFDConfigDlgBase : public CApplicationViewBase {
 public:
  /// Binds everything to a segment from 1 to 8, or with another number to the same again; the fields are empty then.
  void SetSegment(int segment);
  /// 0 while there is none.
  int GetSegmentNumber() const { return segment_; }

 protected:
  /// With a hidden window in the frame window, which has its help id.
  explicit CSegmentFDConfigDlgBase(const DialogSite& site);

 private:
  int segment_ = 0;
};
