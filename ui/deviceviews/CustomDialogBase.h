#pragma once

#include "platform/windows/Containers.h"
#include "ui/deviceviews/DialogSite.h"

/// A dialog that is handed from view to view. It answers F1 and follows the language.
class CCustomDialogBase : public ICustomDialog {
 public:
  Gui::Window GetHwnd() const override { return window_; }
  bool IsActive() const override { return isActive_; }
  void Activate() override { isActive_ = true; }
  void Deactivate() override { isActive_ = false; }
  StatusLevel GetStatusLevel() const override { return kLevelNormal; }
  void AttachToView(IApplicationView& view) override { window_.SetParent(view.GetHwnd()); }
  void SetOwnerWindow(const Gui::Window& owner) override { window_.SetParent(owner); }
  void UpdateUI(std::int32_t kind, const Text& text) override;

 protected:
  /// With a hidden, empty window in the frame window.
  explicit CCustomDialogBase(const DialogSite& site);

  const DialogSite site_;
  const Gui::Owned<Gui::Panel> window_;

 private:
  bool isActive_ = false;
};
