/*
 * Walks a simulated user through random steps and holds the outcome against a ledger of what he
 * may expect. Run takes steps in rounds; between them it either goes on hastily or settles, and a
 * round ends with a rest in which nothing fails. A step first tells the ledger what is about to
 * happen and then acts. Every line of the journal comes back through Hear, which updates the
 * ledger and may start a planned step or fault inside the call that wrote the line. Steps can
 * therefore nest, and isUserBusy_, questions_ and depth_ say what is still allowed.
 */
#include <random>

#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "frame/windows/UserSteps.h"
#include "platform/desktop/Desktop.h"
#include "platform/text/Format.h"
#include "platform/windows/Application.h"
#include "platform/windows/SaveDialog.h"
#include "platform/windows/Screen.h"
#include "platform/windows/Widgets.h"
#include "tests/faults/Walks.h"
#include "tests/faults/windows/Complaints.h"
#include "tests/faults/windows/Ledger.h"
#include "ui/framework/util/SharedIcons.h"

// A user works the four real controls with mouse and keys, at random, while the device fails and the frame transfers,
// disconnects and ends: also in the middle of each other's work, and under an open question. A seed chooses the steps;
// how they meet the DTM's threads differs from run to run, so a failure prints what happened, mostly in the words of a
// scenario.

namespace {

using Gui::Thing;
using StandIn::Printed;
using enum Ledger::Certainty;

// The first two must stay the ones with fields to change: Run and ShowAny choose between them by
// index.
constexpr const char16_t* kControls[] = {u"online", u"offline", u"observe", u"about"};

// Of the icons beside a field.
constexpr int kNothingToReport = 34, kModified = 31;

class RandomUser final : StandIn::IUserDisplay {
 public:
  explicit RandomUser(std::uint32_t seed) : watchdog_(seed), random_(seed) {
    Gui::Clock::Stop();
    frame_.display = this;
    // The plant's own listener is kept and runs first, since setting onLine replaces it.
    frame_.journal->onLine = [this, plantsOwn = frame_.journal->onLine](const Text& line) {
      plantsOwn(line);
      Hear(line);
    };
  }
  // The ledger, the host and the plans are destroyed before the plant with its frame. A call that
  // the frame still makes meanwhile must not reach them.
  ~RandomUser() {
    frame_.journal->onLine = nullptr;
    frame_.display = nullptr;
  }

  /// Returns the number of steps.
  int Run() {
    for (const char16_t* name : kControls) Show(name);
    Show(kControls[Below(2)]);
    for (int round = 0; round < 10 && !Failed(); ++round) {
      for (int i = Below(10); i > 0; --i) Plan();
      for (int i = 1 + Below(16); i > 0 && !Failed(); --i) {
        Step({});
        // After an end there may be no DTM to check, so a walk that is ending has to settle, which
        // starts a new one.
        isEnding_ || Below(2) == 0 ? Settle() : GoOnHastily();
      }
      if (!Failed()) Rest();
    }
    // Each walk that does not fail has at least one end and restart. End does nothing while a
    // disconnection is under way; Settle clears that, and the next turn tries again.
    while (!Failed() && restarts_ == 0) {
      End();
      Settle();
    }
    return steps_;
  }

 private:
  /// What stands in the field with the focus by the user's hand.
  struct Entry {
    Gui::Window window;
    // Here text is what his hand has left in the field, and before is what stood there earlier.
    // When both are equal, leaving the field need not commit anything.
    Text field, text, before;
  };
  /// A step, or else a fault of the device, inside one of the next calls of a kind.
  struct Planned {
    // The start of a journal line, as TakePlanned compares it.
    const char16_t* call;
    int distance;  ///< how many such calls pass first
    std::optional<Fault> fault;
  };

  static bool Failed() { return testing::Test::HasFailure(); }
  // The limit must not be 0, so OneOf needs at least one choice. An additional draw anywhere
  // shifts all later ones and changes the walk that a seed stands for.
  int Below(std::size_t limit) { return static_cast<int>(random_() % limit); }
  const auto& OneOf(const auto& choices) { return *std::next(std::begin(choices), Below(std::size(choices))); }
  void Note(const Text& what) { watchdog_.Note(Text(std::u16string(2 * depth_, u' ')) + what); }

  // -------------------------------------------------------------------------------------------------------- the steps

  void Step(const Text& inside) {
    enum Who { User, Others };
    static constexpr struct {
      int weight;
      Who who;
      void (RandomUser::*take)();
    } kSteps[] = {
        {14, User, &RandomUser::Select},
        {8, User, &RandomUser::ChooseTab},
        {30, User, &RandomUser::Type},
        {22, User, &RandomUser::Press},
        {8, User, &RandomUser::Pick},
        {12, User, &RandomUser::Click},
        {7, User, &RandomUser::ShowAny},
        {2, User, &RandomUser::Dismiss},
        {5, Others, &RandomUser::Wait},
        {2, Others, &RandomUser::CloseAny},
        {1, Others, &RandomUser::Reopen},
        {2, Others, &RandomUser::Upload},
        {2, Others, &RandomUser::Download},
        {1, Others, &RandomUser::Cancel},
        {2, Others, &RandomUser::Abort},
        {1, Others, &RandomUser::Disconnect},
        {1, Others, &RandomUser::End},
        {1, Others, &RandomUser::Refuse},
        {1, Others, &RandomUser::RefuseLock},
        {1, Others, &RandomUser::ExchangeDevice},
        {1, Others, &RandomUser::ChangeLanguage},
    };
    // A window takes no input while it is busy with the last, or lies under a question.
    const bool takesInput = !isUserBusy_ && questions_ == 0 && !isEnding_;
    // A step that is not possible now gets the weight 0 and is never chosen. The frame and the
    // device can act at any time, also while the user has to wait.
    const auto weightOf = [&](const auto& step) { return step.who == Others || takesInput ? step.weight : 0; };
    int total = 0;
    for (const auto& step : kSteps) total += weightOf(step);
    const auto* step = kSteps;
    // The choice is used up step by step. With input allowed the weights add up to 124: a choice
    // of 20 passes Select, 20 - 14 = 6, and stops at ChooseTab, as 6 is below 8. Without input
    // they add up to 21, and 5 passes Wait and stops at CloseAny.
    for (int choice = Below(total); choice >= weightOf(*step); ++step) choice -= weightOf(*step);

    ++steps_;
    watchdog_.Feed();
    if (!inside.empty()) Note(u"# inside " + inside.substr(0, 100));
    depth_ += !inside.empty();
    // Set for every step, so that a step nested in this one cannot be the user's. The old value is
    // put back rather than cleared, because an outer step may still be running.
    const bool wasUserBusy = std::exchange(isUserBusy_, true);
    try {
      // A planned step can come inside a call made while the DTM ends, when there is none left to
      // work with. It still counts as a step.
      if (frame_.HasDtm()) (this->*step->take)();
    } catch (const StandIn::RunError& error) {  // it must not pass through the DTM
      ADD_FAILURE() << error.what();
    }
    isUserBusy_ = wasUserBusy;
    depth_ -= !inside.empty();
  }

  void Plan() {
    // An entry that stands twice is twice as likely.
    static constexpr const char16_t* kCalls[] = {kAccess,
                                                 kAccess,
                                                 u"device < read 4",
                                                 u"device < write",
                                                 u"frame < ",
                                                 u"frame < On",
                                                 u"frame < SaveRequest",
                                                 u"frame < OnOnlineStateChanged",
                                                 u"frame < OnProgress",
                                                 u"frame < CloseActiveX",
                                                 u"frame < OnPrint",
                                                 u"frame < OnErrorMessage"};
    constexpr int kDistances[] = {1, 3, 10, 100};
    // First a limit is drawn, then a distance below it. Close calls come up more often this way,
    // while up to 99 calls may still pass.
    const int distance = Below(OneOf(kDistances));
    // Two of three plans are steps at any of these calls. The third is a fault, which waits for an
    // access to the device.
    if (Below(3) > 0) return planned_.push_back({OneOf(kCalls), distance, {}});
    planned_.push_back({Below(2) == 0 ? kAccess : u"device < write", distance, OneOf(faults_)});
  }

  void Hear(const Text& line) {
    if (!line.starts_with(u"frame < OnProgress")) watchdog_.Feed();  // that also ticks while the DTM waits
    // The ledger has to hear the line before a planned step is taken in it, because that step
    // already builds on what the line has changed.
    ledger_.Hear(line);
    if (line == u"offline closed") {
      // The check comes first, as Discard makes the edits equal to the applied values and would
      // leave nothing to find.
      ledger_.CheckNothingPending();
      ledger_.Discard();
    }
    if (!line.starts_with(u"device < read") && !line.starts_with(u"frame < OnProgress")) Trace(line);
    TakePlanned(line);
    if (line == u"frame < CloseActiveXControlRequest " + Printed(host_.FrontName())) CommitEntry(Perhaps);
  }
  void TakePlanned(const Text& line) {
    for (auto planned = planned_.begin(); planned != planned_.end(); ++planned) {
      // With a distance of 3, three matching lines pass and the fourth takes the plan. Each
      // matching plan counts down until one is taken; those behind it do not count this line.
      if (!line.starts_with(planned->call) || planned->distance-- > 0) continue;
      const std::optional<Fault> fault = planned->fault;
      // The plan is removed before it is carried out. Its step or fault can write further lines,
      // which come back here and change the list, so the loop must not go on afterwards either.
      planned_.erase(planned);
      if (!fault) return Step(line);
      Note(u"# " + Text::FromUtf8(fault->name) + u": " + line);
      return fault->strike(plant_);
    }
  }
  void Trace(const Text& line) {
    static const bool isWanted = GetSetting("WALK_TRACE", 0);
    if (isWanted) Note(u"        # " + line.substr(0, 130));
  }

  // --------------------------------------------------------------------------------------------------------- the user

  std::vector<Thing> Screen() const { return Gui::DescribeScreen(host_.Front()); }
  std::optional<Thing> AnyThing(const std::function<bool(const Thing&)>& isWanted) {
    std::vector<Thing> things = Screen();
    std::erase_if(things, std::not_fn(isWanted));
    return things.empty() ? std::nullopt : std::optional(OneOf(things));
  }
  Thing Focus() const {
    const std::vector<Thing> things = Screen();
    const auto found = std::ranges::find_if(things, &Thing::focus);
    return found == things.end() ? Thing() : *found;
  }
  /// The text of an edit; the number of a list's entry.
  static Text Content(const Gui::Window& field) {
    const Gui::ComboBox list(field);
    return list.Count() > 0 ? Printed(list.Selection()) : field.GetText();
  }
  // The text has to be still the one he left there. If the program has put back another value,
  // leaving the field commits nothing of his.
  bool HasEntry() const { return entry_.window.HasFocus() && Content(entry_.window) == entry_.text; }
  // CommitEntry passes over this list, and Press expects a commit from it at Return instead.
  bool ResetsSupplyLimits(const Text& field) const { return field == u"17944576" && host_.FrontName() == u"online"; }

  void Commit(const Text& field, const Text& text, Ledger::Certainty certainty) {
    // The control in front decides what is expected: a write to the device for the online one, an
    // edit in the data set for the offline one. For the other two, and for a field without an
    // account, there is nothing to expect.
    const Setting* const setting = ledger_.Find(field);
    if (!setting) return;
    // The fields differ in what they make of "25." or "+25".
    if (setting->type.IsNumber() && setting->ValueOf(text) != text) certainty = Perhaps;
    if (host_.FrontName() == u"online") ledger_.CommitOnline(*setting, text, certainty);
    if (host_.FrontName() == u"offline") ledger_.CommitOffline(*setting, text, certainty);
  }
  /// He is about to leave the field, or to press Return in it. What the program has taken out of it does not count.
  void CommitEntry(Ledger::Certainty certainty = Surely) {
    if (HasEntry() && !ResetsSupplyLimits(entry_.field)) {
      Commit(entry_.field, entry_.text, entry_.text == entry_.before ? Perhaps : certainty);
    }
    entry_.before = entry_.text;  // it may not be new any more
    // After an uncertain commit he may still be in the field, so the entry stays. Its old text now
    // equals the new one, which makes a later commit of the same text uncertain too.
    if (certainty == Surely) entry_ = {};
  }
  // This comes before the click itself, because the write may appear in the journal during the
  // click and must be expected by then. A disabled target may leave the focus where it is, so the
  // commit is uncertain.
  void GoTo(const Thing& thing) {
    if (thing.window != entry_.window) CommitEntry(thing.disabled ? Perhaps : Surely);
  }
  /// After keys that may have changed the field.
  void NoteEntry(const Thing& field, const Text& before) {
    // The old text is taken at the first change only. Further keys in the same field update what
    // he has entered, but not what stood there before him.
    if (entry_.window != field.window) entry_ = {field.window, field.name, {}, before};
    entry_.text = Content(field.window);
  }

  void Select() {
    // With few segments he comes back to what he has changed.
    const auto entry = AnyThing([&, isFar = Below(6) == 0](const Thing& thing) {
      // The favourite is drawn anew for each entry, so a favourite view passes with a chance of
      // one in eight. Often there is none, and the step does nothing.
      return thing.kind == u"entry" && (isFar || thing.name == OneOf(kFavouriteViews));
    });
    if (!entry) return;
    const bool toggles = Below(20) == 0 && !Gui::Tree(entry->window).ChildrenOf(entry->part).empty();
    Note((toggles ? u"# open or close " : u"select ") + entry->name);
    GoTo(*entry);
    (toggles ? Gui::User::ToggleEntry : Gui::User::ClickEntry)(entry->window, entry->part);
  }
  static constexpr const char16_t* kFavouriteViews[] = {u"2232320", u"2293760", u"2297856",  u"2359296",
                                                        u"768945",  u"768946",  u"15597569", u"838849"};

  void ChooseTab() {
    const auto tab = AnyThing([](const Thing& thing) { return thing.kind == u"tab" && !thing.selected; });
    // Type and Pick come here when there is no fitting field, so their last resort is also Select.
    if (!tab) return Select();
    Note(u"tab " + Printed(tab->text));
    GoTo(*tab);
    Gui::User::ClickTab(tab->window, static_cast<int>(tab->part));
  }

  Text AnyText(const Setting* setting) {
    constexpr const char16_t* kOdd[] = {u"", u"-", u".", u"2", u"1.", u"x", u"99999", u"-5", u"1e1", u"2 5", u"<&'>"};
    if (!setting || Below(5) == 0) return OneOf(kOdd);
    // The number of the step makes each text a new one, so that a late or repeated write can be
    // told from the right one.
    if (!setting->type.IsNumber()) return Format(u"step %d", steps_);
    const int parts = setting->type.IsReal() ? 10 : 1;
    // For a real range from 4 to 20 the span is 16, and one of 161 tenths is drawn: 37 gives 4 +
    // 3.7 = 7.7. The cap keeps the draw within 5000 of the minimum.
    const double span = std::min(setting->range.maximum - setting->range.minimum, 5000.0);
    return Format(u"%g", setting->range.minimum + 1.0 * Below(static_cast<std::size_t>(span * parts) + 1) / parts);
  }

  void Type() {
    const auto field = AnyThing([&, takesAny = Below(10) == 0](const Thing& thing) {
      return thing.kind == u"edit" && (takesAny || !thing.readOnly);
    });
    if (!field) return ChooseTab();
    const Text text = AnyText(ledger_.Find(field->name));
    const bool pastes = !text.empty() && Below(8) == 0;
    Note((pastes ? u"# paste " : u"type ") + field->name + u" " + Printed(text));
    GoTo(*field);
    (pastes ? Gui::User::Paste : Gui::User::Type)(field->window, text);
    // The edit is asked again after the typing, as it may have been locked meanwhile. The text
    // from before the typing is the one in field, which was read from the screen earlier.
    if (!Gui::Edit(field->window).IsReadOnly()) NoteEntry(*field, field->text);
  }

  void Press() {
    constexpr const char16_t* kKeys[] = {u"Return", u"Return", u"Return", u"Return", u"Return",    u"Tab",
                                         u"Tab",    u"Tab",    u"Down",   u"Down",   u"Shift+Tab", u"Backspace",
                                         u"Up",     u"Space",  u"Escape", u"F1",     u"1",         u"Ctrl+Z"};
    if (!host_.Front()) return ShowAny();
    const Text key = OneOf(kKeys);
    const Thing focus = Focus();
    // Read before the key, so that the change can be seen afterwards.
    const Text before = Content(focus.window);
    const Gui::ComboBox list(focus.window);
    const bool leaves = key == u"Return" || key.ends_with(u"Tab");
    Note(u"key " + key);
    // An open list takes the keys. The closed lists of the dialogs and of the supplies' reset act on Return alone.
    if (list.IsOpen()) {
      // Any entry of the open list may be the one that the key commits, so each is expected
      // without being owed.
      for (int entry = 0; entry < list.Count(); ++entry) Commit(focus.name, Printed(entry), Perhaps);
    } else if (list.Count() > 0 && (list.Id() != 0 || ResetsSupplyLimits(focus.name)) && key == u"Return") {
      Commit(focus.name, before, Perhaps);
    }
    if (leaves) CommitEntry(list.IsOpen() ? Perhaps : Surely);
    if (focus.kind == u"button" && (key == u"Return" || key == u"Space")) ExpectClick(focus, Surely);
    // Kept from before the key, which may close the list.
    const bool wasOpen = list.IsOpen();
    Gui::User::Key(host_.Front(), key);
    const bool isField = focus.kind == u"edit" || (focus.kind == u"list" && list.Id() == 0);
    // A key that leaves the field ends the entry, and what stands there later is not from his
    // hand. With an open list the key went to the list instead, so a change still counts.
    if (isField && (!leaves || wasOpen) && Content(focus.window) != before) NoteEntry(focus, before);
  }

  void Pick() {
    const auto field = AnyThing([](const Thing& thing) { return thing.kind == u"list"; });
    if (!field) return ChooseTab();
    const Gui::ComboBox list(field->window);
    const bool mayBeUnlocked = HasEntry();  // by the refresh that follows its commit
    GoTo(*field);
    if (list.Count() == 0 || Below(8) == 0) {
      Note(u"# open the list " + field->name);
      Gui::User::OpenList(list);
      return;
    }
    const int index = Below(list.Count());
    Note(u"pick " + field->name + u" " + Printed(list.TextAt(index)));
    if (!field->readOnly && !field->disabled) {
      // Choosing what is already selected may commit nothing. The same holds for a list that he
      // has just changed by key: GoTo does not commit an entry in the field it goes to.
      Commit(field->name, Printed(index), index == list.Selection() || HasEntry() ? Perhaps : Surely);
      entry_ = {};
    } else if (mayBeUnlocked) {
      Commit(field->name, Printed(index), Perhaps);
    }
    Gui::User::Pick(list, list.TextAt(index));
  }

  void ExpectClick(const Thing& button, Ledger::Certainty certainty) {
    const bool applies = button.text == u"Apply" || button.text == u"OK";
    if (!applies || host_.FrontName() != u"offline") return;
    // With a mark in the tree that is not his view's, he may be asked first, and say no.
    const auto isMarked = [](const Thing& thing) {
      return thing.kind == u"entry" && !thing.selected && thing.icon != Icons::kBlankEntry &&
             Gui::Tree(thing.window).ChildrenOf(thing.part).empty();
    };
    // An upload can change what is applied at any moment, and a question can be answered with no.
    // In both cases the old values must stay possible.
    ledger_.Apply(ledger_.IsUploading() || std::ranges::any_of(Screen(), isMarked) ? Perhaps : certainty);
  }
  void Click() {
    const auto thing = AnyThing([&, kind = Below(4)](const Thing& thing) {
      // One click in four goes to anything clickable and one to any button, disabled ones
      // included. The other two take an enabled button with a text, but not Close.
      if (kind == 0) return thing.clickable && thing.kind != u"entry" && thing.kind != u"tab";
      return thing.kind == u"button" &&
             (kind == 1 || (!thing.disabled && thing.text != u"Close" && !thing.text.empty()));
    });
    if (!thing) return;
    Note(u"click " +
         (thing->kind != u"button" ? thing->name : Printed(thing->text.empty() ? thing->tip : thing->text)));
    // The entry may disable the button under the click, or enable it.
    const Setting* const setting = HasEntry() ? ledger_.Find(entry_.field) : nullptr;
    // Worked out before GoTo, which may clear the entry. Text out of the range, or written in
    // another way than the ledger would, may keep the button from applying, so the click is then
    // uncertain.
    const bool isSound = !setting || (setting->ValueOf(entry_.text) == entry_.text && setting->Allows(entry_.text));
    GoTo(*thing);
    // A disabled button is expected to act only if there is an entry whose commit may enable it
    // first.
    if (setting || !thing->disabled) ExpectClick(*thing, isSound && !thing->disabled ? Surely : Perhaps);
    Gui::User::Click(thing->window);
  }

  void Show(const Text& name) {
    Note(u"show " + name);
    // Showing the control that is already in front does not take him out of his field.
    if (name != host_.FrontName()) CommitEntry();
    host_.Show(name);
  }
  // Two of three times it is one of the controls with fields to change, otherwise any of the four.
  void ShowAny() { Show(kControls[Below(Below(3) == 0 ? 4 : 2)]); }
  void Dismiss() {
    if (!host_.Front()) return;
    Note(u"dismiss " + host_.FrontName());
    CommitEntry();
    host_.Dismiss(host_.FrontName());
  }

  Text Ask(const Text& message) override {
    const auto holds = [&](const char16_t* words) { return CStringUtilities::Contains(message, words); };
    std::vector<Text> buttons = {u"Ok"};
    if (holds(u"buttonsOkCancel")) buttons = {u"Ok", u"Cancel"};
    // The longer name for three buttons contains this one, so both conditions hold then, and the
    // next line only has to add Cancel.
    if (holds(u"buttonsYesNo")) buttons = {u"Yes", u"No"};
    if (holds(u"buttonsYesNoCancel")) buttons.push_back(u"Cancel");
    const bool isAboutEdits = buttons.size() > 1 && holds(u"appl");
    // While the count is above 0 the user has no steps, only the frame and the device. One
    // question in three gets one to three of them, and from the depth of 3 on none, or questions
    // inside of questions might never end.
    ++questions_;
    // The notifications go on under a question.
    for (int i = depth_ < 3 && Below(3) == 0 ? 1 + Below(3) : 0; i > 0; --i) {
      Step(u"a question");
      Serve(Below(30));
    }
    --questions_;
    const Text answer = OneOf(buttons);
    Note(u"# answered: " + answer + (isAboutEdits ? u", about the edits" : u""));
    if (isAboutEdits && answer == u"Yes") ledger_.Apply(Surely);
    // With two buttons Ok means going on without the edits. Cancel keeps them, so the ledger stays
    // as it is.
    if (isAboutEdits && (answer == u"No" || answer == u"Ok")) ledger_.Discard();
    return u"button" + answer;
  }

  // ----------------------------------------------------------------------------------------- the frame and the device

  void Wait() {
    constexpr std::uint32_t kTimes[] = {500, 1000, 5000, 10000, 10000, 61000};
    const std::uint32_t time = OneOf(kTimes);
    Note(u"wait " + Printed(time));
    Gui::Clock::Advance(time);
  }
  void Close(const Text& name) {
    if (!host_.IsOpen(name)) return;
    Note(u"close " + name);
    if (name == host_.FrontName()) CommitEntry(Perhaps);
    host_.Close(name);
  }
  void CloseAny() { Close(Below(2) == 0 ? host_.FrontName() : Text(OneOf(kControls))); }
  void Reopen() {
    const Text name = host_.FrontName();
    Close(name);
    // The end may have come in a step inside the closing, and then nothing may be opened any more.
    if (!name.empty() && !isEnding_) Show(name);
  }

  void Transfer(const Text& name, decltype(&IDtmOnlineParameter::UploadRequest) request) {
    // The number of the step keeps the names of the transfers apart. Cancel uses the last one,
    // even if that transfer is already over.
    transfer_ = Format(u"transfer %d", steps_);
    Note(Format(u"dtm %s {%s} {}", name, transfer_));
    VARIANT_BOOL accepted = VARIANT_FALSE;
    ((*frame_.Dtm<IDtmOnlineParameter>()).*request)(Text(transfer_), {}, &accepted);
  }
  void Upload() {
    // The ledger must know of the upload before the request, as reads can start during the call.
    // The same goes for the download and its writes.
    ledger_.BeginUpload();
    Transfer(u"UploadRequest", &IDtmOnlineParameter::UploadRequest);
  }
  void Download() {
    ledger_.BeginDownload();
    Transfer(u"DownloadRequest", &IDtmOnlineParameter::DownloadRequest);
  }
  void Cancel() {
    Note(u"dtm CancelAction " + Printed(transfer_));
    VARIANT_BOOL done = VARIANT_FALSE;
    frame_.Dtm<IDtmOnlineParameter>()->CancelAction(transfer_, &done);
  }
  void Disconnect() {
    // The flag is set only if the other conditions let the step through, and stays until Settle.
    // Until then it holds off a second disconnection and also an end.
    if (isEnding_ || !frame_.HasCommunication() || std::exchange(isDisconnecting_, true)) return;
    Note(u"offline");
    frame_.GoOffline();
  }
  void End() {
    // From here on the user's steps are barred, until Settle finds the DTM still there or Restart
    // has a new one.
    if (isDisconnecting_ || std::exchange(isEnding_, true)) return;
    Note(u"stop");
    CommitEntry(Perhaps);
    frame_.Stop();
  }
  /// Both are English; each change has the controls rebuild themselves.
  void ChangeLanguage() {
    language_ = language_ == 9 ? 1033 : 9;
    Note(u"dtm SetLanguage " + Printed(language_));
    VARIANT_BOOL accepted = VARIANT_FALSE;
    frame_.Dtm<IDtm>()->SetLanguage(language_, &accepted);
  }
  void RefuseLock() {
    Note(u"frame refuse LockDataSet");
    frame_.journal->Refuse(u"LockDataSet");
  }

  void Abort() {
    Note(u"device abort");
    frame_.communication->BreakConnection();
  }
  void ExchangeDevice() {
    isOtherDevice_ = !isOtherDevice_;
    Note(isOtherDevice_ ? u"device set 411 0099" : u"device set 411 0001");
    // The value changes before the connection breaks, so whoever connects next meets the other
    // device. A second call changes it back, which Rest relies on.
    frame_.communication->device.blocks.Set(411, {0, static_cast<std::uint8_t>(isOtherDevice_ ? 0x99 : 1)});
    Abort();
  }
  void Refuse() {
    const Setting* const setting = ledger_.Find(Focus().name);
    const Text target = setting ? Printed(setting->object) : Text(Below(2) == 0 ? u"*" : u"connect");
    Note(u"device refuse " + target + u" 6 3");
    frame_.communication->Treat(target, {.kind = StandIn::Treatment::Refuse, .error = {6, 3}});
  }

  // The request is only noted here. Print fetches the document later, from outside the
  // notification.
  void OnPrint(const Text& functionCall) override { printouts_.push_back(functionCall); }
  void OnErrorMessage(const Text&) override {}
  void OnProgress(const Text&, int, bool) override {}
  void OnTransferFinished(bool) override {}
  void OnFunctionsChanged() override {}
  void OnOnlineStateChanged(bool) override {}
  void OnSaved(bool) override {}

  // ---------------------------------------------------------------------------------------------------- what must hold

  void Serve(std::uint32_t milliseconds) { WaitUntilSettled(milliseconds); }

  void GoOnHastily() {
    if (Below(2) == 0) Serve(Below(5));
    // A step planned inside a call may have begun the end while the work was served.
    if (isEnding_) return Settle();
    ledger_.CheckDataSet();
  }

  /// Lets all work end. A DTM that has ended is followed by one with the project that it has left.
  void Settle() {
    Note(u"settle");
    // Steps can come out of the waiting and the printing and make new work, so this repeats until
    // a pass takes no step. Starting at -1 makes sure of the first pass.
    for (int before = -1; std::exchange(before, steps_) != steps_;) {
      ASSERT_TRUE(WaitUntilSettled(120000)) << "it does not end";
      StandIn::SettleWithWindows();
      Print();
    }
    if (!frame_.HasDtm()) return Restart();
    isEnding_ = isDisconnecting_ = false;
    ledger_.CheckDataSet();
    // Now that nothing is running, a commit that is still owed must have reached the device or
    // have been reported as failed.
    ledger_.Close();
    EXPECT_EQ(complaints_.Take(), "");
  }

  void Print() {
    const bool wasUserBusy = std::exchange(isUserBusy_, true);
    // The list is taken away first, so a request that comes during the printing goes into a new
    // one and does not disturb the loop.
    for (const Text& functionCall : std::exchange(printouts_, {})) {
      Text document;
      if (frame_.HasDtm()) frame_.Dtm<IDtmDocumentation>()->GetDocumentation(functionCall, &document);
    }
    isUserBusy_ = wasUserBusy;
    StandIn::SettleWithWindows();
  }

  void Restart() {
    // Plans and faults must go first, because the start and the connection below have to succeed.
    planned_.clear();
    plant_.Calm();
    EXPECT_EQ(Gui::Application::WindowCount(), 0);
    EXPECT_EQ(Gui::Application::TimerCount(), 0);
    const Text level = Below(6) == 0 ? u"observer" : u"maintenance";
    Note(u"start " + level + u" project\nonline");
    ++restarts_;
    frame_.journal->Clear();
    ASSERT_TRUE(frame_.Start(level, frame_.projectFile));
    frame_.GoOnline();
    ledger_.Discard();  // a failed upload may have given edits back when their control was gone
    // The data set has to come back from the project with what was applied. An interrupted upload
    // still counts as running here, so its values are allowed until Settle closes the ledger.
    ledger_.CheckDataSet();
    isEnding_ = false;
    Settle();
    // The controls went with the old DTM, so the user needs new ones in front of him.
    for (int i = 0; i < 3; ++i) ShowAny();
  }

  /// The end of all faults. The control in front must be of use again, and tell the truth.
  void Rest() {
    // The work under way ends with its faults still in force. Only then are they lifted, and what
    // follows has to work without them.
    Settle();
    planned_.clear();
    plant_.Calm();
    Note(u"# all is well again");
    if (isOtherDevice_) ExchangeDevice();
    if (!frame_.HasCommunication()) {
      Note(u"online");
      frame_.GoOnline();
    }
    Settle();
    const std::vector<Thing> things = Screen();
    for (const Thing& thing : things) {
      const bool isWayOn = thing.kind == u"entry" || thing.text == u"Cancel" || thing.text == u"Close";
      // Whatever has failed before, the tree and the ways out of a dialog must not stay locked.
      ASSERT_FALSE(isWayOn && thing.disabled) << thing.Line();
      CheckField(thing, things);
    }
    if (!host_.Front()) ShowAny();
    frame_.journal->Clear();
  }

  void CheckField(const Thing& field, const std::vector<Thing>& things) const {
    const Setting* const setting = ledger_.Find(field.name);
    // The field that he is still working in may hold text he has not committed, so it need not
    // agree with anything.
    if (!setting || (field.kind != u"edit" && field.kind != u"list") || field.window == entry_.window) return;
    const auto icon =
        std::ranges::find_if(things, [&](const Thing& thing) { return thing.icon && thing.name == field.name; });
    const bool isOffline = host_.FrontName() == u"offline";
    // Only a field whose icon claims a sound value is held to it. Offline an edit also counts as
    // sound, as the truth is then read with the pending edits.
    if (icon == things.end() || (icon->icon != kNothingToReport && !(isOffline && icon->icon == kModified))) return;
    const Text truth = isOffline ? ledger_.InDataSet(*setting, true) : ledger_.InDevice(*setting);
    const Text shown = setting->ValueOf(Content(field.window)).value_or(u"nothing");
    // Real numbers are compared with one decimal, since a field may show fewer digits than are
    // stored: 30.42 and 30.4 both become "30.4".
    const auto rounded = [&](const Text& value) {
      return setting->type.IsReal() ? Format(u"%.1f", std::atof(value.ToUtf8().c_str())) : value;
    };
    EXPECT_EQ(rounded(shown), rounded(truth)) << host_.FrontName() << ": " << field.Line() << ", " << icon->Line();
  }

  // The first member is built first and destroyed last, so a hang while the others are built or
  // destroyed is noticed too.
  Watchdog watchdog_;
  std::mt19937 random_;
  Plant plant_;
  StandIn::Frame& frame_ = plant_.frame;
  const Gui::Application application_{Gui::Application::Screen::Offscreen};
  Complaints complaints_;
  const DesktopStandIn desktop_{[](const Text&) {}};
  // The dialog is answered like a question of the DTM, so steps can come under it as well. Yes
  // gives a file, No an empty name.
  const Gui::SaveDialogStandIn saveDialog_{[this](const Gui::SaveDialog&) {
    return Ask(u"buttonsYesNo") == u"buttonYes" ? Text::FromUtf8(testing::TempDir() + "trace.csv") : Text();
  }};
  StandIn::ControlHost host_{frame_};
  Ledger ledger_{plant_};

  const std::vector<Fault> faults_ = DeviceFaults();
  std::vector<Planned> planned_;
  std::vector<Text> printouts_;  ///< that the DTM has asked for
  Entry entry_;
  Text transfer_;  ///< the last
  int steps_ = 0, depth_ = 0, questions_ = 0, restarts_ = 0;
  bool isUserBusy_ = false, isDisconnecting_ = false, isEnding_ = false, isOtherDevice_ = false;
  std::int32_t language_ = 1033;
};

TEST(RandomUser, GetsWhatHeCommittedAndNothingElse) {
  // What the DTM has to say of a failing device is no complaint.
  GetLogger().Configure(u"<Configuration outFile='/dev/null'/>");
  // Each walk has a user and a plant of its own, so its seed alone repeats its choices, without
  // the walks before it.
  TakeWalks([](std::uint32_t seed) { return RandomUser(seed).Run(); });
}

}  // namespace
