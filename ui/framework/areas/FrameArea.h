#pragma once

#include "platform/windows/Window.h"
#include "ui/framework/model/IInternalUpdateUI.h"

class IUIController;

class IWindowVisibility {
 public:
  virtual ~IWindowVisibility() = default;
  virtual void SetVisible(bool visible) = 0;
  virtual bool IsVisible() const = 0;
};

/// An area, as the control's frame sees it: made with the control, given a window later, and placed by the frame.
class CFrameArea : public IInternalUpdateUI, public IWindowVisibility {
 public:
  /// The shared icons are there by now.
  virtual void Create(const Gui::Window& parent) = 0;
  const Gui::Window& GetWindow() const { return window_; }
  /// What it asks for; it may get less.
  int GetHeight() const { return height_; }
  void SetVisible(bool visible) override { window_.Show(visible); }
  bool IsVisible() const override { return window_.IsShown(); }

 protected:
  /// The controller is not ready for use before Create.
  CFrameArea(IUIController& controller, int height) : controller_(controller), height_(height) {}

  /// The picture in its proportions, made smaller if it is higher than that.
  static Gui::Image FitToHeight(const Gui::Image& picture, int height);

  IUIController& controller_;
  Gui::Owned<Gui::Window> window_;

 private:
  const int height_;
};
