#pragma once

#include "ui/framework/controls/IFdtControl.h"

class ICustomDialog;

/// Holds the place of a custom dialog in a view. Several views may have one for the same dialog, which stands in the
/// last that was built or activated: the others leave it alone. Without a registered dialog it has no size and no
/// state.
class CFdtCustomDialogControl final : public IFdtControl {
 public:
  CFdtCustomDialogControl(std::uint32_t controlId, IApplicationView& view, IUIController& controller, ViewId dialogId);
  /// A dialog that still stands in the view goes back to the frame window.
  ~CFdtCustomDialogControl() override;
  CFdtCustomDialogControl(const CFdtCustomDialogControl&) = delete;
  CFdtCustomDialogControl& operator=(const CFdtCustomDialogControl&) = delete;

  void Create() override { OwnWindow().Show(); }
  void Destroy() override { DeactivateDialog(); }
  void SetLabel(const Text&) override {}
  Text GetTypeName() const override { return u"FdtCustomDialogControl"; }
  std::uint32_t GetControlId() const override { return controlId_; }
  Text GetTag() const override { return {}; }
  StatusLevel GetStatusLevel() const override;
  StatusLevel GetInputLevel() const override;

  Gui::Size GetSize() const override;
  Gui::Point GetPosition() const override { return place_; }
  void SetPosition(Gui::Point place) override;

  bool IsCustomDialogControl() const override { return true; }
  void AttachToView(IApplicationView& view) override;
  void UpdatePosition() override { OwnWindow().MoveTo(place_); }
  void ActivateDialog() override;
  void DeactivateDialog() override;
  /// Hides the dialog, which would else cover what the owner shows.
  void SetOwnerWindow(const Gui::Window& owner) override;

 private:
  ICustomDialog* Dialog() const;
  /// Null, and no window, while the dialog stands elsewhere.
  ICustomDialog* OwnDialog() const;
  Gui::Window OwnWindow() const;

  IUIController& controller_;
  const std::uint32_t controlId_;
  const ViewId dialogId_;
  Gui::Window viewWindow_;
  Gui::Point place_;
};
