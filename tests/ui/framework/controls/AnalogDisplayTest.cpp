/*
 * Gives the value displays XML data and compares what they show: numbers, labels, units, bar
 * positions and status icons. Attributes that an update leaves out keep their former value, so the
 * steps in the tables build on one another and their order matters. The closing test puts eight
 * control types through the same data to check that they treat an unavailable value alike.
 */
#include "tests/ui/framework/controls/DisplayTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using AnalogDisplayTest = DisplayTest;
using FloatBarTest = DisplayTest;
using ValueDisplaysTest = DisplayTest;

TEST_F(AnalogDisplayTest, ShowsNumbersWithTheLastDecimalsGivenAndAnythingElseAsItComes) {
  ShowView(u"<FdtAnalogDisplayControl tag='5' editFormat='%5.1f'/>");
  EXPECT_THAT(Shown(u"display"), ElementsAre("{}"));
  // 28.44 stays when the format alone changes, hence 28.440 in the second step. "%u" gives no
  // decimals, so the three from before still apply to 7. A number too long for fixed notation
  // turns to an exponent, and text that is no number is shown as it is, cut if need be.
  const std::pair<Text, std::string> steps[] = {
      {u"value=' 28.44'", "{28.4}"},
      {u"editFormat='%.3f'", "{28.440}"},
      {u"value='7' editFormat='%u'", "{7.000}"},
      {u"value='-7.6' editFormat='%5.0f'", "{-8}"},
      {u"value='-/-'", "{-/-}"},
      {u"value='&lt;&lt;&lt;'", "{<<<}"},
      {u"value=''", "{}"},
      {u"value='340282346638528859811704183484516925440.0'", "{3.40282e+38}"},
      {u"value='a text that is far too long for it'", "{a text that is far too long for it} cut"},
      {u"value='1'", "{1}"},
  };
  for (const auto& [attributes, shown] : steps) {
    Give(attributes);
    EXPECT_THAT(Shown(u"display"), ElementsAre(shown)) << attributes;
  }
}

TEST_F(AnalogDisplayTest, AValueThatIsNoNumberDoesNotHoldUpLabelUnitAndStatus) {
  ShowView(u"<FdtAnalogDisplayControl tag='5'/>");
  // The refreshing icon 16 takes precedence over the modified state.
  Give(u"value='>>>' label='Noise' tooltip='Peak' unit='millivolts, peak to peak' refreshing='1' modified='1'");
  EXPECT_THAT(Shown(u"label"), ElementsAre("{Noise} tip={Peak}", "{millivolts, peak to peak}"));
  EXPECT_THAT(Icons(), ElementsAre(16));

  // 9 is above the validator's maximum of 5: the number is still shown, but with icon 30.
  Give(u"value='9'", u"<Validator type='numericRange_double' min='0' max='5'/>");
  EXPECT_THAT(Shown(u"display"), ElementsAre("{9}"));
  EXPECT_THAT(Icons(), ElementsAre(30));

  Give(u"visible='0'");
  for (const char16_t* kind : {u"label", u"icon", u"display"}) EXPECT_THAT(Shown(kind), IsEmpty());
}

TEST_F(AnalogDisplayTest, ClaimsTheGivenHeightAndNoRoomForAMissingLabel) {
  const auto display = Make(
      u"<FdtAnalogDisplayControlNoLabel tag='5'><OverwriteSize controlHeight='37'/>"
      u"</FdtAnalogDisplayControlNoLabel>");
  display->SetPosition({22, 40});
  // The control takes on the height of 37, while the display field inside keeps its 24.
  EXPECT_EQ(display->GetSize(), (Gui::Size{226, 37}));
  EXPECT_EQ(Find(u"display").window.GetRect(), (Gui::Rect{48, 40, 150, 24}));
}

TEST_F(FloatBarTest, FillsAsFarAsTheValueGoesAndCallsAllElseOutOfRange) {
  dtm->texts[u"FdtFloatBarControl_Value_Out_Of_Range"] = u"Outside";
  ShowView(u"<FdtFloatBarControl tag='5'/>");
  // The bar's position is a percentage cut to a whole number, so 9.99 of 10 gives 99. Values
  // outside stop at 0 or 100, and one that is no number leaves the bar where it was. With min and
  // max both 10, the value 10 is in range at position 0; with min 10 above max 0 nothing is in
  // range, and 11 gives 100 while 5 gives 0.
  const struct {
    Text attributes;
    std::string position;
    bool inRange;
  } steps[] = {
      {u"value='2.5'", "{0}", false},
      {u"min='0' max='10'", "{25}", true},
      {u"value='9.99'", "{99}", true},
      {u"value='-/-'", "{99}", false},
      {u"value='-1'", "{0}", false},
      {u"value='10.5'", "{100}", false},
      {u"value='10'", "{100}", true},
      {u"min='10'", "{0}", true},
      {u"min='10' max='0' value='11'", "{100}", false},
      {u"value='5'", "{0}", false},
  };
  for (const auto& [attributes, position, inRange] : steps) {
    Give(attributes);
    EXPECT_THAT(Shown(u"display"), ElementsAre(position)) << attributes;
    EXPECT_THAT(Shown(u"icon"), ElementsAre(inRange ? "{} icon=34" : "{} icon=30 tip={Outside}")) << attributes;
  }

  Give(u"label='Load' value='3.5' min='0' max='10' unit='mA'");
  Give(u"value='4'");
  // The labels are the caption, the present value, and the two ends of the scale with their unit.
  EXPECT_THAT(Shown(u"label"), ElementsAre("{Load}", "{4}", "{0mA}", "{10mA}"));
}

TEST_F(FloatBarTest, LiesOrStands) {
  EXPECT_EQ(Make(u"<FdtFloatBarControl/>")->GetSize(), (Gui::Size{226, 90}));
  const auto standing = Make(u"<FdtFloatBarControl horizontalBar='false'/>");
  EXPECT_EQ(Find(u"display").window.GetRect(), (Gui::Rect{21, 58, 24, 150}));
  // "yes" is no boolean, and the control refuses to be built rather than assume a direction.
  EXPECT_THROW(Make(u"<FdtFloatBarControl horizontalBar='yes'/>"), std::runtime_error);
}

TEST_F(ValueDisplaysTest, AllMarkAValueThatIsNotAvailableAlsoInFaultyDataAndLeaveTheOthersTheirs) {
  for (const Text type :
       {u"FdtAnalogDisplayControl", u"FdtAnalogDisplayControlNoLabel", u"FdtFloatBarControl", u"FdtLEDControl",
        u"FdtLEDControl2", u"FdtBitControl", u"FdtStatusTextControl", u"FdtStatusTextControlNoLabel"}) {
    SCOPED_TRACE(type);
    const IApplicationView& view = ShowView(u"<" + type + u" tag='5'/><FdtAnalogDisplayControl tag='6'/>");
    // The second variant has an empty value and a visibility that cannot be read; available='0'
    // must take effect all the same.
    for (const Text rest : {u"value='2'", u"value='' visible='maybe'"}) {
      // Returns the control to the good icon 34 first, so that the change to 29 is seen in both
      // rounds.
      Give(u"value='2' min='0' max='9'");
      EXPECT_EQ(Find(u"icon", u"5").icon, 34);
      // The second control gets the length of the variant as its value, 9 and then 24, so a number
      // left over from the first round would be noticed.
      Update(Data(u"available='0' " + rest) + u"<ControlData tag='6' value='" +
             CConversions::ToString(static_cast<int>(rest.size())) + u"'/>");
      EXPECT_EQ(Shown(u"icon").at(0), "{} icon=29 tip={Value is not available!}");
      EXPECT_EQ(view.GetStatusLevel(), kLevelNotAvailable);
      EXPECT_EQ(Find(u"display", u"6").text, CConversions::ToString(static_cast<int>(rest.size())));
    }
  }
}

}  // namespace
