#pragma once

#include "ui/framework/views/ApplicationViewBase.h"
#include "ui/observe/SegmentTracePageDlg.h"

namespace Observe {

/// Eight tabs, each with a trace of its own. Those that are out of sight go on recording.
class CSegmentTraceViewDialog final : public CApplicationViewBase {
 public:
  /// With its pages, all on the first segment.
  CSegmentTraceViewDialog(const CEditModel& model, ViewId viewId);

  /// The DTM has announced the parameter of this decimal id.
  void OnDataAvailable(const Text& parameterId);
  void UpdateEditStates() override;
  void UpdateTexts();

 private:
  void CreatePages(const CEditModel& model);
  void OnSize();
  void OnTabSelChange(int selected);

  Gui::TabStrip tabs_;
  std::vector<std::unique_ptr<CSegmentTracePageDlg>> pages_;
};

}  // namespace Observe
