#include "ui/deviceviews/ResourceDetailsDlgBase.h"

#include "ui/deviceviews/DialogTexts.h"
#include "ui/framework/util/DialogTemplate.h"

namespace {

using Kind = DialogItem::Kind;

constexpr std::uint32_t kHelpId = 3050;
constexpr Gui::Size kUnits{413, 234};
constexpr int kRowCount = 10, kFirstRowHeadId = 358;
constexpr const char16_t* kTextKey = u"RESOURCE_BLOCK_TEXT_";

/// A member of the modules' records, in a column wide enough for its longest text.
constexpr struct Column {
  std::uint32_t member;
  int headId, textNumber;
  int x, width;
  int editIds[kRowCount];
} kColumns[] = {
    {0x0E, 354, 1, 53, 126, {369, 370, 371, 372, 373, 374, 375, 376, 377, 378}},
    {0x0F, 355, 2, 185, 90, {380, 381, 382, 383, 384, 385, 386, 387, 388, 389}},
    {0x10, 356, 3, 281, 58, {391, 392, 393, 394, 395, 396, 397, 398, 399, 401}},
    {0x11, 357, 4, 345, 58, {403, 404, 405, 406, 407, 408, 409, 410, 411, 412}},
};

/// Each row shows the record that follows that of the row above.
constexpr struct Page {
  std::uint32_t firstRecord;
  int rowCount, firstTextNumber;
} kPages[] = {{0x031B9000, kRowCount, 5}, {0x031C3000, 8, 15}};
constexpr std::uint32_t kRecordStep = 0x1000;

const Page* FindPage(int page) { return page >= 1 && page <= std::ssize(kPages) ? &kPages[page - 1] : nullptr; }

/// Makes the grid, and says row by row what its edits show.
std::vector<ValueBinding> CreateGrid(const Gui::Window& dialog) {
  std::vector<DialogItem> items;
  std::vector<ValueBinding> bindings;
  for (const Column& column : kColumns) items.push_back({Kind::Label, column.headId, {column.x, 8, column.width, 8}});
  for (int row = 0; row < kRowCount; ++row) {
    const int top = 20 + 20 * row;
    items.push_back({Kind::Label, kFirstRowHeadId + row, {7, top + 3, 44, 8}});
    for (const Column& column : kColumns) {
      items.push_back({Kind::ReadOnlyEdit, column.editIds[row], {column.x, top, column.width, 14}});
      bindings.push_back({row * kRecordStep + column.member, u"ReadOnlyText", u"", column.editIds[row]});
    }
  }
  dialog.Resize(Gui::FromDialogUnits(kUnits));
  CreateDialogItems(dialog, items);
  return bindings;
}

}  // namespace

CResourceDetailsDlgBase::CResourceDetailsDlgBase(const DialogSite& site)
    : CCustomDialogBase(site), edits_(site_, window_, CreateGrid(window_)) {
  window_.SetHelpId(kHelpId);
}

void CResourceDetailsDlgBase::Activate() {
  CCustomDialogBase::Activate();
  UpdateTexts();
  BindParameters();
}

void CResourceDetailsDlgBase::BindParameters() {
  if (const Page* page = FindPage(page_)) edits_.Bind(page->firstRecord, page->rowCount * std::size(kColumns));
}

void CResourceDetailsDlgBase::UpdateTexts() {
  for (const Column& column : kColumns) {
    SetLabelText(window_.Child(column.headId), GetNumberedText(site_, kTextKey, column.textNumber));
  }
  const Page* page = FindPage(page_);
  if (!page) return;
  for (int row = 0; row < kRowCount; ++row) {
    const bool isUsed = row < page->rowCount;
    const Gui::Window head = window_.Child(kFirstRowHeadId + row);
    if (isUsed) SetLabelText(head, GetNumberedText(site_, kTextKey, page->firstTextNumber + row));
    head.Show(isUsed);
    for (const Column& column : kColumns) window_.Child(column.editIds[row]).Show(isUsed);
  }
}
