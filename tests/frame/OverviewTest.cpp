/*
 * Runs the overview twice on one project file, with the fake DTM in place of a real one. The first
 * run starts without data, prints the table and saves; the second has to find that file and load
 * it. The printed values are those that FakeDtm::GetParameterDescription answers.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

#include "frame/Overview.h"
#include "tests/frame/FakeDtm.h"

namespace StandIn {
namespace {

TEST(Overview, ShowsTheSegmentsAndKeepsTheProject) {
  const Apartment apartment;
  const std::filesystem::path project = std::filesystem::temp_directory_path() / "StandInOverviewTest.project";
  // A file left by a broken run would make the first start load it.
  std::filesystem::remove(project);
  std::ostringstream out;
  bool wasLoaded = false;
  // Starts afresh each time: the output is emptied, and the frame is given its DTM and a journal
  // hook that notes a successful Load.
  const auto show = [&] {
    out.str({});
    return ShowDevice(Text::FromUtf8(project.string()), out, [&](Frame& frame) {
      frame.createDtm = [] { return ComPtr<IDtm>(new FakeDtm); };
      frame.journal->onLine = [&](const Text& line) { wasLoaded |= line == u"Load -> 0x00000000"; };
    });
  };
  EXPECT_EQ(show(), 0);
  EXPECT_FALSE(wasLoaded);
  // The row of segment 3 joins two values into "834 - 921 mV", and the caption "check" belongs to
  // the choice with tag 6. Blanks in front of values such as " 28.6" do not shift the columns.
  EXPECT_EQ(out.str(), R"(
  BREMO VXM-8
  Serial number 17, hardware B, firmware 1.04.02

  Segment                    Voltage  Current  Devices     Signal level   Noise   Jitter   State
  ────────────────────────────────────────────────────────────────────────────────────────────────────
  1                                                                                        off
  2                                                                                        off
  3  Tank farm                28.6 V   110 mA        6     834 - 921 mV   18 mV   1.3 µs   check
  4                                                                                        off
  5                                                                                        off
  6                                                                                        off
  7                                                                                        off
  8                                                                                        off

  Saved in )" + project.string() +
                           ", where the next start finds it.\n");
  EXPECT_EQ(show(), 0);
  EXPECT_TRUE(wasLoaded);
  EXPECT_TRUE(out.str().starts_with("\n  Found the data of the last start in " + project.string())) << out.str();
  std::filesystem::remove(project);
}

}  // namespace
}  // namespace StandIn
