#pragma once

#include "ui/framework/controls/CustomControlFactory.h"

namespace Online {

/// Builds the usual controls, and guards the one among them that resets something in the device.
class CControlFactory final : public CCustomControlFactory {
 public:
  std::unique_ptr<IFdtControl> CreateControl(const XmlNode& element, IApplicationView& view,
                                             IUIController& controller) override;
};

}  // namespace Online
