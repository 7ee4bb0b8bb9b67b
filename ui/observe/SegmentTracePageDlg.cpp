/*
 * Drives one trace page: the user picks a segment, up to two parameters, a time span and an update
 * interval, and starts, stops or exports a recording. ParseChartXml sets the page up for a segment
 * and has to run before the selections mean anything. Each combo box carries its value as row
 * data, which the handlers copy into members before they adjust the plot. Those members, not the
 * boxes, hold the choice, so the duration boxes can be refilled in another language without losing
 * it.
 */
#include "ui/observe/SegmentTracePageDlg.h"

#include "interfaces/DeviceViews.h"
#include "interfaces/EditSessionCommands.h"
#include "platform/text/Format.h"
#include "ui/deviceviews/SegmentBlock.h"
#include "ui/framework/util/DialogTemplate.h"
#include "ui/observe/EditModel.h"

namespace Observe {

namespace {

using Kind = DialogItem::Kind;
using enum CSegmentTracePageDlg::Item;

// Dialog units, as are the rectangles of the items. The constructor converts them for the window.
constexpr Gui::Rect kUnits{0, 0, 508, 250};
// The captions here are first values. UpdateTexts replaces those whose items are in kCaptions or
// kLabels, and that of the start button; the segment label is in neither table and keeps its text.
constexpr DialogItem kItems[] = {
    {Kind::GroupBox, kPlotFrame, {7, 7, 350, 232}, u"Static"},
    {Kind::GroupBox, kParametersGroup, {362, 7, 130, 108}, u"Parameters"},
    {Kind::ComboBox, kFirstParameterBox, {367, 64, 118, 30}},
    {Kind::Label, kFirstParameterLabel, {367, 51, 50, 8}, u"First parameter"},
    {Kind::Label, kSecondParameterLabel, {367, 81, 60, 8}, u"Second parameter"},
    {Kind::ComboBox, kSecondParameterBox, {367, 94, 118, 30}},
    {Kind::GroupBox, kOptionsGroup, {362, 118, 130, 75}, u"Options"},
    {Kind::Label, kTimeSpanLabel, {367, 129, 33, 8}, u"Time span"},
    {Kind::ComboBox, kTimeSpanBox, {367, 143, 118, 30}},
    {Kind::Label, kUpdateIntervalLabel, {367, 160, 54, 8}, u"Update intervals"},
    {Kind::ComboBox, kUpdateIntervalBox, {367, 174, 118, 30}},
    {Kind::GroupBox, kActionsGroup, {362, 199, 130, 40}, u"Actions"},
    {Kind::Button, kStartStopButton, {367, 214, 50, 14}, u"Start"},
    {Kind::Label, kSegmentLabel, {369, 21, 29, 8}, u"Segment"},
    {Kind::ComboBox, kSegmentBox, {367, 34, 117, 13}},
    {Kind::Button, kExportButton, {436, 214, 50, 14}, u"CSV-Export"},
};

struct ItemText {
  int item;
  const char16_t* key;
};
// These items take their text directly, while those in kLabels go through SetLabelText.
constexpr ItemText kCaptions[] = {{kParametersGroup, u"OBSERVEUI_DIALOG_TEXT_1"},
                                  {kOptionsGroup, u"OBSERVEUI_DIALOG_TEXT_5"},
                                  {kActionsGroup, u"OBSERVEUI_DIALOG_TEXT_8"},
                                  {kExportButton, u"OBSERVEUI_DIALOG_TEXT_12"}};
constexpr ItemText kLabels[] = {{kFirstParameterLabel, u"OBSERVEUI_DIALOG_TEXT_2"},
                                {kSecondParameterLabel, u"OBSERVEUI_DIALOG_TEXT_3"},
                                {kTimeSpanLabel, u"OBSERVEUI_DIALOG_TEXT_6"},
                                {kUpdateIntervalLabel, u"OBSERVEUI_DIALOG_TEXT_7"}};

struct Duration {
  const char16_t* key;
  // Serves as row data and as the key by which Fill finds the chosen row again, so it must be
  // unique within its table.
  std::uint32_t seconds;
};
constexpr Duration kTimeSpans[] = {{u"OBSERVEUI_XSPAN_10MIN", 600},
                                   {u"OBSERVEUI_XSPAN_30MIN", 1800},
                                   {u"OBSERVEUI_XSPAN_1HOUR", 3600},
                                   {u"OBSERVEUI_XSPAN_12HOUR", 43200},
                                   {u"OBSERVEUI_XSPAN_24HOUR", 86400}};
constexpr Duration kUpdateIntervals[] = {{u"OBSERVEUI_UPDATERATE_2SEC", 2},   {u"OBSERVEUI_UPDATERATE_5SEC", 5},
                                         {u"OBSERVEUI_UPDATERATE_10SEC", 10}, {u"OBSERVEUI_UPDATERATE_30SEC", 30},
                                         {u"OBSERVEUI_UPDATERATE_1MIN", 60},  {u"OBSERVEUI_UPDATERATE_5MIN", 300},
                                         {u"OBSERVEUI_UPDATERATE_10MIN", 600}};

// Views are counted from 1, as RequestView expects.
constexpr int kLimitsView = 2;

// Refilling keeps the choice by its seconds and not by its row. With 1800 chosen, the 30 minute
// row is selected again whatever its new text is. A value that is not in the table selects no row.
void Fill(const Gui::ComboBox& box, std::span<const Duration> durations, std::uint32_t chosen,
          const ITextResource& texts) {
  box.Clear();
  for (const auto& [key, seconds] : durations) {
    const int index = box.Add(texts.GetText(key), seconds);
    if (seconds == chosen) box.Select(index);
  }
}

}  // namespace

CSegmentTracePageDlg::CSegmentTracePageDlg(const CEditModel& model, const Gui::Window& parent)
    : model_(model), window_(Gui::Panel::Create(parent, Gui::FromDialogUnits(kUnits))) {
  CreateDialogItems(window_, kItems);
  window_.Child(kPlotFrame).Show(false);
  Box(kSegmentBox).SetVisibleRows(SegmentBlock::kCount);

  // The handlers hold a pointer to this object, so it must stay at its address as long as the
  // controls can call them.
  Box(kSegmentBox).OnChosen([this](bool) { OnSegmentSelEndOk(); });
  Box(kFirstParameterBox).OnChosen([this](bool) { OnParameterSelEndOk(); });
  Box(kSecondParameterBox).OnChosen([this](bool) { OnParameterSelEndOk(); });
  Box(kTimeSpanBox).OnChosen([this](bool) { OnTimeSpanSelEndOk(); });
  Box(kUpdateIntervalBox).OnChosen([this](bool) { OnUpdateIntervalSelEndOk(); });
  Gui::Button(window_.Child(kStartStopButton)).OnClicked([this] { StartStop(); });
  Gui::Button(window_.Child(kExportButton)).OnClicked([this] { OnCsvExport(); });
}

std::uint32_t CSegmentTracePageDlg::Chosen(Item box) const {
  // Returns the data of the selected row, not its index: a parameter id, a number of seconds or a
  // segment number.
  return static_cast<std::uint32_t>(Box(box).DataAt(Box(box).Selection()));
}

const ITextResource& CSegmentTracePageDlg::Texts() const { return model_.GetController().GetTextResource(); }

void CSegmentTracePageDlg::ParseChartXml(int segment, const Text& xml) {
  // Comes first because it raises on a text that is no XML; the page then still has its former
  // chart and segment.
  chart_ = ChartDescription::Parse(xml);
  segment_ = segment;
  // The ids belong to the former segment and would match nothing in the new chart.
  firstParameterId_ = secondParameterId_ = 0;
  CreatePlot();
  // Needs chart_ and segment_ as set above: it lists the parameters of the one and selects the row
  // of the other.
  SetupCombos();
  UpdateTexts();
}

void CSegmentTracePageDlg::SetupCombos() {
  for (const Gui::ComboBox& box : {Box(kFirstParameterBox), Box(kSecondParameterBox)}) {
    box.Clear();
    // The first row stands for no parameter. It is added without an id and selected at once, in
    // step with the ids that ParseChartXml has reset.
    box.Select(box.Add(Texts().GetText(u"OBSERVEUI_DIALOG_TEXT_4")));
    for (const CParameterData& parameter : chart_.parameters) box.Add(parameter.label, parameter.id);
  }
  const Gui::ComboBox segments = Box(kSegmentBox);
  segments.Clear();
  for (int segment = 1; segment <= SegmentBlock::kCount; ++segment)
    segments.Add(Format(u"Segment %d", segment), segment);
  // Segments count from 1 and rows from 0, so segment 3 is row 2.
  segments.Select(segment_ - 1);
}

void CSegmentTracePageDlg::UpdateTexts() {
  for (const auto& [item, key] : kCaptions) window_.Child(item).SetText(Texts().GetText(key));
  for (const auto& [item, key] : kLabels) SetLabelText(window_.Child(item), Texts().GetText(key));
  UpdateStartStopText();
  // The members supply the rows to select, which also sets the boxes to the current values on the
  // first call.
  Fill(Box(kTimeSpanBox), kTimeSpans, timeSpanSeconds_, Texts());
  Fill(Box(kUpdateIntervalBox), kUpdateIntervals, updateIntervalSeconds_, Texts());
}

void CSegmentTracePageDlg::UpdateStartStopText() {
  window_.Child(kStartStopButton)
      .SetText(Texts().GetText(isRecording_ ? u"OBSERVEUI_DIALOG_TEXT_10" : u"OBSERVEUI_DIALOG_TEXT_9"));
}

void CSegmentTracePageDlg::EnablePage(bool enable) {
  EnableSelections(enable);
  window_.Child(kStartStopButton).Enable(enable);
  // Samples already taken can still be exported when the page is disabled, for example after the
  // connection is lost.
  window_.Child(kExportButton).Enable(enable || !samples_.empty());
  // A recording cannot go on with a disabled page, since its stop button is disabled as well.
  if (!enable && isRecording_) StopRecording();
}

void CSegmentTracePageDlg::EnableSelections(bool enable) {
  // The two buttons are left out on purpose of this list; EnablePage sets them by rules of their
  // own.
  for (const Item box : {kSegmentBox, kFirstParameterBox, kSecondParameterBox, kTimeSpanBox, kUpdateIntervalBox}) {
    Box(box).Enable(enable);
  }
}

void CSegmentTracePageDlg::OnParameterSelEndOk() {
  // Both boxes are read whichever of them changed, so the channels and axes are set from a
  // matching pair.
  firstParameterId_ = Chosen(kFirstParameterBox);
  secondParameterId_ = Chosen(kSecondParameterBox);
  ApplyChannels();
  ApplyYAxes();
  // Until somebody reads the limits, the DTM answers their factory values.
  if (firstParameterId_ != 0 || secondParameterId_ != 0) RequestView(kLimitsView);
}

void CSegmentTracePageDlg::OnTimeSpanSelEndOk() {
  timeSpanSeconds_ = Chosen(kTimeSpanBox);
  // The span affects the time axis and the capacity of the channels, the update interval just the
  // capacity.
  ConfigureTimeAxis();
  ApplyChannelCapacity();
}

void CSegmentTracePageDlg::OnUpdateIntervalSelEndOk() {
  updateIntervalSeconds_ = Chosen(kUpdateIntervalBox);
  ApplyChannelCapacity();
}

void CSegmentTracePageDlg::OnSegmentSelEndOk() {
  const int segment = static_cast<int>(Chosen(kSegmentBox));
  // Builds the description for the new segment and reads it straight back. This resets both
  // parameters to none, so the two calls below clear the plot's channels and axes of the former
  // choice, and no limits are requested until a parameter is chosen.
  ParseChartXml(segment, BuildChartXml(segment, Texts()));
  ApplyChannels();
  ApplyYAxes();
}

void CSegmentTracePageDlg::RequestView(int view) const {
  // Both indexes start at 0, so the limits of segment 3 are at [2][1]. segment_ must lie between 1
  // and SegmentBlock::kCount, which holds for a choice made in the segment box.
  model_.ManageEditSession(EditSession::kReadView, DeviceViews::kSegments[segment_ - 1][view - 1]);
}

}  // namespace Observe
