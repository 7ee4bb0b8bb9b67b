/*
 * Adds to the scenario player the steps that open controls and work them as a user does.
 * PlayScenarioWithControls hands PlayScenario a factory for UserSteps, whose Run looks a step up
 * in kSteps and calls its function; that reads its arguments from the words and acts through
 * Host() or User(). Host() makes the application and the host when first needed, while User()
 * needs a control that is already shown. After a step that is no reaction, everything settles
 * before Run returns. The same table feeds the printed help.
 */
#include "frame/windows/UserSteps.h"

#include <algorithm>

#include "frame/windows/SimulatedUser.h"
#include "platform/text/Paths.h"
#include "platform/windows/Application.h"
#include "platform/windows/SaveDialog.h"

namespace StandIn {

namespace {

class UserSteps final : public IMoreSteps {
 public:
  UserSteps(Frame& frame, const std::function<void(ControlHost&)>& setUpHost) : frame(frame), setUpHost_(setUpHost) {}

  bool Run(const Text& name, Words& words, bool isReaction) override;
  void Finish() override {
    if (host_) host_->Clear();
  }

  /// Starts the windows at need.
  ControlHost& Host();
  Gui::Window Front() const;
  // Made anew for each use, since the front window may be another one after the last step.
  SimulatedUser User() const { return SimulatedUser(Front()); }
  void Wait(std::uint32_t milliseconds) const;

  Frame& frame;
  /// The answer to the next save dialog; empty cancels it.
  Text fileToSave;

 private:
  // A reaction runs in the middle of another step, so it must not start processing events there.
  void SettleUnlessReacting() const {
    if (!isReaction_) SettleWithWindows();
  }

  const std::function<void(ControlHost&)> setUpHost_;
  // Belongs to the innermost step that is running; Run sets it and puts it back.
  bool isReaction_ = false;
  std::optional<Gui::Application> application_;
  // Answers a save dialog in place of the user. The exchange empties fileToSave, so one "frame
  // file" serves one dialog and the next is cancelled unless the step is given again.
  const Gui::SaveDialogStandIn saveDialog_{[this](const Gui::SaveDialog& dialog) {
    frame.journal->Add(u"user < SaveDialog " + Printed(dialog.filter));
    return std::exchange(fileToSave, {});
  }};
  // Declared last so that it is destroyed first, while the application and the dialog's answer
  // still exist.
  std::optional<ControlHost> host_;
};

/// A field is called by a decimal number, however the scenario writes it.
Text FieldName(const Word& word) {
  // Only the first character decides. A word that starts with a digit goes through Number() and
  // comes back in decimal; one such as "help" stays as it is.
  const bool isNumber = !word.text.empty() && word.text[0] >= u'0' && word.text[0] <= u'9';
  return isNumber ? Printed(word.Number()) : word.text;
}

// The method is a template argument, so each instance is a plain function that fits the pointer in
// Step.
template <auto act>
void FillField(UserSteps& steps, Words& words) {
  // Both words are read in statements of their own, because the order in which a call's arguments
  // are evaluated is not fixed.
  const Text field = FieldName(words.Next());
  const Text text = words.Next().text;
  (steps.User().*act)(field, text);
}

constexpr struct Step {
  std::u16string_view name;
  const char16_t* arguments;
  const char16_t* effect;  ///< for the help
  void (*run)(UserSteps& steps, Words& words);
} kSteps[] = {
    {u"show", u"online|offline|observe|about", u"open that control, or bring it to the front",
     [](UserSteps& s, Words& words) { s.Host().Show(words.Next().text); }},
    {u"dismiss", u"online|offline|observe|about", u"the user closes it from the frame",
     [](UserSteps& s, Words& words) {
       const Text name = words.Next().text;
       // Asked of the frame before Host() is called, which would otherwise start the windows just
       // to report an error.
       if (!s.frame.host || !s.frame.host->IsOpen(name)) throw RunError(2, name + u" is not open");
       s.Host().Dismiss(name);
     }},
    {u"select", u"VIEWID|{CAPTION/CAPTION}", u"click that entry of the tree; a path begins below the root",
     [](UserSteps& s, Words& words) {
       const Word entry = words.Next();
       // Quotes tell a path of captions from the number of a view.
       entry.isQuoted ? s.User().SelectPath(entry.text) : s.User().SelectView(Printed(entry.Number()));
     }},
    {u"tab", u"{TEXT}", u"click that tab", [](UserSteps& s, Words& words) { s.User().ChooseTab(words.Next().text); }},
    {u"click", u"{TEXT}|FIELD|help", u"click a button or link; a tool button goes by its tooltip",
     [](UserSteps& s, Words& words) {
       const Word target = words.Next();
       target.isQuoted ? s.User().ClickText(target.text) : s.User().ClickField(FieldName(target));
     }},
    {u"type", u"FIELD {TEXT}", u"click into the field, select all and type; it is not left",
     FillField<&SimulatedUser::Type>},
    {u"key", u"NAME", u"press Return, Tab, Shift+Tab, F1, Down... where the focus is",
     [](UserSteps& s, Words& words) { s.User().Press(words.Next().text); }},
    {u"pick", u"FIELD {TEXT}", u"open the list and choose that entry", FillField<&SimulatedUser::Pick>},
    {u"wait", u"MS", u"move the windows' clock on; nothing else does",
     [](UserSteps& s, Words& words) {
       const Word time = words.Next();
       // Without this the cast would wrap: -1 would become a wait of 4294967295 ms.
       if (!std::in_range<std::uint32_t>(time.Number())) throw RunError(2, u"not a time: " + time.text);
       s.Wait(static_cast<std::uint32_t>(time.Number()));
     }},
    {u"frame file", u"PATH|cancel", u"what the user answers to the next save dialog; else he cancels",
     [](UserSteps& s, Words& words) {
       const Word file = words.Next();
       const bool cancels = file.Is(u"cancel") || file.text.empty();
       // Made absolute now, so the current directory of this step counts and not the one at the
       // time of the dialog.
       s.fileToSave = cancels ? Text() : Text::FromUtf8(std::filesystem::absolute(NativePath(file.text)).string());
     }},
    {u"screen", u"", u"print what is shown: screen KIND NAME {TEXT} MARK...",
     [](UserSteps& s, Words&) {
       for (Gui::Thing thing : s.User().Screen()) {
         if (thing.name == u"help") thing.name = u"-";  // a word for "click", and no field
         s.frame.journal->Add(u"screen " + thing.Line());
       }
     }},
    {u"screenshot", u"FILE", u"the same as a PNG picture",
     [](UserSteps& s, Words& words) {
       const Text file = words.Next().text;
       if (!Gui::SaveScreenshot(s.Front(), file)) throw RunError(2, u"cannot write " + file);
     }},
};

// False means that the name is not in the table, and the words are then still unread. A known step
// that fails throws instead.
bool UserSteps::Run(const Text& name, Words& words, bool isReaction) {
  const auto step = std::ranges::find(kSteps, name.view(), &Step::name);
  if (step == std::end(kSteps)) return false;
  // A reaction runs inside another step, which goes on afterwards, also when the reaction failed.
  struct Restore {
    bool& flag;
    const bool before;
    // Example: a step runs with the flag false, a reaction inside it sets true, and this sets
    // false again, so the outer step still settles at its end.
    ~Restore() { flag = before; }
  } restore{isReaction_, std::exchange(isReaction_, isReaction)};
  step->run(*this, words);
  SettleUnlessReacting();
  return true;
}

ControlHost& UserSteps::Host() {
  if (host_) return *host_;
  // An application that exists already is used as it is; application_ then stays empty.
  if (!Gui::Application::Exists()) application_.emplace(Gui::Application::Screen::Offscreen);
  // Stopped before the host is made, so its windows do not start on a running clock. From here on
  // Wait moves it.
  Gui::Clock::Stop();
  host_.emplace(frame);
  if (setUpHost_) setUpHost_(*host_);
  return *host_;
}

Gui::Window UserSteps::Front() const {
  // Covers both cases, no host yet and a host without a control, so callers can rely on a real
  // window.
  if (!host_ || !host_->Front()) throw RunError(2, u"no control is shown");
  return host_->Front();
}

void UserSteps::Wait(std::uint32_t milliseconds) const {
  // Does nothing before the first Host(), when there is no stopped clock to move. The callback
  // lets what comes due settle as part of the advance, except in a reaction.
  if (host_) Gui::Clock::Advance(milliseconds, [this] { SettleUnlessReacting(); });
}

}  // namespace

// Without an application this is no more than Settle().
void SettleWithWindows() {
  Settle();
  if (!Gui::Application::Exists()) return;
  Gui::Application::ProcessEvents();
  Settle();  // the windows may have given the others more to do
}

void PlayScenarioWithControls(std::istream& steps, const std::string& name, std::ostream& out,
                              const std::function<void(Frame&)>& setUp,
                              const std::function<void(ControlHost&)>& setUpHost) {
  // UserSteps keeps its own copy of setUpHost and calls it once, when the host is made.
  PlayScenario(steps, name, out, setUp, [&](Frame& frame) { return std::make_unique<UserSteps>(frame, setUpHost); });
}

void PrintUserSteps(std::ostream& out) {
  for (const Step& step : kSteps) PrintStep(out, step.name, step.arguments, step.effect);
}

}  // namespace StandIn
