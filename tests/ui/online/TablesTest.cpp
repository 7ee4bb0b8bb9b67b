#include <gmock/gmock.h>

#include "frame/Diagnosis.h"
#include "frame/windows/SimulatedUser.h"
#include "frame/windows/UserSteps.h"
#include "interfaces/MenuIds.h"
#include "platform/com/Apartment.h"
#include "platform/windows/Application.h"
#include "platform/windows/Plot.h"

// The whole system, with a device in which no two limits are alike. Fields are found as a user finds them, by the row
// and the column that they stand in: their ids would move along with a mistake in a table.

namespace {

using Gui::Thing;
using testing::ElementsAreArray;
using namespace StandIn::Wire;

class DialogTables : public testing::Test {
 protected:
  static constexpr int kSegment = 2;

  DialogTables() {
    Gui::Clock::Stop();
    // By their places in the block. The device has HI before HIHI, and LO before LOLO.
    const std::pair<std::uint32_t, StandIn::Bytes> limits[] = {
        {18, U8(31)},   {19, U8(2)},                                         // field devices
        {23, Real(29)}, {24, Real(31)}, {25, Real(17)},  {26, Real(12)},     // voltage
        {30, U16(510)}, {31, U16(520)},                                      // current
        {35, U16(240)}, {36, U16(210)}, {40, U16(1300)}, {41, U16(1400)},    // signal level
        {45, U16(60)},  {46, U16(70)},  {50, Real(3.5)}, {51, Real(4.5F)}};  // noise, jitter
    for (const auto& [place, value] : limits) Update(place, 0, value);
    const StandIn::Bytes firstDevice[] = {U8(99),   Real(0.5), Real(1.5), U8(4), U16(800),
                                          U16(700), U16(900),  U8(5),     U8(1), U8(7)};
    for (std::uint32_t member = 0; const StandIn::Bytes& value : firstDevice) Update(64, ++member, value);
    EXPECT_TRUE(frame.Start(u"maintenance"));
    frame.GoOnline();
  }
  ~DialogTables() override { frame.Stop(); }

  void Update(std::uint32_t place, std::uint32_t member, const StandIn::Bytes& value) {
    frame.communication->device.blocks.Update(StandIn::SegmentBlock(kSegment) + place, member, value);
  }
  StandIn::SimulatedUser User() const {
    StandIn::SettleWithWindows();
    return StandIn::SimulatedUser(host.Front());
  }

  /// The edit that is level with one label and stands under another, or first in its row; "-" when there is none.
  /// Of labels that read the same, one beside which there is such an edit counts.
  Text Cell(const Text& row, const Text& column = {}) const {
    const std::vector<Thing> things = User().Screen();
    const auto isBeside = [&](const Thing& edit, const Text& text, auto isInLine) {
      return std::ranges::any_of(things, [&](const Thing& label) {
        return label.kind == u"label" && label.text == text && label.window.Parent() == edit.window.Parent() &&
               isInLine(label.window.GetRect(), edit.window.GetRect());
      });
    };
    const auto isLevel = [](Gui::Rect label, Gui::Rect edit) { return label.y >= edit.y && label.y < edit.Bottom(); };
    const auto isAbove = [](Gui::Rect label, Gui::Rect edit) { return label.x == edit.x; };
    const auto cell = std::ranges::find_if(things, [&](const Thing& edit) {
      return edit.kind == u"edit" && isBeside(edit, row, isLevel) &&
             (column.empty() || isBeside(edit, column, isAbove));
    });
    return cell == things.end() ? u"-" : cell->text;
  }
  Text Limits(const Text& row) const {
    return Cell(row, u"LOLO") + u" " + Cell(row, u"LO") + u" " + Cell(row, u"HI") + u" " + Cell(row, u"HIHI");
  }

  const Apartment apartment;
  const Gui::Application application{Gui::Application::Screen::Offscreen};
  StandIn::Frame frame;
  StandIn::ControlHost host{frame};
};

TEST_F(DialogTables, ShowEveryValueInItsPlace) {
  host.Show(u"online");
  User().SelectView(StandIn::Printed(MenuIds::PhysicalLayer(kSegment)));
  User().ChooseTab(u"Limits");
  EXPECT_EQ(Limits(u"Field devices"), u"- 2 31 -");
  EXPECT_EQ(Limits(u"Segment voltage"), u"12.0 17.0 29.0 31.0");
  EXPECT_EQ(Limits(u"Segment current"), u"- - 510 520");
  EXPECT_EQ(Limits(u"Lowest signal level"), u"210 240 - -");
  EXPECT_EQ(Limits(u"Highest signal level"), u"- - 1300 1400");
  EXPECT_EQ(Limits(u"Noise"), u"- - 60 70");
  EXPECT_EQ(Limits(u"Highest jitter"), u"- - 3.5 4.5");

  User().SelectView(StandIn::Printed(MenuIds::FieldDevices(kSegment)));
  EXPECT_EQ(Limits(u"Signal"), u"210 240 1300 1400");
  EXPECT_EQ(Limits(u"Jitter"), u"- - 3.5 4.5");
  const std::pair<Text, Text> record[] = {
      {u"Address", u"99"},
      {u"Live", u"Live"},
      {u"Device status", u"Failure"},
      {u"Jitter status", u"Maintenance required"},
      {u"Lowest signal", u"700"},
      {u"Signal", u"800"},
      {u"Highest signal", u"900"},
      {u"Jitter", u"0.5"},
      {u"Highest jitter", u"1.5"},
  };
  for (const auto& [row, value] : record) EXPECT_EQ(Cell(row), value) << row;

  host.Show(u"observe");
  constexpr char16_t kSegmentList[] = u"215", kFirstValueList[] = u"203";
  User().Pick(kSegmentList, u"Segment 2");
  const std::pair<Text, std::vector<double>> outerLimits[] = {
      {u"Field devices", {2, 31}},
      {u"Segment voltage", {12, 31}},
      {u"Segment current", {520}},
      {u"Lowest signal level", {210, 1400}},
      {u"Highest signal level", {210, 1400}},
      {u"Noise", {70}},
      {u"Highest jitter", {4.5}},
  };
  for (const auto& [value, limits] : outerLimits) {
    User().Pick(kFirstValueList, value);
    const std::vector<Thing> things = User().Screen();
    const auto plot = std::ranges::find(things, Text(u"plot"), &Thing::kind);
    ASSERT_NE(plot, things.end());
    std::vector<double> lines;
    for (const auto& line : Gui::Plot(plot->window).LimitLines()) lines.push_back(line.position);
    EXPECT_THAT(lines, ElementsAreArray(limits)) << value;
  }
}

}  // namespace
