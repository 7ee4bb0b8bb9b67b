#include "ui/deviceviews/OpenViews.h"

#include "interfaces/MenuIds.h"

namespace {

constexpr std::size_t kRecentViews = 5;

bool HoldsDialogs(ViewId viewId) {
  return SegmentOf(viewId, MenuIds::FieldDevices) || SegmentOf(viewId, MenuIds::PhysicalLayer) ||
         viewId == MenuIds::kResourceBlock;
}

}  // namespace

void COpenViews::OnViewActivated(ViewId viewId) {
  std::erase(viewIds_, viewId);
  viewIds_.push_front(viewId);
}

void COpenViews::RecycleViews(IUIController& controller) {
  if (!AreResourcesLow()) return;
  for (std::size_t index = viewIds_.size(); index-- > kRecentViews;) {
    const ViewId viewId = viewIds_[index];
    // The tabs of the active view may have pushed it down the list.
    if (HoldsDialogs(viewId) || viewId == controller.GetActiveViewId()) continue;
    viewIds_.erase(viewIds_.begin() + static_cast<std::ptrdiff_t>(index));
    controller.CloseView(viewId);
  }
}
