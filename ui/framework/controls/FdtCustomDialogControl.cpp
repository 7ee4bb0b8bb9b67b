/*
 * Stands for a dialog that the controller owns and that several views may share. No pointer to the
 * dialog is kept: it is looked up by its id at each use, so it may be registered or removed at any
 * time between calls. Whether it stands in this view is decided by comparing its parent with
 * viewWindow_, and moving, showing or handing it over depends on that test. Status and size are
 * read wherever it stands.
 */
#include "ui/framework/controls/FdtCustomDialogControl.h"

#include "ui/framework/model/IUIController.h"

CFdtCustomDialogControl::CFdtCustomDialogControl(std::uint32_t controlId, IApplicationView& view,
                                                 IUIController& controller, ViewId dialogId)
    : controller_(controller), controlId_(controlId), dialogId_(dialogId) {
  // Takes the dialog over at once, even from another view that holds it.
  AttachToView(view);
}

CFdtCustomDialogControl::~CFdtCustomDialogControl() {
  // When views A and B share a dialog and B was built last, the parent is B's window, so
  // destroying A leaves the dialog in B. The controller must still be alive here.
  if (OwnDialog()) SetOwnerWindow(controller_.GetFrameWindow());
}

ICustomDialog* CFdtCustomDialogControl::Dialog() const { return controller_.FindCustomDialog(dialogId_); }

ICustomDialog* CFdtCustomDialogControl::OwnDialog() const {
  // Without the test of viewWindow_, a control without a view could take a dialog without a parent
  // for its own.
  ICustomDialog* dialog = viewWindow_ ? Dialog() : nullptr;
  return dialog && dialog->GetHwnd().Parent() == viewWindow_ ? dialog : nullptr;
}

Gui::Window CFdtCustomDialogControl::OwnWindow() const {
  const ICustomDialog* dialog = OwnDialog();
  return dialog ? dialog->GetHwnd() : Gui::Window();
}

StatusLevel CFdtCustomDialogControl::GetStatusLevel() const {
  const ICustomDialog* dialog = Dialog();
  return dialog ? dialog->GetStatusLevel() : kLevelNormal;
}

StatusLevel CFdtCustomDialogControl::GetInputLevel() const {
  const ICustomDialog* dialog = Dialog();
  return dialog ? dialog->GetInputLevel() : kLevelNormal;
}

Gui::Size CFdtCustomDialogControl::GetSize() const {
  const ICustomDialog* dialog = Dialog();
  return dialog ? dialog->GetHwnd().GetRect().Extent() : Gui::Size();
}

void CFdtCustomDialogControl::SetPosition(Gui::Point place) {
  // Remembered even while the dialog stands elsewhere, so that a later UpdatePosition can apply
  // it.
  place_ = place;
  UpdatePosition();
}

void CFdtCustomDialogControl::AttachToView(IApplicationView& view) {
  viewWindow_ = view.GetHwnd();
  ICustomDialog* dialog = viewWindow_ ? Dialog() : nullptr;
  if (!dialog) return;
  dialog->AttachToView(view);
  dialog->GetHwnd().Show();
}

void CFdtCustomDialogControl::ActivateDialog() {
  ICustomDialog* dialog = OwnDialog();
  if (!dialog) return;
  dialog->GetHwnd().Show();
  dialog->Activate();
}

void CFdtCustomDialogControl::DeactivateDialog() {
  // Also when the successor of this view has taken it already: that one is not in sight yet.
  ICustomDialog* dialog = Dialog();
  // A dialog that is visible in another view stays active.
  if (dialog && dialog->IsActive() && (OwnDialog() || !dialog->GetHwnd().IsVisible())) dialog->Deactivate();
}

void CFdtCustomDialogControl::SetOwnerWindow(const Gui::Window& owner) {
  ICustomDialog* dialog = OwnDialog();
  if (!dialog) return;
  dialog->GetHwnd().Show(false);
  dialog->SetOwnerWindow(owner);
}
