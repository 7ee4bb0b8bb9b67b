/*
 * Feeds the input to the readers of files that lie beside the DTM: capabilities, languages,
 * settings and product information. The targets are static objects that register themselves when
 * they are constructed. Where a reader takes a path, InputFile first writes the input to disk. A
 * refusal is a permitted outcome; what is checked is the state afterwards.
 */
#include <cstdlib>
#include <filesystem>
#include <sstream>

#include "dtm/DeviceModel/services/BrandingManager.h"
#include "dtm/FF/CffExtractor.h"
#include "dtm/core/DTMSettings.h"
#include "dtm/documents/DTMInformationDocument.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/RingLogger.h"
#include "fuzz/Target.h"

namespace {

const Target capabilities("CapabilitiesFile", [](std::string_view input) {
  Succeeds([&] {
    std::istringstream file{std::string(input)};
    ReadCffFile(file);
  });
});

/// A refused file leaves the texts as they were.
void LoadLanguage(const std::function<void(CLanguageSupport&)>& load) {
  CLanguageSupport texts;
  // A known text is set first, so that a refused file which cleared or replaced it would show.
  texts.SetText(u"KEY", u"text");
  const bool isTaken = Succeeds([&] { load(texts); });
  if (!isTaken) Check(texts.GetText(u"KEY") == u"text" && texts.GetLanguage().empty());
}

const Target language("LanguageFile", [](std::string_view input) {
  LoadLanguage([&](CLanguageSupport& texts) { texts.SetLanguageFromString(ToText(input), u"9", false); });
});

const Target binaryLanguage("BinaryLanguageFile", [](std::string_view input) {
  const InputFile file(input);
  LoadLanguage([&](CLanguageSupport& texts) { texts.SetLanguageFromBinaryFile(file.Path(), false); });
});

const Target settings("SettingsFile", [](std::string_view input) {
  if (input.find("..") != input.npos) return;  // the settings name the folder of the log, which is made
  // The process number keeps runs side by side out of each other's folders. The variable is set
  // before the settings are read and the logger starts.
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("fuzzdata" + std::to_string(getpid()));
  setenv("XDG_DATA_HOME", folder.c_str(), 1);
  const InputFile file(input);
  const CDTMSettings settings(file.Path());
  CRingLogger logger;
  // A line is written only when the configuration was taken, so that opening the log is followed
  // by its use.
  if (logger.Configure(settings.loggerConfiguration)) logger.Log(1, u"context", u"text");
  std::filesystem::remove_all(folder);
});

const Target information("InformationFile", [](std::string_view input) {
  const InputFile file(input);
  CBrandingManager branding;
  branding.Initialize(file.Path());
  // The results are not compared with anything: the input decides which paths are there, and the
  // calls just have to come back.
  for (const auto get : {&CBrandingManager::GetDevicePicturePath, &CBrandingManager::GetLargeDevicePicturePath,
                         &CBrandingManager::GetDeviceIconPath, &CBrandingManager::GetCFFFilePath}) {
    (branding.*get)(u"VXM");
  }
  for (const auto get : {&CBrandingManager::GetCompanyLogoPath, &CBrandingManager::GetCompanyHomePageURL,
                         &CBrandingManager::GetAboutFilePath}) {
    (branding.*get)();
  }
  branding.GetDeviceIdentInformation(u"VXM", u"036D1691-387B-11D4-86E1-00E0987270B9");
  Succeeds([&] {
    CDTMInformationDocument document;
    document.LoadTemplate(branding.GetDTMInformation().Xml());
    CDeviceType type;
    // The index runs until GetDeviceType returns false. Each type that the document lists must
    // also be found by a search for it. Check aborts and does not throw, so Succeeds around it
    // cannot hide a failure.
    for (std::size_t i = 0; document.GetDeviceType(i, type); ++i) Check(document.ContainsDeviceType(type));
  });
});

}  // namespace
