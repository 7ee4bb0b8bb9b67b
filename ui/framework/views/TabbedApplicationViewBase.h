#pragma once

#include "platform/windows/Containers.h"
#include "ui/framework/model/IApplicationView.h"

class IUIController;

class ITabChangedHandler {
 public:
  virtual ~ITabChangedHandler() = default;
  /// The user has chosen another tab.
  virtual void OnTabChanged(IApplicationView* newPage, IApplicationView* oldPage) = 0;
};

/// A strip of tabs and their pages, of which it shows one. The pages' windows are children of the strip's parent.
class CTabbedControl {
 public:
  CTabbedControl(const Gui::Window& parent, ITabChangedHandler& handler,
                 Gui::TabStrip::Side side = Gui::TabStrip::Side::Top);

  /// The first page becomes the current one.
  void AddPage(const Text& caption, std::unique_ptr<IApplicationView> page);
  void SelectPage(int index);
  void SetRect(const Gui::Rect& rect);
  /// Where the pages stand, in the parent.
  Gui::Rect GetDisplayRect() const;
  IApplicationView* GetCurrentPage() const { return current_; }
  const std::vector<std::unique_ptr<IApplicationView>>& GetPages() const { return pages_; }
  const Gui::TabStrip& GetStrip() const { return strip_; }

 private:
  void OnSelChange(int index);
  void PositionPage() const;

  ITabChangedHandler& handler_;
  const Gui::TabStrip::Side side_;
  const Gui::Owned<Gui::TabStrip> strip_;
  std::vector<std::unique_ptr<IApplicationView>> pages_;
  IApplicationView* current_ = nullptr;
};

/// Several views under tabs, which count as one for the controller. Data and notifications reach the shown page only.
class CTabbedApplicationViewBase : public IApplicationView, private ITabChangedHandler {
 public:
  /// With a hidden window.
  CTabbedApplicationViewBase(IUIController& controller, const Gui::Window& parent, ViewId viewId,
                             Gui::TabStrip::Side side = Gui::TabStrip::Side::Top);

  /// The page's window is a child of this view's.
  void AddPage(const Text& caption, std::unique_ptr<IApplicationView> page) { tabs_.AddPage(caption, std::move(page)); }
  IApplicationView* GetActivePage() const { return tabs_.GetCurrentPage(); }
  const std::vector<std::unique_ptr<IApplicationView>>& GetPages() const { return tabs_.GetPages(); }
  /// Shows a page, before the view is activated.
  void SelectPage(int index) { tabs_.SelectPage(index); }

  ViewId GetViewId() const override { return viewId_; }
  Gui::Window GetHwnd() const override { return window_; }
  bool IsActive() const override { return isActive_; }
  /// Fires a view-activated event with the id of the page.
  void OnActivate() override;
  void OnDeactivate() override;
  Text GetListOfControls() const override;
  void UpdateData(const Text& controlData) override;
  bool HasControl(const Text& tag) const override { return GetActivePage() && GetActivePage()->HasControl(tag); }
  void UpdateUI(std::int32_t kind, const Text& text) override;
  void UpdateEditStates() override;
  std::optional<Gui::Point> GetScrollOffset() const override { return std::nullopt; }
  void SetScrollOffset(Gui::Point) override {}
  void SetToolTip(const Gui::Window&, const Text&) override {}
  void UpdateStatus(std::uint32_t) override {}
  ViewSummarizedInfo GetSummarizedInfo() const override;
  void DetachCustomDialogs() override;

 private:
  void OnTabChanged(IApplicationView* newPage, IApplicationView* oldPage) override;

  IUIController& controller_;
  const ViewId viewId_;
  const Gui::Owned<Gui::Panel> window_;
  CTabbedControl tabs_;
  bool isActive_ = false;
};

using CGenericTabbedApplicationView = CTabbedApplicationViewBase;
