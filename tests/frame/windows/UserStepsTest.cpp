/*
 * Plays short scripts of user steps against a control made for the purpose and checks what each
 * run leaves in the journal. The fixture hands a script to PlayScenarioWithControls together with
 * a factory for TinyControl, whose widgets journal what reaches them under the control's invoke
 * id. The scripts check that journal with their own expect steps, so a test mostly just compares
 * the result of the run with "0". The frame callback fetches the journal, and it must have run
 * before the factory makes its first control.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "frame/windows/UserSteps.h"
#include "interfaces/DtmInterfaces.h"
#include "platform/desktop/Desktop.h"
#include "platform/text/Format.h"
#include "platform/windows/Application.h"
#include "platform/windows/Containers.h"
#include "platform/windows/SaveDialog.h"
#include "platform/windows/Widgets.h"

namespace StandIn {
namespace {

using ::testing::HasSubstr;
using ::testing::StartsWith;

/// Has one window of each kind that the steps work, and writes into the journal what is done to them.
class TinyControl final : public ComObject<IDtmActiveXControl, IEmbeddedControl> {
 public:
  TinyControl(const Text& progId, Journal& journal, bool starts)
      : progId_(progId), journal_(journal), starts_(starts) {}

  // With no extent of its own the control leaves its size to the host; the tests expect 1280 x 800
  // by the time of Init.
  HRESULT GetExtent(Gui::Size*) override { return E_NOTIMPL; }
  HRESULT CreateIn(const Gui::Window& parent) override {
    window_ = Gui::Panel::Create(parent);
    AddTree();
    AddFields();
    // Each click turns refusal on or off, so a second click lets the control go again.
    AddButton(u"Hold", [this] { holds_ = !holds_; });
    // This only asks for closing. Whether the control goes is decided later, when PrepareToRelease
    // answers.
    AddButton(u"Close", [this] { dtm_->CloseRequest(invokeId_); });
    AddButton(u"Link", [] { OpenWithDesktop(u"https://example.org"); });
    AddButton(u"Export", [this] { Say(u"saves " + Printed(Gui::SaveDialog().Run(window_))); });
    AddButton(u"Hidden", [] {}).Show(false);
    // The handler would write "grey" if a click got through to the disabled button, which is how
    // the test notices.
    AddButton(u"Grey", [this] { Say(u"grey"); }).Enable(false);
    // It has no text, so a step can find it only by its id, 216, or by its tool tip.
    const Gui::Button tool = AddButton({}, [this] { Say(u"tool"); });
    tool.SetToolTip(u"Print");
    tool.SetId(216);
    window_.SetTimer(1, 1000, [this] { Say(u"tick"); });
    return S_OK;
  }
  HRESULT GetWindow(Gui::Window* window) override {
    *window = window_;
    return S_OK;
  }
  HRESULT Close() override {
    window_.Destroy();
    return S_OK;
  }

  HRESULT Init(const Text& invokeId, const Text& functionCall, IUnknown* dtm, VARIANT_BOOL* accepted) override {
    // Succeeds without registering and leaves accepted as it was; the frame then reports that the
    // control does not open.
    if (!starts_) return S_OK;
    invokeId_ = invokeId;
    dtm_ = ComPtr<IUnknown>(dtm).Query<IDTMBaseServices>();
    // Read here and not in CreateIn, so that the journal shows the size the window has when the
    // control starts.
    const Gui::Size size = window_.ClientSize();
    Say(Format(u"starts as %s for %s, %d x %d", progId_, CalledFunctionId(functionCall), size.width, size.height));
    return dtm_->RegisterActiveXControl(progId_, invokeId, nullptr, VARIANT_TRUE, accepted);
  }
  HRESULT PrepareToRelease(VARIANT_BOOL* accepted) override {
    // While held, it returns S_OK but neither unregisters nor touches accepted, so success alone
    // does not mean that the control may be closed.
    return holds_ ? S_OK : dtm_->UnregisterActiveXControl(invokeId_, VARIANT_TRUE, accepted);
  }

 private:
  void Say(const Text& line) { journal_.Add(invokeId_ + u": " + line); }
  // Rows are 30 apart and fields 24 high: the first three calls give y = 0, 30 and 60.
  Gui::Rect NextPlace() { return {220, 30 * rows_++, 120, 24}; }

  void AddTree() {
    const auto tree = Gui::Tree::Create(window_);
    tree.SetRect({0, 0, 200, 300});
    const Gui::TreeItem root = tree.Insert(Gui::kNoItem, u"VXM", u"1");
    // Both children bear the same text, so "Field devices" alone is ambiguous, while the path
    // "Segment 3/Field" leads to 31 only.
    tree.Insert(tree.Insert(root, u"Segment 2: Mill", u"20"), u"Field devices", u"21");
    tree.Insert(tree.Insert(root, u"Segment 3: Dryer", u"30"), u"Field devices", u"31");
    // The tree is captured by value, because the local handle is gone by the time the handler
    // runs.
    tree.OnSelectionChanging([=, this](Gui::TreeItem, Gui::TreeItem to) {
      Say(u"view " + tree.NameOf(to));
      return true;
    });
    const auto tabs = Gui::TabStrip::Create(window_, {400, 0, 300, 100});
    for (const char16_t* text : {u"Values", u"Limits"}) tabs.AddTab(text);
    // The index counts from 0, so choosing Limits gives "tab 1".
    tabs.OnSelected([this](int index) { Say(u"tab " + Printed(index)); });
  }

  /// All of one row, as those of a parameter are.
  void AddFields() {
    Gui::Label::Create(window_, NextPlace(), u"Limit").SetName(u"77");
    const auto edit = Gui::Edit::Create(window_, NextPlace());
    edit.OnKillFocus([=, this](Gui::FocusLoss why) {
      // Only a loss of the reason Left is journalled; other reasons pass in silence.
      if (why == Gui::FocusLoss::Left) Say(u"left with " + edit.GetText());
    });
    edit.OnEnter([=, this] { Say(u"entered " + edit.GetText()); });
    const auto list = Gui::ComboBox::Create(window_, NextPlace());
    for (const char16_t* text : {u"Off", u"On"}) list.Add(text);
    list.OnChosen([=, this](bool) { Say(u"chose " + list.GetText()); });
    const auto link = Gui::Picture::Create(window_, NextPlace(), Gui::Image::Load(u"deploy/Images/DeviceIcon.png", 1));
    link.OnClicked([this] { Say(u"followed"); });
    // The edit, the list and the picture share the name 77 with the label, so a step has to find
    // the field that suits it: type the edit, pick the list, click the picture.
    for (const Gui::Window& field : std::initializer_list<Gui::Window>{edit, list, link}) field.SetName(u"77");
    // This display and the read-only edit below take no input: type and pick on 78 and 79 must
    // neither fail nor journal anything.
    Gui::Canvas::Create(window_, NextPlace(), Gui::Canvas::Kind::Display).SetName(u"78");
    const auto shown = Gui::Edit::Create(window_, NextPlace());
    shown.SetReadOnly(true);
    shown.SetName(u"79");
  }

  Gui::Button AddButton(const Text& text, const Gui::Callback& clicked) {
    const auto button = Gui::Button::Create(window_, NextPlace(), text);
    button.OnClicked(clicked);
    return button;
  }

  const Text progId_;
  Journal& journal_;
  const bool starts_;
  Text invokeId_;
  ComPtr<IDTMBaseServices> dtm_;
  Gui::Window window_;
  int rows_ = 0;
  bool holds_ = false;
};

// Runs scripts with TinyControl in place of real controls. A test may change controlsStart and
// setUp between runs, since Play reads them anew each time.
struct UserSteps : testing::Test {
  /// The exit code, and behind it the reason for another than 0.
  std::string Play(const std::string& steps) {
    // Cleared so that a test which plays several scripts finds only the last one's output.
    out.str({});
    std::istringstream lines("start maintenance\n" + steps);
    // Null until the frame callback below fills it. The factory captures it by reference and so
    // sees the later value.
    Journal* journal = nullptr;
    const auto create = [&](const Text& progId) {
      return ComPtr<IDtmActiveXControl>(new TinyControl(progId, *journal, controlsStart));
    };
    try {
      PlayScenarioWithControls(
          lines, "story", out,
          [&](Frame& frame) {
            journal = frame.journal.get();
            if (setUp) setUp(frame);
          },
          [&](ControlHost& host) { host.createControl = create; });
    } catch (const RunError& error) {
      return std::to_string(error.exitCode) + " " + error.what();
    }
    return "0";
  }

  const Apartment apartment;
  std::ostringstream out;
  bool controlsStart = true;
  std::function<void(Frame&)> setUp;
};

// The steps run after "mark", and the expected line has to occur exactly once, so a step that is
// handled twice fails as well as one that gets lost.
TEST_F(UserSteps, EachStepReachesItsWindowOnce) {
  // Some cases depend on order. 999 and 1 add up to the timer's period of 1000, so the tick comes
  // only with the last wait. A file name given to the frame serves one dialog, hence "saves {}" at
  // the second Export, and a later "cancel" takes it back.
  const struct {
    const char *steps, *line;
  } cases[] = {
      {"select 31", "view 31"},
      {"select {Segment 3/Field}", "view 31"},
      {"tab {Limits}", "tab 1"},
      {"type 77 {2 5}\nexpect-not left with\nkey Return", "entered 2 5"},
      {"type 77 {1}\ntype 77 {25}\nkey Tab", "left with 25"},
      {"pick 77 {On}", "chose On"},
      {"select 1\nkey Right\nkey PageDown", "view 30"},
      {"type 78 {1}\npick 78 {On}\ntype 79 {1}\npick 79 {On}\nexpect-not offline:\nclick 77", "followed"},
      {"click 216", "tool"},
      {"click {Print}", "tool"},
      {"click {Grey}\nexpect-not grey\nwait 999\nexpect-not tick\nwait 1", "tick"},
      {"frame file /a/b.csv\nclick {Export}\nexpect saves {/a/b.csv}\nclick {Export}", "saves {}"},
      {"frame file /a/b.csv\nframe file cancel\nclick {Export}", "saves {}"},
  };
  for (const auto& [steps, line] : cases) {
    EXPECT_EQ(Play(std::string("show offline\nmark\n") + steps + "\nexpect-count 1 offline: " + line), "0") << steps;
  }
  EXPECT_EQ(Play("show offline\ntype 77 {25}\nscreen\nexpect screen edit 77 {25} focus\nexpect-not Hidden\n"
                 "click {Link}\nexpect desktop < {https://example.org}"),
            "0");
}

TEST_F(UserSteps, WhatIsHiddenOrMissingEndsTheRun) {
  for (const char* step : {"select 32", "select {Field devices}", "tab {Value}", "click {Hidden}", "click help",
                           "type 76 {1}", "pick 77 {Maybe}", "key Retrun", "wait -1", "show nothing", "dismiss online",
                           "screenshot /no/such/folder/a.png"}) {
    EXPECT_THAT(Play(std::string("show offline\n") + step), StartsWith("2 story:3: ")) << step;
  }
  EXPECT_THAT(Play("screen"), StartsWith("2 story:2: no control is shown"));
  controlsStart = false;
  EXPECT_THAT(Play("show about\nexpect about does not open\nscreen"), StartsWith("2 story:4: no control is shown"));
}

// Showing another control takes the focus from the edit, which reports "left with 25". Showing the
// first again only brings it to the front: nothing opens anew, and Return goes to the same edit.
// The last wait spans five timer periods, and closed controls must not tick in them.
TEST_F(UserSteps, ControlsOpenAtTheirSizeAndTakeTurnsInFront) {
  EXPECT_EQ(Play(R"(online
show online
expect PrivateDialogEnabled -> 0x00000000 TRUE
expect online: starts as VXMOnline.UICtrl for 3, 1280 x 800
expect online opened
type 77 {25}
show observe
expect online: left with 25
expect observe: starts as VXMObserveUI.UICtrl for 11, 1280 x 800
click 216
expect observe: tool
show online
expect-not opened
key Return
expect online: entered 25
type 77 {26}
dismiss online
expect online: left with 26
expect online closed
click {Close}
expect frame < CloseActiveXControlRequest {observe}
expect observe closed
wait 5000
expect-not tick)"),
            "0");
}

// A held control outlives dismissal, its own close request and the first "stop", and its DTM is
// not asked to release meanwhile. Only after the second Hold does "stop" close it and bring the
// reference count to 0.
TEST_F(UserSteps, AControlThatRefusesStaysOpenAndKeepsItsDtm) {
  EXPECT_EQ(Play(R"(online
show offline
click {Hold}
dismiss offline
expect offline stays open
click {Close}
expect offline stays open
show about
stop
expect about closed
expect offline stays open
expect-not PrepareToRelease
click {Hold}
stop
expect offline closed
expect Release -> 0x00000000 0)"),
            "0");
  // Here the script ends while the control still refuses. No step is left to check the journal, so
  // the release is looked for in the output.
  EXPECT_EQ(Play("show offline\nclick {Hold}"), "0");
  EXPECT_THAT(out.str(), HasSubstr("Release -> 0x00000000 0"));
}

// The reaction is set up before the transfer starts. The expected order, a read, then "tool", then
// a further read, shows that the click was handled between two reads and not after the upload.
TEST_F(UserSteps, AReactionActsInTheMiddleOfATransfer) {
  EXPECT_EQ(
      Play("online\nshow offline\nwhen {device < read 4160} click 216\ndtm UploadRequest up {}\nsettle\n"
           "expect device < read 4160\nexpect offline: tool\nexpect device < read\nexpect OnUploadFinished {up} TRUE"),
      "0");
}

TEST_F(UserSteps, NoWindowsComeWithoutAControl) {
  bool hadWindows = false;
  // Looks at each journal line whether windows exist by then; the |= keeps a single sighting to
  // the end.
  setUp = [&](Frame& frame) { frame.journal->onLine = [&](const Text&) { hadWindows |= Gui::Application::Exists(); }; };
  EXPECT_EQ(Play("wait 1000\nframe file cancel\nstop"), "0");
  EXPECT_FALSE(hadWindows);
}

}  // namespace
}  // namespace StandIn
