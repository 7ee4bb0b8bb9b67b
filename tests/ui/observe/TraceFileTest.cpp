#include <gtest/gtest.h>

#include <cmath>
#include <fstream>

#include "platform/text/Paths.h"
#include "platform/windows/NumberFormat.h"
#include "ui/observe/TraceFile.h"

namespace Observe {
namespace {

Text TempPath(const Text& name) { return Text::FromUtf8(testing::TempDir()) + name; }

TEST(TraceFileTest, NumbersAreThoseOfTheUsersLocale) {
  const struct {
    const char16_t* locale;
    double value;
    std::string field;
  } cases[] = {
      {u"en_US", 12.345678, "12.35"},
      {u"en_US", 1.005, "1.01"},
      {u"en_US", -1.005, "-1.01"},
      {u"en_US", 999.995, "1,000.00"},
      {u"en_US", -0.001, "0.00"},
      {u"en_US", 1e20, "100,000,000,000,000,000,000.00"},
      {u"en_US", 1e30, ""},
      {u"en_US", INFINITY, ""},
      {u"en_US", NAN, ""},
      {u"de_DE", 1234.5, "1.234,50"},
      {u"fr_FR", 1234.5,
       "1\240"
       "234,50"},
      {u"sv_SE", -0.5, "-0,50"},
      {u"he_IL", -0.5, "-0.50"},
      {u"ar_EG", 28.4, "28.40"},
  };
  for (const auto& [locale, value, field] : cases) {
    const Gui::UserLocaleStandIn user(locale);
    EXPECT_EQ(FormatNumber(value), field) << Text(locale) << ' ' << value;
  }
}

TEST(TraceFileTest, WritesTheRowsUnderTheLabelsOfTheFirst) {
  const Gui::UserLocaleStandIn user(u"en_US");
  const Text path = TempPath(u"трасса.csv");
  WriteCsv(path, {{u"2024-3-5 9:7:3.45", {u"µs", 12.345678}, {u"Ω", -0.5}}, {u"later", {u"A", NAN}, {}}});
  EXPECT_EQ(ReadWholeFile(path), "Time\t\xB5s\t?\r\n2024-3-5 9:7:3.45\t12.35\t-0.50\r\nlater\t\t0.00\r\n");
  WriteCsv(path, {});
  EXPECT_EQ(ReadWholeFile(path), "");
}

TEST(TraceFileTest, AFailedOpenWriteOrCloseIsRaised) {
  EXPECT_THROW(WriteCsv(TempPath(u""), {}), std::system_error);
  for (const std::size_t rows : {1, 10'000}) {
    EXPECT_THROW(WriteCsv(u"/dev/full", std::deque<CSingleData>(rows)), std::system_error) << rows;
  }
}

TEST(TraceFileTest, TheProbeLeavesTheFolderAsItWas) {
  const Text folder = TempPath(u"probed/"), taken = folder + u"trace.csv_temp";
  std::filesystem::create_directory(NativePath(folder));
  std::ofstream(NativePath(taken)) << "mine";
  EXPECT_EQ(ProbeFile(taken), 0);
  EXPECT_EQ(ReadWholeFile(taken), "mine");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(NativePath(folder)), {}), 1);
  EXPECT_EQ(ProbeFile(folder + u"missing/trace.csv_temp"), 3);
}

}  // namespace
}  // namespace Observe
