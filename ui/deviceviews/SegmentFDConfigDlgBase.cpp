#include "ui/deviceviews/SegmentFDConfigDlgBase.h"

#include "platform/text/Format.h"
#include "ui/deviceviews/DtmInfo.h"
#include "ui/deviceviews/LimitGrid.h"
#include "ui/deviceviews/SegmentBlock.h"

namespace {

using Kind = DialogItem::Kind;
using Page = CSegmentFDConfigDetailsDlg;
using enum SegmentBlock::Offset;

constexpr std::uint32_t kHelpId = 2050;
constexpr int kPageCount = 8;
constexpr int kTabsId = 332, kGroupId = 333, kFirstHeadId = 334;

// clang-format off
constexpr LimitRow kRows[] = {
    {{264, u"DEVICE_INFO_TEXT_7", u"TOOLTIP_FDSEGLIMITDLG_SIGNAL"}, u"EUInt16", u"", u"mV",
     {{338, 430, 348, SIG_LEV_MIN_LIM_LOLO}, {339, 431, 349, SIG_LEV_MIN_LIM_LO},
      {340, 432, 350, SIG_LEV_MAX_LIM_HI},   {341, 433, 351, SIG_LEV_MAX_LIM_HIHI}}},
    {{266, u"DEVICE_INFO_TEXT_9", u"TOOLTIP_FDSEGLIMITDLG_JITTER"}, u"EFloat", u"%5.1f", u"µs",
     {{342},                                 {343},
      {344, 434, 352, JITTER_PEAK_LIM_HI},   {345, 435, 353, JITTER_PEAK_LIM_HIHI}}},
};
// clang-format on
constexpr LabelKeys kResetLabel{346, u"DEVICE_INFO_TEXT_12", u"TOOLTIP_FDSEGLIMITDLG_MINMAXVALUE"};

constexpr int kMargin = 7;
constexpr Gui::Rect kTabsUnits{kMargin, kMargin, 516, 228};
constexpr int kGroupTop = kTabsUnits.Bottom() + 6;
/// The columns of the limits stand under those of the devices.
constexpr LimitGrid kGrid{
    kRows, kFirstHeadId, {kMargin + 7, kGroupTop + 13}, kMargin + Page::kFirstColumn, Page::kColumnPitch};

}  // namespace

CSegmentFDConfigDlgBase::CSegmentFDConfigDlgBase(const DialogSite& site, ResetCombo resetCombo, StatusIconSet icons)
    : CApplicationViewBase(site.controller, site.controller.GetFrameWindow()), site_(site), resetCombo_(resetCombo) {
  window_.SetHelpId(kHelpId);

  const DialogItem strip[] = {{Kind::TabStrip, kTabsId, kTabsUnits}};
  CreateDialogItems(window_, strip);
  tabs_ = Gui::TabStrip(window_.Child(kTabsId));
  for (int page = 0; page < kPageCount; ++page) tabs_.AddTab({});
  tabs_.OnSelected([this](int index) { OnTabChanged(index); });

  const Gui::Rect frame = tabs_.GetRect();
  const Gui::Rect pageRect{frame.x, frame.y + tabs_.TabHeight(), frame.width, frame.height - tabs_.TabHeight()};
  for (int page = 1; page <= kPageCount; ++page) pages_.emplace_back(site_, window_, pageRect, page, icons);
  OnTabChanged(0);

  const bool hasCombo = resetCombo == ResetCombo::With;
  const int bottom = kGrid.RowTop(std::size(kRows) + hasCombo);
  std::vector<DialogItem> items = kGrid.Items();
  items.insert(items.begin(), {Kind::GroupBox, kGroupId, {kMargin, kGroupTop, kTabsUnits.width, bottom - kGroupTop}});
  if (hasCombo) kGrid.AddSelector(items, kResetLabel.id, kResetComboId, 1, 96);
  CreateDialogItems(window_, items);
  SetScrollSize(Gui::FromDialogUnits(Gui::Size{kTabsUnits.Right() + kMargin, bottom + kMargin}));
}

std::vector<ValueBinding> CSegmentFDConfigDlgBase::Bindings() { return BindingsOf(kRows); }

void CSegmentFDConfigDlgBase::SetSegment(int segment) {
  if (SegmentBlock::Exists(segment)) segment_ = segment;
  if (segment_ == 0) return;
  BindLimits(segment_);
  for (CSegmentFDConfigDetailsDlg& page : pages_) page.BindParameters(SegmentBlock::Base(segment_));
}

void CSegmentFDConfigDlgBase::OnActivate() {
  if (IsActive()) return;
  SetupPages();
  tabs_.Select(0);
  OnTabChanged(0);
  CApplicationViewBase::OnActivate();
  FetchValues();
}

void CSegmentFDConfigDlgBase::UpdateUI(std::int32_t kind, const Text& text) {
  if (DtmInfo::OfNotification(kind, text).languageChanged) SetupPages();
}

void CSegmentFDConfigDlgBase::SetupPages() {
  for (int page = 0; page < kPageCount; ++page) {
    const Text key = Format(u"dev_%d_%d_config_pg_1_Label", page * Page::kDevices + 1, (page + 1) * Page::kDevices);
    tabs_.SetTabText(page, site_.GetText(key));
    pages_[page].UpdateTexts();
  }
  window_.Child(kGroupId).SetText(site_.GetText(u"DEVICE_INFO_TEXT_11"));
  for (const LimitRow& row : kRows) UpdateLabel(site_, window_, row.label);
  if (resetCombo_ == ResetCombo::With) UpdateLabel(site_, window_, kResetLabel);
}

void CSegmentFDConfigDlgBase::OnTabChanged(int index) const {
  for (int page = 0; page < kPageCount; ++page) pages_[page].GetHwnd().Show(page == index);
}
