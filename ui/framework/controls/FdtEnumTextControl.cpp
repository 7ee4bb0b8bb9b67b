#include "ui/framework/controls/FdtEnumTextControl.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/controls/ControlDescription.h"

namespace {

/// Empty when no choice has the value.
Text GetCurrentValueCaption(const XmlNode& data) {
  const std::uint32_t value = CConversions::ToUnsignedLong(data.GetAttribute(u"value"));
  CChoiceCollection choices = ControlDescription::ReadChoices(data);
  return choices.GetChoice(choices.SelectByTag(CConversions::ToString(value))).GetCaption();
}

}  // namespace

void CFdtEnumTextControl::UpdateData(const XmlNode& data) {
  // The caption comes first: a number in the box for a moment would cost the user his selection at every refresh.
  try {
    caption_ = GetCurrentValueCaption(data);
  } catch (...) {
    caption_.reset();
    CFdtTextControl::UpdateData(data);
    throw;
  }
  CFdtTextControl::UpdateData(data);
  // Neither typed text nor the string length stands against it.
  ShowValue(*caption_);
  UpdateStatus();
}

std::optional<Text> CFdtEnumTextControl::ValueOf(const XmlNode& data) const {
  return caption_ ? caption_ : CFdtTextControl::ValueOf(data);
}
