#include "tests/ui/ControlTest.h"
#include "ui/framework/util/DialogTemplate.h"

namespace {

using DialogTemplateTest = ControlTest;
using Kind = DialogItem::Kind;

TEST_F(DialogTemplateTest, ALabelGrowsIntoTheFreeRoomAndNoFurther) {
  const Gui::Panel dialog = Gui::Panel::Create(window, {0, 0, 400, 100});
  constexpr DialogItem kItems[] = {
      {Kind::GroupBox, 1, {10, 0, 200, 50}},
      {Kind::Label, 2, {60, 20, 10, 8}, u"Power 16"},
      {Kind::Edit, 3, {110, 17, 40, 14}},
      {Kind::Edit, 4, {72, 34, 40, 14}},
  };
  CreateDialogItems(dialog, kItems);
  const Gui::Label label(dialog.Child(2));
  const int left = Gui::FromDialogUnits(kItems[1].units).x;
  EXPECT_TRUE(label.Fits());
  EXPECT_EQ(label.GetRect().x, left);

  SetLabelText(label, u"Highest signal level of all");
  EXPECT_TRUE(label.Fits());
  EXPECT_LT(label.GetRect().x, left);
  EXPECT_LE(label.GetRect().Right(), dialog.Child(3).GetRect().x);

  SetLabelText(label, Text(80, u'W'));
  EXPECT_GT(label.GetRect().x, dialog.Child(1).GetRect().x);
  EXPECT_LE(label.GetRect().Right(), dialog.Child(3).GetRect().x);
}

}  // namespace
