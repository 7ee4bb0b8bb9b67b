/*
 * Hosts the trace pages behind a tab strip and lays them out. A page has the same index in pages_
 * as its tab, which selection, texts and focus rely on. Announcements and edit states go to all
 * pages, so a hidden one keeps recording. The constructor creates the tabs and pages before it
 * connects the handlers, which use both.
 */
#include "ui/observe/SegmentTraceViewDialog.h"

#include "dtm/foundation/Conversions.h"
#include "platform/text/Format.h"
#include "ui/framework/util/DialogTemplate.h"
#include "ui/observe/EditModel.h"

namespace Observe {

namespace {

constexpr int kPageCount = 8;
// Fits the gap in the page's item ids between kStartStopButton, 213, and kSegmentBox, 215.
constexpr int kTabsId = 214;
constexpr DialogItem kItems[] = {{DialogItem::Kind::TabStrip, kTabsId, {0, 0, 520, 270}}};
/// A view that has no room for the tabs at this size scrolls.
constexpr Gui::Size kLeastTabs = Gui::FromDialogUnits(kItems[0].units).Extent();
constexpr int kBelowTabs = 7;

}  // namespace

CSegmentTraceViewDialog::CSegmentTraceViewDialog(const CEditModel& model, ViewId viewId)
    : CApplicationViewBase(model.GetController(), model.GetController().GetFrameWindow(), viewId) {
  CreateDialogItems(window_, kItems);
  tabs_ = Gui::TabStrip(window_.Child(kTabsId));
  CreatePages(model);
  tabs_.OnSelected([this](int index) { OnTabSelChange(index); });
  window_.OnSize([this] { OnSize(); });
  OnTabSelChange(0);
  OnSize();
}

void CSegmentTraceViewDialog::CreatePages(const CEditModel& model) {
  // Built once, since all pages start on segment 1.
  const Text chart = BuildChartXml(1, controller_.GetTextResource());
  for (int number = 1; number <= kPageCount; ++number) {
    // This caption holds until UpdateTexts puts in the word from the text resource.
    tabs_.AddTab(Format(u"View %d", number));
    pages_.push_back(std::make_unique<CSegmentTracePageDlg>(model, window_));
    pages_.back()->ParseChartXml(1, chart);
  }
}

void CSegmentTraceViewDialog::OnSize() {
  SetScrollSize({kLeastTabs.width, kLeastTabs.height + kBelowTabs});
  const Gui::Size room = window_.ClientSize();
  // Each direction is limited on its own: with a least size of 500 by 300, a room of 600 by 200
  // gives 600 by 300, and the view scrolls vertically.
  const Gui::Size size{std::max(room.width, kLeastTabs.width), std::max(room.height - kBelowTabs, kLeastTabs.height)};
  tabs_.Resize(size);
  const int tabHeight = tabs_.TabHeight();
  for (const auto& page : pages_) {
    // The page ends 2 above the lower edge of the tabs: with a height of 300 and tabs of 20 it
    // starts at 25 and is 273 high.
    page->GetHwnd().SetRect({0, tabHeight + 5, size.width - 5, size.height - tabHeight - 7});
    // The excess over the least size, not over the last one, as StretchPlot starts from the
    // template's frame again.
    page->StretchPlot({size.width - kLeastTabs.width, size.height - kLeastTabs.height});
  }
}

void CSegmentTraceViewDialog::OnTabSelChange(int selected) {
  for (int index = 0; index < kPageCount; ++index) pages_[index]->GetHwnd().Show(index == selected);
}

void CSegmentTraceViewDialog::OnDataAvailable(const Text& parameterId) {
  const auto id = static_cast<ParameterId>(CConversions::ToLong(parameterId));
  for (const auto& page : pages_) page->AcquireSample(id);
}

void CSegmentTraceViewDialog::UpdateEditStates() {
  const bool isAllowed = controller_.IsWriteAllowed();
  // Has to be noted before the pages are disabled, as that can take the focus away.
  const bool hadFocus = static_cast<bool>(window_.FocusedWindow());
  for (const auto& page : pages_) page->EnablePage(isAllowed);
  // While the lists are disabled the view stands in for them, so that F1 works.
  if (hadFocus && !window_.FocusedWindow()) window_.SetFocus();
  // Passes the focus on only if the view itself holds it, so a list the user is working in keeps
  // it.
  if (!isAllowed || !window_.HasFocus()) return;
  const std::vector<Gui::Window> stops = pages_[tabs_.Selection()]->GetHwnd().TabStops();
  if (!stops.empty()) stops.front().SetFocus();  // there are none behind another control
}

void CSegmentTraceViewDialog::UpdateTexts() {
  const Text word = controller_.GetTextResource().GetText(u"OBSERVEUI_DIALOG_TEXT_11");
  for (int index = 0; index < kPageCount; ++index) {
    tabs_.SetTabText(index, Format(u"%s %d", word, index + 1));
    pages_[index]->UpdateTexts();
  }
}

}  // namespace Observe
