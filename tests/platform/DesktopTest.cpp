/*
 * Checks how files, web addresses and help pages are handed to the desktop's opener, without a
 * real desktop. The fixture makes a temporary folder the whole PATH, so no opener exists until
 * InstallOpener writes a script there. Tests then compare the returned result with the script's
 * exit code and the arguments it wrote down.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/desktop/Desktop.h"

namespace {

/// A folder of its own, with a program in place of the desktop's: it writes down its arguments.
struct Desktop : testing::Test {
  Desktop() {
    std::filesystem::create_directories(folder);
    setenv("PATH", folder.c_str(), 1);
  }
  ~Desktop() override {
    setenv("PATH", path.c_str(), 1);
    std::filesystem::remove_all(folder);
  }
  void InstallOpener(int exitCode) {
    // printf repeats its format for each argument, so two arguments a and b leave "a|b|" and a
    // wrongly split name would show. The interpreter has an absolute path because PATH holds only
    // this folder.
    std::ofstream(folder + "/xdg-open") << "#!/bin/sh\nprintf '%s|' \"$@\" >'" << folder << "/arguments'\nexit "
                                        << exitCode << "\n";
    std::filesystem::permissions(folder + "/xdg-open", std::filesystem::perms::owner_all);
  }
  std::string Arguments() const {
    std::ifstream file(folder + "/arguments");
    return {std::istreambuf_iterator<char>(file), {}};
  }

  // The process id keeps test programs that run at once apart.
  const std::string folder = testing::TempDir() + "desktop" + std::to_string(getpid());
  // Initialised before the constructor's body changes PATH, so it holds the value that the
  // destructor puts back.
  const std::string path = getenv("PATH");
};

}  // namespace

// The name holds a space, quotes, a semicolon and a command substitution, and must arrive as one
// unchanged argument. A missing file is reported even when there is no opener either.
TEST_F(Desktop, OpensAFileWhateverItsName) {
  const std::string manual = folder + "/a b'; $(exit) \".pdf";
  const Text file = Text::FromUtf8(manual);
  EXPECT_EQ(OpenWithDesktop(file), OpenResult::FileNotFound);
  std::ofstream(manual) << "%PDF";
  EXPECT_EQ(OpenWithDesktop(file), OpenResult::NoProgram);
  InstallOpener(0);
  EXPECT_EQ(OpenWithDesktop(file), OpenResult::Opened);
  EXPECT_EQ(Arguments(), manual + "|");
  // The opener's exit code 3 counts as having no program, 4 as a failure.
  InstallOpener(3);
  EXPECT_EQ(OpenWithDesktop(file), OpenResult::NoProgram);
  InstallOpener(4);
  EXPECT_EQ(OpenWithDesktop(file), OpenResult::Failed);
}

TEST_F(Desktop, ShowsTheHelpPageOfATopic) {
  InstallOpener(0);
  std::ofstream(folder + "/2030.html") << "<html/>";
  EXPECT_TRUE(ShowHtmlHelp(Text::FromUtf8(folder), 2030));
  EXPECT_EQ(Arguments(), folder + "/2030.html|");
  EXPECT_FALSE(ShowHtmlHelp(Text::FromUtf8(folder), 2031));
}

// The scheme is recognised in capitals too. What has no web scheme is looked up as a file, so
// "--help" never reaches the opener as an option.
TEST_F(Desktop, OpensWebAddressesAndTakesAllElseForAFile) {
  InstallOpener(0);
  EXPECT_EQ(OpenWithDesktop(u"HTTPS://example.org/a?b=$(exit)&c"), OpenResult::Opened);
  EXPECT_EQ(Arguments(), "HTTPS://example.org/a?b=$(exit)&c|");
  for (const char16_t* other : {u"", u"--help", u"ssh://example.org", u"file:///etc/passwd"}) {
    EXPECT_EQ(OpenWithDesktop(other), OpenResult::FileNotFound) << Text(other);
  }
}

TEST_F(Desktop, AStandInGetsWhatWouldBeOpenedWhileItLives) {
  std::vector<Text> opened;
  {
    const DesktopStandIn standIn([&](const Text& target) { opened.push_back(target); });
    EXPECT_EQ(OpenWithDesktop(u"http://example.org"), OpenResult::Opened);
    EXPECT_FALSE(ShowHtmlHelp(Text::FromUtf8(folder), 2031));
  }
  EXPECT_EQ(OpenWithDesktop(u"http://example.org"), OpenResult::NoProgram);
  EXPECT_EQ(opened, std::vector<Text>{u"http://example.org"});
}
