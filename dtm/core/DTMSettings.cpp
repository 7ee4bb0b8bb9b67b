/*
 * Reads the settings file once, in the constructor, and turns it into plain members. Each setting
 * is an "add" element found by its key; the Logger element is rewritten as an XML configuration
 * for the logger, the others give a number or a flag. A missing element leaves the default of its
 * member, and an exception ends the reading but does not leave the constructor.
 */
#include "dtm/core/DTMSettings.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/SystemInfo.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "dtm/foundation/XmlBuilder.h"

namespace {

// The default stands in for an absent attribute only; one that is present but empty is returned
// empty.
Text GetAttribute(const XmlNode& element, const Text& name, const Text& missing) {
  const XmlNode attribute = element.SelectSingleNode(u"@" + name);
  return attribute ? attribute.Value() : missing;
}

/// Systems that keep no data for each user have the log beside the module.
Text GetLogFile(const XmlNode& settings) {
  // When the name is cut further down, one without a separator stays whole: find_first_of gives
  // npos, and npos + 1 wraps to 0.
  const Text name = settings.GetAttribute(u"LogFilename");
  if (!CWinOSInfo::ReadVersion().HasApplicationDataFolder()) return MakeAbsolutePath(name);
  const Text path = CombineFilePath(GetAppDataFolder(), GetAttribute(settings, u"AppBaseRelativePath",
                                                                     u"BREMO\\VXM_DTM\\Logging\\BREMO_VXM_DTM.log"));
  // The first folder of the name, as in ".\Logs\VXM.log", stands for that of the module.
  return name.empty() ? path : CombineFilePath(path, name.substr(name.view().find_first_of(u"\\/") + 1));
}

Text BuildLoggerConfiguration(const XmlNode& settings) {
  const Text file = GetLogFile(settings);
  // Creates the folder already here, while the logger gets no more than the name of the file.
  CreateDirectoryPath(file.substr(0, file.view().find_last_of(u"\\/")));
  CXmlBuilder configuration;
  configuration.AddElement(u"Configuration");
  configuration.SetAttribute(u"outFile", file);
  configuration.SetAttribute(u"truncate", GetAttribute(settings, u"Truncate", u"1"));
  configuration.SetAttribute(u"logLevel", GetAttribute(settings, u"LogLevel", u"1"));
  // Unlike the two above, these limits have no default here.
  configuration.SetAttribute(u"maxSizeInBytes", settings.GetAttribute(u"maxSizeInBytes"));
  configuration.SetAttribute(u"numberOfMaxLogFiles", settings.GetAttribute(u"numberOfMaxLogFiles"));
  return configuration.GetXML();
}

}  // namespace

CDTMSettings::CDTMSettings(const Text& path) {
  try {
    const XmlDocument document = GetXMLLoader().LoadFromFile(MakeAbsolutePath(path));
    // Calls take only for an element that exists, which is how an absent key keeps the default.
    const auto read = [&document](const char16_t* key, auto take) {
      const XmlNode settings = document.SelectSingleNode(Text(u"//add[@key='") + key + u"']");
      if (settings) take(settings);
    };
    const auto readInterval = [&read](const char16_t* key, std::uint32_t& interval) {
      read(key,
           [&](const XmlNode& settings) { interval = CConversions::ToUInt32(settings.GetAttribute(u"TimeInterval")); });
    };
    // The order counts when something throws: what was read before stays, and what comes after
    // keeps its default. An exception at the cyclic interval, for example, leaves dispatchMessages
    // true and both intervals at 10000.
    read(u"Logger", [this](const XmlNode& settings) { loggerConfiguration = BuildLoggerConfiguration(settings); });
    readInterval(u"CyclicParameterReading", cyclicInterval);
    read(u"DispatchMessageOnWaitForResponse", [this](const XmlNode& settings) {
      dispatchMessages = CConversions::ToBool(CXMLUtilities::GetAttributeValue(settings, {}, u"TurnedOn", true));
    });
    readInterval(u"NamurStatusParameterReading", namurStatusInterval);
  } catch (...) {
    LogCaughtException();
  }
}
