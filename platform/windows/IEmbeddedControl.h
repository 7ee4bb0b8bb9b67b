#pragma once

#include "platform/com/Object.h"
#include "platform/windows/Window.h"

/// A COM object with a window, which a host puts into one of its own: CreateIn, give the window its size, use the
/// object, Close. On the host's thread only.
struct IEmbeddedControl : IUnknown {
  static constexpr GUID IID = u"{3B1F6E52-9A47-4C0D-8E21-7D5C40A9B613}"_guid;

  /// The size that the control was designed for.
  virtual HRESULT GetExtent(Gui::Size* extent) = 0;
  /// Once in the object's life.
  virtual HRESULT CreateIn(const Gui::Window& parent) = 0;
  virtual HRESULT GetWindow(Gui::Window* window) = 0;
  /// Destroys the window, also from inside one of its handlers.
  virtual HRESULT Close() = 0;
};
