/*
 * Tells a control how to present a fieldbus value, by a kind number and by extra XML. Both
 * functions go by the value type alone, and only visible strings and value arrays get additions;
 * times have a kind of their own but no extra data. For an array, the types are written once on
 * the list and each element follows as its own node.
 */
#include "dtm/DeviceModel/parameters/FFParameterDescription.h"

#include "dtm/DeviceModel/parameters/FFValueArray.h"
#include "dtm/DeviceModel/parameters/StringParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "platform/text/Format.h"

namespace {

void AddValueArrayDescription(const XmlNode& controlData, const CFFValueArray& array) {
  XmlNode list = controlData.SelectSingleNode(u"./FFValueArray");
  if (!list) list = controlData.AppendChild(controlData.OwnerDocument().CreateElement(u"FFValueArray"));
  // This parameter only supplies the types of the elements; their values come from the array
  // itself.
  const CPrimitiveParameter& element = array.GetVirtualMemory().GetPrimitiveParameter(array.GetElementId());
  list.SetAttribute(u"elementType", GetParameterTypeName(element.GetParameterType()));
  list.SetAttribute(u"valueType", GetValueTypeName(element.GetValueType()));
  for (std::size_t i = 0; i < array.GetElementCount(); ++i) {
    const XmlNode item = list.AppendChild(controlData.OwnerDocument().CreateElement(u"ArrayElement"));
    item.SetAttribute(u"index", Format(u"%u", i));
    item.SetAttribute(u"value", array.GetElementAsHex(i));
    item.SetAttribute(u"description", array.GetElementDescription(i));
  }
}

}  // namespace

int GetFFDescriptionKind(EValueType type) {
  switch (type) {
    case EFFVisible:
      return 1;
    case EFFTimeValue:
    case EFFDateAndTime:
    case EFFDuration:
      return 6;
    case EFFValueArray:
      return 7;
    default:
      return 4;
  }
}

void AddFFDescription(const XmlNode& controlData, const CPrimitiveParameter& parameter) {
  // The static casts here and below are unchecked, so a parameter with one of these value types
  // must be of the matching class.
  if (parameter.GetValueType() == EFFVisible) {
    const auto& text = static_cast<const CStringParameter&>(parameter);
    controlData.SetAttribute(u"stringLength", Format(u"%u", text.GetLength()));
  } else if (parameter.GetValueType() == EFFValueArray) {
    AddValueArrayDescription(controlData, static_cast<const CFFValueArray&>(parameter));
  }
}
