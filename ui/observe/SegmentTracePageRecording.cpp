#include <limits>

#include "dtm/foundation/Conversions.h"
#include "platform/windows/Application.h"
#include "ui/observe/SegmentTracePageDlg.h"

namespace Observe {

namespace {

constexpr int kSamplingTimer = 1000;
constexpr int kValuesView = 1;
constexpr double kNoValue = std::numeric_limits<double>::quiet_NaN();

}  // namespace

void CSegmentTracePageDlg::StartStop() {
  if (isRecording_) {
    StopRecording();
  } else {
    if (!CheckExport()) return;
    // While the user made up his mind, the connection or the whole control may have gone.
    if (!window_.Child(kStartStopButton).IsEnabled()) return;
    if (firstParameterId_ == 0 && secondParameterId_ == 0) return;
    StartRecording();
  }
  EnableSelections(!isRecording_);
  unexportedData_ = true;
}

void CSegmentTracePageDlg::StartRecording() {
  const auto column = [this](ParameterId id) {
    return id == 0 ? CParamData() : CParamData{GetParameterLabel(segment_, id, Texts()), kNoValue};
  };
  firstColumnId_ = firstParameterId_;
  secondColumnId_ = secondParameterId_;
  emptySample_ = {{}, column(firstColumnId_), column(secondColumnId_)};
  pendingReads_.clear();
  samples_.clear();
  plot_.ClearData();
  ConfigureTimeAxis();

  startTick_ = Gui::Clock::TickCount();
  window_.SetTimer(kSamplingTimer, updateIntervalSeconds_ * 1000, [this] { OnTimer(); });
  isRecording_ = true;
  nothingRecorded_ = false;
  UpdateStartStopText();
}

void CSegmentTracePageDlg::StopRecording() {
  isRecording_ = false;
  window_.KillTimer(kSamplingTimer);
  pendingReads_.clear();
  UpdateStartStopText();
}

void CSegmentTracePageDlg::OnTimer() {
  pendingReads_.clear();
  currentSample_ = emptySample_;
  RequestView(kValuesView);
  for (const CParameterData& parameter : chart_.parameters) {
    const ParameterId id = parameter.id;
    // A value that is chosen in the middle of a recording has no column, and waits for the next start.
    const bool isChosen = id == firstParameterId_ || id == secondParameterId_;
    if (isChosen && (id == firstColumnId_ || id == secondColumnId_)) pendingReads_.push_back(id);
  }
}

void CSegmentTracePageDlg::AcquireSample(ParameterId id) {
  if (IsLimitOfChosen(id)) return RescaleYAxes();
  // A value that comes out of turn is the tail of a read that was under way at the tick, and fits none of this row.
  if (pendingReads_.empty() || pendingReads_.front() != id) return;
  const Reading reading = ReadParameterValue(id);
  pendingReads_.pop_front();

  const double value = reading.isAvailable ? reading.value.value_or(kNoValue) : kNoValue;
  plot_.Append(CConversions::ToString(id), value);
  if (currentSample_.timeStamp.empty()) currentSample_.timeStamp = FormatTimeStamp();
  if (id == firstColumnId_) currentSample_.first.value = value;
  if (id == secondColumnId_) currentSample_.second.value = value;
  if (pendingReads_.empty()) AppendSample();
}

void CSegmentTracePageDlg::AppendSample() {
  samples_.push_back(currentSample_);
  unexportedData_ = true;  // also after an export in the middle of a recording, which may end without a Stop
  if (samples_.size() > 1 && (Gui::Clock::TickCount() - startTick_) / 1000 > timeSpanSeconds_) samples_.pop_front();
}

}  // namespace Observe
