/*
 * Tests three controls of a view: a picture, a labelled button and a heading. A control is
 * described by an XML element, then given control data as a device would send them, and judged by
 * the windows it shows and the events that reach the model. The three suites share one fixture
 * class under different names. Steps inside a test often build on each other, so their order
 * matters.
 */
#include "dtm/foundation/FilePaths.h"
#include "tests/ui/framework/controls/DisplayTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using ImageControlTest = DisplayTest;
using LabelButtonTest = DisplayTest;
using GradientHeadingTest = DisplayTest;

constexpr Gui::Size kDevice = {160, 106}, kLogo = {200, 56};

// The size attributes count when both are there: width='200' alone leaves the picture's own 160 by
// 106. Paths may be absolute or relative, with either slash and with a leading one.
TEST_F(ImageControlTest, FindsItsPictureOrIsNotMade) {
  const std::pair<Text, std::optional<Gui::Size>> cases[] = {
      {u"imagePath='" + MakeAbsolutePath(u"Images/Device.png") + u"'", kDevice},
      {u"imagePath='Images\\Device.png' width='200'", kDevice},
      {u"imagePath='\\Images/Device.png' width='80' height='40'", Gui::Size{80, 40}},
      {u"imagePath='Images/Missing.png'", {}},
      {u"resourceId='4711'", {}},
  };
  for (const auto& [attributes, size] : cases) {
    const auto image = Make(u"<FdtImageControl " + attributes + u"/>");
    EXPECT_EQ(image ? std::optional(image->GetSize()) : std::nullopt, size) << attributes;
    // A control that is not made must not leave an empty window behind in the view.
    EXPECT_EQ(Controller().FindView(1)->GetHwnd().Children().size(), size ? 1u : 0u);
  }
}

TEST_F(ImageControlTest, AnotherPathBringsAnotherPictureIfThereIsOne) {
  ShowView(u"<FdtImageControl tag='5' imagePath='Images/Device.png'/>");
  // Each step starts from the result of the one before. The first path is the current picture in
  // another spelling, so its new size is ignored. An empty width keeps the device picture's size,
  // and the same path without it brings the logo. A missing file or resource leaves the logo in
  // place.
  const std::pair<Text, Gui::Size> steps[] = {
      {u"imagePath='\\Images/Device.png' width='9' height='9'", kDevice},
      {u"imagePath='Images/CompanyLogo.png' width=''", kDevice},
      {u"imagePath='Images/CompanyLogo.png'", kLogo},
      {u"imagePath='Images/Missing.png'", kLogo},
      {u"resourceId='4711'", kLogo},
      {u"imagePath='Images/Device.png' width='9' height='8'", {9, 8}},
  };
  for (const auto& [attributes, size] : steps) {
    Give(attributes);
    EXPECT_EQ(Find(u"picture", u"5").window.GetRect().Extent(), size) << attributes;
  }
}

TEST_F(ImageControlTest, AClickStartsItsActionWhileItIsEnabled) {
  ShowView(
      u"<FdtImageControl tag='5' imagePath='Images/Device.png' actionId='7'/>"
      u"<FdtImageControl tag='6' imagePath='Images/Device.png'/>");
  for (const char16_t* tag : {u"5", u"6"}) ASSERT_TRUE(Gui::User::Click(Find(u"picture", tag).window));
  // Two clicks give one event, because the picture with tag 6 has no action.
  EXPECT_THAT(model.TakeEvents(), ElementsAre(u"action 7"));
  Give(u"enabled='0'");
  ASSERT_TRUE(Gui::User::Click(Find(u"picture", u"5").window));
  EXPECT_THAT(model.TakeEvents(), IsEmpty());
}

TEST_F(LabelButtonTest, FiresItsActionOnceTheControlDataEnableIt) {
  ShowView(u"<FdtLabelButtonControl tag='5' actionId='9' label='Self test' buttonText='Start' enabled='0'/>");
  EXPECT_THAT(Shown(u"button"), ElementsAre("{Start} disabled"));
  // These data do not mention enabled, which lifts the enabled='0' of the description. The button
  // text is left out too and stays as it was, and the tooltip goes to the button, not to the
  // label.
  Give(u"label='Test' tooltip='Takes a minute'");
  EXPECT_THAT(Shown(u"label"), ElementsAre("{Test}"));
  EXPECT_THAT(Shown(u"button"), ElementsAre("{Start} tip={Takes a minute}"));

  Text argument;
  // The recorded event names the action alone, so the argument, which is the control's tag, is
  // picked up here.
  model.onEvent = [&](CUIEventBase& event) { argument = dynamic_cast<CActionEvent&>(event).GetActionArgument(); };
  Gui::User::Click(Find(u"button", u"5").window);
  EXPECT_THAT(model.events, ElementsAre(u"action 9"));
  EXPECT_EQ(argument, u"5");
}

TEST_F(LabelButtonTest, GrowsInStepsAndNeverShrinks) {
  ShowView(u"<FdtLabelButtonControl tag='5'/>");
  // Widths are multiples of 75. A text of 100 fits into 150, one of 120 already needs 225, and
  // after 300 a text of 20 leaves the button as wide as it was.
  const std::pair<int, int> steps[] = {{100, 150}, {120, 225}, {200, 300}, {20, 300}};
  for (const auto& [textWidth, buttonWidth] : steps) {
    Text text;
    while (Gui::TextExtent(text).width < textWidth) text += u"i";
    Give(u"buttonText='" + text + u"'");
    EXPECT_EQ(Find(u"button", u"5").window.GetRect(), (Gui::Rect{148, 20, buttonWidth, 24})) << textWidth;
  }
}

TEST_F(LabelButtonTest, EachShowsTheIconOfItsOwnFile) {
  const auto pictureOf = [&](const Text& file) {
    const auto button = Make(u"<FdtLabelButtonControl tag='5' icon='" + MakeAbsolutePath(file) + u"'/>");
    // The same temporary file is overwritten by each call, so its bytes are read back before the
    // lambda returns.
    const Text path = Text::FromUtf8((std::filesystem::temp_directory_path() / "Button.png").string());
    EXPECT_TRUE(Gui::SaveScreenshot(Find(u"button", u"5").window, path));
    return ReadWholeFile(path);
  };
  // The missing file gives a button without an icon. Comparing with it shows that an icon was
  // drawn at all, not merely that two pictures differ.
  const auto first = pictureOf(u"Images/DeviceIcon.png"), none = pictureOf(u"Missing.png");
  EXPECT_TRUE(first != none);
  const auto second = pictureOf(u"Images/CompanyLogo.png");
  EXPECT_TRUE(second != first && second != none);
}

TEST_F(GradientHeadingTest, IsFixedInTextAndSize) {
  ShowView(
      u"<FdtStaticControl label='5' tag='6'><OverwriteSize controlWidth='10'/></FdtStaticControl>"
      u"<FdtStaticControl label='" +
      Text(80, u'W') + u"'/>");
  Give(u"label='Other' enabled='0'");
  EXPECT_THAT(Shown(u"label"), ElementsAre("{5}"));
  // Neither the width of 10 in the description nor the later data change the heading, and a text
  // too long for 400 is cut instead of widening it.
  EXPECT_EQ(Find(u"label", u"5").window.GetRect().Extent(), (Gui::Size{400, 20}));
  EXPECT_TRUE(Find(u"label", Text(80, u'W')).cut);
}

}  // namespace
