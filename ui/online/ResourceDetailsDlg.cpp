/*
 * Keeps the resource details current while the dialog is active, by requesting their view at once
 * and then every 60 seconds, and refreshing each edit as its parameter is reported.
 */
#include "ui/online/ResourceDetailsDlg.h"

#include "interfaces/DeviceViews.h"
#include "interfaces/UpdateKinds.h"
#include "ui/online/DeviceRequests.h"

namespace Online {

namespace {

constexpr int kReadTimer = 1000;
constexpr std::uint32_t kReadPeriod = 60000;

}  // namespace

void CResourceDetailsDlg::Activate() {
  CResourceDetailsDlgBase::Activate();
  // While the check is needed neither the first request nor the timer starts, and only the next
  // activation asks again.
  if (IsIdentityCheckNeeded(site_)) return;
  RequestData();
  window_.SetTimer(kReadTimer, kReadPeriod, [this] { RequestData(); });
}

void CResourceDetailsDlg::Deactivate() {
  CResourceDetailsDlgBase::Deactivate();
  window_.KillTimer(kReadTimer);
}

void CResourceDetailsDlg::UpdateUI(std::int32_t kind, const Text& text) {
  if (kind == UpdateKind::kParameterChanged && IsActive()) RefreshParameter(text);
  CResourceDetailsDlgBase::UpdateUI(kind, text);
}

void CResourceDetailsDlg::RequestData() const { RequestView(site_, DeviceViews::kResource[2]); }

void CResourceDetailsDlg::RefreshParameter(const Text& parameterId) {
  // Ids that belong to none of the edits are passed over.
  if (auto* edit = edits_.Find(CConversions::ToULongNoCheck(parameterId))) edit->Refresh(false);
}

}  // namespace Online
