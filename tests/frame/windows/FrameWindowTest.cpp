/*
 * Drives the frame's main window as a user would, on an offscreen display, and checks what it
 * shows, what the journal says and what is saved. Triggering an action or closing the window asks
 * for work that RunCommands then does, so the tests call Serve, or RunCommands alone where a
 * transfer has to be caught halfway. Message boxes wait for an answer inside such a call, and the
 * answer has to be arranged before it. The journal is gathered in one string that the tests
 * search.
 */
#include <gmock/gmock.h>

#include <QAction>
#include <QApplication>
#include <QLabel>
#include <QMainWindow>
#include <QMessageBox>
#include <QPushButton>
#include <QStatusBar>
#include <QTabBar>
#include <QTextBrowser>
#include <QTimer>
#include <filesystem>

#include "frame/windows/FrameWindow.h"
#include "frame/windows/SimulatedUser.h"
#include "frame/windows/UserSteps.h"
#include "interfaces/DtmInterfaces.h"
#include "platform/text/Format.h"
#include "platform/windows/Application.h"

namespace StandIn {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::Not;

struct Window : testing::Test {
  // The old project goes first, so that a test starts without saved data, and the journal hook is
  // set before the window exists, so that its first lines are caught.
  Window() {
    std::filesystem::remove(project);
    frame.projectFile = Text::FromUtf8(project);
    frame.journal->onLine = [this](const Text& line) { lines += line.ToUtf8() + "\n"; };
    window.emplace(frame);
    for (QWidget* const widget : QApplication::topLevelWidgets()) {
      if (!main) main = qobject_cast<QMainWindow*>(widget);
    }
    Serve();
  }
  // Lifts delays that a test has set, then takes the window away before the DTM it shows. A test
  // that has quit has no DTM left to stop. The hook captures this object and is removed before the
  // members go.
  ~Window() override {
    frame.BeHelpful();
    window.reset();
    if (frame.HasDtm()) frame.Stop();
    frame.journal->onLine = nullptr;
  }

  /// False when the frame has ended.
  bool Serve() {
    window->RunCommands();
    SettleWithWindows();
    return window->RunCommands();
  }
  QAction& Action(const QString& text) const {
    // Compares iconText, which Qt derives from the text without the mnemonic's ampersand. An
    // unknown name throws, so a typing error is not taken for a disabled action.
    for (QAction* const action : main->findChildren<QAction*>()) {
      if (action->iconText() == text) return *action;
    }
    throw std::logic_error("no action " + text.toStdString());
  }
  bool Choose(const QString& text) {
    Action(text).trigger();
    return Serve();
  }
  /// Presses that button of the next box that waits for one.
  void Answer(const QString& text) {
    auto* const user = new QTimer(main);
    QObject::connect(user, &QTimer::timeout, [=] {
      const auto* const box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
      if (!box) return;
      user->stop();
      for (QAbstractButton* const button : box->buttons()) {
        if (button->text().remove('&') == text) return button->click();
      }
      FAIL() << "no button " << text.toStdString();
    });
    user->start(1);
  }
  std::vector<std::string> Tabs() const {
    std::vector<std::string> texts;
    for (int i = 0; i < TabBar().count(); ++i) texts.push_back(TabBar().tabText(i).toStdString());
    return texts;
  }
  // Looks at direct children alone, so that tab bars inside the pages are not taken for this one.
  QTabBar& TabBar() const { return *main->centralWidget()->findChild<QTabBar*>({}, Qt::FindDirectChildrenOnly); }
  std::string Labels() const {
    std::string texts;
    for (const QLabel* const label : main->findChildren<QLabel*>()) {
      if (label->isVisible()) texts += label->text().toStdString() + "\n";
    }
    return texts;
  }

  // Members are built from here down and destroyed in reverse: the application has to exist before
  // the first widget and outlive the window, and the text has to be there for the journal's hook.
  const std::string project = testing::TempDir() + "window.project";
  const Apartment apartment;
  const Gui::Application application{Gui::Application::Screen::Offscreen};
  std::string lines;
  Frame frame;
  std::optional<FrameWindow> window;
  // Found among the top-level widgets, not owned; it is of no use once window has been reset.
  QMainWindow* main = nullptr;
};

TEST_F(Window, ServesADayOfWorkAndSavesAtItsEnd) {
  EXPECT_THAT(Tabs(), ElementsAre("Online parameters"));
  EXPECT_THAT(Labels(), HasSubstr("address 20: connected, online"));
  // The action is off while its tab is open, and comes back when the tab is closed further down.
  EXPECT_FALSE(Action("Online parameters").isEnabled());
  frame.Dtm<IParameterAccess>()->SetEngineeringValue(kOfflineApplication, 34816000, u"25", nullptr);
  Answer("Cancel");  // the edit is not applied
  // Forgets the lines of the start, so that the check below speaks of the download alone.
  lines.clear();
  Choose("Download to device");
  EXPECT_THAT(lines, AllOf(HasSubstr("UserDialog"), Not(HasSubstr("device < write"))));
  Choose("Upload from device");
  EXPECT_THAT(Labels(), HasSubstr("Upload is complete."));

  VARIANT_BOOL accepted = VARIANT_FALSE;
  frame.Dtm<IDTMBaseServices>()->SetItem(u"PrintRequest", 2, &accepted);
  Serve();
  EXPECT_THAT(main->findChild<QDialog*>()->findChild<QTextBrowser*>()->toPlainText().toStdString(),
              HasSubstr("Reactor 1"));

  // Emits the signal that a click on the tab's close button would send.
  TabBar().tabCloseRequested(0);
  Serve();
  EXPECT_THAT(Tabs(), ElementsAre());
  EXPECT_TRUE(Action("Online parameters").isEnabled());
  Choose("Disconnect");
  for (const char* text : {"Online parameters", "Observe", "Upload from device"})
    EXPECT_FALSE(Action(text).isEnabled());
  Choose("Connect");
  Choose("Online parameters");
  main->close();
  EXPECT_FALSE(Serve());
  EXPECT_THAT(lines, HasSubstr("Release -> 0x00000000 0"));
  EXPECT_TRUE(std::filesystem::exists(project));
}

TEST_F(Window, QuitsUnderATransferOnlyWhenTheUserInsists) {
  // Delays the answers to all requests, so that the upload is still under way when the window is
  // told to close.
  frame.communication->Treat(u"*", {.kind = Treatment::AnswerLate, .delay = 200});
  Action("Upload from device").trigger();
  // Serve would wait for the windows to settle; this leaves the transfer running.
  window->RunCommands();
  EXPECT_FALSE(Action("Disconnect").isEnabled());
  Answer("Stay");
  main->close();
  EXPECT_TRUE(window->RunCommands());
  // Staying must leave the transfer alone, so the DTM has not been asked to cancel.
  EXPECT_THAT(lines, Not(HasSubstr("CancelAction")));
  Answer("Cancel it and quit");
  main->close();
  EXPECT_FALSE(Serve());
  EXPECT_THAT(lines, AllOf(HasSubstr("CancelAction"), Not(HasSubstr("OnUploadFinished"))));
}

TEST_F(Window, CanTransferAgainAfterCancel) {
  frame.communication->Treat(u"*", {.kind = Treatment::AnswerLate, .delay = 100});
  Action("Upload from device").trigger();
  window->RunCommands();
  // The status bar holds the button that cancels the transfer.
  main->statusBar()->findChild<QPushButton*>()->click();
  Serve();
  EXPECT_THAT(Labels(), HasSubstr("Upload was cancelled."));
  // Takes the delay away, so that the second upload can show that the cancelled one left nothing
  // in its way.
  frame.BeHelpful();
  Choose("Upload from device");
  EXPECT_THAT(Labels(), HasSubstr("Upload is complete."));
}

TEST_F(Window, WhatWasTypedLastReachesASlowDeviceBeforeTheEnd) {
  // Fetches the control in front for each use, instead of keeping a pointer to it.
  const auto front = [&] { return SimulatedUser(static_cast<ControlHost*>(frame.host)->Front()); };
  front().SelectView(u"2232320");
  Serve();
  frame.communication->Treat(u"*", {.kind = Treatment::AnswerLate, .delay = 10});
  front().Type(u"17899520", u"25");
  Gui::Clock::Advance(10000);  // reads are ahead of it
  EXPECT_FALSE(Choose("Quit"));
  // 41C80000 is 25 as a 32-bit floating-point number, so the typed value went out before the
  // window ended.
  EXPECT_THAT(lines, HasSubstr("device < write 2818 41C80000"));
}

TEST_F(Window, StaysWhenItCannotSave) {
  // The folder does not exist, so the save at the end has to fail and raise the question.
  frame.projectFile = u"/no/such/folder/a.project";
  Choose("Upload from device");
  Answer("Stay");
  EXPECT_TRUE(Choose("Quit"));
  EXPECT_THAT(Labels(), HasSubstr("could not be saved"));
  Answer("Quit anyway");
  EXPECT_FALSE(Choose("Quit"));
}

TEST_F(Window, GathersErrorsInOneBox) {
  // Halving i gives twenty different texts, each sent twice in a row, from "Error 0." to "Error
  // 19.".
  for (int i = 0; i < 40; ++i) frame.display->OnErrorMessage(Format(u"Error %d.", i / 2));
  const auto boxes = main->findChildren<QMessageBox*>();
  ASSERT_EQ(boxes.size(), 1);
  EXPECT_EQ(boxes[0]->text().count("Error 19."), 1);
  // The box keeps five messages, the newest among them, and shows a repeated one once.
  EXPECT_EQ(boxes[0]->text().count("Error"), 5);
  boxes[0]->button(QMessageBox::Ok)->click();
  frame.display->OnErrorMessage(u"Another.");
  // After OK the same box is used again, without the messages already seen.
  EXPECT_EQ(boxes[0]->text(), "Another.");
}

}  // namespace
}  // namespace StandIn
