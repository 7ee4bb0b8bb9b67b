#pragma once

#include "interfaces/ClassIds.h"
#include "ui/deviceviews/ParameterEditModel.h"
#include "ui/framework/control/ControlIdentity.h"
#include "ui/offline/PendingEdits.h"

namespace Offline {

/// Edits the data set and never touches the device. A committed value goes to the DTM at once, and is pending there
/// until the user applies or discards it. The DTM tells which are; the views add what has not got that far.
class CEditModel final : public CParameterEditModel {
 public:
  static constexpr ControlIdentity kIdentity{
      kOfflineControlProgId, u"{CDFDF110-50D3-42B6-9171-9CD74B27158F}"_guid, {586, 469}};

  CEditModel() : CParameterEditModel(kOfflineApplication, u"OFFLINEUI_MSGBOX_TITLE", kOpenViewLimit) {}

  void SetUserLevel(const Text& level) override;
  void Start() override;
  /// Asks the user about pending values. Refuses while a method runs.
  bool CanClose() override;
  void Shutdown() override;
  void UpdateUI(std::int32_t kind, const Text& text) override;
  /// Also decides which buttons are enabled.
  void UpdateDataStatus(ViewId viewId) override;

 private:
  static constexpr std::size_t kOpenViewLimit = 10;

  // The frame and the edit session, in EditModel.cpp.
  enum class Decision { Apply, Discard, Stay };
  void RefreshFrame() override;
  void SetupActionArea() const;
  void ShowDataSourceState() const;
  void EnableActions(const PendingEdits& pending) const;
  PendingEdits GetPendingEdits() const;
  Decision AskToApply(const Text& key, EDefaultButton defaultButton) const;
  /// Nothing when no value is pending.
  std::optional<Decision> AskAboutModifications() const;
  /// For OK and Apply, which ask the user only about edits that he has not seen. False when he thinks better of it.
  bool OnApply();
  void ApplyModifications();
  void DiscardModifications();
  /// False when the user wants to stay.
  bool CarryOut(Decision decision);
  bool OnAction(CActionEvent& event) override;
  void OnCancel();
  bool OnViewChanging(CViewChangingEvent& event) override;

  // Values and views, in EditModelViews.cpp.
  void OnNotification(std::int32_t kind, const Text& text);
  void OnTransferEnded(std::int32_t kind);
  bool OnValueSet(CSetEvent& event, const std::optional<Text>& value) override;
  bool OnViewActivated(CViewActivatedEvent& event) override;
  std::unique_ptr<CSegmentFDConfigDlgBase> CreateSegmentFDConfigView() const override;
  void RefreshAfter(const CUIEventBase& event) override;
  void RefreshRebuiltView(const CUserPlace& place) override;
  /// Null is no view.
  void RefreshViewData(IApplicationView* view) const;
  void RefreshEmbeddedDialogs() const;
  /// After the pending values have ended, one way or another: the shown pages, and all that carry a mark.
  void RefreshModifiedViews() const;

  ViewId currentViewId_ = kNoView, previousViewId_ = kNoView;
  PendingEdits::ParameterIds unseenEdits_;
  bool isTransferRunning_ = false;
  /// The user has had his say, and the frame's own check need not ask again.
  bool isCloseConfirmed_ = false;
  /// Since the last apply or discard, a value may have changed that the tree's labels show.
  bool areLabelsModified_ = false;
};

}  // namespace Offline
