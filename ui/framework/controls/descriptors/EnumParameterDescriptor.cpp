/*
 * Turns the control data of an enumeration into a value and a map from tag to texts. Fill in the
 * constructor reaches Read, which rebuilds the map. Later lookups use the value for the caption
 * and the selected index for the tooltip, so the two can name different choices.
 */
#include "ui/framework/controls/descriptors/EnumParameterDescriptor.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/util/GlobalUtilities.h"

CEnumParameterDescriptor::CEnumParameterDescriptor(std::int32_t application, std::uint32_t parameterId,
                                                   IParameterAccess* access, const Text& controlData)
    : CParameterDescriptor(parameterId, access) {
  Fill(application, controlData);
}

const Text& CEnumParameterDescriptor::GetCurrentValueCaption() const {
  // Converted here and not in Read, so a value that is no number raises to the caller instead of
  // ending in Read's catch.
  return ChoiceOf(CConversions::ToUnsignedLong(GetValue())).caption;
}

void CEnumParameterDescriptor::Read(const XmlNode& data) {
  try {
    CParameterDescriptor::Read(data);
    ParseChoices(data);
  } catch (const std::exception&) {
    // A number or flag that does not convert: the value and the choices before it are still worth showing.
  }
}

void CEnumParameterDescriptor::ParseChoices(const XmlNode& data) {
  choices_.clear();
  selectedIndex_ = CConversions::ToUnsignedLong(CGlobalUtilities::GetXmlValue(data, u"./@selectedIndex", u"0"));
  // The leading dot keeps the search below this element; without it another parameter's choices
  // could be found.
  const XmlNode collection = data.SelectSingleNode(u".//ChoiceCollection");
  if (!collection) return;
  for (const XmlNode& choice : collection.SelectNodes(u"Choice")) {
    const std::uint32_t tag = CConversions::ToUnsignedLong(choice.GetAttribute(u"tag"));
    choices_[tag] = {choice.GetAttribute(u"caption"), choice.GetAttribute(u"tooltip")};
  }
}

const CEnumParameterDescriptor::ChoiceTexts& CEnumParameterDescriptor::ChoiceOf(std::uint32_t tag) const {
  static const ChoiceTexts kNone;
  const auto found = choices_.find(tag);
  return found != choices_.end() ? found->second : kNone;
}
