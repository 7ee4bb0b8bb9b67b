#include "ui/framework/controls/FdtControlFactory.h"

#include "ui/framework/controls/ControlTypes.h"
#include "ui/framework/controls/FdtCaptionControl.h"
#include "ui/framework/controls/FdtComboBoxControl.h"
#include "ui/framework/controls/FdtPackedAsciiControl.h"
#include "ui/framework/controls/FdtStaticTextControl.h"

namespace {

using namespace ControlSteps;

constexpr auto Password = [](CFdtTextControl& control, const XmlNode& element) {
  if (IsPassword(element)) control.SetPasswordMode();
};
constexpr auto TextField = Sequence(TextBox, Create, Enabled, Label, Tag, Unit, Password, Layout, Group, Validator);
constexpr auto StaticText = [](IFdtControl& control, const XmlNode& element) {
  control.SetLabel(GetStaticText(element));
};

constexpr ControlType kTypes[] = {
    Type<CFdtTextControl>(u"FdtTextControl", TextField),
    Type<CFdtPackedAsciiControl>(u"FdtPackedAsciiControl", TextField),
    Type<CFdtComboBoxControl>(u"FdtComboBoxControl", Width, Lines, Create, Enabled, Label, Tag, Unit, Layout, Choices,
                              Group),
    Type<CFdtCaptionControl>(u"FdtCaptionControl", Width, Height, Create, Label, Tag, Layout, Group),
    Type<CFdtStaticTextControl>(u"FdtStaticTextControl", Width, Height, Lines, Create, StaticText, Tag, Layout, Group),
};

}  // namespace

std::unique_ptr<IFdtControl> CFdtControlFactory::CreateControl(const XmlNode& node, IApplicationView& view,
                                                               IUIController& controller,
                                                               ICustomFdtControlFactory* customFactory) {
  if (const ControlType* type = FindControlType(kTypes, node)) return BuildControl(*type, node, view, controller);
  if (!customFactory || !node || node.Type() != XmlNodeType::Element) return nullptr;
  return customFactory->CreateControl(node, view, controller);
}
