/*
 * Builds the ViewData text for a list of controls or for one view of a layout. Both paths pass the
 * tags to DescribeControl, which takes a number as a parameter's id and other text as a method's
 * name, and append the pieces as plain text. The list path can take a control's data from the
 * offline store and reports pre-edit actions; the view path stays with the first store and honours
 * the enabled attribute.
 */
#include "dtm/DeviceModel/ui/ViewBuilder.h"

#include <algorithm>
#include <optional>

#include "dtm/DeviceModel/methods/IDeviceMethod.h"
#include "dtm/DeviceModel/parameters/IOperations.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/DeviceModel/ui/ParameterDescriptionBuilder.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "platform/text/Format.h"
#include "platform/xml/TextWriter.h"

namespace {

/// Makes room at once for a text that would grow many times: controls ask for it every few seconds.
constexpr std::size_t kUsualDescriptionLength = 600;

std::optional<ParameterId> ToParameterId(const Text& tag) {
  try {
    return CConversions::ToUInt32(tag);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

}  // namespace

Text CViewBuilder::GetViewData(const Text& controls) const {
  try {
    const XmlDocument document = GetXMLLoader().LoadFromString(controls);
    const std::vector<XmlNode> list = document.SelectNodes(u"/ListOfControls/Control");
    // Found out before the text is begun, because the flag belongs in the opening tag. The search
    // stops at the first control that has such an action.
    const bool hasPreEditAction = std::ranges::any_of(
        list, [this](const XmlNode& control) { return HasPreEditAction(control.GetAttribute(u"tag")); });
    std::u16string data;
    // Ten controls reserve 6000 characters; a longer text still fits, as the string then grows.
    data.reserve(list.size() * kUsualDescriptionLength);
    data += hasPreEditAction ? u"<ViewData preEditActionFlag=\"1\">" : u"<ViewData preEditActionFlag=\"0\">";
    for (const XmlNode& control : list) {
      const bool ofDataSet = CConversions::ToBool(control.GetAttribute(u"showInstanceDatasetIcon"));
      data += DescribeControl(ofDataSet ? offline_ : store_, control.GetAttribute(u"tag"), true);
    }
    return data += u"</ViewData>";
  } catch (...) {
    LogCaughtException(u"Error in GetViewData()");
    return u"<ViewData />";
  }
}

Text CViewBuilder::GetViewDataForView(const XmlDocument& layout, std::uint32_t viewId) const {
  try {
    Text data = u"<ViewData>";
    const Text controls = Format(u"/UILayoutDescription/ApplicationArea/GenericView[@viewId='%u']//*[@tag]", viewId);
    // Selects elements rather than tag attributes, because the enabled attribute of the same
    // element is needed too. An empty layout gives an empty list, and so a ViewData without
    // controls.
    for (const XmlNode& control : layout ? layout.SelectNodes(controls) : std::vector<XmlNode>()) {
      data += DescribeControl(store_, control.GetAttribute(u"tag"), control.GetAttribute(u"enabled") != u"0");
    }
    return data += u"</ViewData>";
  } catch (...) {
    LogCaughtException(u"Error in GetViewData()");
    return u"<ViewData />";
  }
}

Text CViewBuilder::DescribeControl(const CVirtualMemory& store, const Text& tag, bool enabled) const {
  if (tag.empty()) return {};
  const std::optional<ParameterId> id = ToParameterId(tag);
  return id ? descriptions_.GetParameterDescription(store, *id, enabled) : DescribeMethod(tag);
}

Text CViewBuilder::DescribeMethod(const Text& name) const {
  // Without methods, or with a name they do not know, the control simply gets no data.
  const IDeviceMethod* method = methods_ ? methods_->GetMethodByName(name) : nullptr;
  if (!method) return {};
  const CMethodOptions options = method->GetOptions();
  return XmlTextWriter()
      .BeginElement(u"ControlData")
      .Attribute(u"tag", name)
      .Attribute(u"label", GetText(options.label))
      .Attribute(u"name", {})
      .Attribute(u"tooltip", options.help.empty() ? Text() : GetText(options.help))
      .Attribute(u"onlineMethod", u"1")
      .EndElement()
      .GetXml();
}

bool CViewBuilder::HasPreEditAction(const Text& tag) const {
  // A tag that is no number is looked up as id 0. When nothing is found, the control counts as
  // having no action.
  const CPrimitiveParameter* parameter = store_.FindPrimitiveParameter(ToParameterId(tag).value_or(0));
  return parameter && parameter->GetLinks().preEditAction.methodId != 0;
}
