#include "tests/ui/framework/controls/EditorTest.h"

namespace {

class IPAddressControl : public EditorTest {
 protected:
  using Address = std::array<std::uint8_t, 4>;

  void SetUp() override { Show(u"FdtIPAddressControl", u"value='192.168.0.1'"); }
  Gui::AddressEdit Fields() const { return Gui::AddressEdit(Find(u"edit", u"5").window); }
  void Type(const Text& text) { ASSERT_TRUE(Gui::User::Type(Fields(), text)); }
};

TEST_F(IPAddressControl, LeavingWritesNothingHoweverTheValueWasSpelt) {
  EXPECT_EQ(Fields().Address(), (Address{192, 168, 0, 1}));
  // Leading zeros, blanks and a plus sign are accepted. A part above 255, a missing or empty part
  // or a trailing dot gives 0.0.0.0.
  const std::pair<Text, Address> cases[] = {
      {u"010. 0.+0.1", {10, 0, 0, 1}},
      {u"256.1.1.1", {}},
      {u"1.2.3", {}},
      {u"1.2.3.4.", {}},
      {u"1..3.4", {}},
      {u"", {}},
  };
  for (const auto& [text, address] : cases) {
    Data(u"value='" + text + u"'");
    EXPECT_EQ(Fields().Address(), address) << text;
    // Leaving an untouched field sends nothing, even where the address shown differs from the text
    // of the value.
    Gui::User::Click(Fields());
    Leave();
  }
  EXPECT_EQ(model.TakeEvents(), Texts());
}

TEST_F(IPAddressControl, CommitsTheWholeAddressOnLeavingAndAlwaysByEnter) {
  Type(u"10.20.30.40");
  EXPECT_EQ(model.TakeEvents(), Texts());
  Leave();
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {10.20.30.40}"});

  RefuseWith(u"No");
  // Return sends the address although nothing was typed, and leaving afterwards adds no second
  // event.
  Gui::User::Click(Fields());
  Press(u"Return");
  Leave();
  EXPECT_EQ(model.TakeEvents(), Texts{u"text 5 {10.20.30.40}"});
  EXPECT_EQ(Tip(), u"No");
}

TEST_F(IPAddressControl, AnEditSurvivesDataButNotAnInterruption) {
  // ForbidWriting comes last because it leaves the field disabled.
  const std::function<void()> interruptions[] = {[&] { TakeFocus(); }, [&] { ForbidWriting(); }};
  for (const auto& interrupt : interruptions) {
    Type(u"10.20.30.40");
    Data(u"value='1.2.3.4'");
    EXPECT_EQ(Fields().Address(), (Address{10, 20, 30, 40}));
    interrupt();
    EXPECT_EQ(Fields().Address(), (Address{1, 2, 3, 4}));
  }
  EXPECT_FALSE(Fields().IsEnabled());
  EXPECT_EQ(model.TakeEvents(), Texts());
}

}  // namespace
