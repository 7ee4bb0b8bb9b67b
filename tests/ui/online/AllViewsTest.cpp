/*
 * Plays scripted scenarios through the whole system, once for each of the two controls, and judges
 * the printed lines. Walk puts a test's own first steps before the command that shows the control,
 * so that role, connection and refusals are settled by then, and appends the tour. Each test calls
 * Walk once and then picks its evidence out of the output by how the lines start.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "frame/windows/UserSteps.h"
#include "interfaces/MenuIds.h"
#include "platform/com/Apartment.h"

// The whole system, with both controls that show the tree of views.

namespace {

using testing::AnyOf;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

/// The steps that look at every entry of the tree, and at every tab.
std::string Tour() {
  std::string steps;
  const auto visit = [&](std::uint32_t viewId, const std::vector<std::string>& moreTabs = {}) {
    steps += "select " + std::to_string(viewId) + "\nscreen\n";
    for (const std::string& tab : moreTabs) steps += "tab {" + tab + "}\nscreen\n";
  };
  std::vector<std::string> devicePages;
  // Here first runs from 5 to 29, which gives seven tabs, "Devices 5–8" to "Devices 29–32"; visit
  // already prints the tab that is open when the view appears.
  for (int first = 5; first < 32; first += 4) {
    devicePages.push_back("Devices " + std::to_string(first) + "–" + std::to_string(first + 3));
  }
  visit(MenuIds::kDevice);
  // A segment prints 2 + 2 + 1 + 8 = 13 screens, so the whole tour has 8 * 13 + 5 = 109.
  for (int segment = 1; segment <= 8; ++segment) {
    visit(MenuIds::Segment(segment), {"Field devices"});
    visit(MenuIds::PhysicalLayer(segment), {"Limits"});
    visit(MenuIds::PowerConditioners(segment));
    visit(MenuIds::FieldDevices(segment), devicePages);
  }
  visit(MenuIds::kResourceBlock, {"Modules", "Modules (continued)"});
  visit(MenuIds::kOverview);
  return steps;
}

class AllViews : public testing::TestWithParam<std::string> {
 protected:
  /// After the first steps: opens the control, makes the tour, and keeps what was printed meanwhile.
  void Walk(const std::string& firstSteps) {
    std::istringstream steps(firstSteps + "\nshow " + GetParam() + "\n" + Tour());
    StandIn::PlayScenarioWithControls(steps, "tour", printed_);
  }
  std::vector<std::string> Lines(std::initializer_list<std::string_view> starts) const {
    std::vector<std::string> lines;
    std::istringstream printed(printed_.str());
    for (std::string line; std::getline(printed, line);) {
      if (std::ranges::any_of(starts, [&](auto start) { return line.starts_with(start); })) lines.push_back(line);
    }
    return lines;
  }
  std::vector<std::string> EditableFields() const {
    std::vector<std::string> fields = Lines({"screen edit", "screen list"});
    // Without this bound an empty printout would satisfy the tests that expect no editable field.
    // It is checked before the read-only and disabled fields are removed.
    EXPECT_GT(fields.size(), 1000u);
    std::erase_if(fields, testing::Matches(AnyOf(HasSubstr("} readonly"), HasSubstr("} disabled"))));
    return fields;
  }

 private:
  const Apartment apartment_;
  std::ostringstream printed_;
};

TEST_P(AllViews, ShowWholeTextsAndWriteNothing) {
  Walk("start planningEngineer\nonline");
  EXPECT_THAT(Lines({"device < write", "frame < UserDialog", "frame < OnErrorMessage"}), IsEmpty());
  std::vector<std::string> faulty = Lines({"screen"});
  // Drops the lines without a fault; what stays has an unresolved text name, a cut text, or icon
  // 29 or 30.
  std::erase_if(faulty, testing::Matches(Not(AnyOf(HasSubstr("##"), testing::EndsWith(" cut"), HasSubstr(" cut tip="),
                                                   HasSubstr("icon=29"), HasSubstr("icon=30")))));
  EXPECT_THAT(faulty, IsEmpty());
  EXPECT_THAT(EditableFields(), Contains(HasSubstr("edit 34816000")));
  // Only the online control may talk to the device.
  EXPECT_EQ(Lines({"device <"}).empty(), GetParam() == "offline");
}

TEST_P(AllViews, AreReadOnlyForAnObserver) {
  Walk("start observer\nonline");
  EXPECT_THAT(EditableFields(), IsEmpty());
}

TEST_P(AllViews, AreReadOnlyWithoutTheDataSet) {
  Walk("start planningEngineer\nonline\nframe refuse LockDataSet");
  EXPECT_THAT(EditableFields(), IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Controls, AllViews, testing::Values("online", "offline"),
                         [](const auto& info) { return info.param; });

}  // namespace
