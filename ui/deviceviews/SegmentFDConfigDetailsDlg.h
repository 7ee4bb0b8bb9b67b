#pragma once

#include "platform/windows/Containers.h"
#include "ui/deviceviews/ValueEdits.h"
#include "ui/framework/controls/StatusValueIcon.h"

/// One page of the field-device view: the diagnostic records of four devices side by side, for display only.
class CSegmentFDConfigDetailsDlg {
 public:
  static constexpr int kDevices = 4;
  /// In dialog units: where the edits of the first device begin, and how far those of the next are from them.
  static constexpr int kFirstColumn = 74, kColumnPitch = 110;

  /// Pages count from 1. The site outlives it.
  CSegmentFDConfigDetailsDlg(const DialogSite& site, const Gui::Window& parent, const Gui::Rect& rect, int page,
                             StatusIconSet icons);

  Gui::Window GetHwnd() const { return window_; }
  /// Values and status symbols are empty afterwards.
  void BindParameters(std::uint32_t segmentBase);
  /// Captions, labels and their tooltips.
  void UpdateTexts() const;
  /// False when the page does not show the parameter.
  bool OnParameterUpdated(std::uint32_t parameterId);
  void RefreshAll();
  /// Shows no values and no symbols.
  void Clear();

 private:
  void Refresh(CSegmentLimitEditControl& edit) const;
  void UpdateStatusIcon(const CSegmentLimitEditControl& edit) const;
  /// No window for an edit that shows no status.
  Gui::Picture StatusIconOf(const CSegmentLimitEditControl& edit) const;

  const DialogSite& site_;
  const Gui::Owned<Gui::Panel> window_;
  const int firstDevice_;
  const StatusIconSet icons_;
  CValueEdits<> edits_;
  std::uint32_t firstRecord_ = 0;
};
