#pragma once

#include <map>

#include "ui/framework/model/ICustomDialog.h"
#include "ui/framework/model/TextProvider.h"

class CUIEventBase;
class IActionArea;
class ICustomFdtControlFactory;
class ICustomValidatorFactory;
class IDirectParameterAccess;
class IIdentificationArea;
class INavigationArea;
class IStatusArea;
class IToolbarArea;

/// The hub of one control: the way of every event to the edit model, the owner of views and custom dialogs, and what
/// all parts need to know. It lives as long as the control, as do the areas and texts that it hands out.
///
/// Nothing is deleted under a running handler. A view or dialog that is destroyed loses its window at once, but the
/// object, with its controls, stays until no handler of the control is on the stack.
class IUIController {
 public:
  virtual ~IUIController() = default;

  /// Whether the edit model has handled it. The DTM's notifications wait meanwhile.
  virtual bool FireEvent(CUIEventBase& event) = 0;
  bool FireEvent(CUIEventBase&& event) { return FireEvent(event); }
  /// Does the work at once, as an event: for one that begins before it is fired.
  virtual void RunAsEvent(const std::function<void()>& work) = 0;
  virtual bool IsProcessingEvent() const = 0;
  /// Does the work later, in order with the notifications: from the message loop, outside every event, and as one
  /// itself. Dropped when the control is released before.
  virtual void PostWork(std::function<void()> work) = 0;
  virtual void RequestHelp(ViewId viewId, std::uint32_t helpContextId) = 0;

  // Views.

  /// Builds the navigation and the views that the description holds; views of the same ids are replaced.
  virtual void LoadLayoutDescription(const Text& description) = 0;
  /// Shows the view, also the active one anew; one that is not registered is requested from the edit model first. What
  /// the user has typed and not committed is dropped.
  virtual void ActivateView(ViewId viewId) = 0;
  /// kNoView before the first activation.
  virtual ViewId GetActiveViewId() const = 0;
  virtual IApplicationView* FindView(ViewId viewId) const = 0;
  virtual const std::map<ViewId, std::unique_ptr<IApplicationView>>& GetViews() const = 0;
  virtual void UpdateView(ViewId viewId, const Text& controlData) = 0;
  /// False when the id is taken: the view then stays the caller's.
  virtual bool RegisterView(ViewId viewId, std::unique_ptr<IApplicationView>&& view) = 0;
  /// Gives the view back; null when there is none.
  virtual std::unique_ptr<IApplicationView> UnregisterView(ViewId viewId) = 0;
  /// Deactivates it and takes its custom dialogs out first.
  virtual void DestroyView(std::unique_ptr<IApplicationView> view) = 0;
  void CloseView(ViewId viewId) { DestroyView(UnregisterView(viewId)); }
  virtual void DestroyAllViews() = 0;
  /// The status level of a view has changed: tells the navigation and the edit model.
  virtual void RefreshViewState(ViewId viewId) = 0;
  virtual void UpdateEditStatesOfAllViews() = 0;
  /// Notifications go to every view, not to the active one alone.
  virtual void SetUpdateAllViews(bool all) = 0;
  /// The navigation asks the edit model before it changes the view.
  virtual void SetViewChangingNotification(bool ask) = 0;
  virtual bool IsViewChangingNotification() const = 0;

  /// False when the id is taken: the dialog then stays the caller's.
  virtual bool RegisterCustomDialog(ViewId id, std::unique_ptr<ICustomDialog>&& dialog) = 0;
  virtual ICustomDialog* FindCustomDialog(ViewId id) const = 0;
  virtual void DestroyCustomDialog(ViewId id) = 0;

  // The frame.

  /// The parent of views and of dialogs that stand in none.
  virtual Gui::Window GetFrameWindow() const = 0;
  virtual IActionArea& GetActionArea() const = 0;
  virtual IIdentificationArea& GetIdentificationArea() const = 0;
  virtual INavigationArea& GetNavigationArea() const = 0;
  virtual IStatusArea& GetStatusArea() const = 0;
  virtual IToolbarArea& GetToolbarArea() const = 0;
  virtual void HideActionArea(bool hide) = 0;
  virtual void HideIdentificationArea(bool hide) = 0;
  virtual void HideNavigationArea(bool hide) = 0;
  virtual void HideStatusArea(bool hide) = 0;
  virtual void HideToolbarArea(bool hide) = 0;
  virtual bool IsNavigationAreaHidden() const = 0;
  /// Both count when the control starts, a ratio other than 0 before the width; afterwards the bar is the user's.
  virtual void SetNavigationAreaWidth(int pixels) = 0;
  virtual void SetNavigationAreaWidthRatio(double ratio) = 0;

  // What is known of the DTM and the user.

  /// The control has got the data set.
  virtual bool IsWriteEnabled() const = 0;
  virtual void SetWriteEnabled(bool enabled) = 0;
  /// The edit model's word on that, the user level and whatever else it minds.
  virtual bool IsWriteAllowed() const = 0;
  virtual bool IsPrivateDialogEnabled() const = 0;
  virtual void SetPrivateDialogEnabled(bool enabled) = 0;
  virtual Text GetUserLevel() const = 0;
  /// Another level has the views update their edit states.
  virtual void SetUserLevel(const Text& level) = 0;
  virtual ConnectionState GetDtmState() const = 0;
  /// The control's ProgID.
  virtual Text GetUiInstanceId() const = 0;
  /// The edit model's application code; -1 without one.
  virtual std::int32_t GetModelKind() const = 0;
  virtual const ITextResource& GetTextResource() const = 0;

  // The edit model's factories, which it keeps; null until it sets them.
  virtual ICustomValidatorFactory* GetCustomValidatorFactory() const = 0;
  virtual void SetCustomValidatorFactory(ICustomValidatorFactory* factory) = 0;
  virtual ICustomFdtControlFactory* GetCustomControlFactory() const = 0;
  virtual void SetCustomControlFactory(ICustomFdtControlFactory* factory) = 0;
  virtual IDirectParameterAccess* GetParameterDescriptionFactory() const = 0;
  virtual void SetParameterDescriptionFactory(IDirectParameterAccess* factory) = 0;
};
