/*
 * Drives the offline limits dialog with simulated pastes, keys and notices, and checks the calls
 * that reach the DTM, the icons and the status level. The number 30.4 is set before the dialog is
 * shown, so that the dialog finds it on opening. Each test thus starts with segment 1 and one
 * valid limit.
 */
#include "tests/ui/DialogTest.h"
#include "ui/offline/SegmentLimitsDlg.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class OfflineLimitsDialog : public DialogTest {
 protected:
  // In decimal 34816000, the number in the recorded set calls.
  static constexpr std::uint32_t kLimit = 0x02134000;

  OfflineLimitsDialog() {
    SetNumber(kLimit, u" 30.4");
    auto dialog = std::make_unique<Offline::CSegmentLimitsDlg>(Site(kOfflineApplication));
    dialog->SetSegment(1);
    view = &ShowDialog(std::move(dialog));
  }

  IApplicationView* view;
};

TEST_F(OfflineLimitsDialog, APastedTextThatIsNoNumberIsInvalidAndNotSent) {
  Gui::User::Paste(Edit(kLimit).window, u"25 V");
  Gui::User::Key(window, u"Tab");
  EXPECT_THAT(TakeCalls(), IsEmpty());
  EXPECT_EQ(Icon(kLimit), 30);
  EXPECT_EQ(view->GetStatusLevel(), kLevelInvalid);

  // Activating the view again drops the invalid text and brings back the stored 30.4.
  Controller().ActivateView(1);
  EXPECT_EQ(Edit(kLimit).text, u"30.4");
  EXPECT_EQ(view->GetStatusLevel(), kLevelNormal);
}

TEST_F(OfflineLimitsDialog, ARefusedTextIsInvalidUntilItIsChanged) {
  dtm->refusal = u"Not now.";
  Enter(kLimit, u"25");
  Gui::User::Key(window, u"Tab");
  EXPECT_EQ(Field(u"icon", kLimit).tip, u"Not now.");
  EXPECT_EQ(view->GetStatusLevel(), kLevelInvalid);

  // The DTM may have kept the refused number, so the old one has to be sent again.
  dtm->refusal = {};
  Enter(kLimit, u"30.4");
  EXPECT_THAT(TakeCalls(), ElementsAre(u"set 34816000 25", u"set 34816000 30.4"));
  EXPECT_EQ(view->GetStatusLevel(), kLevelNormal);
}

TEST_F(OfflineLimitsDialog, ReadsItsValuesAgainAfterItsViewIsGone) {
  SetNumber(kLimit, u" 25.0", u"modified='1'");
  Controller().CloseView(1);
  Gui::Application::ProcessEvents();
  // No view is left to update, so the dialog has to read afresh; modified='1' then gives
  // kLevelModified.
  Notify(Offline::kStoredValuesChanged);
  EXPECT_EQ(Controller().FindCustomDialog(7)->GetStatusLevel(), kLevelModified);
}

}  // namespace
