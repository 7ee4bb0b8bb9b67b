#pragma once

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "platform/xml/Xml.h"

/// Which description a control needs for a value type of the fieldbus: 1 for texts, 6 for times, 7 for value arrays,
/// 4 for all others.
int GetFFDescriptionKind(EValueType type);

/// Adds what only these value types have to a parameter's "ControlData" element: the length of a visible string, the
/// elements of a value array.
void AddFFDescription(const XmlNode& controlData, const CPrimitiveParameter& parameter);
