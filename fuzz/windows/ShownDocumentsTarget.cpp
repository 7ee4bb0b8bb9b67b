/*
 * Feeds a control with answers from a fake DTM and plays its user, in an offscreen application.
 * Each input builds one Showing, which owns the control, the DTM and a top-level panel, and gets
 * the remaining lines one by one. Lines such as "layout" or "data" only change what the DTM will
 * answer, while "open", "notify", "select", "look", "use" and "wait" make something happen. The
 * calls that the DTM recorded are checked as the Showing ends, and the windows and timers after it
 * is gone.
 */
#include <algorithm>

#include "fuzz/Target.h"
#include "interfaces/UserMessages.h"
#include "platform/com/Apartment.h"
#include "platform/desktop/Desktop.h"
#include "platform/windows/Application.h"
#include "platform/windows/SaveDialog.h"
#include "platform/windows/Screen.h"
#include "platform/windows/Widgets.h"
#include "tests/ui/FakeControlDtm.h"
#include "ui/about/EditModel.h"
#include "ui/framework/control/UICtrl.h"
#include "ui/observe/EditModel.h"
#include "ui/offline/EditModel.h"
#include "ui/online/EditModel.h"

// The layouts, control data and notifications that a control gets from its DTM. The first line of an input names the
// control; each further one says what the DTM answers from now on, or what happens next.

namespace {

/// Lets every method start, and agrees to everything.
class Agreeable final : public ComObject<IMethodInteraction, IUserInteraction> {
 public:
  // Forwards only to share the answer, VARIANT_TRUE with S_OK; nothing is cancelled.
  HRESULT InvokeMethod(const Text&, const Text&, VARIANT_BOOL* queued) override { return CancelMethod({}, queued); }
  HRESULT SetMethodResponse(const Text&, VARIANT_BOOL* done) override { return CancelMethod({}, done); }
  HRESULT CancelMethod(const Text&, VARIANT_BOOL* done) override {
    *done = VARIANT_TRUE;
    return S_OK;
  }
  HRESULT ShowMessage(std::int32_t, const Text&, const Text&) override { return S_OK; }
  HRESULT ShowQuestion(std::int32_t, const Text&, const Text&, std::int32_t buttons, std::int32_t,
                       std::int32_t* answer) override {
    *answer = buttons == kButtonsOkCancel ? kAnswerOk : kAnswerYes;
    return S_OK;
  }
};

/// Describes all parameters alike.
class Dtm final : public FakeControlDtm {
 public:
  Description parameter;

  // Two interfaces are answered by a separate object, the rest by the base class.
  HRESULT QueryInterface(const GUID& iid, void** object) override {
    const bool isAgreeable = iid == IMethodInteraction::IID || iid == IUserInteraction::IID;
    return isAgreeable ? agreeable_->QueryInterface(iid, object) : FakeControlDtm::QueryInterface(iid, object);
  }
  HRESULT GetParameterDescription(std::int32_t, std::int32_t, std::int32_t* kind, Text* controlData) override {
    *kind = parameter.kind;
    return Give(controlData, parameter.controlData);
  }
  // Matches the beginning of a recorded call, so "register" does not count the "unregister" calls
  // too.
  std::ptrdiff_t Count(const Text& start) const {
    return std::ranges::count_if(calls, [&](const Text& call) { return call.starts_with(start); });
  }

 private:
  const ComPtr<Agreeable> agreeable_ = new Agreeable;
};

// Cuts the line at its first space: "view 3 abc" gives "view" and leaves "3 abc". Without a space
// the whole line is the word, and the min keeps remove_prefix from going one past the end. Two
// spaces in a row give an empty word.
Text TakeWord(std::string_view& line) {
  const std::string_view word = line.substr(0, line.find(' '));
  line.remove_prefix(std::min(word.size() + 1, line.size()));
  return ToText(word);
}

std::int32_t TakeNumber(std::string_view& line) {
  return static_cast<std::int32_t>(CConversions::ToULongNoCheck(TakeWord(line)));
}

// Any other name, even an empty one, gives the online control, so no input is turned away here.
ComPtr<CFdtActiveXImpl> MakeControl(std::string_view name) {
  if (name == "offline") return new CUICtrl<Offline::CEditModel>;
  if (name == "observe") return new CUICtrl<Observe::CEditModel>;
  if (name == "about") return new CUICtrl<About::CEditModel>;
  return new CUICtrl<Online::CEditModel>;
}

class Showing {
 public:
  // Creates the window but does not call Init. That waits for an "open" line, so that earlier
  // lines can set what the DTM answers during it.
  explicit Showing(std::string_view name) : control_(MakeControl(name)) {
    CheckResult(control_->CreateIn(top_));
    CheckResult(control_->GetWindow(&window_));
    window_.SetRect({0, 0, kSize.width, kSize.height});
  }
  // Closes the control whatever it answers to PrepareToRelease. The counts are compared after
  // Close, so that an "unregister" sent while closing is included.
  ~Showing() {
    VARIANT_BOOL agrees = VARIANT_FALSE;
    control_->PrepareToRelease(&agrees);
    control_->Close();
    Check(dtm_->Count(u"register") == dtm_->Count(u"unregister"), u"the control keeps the data set");
    CheckNothingSentUnasked();
  }

  void Take(std::string_view line) {
    const Text word = TakeWord(line);
    if (word == u"info") dtm_->info = ToText(line);
    if (word == u"layout") dtm_->layout = ToText(line);
    if (word == u"data") dtm_->viewData = ToText(line);
    if (word == u"item") {
      const Text name = TakeWord(line);
      // The name has to be taken first, because taking it shortens the line to the text that
      // belongs to it.
      dtm_->items[name] = ToText(line);
    }
    if (word == u"view") {
      const std::int32_t id = TakeNumber(line);
      dtm_->viewLayouts[id] = ToText(line);
    }
    // Braces evaluate from left to right, so the number is gone from the line before the rest
    // becomes the control data.
    if (word == u"parameter") dtm_->parameter = {TakeNumber(line), ToText(line)};
    if (word == u"notify") {
      // Needs a statement of its own: the order in which function arguments are evaluated is not
      // fixed.
      const std::int32_t kind = TakeNumber(line);
      control_->UpdateUI(kind, ToText(line));
    }
    if (word == u"open") Open();
    if (word == u"select") ForEach(u"entry", Click, ToText(line));
    if (word == u"look") Look();
    if (word == u"use") Use();
    // The clock is stopped for the whole input, so time passes here and not by itself.
    if (word == u"wait") Gui::Clock::Advance(10000);
    Gui::Application::ProcessEvents();
  }

 private:
  static constexpr Gui::Size kSize{800, 600};

  // Holds only until the first "use" line; from then on isUsed_ stays true and the check passes.
  void CheckNothingSentUnasked() const {
    Check(isUsed_ || dtm_->Count(u"set") + dtm_->Count(u"write") == 0, u"a value was sent that nobody entered");
  }

  void Open() {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    control_->Init(u"id", u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml'/>",
                   static_cast<IDTMBaseServices*>(dtm_.Get()), &accepted);
  }

  /// The first few of a kind, with any name or with that one. The work may take the others away.
  void ForEach(const Text& kind, const std::function<void(const Gui::Thing&)>& work, const Text& name = {}) const {
    // Counts matching things only, since the decrement comes last in the condition. Of six
    // matching entries the first four are worked on, and the fifth finds 0 and is skipped.
    int left = 4;
    for (const Gui::Thing& thing : Gui::DescribeScreen(window_)) {
      if (thing.kind != kind || thing.readOnly || (!name.empty() && thing.name != name) || left-- <= 0) continue;
      work(thing);
      Gui::Application::ProcessEvents();
    }
  }
  static void Click(const Gui::Thing& thing) {
    if (thing.kind == u"entry") {
      Gui::User::ClickEntry(thing.window, thing.part);
    } else if (thing.kind == u"tab") {
      Gui::User::ClickTab(thing.window, static_cast<int>(thing.part));
    } else {
      Gui::User::Click(thing.window);
    }
  }

  // Goes through entries, edits and tabs without typing, and leaves isUsed_ alone: a "set" or
  // "write" call caused by merely moving about fails the check. The inner ForEach calls describe
  // the screen anew, so they see what the click on the entry brought up.
  void Look() const {
    ForEach(u"entry", [this](const Gui::Thing& entry) {
      Click(entry);
      ForEach(u"edit", Click);
      ForEach(u"tab", Click);
      for (int i = 0; i < 4; ++i) Gui::User::Key(window_, u"Tab");
    });
  }
  void Use() {
    // Must come before isUsed_ is set, or values sent earlier without any entry would go
    // unnoticed.
    CheckNothingSentUnasked();
    isUsed_ = true;
    ForEach(u"edit", [this](const Gui::Thing& edit) {
      Gui::User::Type(edit.window, u"12");
      Gui::User::Key(window_, u"Return");
    });
    ForEach(u"list",
            [](const Gui::Thing& list) { Gui::User::Pick(list.window, Gui::ComboBox(list.window).TextAt(1)); });
    // Described only now, so that the list shows the screen as typing and picking have left it.
    std::vector<Gui::Thing> things = Gui::DescribeScreen(window_);
    std::erase_if(things, [](const Gui::Thing& thing) { return !thing.clickable || thing.part != 0; });
    // The min lets resize only shorten the list: 40 things become 16, but 5 stay 5.
    things.resize(std::min<std::size_t>(things.size(), 16));
    std::ranges::for_each(things, Click);
  }

  // Members are destroyed in reverse order, so the control is released before the DTM and the
  // panel that it was created in.
  const Gui::Owned<Gui::Panel> top_ = Gui::Panel::CreateTopLevel(u"Fuzz", kSize);
  const ComPtr<Dtm> dtm_ = new Dtm;
  const ComPtr<CFdtActiveXImpl> control_;
  Gui::Window window_;
  bool isUsed_ = false;
};

const Target shownDocuments("ShownDocuments", [](std::string_view input) {
  thread_local const Apartment apartment;  // they end before what the platform keeps for this thread
  thread_local const Gui::Application application(Gui::Application::Screen::Offscreen);
  const DesktopStandIn desktop([](const Text&) {});
  const Gui::SaveDialogStandIn saveDialog([](const Gui::SaveDialog&) { return Text(); });
  Gui::Clock::Stop();
  {
    // The inner block ends the Showing, and with it the control and panel, before anything left
    // over is counted.
    Showing showing(TakeLine(input));
    while (!input.empty()) showing.Take(TakeLine(input));
  }
  // Handles events still pending from the closing first, so that they do not distort the counts.
  Gui::Application::ProcessEvents();
  Check(Gui::Application::WindowCount() == 0 && Gui::Application::TimerCount() == 0, u"something stays behind");
});

}  // namespace
