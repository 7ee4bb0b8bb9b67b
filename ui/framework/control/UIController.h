/*
 * Declares the controller that ties one control's frame to its edit model, views and custom
 * dialogs. Attach comes first, since the areas and the splitter are reached through the parts
 * without a null check; the queue must be open before posted work is kept. The edit model may be
 * null, and the calls that need it then do nothing or give a default. At the end ReleaseAll
 * empties the maps, and DeleteDestroyed frees the objects once no handler of theirs runs.
 */
#pragma once

#include "ui/framework/control/FrameParts.h"
#include "ui/framework/control/UpdateQueue.h"
#include "ui/framework/model/IUIController.h"

class IUIEditModel;

// Owns the views and dialogs. The parts, the edit model and the three factories are plain pointers
// that are not deleted here and must stay alive while they are set.
class CUIController final : public IUIController {
 public:
  // For the control's frame alone.

  /// First of all. The parts stay for as long as the controller is used.
  void Attach(FrameParts& parts) { parts_ = &parts; }
  void SetEditModel(IUIEditModel* model) { model_ = model; }
  void SetUiInstanceId(const Text& id) { uiInstanceId_ = id; }
  void SetDtmState(ConnectionState state) { dtmState_ = state; }
  int GetNavigationAreaWidth() const { return navigationWidth_; }
  double GetNavigationAreaWidthRatio() const { return navigationRatio_; }
  CUpdateQueue& GetUpdateQueue() { return queue_; }
  /// Hands a notification to the areas, the edit model, the views and the custom dialogs, as an event.
  void UpdateUI(std::int32_t kind, const Text& text);
  /// Destroys all views and dialogs, whatever they raise, and lets go of the edit model.
  void ReleaseAll();
  /// Deletes the views and dialogs that were destroyed. No handler of theirs may be running.
  void DeleteDestroyed() { std::exchange(destroyed_, {}); }

  using IUIController::FireEvent;
  // An override hides the base's other overloads of the name, which the using-declaration brings
  // back.
  bool FireEvent(CUIEventBase& event) override;
  void RunAsEvent(const std::function<void()>& work) override;
  // Also true while queued work runs, as the queue holds a Busy around it.
  bool IsProcessingEvent() const override { return queue_.IsBusy(); }
  // Dropped when the queue isn't open. Otherwise it runs later from a posted call, one piece a
  // call, in the order of posting.
  void PostWork(std::function<void()> work) override { queue_.Post(std::move(work)); }
  void RequestHelp(ViewId viewId, std::uint32_t helpContextId) override;

  void LoadLayoutDescription(const Text& description) override;
  void ActivateView(ViewId viewId) override;
  // The last view activated. Closing it doesn't reset the id, so FindView may give null for it.
  ViewId GetActiveViewId() const override { return activeViewId_; }
  IApplicationView* FindView(ViewId viewId) const override;
  // The live map, not a copy: an iterator to an entry is invalid once that view is closed.
  const std::map<ViewId, std::unique_ptr<IApplicationView>>& GetViews() const override { return views_; }
  void UpdateView(ViewId viewId, const Text& controlData) override;
  bool RegisterView(ViewId viewId, std::unique_ptr<IApplicationView>&& view) override;
  // The view goes to the caller, or null for an unknown id; it is not deactivated and keeps its
  // window until DestroyView.
  std::unique_ptr<IApplicationView> UnregisterView(ViewId viewId) override;
  void DestroyView(std::unique_ptr<IApplicationView> view) override;
  void DestroyAllViews() override;
  void RefreshViewState(ViewId viewId) override;
  void UpdateEditStatesOfAllViews() override;
  void SetUpdateAllViews(bool all) override { updatesAllViews_ = all; }
  void SetViewChangingNotification(bool ask) override { asksBeforeViewChange_ = ask; }
  bool IsViewChangingNotification() const override { return asksBeforeViewChange_; }

  bool RegisterCustomDialog(ViewId id, std::unique_ptr<ICustomDialog>&& dialog) override;
  ICustomDialog* FindCustomDialog(ViewId id) const override;
  void DestroyCustomDialog(ViewId id) override;

  // The parts' splitter, not their panel; LoadLayoutDescription and ActivateView do nothing while
  // it is empty.
  Gui::Window GetFrameWindow() const override { return parts_->splitter; }
  IActionArea& GetActionArea() const override { return parts_->action; }
  IIdentificationArea& GetIdentificationArea() const override { return parts_->identification; }
  INavigationArea& GetNavigationArea() const override { return parts_->navigation; }
  IStatusArea& GetStatusArea() const override { return parts_->status; }
  IToolbarArea& GetToolbarArea() const override { return parts_->toolbar; }
  void HideActionArea(bool hide) override { HideArea(parts_->action, hide); }
  void HideIdentificationArea(bool hide) override { HideArea(parts_->identification, hide); }
  void HideNavigationArea(bool hide) override;
  void HideStatusArea(bool hide) override { HideArea(parts_->status, hide); }
  void HideToolbarArea(bool hide) override { HideArea(parts_->toolbar, hide); }
  bool IsNavigationAreaHidden() const override { return parts_->splitter.IsRightPaneAlone(); }
  // Only stored, like the ratio: the splitter isn't moved here.
  void SetNavigationAreaWidth(int pixels) override { navigationWidth_ = pixels; }
  void SetNavigationAreaWidthRatio(double ratio) override { navigationRatio_ = ratio; }

  // A flag of its own; IsWriteAllowed asks the edit model instead and doesn't look at it.
  bool IsWriteEnabled() const override { return isWriteEnabled_; }
  void SetWriteEnabled(bool enabled) override { isWriteEnabled_ = enabled; }
  bool IsWriteAllowed() const override;
  bool IsPrivateDialogEnabled() const override { return isPrivateDialogEnabled_; }
  void SetPrivateDialogEnabled(bool enabled) override { isPrivateDialogEnabled_ = enabled; }
  Text GetUserLevel() const override { return userLevel_; }
  void SetUserLevel(const Text& level) override;
  ConnectionState GetDtmState() const override { return dtmState_; }
  Text GetUiInstanceId() const override { return uiInstanceId_; }
  std::int32_t GetModelKind() const override;
  const ITextResource& GetTextResource() const override { return parts_->texts; }

  ICustomValidatorFactory* GetCustomValidatorFactory() const override { return validatorFactory_; }
  void SetCustomValidatorFactory(ICustomValidatorFactory* factory) override { validatorFactory_ = factory; }
  ICustomFdtControlFactory* GetCustomControlFactory() const override { return controlFactory_; }
  void SetCustomControlFactory(ICustomFdtControlFactory* factory) override { controlFactory_ = factory; }
  IDirectParameterAccess* GetParameterDescriptionFactory() const override { return descriptionFactory_; }
  void SetParameterDescriptionFactory(IDirectParameterAccess* factory) override { descriptionFactory_ = factory; }

 private:
  void TakeDtmInfo(const Text& document);
  void HideArea(CFrameArea& area, bool hide);
  IApplicationView* FindViewByWindow(const Gui::Window& window) const;

  FrameParts* parts_ = nullptr;
  IUIEditModel* model_ = nullptr;
  // Declared before the maps and so destroyed after them, which keeps it usable while the views
  // and dialogs are deleted.
  CUpdateQueue queue_;

  std::map<ViewId, std::unique_ptr<ICustomDialog>> dialogs_;
  std::map<ViewId, std::unique_ptr<IApplicationView>> views_;
  // DeleteDestroyed swaps the list out before its elements die, so an object that is destroyed
  // meanwhile goes into a fresh list.
  std::vector<std::unique_ptr<IInternalUpdateUI>> destroyed_;
  ViewId activeViewId_ = kNoView;
  std::map<ViewId, bool> requestedViews_;  ///< true while the model is asked for it
  bool updatesAllViews_ = false;
  bool asksBeforeViewChange_ = false;
  // -1 until a width is set, as 0 is for the ratio.
  int navigationWidth_ = -1;
  double navigationRatio_ = 0;

  bool isWriteEnabled_ = false;
  bool isPrivateDialogEnabled_ = false;
  Text userLevel_;
  Text uiInstanceId_;
  ConnectionState dtmState_ = ConnectionState::Disconnected;

  ICustomValidatorFactory* validatorFactory_ = nullptr;
  ICustomFdtControlFactory* controlFactory_ = nullptr;
  IDirectParameterAccess* descriptionFactory_ = nullptr;
};
