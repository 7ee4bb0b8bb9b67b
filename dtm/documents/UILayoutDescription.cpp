/*
 * Adds views, and what describes their controls, to a layout document that the caller passes in.
 * The constructor finds or creates the area for the views, AddGenericView opens a view there, and
 * AddCaptionControl fills the one opened last. The static methods depend on none of this and work
 * on whatever control element they are given.
 */
#include "dtm/documents/UILayoutDescription.h"

#include "dtm/documents/FdtElements.h"
#include "dtm/foundation/Conversions.h"

CUILayoutDescription::CUILayoutDescription(const XmlDocument& document)
    : applicationArea_(document.SelectSingleNode(u"//ApplicationArea")) {
  // An area that is already there is kept, so new views follow its existing ones.
  if (applicationArea_) return;
  const XmlNode layout = document.SelectSingleNode(u"//UILayoutDescription");
  // Only what is missing gets created: a layout without an area receives just the area.
  applicationArea_ =
      AppendElement(layout ? layout : AppendElement(document, u"UILayoutDescription"), u"ApplicationArea");
}

XmlNode CUILayoutDescription::AddGenericView(std::uint32_t viewId, ViewLayout layout, bool autoSizeLabels,
                                             std::uint32_t helpContextId) {
  view_ = AppendElement(applicationArea_, u"GenericView");
  view_.SetAttribute(u"layoutManager", layout == ViewLayout::Dummy ? u"DummyLayout" : u"SingleColumnLayout");
  if (autoSizeLabels) view_.SetAttribute(u"autoSizeLables", u"1");  // the name that the controls read
  // An id of 0 stands for no help, and the attribute is left out.
  if (helpContextId) view_.SetAttribute(u"helpContextId", CConversions::ToString(helpContextId));
  view_.SetAttribute(u"viewId", CConversions::ToString(viewId));
  return view_;
}

XmlNode CUILayoutDescription::AddCaptionControl(std::uint32_t controlId, const Text& label) {
  return AppendElement(view_, u"FdtCaptionControl",
                       {{u"controlId", CConversions::ToString(controlId)}, {u"label", label}});
}

void CUILayoutDescription::AddValidator(const XmlNode& control, bool isReal, const Text& minimum, const Text& maximum) {
  // A control has one validator; reusing it lets a second call overwrite type and limits.
  const XmlNode validator = GetOrAppendElement(control, u"Validator");
  validator.SetAttribute(u"type", isReal ? u"numericRange_double" : u"numericRange");
  validator.SetAttribute(u"min", minimum);
  validator.SetAttribute(u"max", maximum);
}

void CUILayoutDescription::AddChoiceCollection(const XmlNode& control, const Text& caption, const Text& tag) {
  // The collection is shared but the choice is new each time, so repeating a call adds a second,
  // equal choice.
  AppendElement(GetOrAppendElement(control, u"ChoiceCollection"), u"Choice", {{u"caption", caption}, {u"tag", tag}});
}

void CUILayoutDescription::AddBitEnumeratorList(const XmlNode& control, const Text& label, std::uint32_t value,
                                                const Text& tooltip, const Text& status) {
  AppendElement(
      GetOrAppendElement(control, u"BitEnumeratorList"), u"BitEnumerator",
      {{u"label", label}, {u"value", CConversions::ToString(value)}, {u"tooltip", tooltip}, {u"status", status}});
}
