#include "ui/framework/controls/CustomControlFactory.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/controls/ControlTypes.h"
#include "ui/framework/controls/FdtAnalogDisplayControl.h"
#include "ui/framework/controls/FdtCustomComboBoxControl.h"
#include "ui/framework/controls/FdtCustomDialogControl.h"
#include "ui/framework/controls/FdtDatePickerControl.h"
#include "ui/framework/controls/FdtEnumTextControl.h"
#include "ui/framework/controls/FdtFloatBarControl.h"
#include "ui/framework/controls/FdtLEDControl.h"
#include "ui/framework/controls/FdtLabelButtonControl.h"
#include "ui/framework/controls/FdtLinearGaugeDisplayControl.h"
#include "ui/framework/controls/FdtNumericControl.h"
#include "ui/framework/controls/FdtStaticControl.h"
#include "ui/framework/controls/FdtStatusTextControl.h"

namespace {

using namespace ControlSteps;

constexpr auto NumberFormat = [](CFdtNumericControl& control, const XmlNode& element) {
  control.SetEditFormat(element.GetAttribute(u"editFormat"));
};
constexpr auto Heading = [](CFdtStaticControl& control, const XmlNode& element) {
  control.SetLabel(GetLabel(element));
  control.SetTag(GetLabel(element));
};
constexpr auto BitMask = [](CFdtBitControl& control, const XmlNode& element) {
  control.SetBitMask(GetBitMask(element));
};
constexpr auto ButtonFace = [](CFdtLabelButtonControl& control, const XmlNode& element) {
  if (const Text icon = element.GetAttribute(u"icon"); !icon.empty()) control.SetIcon(icon);
  control.SetButtonText(element.GetAttribute(u"buttonText"));
};
constexpr auto Orientation = [](CFdtFloatBarControl& control, const XmlNode& element) {
  control.SetVertical(!CConversions::ToBool(CGlobalUtilities::GetXmlValue(element, u"./@horizontalBar", u"1")));
};
constexpr auto Link = [](CFdtStatusTextControl& control, const XmlNode& element) { control.ReadLinkedViewId(element); };
constexpr auto GaugeIds = [](CFdtLinearGaugeDisplayControl& control, const XmlNode& element) {
  control.ReadAttributes(element);
};
constexpr auto NoLabel = [](auto& control, const XmlNode&) { control.SetNoLabel(true); };

constexpr auto Display = Sequence(Create, Tag, Height, Layout, Data);
constexpr auto Leds = Sequence(Width, Height, Create, Label, Tag, Layout, Group, Data);
constexpr auto StatusText = Sequence(Row, TextBox, Create, Enabled, Label, Tag, Link);

/// Its tag is the id of the dialog, and its own.
std::unique_ptr<IFdtControl> BuildPlaceholder(const XmlNode& element, ControlSite site) {
  const ViewId id = CConversions::ToUnsignedLong(GetTag(element));
  auto control = std::make_unique<CFdtCustomDialogControl>(id, site.view, site.controller, id);
  control->Create();
  Row(*control, element);
  return control;
}

constexpr ControlType kTypes[] = {
    Type<CFdtStaticControl>(u"FdtStaticControl", Create, Heading, Layout, Help),
    Type<CFdtBitControl>(u"FdtBitControl", BitMask, Width, Height, Create, Tag, Layout, Group, Data),
    Type<CFdtAnalogDisplayControl>(u"FdtAnalogDisplayControl", Display),
    Type<CFdtAnalogDisplayControl>(u"FdtAnalogDisplayControlNoLabel", NoLabel, Display),
    Type<CFdtDatePickerControl>(u"FdtDatePickerControl", Width, Height, Lines, Create, Label, Tag, Enabled, Layout,
                                Help),
    Type<CFdtLEDControl>(u"FdtLEDControl", Leds),
    Type<CFdtLEDControl2>(u"FdtLEDControl2", Leds),
    Type<CFdtNumericControl>(u"FdtNumericControl", Lines, Create, Label, Tag, NumberFormat, Enabled, Validator, Layout,
                             Help),
    Type<CFdtCustomComboBoxControl>(u"FdtCustomComboBoxControl", Width, Height, Lines, Create, Choices, Enabled, Label,
                                    Tag, Unit, Layout, Group, Help),
    Type<CFdtLabelButtonControl>(u"FdtLabelButtonControl", Create, Action, EnabledAtFirst, Label, Tag, ButtonFace,
                                 Layout, Data, Group),
    {u"FdtCustomDialogControl", BuildPlaceholder},
    Type<CFdtEnumTextControl>(u"FdtEnumTextControl", Row, TextBox, Create, Enabled, Label, Tag, Unit),
    Type<CFdtFloatBarControl>(u"FdtFloatBarControl", Tag, Enabled, Orientation, Create, Layout),
    Type<CFdtStatusTextControl>(u"FdtStatusTextControl", StatusText),
    Type<CFdtStatusTextControl>(u"FdtStatusTextControlNoLabel", NoLabel, StatusText),
    Type<CFdtLinearGaugeDisplayControl>(u"FdtLinearGaugeDisplay", Create, Tag, Layout, GaugeIds),
};

}  // namespace

std::unique_ptr<IFdtControl> CCustomControlFactory::CreateControl(const XmlNode& element, IApplicationView& view,
                                                                  IUIController& controller) {
  const ControlType* type = FindControlType(kTypes, element);
  return type ? BuildControl(*type, element, view, controller) : nullptr;
}
