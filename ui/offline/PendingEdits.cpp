#include "ui/offline/PendingEdits.h"

#include <algorithm>

#include "dtm/foundation/Conversions.h"
#include "interfaces/MenuIds.h"
#include "ui/deviceviews/MethodProxy.h"
#include "ui/deviceviews/SegmentBlock.h"
#include "ui/deviceviews/SegmentFDConfigDlgBase.h"
#include "ui/deviceviews/SegmentLimitsDlgBase.h"
#include "ui/deviceviews/UserPlace.h"

namespace Offline {

namespace {

/// The segment for which a dialog binds the parameter; 0 when it does not.
int SegmentOf(std::uint32_t parameterId, const std::vector<ValueBinding>& bindings) {
  for (int segment = 1; segment <= SegmentBlock::kCount; ++segment) {
    if (std::ranges::count(bindings, parameterId - SegmentBlock::Base(segment), &ValueBinding::offset)) return segment;
  }
  return 0;
}

/// The views with a field for an edited parameter. The DTM names those that it describes; the dialogs are our own, and
/// the page of the limits is named besides its view.
std::set<ViewId> ViewsThatShow(const XmlNode& edit, std::uint32_t parameterId) {
  std::set<ViewId> viewIds;
  for (const XmlNode& entry : edit.SelectNodes(u"./Entry")) {
    viewIds.insert(CConversions::ToULongNoCheck(entry.GetAttribute(u"viewID")));
  }
  if (const int segment = SegmentOf(parameterId, CSegmentLimitsDlgBase::Bindings())) {
    viewIds.insert({MenuIds::PhysicalLayer(segment), MenuIds::Limits(segment)});
  }
  if (const int segment = SegmentOf(parameterId, CSegmentFDConfigDlgBase::Bindings())) {
    viewIds.insert(MenuIds::FieldDevices(segment));
  }
  return viewIds;
}

}  // namespace

PendingEdits::PendingEdits(const Text& ofDtm, const IUIController& controller, const ParameterIds& unseenBefore) {
  for (const auto& [viewId, view] : controller.GetViews()) {
    // What he enters for a method is none of the data set's values.
    if (viewId != CMethodProxy::kMethodViewId) level = std::max(level, view->GetSummarizedInfo().inputLevel);
  }
  if (ofDtm.empty()) return;

  const ViewId activeViewId = controller.GetActiveViewId();
  const IApplicationView* const page = ShownPageOf(controller.FindView(activeViewId));
  for (const XmlNode& edit : XmlDocument::Parse(ofDtm).SelectNodes(u"//Edit")) {
    level = std::max(level, edit.GetAttribute(u"valid") == u"1" ? kLevelModified : kLevelInvalid);
    const Text tag = edit.GetAttribute(u"parameterID");
    const std::uint32_t id = CConversions::ToULongNoCheck(tag);
    committed.insert(id);

    std::set<ViewId> viewIds = ViewsThatShow(edit, id);
    const bool isInFront = page && (page->HasControl(tag) || viewIds.contains(page->GetViewId()));
    const bool isOnTabThatHeLeft = viewIds.contains(activeViewId) && !unseenBefore.contains(id);
    if (isInFront || isOnTabThatHeLeft) continue;
    unseen.insert(id);
    viewsOfUnseen.merge(viewIds);
  }
}

}  // namespace Offline
