#include "ui/framework/controls/CustomControlFactory.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/controls/ControlTypes.h"
#include "ui/framework/controls/FdtCustomComboBoxControl.h"
#include "ui/framework/controls/FdtCustomDialogControl.h"
#include "ui/framework/controls/FdtEnumTextControl.h"
#include "ui/framework/controls/FdtNumericControl.h"

namespace {

using namespace ControlSteps;

constexpr auto NumberFormat = [](CFdtNumericControl& control, const XmlNode& element) {
  control.SetEditFormat(element.GetAttribute(u"editFormat"));
};

/// Its tag is the id of the dialog, and its own.
std::unique_ptr<IFdtControl> BuildPlaceholder(const XmlNode& element, ControlSite site) {
  const ViewId id = CConversions::ToUnsignedLong(GetTag(element));
  auto control = std::make_unique<CFdtCustomDialogControl>(id, site.view, site.controller, id);
  control->Create();
  Row(*control, element);
  return control;
}

constexpr ControlType kTypes[] = {
    Type<CFdtNumericControl>(u"FdtNumericControl", Lines, Create, Label, Tag, NumberFormat, Enabled, Validator, Layout,
                             Help),
    Type<CFdtCustomComboBoxControl>(u"FdtCustomComboBoxControl", Width, Height, Lines, Create, Choices, Enabled, Label,
                                    Tag, Unit, Layout, Group, Help),
    {u"FdtCustomDialogControl", BuildPlaceholder},
    Type<CFdtEnumTextControl>(u"FdtEnumTextControl", Row, TextBox, Create, Enabled, Label, Tag, Unit),
};

}  // namespace

std::unique_ptr<IFdtControl> CCustomControlFactory::CreateControl(const XmlNode& element, IApplicationView& view,
                                                                  IUIController& controller) {
  const ControlType* type = FindControlType(kTypes, element);
  return type ? BuildControl(*type, element, view, controller) : nullptr;
}
