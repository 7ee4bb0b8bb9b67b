/*
 * Draws pictures over a red window, saves a screenshot and compares single pixels, which covers
 * loading, scaling, fading and removing a background. A missing file gives an empty image, and a
 * missing folder makes the screenshot fail.
 */
#include <QImage>
#include <QTemporaryDir>
#include <fstream>

#include "tests/platform/windows/WindowsTest.h"

namespace Gui {
namespace {

using PaintingTest = WindowsTest;

TEST_F(PaintingTest, PicturesAreDrawnOverTheBackground) {
  const QTemporaryDir folder;
  const auto path = [&](const char* name) { return Text(folder.filePath(name).toStdU16String()); };
  std::ofstream(path("icon.svg").ToUtf8())
      << "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='4'><rect width='2' height='4' fill='blue'/></svg>";
  QImage logo(4, 4, QImage::Format_RGB32);
  logo.fill(Qt::magenta);
  logo.setPixelColor(2, 2, Qt::green);
  ASSERT_TRUE(logo.save(folder.filePath("logo.png")));
  EXPECT_FALSE(Image::Load(path("missing.png")));

  top.SetBackground(Rgb(255, 0, 0));
  // Scaled from 4 to 16 pixels, the blue half covers columns 0 to 7, and red shows through from
  // column 8.
  Picture::Create(top, {}, Image::Load(path("icon.svg"), 34).Scaled({16, 16}));
  Picture::Create(top, {20, 0, 0, 0}, Image::Load(path("logo.png")).WithoutBackground());
  Picture::Create(top, {30, 0, 0, 0}, Image::Load(path("icon.svg"), 36).Faded().Scaled({8, 8}));
  // Naming green removes that colour instead of the magenta around it, so the window's red appears
  // at (42, 2).
  Picture::Create(top, {40, 0, 0, 0}, Image::Load(path("logo.png")).WithoutBackground(Rgb(0, 255, 0)));
  EXPECT_THAT(Lines(), ElementsAre("icon - {} icon=34", "picture - {}", "icon - {} icon=36", "picture - {}"));

  EXPECT_FALSE(SaveScreenshot(top, path("missing/shot.png")));
  ASSERT_TRUE(SaveScreenshot(top, path("shot.png")));
  const QImage shot(folder.filePath("shot.png"));
  const std::pair<QPoint, QColor> expected[] = {
      {{7, 15}, Qt::blue}, {{8, 15}, Qt::red}, {{21, 1}, Qt::red}, {{22, 2}, Qt::green}, {{42, 2}, Qt::red}};
  for (const auto& [place, color] : expected) EXPECT_EQ(shot.pixel(place), color.rgb()) << place.x();
  const QColor faded = shot.pixelColor(31, 1);
  EXPECT_EQ(faded.green(), faded.blue());
  // Grey g at half opacity over red gives (g + 255) / 2 for red and g / 2 for the others, about
  // 128 apart whatever g is.
  EXPECT_NEAR(faded.red() - faded.blue(), 128, 2);
}

}  // namespace
}  // namespace Gui
