/*
 * Checks the controls that show bits as lamps: which are lit, in what colour, how large they are,
 * and when their windows are kept or replaced. Some tests show a view, feed it through Give and
 * read the screen with Shown; others use Make and ask the object itself. Entries may come with the
 * description or with the data.
 */
#include "tests/ui/framework/controls/DisplayTest.h"
#include "ui/framework/controls/FdtLEDControl.h"

namespace {

using testing::ElementsAre;

using LedControlTest = DisplayTest;

constexpr char16_t kBits[] =
    u"<BitEnumeratorList><BitEnumerator value='0' label='None'/><BitEnumerator value='1' label='One' status='failure'/>"
    u"<BitEnumerator value='6' label='Two or four' status='maintenance_required'/></BitEnumeratorList>";

TEST_F(LedControlTest, LightsTheBitsThatAreSet) {
  ShowView(Text(u"<FdtLEDControl tag='5'>") + kBits + u"</FdtLEDControl>");
  // The lamp for 0 is lit when the value is 0, the others when any of their bits is set: 5 has the
  // 4 of 6. An empty value keeps the previous lamps. 4294967288 has its three lowest bits clear,
  // so nothing is lit, and not being 0 it leaves the first lamp dark too.
  const std::pair<Text, std::vector<std::string>> steps[] = {
      {u"0", {"{None} lit", "{One}", "{Two or four}"}},
      {u"5", {"{None}", "{One} lit", "{Two or four} lit"}},
      {u"", {"{None}", "{One} lit", "{Two or four} lit"}},
      {u"4294967288", {"{None}", "{One}", "{Two or four}"}},
  };
  for (const auto& [value, leds] : steps) {
    Give(u"value='" + value + u"'", kBits);
    EXPECT_EQ(Shown(u"led"), leds) << value;
  }
}

TEST_F(LedControlTest, KeepsItsLedsUntilTheSetOfBitsChanges) {
  ShowView(u"<FdtLEDControl tag='5'/>");
  Give(u"value='1'", u"<BitEnumerator value='1' label='A' tooltip='a'/><BitEnumerator value='2' tooltip='b'/>");
  // The handle turns false once its window is destroyed, which tells whether the lamps were kept
  // or built anew.
  const Gui::Window first = Find(u"led").window;
  // The same bits in another order keep the lamps and their places. The missing tooltip leaves 'a'
  // standing, while the empty one clears 'b'.
  Give(u"value='2'",
       u"<BitEnumerator value='2' label='B is longer now' tooltip=''/><BitEnumerator value='1' label='A'/>");
  EXPECT_THAT(Shown(u"led"), ElementsAre("{A} tip={a}", "{B is longer now} lit"));
  EXPECT_THAT(Shown(u"label"), ElementsAre("{A} tip={a}", "{B is longer now}"));
  EXPECT_TRUE(first);

  // Bit 4 takes the place of bit 1, so the set differs: the old windows go, and the lamps follow
  // the new order.
  Give(u"value='2'", u"<BitEnumerator value='4' label='C'/><BitEnumerator value='2' label='B'/>");
  EXPECT_THAT(Shown(u"led"), ElementsAre("{C}", "{B} lit"));
  EXPECT_EQ(All(u"led").back().window.GetRect(), (Gui::Rect{148, 45, 20, 20}));
  EXPECT_FALSE(first);
}

TEST_F(LedControlTest, ALabelFitsWhateverItsLastLetter) {
  ShowView(u"<FdtBitControl tag='5'/>");
  // The last letter runs from a to z, as a width measured slightly too small might cut some
  // letters and spare others.
  for (char16_t last = u'a'; last <= u'z'; ++last) {
    for (const Text start : {u"Link to carrie", u"Loss o", u"Power of"}) {
      Give({}, u"<BitEnumerator label='" + start + Text(1, last) + u"'/>");
      EXPECT_FALSE(Find(u"label", u"5").cut) << Find(u"label", u"5").text;
    }
  }
}

TEST_F(LedControlTest, OnlyAnInconsistencyIsAnError) {
  ShowView(u"<FdtBitControl tag='5'/>");
  Give(u"semanticError='s' modified='1' tooltip='t'");
  EXPECT_THAT(Shown(u"icon"), ElementsAre("{} icon=34"));
  // Here '0' does not mean off: the text counts as an error and becomes the tip.
  Give(u"inconsistentFlag='0'");
  EXPECT_THAT(Shown(u"icon"), ElementsAre("{} icon=30 tip={0}"));
}

TEST_F(LedControlTest, BitControlsShareOneParameterAndAnObserverSeesTheirState) {
  dtm->info = u"<DTMInfo name='VXM' state='Online' userLevel='observer'/>";
  // A control picks the entry whose value equals its mask. No entry has the value 2, so the third
  // control shows no lamp, although 2 is part of 6.
  ShowView(
      u"<FdtBitControl tag='5' bitMask='1'/><FdtBitControl tag='5' bitMask='6'/>"
      u"<FdtBitControl tag='5' bitMask='2'/>");
  Give(u"value='4'", kBits);
  EXPECT_THAT(Shown(u"led"), ElementsAre("{One} disabled", "{Two or four} disabled lit"));
  EXPECT_EQ(Find(u"led").window.GetRect(), (Gui::Rect{48, 20, 20, 20}));

  // There is no entry for the mask 6 in these data, so that control keeps its lit lamp, although 1
  // has none of its bits.
  Give(u"value='1'", u"<BitEnumerator value='1' label='One'/>");
  EXPECT_THAT(Shown(u"led"), ElementsAre("{One} disabled lit", "{Two or four} disabled lit"));
}

TEST_F(LedControlTest, TheStatusOfTheLastDataGivesTheColourWhichFadesWhileTheyAreNotAvailable) {
  const auto bit = Make<CFdtBitControl>(u"<FdtBitControl bitMask='4'/>");
  // The numbers hold red in the lowest byte: 0x0000FF for a failure is the Rgb(255, 0, 0) expected
  // at the end.
  const std::pair<Text, Gui::Color> cases[] = {{u"maintenance_required", 0xFF0000},
                                               {u"Warning", 0x00FF00},
                                               {u"function_check", 0x0080FF},
                                               {u"failure", 0x0000FF}};
  for (const auto& [status, color] : cases) {
    bit->UpdateData(Element(Data({}, u"<BitEnumerator value='4' status='" + status + u"'/>")));
    EXPECT_EQ(bit->FindEntry(4)->GetColor(), color) << status;
  }

  // Neither of these data carries a status. The failure from the last round is remembered, pale
  // while not available and in full red afterwards.
  bit->UpdateData(Element(Data(u"available='0' value=''")));
  EXPECT_EQ(bit->FindEntry(4)->GetColor(), Gui::Rgb(230, 168, 172));
  bit->UpdateData(Element(Data({})));
  EXPECT_EQ(bit->FindEntry(4)->GetColor(), Gui::Rgb(255, 0, 0));
}

TEST_F(LedControlTest, IsAsLargeAsItsLedsAndACaptionAsWideAsItsColumn) {
  const int widest = Gui::TextExtent(u"Two or four").width;
  // Three lamps of 20 with gaps of 5 make a height of 70. FdtLEDControl2 adds 20 for the caption
  // above them.
  const std::pair<Text, Gui::Size> cases[] = {{u"FdtLEDControl", {151 + widest, 70}},
                                              {u"FdtLEDControl2", {51 + widest, 90}},
                                              {u"FdtBitControl", {51 + widest, 20}}};
  for (const auto& [type, size] : cases) {
    const auto leds = Make(u"<" + type + u" bitMask='6'>" + kBits + u"</" + type + u">");
    leds->SetPosition({22, 30});
    EXPECT_EQ(leds->GetSize(), size) << type;
    EXPECT_EQ(leds->GetPosition(), (Gui::Point{22, 30})) << type;
  }

  const auto leds = Make(Text(u"<FdtLEDControl2 tag='5' label='Alarms'>") + kBits + u"</FdtLEDControl2>");
  leds->SetLabelWidth(150);
  // A smaller width afterwards must not narrow the caption, which stays at 150.
  leds->SetLabelWidth(120);
  EXPECT_EQ(Find(u"label", u"5").window.GetRect(), (Gui::Rect{0, 0, 150, 20}));
  EXPECT_EQ(Find(u"led").window.GetRect(), (Gui::Rect{26, 20, 20, 20}));
}

}  // namespace
