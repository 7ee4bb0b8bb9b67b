#pragma once

#include "ui/framework/model/IApplicationView.h"

/// A dialog of an edit model that views show inside themselves. It belongs to the controller, outlives the views, and
/// hears every notification, active or not.
class ICustomDialog : public IInternalUpdateUI {
 public:
  virtual Gui::Window GetHwnd() const = 0;
  virtual bool IsActive() const = 0;
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;
  virtual StatusLevel GetStatusLevel() const = 0;
  /// See InputLevelOf.
  virtual StatusLevel GetInputLevel() const { return InputLevelOf(GetStatusLevel(), false); }
  /// Becomes a child of the view's window. The view may be used until SetOwnerWindow.
  virtual void AttachToView(IApplicationView& view) = 0;
  /// Becomes a child of that window, and forgets its view.
  virtual void SetOwnerWindow(const Gui::Window& owner) = 0;
  virtual void UpdateTexts() = 0;
};
