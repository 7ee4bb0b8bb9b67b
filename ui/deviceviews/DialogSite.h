#pragma once

#include "interfaces/DtmInterfaces.h"
#include "ui/framework/controls/descriptors/IParameterDescription.h"
#include "ui/framework/model/IUIController.h"

/// What each of the device's dialogs is made with. The controller and the descriptions outlive it.
struct DialogSite {
  IUIController& controller;
  ComPtr<IParameterAccess> access;  ///< empty when the DTM does not offer it
  std::int32_t application;
  IDirectParameterAccess* descriptions;  ///< without them nothing is bound

  Text GetText(const Text& key) const { return controller.GetTextResource().GetText(key); }
  /// The control may write, and its user is no observer.
  bool MayWrite() const { return controller.IsWriteAllowed() && controller.GetUserLevel() != u"observer"; }
};
