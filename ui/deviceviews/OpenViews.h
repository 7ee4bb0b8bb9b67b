#pragma once

#include <deque>

#include "ui/framework/model/IUIController.h"

/// The views and tab pages that the user has been in. When they become many, the older views are closed; they are built
/// anew when he comes back.
class COpenViews {
 public:
  /// From that many on, resources count as low.
  explicit COpenViews(std::size_t limit) : limit_(limit) {}

  void OnViewActivated(ViewId viewId);
  /// Spares the five most recent, and the views that hold the device's own dialogs.
  void RecycleViews(IUIController& controller);

 private:
  bool AreResourcesLow() const { return viewIds_.size() >= limit_; }

  const std::size_t limit_;
  std::deque<ViewId> viewIds_;  ///< the most recent first
};

/// The segment, from 1 to 8, for which one of the functions of MenuIds.h gives the id; else 0.
constexpr int SegmentOf(ViewId viewId, ViewId (*idOfSegment)(int)) {
  int segment = 8;
  while (segment > 0 && idOfSegment(segment) != viewId) --segment;
  return segment;
}
