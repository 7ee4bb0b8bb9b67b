/*
 * Writes a menu item as a view of an XML layout description, with one control for each visible
 * element that has one. AddView finds or creates the view and sends the elements to AddElement,
 * which does the placing, while AddControl chooses the control by the kind of element and, for
 * parameters, by the kind of value. The members doubleColumn_, newRow_ and rightColumn_ carry the
 * position from one element to the next, so elements must be added in menu order. An empty node
 * stands for an element without a control.
 */
#include "dtm/DeviceModel/ui/LayoutWriter.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/methods/IDeviceMethod.h"
#include "dtm/DeviceModel/parameters/IOperations.h"
#include "dtm/DeviceModel/parameters/ImageParameter.h"
#include "dtm/DeviceModel/parameters/StringParameter.h"
#include "dtm/DeviceModel/ui/ParameterDescriptionBuilder.h"
#include "dtm/documents/FdtElements.h"
#include "dtm/documents/UILayoutDescription.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

namespace {

template <class Value>
Text ToText(Value value) {
  return CConversions::ToString(value);
}

/// A control for a parameter, with the attributes that all of these share.
XmlNode AddValueControl(const XmlNode& view, const char16_t* name, const CPrimitiveParameter& parameter,
                        const CMenuElement& element) {
  const XmlNode control = AppendElement(view, name, {{u"tag", ToText(parameter.GetParameterId())}});
  // Here -1 stands for no help context, and the attribute is then left out.
  if (element.helpContextId != -1) control.SetAttribute(u"helpContextID", ToText(element.helpContextId));
  // Automatic size needs a text length, so the flag has no effect on parameters that are not
  // strings.
  const auto* text = element.autoSize ? dynamic_cast<const CStringParameter*>(&parameter) : nullptr;
  if (text) {
    control.SetAttribute(u"autoSize", u"1");
    control.SetAttribute(u"stringLength", Format(u"%u", text->GetLength()));
  }
  // Written only to disable; a control that can be used carries no such attribute unless its own
  // function adds one.
  if (element.readOnly) control.SetAttribute(u"enabled", u"0");
  control.SetAttribute(u"showInstanceDatasetIcon", ToText(element.showInstanceDatasetIcon));
  return control;
}

/// The same for the controls whose size a view may set.
XmlNode AddSizedControl(const XmlNode& view, const char16_t* name, const CPrimitiveParameter& parameter,
                        const CMenuElement& element) {
  const XmlNode control = AddValueControl(view, name, parameter, element);
  // A width of 120 with a height of -1 gives an OverwriteSize that holds controlWidth alone. -1
  // leaves a dimension unset, and 0 is not written either.
  if (element.width != -1 || element.height != -1) {
    const XmlNode size = AppendElement(control, u"OverwriteSize");
    if (element.width > 0) size.SetAttribute(u"controlWidth", ToText(element.width));
    if (element.height > 0) size.SetAttribute(u"controlHeight", ToText(element.height));
  }
  return control;
}

XmlNode AddNumericControl(const XmlNode& view, const CPrimitiveParameter& parameter, const CMenuElement& element) {
  // Either the menu or the parameter's own handling can make the value read-only.
  const bool readOnly = element.readOnly || parameter.GetParameterHandling() == ParameterHandlingRead;
  const char16_t* name = u"FdtNumericControl";
  // Only a dynamic value that cannot be written gets the display control; a dynamic one that can
  // be written keeps the numeric control for entry. hideLabel matters for the display alone.
  if (parameter.IsDynamic() && readOnly) {
    name = element.hideLabel ? u"FdtAnalogDisplayControlNoLabel" : u"FdtAnalogDisplayControl";
  }
  const XmlNode control = AddSizedControl(view, name, parameter, element);
  const Text& format = parameter.GetOptions().editFormat;
  if (!format.empty()) control.SetAttribute(u"editFormat", format);
  return control;
}

XmlNode AddOptionControl(const XmlNode& view, const CPrimitiveParameter& parameter, const CMenuElement& element) {
  const CParameterOptions& options = parameter.GetOptions();
  const XmlNode control = AddValueControl(view, u"FdtOptionControl", parameter, element);
  // Replaces what AddValueControl may have set, so this control states the attribute in either
  // case.
  control.SetAttribute(u"enabled", ToText(!element.readOnly));
  control.SetAttribute(u"horizontal", ToText(options.horizontal));
  control.SetAttribute(u"itemsEachLine", ToText(options.itemsEachLine));
  for (const CPossibleEnumValue& value : options.possibleValues) {
    CUILayoutDescription::AddChoiceCollection(control, GetText(value.descriptionKey), ToText(value.value));
  }
  return control;
}

// The order of the checks decides. Option buttons come first, even for a read-only value, which
// then shows them disabled. A writable value gets a combo box unless option 3 rules that out. What
// remains is only displayed: as a gauge, as a status text or as plain text.
XmlNode AddEnumControl(const XmlNode& view, const CPrimitiveParameter& parameter, const CMenuElement& element) {
  enum { kOptionButtons = 2, kNeverAList = 3 };
  const std::uint32_t option = parameter.GetOptions().enumOption;
  if (option == kOptionButtons) return AddOptionControl(view, parameter, element);
  const bool readOnly = element.readOnly || parameter.GetParameterHandling() == ParameterHandlingRead;
  if (!readOnly && option != kNeverAList) {
    return AddSizedControl(view, u"FdtCustomComboBoxControl", parameter, element);
  }
  const CGaugeParameters& gauge = element.gauge;
  // An id of 0 stands for none: without a gauge value and a linked view, plain text is enough.
  if (!gauge.value && !element.linkedViewId) return AddSizedControl(view, u"FdtEnumTextControl", parameter, element);

  const char16_t* statusText = element.hideLabel ? u"FdtStatusTextControlNoLabel" : u"FdtStatusTextControl";
  const XmlNode control =
      AddSizedControl(view, gauge.value ? u"FdtLinearGaugeDisplay" : statusText, parameter, element);
  control.SetAttribute(u"linkedViewID", ToText(element.linkedViewId));
  if (gauge.value) {
    control.SetAttribute(u"gaugeValueParamId", ToText(gauge.value));
    control.SetAttribute(u"loloParamId", ToText(gauge.lolo));
    control.SetAttribute(u"loParamId", ToText(gauge.lo));
    control.SetAttribute(u"hiParamId", ToText(gauge.hi));
    control.SetAttribute(u"hihiParamId", ToText(gauge.hihi));
  }
  return control;
}

// Shows a set of bits, or with a bit mask just one of them. The checks for the name run from weak
// to strong, so a bit mask overrides both LED options.
XmlNode AddBitEnumControl(const XmlNode& view, const CPrimitiveParameter& parameter, const CMenuElement& element) {
  const CParameterOptions& options = parameter.GetOptions();
  const char16_t* name = u"FdtBitEnumeratedControl";
  if (options.bitEnumOption == 1) name = u"FdtLEDControl";
  if (options.bitEnumOption == 2) name = u"FdtLEDControl2";
  if (element.bitMask) name = u"FdtBitControl";
  const XmlNode control = AddValueControl(view, name, parameter, element);
  if (element.bitMask) control.SetAttribute(u"bitMask", ToText(element.bitMask));
  const XmlNode list = AppendElement(control, u"BitEnumeratorList");
  for (const CPossibleEnumValue& bit : options.possibleValues) {
    // With a bit mask of 4, the entries for 1, 2 and 8 are passed over and only the one whose
    // value is exactly 4 is listed. A mask of several bits finds an entry only if one has that
    // very value.
    if (element.bitMask && bit.value != element.bitMask) continue;
    const XmlNode entry =
        AppendElement(list, u"BitEnumerator", {{u"label", GetText(bit.descriptionKey)}, {u"value", ToText(bit.value)}});
    if (!bit.helpKey.empty()) entry.SetAttribute(u"tooltip", GetText(bit.helpKey));
    entry.SetAttribute(u"status", u"ok");
  }
  return control;
}

// The tag is the parameter's id for image parameters and stays empty for pictures that belong to
// no parameter.
XmlNode AddImage(const XmlNode& view, const Text& path, const Text& tag = {}) {
  return AppendElement(view, u"FdtImageControl", {{u"tag", tag}, {u"imagePath", path}});
}

XmlNode AddStaticText(const XmlNode& view, const CMenuElement& element) {
  const XmlNode control = AppendElement(view, u"FdtStaticTextControl", {{u"staticText", element.text}});
  // Only the width can be set for a static text; a height in the element is not used.
  if (element.width != -1) AppendElement(control, u"OverwriteSize", {{u"controlWidth", ToText(element.width)}});
  return control;
}

}  // namespace

// Writes a tab container by calling itself for each visible tab, and any other item as a
// GenericView. The position members are set anew for each view, so nothing carries over from one
// tab to the next.
void CLayoutWriter::AddView(const XmlNode& parent, const CMenuItem& item) {
  if (item.kind == EMenuItemKind::TabContainer) {
    XmlNode container;
    for (const auto& tab : item.children) {
      if (tab->kind != EMenuItemKind::Tab) continue;
      // Created with the first tab, hidden or not, so an item without tabs leaves no empty
      // container behind. Children of other kinds are passed over.
      if (!container) container = AppendElement(parent, u"TabbedContainer", {{u"viewId", ToText(item.id)}});
      if (tab->visible) AddView(container, *tab);
    }
    return;
  }

  // The description may hold the view already: every one has an empty view 0.
  XmlNode view = parent.SelectSingleNode(Format(u"./GenericView[@viewId='%u']", item.id));
  // A view that was found keeps its label and layout, and the elements are added to those it
  // already has.
  if (!view) {
    view = AppendElement(parent, u"GenericView",
                         {{u"viewId", ToText(item.id)},
                          {u"label", item.GetLabelText()},
                          {u"layoutManager", item.doubleColumn ? u"DoubleColumnLayout" : u"SingleColumnLayout"}});
    if (item.doubleColumn) view.SetAttribute(u"verticalDivider", ToText(item.verticalDivider));
    if (item.helpContextId >= 0) view.SetAttribute(u"helpContextId", ToText(item.helpContextId.load()));
  }

  // The first element of a view starts a row in the left column.
  doubleColumn_ = item.doubleColumn;
  newRow_ = true;
  rightColumn_ = false;
  for (const CMenuElement& element : item.elements) {
    // Hidden elements are left out before placing, so a hidden column break or new row does not
    // move the others.
    if (element.visible) AddElement(view, element);
  }
  const auto& elements = item.elements;
  // The device picture fills a view that has no elements or just a visible caption. Hidden
  // elements count here: a view whose elements are all hidden gets no picture.
  const bool onlyCaption = elements.size() == 1 && elements[0].kind == EMenuElementKind::Caption && elements[0].visible;
  // Goes through AddElement like any other element, so in a view of two columns the picture gets a
  // location too.
  if (elements.empty() || onlyCaption) AddElement(view, {.kind = EMenuElementKind::Image, .text = devicePicture_});
}

// Column breaks and new rows write nothing and only change the position for what follows. For new
// row, A, column break, B, C, the control of A starts a row on the left, while B and C go to the
// right without a new row, as the right column holds until the next new row.
void CLayoutWriter::AddElement(const XmlNode& view, const CMenuElement& element) {
  if (element.kind == EMenuElementKind::ColumnBreak) {
    rightColumn_ = true;
    return;
  }
  if (element.kind == EMenuElementKind::NewRow) {
    newRow_ = true;
    rightColumn_ = false;
    return;
  }
  const XmlNode control = AddControl(view, element);
  // The location is added only where there is a control and the view has two columns; custom
  // dialogs never get one.
  if (control && doubleColumn_ && element.kind != EMenuElementKind::CustomDialog) {
    AppendElement(control, u"Location", {{u"newRow", ToText(newRow_)}, {u"column", ToText(rightColumn_)}});
  }
  newRow_ = false;
}

XmlNode CLayoutWriter::AddControl(const XmlNode& view, const CMenuElement& element) const {
  switch (element.kind) {
    case EMenuElementKind::Parameter:
    case EMenuElementKind::FloatBar:
      return AddParameterControl(view, element);
    case EMenuElementKind::Method:
      return AddMethodButton(view, element.text);
    case EMenuElementKind::Caption:
      return AppendElement(view, u"FdtCaptionControl", {{u"label", element.text}});
    case EMenuElementKind::StaticText:
      return AddStaticText(view, element);
    case EMenuElementKind::Image:
      return AddImage(view, element.text);
    case EMenuElementKind::CustomDialog:
      return AppendElement(view, u"FdtCustomDialogControl", {{u"tag", ToText(element.id)}});
    default:
      // Tells AddElement that there is nothing to place.
      return {};
  }
}

XmlNode CLayoutWriter::AddParameterControl(const XmlNode& view, const CMenuElement& element) const {
  const CParameterBase* parameter = ResolveNestedParameter(store_, element.id, element.memberPath);
  // Image parameters are taken out first, since they are shown by a picture path and not by a
  // value.
  if (const auto* image = dynamic_cast<const CImageParameter*>(parameter)) {
    return AddImage(view, MakeAbsolutePath(GetText(image->GetImagePath())), ToText(image->GetParameterId()));
  }
  const auto* value = dynamic_cast<const CPrimitiveParameter*>(parameter);
  // Reached with null also when the parameter was not found, because a dynamic cast of null gives
  // null; the element is then left out.
  if (!value) return {};
  const ParameterDescriptionKind kind = CParameterDescriptionBuilder::GetDescriptionKind(*value);
  if (element.kind == EMenuElementKind::FloatBar) {
    // A bar needs a number, so the element is dropped for other kinds of value instead of falling
    // back to another control.
    if (kind != kNumericDescription) return {};
    const XmlNode control = AddValueControl(view, u"FdtFloatBarControl", *value, element);
    control.SetAttribute(u"horizontalBar", ToText(element.horizontalBar));
    return control;
  }
  switch (kind) {
    case kNumericDescription:
      return AddNumericControl(view, *value, element);
    case kEnumDescription:
      return AddEnumControl(view, *value, element);
    case kBitEnumDescription:
      return AddBitEnumControl(view, *value, element);
    case kStringDescription:
    case kTimeDescription:
    case kValueArrayDescription: {
      // Strings, times and value arrays share the text control; the value type matters only for
      // packed ASCII, which has a control of its own.
      const bool packed = value->GetValueType() == EPackedAscii;
      return AddSizedControl(view, packed ? u"FdtPackedAsciiControl" : u"FdtTextControl", *value, element);
    }
    default:
      return {};
  }
}

XmlNode CLayoutWriter::AddMethodButton(const XmlNode& view, const Text& name) const {
  const IDeviceMethod* method = methods_ ? methods_->GetMethodByName(name) : nullptr;
  // Without a method list, or for an unknown name, the default options apply, and their isButton
  // decides like that of a real method.
  const CMethodOptions options = method ? method->GetOptions() : CMethodOptions();
  if (!options.isButton) return {};
  // An icon or a text of its own, either is enough, calls for the label button; the plain button
  // carries neither attribute.
  const bool labelled = !options.iconPath.empty() || !options.buttonText.empty();
  const XmlNode control =
      AppendElement(view, labelled ? u"FdtLabelButtonControl" : u"FdtButtonControl", {{u"tag", name}});
  if (!options.iconPath.empty()) control.SetAttribute(u"icon", MakeAbsolutePath(GetText(options.iconPath)));
  if (!options.buttonText.empty()) control.SetAttribute(u"buttonText", GetText(options.buttonText));
  // The control carries the method twice: by name in the tag and by the id that belongs to that
  // name.
  control.SetAttribute(u"actionId", ToText(names_.GetIDForName(name)));
  return control;
}
