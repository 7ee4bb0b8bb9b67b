#include "ui/online/SegmentFDConfigDlg.h"

#include "interfaces/UpdateKinds.h"
#include "ui/deviceviews/DtmInfo.h"
#include "ui/deviceviews/SegmentBlock.h"
#include "ui/online/DeviceRequests.h"

namespace Online {

namespace {

constexpr int kReadTimer = 1001;
constexpr std::uint32_t kReadPeriod = 60000;

}  // namespace

CSegmentFDConfigDlg::CSegmentFDConfigDlg(const DialogSite& site)
    : CSegmentFDConfigDlgBase(site, ResetCombo::With, StatusIconSet::Online),
      limits_(site_, window_, Bindings(),
              {.listId = kResetComboId,
               .offset = SegmentBlock::RESET_MIN_MAX,
               .keyPrefix = u"RESET_MIN_MAX_COMBO_TEXT_",
               .firstKey = 1,
               .valueCount = 2}) {}

void CSegmentFDConfigDlg::FetchValues() {
  ClearRecords();
  limits_.ShowAllNotAvailable();
  limits_.RequestViewData2();
  RequestViewData3();
  window_.SetTimer(kReadTimer, kReadPeriod, [this] { RequestViewData3(); });
}

void CSegmentFDConfigDlg::OnDeactivate() {
  window_.KillTimer(kReadTimer);
  CSegmentFDConfigDlgBase::OnDeactivate();
}

void CSegmentFDConfigDlg::UpdateUI(std::int32_t kind, const Text& text) {
  if (kind == UpdateKind::kParameterChanged && IsActive()) OnParameterUpdated(CConversions::ToULongNoCheck(text));
  if (kind == UpdateKind::kDownloadEnded && IsActive()) limits_.RequestViewData2();
  const Text state = DtmInfo::OfNotification(kind, text).state;
  limits_.OnDtmState(state);
  if (!state.empty() && state != u"Online") ClearRecords();
  CSegmentFDConfigDlgBase::UpdateUI(kind, text);
}

void CSegmentFDConfigDlg::SetupPages() {
  CSegmentFDConfigDlgBase::SetupPages();
  limits_.UpdateTexts();
}

void CSegmentFDConfigDlg::ClearRecords() {
  for (CSegmentFDConfigDetailsDlg& page : pages_) page.Clear();
}

void CSegmentFDConfigDlg::RequestViewData3() const { RequestSegmentView(site_, GetSegmentNumber(), 3); }

void CSegmentFDConfigDlg::OnParameterUpdated(std::uint32_t parameterId) {
  if (limits_.OnParameterChanged(parameterId)) return;
  for (CSegmentFDConfigDetailsDlg& page : pages_) {
    if (page.OnParameterUpdated(parameterId)) return;
  }
}

}  // namespace Online
