#include "ui/online/SegmentLimitsDlg.h"

#include "interfaces/UpdateKinds.h"
#include "ui/deviceviews/DtmInfo.h"
#include "ui/deviceviews/SegmentBlock.h"
#include "ui/online/DeviceRequests.h"

namespace Online {

CSegmentLimitsDlg::CSegmentLimitsDlg(const DialogSite& site)
    : CSegmentLimitsDlgBase(site, Selector::With),
      limits_(site_, window_, Bindings(),
              {.listId = kSelectorId,
               .offset = SegmentBlock::RESET_SEG_LIMITS,
               .keyPrefix = u"SEG_LIMITS_TEXT_",
               .firstKey = 9,
               .valueCount = 7}) {}

void CSegmentLimitsDlg::Activate() {
  CSegmentLimitsDlgBase::Activate();
  UpdateTexts();
  limits_.Bind(GetSegment());
  limits_.ShowAllNotAvailable();
  if (!IsIdentityCheckNeeded(site_)) limits_.RequestViewData2();
}

void CSegmentLimitsDlg::UpdateUI(std::int32_t kind, const Text& text) {
  if (kind == UpdateKind::kParameterChanged && IsActive())
    limits_.OnParameterChanged(CConversions::ToULongNoCheck(text));
  if (kind == UpdateKind::kDownloadEnded && IsActive()) limits_.RequestViewData2();
  limits_.OnDtmState(DtmInfo::OfNotification(kind, text).state);
  CSegmentLimitsDlgBase::UpdateUI(kind, text);
}

void CSegmentLimitsDlg::UpdateTexts() {
  CSegmentLimitsDlgBase::UpdateTexts();
  limits_.UpdateTexts();
}

}  // namespace Online
