/*
 * Finds the row for an element's name in a factory's table, as a pointer into that table, and
 * builds the control from it.
 */
#include "ui/framework/controls/ControlTypes.h"

const ControlType* FindControlType(std::span<const ControlType> types, const XmlNode& node) {
  if (!node || node.Type() != XmlNodeType::Element) return nullptr;
  const Text name = node.Name();
  const auto type = std::ranges::find(types, name.view(), &ControlType::name);
  return type == types.end() ? nullptr : &*type;
}

std::unique_ptr<IFdtControl> BuildControl(const ControlType& type, const XmlNode& element, IApplicationView& view,
                                          IUIController& controller) {
  // A build function made by Type puts the element's id in place of the 0 before it constructs the
  // control.
  return type.build(element, {0, view, controller, ControlDescription::IsIconTooltipEnabled(element),
                              ControlDescription::GetShowInstanceDatasetIcon(element)});
}
