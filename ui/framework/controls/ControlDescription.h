#pragma once

#include "platform/windows/Geometry.h"
#include "platform/xml/Xml.h"
#include "ui/framework/controls/BitEnumerator.h"
#include "ui/framework/model/Choice.h"

/// What the element of a control in a layout description says. Ids and places are read leniently; a faulty size, count
/// or flag raises its conversion error. An attribute that is there but empty is not missing.
namespace ControlDescription {

/// A control without an id, or with 0, gets the next one of the module's, from 20000.
std::uint32_t GetControlId(const XmlNode& element);
bool GetEnabled(const XmlNode& element);
Text GetLabel(const XmlNode& element);
Text GetUnit(const XmlNode& element);
Text GetTag(const XmlNode& element);
Text GetStaticText(const XmlNode& element);
Text GetImagePath(const XmlNode& element);
std::uint32_t GetResourceId(const XmlNode& element);
Gui::Size GetImageSize(const XmlNode& element);
std::uint32_t GetActionId(const XmlNode& element);
std::uint32_t GetHelpContextId(const XmlNode& element);
std::uint32_t GetBitMask(const XmlNode& element);
std::int32_t GetGroupType(const XmlNode& element);
bool GetAutoSize(const XmlNode& element);
bool GetHorizontal(const XmlNode& element);
std::uint32_t GetItemsEachLine(const XmlNode& element);
bool GetShowInstanceDatasetIcon(const XmlNode& element);
bool IsPassword(const XmlNode& element);
Gui::Point GetLocation(const XmlNode& element);
bool GetNewRow(const XmlNode& element);
/// 1 for a text that is no number.
std::int32_t GetColumn(const XmlNode& element);
std::int32_t GetLabelLines(const XmlNode& element);
// -1 when they are not given.
std::int32_t GetStringLength(const XmlNode& element);
std::int32_t GetControlWidth(const XmlNode& element);
std::int32_t GetControlHeight(const XmlNode& element);
/// The same for all controls of a document.
bool IsIconTooltipEnabled(const XmlNode& element);

// From any depth below the node, which may also be one of control data.
CChoiceCollection ReadChoices(const XmlNode& node);
CBitEnumeratorList ReadBitEnumerators(const XmlNode& node);

}  // namespace ControlDescription
