#include "ui/online/ControlFactory.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/controls/FdtCustomComboBoxControl.h"

namespace Online {

namespace {

constexpr std::uint32_t RESET_VXM_LIMITS = 0x0111D000;

}  // namespace

std::unique_ptr<IFdtControl> CControlFactory::CreateControl(const XmlNode& element, IApplicationView& view,
                                                            IUIController& controller) {
  std::unique_ptr<IFdtControl> control = CCustomControlFactory::CreateControl(element, view, controller);
  // Tab leads here from the last supply limit: a stray key or notch of the wheel must not cost the device its limits.
  auto* const list = dynamic_cast<CFdtCustomComboBoxControl*>(control.get());
  if (list && list->GetTag() == CConversions::ToString(RESET_VXM_LIMITS)) list->RequireConfirmation();
  return control;
}

}  // namespace Online
