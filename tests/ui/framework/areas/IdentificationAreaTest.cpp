/*
 * Checks the layout of the identification area, its links, and the view that can be embedded in
 * it. The pictures and the view take their places at the sides, and the three text lines get the
 * width that is left. The tests set the contents through the area's interface and compare the
 * rectangles of the windows found on the screen.
 */
#include "platform/desktop/Desktop.h"
#include "tests/ui/framework/areas/AreaTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class IdentificationArea : public AreaTest {
 protected:
  // Counts only the pictures that are there: with both set, 0 is the device and 1 the logo. With
  // fewer than asked for, at() throws.
  Gui::Window Picture(int index) const { return All(u"picture").at(index).window; }
  Gui::Rect NameRect() const { return Find(u"label").window.GetRect(); }

  IIdentificationArea& area = Controller().GetIdentificationArea();
};

TEST_F(IdentificationArea, LinesStandBetweenThePicturesWhichAreNeverEnlarged) {
  area.SetManufacturer(u"Smith & Sons");
  area.SetDeviceDescription(u"Diagnostic module");
  area.SetDevicePictureFromFile(kDeviceFile);
  area.SetCompanyLogo(Gui::Image::Load(kLogoFile));
  // The device picture shrinks from 160 x 106 to 96 x 64, while the logo keeps its 200 x 56
  // although there is room for more height.
  EXPECT_EQ(Picture(0).GetRect(), (Gui::Rect{3, 3, 96, 64}));
  EXPECT_EQ(Picture(1).GetRect(), (Gui::Rect{797, 3, 200, 56}));
  std::vector<std::pair<Text, Gui::Rect>> lines;
  for (const Gui::Thing& line : All(u"label")) lines.emplace_back(line.text, line.window.GetRect());
  // The lines keep 17 pixels to either picture: they begin at 99 + 17 = 116 and end at 797 - 17 =
  // 780.
  EXPECT_THAT(lines, ElementsAre(std::pair(Text(u"VXM"), Gui::Rect{116, 10, 664, 13}),
                                 std::pair(Text(u"Diagnostic module"), Gui::Rect{116, 27, 664, 13}),
                                 std::pair(Text(u"Smith & Sons"), Gui::Rect{116, 44, 664, 13})));

  // Setting an empty image leaves the old picture standing, whereas a file or resource that cannot
  // be loaded removes it.
  area.SetDevicePicture({});
  area.SetCompanyLogo({});
  EXPECT_EQ(All(u"picture").size(), 2u);
  area.SetDevicePictureFromFile(u"missing.png");
  area.SetCompanyLogoFromResource(9999);
  EXPECT_THAT(All(u"picture"), IsEmpty());
  EXPECT_EQ(NameRect(), (Gui::Rect{20, 10, 960, 13}));
}

TEST_F(IdentificationArea, LinksOpenOnlyWhilePrivateDialogsAreEnabled) {
  std::vector<Text> opened;
  const DesktopStandIn desktop([&](const Text& address) { opened.push_back(address); });
  area.SetDevicePictureFromFile(kDeviceFile);
  area.SetCompanyLogoFromFile(kLogoFile);
  area.SetHomePageUrl(u"https://example.com/");
  // The device picture has no link yet, so of these two clicks only the one on the logo opens
  // something, the home page.
  Gui::User::Click(Picture(0));
  Gui::User::Click(Picture(1));
  area.SetDevicePictureLink(u"https://example.com/device");
  Gui::User::Click(Picture(0));
  Controller().SetPrivateDialogEnabled(false);
  Gui::User::Click(Picture(0));
  Gui::User::Click(Picture(1));
  EXPECT_THAT(opened, ElementsAre(u"https://example.com/", u"https://example.com/device"));
}

TEST_F(IdentificationArea, TheViewStaysWhileTheWidestLineFitsBesideIt) {
  auto owned = std::make_unique<PlainView>(Controller(), area.GetHwnd());
  // The area takes over the view, but the test still has to look at it. This reference holds until
  // the embedded view is set to null at the end.
  const PlainView& view = *owned;
  const Gui::Window viewWindow = view.GetHwnd();
  viewWindow.Resize({300, 10});
  area.SetEmbeddedView(std::move(owned));
  EXPECT_TRUE(view.IsActive());
  // The view keeps its width of 300 and gets the height of the area, 70 in place of 10.
  EXPECT_EQ(viewWindow.GetRect(), (Gui::Rect{694, 0, 300, 70}));
  dynamic_cast<CFrameArea&>(area).UpdateUI(100, u"5");
  EXPECT_THAT(view.notices, ElementsAre(u"5"));

  area.SetManufacturer(u"The widest of the three lines");
  // The widest line needs its text and 2 pixels more. With the view's 300 and 40 for the gaps this
  // is the smallest width at which the view stays; one pixel less hides it, and the lines take
  // over its room.
  const int needed = Gui::TextExtent(u"The widest of the three lines").width + 2;
  SetWidth(40 + 300 + needed);
  EXPECT_TRUE(viewWindow.IsVisible());
  EXPECT_EQ(NameRect().width, needed);
  SetWidth(40 + 300 + needed - 1);
  EXPECT_FALSE(viewWindow.IsVisible());
  EXPECT_EQ(NameRect().width, 300 + needed - 1);

  area.ShowEmbeddedView(false);
  // There is room enough again, but a view hidden by request must not come back with the width.
  SetWidth(1000);
  EXPECT_FALSE(viewWindow.IsVisible());
  area.SetEmbeddedView(nullptr);
  EXPECT_FALSE(viewWindow);
}

}  // namespace
