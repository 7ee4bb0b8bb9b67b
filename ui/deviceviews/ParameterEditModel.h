#pragma once

#include "interfaces/MenuIds.h"
#include "ui/deviceviews/DeviceEditModel.h"
#include "ui/deviceviews/DialogSite.h"
#include "ui/deviceviews/MethodProxy.h"
#include "ui/deviceviews/OpenViews.h"
#include "ui/framework/controls/CustomControlFactory.h"

class CSegmentFDConfigDlgBase;
class CUserPlace;

/// What the online and the offline control have in common: the tree of views that the DTM describes with the device's
/// own dialogs in them, the toolbar, help, and methods.
class CParameterEditModel : public CDeviceEditModel {
 public:
  /// Offers the event to the method proxy first.
  bool HandleEvent(CUIEventBase& event) override;
  void ShowHelp(ViewId viewId, std::uint32_t helpContextId) override;

 protected:
  CParameterEditModel(EApplicationCode applicationCode, const char16_t* messageTitleKey, std::size_t openViewLimit)
      : CDeviceEditModel(applicationCode, messageTitleKey), openViews_(openViewLimit) {}

  // ------------------------------------------------------------------------------------------------------ starting

  /// Also readies the method proxy and the device's controls.
  void ConnectParameters();
  /// They stay hidden until a view that names them is activated.
  template <typename SegmentLimitsDlg, typename ResourceDetailsDlg>
  void CreateDialogs();
  void SetupToolbar() const;

  // -------------------------------------------------------------------------------------------------------- events

  /// The user has committed a value; there is none when it is invalid, or an empty choice.
  virtual bool OnValueSet(CSetEvent& event, const std::optional<Text>& value) = 0;
  /// Gives it to the DTM. A refusal becomes the event's reply, and the answer is false.
  bool SetEngineeringValue(CSetEvent& event, std::int32_t parameterId, const Text& value) const;
  /// The tree's button, help, home; any other action starts the method that it names.
  bool OnAction(CActionEvent& event) override;
  /// Follows every handled event but help.
  virtual void RefreshAfter(const CUIEventBase& event) = 0;

  // --------------------------------------------------------------------------------------------------------- views

  bool OnViewRequest(CViewRequestEvent& event) override;
  bool OnViewActivated(CViewActivatedEvent& event) override;
  virtual std::unique_ptr<CSegmentFDConfigDlgBase> CreateSegmentFDConfigView() const = 0;
  DialogSite GetDialogSite() const {
    return {GetController(), parameterAccess_, applicationCode_, parameterDescriptionFactory_.get()};
  }
  IApplicationView* GetActiveView() const { return GetController().FindView(GetController().GetActiveViewId()); }
  Text GetViewData(const Text& listOfControls) const;

  // ---------------------------------------------------------------------------------------------------- rebuilding

  /// Fills the areas and the tree.
  virtual void RefreshFrame() = 0;
  /// Builds the tree anew, all expanded, which activates the selected view again.
  void ReloadLayoutDescription() const;
  /// Whether the DTM would now call an entry of the tree otherwise.
  bool HasOldCaptions() const;
  /// Both leave the user where he is, and drop what he has typed and not committed. What cannot be built is logged.
  void RebuildFrame();
  void ReloadActiveView();
  /// The activations during these two need no refresh: this one follows at their end.
  virtual void RefreshRebuiltView(const CUserPlace& place) = 0;
  bool IsRebuilding() const { return isRebuilding_; }
  void SelectRootView() const;

  CMethodProxy methodProxy_{*this};
  COpenViews openViews_;
  /// The controller's, under the id that was requested last; null before the first request.
  CSegmentFDConfigDlgBase* segmentFDConfigView_ = nullptr;

 private:
  bool OnBitEnumSet(CBitEnumSetEvent& event) override { return OnSetEvent(event); }
  bool OnComboBoxSet(CComboBoxSetEvent& event) override { return OnSetEvent(event); }
  bool OnTextDataSet(CTextDataSetEvent& event) override { return OnSetEvent(event); }
  bool OnGenericSet(CGenericSetEvent& event) override { return OnSetEvent(event); }
  bool OnOptionSet(COptionSetEvent& event) override { return OnSetEvent(event); }
  bool OnSetEvent(CSetEvent& event);

  void BindSegmentFDConfigView(int segment);
  void LoadView(ViewId viewId) const;
  void ReloadView(const CUserPlace& place) const;
  void Rebuild(const std::function<void(const CUserPlace&)>& steps);

  CCustomControlFactory customControlFactory_;
  bool isRebuilding_ = false;
};

template <typename SegmentLimitsDlg, typename ResourceDetailsDlg>
void CParameterEditModel::CreateDialogs() {
  for (int segment = 1; segment <= 8; ++segment) {
    auto dialog = std::make_unique<SegmentLimitsDlg>(GetDialogSite());
    dialog->SetSegment(segment);
    GetController().RegisterCustomDialog(MenuIds::SegmentLimitsDialog(segment), std::move(dialog));
  }
  int page = 0;
  for (const ViewId id : MenuIds::kResourceDetailsDialogs) {
    auto dialog = std::make_unique<ResourceDetailsDlg>(GetDialogSite());
    dialog->SetPage(++page);
    GetController().RegisterCustomDialog(id, std::move(dialog));
  }
}
