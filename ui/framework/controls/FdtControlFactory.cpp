/*
 * Builds a control from an XML node by looking the node up in a table, where each row ties a type
 * name to a class and to the steps that configure it. A match goes to BuildControl with its row;
 * an element without a match is offered to the optional custom factory. The steps pass settings
 * from the node to the control, and Create stands among them at a place that depends on the type,
 * so the order within a row matters.
 */
#include "ui/framework/controls/FdtControlFactory.h"

#include "ui/framework/controls/ControlTypes.h"
#include "ui/framework/controls/FdtBitEnumeratedControl.h"
#include "ui/framework/controls/FdtButtonControl.h"
#include "ui/framework/controls/FdtCaptionControl.h"
#include "ui/framework/controls/FdtComboBoxControl.h"
#include "ui/framework/controls/FdtIPAddressControl.h"
#include "ui/framework/controls/FdtImageControl.h"
#include "ui/framework/controls/FdtOptionControl.h"
#include "ui/framework/controls/FdtPackedAsciiControl.h"
#include "ui/framework/controls/FdtStaticTextControl.h"

namespace {

using namespace ControlSteps;

constexpr auto Password = [](CFdtTextControl& control, const XmlNode& element) {
  if (IsPassword(element)) control.SetPasswordMode();
};
// Shared by two rows. The packed ASCII control can use it only because it converts to the
// CFdtTextControl that Password takes.
constexpr auto TextField = Sequence(TextBox, Create, Enabled, Label, Tag, Unit, Password, Layout, Group, Validator);
// Stands in for the Label step in its row: the text of the node itself goes in through SetLabel.
constexpr auto StaticText = [](IFdtControl& control, const XmlNode& element) {
  control.SetLabel(GetStaticText(element));
};
constexpr auto Bits = [](CFdtBitEnumeratedControl& control, const XmlNode& element) {
  control.SetBitEnumerators(ReadBitEnumerators(element));
};
constexpr auto OptionLines = [](CFdtOptionControl& control, const XmlNode& element) {
  control.SetLayout(GetHorizontal(element), GetItemsEachLine(element));
};
// A path wins over a resource id, and the id is read only when the path is empty. All of this must
// precede Create, which loads the image from these settings and scales it to the size.
constexpr auto ImageSource = [](CFdtImageControl& control, const XmlNode& element) {
  const Text path = GetImagePath(element);
  path.empty() ? control.SetResourceId(GetResourceId(element)) : control.SetImagePath(path);
  control.SetImageSize(GetImageSize(element));
};
// Can only answer after Create has tried to load the image. Unlike the other lambdas here, it
// returns a result.
constexpr auto HasImage = [](CFdtImageControl& control, const XmlNode&) { return control.HasImage(); };

// In the image row Action comes before Create, because the control connects its click handler
// during Create and only if it has an action by then.
constexpr ControlType kTypes[] = {
    Type<CFdtTextControl>(u"FdtTextControl", TextField),
    Type<CFdtPackedAsciiControl>(u"FdtPackedAsciiControl", TextField),
    Type<CFdtButtonControl>(u"FdtButtonControl", Create, Action, EnabledAtFirst, Label, Tag, Layout, Data, Group),
    Type<CFdtComboBoxControl>(u"FdtComboBoxControl", Width, Lines, Create, Enabled, Label, Tag, Unit, Layout, Choices,
                              Group),
    Type<CFdtImageControl>(u"FdtImageControl", ImageSource, Action, Create, HasImage, Layout, Group, Label, Tag),
    Type<CFdtBitEnumeratedControl>(u"FdtBitEnumeratedControl", Lines, Bits, Create, Label, Tag, Layout, Enabled,
                                   Validator, Group),
    Type<CFdtCaptionControl>(u"FdtCaptionControl", Width, Height, Create, Label, Tag, Layout, Group),
    Type<CFdtStaticTextControl>(u"FdtStaticTextControl", Width, Height, Lines, Create, StaticText, Tag, Layout, Group),
    Type<CFdtOptionControl>(u"FdtOptionControl", Lines, OptionLines, Choices, Create, Label, Tag, Layout, Enabled,
                            Group),
    Type<CFdtIPAddressControl>(u"FdtIPAddressControl", Create, Label, Tag, Layout, Enabled, Group, Data),
};

}  // namespace

std::unique_ptr<IFdtControl> CFdtControlFactory::CreateControl(const XmlNode& node, IApplicationView& view,
                                                               IUIController& controller,
                                                               ICustomFdtControlFactory* customFactory) {
  // The table is asked first, so a custom factory cannot replace a listed type: a node for
  // FdtButtonControl is built here even if that factory knows the name too.
  if (const ControlType* type = FindControlType(kTypes, node)) return BuildControl(*type, node, view, controller);
  if (!customFactory || !node || node.Type() != XmlNodeType::Element) return nullptr;
  return customFactory->CreateControl(node, view, controller);
}
