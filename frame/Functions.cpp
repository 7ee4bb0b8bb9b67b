#include "frame/Functions.h"

#include <algorithm>

#include "platform/text/Format.h"
#include "platform/xml/Xml.h"

namespace StandIn {

namespace {

/// The frame has the words for these.
constexpr struct {
  std::u16string_view applicationId;
  const char16_t *name, *label, *help;
} kStandardFunctions[] = {
    {u"fdtOnlineParameterize", u"online", u"Online parameters", u"Shows and changes the values in the device."},
    {u"fdtOfflineParameterize", u"offline", u"Offline parameters", u"Shows and changes the values in the project."},
    {u"fdtObserve", u"observe", u"Observe", u"Records values of the device over time."},
};

Text LowerCase(const Text& text) {
  std::u16string lower(text);
  for (char16_t& c : lower) c = c >= u'A' && c <= u'Z' ? c + 32 : c;
  return lower;
}

Function ReadFunction(const XmlNode& element) {
  Function function;
  function.id = element.GetAttribute(u"functionId");
  function.label = element.GetAttribute(u"label");
  function.help = element.GetAttribute(u"help");
  function.path = element.GetAttribute(u"path");
  function.hasControl = element.GetAttribute(u"hasGUI") == u"1";
  if (const XmlNode status = element.SelectSingleNode(u"Status")) {
    function.isEnabled = status.GetAttribute(u"enabled") != u"0";
    function.isHidden = status.GetAttribute(u"hidden") == u"1";
  }
  if (const XmlNode application = element.SelectSingleNode(u"*/@applicationId")) {
    function.label = function.applicationId = application.Value();
    function.hasControl = true;
  }
  function.name = LowerCase(function.label);
  for (const auto& [applicationId, name, label, help] : kStandardFunctions) {
    if (function.applicationId != applicationId) continue;
    function.name = name;
    function.label = label;
    function.help = help;
  }
  return function;
}

}  // namespace

Text Function::CallDocument() const {
  return Format(
      u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMFunctionCallSchema.xml'"
      u" xmlns:func='x-schema:DTMFunctionsSchema.xml' xmlns:appId='x-schema:FDTApplicationIdSchema.xml'>"
      u"<FDTFunctionCall func:functionId='%s'>%s</FDTFunctionCall></FDT>",
      id, applicationId.empty() ? Text() : Format(u"<appId:ApplicationId applicationId='%s'/>", applicationId));
}

std::vector<Function> ReadFunctions(const Frame& frame) try {
  Text document;
  if (const ComPtr<IDtm> dtm = frame.Dtm<IDtm>()) {
    dtm->GetFunctions(u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTOperationPhaseSchema.xml'/>", &document);
  }
  std::vector<Function> functions;
  for (const XmlNode& element : XmlDocument::Parse(document).SelectNodes(u"//Functions/*")) {
    if (element.Name() != u"Functions" && element.Name() != u"Status") functions.push_back(ReadFunction(element));
  }
  return functions;
} catch (const XmlParseError&) {
  return {};
}

Text CalledFunctionId(const Text& functionCall) try {
  const XmlNode id = XmlDocument::Parse(functionCall).SelectSingleNode(u"//@func:functionId");
  return id ? id.Value() : Text();
} catch (const XmlParseError&) {
  return {};
}

}  // namespace StandIn
