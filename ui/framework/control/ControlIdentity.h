#pragma once

#include "platform/com/Types.h"
#include "platform/windows/Geometry.h"

/// What the control of one module differs in from the others, besides its edit model.
struct ControlIdentity {
  const char16_t* progId;
  GUID interfaceId;  ///< of its IUICtrl
  Gui::Size extent;  ///< in dialog units
  /// Notifications wait while the control is busy.
  bool queuesUpdates = true;
};
