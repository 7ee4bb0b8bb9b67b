#include "ui/offline/PendingEdits.h"

#include <algorithm>

#include "dtm/foundation/Conversions.h"
#include "interfaces/MenuIds.h"
#include "ui/deviceviews/MethodProxy.h"
#include "ui/deviceviews/SegmentFDConfigDlgBase.h"

namespace Offline {

namespace {

std::set<ViewId> ViewsThatShow(const XmlNode& edit) {
  std::set<ViewId> viewIds;
  for (const XmlNode& entry : edit.SelectNodes(u"./Entry")) {
    viewIds.insert(CConversions::ToULongNoCheck(entry.GetAttribute(u"viewID")));
  }
  // The view of the field devices is our own: the DTM does not know what it shows.
  const std::uint32_t parameterId = CConversions::ToULongNoCheck(edit.GetAttribute(u"parameterID"));
  if (const int segment = CSegmentFDConfigDlgBase::SegmentOfLimit(parameterId)) {
    viewIds.insert(MenuIds::FieldDevices(segment));
  }
  return viewIds;
}

}  // namespace

PendingEdits::PendingEdits(const Text& ofDtm, const IUIController& controller) {
  for (const auto& [viewId, view] : controller.GetViews()) {
    // What he enters for a method is none of the data set's values.
    if (viewId != CMethodProxy::kMethodViewId) level = std::max(level, view->GetSummarizedInfo().inputLevel);
  }
  if (ofDtm.empty()) return;
  for (const XmlNode& edit : XmlDocument::Parse(ofDtm).SelectNodes(u"//Edit")) {
    level = std::max(level, edit.GetAttribute(u"valid") == u"1" ? kLevelModified : kLevelInvalid);
    std::set<ViewId> viewIds = ViewsThatShow(edit);
    if (viewIds.contains(controller.GetActiveViewId())) continue;
    someAreUnseen = true;
    viewsOfUnseen.merge(viewIds);
  }
}

}  // namespace Offline
