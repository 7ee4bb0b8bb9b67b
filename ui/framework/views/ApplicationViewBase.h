#pragma once

#include <map>

#include "platform/windows/Containers.h"
#include "ui/framework/controls/IFdtControl.h"
#include "ui/framework/model/IApplicationView.h"

/// A view that scrolls and holds parameter controls. The device's own views derive from it and put their windows into
/// its window.
class CApplicationViewBase : public IApplicationView, public IApplicationViewLayout {
 public:
  /// With a hidden window.
  CApplicationViewBase(IUIController& controller, const Gui::Window& parent, ViewId viewId = 0);
  ~CApplicationViewBase() override;

  virtual void SetViewId(ViewId viewId) { viewId_ = summary_.viewId = viewId; }
  /// A control whose id is taken is deleted.
  void AddControl(std::unique_ptr<IFdtControl> control);

  ViewId GetViewId() const override { return viewId_; }
  Gui::Window GetHwnd() const override { return window_; }
  bool IsActive() const override { return isActive_; }
  void OnActivate() override;
  void OnDeactivate() override;
  Text GetListOfControls() const override;
  void UpdateData(const Text& controlData) override;
  bool HasControl(const Text& tag) const override;
  void UpdateEditStates() override;
  std::optional<Gui::Point> GetScrollOffset() const override { return window_.ScrollOffset(); }
  void SetScrollOffset(Gui::Point offset) override { window_.SetScrollOffset(offset); }
  /// No CToolTipManager has to relay the mouse to it: a window shows its own tip, and an inactive view is hidden.
  void SetToolTip(const Gui::Window& control, const Text& text) override { control.SetToolTip(text); }
  void UpdateStatus(std::uint32_t controlId) override;
  ViewSummarizedInfo GetSummarizedInfo() const override { return summary_; }
  void DetachCustomDialogs() override;

  ILayoutManager* GetLayoutManager() const override { return layoutManager_.get(); }
  void SetLayoutManager(std::unique_ptr<ILayoutManager> manager) override;
  void SetScrollSize(Gui::Size size) override { window_.SetScrollSize(size); }

 protected:
  IUIController& controller_;
  const Gui::Owned<Gui::ScrollView> window_;

 private:
  ViewId viewId_;
  std::map<std::uint32_t, std::unique_ptr<IFdtControl>> controls_;
  std::unique_ptr<ILayoutManager> layoutManager_;
  ViewSummarizedInfo summary_;
  bool isActive_ = false;
};

/// The views and tab pages that a layout description asks for need nothing more.
using CGenericApplicationView = CApplicationViewBase;
using CGenericTabbedPage = CApplicationViewBase;
