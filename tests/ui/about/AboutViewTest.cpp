/*
 * Shows the about view with a page of five kinds of links and records which addresses reach the
 * desktop. The page is written to the temporary folder and named in the DTM's items before the
 * control starts and the view is registered. FollowAllLinks then walks the page by keyboard, and
 * the tests compare what was opened.
 */
#include <filesystem>
#include <fstream>

#include "platform/desktop/Desktop.h"
#include "platform/windows/Browser.h"
#include "tests/ui/ControlTest.h"
#include "ui/about/AboutView.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class AboutViewTest : public ControlTest {
 protected:
  AboutViewTest() {
    // The unnamed streams close at the end of their statements, so both files are complete on disk
    // before the view is made.
    std::ofstream(folder / "Other.html") << "other";
    std::ofstream(folder / "About.html")
        << "<a href='Other.html'>a</a> <a href='#top'>b</a> <a href='ssh://host'>c</a> "
           "<a href='file://host/x'>d</a> <a href='https://maker.example/x'>e</a>";
    dtm->items[u"ABOUT_VIEW_URL"] = page;
    Start();
    Controller().RegisterView(1, std::make_unique<About::CAboutView>(Controller(), 1, dtm, u"id"));
    Controller().ActivateView(1);
  }

  // Takes one Tab and one Return for each of the five links. The sixth Tab must land on button
  // 203, which proves that the walk passed every link and left the page.
  void FollowAllLinks() {
    Find(u"page").window.SetFocus();
    for (int link = 0; link < 5; ++link) {
      Gui::User::Key(top, u"Tab");
      Gui::User::Key(top, u"Return");
    }
    Gui::User::Key(top, u"Tab");
    EXPECT_TRUE(Find(u"button", u"203").focus);
    Gui::User::Click(Find(u"label", u"202").window);
  }

  const std::filesystem::path folder = std::filesystem::temp_directory_path();
  const Text page = Text::FromUtf8((folder / "About.html").string());
  std::vector<Text> opened;
  const DesktopStandIn desktop{[this](const Text& address) { opened.push_back(address); }};
};

TEST_F(AboutViewTest, StaysOnItsPageAndOpensOnlyTheWebAndOnlyWithPrivateDialogs) {
  FollowAllLinks();
  EXPECT_THAT(std::exchange(opened, {}), ElementsAre(u"https://maker.example/x", u"https://www.bremo.example"));
  // The text is still that of the first page, so the link to the other file did not lead away from
  // it.
  EXPECT_EQ(Find(u"page").text, u"a b c d e");

  control->UpdateUI(1, u"<DTMInfo isPrivateDialogEnabled='0'/>");
  // This notice does not mention private dialogs, and the earlier ban must outlast it.
  control->UpdateUI(1, u"<DTMInfo state='Online'/>");
  EXPECT_TRUE(Find(u"label", u"202").disabled);
  FollowAllLinks();
  EXPECT_THAT(opened, IsEmpty());
}

TEST_F(AboutViewTest, FollowsLanguageAndSize) {
  dtm->texts[u"BUTTON_LABEL_CLOSE"] = u"Fermer";
  control->UpdateUI(1, u"<DTMInfo languageChanged='1'/>");
  EXPECT_EQ(Find(u"button", u"203").text, u"Fermer");

  Controller().FindView(1)->GetHwnd().Resize({400, 300});
  EXPECT_EQ(Find(u"page").window.GetRect(), (Gui::Rect{0, 0, 400, 250}));
  // The button keeps 10 pixels to the right edge: 400 - 100 - 10 = 290.
  EXPECT_EQ(Find(u"button", u"203").window.GetRect(), (Gui::Rect{290, 260, 100, 28}));
  EXPECT_THAT(All(u"label", u"202"), IsEmpty()) << "it would lie under the button";
}

}  // namespace
