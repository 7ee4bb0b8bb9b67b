/*
 * Plays short scenario texts against the fake DTM and checks the exit code, the message and the
 * journal they leave. Steps run line by line and write to the journal, and the expect steps search
 * that journal. Exit code 1 stands for an expectation that was not met, and 2 for a step that
 * cannot be carried out or a rule of COM that was broken. The messages name the scenario and the
 * line, which the tests count from the first line of the text they pass.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <sstream>

#include "frame/Scenario.h"
#include "tests/frame/FakeDtm.h"

namespace StandIn {
namespace {

using ::testing::HasSubstr;
using ::testing::StartsWith;

class ScenarioTest : public ::testing::Test {
 protected:
  /// The exit code, and behind it the reason for another than 0.
  std::string Play(const std::string& steps) {
    // The stream serves several plays in one test, and each should leave just its own journal.
    out.str({});
    std::istringstream lines(steps);
    try {
      PlayScenario(lines, "story", out,
                   [](Frame& frame) { frame.createDtm = [] { return ComPtr<IDtm>(new FakeDtm); }; });
    } catch (const RunError& error) {
      return std::to_string(error.exitCode) + " " + error.what();
    }
    return "0";
  }

  const Apartment apartment;
  std::ostringstream out;
};

// A call is written down when it returns, so what happens within it stands above it: the control's
// update comes before RegisterActiveXControl. The communication has to be released before
// PrepareToRelease, which the fake refuses otherwise. The first InitNew is that of
// IPersistStreamInit and has no flag, the second is IDtm's.
TEST_F(ScenarioTest, TellsTheLifeOfADtmInItsOrder) {
  EXPECT_EQ(Play("start maintenance\nopen VXMOnline.UICtrl lock\nonline\nstop"), "0");
  EXPECT_EQ(out.str(), R"(CreateInstance -> 0x00000000 object
InitNew -> 0x00000000
Environment -> 0x00000000 TRUE
GetInformation -> 0x00000000 {<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:DtmDeviceType name='VXM'/></FDT>}
InitNew -> 0x00000000 TRUE
Config -> 0x00000000 TRUE
VXMOnline.UICtrl < 1 {<DTMInfo state='Online' />}
RegisterActiveXControl -> 0x00000000 TRUE
SetCommunication -> 0x00000000 TRUE
frame < OnPreparedToReleaseCommunication {T1}
PrepareToReleaseCommunication -> 0x00000000 TRUE
ReleaseCommunication -> 0x00000000 TRUE
frame < CloseActiveXControlRequest {VXMOnline.UICtrl}
UnregisterActiveXControl -> 0x00000000 TRUE
PrepareToRelease -> 0x00000000 TRUE
frame < OnPreparedToRelease {T1}
Release -> 0x00000000 0
)");
}

// Braces make a text, and the outer pair is taken off while inner ones stay. Numbers may be
// hexadecimal: 0x409 is 1033. TRUE is passed as VARIANT_TRUE, so a bare 1 is refused by the fake.
// A name that two interfaces share means IDtm's unless the interface is given, and 0x80004002 is
// the answer for an interface that the DTM does not offer.
TEST_F(ScenarioTest, CallsMethodsByNameWithArgumentsByKind) {
  const struct {
    const char *step, *line;
  } calls[] = {
      {"dtm SetLanguage 1033", "SetLanguage -> 0x00000000 TRUE"},
      {"dtm SetLanguage 0x409", "SetLanguage -> 0x00000000 TRUE"},
      {"dtm PrivateDialogEnabled TRUE", "PrivateDialogEnabled -> 0x00000000 TRUE"},
      {"dtm PrivateDialogEnabled 1", "PrivateDialogEnabled -> 0x00000000 FALSE"},
      {"dtm GetFunctions {}", "GetFunctions -> 0x00000000 {<a>\\n\\t</a>}"},
      {"dtm InitNew {a VXM}  # IDtm's", "InitNew -> 0x00000000 TRUE"},
      {"dtm IPersistStreamInit.InitNew", "InitNew -> 0x00000000\n"},
      {"dtm IsDirty", "IsDirty -> 0x00000001"},
      {"dtm GetSizeMax", "GetSizeMax -> 0x00000000 8"},
      {"dtm GetClassID", "GetClassID -> 0x00000000 {5B1E2A60-7C1F-4F0E-9B53-1D3B6E0C4A11}"},
      {"dtm GetText {a {nested} key}", "GetText -> 0x00000000 {##a {nested} key}"},
      {"dtm GetItem number", "GetItem -> 0x00000000 5"},
      {"dtm GetItem other", "GetItem -> 0x00000000 empty"},
      {"dtm SetItem name {7}", "SetItem -> 0x00000000 TRUE"},
      {"dtm SetItem name 7", "SetItem -> 0x00000000 FALSE"},
      {"dtm GetChannels", "GetChannels -> 0x80004002 null"},
      {"dtm Environment T2 frame", "Environment -> 0x00000000 TRUE"},
  };
  for (const auto& [step, line] : calls) {
    EXPECT_EQ(Play(std::string("new\n") + step), "0") << step;
    EXPECT_THAT(out.str(), HasSubstr(line)) << step;
  }
}

// A search goes on behind the last line found. After Config has been found, Environment lies
// behind the search, so expect misses it and expect-not is content; without an earlier match,
// expect-not does see it.
TEST_F(ScenarioTest, ExpectsLinesInTheirOrder) {
  const std::string start = "start maintenance\n";
  EXPECT_EQ(Play(start + "expect Environment -> 0x00000000 TRUE\nexpect Config  # at last\nexpect-not Environment"),
            "0");
  EXPECT_THAT(Play(start + "expect Config\nexpect Environment"), StartsWith("1 story:3: missing: Environment"));
  EXPECT_THAT(Play(start + "expect-not Environment"), StartsWith("1 story:2: unexpected: Environment"));
  EXPECT_EQ(Play(start + "expect-not ##\ndtm GetText key\nexpect {##key}"), "0");
}

// A mark puts the earlier lines out of reach, so one IsDirty is left to count. Counting does not
// move the search on, and the expect after it still finds that line. Without the mark both calls
// count.
TEST_F(ScenarioTest, CountsLinesFromAMarkOn) {
  const std::string start = "start maintenance\ndtm IsDirty\n";
  EXPECT_EQ(Play(start + "mark\nexpect-not IsDirty\ndtm IsDirty\nexpect-count 1 IsDirty\nexpect IsDirty"), "0");
  EXPECT_THAT(Play(start + "dtm IsDirty\nexpect-count 1 IsDirty"), StartsWith("1 story:4: 2 times, not 1: IsDirty"));
}

// The reaction runs before the frame answers, so the refusal already holds for the very
// SaveRequest that set it off. Nothing calls LockDataSet, so the first reaction never runs.
TEST_F(ScenarioTest, ReactsBeforeACallIsAnswered) {
  EXPECT_EQ(Play("start maintenance\nwhen {LockDataSet} dtm GetItem number\n"
                 "when {SaveRequest} frame refuse SaveRequest\ndtm UploadRequest up {}\nsettle\n"
                 "expect SaveRequest {T1}\nexpect OnUploadFinished {up} FALSE\nexpect-not GetItem"),
            "0");
  EXPECT_THAT(Play("start maintenance\nwhen {SaveRequest} expect nothing\ndtm UploadRequest up {}\nsettle"),
              StartsWith("1 story:4: missing: nothing"));
}

TEST_F(ScenarioTest, SavesAsTheFrameIsTold) {
  // The worker of UploadRequest may still be saving when the request returns, so settle has to
  // come before the expectations.
  const auto upload = [&](const std::string& before, const std::string& after) {
    return Play("start maintenance\n" + before + "\ndtm UploadRequest up {}\nsettle\n" + after);
  };
  EXPECT_EQ(upload("", "expect SaveRequest\nexpect Save -> 0x00000000\nexpect OnUploadFinished {up} TRUE"), "0");
  EXPECT_EQ(upload("frame save later", "expect SaveRequest\nexpect Save -> 0x00000000"), "0");
  EXPECT_EQ(upload("frame save fail", "expect Save -> 0x80004005\nexpect OnUploadFinished {up} FALSE"), "0");

  const std::string file = (std::filesystem::temp_directory_path() / "StandInScenarioTest.data").string();
  // A stream without room takes fewer bytes than FakeDtm::Save wants to write, which ends in
  // E_FAIL.
  EXPECT_EQ(Play("new\nsave " + file + "\nsave full\nexpect Save -> 0x80004005"), "0");
  EXPECT_EQ(Play("start maintenance " + file +
                 "\nexpect Load -> 0x00000000\nexpect Config\ndtm GetDTMInfo\n"
                 "expect {data}"),
            "0");
  // No file with this ending may remain beside the saved one.
  EXPECT_FALSE(std::filesystem::exists(file + ".new"));
  std::filesystem::remove(file);
  // With the file removed, the same path now has to fail as a step that cannot be carried out.
  EXPECT_THAT(Play("new\nload " + file), StartsWith("2 story:2: cannot open "));
}

// The steps are wrong in different ways: misspelt words, steps before a DTM exists or a second
// new, an open brace, too few or too many arguments, and arguments of the wrong kind.
TEST_F(ScenarioTest, EndsAtWhatMakesNoSense) {
  for (const char* step :
       {"strat", "device", "online", "device refuse 2005 6", "device silent conect", "device set 1 0", "device get 399",
        "frame refuse SaveReqest", "frame version 2", "new now", "dtm {", "new\nnew", "new\ndtm GetTxt key",
        "new\ndtm GetText", "new\ndtm GetText a b", "new\ndtm SetLanguage English", "new\ndtm Environment T1 T1"}) {
    EXPECT_THAT(Play(step), StartsWith("2 story:")) << step;
  }
  // FakeDtm::DownloadRequest raises its event from a second thread, which ends the play although
  // the request itself is accepted.
  EXPECT_THAT(Play("start maintenance\ndtm DownloadRequest down {}"),
              StartsWith("2 story:2: OnNavigation reached the frame on a foreign thread"));
}

}  // namespace
}  // namespace StandIn
