#pragma once

#include <optional>

#include "platform/windows/Window.h"
#include "ui/framework/model/IInternalUpdateUI.h"
#include "ui/framework/model/States.h"

class ILayoutManager;

struct ViewSummarizedInfo {
  StatusLevel level = kLevelNormal;
  ViewId viewId = 0;
  Text tag;                               ///< of the control that has that level
  StatusLevel inputLevel = kLevelNormal;  ///< the worst of its controls, see InputLevelOf
};

/// One page of the application area.
class IApplicationView : public IInternalUpdateUI {
 public:
  virtual ViewId GetViewId() const = 0;
  virtual Gui::Window GetHwnd() const = 0;

  virtual bool IsActive() const = 0;
  /// The view comes into sight, or goes. Twice in a row changes nothing.
  virtual void OnActivate() = 0;
  virtual void OnDeactivate() = 0;

  /// The ListOfControls document, for which the DTM gives control data.
  virtual Text GetListOfControls() const = 0;
  /// Hands every control the ControlData element with its tag.
  virtual void UpdateData(const Text& controlData) = 0;
  /// Whether UpdateData has a use for that element.
  virtual bool HasControl(const Text& tag) const = 0;
  /// The right to write may have changed.
  virtual void UpdateEditStates() = 0;

  /// Nothing for a view that does not scroll.
  virtual std::optional<Gui::Point> GetScrollOffset() const = 0;
  virtual void SetScrollOffset(Gui::Point offset) = 0;
  virtual void SetToolTip(const Gui::Window& control, const Text& text) = 0;
  void RemoveToolTip(const Gui::Window& control) { SetToolTip(control, {}); }

  /// The level of one of its controls has changed.
  virtual void UpdateStatus(std::uint32_t controlId) = 0;
  virtual StatusLevel GetStatusLevel() const { return GetSummarizedInfo().level; }
  virtual ViewSummarizedInfo GetSummarizedInfo() const = 0;

  /// Gives the custom dialogs that stand in the view back to the frame window, hidden, before the view's window goes.
  virtual void DetachCustomDialogs() = 0;
};

/// A view, as its layout manager sees it.
class IApplicationViewLayout {
 public:
  virtual ~IApplicationViewLayout() = default;
  virtual Gui::Window GetHwnd() const = 0;
  virtual ILayoutManager* GetLayoutManager() const = 0;
  virtual void SetLayoutManager(std::unique_ptr<ILayoutManager> manager) = 0;
  /// Scrolls back to the origin, too.
  virtual void SetScrollSize(Gui::Size size) = 0;
};
