/*
 * Feeds samples into a plot under a stopped clock and checks what it keeps, how its axes move and
 * what it draws. Record advances the time and appends, the label helpers read ticks back by
 * colour, and RedStretches counts pieces of the curve in a saved picture. Together they check
 * gaps, lone points, outliers and label placement without comparing whole images.
 */
#include <QImage>
#include <QRegion>
#include <cmath>

#include "platform/windows/Plot.h"
#include "platform/windows/detail/Conversions.h"
#include "tests/platform/windows/WindowsTest.h"

namespace Gui {
namespace {

constexpr Color kRed = Rgb(255, 0, 0), kBlue = Rgb(0, 0, 255);
// The time axis counts in days, so a second is this fraction of one.
constexpr double kSecond = 1.0 / 86'400;

class PlotTest : public WindowsTest {
 protected:
  PlotTest() {
    Clock::Stop();
    plot.SetText(u"Trace");
    plot.SetXAxis({Plot::Now(), 600 * kSecond});
    // The numbers are start and extent: volts run from 12 to 36.48, which puts the round ticks at
    // 15 to 35.
    plot.SetYAxis({u"volts", u"V", 12, 24.48});
    plot.SetYAxis({u"time", u"µs", 0, 0.96, Plot::Side::Right});
    plot.SetChannel({u"voltage", u"Segment voltage", u"volts", kRed, 50'000});
    plot.SetChannel({u"jitter", u"Highest jitter of all devices", u"time", kBlue, 3});
  }

  void Record(const Text& channel, std::initializer_list<double> values, int seconds = 60) {
    for (const double value : values) {
      // The clock moves before the value is added, so the first sample already lies one step after
      // the current time.
      Clock::Advance(seconds * 1000);
      plot.Append(channel, value);
    }
  }
  std::vector<double> Values(const Text& channel) const {
    std::vector<double> values;
    for (const Plot::Sample& sample : plot.Samples(channel)) values.push_back(sample.value);
    return values;
  }
  std::vector<Text> Texts(Color color) const {
    std::vector<Text> texts;
    for (const Plot::Label& label : plot.Labels()) {
      if (label.color == color) texts.push_back(label.text);
    }
    return texts;
  }
  int HeightOfTick(const Text& text) const {
    const std::vector<Plot::Label> labels = plot.Labels();
    // The text must belong to a label in sight, since the result of the search is used directly.
    const Rect rect = std::ranges::find(labels, text, &Plot::Label::text)->rect;
    return rect.y + rect.height / 2;
  }
  /// How many stretches of red a row of pixels crosses between the axes.
  int RedStretches(int y) const {
    const std::string path = testing::TempDir() + "plot.png";
    EXPECT_TRUE(SaveScreenshot(plot, Text::FromUtf8(path)));
    const QImage image(QString::fromStdString(path));
    const auto isRed = [&](int x) { return qRed(image.pixel(x, y)) - qGreen(image.pixel(x, y)) > 100; };
    int stretches = 0;
    // A stretch counts at its first red pixel after one that is not red. Starting at column 45
    // leaves out the red tick labels on the left.
    for (int x = 45; x < image.width(); ++x) stretches += isRed(x) && !isRed(x - 1);
    return stretches;
  }

  const Plot plot = Plot::Create(top, {0, 0, 525, 377});
};

TEST_F(PlotTest, AChannelKeepsItsNewestPoints) {
  EXPECT_EQ(plot.Append(u"jitter", 1), 0u);
  // NaN and an unknown channel yield no value.
  EXPECT_EQ(plot.Append(u"jitter", NAN), std::nullopt);
  EXPECT_EQ(plot.Append(u"noise", 1), std::nullopt);
  Record(u"jitter", {2, 3, 4});
  Record(u"voltage", {28});
  EXPECT_THAT(Values(u"jitter"), ElementsAre(2, 3, 4));
  // The four points are three of jitter, which is at its limit, and one of voltage.
  EXPECT_THAT(Lines(), ElementsAre("plot - {Trace} points=4"));

  plot.SetChannel({u"jitter", u"Jitter", u"time", kBlue, 2});
  // Setting the channel again keeps its data but applies the new limit of 2, so the oldest point
  // goes.
  EXPECT_THAT(Values(u"jitter"), ElementsAre(3, 4));
  plot.ClearData();
  EXPECT_THAT(Lines(), ElementsAre("plot - {Trace} points=0"));
  EXPECT_EQ(plot.Append(u"jitter", 5), 0u);
}

TEST_F(PlotTest, TheTimeAxisMovesOnOnceItIsFull) {
  const double start = plot.GetXAxis().start;
  Record(u"voltage", {28}, 590);
  EXPECT_EQ(plot.GetXAxis().start, start);
  Record(u"voltage", {28, NAN}, 50);
  // The samples come at 590, 640 and 690 seconds on an axis of 600. The first fits, and the last
  // moves the start by 90, although it is NaN.
  EXPECT_NEAR(plot.GetXAxis().start, start + 90 * kSecond, kSecond / 100);
}

TEST_F(PlotTest, TicksAreRoundAndHaveTheColourOfTheirCurve) {
  EXPECT_THAT(Texts(kRed), ElementsAre(u"15", u"20", u"25", u"30", u"35", u"V"));
  EXPECT_THAT(Texts(kBlue), ElementsAre(u"0.0", u"0.2", u"0.4", u"0.6", u"0.8", u"µs"));

  // The start is deliberately uneven, yet ten minutes must show even minutes and a day multiples
  // of four hours.
  for (const auto& [seconds, round] : {std::pair{600, "..:.[02468]:00"}, {86'400, "(00|04|08|12|16|20):00:00"}}) {
    plot.SetXAxis({20'000.123, seconds * kSecond});
    std::vector<std::string> times;
    for (const Text& text : Texts(Colors::kText)) {
      if (text.find(u":") != Text::npos) times.push_back(text.ToUtf8());
    }
    EXPECT_GE(times.size(), 5u);
    EXPECT_THAT(times, testing::Each(testing::MatchesRegex(round)));
  }
}

TEST_F(PlotTest, AnOutlierWidensItsOwnAxisWhileItIsInSight) {
  const std::vector<Text> usual = Texts(kRed), other = Texts(kBlue);
  Record(u"voltage", {28, 0, 51});
  EXPECT_THAT(Texts(kRed), ElementsAre(u"0", u"10", u"20", u"30", u"40", u"50", u"V"));
  EXPECT_EQ(Texts(kBlue), other);
  // These samples come at 580, 980 and 1380 seconds. The axis then begins at 780, past the
  // outliers at 120 and 180, so the usual range returns.
  Record(u"voltage", {28, 28, 28}, 400);
  EXPECT_EQ(Texts(kRed), usual);
}

TEST_F(PlotTest, NoLineCrossesAGapAndALonePointShows) {
  Record(u"voltage", {NAN, 25, 25, NAN, 25, NAN, 25, 25});
  // The gaps leave a pair, a lone point and another pair, hence three stretches.
  EXPECT_EQ(RedStretches(HeightOfTick(u"25")), 3);
}

TEST_F(PlotTest, OneBadSampleInADayShows) {
  plot.SetXAxis({Plot::Now(), 1});
  // 43,200 samples two seconds apart fill the day, more than 80 to a pixel column. The dip to 14
  // and the peak to 36 must survive that crowding, and they alone cross the rows of 15 and 35.
  for (int sample = 0; sample < 43'200; ++sample) {
    Record(u"voltage", {sample == 10'001 ? 14.0 : sample == 30'002 ? 36.0 : 25.0}, 2);
  }
  EXPECT_EQ(RedStretches(HeightOfTick(u"15")), 1);
  EXPECT_EQ(RedStretches(HeightOfTick(u"35")), 1);
}

TEST_F(PlotTest, LabelsKeepApartAtEverySizeAndWithAnyValue) {
  plot.AddLimitLine({u"volts", 30.4, kRed});
  // This limit is almost level with the one before, so their labels would collide if both were
  // drawn at their own height.
  plot.AddLimitLine({u"volts", 30.3, kRed});
  plot.AddLimitLine({u"time", 0.8, kBlue});
  EXPECT_THAT(plot.Labels(), testing::Contains(testing::Field(&Plot::Label::text, u"30.4 V")));
  // The last two values lie 3.4e308 apart, more than a double can hold, so the range of the axis
  // cannot be had by plain subtraction.
  for (const double value : {28.0, -3e38, 1.7e308, -1.7e308}) {
    Record(u"voltage", {value});
    for (const Size size : {Size{525, 377}, {260, 170}, {120, 100}, {30, 20}, {0, 0}}) {
      plot.Resize(size);
      Application::ProcessEvents();
      // Collects the area of the labels so far, so that a later label overlapping an earlier one
      // is noticed at any size, even zero.
      QRegion taken;
      for (const Plot::Label& label : plot.Labels()) {
        EXPECT_TRUE(QRect({}, ToQt(size)).contains(ToQt(label.rect))) << label.text;
        EXPECT_FALSE(taken.intersects(ToQt(label.rect))) << label.text;
        taken += ToQt(label.rect);
      }
    }
  }
}

}  // namespace
}  // namespace Gui
