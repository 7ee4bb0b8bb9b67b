#pragma once

#include <span>

#include "ui/framework/controls/ControlDescription.h"
#include "ui/framework/controls/FdtControlBase.h"

/// A row of a factory's table: the name of an element, and how its control is made. The site has no id yet.
struct ControlType {
  std::u16string_view name;
  std::unique_ptr<IFdtControl> (*build)(const XmlNode& element, ControlSite site);
};

/// Null for a node that is no element, or whose name is not in the table.
const ControlType* FindControlType(std::span<const ControlType> types, const XmlNode& node);
std::unique_ptr<IFdtControl> BuildControl(const ControlType& type, const XmlNode& element, IApplicationView& view,
                                          IUIController& controller);

/// What the factories do to a new control. A step is a lambda without captures, over the control and its element; one
/// that answers false gives the control up.
namespace ControlSteps {

using namespace ControlDescription;

template <typename Step, typename Control>
bool Run(Control& control, const XmlNode& element) {
  if constexpr (std::is_void_v<decltype(Step()(control, element))>) {
    Step()(control, element);
    return true;
  } else {
    return Step()(control, element);
  }
}

/// The row of a control that is constructed from its site, and then taken through the steps in their order.
template <typename Control, typename... Steps>
constexpr ControlType Type(std::u16string_view name, Steps...) {
  return {name, [](const XmlNode& element, ControlSite site) -> std::unique_ptr<IFdtControl> {
            site.controlId = GetControlId(element);
            auto control = std::make_unique<Control>(site);
            if (!(Run<Steps>(*control, element) && ...)) return nullptr;
            return control;
          }};
}

/// Several steps as one.
template <typename... Steps>
constexpr auto Sequence(Steps...) {
  return [](auto& control, const XmlNode& element) { return (Run<Steps>(control, element) && ...); };
}

using Base = CFdtControlBase;

// Before the windows are made.

template <int least>
constexpr auto WidthFrom = [](Base& control, const XmlNode& element) {
  if (const int width = GetControlWidth(element); width >= least) control.SetControlWidth(width);
};
template <int least>
constexpr auto HeightFrom = [](Base& control, const XmlNode& element) {
  if (const int height = GetControlHeight(element); height >= least) control.SetControlHeight(height);
};
constexpr auto Width = WidthFrom<1>;
constexpr auto Height = HeightFrom<1>;
constexpr auto Lines = [](Base& control, const XmlNode& element) {
  if (const int lines = GetLabelLines(element); lines > 1) control.SetLabelLines(lines);
};
constexpr auto Help = [](Base& control, const XmlNode& element) {
  if (const std::uint32_t id = GetHelpContextId(element)) control.SetHelpContextId(id);
};
constexpr auto Length = [](auto& control, const XmlNode& element) {
  const int length = GetStringLength(element);
  if (length <= 0) return;
  control.SetStringLength(length);
  control.SetAutoSize(GetAutoSize(element));
};
/// All that sizes a box of text, which may also be 0 wide or high.
constexpr auto TextBox = Sequence(WidthFrom<0>, HeightFrom<0>, Lines, Help, Length);

constexpr auto Create = [](IFdtControl& control, const XmlNode&) { control.Create(); };

// Afterwards.

/// A control that is described as disabled stays so.
constexpr auto Enabled = [](Base& control, const XmlNode& element) {
  const bool enabled = GetEnabled(element);
  control.EnableInput(enabled);
  control.SetReadOnly(!enabled);
};
/// A button may be enabled by its control data later.
constexpr auto EnabledAtFirst = [](Base& control, const XmlNode& element) { control.EnableInput(GetEnabled(element)); };
constexpr auto Label = [](IFdtControl& control, const XmlNode& element) { control.SetLabel(GetLabel(element)); };
constexpr auto Tag = [](Base& control, const XmlNode& element) { control.SetTag(GetTag(element)); };
constexpr auto Unit = [](auto& control, const XmlNode& element) { control.SetUnit(GetUnit(element)); };
constexpr auto Choices = [](auto& control, const XmlNode& element) { control.SetChoices(ReadChoices(element)); };
constexpr auto Action = [](auto& control, const XmlNode& element) { control.SetActionId(GetActionId(element)); };
constexpr auto Validator = [](Base& control, const XmlNode& element) { control.ApplyValidator(element); };
constexpr auto Row = [](ILayoutItem& control, const XmlNode& element) {
  control.SetNewRow(GetNewRow(element));
  control.SetColumn(GetColumn(element));
};
constexpr auto Position = [](ILayoutItem& control, const XmlNode& element) {
  if (const Gui::Point place = GetLocation(element); place != Gui::Point()) control.SetPosition(place);
};
constexpr auto Layout = Sequence(Row, Position);
constexpr auto Group = [](ILayoutItem& control, const XmlNode& element) { control.SetGroup(GetGroupType(element)); };
/// The description may hold what control data hold.
constexpr auto Data = [](IFdtControl& control, const XmlNode& element) { control.UpdateData(element); };

}  // namespace ControlSteps
