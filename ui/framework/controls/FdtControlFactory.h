#pragma once

#include "ui/framework/controls/IFdtControl.h"

/// Turns the description of a control into a live one.
class CFdtControlFactory {
 public:
  /// Null for a node that is no element, or of a type that neither it nor the custom factory, if any, knows. A faulty
  /// description raises, and leaves no window behind.
  static std::unique_ptr<IFdtControl> CreateControl(const XmlNode& node, IApplicationView& view,
                                                    IUIController& controller, ICustomFdtControlFactory* customFactory);
};
