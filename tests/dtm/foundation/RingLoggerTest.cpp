/*
 * Drives CRingLogger through real files in a temporary folder and reads them back. Entries are
 * dropped until a Configure call succeeds; from then on the level decides, and further
 * configurations change nothing. With a size limit, entries move on through the numbered files and
 * come round to the first again. Each test has a fresh logger and an emptied folder.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>
#include <thread>

#include "dtm/foundation/RingLogger.h"

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

namespace {

class LogFiles : public testing::Test {
 protected:
  // The folders have points in their names, so the file number must go before the extension of
  // dtm.log and not at the first point of the path.
  LogFiles() : folder_(testing::TempDir() + "log." + std::to_string(getpid()) + "/with.dot") {
    std::filesystem::remove_all(folder_.parent_path());
    std::filesystem::create_directories(folder_);
  }
  ~LogFiles() override { std::filesystem::remove_all(folder_.parent_path()); }

  /// The file as the frames' platform would name it, and further attributes.
  Text Configuration(const Text& attributes) const {
    // The backslash must be taken as a separator, since the tests then look for dtm.log inside
    // folder_.
    Text path = Text::FromUtf8(folder_.string()) + u"\\dtm.log";
    return u"<Configuration outFile='" + path + u"' " + attributes + u"/>";
  }
  std::string Read(const std::string& name) const {
    std::ostringstream out;
    // Binary mode keeps the carriage returns that the tests compare.
    out << std::ifstream(folder_ / name, std::ios::binary).rdbuf();
    return out.str();
  }
  void Write(const std::string& name, const std::string& text) const { std::ofstream(folder_ / name) << text; }

  const std::filesystem::path folder_;
  CRingLogger log_;
};

}  // namespace

TEST_F(LogFiles, EntriesCarryTimeThreadLevelAndContext) {
  EXPECT_FALSE(log_.Log(1, u"", u"dropped"));
  EXPECT_FALSE(log_.WriteLine(u"dropped"));
  // LOG_LEVEL_INFO lets levels up to 3 through.
  ASSERT_TRUE(log_.Configure(Configuration(u"logLevel='LOG_LEVEL_INFO'")));
  EXPECT_TRUE(log_.Log(2, u"", u"one", u"\u00FC"));
  EXPECT_TRUE(log_.Log(3, u"context", u"two"));
  EXPECT_FALSE(log_.Log(4, u"", u"too detailed"));
  EXPECT_TRUE(log_.Configure(u"<Configuration logLevel='5'/>"));  // changes nothing
  EXPECT_FALSE(log_.Log(4, u"", u"too detailed"));
  const std::string text = Read("dtm.log");
  // An hour below ten is padded with a blank, not with a zero, hence the blank in the pattern.
  const std::string prefix = R"(\[[0-9]{4}-[0-9]{2}-[0-9]{2} [ 12][0-9]:[0-9]{2}:[0-9]{2}\.[0-9]{3}\] \[TID=[0-9]+\] )";
  EXPECT_THAT(text, ContainsRegex("^" + prefix + "OS Name:                  Microsoft"));
  EXPECT_THAT(text, HasSubstr("FrameApplicaion Version:  2.5\r\n"));
  EXPECT_THAT(text, ContainsRegex(prefix + "Level: 2\r\none\r\n\u00FC\r\n\r\n\\["));
  // The context follows the level. Without a second text its line stays empty, so three line ends
  // follow "two".
  EXPECT_THAT(text, HasSubstr("] Level: 3, context\r\ntwo\r\n\r\n\r\n"));
  EXPECT_THAT(text, HasSubstr("<Configuration outFile="));
  EXPECT_THAT(text, Not(HasSubstr("dropped")));
}

TEST_F(LogFiles, WithoutAFileEntriesGoToStandardError) {
  for (const char16_t* configuration : {u"<Configuration/>", u"<Configuration outFile='' logLevel='5'/>"}) {
    // A logger that is already configured would ignore the second configuration.
    CRingLogger log;
    testing::internal::CaptureStderr();
    EXPECT_TRUE(log.Configure(configuration));
    EXPECT_TRUE(log.Log(2, u"", u"here"));
    // Lines end in a bare newline here, unlike those in the files.
    EXPECT_THAT(testing::internal::GetCapturedStderr(), ContainsRegex("\\[TID=[0-9]+\\] Level: 2\nhere\n"));
  }
}

TEST_F(LogFiles, ConfigurationsThatFailMayBeTriedAgain) {
  EXPECT_FALSE(log_.Configure(u"no document"));
  EXPECT_FALSE(log_.Configure(u"<Configuration outFile='/no/such/folder/x.log'/>"));
  // A failed attempt leaves the logger unconfigured, which is why the next one can still take
  // effect.
  EXPECT_FALSE(log_.WriteLine(u"dropped"));
  EXPECT_TRUE(log_.Configure(Configuration(u"")));
}

TEST_F(LogFiles, Levels) {
  // Without the attribute the limit is 2. Blanks in front of a number are skipped and names are
  // accepted, but an empty, unreadable or unsuitable value such as 7 gives 1.
  const std::pair<const char16_t*, int> cases[] = {
      {u"", 2},
      {u"logLevel='3'", 3},
      {u"logLevel='  3'", 3},
      {u"logLevel='LOG_LEVEL_LIBRARY_TRACE'", 5},
      {u"logLevel='7'", 1},
      {u"logLevel='0'", 1},
      {u"logLevel='abc'", 1},
      {u"logLevel=''", 1},
  };
  for (const auto& [attribute, highest] : cases) {
    CRingLogger log;
    ASSERT_TRUE(log.Configure(Configuration(attribute)));
    // The limit itself passes and the next level is refused, which fixes it exactly.
    EXPECT_TRUE(log.Log(highest, u"", u"")) << Text(attribute);
    EXPECT_FALSE(log.Log(highest + 1, u"", u"")) << Text(attribute);
  }
}

TEST_F(LogFiles, RingThroughNumberedFiles) {
  const std::string full(200, 'x');
  Write("dtm.log", full);
  Write("dtm_1.log", "short");
  Write("dtm_2.log", "old");
  // At 200 bytes dtm.log is above the limit of 100, so the logger goes on to dtm_1.log, whose 5
  // bytes leave room, and appends there.
  ASSERT_TRUE(log_.Configure(Configuration(u"maxSizeInBytes='100' numberOfMaxLogFiles='3'")));
  EXPECT_THAT(Read("dtm_1.log"), testing::StartsWith("short["));
  // Every entry of the head fills a file; from here each goes to the next one.
  const Text entry(150, u'y');
  // With 151 characters each line exceeds the limit alone, so three lines spread over three files.
  log_.WriteLine(entry + u"1");
  log_.WriteLine(entry + u"2");
  log_.WriteLine(entry + u"3");
  int found = 0;
  for (const char* name : {"dtm.log", "dtm_1.log", "dtm_2.log"}) {
    const std::string text = Read(name);
    // A single line end shows that the earlier contents were removed when the ring came round to
    // the file.
    EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 1) << name;
    found += text.find("yyy") != text.npos;
  }
  EXPECT_EQ(found, 3);
  EXPECT_FALSE(std::filesystem::exists(folder_ / "dtm_3.log"));
}

TEST_F(LogFiles, AFullFileWithoutOthersIsEmptied) {
  ASSERT_TRUE(log_.Configure(Configuration(u"maxSizeInBytes='100' numberOfMaxLogFiles='0'")));
  log_.WriteLine(Text(200, u'a'));
  // The 200 characters before have filled the file, so it is emptied before this line goes in.
  log_.WriteLine(u"last");
  EXPECT_THAT(Read("dtm.log"), HasSubstr("last"));
  EXPECT_THAT(Read("dtm.log"), Not(HasSubstr("aaa")));
}

TEST_F(LogFiles, TruncateStartsTheBaseFileAfresh) {
  Write("dtm.log", std::string(200, 'x'));
  // With 200 of 100000 bytes the file is not full, so it is truncate that discards the old text.
  ASSERT_TRUE(log_.Configure(Configuration(u"truncate='1' maxSizeInBytes='100000' numberOfMaxLogFiles='3'")));
  EXPECT_THAT(Read("dtm.log"), testing::StartsWith("["));
}

TEST_F(LogFiles, ThreadsNeverMixTheirEntries) {
  ASSERT_TRUE(log_.Configure(Configuration(u"truncate='1'")));
  std::vector<std::jthread> threads;
  for (char16_t c : {u'a', u'b', u'c', u'd'}) {
    threads.emplace_back([this, c] {
      for (int i = 0; i < 50; ++i) log_.Log(1, u"", Text(100, c));
    });
  }
  // Destroying the jthreads joins them, so the file is read after the last entry is written.
  threads.clear();
  const std::string text = Read("dtm.log");
  for (const char c : {'a', 'b', 'c', 'd'}) {
    // The search finds an entry just when it is in one piece, from its level line to the closing
    // line ends.
    const std::string entry = "] Level: 1\r\n" + std::string(100, c) + "\r\n\r\n\r\n";
    int count = 0;
    for (auto at = text.find(entry); at != text.npos; at = text.find(entry, at + 1)) ++count;
    EXPECT_EQ(count, 50);
  }
}
