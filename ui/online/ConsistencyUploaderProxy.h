#pragma once

#include "platform/text/Text.h"
#include "ui/deviceviews/PendingRefresh.h"
#include "ui/framework/model/States.h"

namespace Online {

class CEditModel;

/// Follows the two runs that the DTM makes before its values can be trusted: the check of the device's identity, and
/// the upload of the values that others depend on. Shows their progress, keeps the user from navigating meanwhile, and
/// gives the frame back at the end of each.
class CConsistencyUploaderProxy {
 public:
  /// The control's own notification, without text: a run is about to begin.
  static constexpr std::int32_t kLoading = 999;

  explicit CConsistencyUploaderProxy(CEditModel& editModel) : editModel_(editModel) {}

  /// Whether it has taken the notification.
  bool UpdateUI(std::int32_t kind, const Text& text);
  bool IsRunning() const { return isRunning_; }
  /// Refreshes the frame, and selects the view that the user is in.
  void RestoreView() const;

 private:
  void ShowText(const Text& key) const;
  void BeginRun(const Text& key);
  void OnUploadEnded(const Text& result);
  void OnIdentityCheckEnded(const Text& result);
  void ReportUploadFailure() const;
  void EndRun();

  CEditModel& editModel_;
  bool isRunning_ = false;
  CPendingRefresh pendingRefresh_;
};

}  // namespace Online
