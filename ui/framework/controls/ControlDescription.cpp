/*
 * Turns the attributes of a control's element into typed values. Texts come through Read, which
 * puts a default in place of a missing attribute, or straight from GetAttribute; numbers then pass
 * a lenient or a checking conversion, and the checking one raises an error for a faulty text.
 * Places and sizes in pixels are also clamped. The counter for control ids is the only state kept
 * between calls.
 */
#include "ui/framework/controls/ControlDescription.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/util/GlobalUtilities.h"

namespace ControlDescription {
namespace {

using Path = std::u16string_view;

// Shared by all descriptions that the module reads, and never set back.
std::uint32_t nextControlId = 20000;

/// Further than any screen reaches, and near enough for sums of places and sizes to stay within their type.
constexpr int kFarthest = 1 << 24;

Text Read(const XmlNode& node, Path path, const Text& otherwise = {}) {
  return CGlobalUtilities::GetXmlValue(node, path, otherwise);
}

std::uint32_t Lenient(const XmlNode& node, Path path, const Text& otherwise = {}) {
  return CConversions::ToULongNoCheck(Read(node, path, otherwise));
}

std::int32_t Signed(const XmlNode& node, Path path, const Text& otherwise) {
  return CConversions::ToLong(Read(node, path, otherwise));
}

std::uint32_t Unsigned(const XmlNode& node, Path path, const Text& otherwise) {
  return CConversions::ToUnsignedLong(Read(node, path, otherwise));
}

bool Boolean(const XmlNode& node, Path path) { return CConversions::ToBool(Read(node, path)); }

// The greatest result is 16777216. An unsigned argument is converted first, so 4294967295 arrives
// as -1.
int Pixels(std::int32_t value) { return std::clamp(value, -kFarthest, kFarthest); }

}  // namespace

std::uint32_t GetControlId(const XmlNode& element) {
  const std::uint32_t id = Lenient(element, u"./@controlId");
  // The first two elements without an id get 20000 and 20001. A second call for the same element
  // counts on, so ask once for each control.
  return id != 0 ? id : nextControlId++;
}

// Missing means enabled, but any text other than 1, such as "true", means disabled.
bool GetEnabled(const XmlNode& element) { return Read(element, u"./@enabled", u"1") == u"1"; }
Text GetLabel(const XmlNode& element) { return element.GetAttribute(u"label"); }
Text GetUnit(const XmlNode& element) { return element.GetAttribute(u"unit"); }
Text GetTag(const XmlNode& element) { return element.GetAttribute(u"tag"); }
Text GetStaticText(const XmlNode& element) { return element.GetAttribute(u"staticText"); }
Text GetImagePath(const XmlNode& element) { return element.GetAttribute(u"imagePath"); }
std::uint32_t GetResourceId(const XmlNode& element) { return Lenient(element, u"./@resourceId"); }

Gui::Size GetImageSize(const XmlNode& element) {
  return {Pixels(Lenient(element, u"./@width")), Pixels(Lenient(element, u"./@height"))};
}

std::uint32_t GetActionId(const XmlNode& element) { return Lenient(element, u"./@actionId", u"-1"); }
std::uint32_t GetHelpContextId(const XmlNode& element) { return Unsigned(element, u"./@helpContextID", u"0"); }
std::uint32_t GetBitMask(const XmlNode& element) { return Unsigned(element, u"./@bitMask", u"0"); }
std::int32_t GetGroupType(const XmlNode& element) { return Signed(element, u"./@groupType", u"0"); }
bool GetAutoSize(const XmlNode& element) { return element.GetAttribute(u"autoSize") == u"1"; }
bool GetHorizontal(const XmlNode& element) { return Boolean(element, u"./@horizontal"); }
// The default is the greatest 32-bit number, so a missing count sets no limit in practice.
std::uint32_t GetItemsEachLine(const XmlNode& element) { return Unsigned(element, u"./@itemsEachLine", u"4294967295"); }
bool GetShowInstanceDatasetIcon(const XmlNode& element) { return Boolean(element, u"./@showInstanceDatasetIcon"); }
bool IsPassword(const XmlNode& element) { return element.GetAttribute(u"isPassword") == u"1"; }

Gui::Point GetLocation(const XmlNode& element) {
  return {Pixels(Lenient(element, u".//Location/@x")), Pixels(Lenient(element, u".//Location/@y"))};
}

// Missing gives an empty text, which isn't 0 and so means a new row.
bool GetNewRow(const XmlNode& element) { return Read(element, u".//Location/@newRow") != u"0"; }

std::int32_t GetColumn(const XmlNode& element) {
  // Missing gives column 0, while a text that can't be converted gives 1.
  const Text column = Read(element, u".//Location/@column", u"0");
  try {
    return CConversions::ToLong(column);
  } catch (const std::exception&) {
    return 1;
  }
}

std::int32_t GetLabelLines(const XmlNode& element) {
  return Signed(element, u"./OverwriteLabelLines/@labelLines", u"1");
}

std::int32_t GetStringLength(const XmlNode& element) { return Signed(element, u"./@stringLength", u"-1"); }

std::int32_t GetControlWidth(const XmlNode& element) {
  // The -1 passes the clamp unchanged, so a missing width stays apart from 0, which the TextBox
  // steps accept.
  return Pixels(Signed(element, u"./OverwriteSize/@controlWidth", u"-1"));
}

std::int32_t GetControlHeight(const XmlNode& element) {
  return Pixels(Signed(element, u"./OverwriteSize/@controlHeight", u"-1"));
}

bool IsIconTooltipEnabled(const XmlNode& element) {
  // The path starts at the root of the document, so the answer doesn't depend on the element.
  return Read(element, u"//ApplicationArea/@enableIconTooltip") == u"1";
}

CChoiceCollection ReadChoices(const XmlNode& node) {
  CChoiceCollection choices;
  for (const XmlNode& choice : node.SelectNodes(u".//Choice")) {
    choices.Add({choice.GetAttribute(u"caption"), GetTag(choice)});
  }
  return choices;
}

CBitEnumeratorList ReadBitEnumerators(const XmlNode& node) {
  CBitEnumeratorList bits;
  for (const XmlNode& bit : node.SelectNodes(u".//BitEnumerator")) {
    // The mask comes from the value attribute; checkBox stays empty here.
    bits.push_back({GetLabel(bit), bit.GetAttribute(u"tooltip"), Lenient(bit, u"./@value")});
  }
  return bits;
}

}  // namespace ControlDescription
