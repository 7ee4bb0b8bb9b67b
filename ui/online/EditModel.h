#pragma once

#include "interfaces/ClassIds.h"
#include "ui/deviceviews/ParameterEditModel.h"
#include "ui/framework/control/ControlIdentity.h"
#include "ui/online/ConsistencyUploaderProxy.h"
#include "ui/online/ControlData.h"
#include "ui/online/ControlFactory.h"
#include "ui/online/TimerView.h"

namespace Online {

/// Shows the device's own values and writes each change to it at once. It never waits for the device: it queues reads
/// and writes in the DTM, and takes their results from notifications.
class CEditModel final : public CParameterEditModel {
 public:
  static constexpr ControlIdentity kIdentity{
      kOnlineControlProgId, u"{260983F9-6884-486B-B52B-B266756D997F}"_guid, {583, 477}};

  CEditModel() : CParameterEditModel(kOnlineApplication, u"ONLINEUI_MSGBOX_TITLE", kOpenViewLimit) {}

  void Start() override;
  /// Refuses while a method runs.
  bool CanClose() override;
  void Shutdown() override;
  void UpdateUI(std::int32_t kind, const Text& text) override;
  /// Only while the DTM is online, or a method runs.
  bool IsWriteAllowed() const override;
  void UpdateDataStatus(ViewId viewId) override;
  void EnableToolbarButtons(bool enable) override;

 private:
  friend CConsistencyUploaderProxy;
  static constexpr std::size_t kOpenViewLimit = 20;

  // The frame, in EditModel.cpp.
  void StartConsistencyCheck();
  void StartNamurStatusTimer();
  void ShowDeviceStatus(const Text& status);
  /// Marks what the tree says of the device as not available.
  void WithdrawDeviceStatus();
  void RefreshFrame() override;
  void RefreshFrameAndClearMessage();
  void UpdateOnlineState(const Text& state);

  // What comes from the DTM and the clock, in EditModelNotifications.cpp.
  void OnDtmInfo(const DtmInfo& info);
  void ShowParameter(const Text& parameterId) const;
  void OnTimer(CTimerView::Timer timer);

  // What the user does, in EditModelEvents.cpp.
  bool OnAction(CActionEvent& event) override;
  void OnClose() const;
  void PrintRequest() const;
  bool OnValueSet(CSetEvent& event, const std::optional<Text>& value) override;
  void ApplyValue(CSetEvent& event, const Text& value);
  void RefreshAfter(const CUIEventBase& event) override;

  // The views, in EditModelViews.cpp.
  /// Has the device read for the physical layer of a segment; nothing for any other view.
  void RequestSegmentViewData(ViewId viewId);
  bool OnViewActivated(CViewActivatedEvent& event) override;
  std::unique_ptr<CSegmentFDConfigDlgBase> CreateSegmentFDConfigView() const override;
  void RefreshRebuiltView(const CUserPlace& place) override;
  /// Shows what the DTM holds, asks for it to be read from the device, and starts the cyclic refresh.
  void UpdateActiveView(Fields fields);
  void RequestReads(const std::vector<std::uint32_t>& parameterIds) const;
  void CancelReadRequests() const;

  CConsistencyUploaderProxy consistencyUploaderProxy_{*this};
  CControlFactory controlFactory_;
  std::unique_ptr<CTimerView> timerView_;  ///< from the start on
  std::uint32_t cyclicTimeInterval_ = 5000;
  std::vector<std::uint32_t> refreshingParameterIds_;  ///< of the active view
  Text deviceStatus_;                                  ///< the states of the tree's entries, as they are shown
  bool isDtmOnline_ = false;
  bool firstStateReportPending_ = true;
  bool awaitsNavigationStatus_ = false;
  bool isShutDown_ = false;
};

}  // namespace Online
