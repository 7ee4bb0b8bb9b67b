/*
 * Checks that the shared icon store hands out pictures of the right number and size, accepts added
 * icons, and keeps them until Release has been called as often as Initialize. The store is shared
 * by the whole process, so a test must balance these calls or its icons would still be there for
 * the next one.
 */
#include <gtest/gtest.h>

#include "platform/com/Apartment.h"
#include "platform/windows/Application.h"
#include "ui/framework/util/SharedIcons.h"

namespace {

class SharedIcons : public testing::Test {
  // Declared first, so it is set up before the application and torn down after it.
  const Apartment apartment_;
  const Gui::Application application_{Gui::Application::Screen::Offscreen};
};

TEST_F(SharedIcons, EveryIconThatIsAskedForHasAPictureUnderItsOwnNumber) {
  CSharedIcons::Initialize();
  for (const int id : {1,  2,  3,  4,  5,  6,  7,  8,  9,  11, 12,  13,  15,  16,  20,  29,  30,  31,  34,  35,
                       36, 38, 39, 40, 41, 42, 43, 44, 45, 46, 202, 203, 204, 205, 206, 207, 208, 209, 210, 436}) {
    const Gui::Image icon = CSharedIcons::GetIcon(id);
    const int size = id == Icons::kLargeHelp ? 32 : 16;
    EXPECT_EQ(icon.Number(), id);
    EXPECT_EQ(icon.GetSize(), (Gui::Size{size, size})) << id;
  }
  CSharedIcons::Release();
}

TEST_F(SharedIcons, AddedIconsTakeFreeIdsAndLastUntilTheLastUserGoes) {
  const Text file = u"deploy/Images/Device.png";
  CSharedIcons::Initialize();
  // 47 follows the highest number of the consecutive built-in icons, 46; a file that cannot be
  // loaded gives -1 and uses up no number.
  EXPECT_EQ(CSharedIcons::AddIconFromFile(file, 0), 47);
  EXPECT_EQ(CSharedIcons::AddIconFromFile(u"missing.png", 0), -1);
  const Gui::Image added = CSharedIcons::GetIcon(47);
  EXPECT_EQ(added.GetSize(), (Gui::Size{16, 16}));
  EXPECT_EQ(CSharedIcons::AddIcon(added, Icons::kInvalid), 0);
  EXPECT_EQ(CSharedIcons::GetIcon(Icons::kInvalid).Number(), Icons::kInvalid);

  // A second user comes and goes. The icons survive its Release and vanish with the next, which
  // matches the first Initialize.
  CSharedIcons::Initialize();
  CSharedIcons::Release();
  EXPECT_EQ(CSharedIcons::GetIcon(47), added);
  CSharedIcons::Release();
  EXPECT_FALSE(CSharedIcons::GetIcon(47));
  EXPECT_FALSE(CSharedIcons::GetIcon(Icons::kInvalid));
}

}  // namespace
