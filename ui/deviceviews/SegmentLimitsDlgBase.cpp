#include "ui/deviceviews/SegmentLimitsDlgBase.h"

#include "ui/deviceviews/SegmentBlock.h"

namespace {

using enum SegmentBlock::Offset;

constexpr int kLastDashesId = 255, kLastDashesIdWithoutSelector = 108;

// clang-format off
constexpr LimitRow kRows[] = {
    {{201, u"SEG_LIMITS_TEXT_1", u"TOOLTIP_NUM_FD_LABEL"}, u"EUInt8", u"", u"",
     {{206},                                 {208, 414, 0, NUM_FD_LIM_LO},
      {209, 415, 0, NUM_FD_LIM_HI},          {207}}},
    {{210, u"SEG_LIMITS_TEXT_2", u"TOOLTIP_OUT_VOLTAGE_LABEL"}, u"EFloat", u"%5.1f", u"V",
     {{211, 416, 212, OUT_VOLTAGE_LIM_LOLO}, {213, 417, 214, OUT_VOLTAGE_LIM_LO},
      {215, 418, 216, OUT_VOLTAGE_LIM_HI},   {217, 419, 218, OUT_VOLTAGE_LIM_HIHI}}},
    {{219, u"SEG_LIMITS_TEXT_3", u"TOOLTIP_OUT_CURRENT_LABEL"}, u"EUInt16", u"", u"mA",
     {{220},                                 {221},
      {222, 420, 223, OUT_CURRENT_LIM_HI},   {224, 421, 225, OUT_CURRENT_LIM_HIHI}}},
    {{226, u"SEG_LIMITS_TEXT_4", u"TOOLTIP_SIG_LEV_MIN_LABEL"}, u"EUInt16", u"", u"mV",
     {{227, 422, 228, SIG_LEV_MIN_LIM_LOLO}, {229, 423, 230, SIG_LEV_MIN_LIM_LO},
      {231},                                 {232}}},
    {{233, u"SEG_LIMITS_TEXT_5", u"TOOLTIP_SIG_LEV_MAX_LABEL"}, u"EUInt16", u"", u"mV",
     {{234},                                 {235},
      {236, 424, 237, SIG_LEV_MAX_LIM_HI},   {238, 425, 239, SIG_LEV_MAX_LIM_HIHI}}},
    {{240, u"SEG_LIMITS_TEXT_6", u"TOOLTIP_NOISE_LABEL"}, u"EUInt16", u"", u"mV",
     {{241},                                 {242},
      {243, 426, 244, NOISE_LIM_HI},         {245, 427, 246, NOISE_LIM_HIHI}}},
    {{247, u"SEG_LIMITS_TEXT_7", u"TOOLTIP_JITTER_PEAK_LABEL"}, u"EFloat", u"%5.1f", u"µs",
     {{248},                                 {kLastDashesId},
      {249, 428, 250, JITTER_PEAK_LIM_HI},   {251, 429, 252, JITTER_PEAK_LIM_HIHI}}},
};
// clang-format on
constexpr int kFirstHeadId = 202;
constexpr LabelKeys kSelectorLabel{253, u"SEG_LIMITS_TEXT_8", u"TOOLTIP_SET_SEGMENT_LIMITS_LABEL"};

constexpr int kMargin = 7, kColumnPitch = 84;

LimitGrid GridFor(int labelWidth) {
  return {kRows, kFirstHeadId, {kMargin, kMargin}, kMargin + labelWidth + 4 + LimitGrid::kIconRoom, kColumnPitch};
}

}  // namespace

CSegmentLimitsDlgBase::CSegmentLimitsDlgBase(const DialogSite& site, Selector selector)
    : CCustomDialogBase(site), selector_(selector) {
  CreateDialogItems(window_, Items(GridFor(0)));
  CSegmentLimitsDlgBase::UpdateTexts();
}

std::vector<ValueBinding> CSegmentLimitsDlgBase::Bindings() { return BindingsOf(kRows); }

std::vector<DialogItem> CSegmentLimitsDlgBase::Items(const LimitGrid& grid) const {
  std::vector<DialogItem> items = grid.Items();
  if (selector_ == Selector::With) {
    grid.AddSelector(items, kSelectorLabel.id, kSelectorId, 0, 106);
  } else {
    std::ranges::find(items, kLastDashesId, &DialogItem::id)->id = kLastDashesIdWithoutSelector;
  }
  return items;
}

void CSegmentLimitsDlgBase::SetSegment(int segment) {
  if (SegmentBlock::Exists(segment)) segment_ = segment;
}

void CSegmentLimitsDlgBase::UpdateTexts() {
  std::vector<LabelKeys> labels;
  for (const LimitRow& row : kRows) labels.push_back(row.label);
  if (selector_ == Selector::With) labels.push_back(kSelectorLabel);
  int labelWidth = 0;
  for (const LabelKeys& label : labels) {
    UpdateLabel(site_, window_, label);
    labelWidth = std::max(labelWidth, TextWidthInDialogUnits(window_.Child(label.id).GetText()));
  }
  const LimitGrid grid = GridFor(labelWidth);
  const Gui::Size units{grid.ColumnLeft(3) + LimitGrid::kCellWidth + kMargin, grid.RowTop(labels.size())};
  window_.Resize(Gui::FromDialogUnits(units));
  PlaceDialogItems(window_, Items(grid));
}
