#pragma once

#include "platform/windows/Containers.h"
#include "platform/windows/Plot.h"
#include "platform/windows/Widgets.h"
#include "ui/observe/ChartDescription.h"
#include "ui/observe/TraceFile.h"

namespace Observe {

class CEditModel;

/// One trace: the user chooses up to two values of a segment, records them into a plot, and exports the rows. All of it
/// runs on the thread of the windows.
class CSegmentTracePageDlg {
 public:
  /// The ids of its items.
  enum Item {
    kPlotFrame = 201,
    kParametersGroup,
    kFirstParameterBox,
    kFirstParameterLabel,
    kSecondParameterLabel,
    kSecondParameterBox,
    kOptionsGroup,
    kTimeSpanLabel,
    kTimeSpanBox,
    kUpdateIntervalLabel,
    kUpdateIntervalBox,
    kActionsGroup,
    kStartStopButton,
    kSegmentBox = 215,
    kExportButton,
    kSegmentLabel,
  };

  /// Empty until it gets a chart description.
  CSegmentTracePageDlg(const CEditModel& model, const Gui::Window& parent);
  CSegmentTracePageDlg(const CSegmentTracePageDlg&) = delete;
  CSegmentTracePageDlg& operator=(const CSegmentTracePageDlg&) = delete;

  Gui::Window GetHwnd() const { return window_; }
  /// Offers the values of that segment, with none of them chosen. The rows recorded so far stay.
  void ParseChartXml(int segment, const Text& xml);
  void UpdateTexts();
  /// Makes the plot that much larger than its frame in the template. The settings stay at its right edge.
  void StretchPlot(Gui::Size extra);
  /// Disabling ends a recording. Its rows stay, and can still be exported.
  void EnablePage(bool enable);
  /// The DTM has announced that parameter, for whichever reader.
  void AcquireSample(ParameterId id);

 private:
  // The selections, in SegmentTracePageDlg.cpp.
  Gui::ComboBox Box(Item item) const { return Gui::ComboBox(window_.Child(item)); }
  /// The number that the chosen entry stands for.
  std::uint32_t Chosen(Item box) const;
  const ITextResource& Texts() const;
  void SetupCombos();
  void EnableSelections(bool enable);
  void UpdateStartStopText();
  void OnParameterSelEndOk();
  void OnTimeSpanSelEndOk();
  void OnUpdateIntervalSelEndOk();
  void OnSegmentSelEndOk();
  /// Queues a read of one of the segment's views in the device, whose values come as announcements.
  void RequestView(int view) const;

  // The plot and its axes, in SegmentTracePagePlot.cpp.
  void CreatePlot();
  void ConfigureTimeAxis();
  void ApplyChannels();
  void ApplyChannelCapacity();
  /// A channel that is there already keeps its points.
  void AddParameterChannel(const CParameterData& parameter);
  void ApplyYAxes();
  void RescaleYAxes();
  void ConfigureYAxis(const CYAxisData& axis, bool first);
  bool IsLimitOfChosen(ParameterId id) const;
  struct Reading {
    std::optional<double> value;  ///< nothing for a text that is no number, such as "-/-"
    bool isAvailable;             ///< it was read a moment ago, and not in vain
  };
  Reading ReadParameterValue(ParameterId id) const;

  // The recording, in SegmentTracePageRecording.cpp.
  void StartStop();
  void StartRecording();
  void StopRecording();
  void OnTimer();
  void AppendSample();

  // The export, in SegmentTracePageExport.cpp.
  /// Whether the rows may be dropped: they are exported, or the user does not want them.
  bool CheckExport();
  /// Whether a file was written.
  bool OnCsvExport();
  Text ChooseExportFile() const;
  bool TestWriteAccess(const Text& probePath) const;
  void ShowMessage(const Text& title, const Text& text) const;

  const CEditModel& model_;
  const Gui::Owned<Gui::Panel> window_;
  Gui::Plot plot_;

  int segment_ = 1;
  ChartDescription chart_;
  ParameterId firstParameterId_ = 0, secondParameterId_ = 0;
  std::uint32_t timeSpanSeconds_ = 600, updateIntervalSeconds_ = 10;

  bool isRecording_ = false;
  std::uint32_t startTick_ = 0;
  /// The parameters of the two columns, which are those chosen at the start, and a row with their labels.
  ParameterId firstColumnId_ = 0, secondColumnId_ = 0;
  CSingleData emptySample_;
  /// The values that the row of the last tick still waits for, in the order of their coming.
  std::deque<ParameterId> pendingReads_;
  CSingleData currentSample_;
  std::deque<CSingleData> samples_;
  bool nothingRecorded_ = true, unexportedData_ = false;
};

}  // namespace Observe
