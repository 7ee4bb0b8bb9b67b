#pragma once

#include "ui/framework/controls/IFdtControl.h"

/// Builds the controls beyond the framework's own, for the edit models that offer them.
class CCustomControlFactory : public ICustomFdtControlFactory {
 public:
  std::unique_ptr<IFdtControl> CreateControl(const XmlNode& element, IApplicationView& view,
                                             IUIController& controller) override;
};
