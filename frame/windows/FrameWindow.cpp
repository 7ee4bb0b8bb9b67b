/*
 * Runs the frame's main window from a queue of commands. Menu entries, tabs and the closing of the
 * window put commands into commands_, and Later ends the message loop so that Run comes back to
 * RunCommands, which works them off one after another. Callbacks of the frame change the display
 * directly, or queue a command where the DTM has to be called again. transfer_ marks a running
 * upload or download, and holds back saving, disconnecting and a second transfer. It ends when
 * Quit has stopped the frame and HasDtm turns false.
 */
#include "frame/windows/FrameWindow.h"

#include <QCloseEvent>
#include <QLabel>
#include <QMainWindow>
#include <QMenuBar>
#include <QProgressBar>
#include <QPushButton>
#include <QScreen>
#include <QStatusBar>
#include <QTabBar>
#include <QTime>
#include <QToolBar>
#include <QVBoxLayout>
#include <deque>

#include "frame/Diagnosis.h"
#include "frame/Overview.h"
#include "frame/windows/Boxes.h"
#include "frame/windows/ControlHost.h"
#include "platform/desktop/Desktop.h"
#include "platform/text/Paths.h"
#include "platform/windows/QtBridge.h"
#include "platform/xml/Xml.h"

namespace StandIn {

namespace {

// The request and its cancellation must name the same id.
constexpr char16_t kTransferId[] = u"transfer";
constexpr int kMeasureTimer = 1;
constexpr std::uint32_t kMeasureInterval = 1000;
/// How long the DTM may take for the work that it has begun, before the frame goes on all the same.
constexpr std::uint32_t kGraceTime = 3000;

/// As the tabs inside the controls. The one in front is white, and runs into its control.
constexpr char kTabLook[] = R"(
  QTabBar { border-bottom: 1px solid palette(mid); }
  QTabBar::tab { height: 24px; padding: 0 6px 0 12px; border: 1px solid transparent; border-top-width: 2px;
                 border-bottom: none; }
  QTabBar::tab:selected { color: palette(link); background: palette(base); border-color: palette(mid);
                          border-top-color: palette(link); })";

// What differs between upload and download: the word for the user, the method's name for
// Frame::Call, and the method itself. transfer_ points to one of the two constants below, so the
// pointer stays good for as long as the program runs.
struct Transfer {
  const char* word;
  const char16_t* method;
  HRESULT (IDtmOnlineParameter::*request)(const Text&, const Text&, VARIANT_BOOL*);
};
constexpr Transfer kUpload{"Upload", u"UploadRequest", &IDtmOnlineParameter::UploadRequest};
constexpr Transfer kDownload{"Download", u"DownloadRequest", &IDtmOnlineParameter::DownloadRequest};

}  // namespace

// The main window and the frame's display in one object. As the display it is called from inside
// the DTM's work, so what it does there is kept short or put off with Later.
class FrameWindow::Shell final : public QMainWindow, IUserDisplay {
 public:
  explicit Shell(Frame& frame);
  // Runs before the members are destroyed, so the frame no longer finds a display while host_
  // closes its controls.
  ~Shell() override { frame_.display = nullptr; }

  bool RunCommands();

 private:
  using Command = std::function<void()>;

  void BuildMenus();
  void BuildDesk();
  void BuildStatusBar();
  /// With room for a control at its full size, or on a smaller screen with all the room there is.
  void ShowOnScreen();
  QAction* NewAction(const QString& text, const QString& help, const Command& command);

  // Queues a command for RunCommands, where errors are caught and shown. It does not run before
  // the caller returns to the message loop or to RunCommands.
  void Later(Command command);
  /// The same for what the user does: he leaves the field that he was typing in.
  void ForUser(Command command);
  void closeEvent(QCloseEvent* event) override;

  void Connect();
  void Disconnect();
  void StartTransfer(const Transfer& transfer);
  void CancelTransfer();
  void Invoke(const Function& function);
  void OpenDocument(const Function& function);
  void Print(const Text& functionCall);
  void Quit();

  void ShowState();
  void ShowFunctions();
  void ShowTabs();
  void Report(const QString& news) { news_->setText(QTime::currentTime().toString("HH:mm:ss") + "  " + news); }

  // Answered on the spot, as the caller needs the button as its result; the box runs its own event
  // loop meanwhile.
  Text Ask(const Text& userMessage) override { return boxes_.Ask(userMessage); }
  void OnErrorMessage(const Text& message) override { boxes_.Tell(message); }
  void OnProgress(const Text& title, int percent, bool show) override;
  void OnTransferFinished(bool success) override;
  void OnFunctionsChanged() override;
  void OnOnlineStateChanged(bool isOnline) override;
  void OnPrint(const Text& functionCall) override {
    // Put off, because Print calls the DTM again, and this may be called in the middle of its
    // work. The text is copied for the later run.
    Later([=, this] { Print(functionCall); });
  }
  void OnSaved(bool success) override;

  Frame& frame_;
  // Worked off from the front, in the order of asking.
  std::deque<Command> commands_;
  const Transfer* transfer_ = nullptr;  ///< that is running
  // The second one is true from the first word of a change until ShowFunctions begins, so a burst
  // of changes queues one refresh.
  bool isOnline_ = false, areFunctionsStale_ = false;

  // They belong to the window.
  QAction *connect_, *disconnect_, *upload_, *download_, *save_;
  QMenu* functionMenu_;
  QToolBar* functionBar_;
  QTabBar* const tabs_ = new QTabBar;
  QLabel* const desk_ = new QLabel;
  QLabel *const news_ = new QLabel, *const progressTitle_ = new QLabel, *const connection_ = new QLabel;
  QProgressBar* const progress_ = new QProgressBar;
  QPushButton* const cancel_ = new QPushButton("Cancel");

  Boxes boxes_{*this};
  LivingPlant plant_;
  // The native window inside desk_ on which the controls lie. It needs desk_ above it and is
  // needed by host_ below, so the order of these members matters.
  const Gui::Owned<Gui::Window> panel_ = Gui::PanelIn(desk_);
  // The last member, and so the first to be destroyed: its controls close while the panel and the
  // boxes still exist.
  ControlHost host_;
};

// --------------------------------------------------------------------------------------------------------- its making

FrameWindow::Shell::Shell(Frame& frame)
    : frame_(frame), plant_(frame.communication->device.blocks), host_(frame, panel_) {
  setWindowTitle(QString::fromStdString(NativePath(frame.projectFile).filename().string()) + " - VXM stand-in frame");
  BuildMenus();
  BuildDesk();
  BuildStatusBar();
  Report(OpenProject(frame) ? "Opened " + AsString(frame.projectFile) + "." : "New project.");
  // From here on callbacks reach the window. The labels, the progress bar and the menus that they
  // change have been built by now.
  frame_.display = this;
  host_.onChanged = [this] { ShowTabs(); };
  // Measures once a second. With an empty queue it also adds a command that does nothing, since
  // RunCommands clears the journal at its end; a command that waits already will bring that about.
  panel_.SetTimer(kMeasureTimer, kMeasureInterval, [this] {
    plant_.Measure();
    if (commands_.empty()) Later([] {});  // lets the journal be cleared
  });
  OnFunctionsChanged();
  ShowTabs();
  ShowState();
  ShowOnScreen();
  // Queued, not run here: in RunCommands an error becomes a box, while here it would leave the
  // constructor. The refresh of the functions was queued before it, so the menu is filled first.
  Later([this] {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    frame_.Call(u"PrivateDialogEnabled", &IDtm::PrivateDialogEnabled, VARIANT_TRUE, &accepted);
    Connect();
    if (!host_.Show(u"online")) boxes_.Tell(u"The online control does not start.");
  });
}

// The action belongs to the window and keeps its own copy of the command. By way of ForUser, a
// value that is still being typed counts before the command runs.
QAction* FrameWindow::Shell::NewAction(const QString& text, const QString& help, const Command& command) {
  auto* const action = new QAction(text, this);
  action->setToolTip(help);
  connect(action, &QAction::triggered, this, [=, this] { ForUser(command); });
  return action;
}

void FrameWindow::Shell::BuildMenus() {
  save_ = NewAction("&Save", "Saves the project's data in its file.", [this] { frame_.Save(frame_.projectFile); });
  save_->setShortcut(QKeySequence::Save);
  QAction* const quit = NewAction("&Quit", {}, [this] { Quit(); });
  quit->setShortcut(Qt::CTRL | Qt::Key_Q);
  connect_ = NewAction("&Connect", "Gives the DTM its way to the device.", [this] { Connect(); });
  disconnect_ = NewAction("&Disconnect", "Takes that way back.", [this] { Disconnect(); });
  upload_ = NewAction("&Upload from device", "Replaces the project's values by those of the device.",
                      [this] { StartTransfer(kUpload); });
  download_ = NewAction("Down&load to device", "Writes the project's values into the device.",
                        [this] { StartTransfer(kDownload); });

  menuBar()->addMenu("&Project")->addActions({save_, quit});
  QMenu* const device = menuBar()->addMenu("&Device");
  device->addActions({connect_, disconnect_});
  device->addSeparator();
  device->addActions({upload_, download_});
  functionMenu_ = menuBar()->addMenu("&Functions");

  QToolBar* const bar = addToolBar("Frame");
  for (const QList<QAction*>& group : {QList{save_}, QList{connect_, disconnect_}, QList{upload_, download_}}) {
    bar->addActions(group);
    bar->addSeparator();
  }
  functionBar_ = addToolBar("Functions");
  for (QToolBar* const fixed : {bar, functionBar_}) {
    fixed->setMovable(false);
    fixed->setStyleSheet("QToolButton { padding: 2px 6px; }");
    // Without this entry the user cannot hide the bar from the window's context menu.
    fixed->toggleViewAction()->setVisible(false);
  }
}

void FrameWindow::Shell::BuildDesk() {
  tabs_->setTabsClosable(true);
  tabs_->setExpanding(false);
  // A click on a tab must not take the focus from the control; Show remembers the focus and leaves
  // the field itself. That is also why the tabs use Later and not ForUser.
  tabs_->setFocusPolicy(Qt::NoFocus);
  tabs_->setDrawBase(false);
  tabs_->setStyleSheet(kTabLook);
  // Reads the name at the time of the click. An index could mean another tab by the time the
  // command runs.
  const auto nameAt = [this](int index) { return Text(tabs_->tabData(index).toString().toStdU16String()); };
  connect(tabs_, &QTabBar::currentChanged, this, [=, this](int index) {
    Later([this, name = nameAt(index)] {
      // The control may have closed since the click, and Show would then open it anew.
      if (host_.IsOpen(name)) host_.Show(name);
    });
  });
  connect(tabs_, &QTabBar::tabCloseRequested, this, [=, this](int index) {
    Later([this, name = nameAt(index)] {
      if (host_.IsOpen(name) && host_.Show(name)) host_.Dismiss(name);  // he sees what he may be asked about
    });
  });
  desk_->setAlignment(Qt::AlignCenter);
  desk_->setMinimumSize(640, 400);
  auto* const center = new QWidget;
  auto* const layout = new QVBoxLayout(center);
  layout->setContentsMargins(0, 4, 0, 0);
  layout->setSpacing(0);
  layout->addWidget(tabs_);
  layout->addWidget(desk_, 1);
  setCentralWidget(center);
}

void FrameWindow::Shell::ShowOnScreen() {
  constexpr int kBarsHeight = 96;
  constexpr QSize kDecoration(16, 48);  // what a window manager may put around it
  const QSize wanted(ControlHost::kSize.width, ControlHost::kSize.height + kBarsHeight);
  // The wanted size is 1280 x 896. With 1920 x 1040 available, 1904 x 992 remain and it fits. With
  // 1366 x 728, the height is cut to 680, the sizes differ and the window is maximized.
  resize(wanted.boundedTo(screen()->availableSize() - kDecoration));
  size() == wanted ? show() : showMaximized();
  activateWindow();
}

void FrameWindow::Shell::BuildStatusBar() {
  for (QLabel* const label : {news_, progressTitle_, connection_}) {
    // Titles come from the DTM, and must not be read as markup.
    label->setTextFormat(Qt::PlainText);
    label->setContentsMargins(6, 0, 6, 0);
  }
  // A long message is cut off instead of making the window wider.
  news_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
  progress_->setFixedSize(220, 18);
  cancel_->setFocusPolicy(Qt::NoFocus);
  connect(cancel_, &QPushButton::clicked, this, [this] { ForUser([this] { CancelTransfer(); }); });
  statusBar()->addWidget(news_, 1);
  for (QWidget* const part : std::initializer_list<QWidget*>{progressTitle_, progress_, cancel_, connection_}) {
    statusBar()->addPermanentWidget(part);
  }
  statusBar()->setFixedHeight(statusBar()->sizeHint().height());  // the control stays put when the button comes
  OnProgress({}, 0, false);
}

// ------------------------------------------------------------------------------------------------------- the commands

void FrameWindow::Shell::Later(Command command) {
  commands_.push_back(std::move(command));
  // Ends the running message loop, so that Run gets to RunCommands. Without it the command would
  // wait for some other reason to leave the loop.
  PostQuit();
}

// With Save, for example, the typed value is taken over first and then saved. All of it runs as
// one command, so nothing queued can come between.
void FrameWindow::Shell::ForUser(Command command) {
  Later([this, command = std::move(command)] {
    const Gui::Window focus = host_.Front().FocusedWindow();
    host_.LeaveField();
    command();
    // Gives the focus back if its field is still visible and the command has not put the focus
    // elsewhere in the control in front.
    if (focus.IsVisible() && !host_.Front().FocusedWindow()) focus.SetFocus();
  });
}

void FrameWindow::Shell::closeEvent(QCloseEvent* event) {
  // Qt must not close the window: Quit may still be refused, and the window goes when Run has
  // returned.
  event->ignore();
  ForUser([this] { Quit(); });
}

// Works until the queue is empty, including what the commands add meanwhile. The DTM is looked for
// before each one, so after a successful Quit the rest is dropped. False tells Run to end.
bool FrameWindow::Shell::RunCommands() {
  while (!commands_.empty() && frame_.HasDtm()) {
    // Taken out before it runs, as it may add to the queue, and one that fails must not come up
    // again.
    const Command command = std::move(commands_.front());
    commands_.pop_front();
    // An error ends this command alone; it is shown, and the next one follows.
    try {
      command();
    } catch (const RunError& error) {
      boxes_.Tell(Text::FromUtf8(error.what()));
    } catch (const ComError& error) {
      boxes_.Tell(error.ErrorMessage());
    }
    ShowState();
  }
  frame_.journal->Clear();  // nobody waits for a line now, and nobody reads them
  return frame_.HasDtm();
}

// Harmless when connected already. Whether it worked is judged by the state afterwards, not by a
// result of GoOnline.
void FrameWindow::Shell::Connect() {
  if (frame_.HasCommunication()) return;
  frame_.GoOnline();
  if (!frame_.HasCommunication()) boxes_.Tell(u"The DTM does not take the connection.");
}

void FrameWindow::Shell::Disconnect() {
  // A running transfer needs the connection, so it has to end or be cancelled first.
  if (!frame_.HasCommunication() || transfer_) return;
  WaitUntilSettled(kGraceTime);  // a value that was committed just now is still on its way
  frame_.GoOffline();
  if (frame_.HasCommunication()) boxes_.Tell(u"The DTM is busy with the device and stays connected. Try again later.");
}

void FrameWindow::Shell::StartTransfer(const Transfer& transfer) {
  if (transfer_) return;
  transfer_ = &transfer;  // its end may be told before the request returns
  Report(QString(transfer.word) + " is running.");
  VARIANT_BOOL accepted = VARIANT_FALSE;
  frame_.Call(transfer.method, transfer.request, kTransferId, {}, &accepted);
  // Accepted means begun, not done: transfer_ stays set until OnTransferFinished or CancelTransfer
  // clears it.
  if (accepted == VARIANT_TRUE) return;
  transfer_ = nullptr;
  Report(QString(transfer.word) + " did not start.");
}

void FrameWindow::Shell::CancelTransfer() {
  if (!transfer_) return;
  // Kept, because transfer_ may be null after the wait.
  const QString word = transfer_->word;
  VARIANT_BOOL accepted = VARIANT_FALSE;
  frame_.Call(u"CancelAction", &IDtmOnlineParameter::CancelAction, kTransferId, &accepted);
  // The transfer goes on and transfer_ stays set, which Quit takes as a reason to stay.
  if (accepted != VARIANT_TRUE) return Report(word + " cannot be cancelled now.");
  // A cancelled transfer tells nobody of its end; one that was as good as done still does.
  WaitUntilSettled(kGraceTime);
  // If the end was told during the wait, OnTransferFinished has reported it and cleared transfer_,
  // and no second report follows.
  if (std::exchange(transfer_, nullptr)) Report(word + " was cancelled.");
}

// A function goes one of three ways: a path opens a document, a control is shown by the host, and
// anything else is left to the DTM itself.
void FrameWindow::Shell::Invoke(const Function& function) {
  if (!function.path.empty()) return OpenDocument(function);
  bool isDone = false;
  if (function.hasControl) {
    isDone = host_.Show(function.name);
  } else {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    frame_.Call(u"InvokeFunctionRequest", &IDtm::InvokeFunctionRequest, function.name, function.CallDocument(),
                &accepted);
    isDone = accepted == VARIANT_TRUE;
  }
  if (!isDone) boxes_.Tell(u"\"" + function.label + u"\" cannot be opened.");
}

void FrameWindow::Shell::OpenDocument(const Function& function) {
  const OpenResult result = OpenWithDesktop(function.path);
  if (result == OpenResult::Opened) return;
  const Text why =
      result == OpenResult::FileNotFound ? u"is not installed. It is looked for here" : u"cannot be opened";
  boxes_.Tell(u"\"" + function.label + u"\" " + why + u":\n" + function.path);
}

// The DTM's answer is XML. One that cannot be parsed, such as an empty one, ends in the handler
// below as a message and not as a failed command.
void FrameWindow::Shell::Print(const Text& functionCall) try {
  Text documentation;
  frame_.Call(u"GetDocumentation", &IDtmDocumentation::GetDocumentation, functionCall, &documentation);
  boxes_.Show(Printout(documentation));
} catch (const XmlParseError&) {
  boxes_.Tell(u"The DTM has no printout to give just now.");
}

// Goes from what can be refused to what cannot be undone: transfer, controls, saving, connection,
// and the end of the DTM. Each return before Stop leaves the frame running, but controls that were
// closed by then stay closed.
void FrameWindow::Shell::Quit() {
  if (transfer_) {
    if (!boxes_.Confirm(QString(transfer_->word) + " is still running.", "Cancel it and quit")) return;
    CancelTransfer();
    // Still set when the DTM did not accept the cancellation.
    if (transfer_) return;
  }
  if (!host_.CloseAll()) return;
  // Asked after the controls have closed, since leaving a field may change the data. S_OK means
  // changed and S_FALSE unchanged, so a test for mere success would take both for changed.
  const bool isDirty = frame_.Call(u"IsDirty", &IPersistStreamInit::IsDirty) == S_OK;
  const bool isSaved = !isDirty || Succeeded(frame_.Save(frame_.projectFile));
  if (!isSaved && !boxes_.Confirm("The project is not saved. Its changes will be lost.", "Quit anyway")) return;
  // Counted just before the disconnection, so that errors which the user has seen earlier do not
  // hold up the end.
  const int errorsBefore = boxes_.ErrorCount();
  Disconnect();
  // Disconnect has told the user why, so nothing is added here.
  if (frame_.HasCommunication()) return;
  frame_.Stop();
  // The last words, such as of a value that was not written, must not go with the window.
  if (isSaved && boxes_.ErrorCount() != errorsBefore) boxes_.WaitUntilErrorsAreRead();
}

// ------------------------------------------------------------------------------------------------------ what it shows

void FrameWindow::Shell::ShowState() {
  const bool isConnected = frame_.HasCommunication();
  connect_->setEnabled(!isConnected);
  for (QAction* const action : {disconnect_, upload_, download_}) action->setEnabled(isConnected && !transfer_);
  save_->setEnabled(!transfer_);
  cancel_->setVisible(transfer_);
  // isOnline_ counts only with a connection; a value left over from an earlier one is not shown.
  const char* const state = !isConnected ? "disconnected" : isOnline_ ? "connected, online" : "connected";
  connection_->setText(QString("Simulated device at address %1: %2").arg(kNodeAddress).arg(state));
}

void FrameWindow::Shell::ShowFunctions() {
  // Cleared before the functions are read, so a change that is told during the reading queues
  // another refresh.
  areFunctionsStale_ = false;
  // The actions stay while their entries do: a menu may be open, or a button half pressed.
  QList<QAction*> gone = functionMenu_->actions();
  for (const Function& function : ReadFunctions(frame_)) {
    const QString name = AsString(function.name);
    QAction* action = findChild<QAction*>(name);
    // Does two things: it tells whether the menu has this action already, and strikes it from the
    // list. What is left in the end has no function any more. For an unknown name the action is
    // null, which is not in the list.
    if (!gone.removeOne(action)) {
      action = NewAction({}, AsString(function.help), [=, this] { Invoke(function); });
      action->setObjectName(name);
      functionMenu_->addAction(action);
      functionBar_->addAction(action);
    }
    // Qt takes a single "&" as the mark of a shortcut key, and shows a doubled one as it is.
    action->setText(AsString(function.label).replace("&", "&&"));
    action->setEnabled(function.isEnabled);
    action->setVisible(!function.isHidden);
  }
  // A deleted action leaves the menu and the tool bar by itself.
  qDeleteAll(gone);
}

void FrameWindow::Shell::ShowTabs() {
  // Removing or choosing a tab here would otherwise emit currentChanged, and queue a Show that
  // nobody asked for.
  const QSignalBlocker silent(tabs_);
  const std::vector<Function> open = host_.OpenFunctions();
  // From the end, so a removal does not shift the tabs that are still to be checked.
  for (int index = tabs_->count() - 1; index >= 0; --index) {
    if (!host_.IsOpen(tabs_->tabData(index).toString().toStdU16String())) tabs_->removeTab(index);
  }
  for (int index = 0; const Function& function : open) {
    // Tabs and controls are both added at the end, so after the removals their order agrees. With
    // two tabs and three open controls, indexes 0 and 1 match, and index 2 equals the count and
    // adds a tab.
    if (index == tabs_->count()) tabs_->setTabData(tabs_->addTab(AsString(function.label)), AsString(function.name));
    if (function.name == host_.FrontName()) tabs_->setCurrentIndex(index);
    ++index;
  }
  desk_->setText(open.empty() ? "Choose a function above to open it." : "");
}

void FrameWindow::Shell::OnProgress(const Text& title, int percent, bool show) {
  progressTitle_->setText(AsString(title));
  progress_->setValue(percent);
  progressTitle_->setVisible(show);
  progress_->setVisible(show);
}

void FrameWindow::Shell::OnTransferFinished(bool success) {
  // Nothing to report if the frame did not start a transfer, or if its cancellation was reported
  // before.
  if (!transfer_) return;
  const QString word = std::exchange(transfer_, nullptr)->word;
  Report(word + (success ? " is complete." : " did not complete."));
  // Needed here, as this may come from the message loop, with no command whose end would refresh
  // the buttons.
  ShowState();
}

void FrameWindow::Shell::OnFunctionsChanged() {
  // Put off, because reading the functions calls the DTM, which may be in the middle of telling
  // the change.
  if (!std::exchange(areFunctionsStale_, true)) Later([this] { ShowFunctions(); });
}

void FrameWindow::Shell::OnOnlineStateChanged(bool isOnline) {
  isOnline_ = isOnline;
  ShowState();
}

void FrameWindow::Shell::OnSaved(bool success) {
  Report(success ? "Saved in " + AsString(frame_.projectFile) + "." : "Not saved.");
  // The status bar is soon overwritten by other news, so a failure also gets a box that stays.
  if (!success) boxes_.Tell(u"The project could not be saved in " + frame_.projectFile + u".");
}

FrameWindow::FrameWindow(Frame& frame) : shell_(std::make_unique<Shell>(frame)) {}

// Defined here, where Shell is complete, as the unique_ptr needs that to delete it.
FrameWindow::~FrameWindow() = default;

bool FrameWindow::RunCommands() { return shell_->RunCommands(); }

// Takes turns: the message loop runs until Later ends it, then the queue is worked off. The
// commands come before the first loop, so what the constructor queued is done at once.
void FrameWindow::Run() {
  while (RunCommands()) RunMessageLoop();
}

}  // namespace StandIn
