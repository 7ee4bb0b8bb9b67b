#include "ui/deviceviews/SegmentFDConfigDetailsDlg.h"

#include "ui/deviceviews/DialogTexts.h"
#include "ui/deviceviews/SegmentBlock.h"
#include "ui/framework/util/DialogTemplate.h"

namespace {

using Kind = DialogItem::Kind;
using Page = CSegmentFDConfigDetailsDlg;
using enum SegmentBlock::Offset;

/// From the record of one field device to that of the next.
constexpr std::uint32_t kRecordStep = 0x1000;

constexpr struct Row {
  LabelKeys label;
  std::uint32_t member;
  const char16_t* valueType;
  int width;
  const char16_t* unit = nullptr;
} kRows[] = {
    {{256, u"DEVICE_INFO_TEXT_2", u"TOOLTIP_SEGFDCFG_ADDRESS"}, FD_ADDRESS, u"EUInt8", 45},
    {{260, u"DEVICE_INFO_TEXT_3", u"TOOLTIP_SSEGFDCFG_LIVE"}, FD_LIVE, u"ReadOnlyTextEnum", 96},
    {{261, u"DEVICE_INFO_TEXT_4", u"TOOLTIP_SSEGFDCFG_SIGSTATUS"}, FD_STATUS, u"ReadOnlyTextEnum", 96},
    {{262, u"DEVICE_INFO_TEXT_5", u"TOOLTIP_SSEGFDCFG_JITSTATUS"}, FD_JITTER_STATUS, u"ReadOnlyTextEnum", 96},
    {{263, u"DEVICE_INFO_TEXT_6", u"TOOLTIP_SSEGFDCFG_SIGMIN"}, FD_SIGLEV_MIN, u"EUInt16", 45, u"mV"},
    {{264, u"DEVICE_INFO_TEXT_7", u"TOOLTIP_SSEGFDCFG_SIGNAL"}, FD_SIGLEV_AKT, u"EUInt16", 45, u"mV"},
    {{265, u"DEVICE_INFO_TEXT_8", u"TOOLTIP_SSEGFDCFG_SIGMAX"}, FD_SIGLEV_MAX, u"EUInt16", 45, u"mV"},
    {{266, u"DEVICE_INFO_TEXT_9", u"TOOLTIP_SSEGFDCFG_JITTER"}, FD_JITTER_AKT, u"EFloat", 45, u"µs"},
    {{267, u"DEVICE_INFO_TEXT_10", u"TOOLTIP_SSEGFDCFG_JITMAX"}, FD_JITTER_MAX, u"EFloat", 45, u"µs"},
};

/// A status is also shown as a symbol, beside the value that it rates.
constexpr struct Symbol {
  std::uint32_t status, beside;
  int firstId;
} kSymbols[] = {{FD_STATUS, FD_SIGLEV_AKT, 324}, {FD_JITTER_STATUS, FD_JITTER_AKT, 325}};

constexpr int kGroupIds[Page::kDevices] = {257, 258, 108, 259};
constexpr int kFirstEditId = 268, kFirstUnitId = 304;

int SymbolId(const Symbol& symbol, int slot) { return symbol.firstId + slot * static_cast<int>(std::size(kSymbols)); }
int RowTop(const Row& row) { return 22 + 20 * static_cast<int>(&row - kRows); }

/// Makes the items, and says what the edits show.
std::vector<ValueBinding> CreateItems(const Gui::Window& page) {
  std::vector<DialogItem> items;
  std::vector<ValueBinding> bindings;
  for (const Row& row : kRows) items.push_back({Kind::Label, row.label.id, {7, RowTop(row) + 3, 60, 8}});
  int editId = kFirstEditId, unitId = kFirstUnitId;
  for (int slot = 0; slot < Page::kDevices; ++slot) {
    const int x = Page::kFirstColumn + Page::kColumnPitch * slot;
    items.push_back({Kind::GroupBox, kGroupIds[slot], {x - 5, 7, 106, 197}});
    for (const Row& row : kRows) {
      const int top = RowTop(row);
      bindings.push_back({slot * kRecordStep + row.member, row.valueType, u"", editId, 0, row.unit ? unitId : 0});
      items.push_back({Kind::ReadOnlyEdit, editId++, {x, top, row.width, 14}});
      if (row.unit) items.push_back({Kind::Label, unitId++, {x + 49, top + 3, 15, 8}, row.unit});
      for (const Symbol& symbol : kSymbols) {
        if (symbol.beside == row.member) items.push_back({Kind::Icon, SymbolId(symbol, slot), {x + 70, top, 14, 14}});
      }
    }
  }
  CreateDialogItems(page, items);
  return bindings;
}

}  // namespace

CSegmentFDConfigDetailsDlg::CSegmentFDConfigDetailsDlg(const DialogSite& site, const Gui::Window& parent,
                                                       const Gui::Rect& rect, int page, StatusIconSet icons)
    : site_(site),
      window_(Gui::Panel::Create(parent, rect)),
      firstDevice_(1 + (page - 1) * kDevices),
      icons_(icons),
      edits_(site, window_, CreateItems(window_)) {}

void CSegmentFDConfigDetailsDlg::BindParameters(std::uint32_t segmentBase) {
  firstRecord_ = segmentBase + DEV_DIAG_1 + (firstDevice_ - 1) * kRecordStep;
  edits_.Bind(firstRecord_);
  for (const CSegmentLimitEditControl& edit : edits_) {
    StatusIconOf(edit).SetName(CConversions::ToString(edit.GetParameterId()));
  }
  Clear();
}

void CSegmentFDConfigDetailsDlg::Clear() {
  for (CSegmentLimitEditControl& edit : edits_) {
    edit.Clear();
    StatusIconOf(edit).SetImage(CSharedIcons::GetIcon(Icons::kBlank));
  }
}

void CSegmentFDConfigDetailsDlg::UpdateTexts() const {
  const Text device = site_.GetText(u"DEVICE_INFO_TEXT_1") + u" ";
  for (int slot = 0; slot < kDevices; ++slot) {
    window_.Child(kGroupIds[slot]).SetText(device + CConversions::ToString(firstDevice_ + slot));
  }
  for (const Row& row : kRows) UpdateLabel(site_, window_, row.label);
}

bool CSegmentFDConfigDetailsDlg::OnParameterUpdated(std::uint32_t parameterId) {
  CSegmentLimitEditControl* edit = edits_.Find(parameterId);
  if (edit) Refresh(*edit);
  return edit != nullptr;
}

void CSegmentFDConfigDetailsDlg::RefreshAll() {
  for (CSegmentLimitEditControl& edit : edits_) Refresh(edit);
}

void CSegmentFDConfigDetailsDlg::Refresh(CSegmentLimitEditControl& edit) const {
  edit.Refresh(false);
  UpdateStatusIcon(edit);
}

void CSegmentFDConfigDetailsDlg::UpdateStatusIcon(const CSegmentLimitEditControl& edit) const {
  const Gui::Picture icon = StatusIconOf(edit);
  const IParameterDescription* status = edit.GetDescription();
  if (!icon || !status) return;
  const std::uint32_t value = status->IsAvailable() ? CConversions::ToULongNoCheck(status->GetValue()) : 0;
  icon.SetImage(CSharedIcons::GetIcon(StatusValueIcon(value, icons_)));
}

Gui::Picture CSegmentFDConfigDetailsDlg::StatusIconOf(const CSegmentLimitEditControl& edit) const {
  const std::uint32_t offset = edit.GetParameterId() - firstRecord_;
  const auto symbol = std::ranges::find(kSymbols, offset % kRecordStep, &Symbol::status);
  if (symbol == std::end(kSymbols)) return {};
  return Gui::Picture(window_.Child(SymbolId(*symbol, static_cast<int>(offset / kRecordStep))));
}
