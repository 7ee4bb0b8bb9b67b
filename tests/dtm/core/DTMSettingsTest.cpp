/*
 * Checks what a settings object holds after it has been built from an XML file. Each case goes
 * through a helper that writes the text to a temporary file and reads it back, so the cases share
 * one file name and run one after another. The first test covers numbers and switches with their
 * defaults, the second the logger text and the folders that reading creates.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "dtm/core/DTMSettings.h"

namespace {

CDTMSettings Read(const char* content) {
  const std::string path = testing::TempDir() + "settings.xml";
  // The temporary stream closes at the end of this statement, so the text is on disk before the
  // constructor opens the file.
  std::ofstream(path) << content;
  return CDTMSettings(Text::FromUtf8(path));
}

}  // namespace

TEST(DTMSettings, KeepsItsDefaultsWhereTheFileSaysNothing) {
  // A missing file, text that is no XML and an empty root must all give the same defaults and must
  // not throw.
  for (const CDTMSettings& settings : {CDTMSettings(u"/missing.xml"), Read("no document"), Read("<settings/>")}) {
    EXPECT_EQ(settings.cyclicInterval, 10000u);
    EXPECT_EQ(settings.namurStatusInterval, 10000u);
    EXPECT_TRUE(settings.dispatchMessages);
    EXPECT_EQ(settings.loggerConfiguration, u"");
  }
  // The entries are found by their key at different depths: the second one sits inside b, the
  // others directly below the root.
  const CDTMSettings settings = Read(
      "<a><add key='CyclicParameterReading' TimeInterval='500'/><b><add key='NamurStatusParameterReading'"
      " TimeInterval='700'/></b><add key='DispatchMessageOnWaitForResponse' TurnedOn='false'/></a>");
  EXPECT_EQ(settings.cyclicInterval, 500u);
  EXPECT_EQ(settings.namurStatusInterval, 700u);
  EXPECT_FALSE(settings.dispatchMessages);
  // A value that makes no sense ends the reading.
  EXPECT_EQ(Read("<a><add key='CyclicParameterReading'/><add key='NamurStatusParameterReading' TimeInterval='7'/></a>")
                .namurStatusInterval,
            10000u);
  EXPECT_TRUE(Read("<a><add key='DispatchMessageOnWaitForResponse'/></a>").dispatchMessages);
}

TEST(DTMSettings, PutsTheLogIntoAFolderOfTheUser) {
  const std::string folder = testing::TempDir() + "userdata";
  // Set before the reading, so that the folders it creates land in the test's own directory.
  setenv("XDG_DATA_HOME", folder.c_str(), 1);
  const Text named =
      Read("<a><add key='Logger' LogFilename='.\\Logs\\A.log' AppBaseRelativePath='B\\C' LogLevel='3'/></a>")
          .loggerConfiguration;
  EXPECT_NE(named.find(u"B\\C\\Logs\\A.log\""), Text::npos) << named;
  EXPECT_NE(named.find(u"truncate=\"1\" logLevel=\"3\""), Text::npos) << named;
  EXPECT_TRUE(std::filesystem::is_directory(folder + "/B/C/Logs"));
  const Text unnamed = Read("<a><add key='Logger'/></a>").loggerConfiguration;
  EXPECT_NE(unnamed.find(u"Logging\\BREMO_VXM_DTM.log\" truncate=\"1\" logLevel=\"1\""), Text::npos) << unnamed;
  // Reading the settings names the log file but does not create it.
  EXPECT_FALSE(std::filesystem::exists(folder + "/BREMO/VXM_DTM/Logging/BREMO_VXM_DTM.log"));
  unsetenv("XDG_DATA_HOME");
  std::filesystem::remove_all(folder);
}
