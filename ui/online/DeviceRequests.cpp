/*
 * Turns what the model and dialogs want from the device into calls on the DTM's parameter access.
 * Single reads and writes share one helper that takes the method to call, while whole views go
 * through the edit session. Results of these calls are passed to CheckResult.
 */
#include "ui/online/DeviceRequests.h"

#include "dtm/foundation/Conversions.h"
#include "interfaces/DeviceViews.h"
#include "interfaces/EditSessionCommands.h"
#include "ui/deviceviews/SegmentBlock.h"

namespace Online {

namespace {

void Request(decltype(&IParameterAccess::ReadRequest) request, const DialogSite& site, const Text& sender,
             std::uint32_t parameterId) {
  if (!site.access) return;
  VARIANT_BOOL queued = VARIANT_FALSE;
  CheckResult((*site.access.*request)(site.application, sender, static_cast<std::int32_t>(parameterId), VARIANT_FALSE,
                                      &queued));
}

}  // namespace

void RequestWrite(const DialogSite& site, std::uint32_t parameterId) {
  Request(&IParameterAccess::WriteRequest, site, site.controller.GetUiInstanceId(), parameterId);
}

void RequestReadBack(const DialogSite& site, std::uint32_t parameterId) {
  // The control cancels the reads that bear its name.
  Request(&IParameterAccess::ReadRequest, site, {}, parameterId);
}

void RequestView(const DialogSite& site, const Text& name) {
  if (!site.access) return;
  VARIANT_BOOL queued = VARIANT_FALSE;
  CheckResult(site.access->ManageEditSession(site.application, EditSession::kReadView, name, &queued));
}

void RequestSegmentView(const DialogSite& site, int segment, int view) {
  // Segment and view count from 1 but the table from 0: segment 2, view 3 gives kSegments[1][2].
  // The view is not checked here, so callers keep it within 1 to 4.
  if (SegmentBlock::Exists(segment)) RequestView(site, DeviceViews::kSegments[segment - 1][view - 1]);
}

bool IsIdentityCheckNeeded(const DialogSite& site) {
  const ComPtr<IDTMBaseServices> services = site.access.Query<IDTMBaseServices>();
  Variant answer;
  if (services) services->GetItem(u"IsIdentityCheckNeeded", &answer);
  const Text text = answer.ToText();
  // The empty text is tested first, so it never reaches ToBool.
  return text.empty() || CConversions::ToBool(text);
}

}  // namespace Online
