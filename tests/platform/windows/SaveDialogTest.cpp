/*
 * Runs a save dialog against a scripted user and checks the path it returns and the questions it
 * asks. Run blocks in the dialog's modal loop, so a timer plays the user from inside that loop:
 * each tick hands the next step to the dialog that is modal at that moment.
 */
#include <gmock/gmock.h>

#include <QAbstractButton>
#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QMessageBox>
#include <QTimer>
#include <deque>
#include <fstream>

#include "platform/com/Apartment.h"
#include "platform/windows/Application.h"
#include "platform/windows/Containers.h"
#include "platform/windows/SaveDialog.h"

namespace {

using ::testing::ElementsAre;

struct Saving : testing::Test {
  /// The user takes the steps one by one: a name or "Cancel" in the dialog, "Yes" or "No" at a question.
  std::string Run(std::deque<QString> steps) {
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, [&] {
      auto* const open = qobject_cast<QDialog*>(QApplication::activeModalWidget());
      // A step is taken off only once a modal dialog is there to receive it, so ticks between two
      // dialogs lose nothing.
      if (!open || steps.empty()) return;
      const QString step = steps.front();
      steps.pop_front();
      if (step == "Cancel") return open->reject();
      if (step == "the owner goes") return owner.Destroy();
      if (auto* const box = qobject_cast<QMessageBox*>(open)) {
        questions.push_back(box->text().toStdString());
        return box->button(step == "Yes" ? QMessageBox::Yes : QMessageBox::No)->click();
      }
      QApplication::setActiveWindow(open);
      qobject_cast<QLineEdit*>(open->focusWidget())->setText(step);
      open->accept();
    });
    user.start(1);
    return Gui::SaveDialog{Text::FromUtf8(folder), u"Data.csv", u"Values (*.csv)", u"csv"}.Run(owner).ToUtf8();
  }

  const std::string folder = testing::TempDir();
  const Apartment apartment;
  const Gui::Application application{Gui::Application::Screen::Offscreen};
  const Gui::Window top = Gui::Panel::CreateTopLevel(u"Test", {200, 200});
  const Gui::Window owner = Gui::Panel::Create(top);
  std::vector<std::string> questions;
};

TEST_F(Saving, AsksBeforeItReplacesOrCreatesAndComesBackAfterNo) {
  std::ofstream(folder + "old.csv") << "samples";
  // "old" becomes old.csv, which exists; "No" leads back to the dialog, where "new" becomes
  // new.csv, and "Yes" ends the run with that path.
  EXPECT_EQ(Run({"old", "No", "new", "Yes"}), folder + "new.csv");
  EXPECT_THAT(questions, ElementsAre("old.csv already exists.\nDo you want to replace it?",
                                     "new.csv does not exist.\nDo you want to create it?"));
}

TEST_F(Saving, GivesNoNameWhenCancelledOrLeftWithoutItsOwner) {
  EXPECT_EQ(Run({"new", "No", "Cancel"}), "");
  // The owner goes while the question about new.csv is open. Keep this run last, because the
  // fixture's owner window is gone afterwards.
  EXPECT_EQ(Run({"new", "the owner goes"}), "");
}

}  // namespace
