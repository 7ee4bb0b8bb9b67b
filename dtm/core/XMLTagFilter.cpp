/*
 * Rewrites XML documents by parsing the text, running an edit on the document and serializing the
 * result. Tables of XPath queries say what to take out, and an editor runs a table against a root,
 * which is the whole document or one element in it. What depends on values or needs a replacement,
 * such as classifications, icons and standard functions, has code of its own. The edits share one
 * document, so that later queries see what earlier ones left.
 */
#include "dtm/core/XMLTagFilter.h"

#include <algorithm>
#include <span>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/XMLLoader.h"
#include "platform/text/Format.h"

namespace {

// Applies to the matches of one query under one root. Of three matches, First takes the first,
// AllButFirst the second and third.
enum Which { All, First, AllButFirst };

/// Takes the elements that a query selects out of the document, or only an attribute of each.
struct Removal {
  // Relative to the root that is passed to Remove. A union such as "a|b" is one query, so First
  // and AllButFirst count its matches together.
  const char16_t* query;
  const char16_t* attribute = nullptr;
  Which which = All;
  int logLevel = 3;
};

constexpr Removal kParameterDocument[] = {
    {u"//FDT", u"fdt:modifiedInDevice"},
    {u"//fdt:ChannelInformation"},
    {u"//DtmDevice/BusInformation", nullptr, AllButFirst, 2},
    {u"//fdt:SemanticInformation"},
    {u"//fdt:LowerRawValue|//fdt:UpperRawValue"},
    {u"//fdt:LowerRange/fdt:StringData|//fdt:LowerRange/fdt:TimeData|"
     u"//fdt:UpperRange/fdt:StringData|//fdt:UpperRange/fdt:TimeData"},
};
// The root is a single BusInformation element, so "." means that element and the plain names are
// its children. Of a SlaveAddress and a MasterSlaveBus in the same element, just the first match
// stays.
constexpr Removal kBusInformation[] = {
    {u".", u"fdt:busCategory"},
    {u"fdt:BusRedundancy", nullptr, First},
    {u"SlaveAddress|MasterSlaveBus|UserDefinedBus", nullptr, AllButFirst, 2},
};

// An entry takes out one attribute, hence two entries for FDTVersion.
constexpr Removal kInformationDocument[] = {
    {u"//DtmSchemaPaths", nullptr, First},
    {u"//FDTVersion", u"release", First},
    {u"//FDTVersion", u"build", First},
};

// The leading "." keeps a query inside the device type at hand; a bare "//" would search the whole
// document from there.
constexpr Removal kDeviceType[] = {
    {u".", u"deviceTypeInformationPath"},
    {u".", u"dtmDevTypeID"},
    {u".", u"dtmDevTypeIDVersion"},
    {u".//fdt:BusCategories/fdt:BusCategory/fdt:PhysicalLayer"},
    {u".//fdt:DtmDocuments", nullptr, First},
    {u".//fdt:DeviceBitmap"},
    {u".//fdt:ClassificationIds", nullptr, First},
    {u".//fdt:DataSetFormats", nullptr, First},
    {u".//fdt:DeviceTypeVariants|.//fdt:DeviceTypeVariant", nullptr, First},
};
// Values of classificationId that cost a device type this attribute; with another value it stays.
// The comparison is exact, including letter case.
constexpr std::u16string_view kNewClassifications[] = {
    u"universal",
    u"analyser",
    u"remoteIO",
    u"analogCombinedIO",
    u"digitalCombinedIO",
    u"recorder",
    u"controller",
    u"angle",
    u"limitSwitch",
    u"converter",
    u"motor",
    u"switchboard",
    u"circuitBreaker",
    u"powerMonitoring",
    u"distributionPanel",
    u"contactor",
    u"protectionStarter",
    u"softStarter",
    u"drive",
    u"axisControl",
    u"motorControlCenter",
    u"controlValve",
    u"electrical",
    u"density",
    u"quality",
    u"speedOrRotaryFrequency",
    u"radiation",
    u"weightMass",
    u"distanceOrPositionPresence",
    u"pushButton",
    u"joystick",
    u"keypad",
    u"pilotLight",
    u"stackLight",
    u"display",
    u"combinedButtonsAndLights",
    u"operatorStation",
    u"generalInput",
    u"generalOutput",
    u"combinedInputOutput",
    u"relay",
    u"timer",
    u"scanner",
    u"programmableController",
};

// Runs before the standard functions are replaced, so their copies are made from elements that
// have already lost moduleId.
constexpr Removal kFunctionsDocument[] = {
    {u"//FDT", u"defaultFunctionId"},
    {u"//Functions|//StandardFunctions", u"moduleId"},
};
constexpr std::u16string_view kNewApplications[] = {u"fdtIdentify", u"fdtCalibration", u"fdtMainOperation",
                                                    u"fdtNetworkManagement"};

template <std::size_t size>
bool Contains(const std::u16string_view (&words)[size], const Text& word) {
  return std::ranges::find(words, word.view()) != std::end(words);
}

/// Edits one kind of document, or of element, under the name that the log gives it.
class Editor {
 public:
  Editor(const IDTMStatus& status, const char16_t* name) : status_(status), name_(name) {}

  void RemoveAttribute(const XmlNode& node, const char16_t* attribute, int logLevel = 3) const {
    // Without this check the log would report removals that never happened.
    if (!node.SelectSingleNode(Text(u"@") + attribute)) return;
    node.RemoveAttribute(attribute);
    Log(logLevel, Format(u"Removed attribute \"%s\" from node \"%s\" in %s", attribute, node.Name(), name_));
  }
  void RemoveElement(const XmlNode& node, int logLevel = 3) const {
    node.ParentNode().RemoveChild(node);
    Log(logLevel, Format(u"Removed element \"%s\" from %s", node.Name(), name_));
  }
  void Remove(const XmlNode& root, std::span<const Removal> removals) const {
    for (const Removal& removal : removals) {
      // Selected afresh for each entry, as an earlier one may have taken out elements that this
      // query would match. An empty result must be skipped before the list is cut: resizing would
      // add an empty node, and there would be no first one to erase.
      auto nodes = root.SelectNodes(removal.query);
      if (nodes.empty()) continue;
      if (removal.which == First) nodes.resize(1);
      if (removal.which == AllButFirst) nodes.erase(nodes.begin());
      for (const XmlNode& node : nodes) {
        if (removal.attribute)
          RemoveAttribute(node, removal.attribute, removal.logLevel);
        else
          RemoveElement(node, removal.logLevel);
      }
    }
  }

  /// Functions with one of the new applications become ordinary ones, with the application as label.
  void ReplaceStandardFunctions(const XmlDocument& document, const char16_t* query, const char16_t* newName) const {
    // A StandardFunction whose child ApplicationId says "fdtIdentify" becomes a Function with the
    // label "fdtIdentify" and without that child. Elements that have no such child, or an
    // application not in the list, stay as they are.
    for (const XmlNode& element : document.SelectNodes(query)) {
      const XmlNode id = element.SelectSingleNode(u"appId:ApplicationId");
      if (!id || !Contains(kNewApplications, id.GetAttribute(u"applicationId"))) continue;

      const XmlNode copy = element.CloneNode(newName);
      copy.SetAttribute(u"label", id.GetAttribute(u"applicationId"));
      RemoveElement(copy.SelectSingleNode(u"appId:ApplicationId"), 2);
      // The flags have other names on an ordinary function: printableStandardFunction="1" becomes
      // printable="1". A flag that is absent is not invented.
      for (const char16_t* flag : {u"printable", u"resizable"}) {
        const Text standardFlag = Text(flag) + u"StandardFunction";
        if (!copy.SelectSingleNode(u"@" + standardFlag)) continue;
        copy.SetAttribute(flag, copy.GetAttribute(standardFlag));
        RemoveAttribute(copy, standardFlag.c_str(), 2);
      }
      // The copy goes in at the place of the element, so the order among its siblings is kept.
      element.ParentNode().ReplaceChild(copy, element);
      Log(2, Format(u"Replaced element \"%s\" with \"%s\" from %s", element.Name(), copy.Name(), name_));
    }
  }

 private:
  void Log(int level, const Text& text) const { GetLogger().Log(level, status_.GetDtmTag(), text); }

  const IDTMStatus& status_;
  const char16_t* const name_;
};

/// Leaves one icon, and that without a state.
void FilterIcons(const Editor& editor, const XmlNode& deviceType) {
  const auto icons = deviceType.SelectNodes(u".//fdt:DeviceIcon");
  if (icons.empty()) return;
  // An icon that has no state is preferred. If all have one, the first is kept and loses its
  // state, so that exactly one stateless icon is left either way.
  XmlNode kept = deviceType.SelectSingleNode(u".//fdt:DeviceIcon[not(@deviceGraphicState)]");
  if (!kept) kept = icons.front();
  editor.RemoveAttribute(kept, u"deviceGraphicState");
  for (const XmlNode& icon : icons) {
    if (icon != kept) editor.RemoveElement(icon);
  }
}

void FilterDeviceTypes(const IDTMStatus& status, const XmlDocument& document, const char16_t* query) {
  const Editor editor(status, u"fdt:DtmDeviceType");
  for (const XmlNode& deviceType : document.SelectNodes(query)) {
    editor.Remove(deviceType, kDeviceType);
    if (Contains(kNewClassifications, deviceType.GetAttribute(u"classificationId"))) {
      editor.RemoveAttribute(deviceType, u"classificationId");
    }
    FilterIcons(editor, deviceType);
  }
}

template <typename Edit>
Text Filter(const IDTMStatus& status, const Text& text, Edit edit) {
  // Returned without parsing, so the text stays the same to the letter; other documents are
  // serialized anew even when nothing was removed.
  if (status.IsFdtVersion121()) return text;
  try {
    const XmlDocument document = GetXMLLoader().LoadFromString(text);
    edit(document);
    return document.Xml();
  } catch (...) {
    // The edits were made to the parsed document alone, so a failure halfway drops them all and
    // the caller gets the unedited text.
    LogCaughtException(status.GetDtmTag());
    return text;
  }
}

}  // namespace

Text CXMLTagFilter::FilterParameterDocument(const Text& text) const {
  return Filter(status_, text, [&](const XmlDocument& document) {
    const Editor editor(status_, u"ParameterDocument");
    FilterDeviceTypes(status_, document, u"//FDT/fdt:DtmDeviceType");
    editor.Remove(document, kParameterDocument);
    // Comes after the table has removed surplus BusInformation elements under DtmDevice, so those
    // are not edited in vain.
    for (const XmlNode& busInformation : document.SelectNodes(u"//BusInformation")) {
      editor.Remove(busInformation, kBusInformation);
    }
  });
}

Text CXMLTagFilter::FilterInformationDocument(const Text& text) const {
  return Filter(status_, text, [&](const XmlDocument& document) {
    Editor(status_, u"InformationDocument").Remove(document, kInformationDocument);
    FilterDeviceTypes(status_, document, u"//DtmDeviceTypes/fdt:DtmDeviceType");
  });
}

Text CXMLTagFilter::FilterFunctionsDocument(const Text& text) const {
  return Filter(status_, text, [&](const XmlDocument& document) {
    const Editor editor(status_, u"FunctionsDocument");
    editor.Remove(document, kFunctionsDocument);
    // The groups are renamed first and then the functions, which the second query finds at
    // whatever depth, also inside a renamed group.
    editor.ReplaceStandardFunctions(document, u"//StandardFunctions", u"Functions");
    editor.ReplaceStandardFunctions(document, u"//StandardFunction", u"Function");
    // By now this covers replaced functions too. These ids sit in a list below the function, where
    // the replacement, which looks at direct children, does not see them.
    for (const XmlNode& id : document.SelectNodes(u"//Function/appId:FDTApplicationIds/appId:ApplicationId")) {
      if (Contains(kNewApplications, id.GetAttribute(u"applicationId"))) editor.RemoveElement(id, 2);
    }
  });
}
