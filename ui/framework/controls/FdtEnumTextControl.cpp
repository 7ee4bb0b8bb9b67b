#include "ui/framework/controls/FdtEnumTextControl.h"

#include "ui/framework/controls/descriptors/EnumParameterDescriptor.h"

void CFdtEnumTextControl::UpdateData(const XmlNode& data) {
  // The caption comes first: a number in the box for a moment would cost the user his selection at every refresh.
  try {
    CEnumParameterDescriptor descriptor;
    descriptor.Read(data);
    caption_ = descriptor.GetCurrentValueCaption();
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
