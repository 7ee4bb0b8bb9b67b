/*
 * Adds the range limits to the common attributes of a number. The base reads first; the limits
 * stay text, so a malformed one cannot raise here.
 */
#include "ui/framework/controls/descriptors/NumericParameterDescriptor.h"

CNumericParameterDescriptor::CNumericParameterDescriptor(std::int32_t application, std::uint32_t parameterId,
                                                         IParameterAccess* access, const Text& controlData)
    : CParameterDescriptor(parameterId, access) {
  Fill(application, controlData);
}

void CNumericParameterDescriptor::Read(const XmlNode& data) {
  CParameterDescriptor::Read(data);
  min_ = data.GetAttribute(u"min");
  max_ = data.GetAttribute(u"max");
}
