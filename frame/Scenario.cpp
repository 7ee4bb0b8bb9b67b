/*
 * Plays a scenario line by line against a frame and its DTM. PlayScenario splits the lines into
 * words, and Scenario::Run looks up the step in kSteps, or else in the additional steps, and runs
 * it. The steps leave their traces in the frame's journal, where the expectations search from
 * seen_ onwards. New lines also pass through React, which can run further steps in the middle of a
 * call; their errors are kept in failure_ until the surrounding step has ended. RunError carries
 * the exit code out, with the line number added.
 */
#include "frame/Scenario.h"

#include <algorithm>
#include <list>
#include <string>

#include "frame/DtmMethods.h"
#include "platform/desktop/Desktop.h"
#include "platform/text/Format.h"

namespace StandIn {

namespace {

class Scenario;

struct Step {
  // Two words with one blank for the steps of the device and the frame, the way Run puts them
  // together.
  std::u16string_view name;
  const char16_t* arguments;
  const char16_t* effect;  ///< for the help
  void (*run)(Scenario& scenario, Words& words);
};

/// One run through a scenario.
class Scenario {
 public:
  explicit Scenario(std::ostream& out) : frame(&out) {
    // React runs inside Journal::Add, so a reaction takes effect before the call that wrote the
    // line goes on.
    frame.journal->onLine = [this](const Text& line) { React(line); };
  }
  // The frame is the first member and is destroyed last, when reactions_ is already gone. A line
  // written then must no longer reach React.
  ~Scenario() { frame.journal->onLine = nullptr; }

  Frame frame;
  // Declared behind the frame it is made from, so it is destroyed before the frame.
  std::unique_ptr<IMoreSteps> moreSteps;

  void Run(Words words);
  /// Stops a DTM that is still there, and lets everything come to rest.
  void Finish();
  /// Runs the step, once, as soon as a new line holds the text.
  void When(const Text& text, const Text& step) { reactions_.push_back({text, step}); }
  /// The first line with the text behind the one that the last Expect found.
  std::optional<std::size_t> Find(const Text& text) const;
  void Expect(const Text& text);
  void ExpectCount(std::size_t count, const Text& text) const;
  /// What has been printed so far is out of the expectations' sight.
  void Mark() { seen_ = frame.journal->Lines().size(); }

 private:
  struct Reaction {
    Text text;
    Text step;
  };
  void React(const Text& line);
  /// Raises what went wrong where nothing could be raised.
  void CheckFailures();

  // Counts lines, so it is also the index of the first line still to be searched. Mark moves it to
  // the end of the journal.
  std::size_t seen_ = 0;  ///< up to the line that the last Expect found
  std::list<Reaction> reactions_;
  // A count and not a flag, because the step of a reaction can write lines that set off further
  // reactions.
  int runningReactions_ = 0;
  /// Of a reaction. It waits for the end of the step, for it must not pass through the DTM that made the call.
  std::optional<RunError> failure_;
  // Declared last, so that everything its callback uses exists before it and outlives it.
  const DesktopStandIn desktop_{[this](const Text& opened) {
    // The thread is checked first, because the journal may be touched on its own thread only. A
    // foreign call leaves no line, but CheckFailures raises it after the step.
    if (!frame.journal->IsForeignCall(u"OpenWithDesktop")) frame.journal->Add(u"desktop < " + Printed(opened));
  }};
};

// ---------------------------------------------------------------------------------------------- the steps' words

void Treat(Scenario& scenario, const Word& target, const Treatment& treatment) {
  if (!scenario.frame.communication->Treat(target.text, treatment)) {
    throw RunError(2, u"the device has no access " + target.text);
  }
}

std::uint32_t Size(const Word& word) { return static_cast<std::uint32_t>(word.Number()); }

/// "2005", or "MIB:401" in the management VFD.
std::pair<ObjectDictionary&, std::uint32_t> FindObject(Scenario& scenario, const Word& word) {
  Device& device = scenario.frame.communication->device;
  const std::size_t colon = word.text.find(u":");
  // "MIB:401" is object 401 of the VFD that the device finds under "MIB"; "2005" has no colon and
  // is object 2005 of the blocks. Whether the index exists is not checked here: Set creates a
  // missing object, while Read refuses it.
  ObjectDictionary* const vfd = colon == Text::npos ? &device.blocks : device.FindVfd(word.text.substr(0, colon));
  if (!vfd) throw RunError(2, u"the device has no object " + word.text);
  return {*vfd, Size({colon == Text::npos ? word.text : word.text.substr(colon + 1)})};
}

void SetObject(Scenario& scenario, Words& words) {
  const auto [vfd, index] = FindObject(scenario, words.Next());
  const Word hex = words.Next();
  const auto bytes = FromHex(hex.text);
  if (!bytes) throw RunError(2, u"not hexadecimal: " + hex.text);
  // Ignores the write protection and the member sizes, so a scenario can also give an object too
  // few or too many bytes.
  vfd.Set(index, *bytes);
}

void GetObject(Scenario& scenario, Words& words) {
  const Word word = words.Next();
  const auto [vfd, index] = FindObject(scenario, word);
  try {
    // The bytes go into the journal, where a later expectation can find them, for example as
    // "device 2005 -> 0A1B".
    scenario.frame.journal->Add(u"device " + word.text + u" -> " + ToHex(vfd.Read(index)));
  } catch (const FmsError&) {
    throw RunError(2, u"the device has no object " + word.text);
  }
}

void Refuse(Scenario& scenario, Words& words) {
  const Word target = words.Next();
  // The words are taken one statement at a time, for each Next moves on: "2005 6 7" means class 6
  // and code 7.
  const int errorClass = static_cast<int>(words.Next().Number());
  const int errorCode = static_cast<int>(words.Next().Number());
  Treat(scenario, target, {.kind = Treatment::Refuse, .error = {errorClass, errorCode}});
}

template <typename Value>
Value Choose(const Word& word, std::initializer_list<std::pair<std::u16string_view, Value>> choices) {
  for (const auto& [name, value] : choices) {
    if (word.Is(name)) return value;
  }
  // Any other word ends the run with exit code 2, so a misspelt choice is not mistaken for a
  // default.
  throw RunError(2, u"not one of the choices: " + word.text);
}

/// "Yes" and "yes" stand for "buttonYes".
Text ButtonName(const Text& word) {
  if (word.starts_with(u"button") || word == u"nobutton") return word;
  std::u16string name(word);
  // Subtracting 32 makes a lower-case ASCII letter upper-case: y (0x79) becomes Y (0x59), and
  // "yes" becomes "buttonYes". The other letters stay as they are.
  if (!name.empty() && name[0] >= u'a' && name[0] <= u'z') name[0] -= 32;
  return u"button" + Text(name);
}

/// A method of the frame that can refuse. A slip of the pen would refuse nothing, and nobody would see it.
Text FrameMethod(const Word& word) {
  // These have to be spelt as the frame passes them to Journal::Called, since the refusals are
  // looked up by exactly that name. A method that is to be refusable needs its entry here.
  constexpr std::u16string_view kMethods[] = {u"SaveRequest",
                                              u"LockDataSet",
                                              u"UnlockDataSet",
                                              u"GetXMLSchemaPath",
                                              u"OnParameterChanged",
                                              u"OnErrorMessage",
                                              u"OnProgress",
                                              u"OnUploadFinished",
                                              u"OnDownloadFinished",
                                              u"OnApplicationClosed",
                                              u"OnFunctionChanged",
                                              u"OnChannelFunctionChanged",
                                              u"OnPrint",
                                              u"OnNavigation",
                                              u"OnOnlineStateChanged",
                                              u"OnPreparedToRelease",
                                              u"OnPreparedToReleaseCommunication",
                                              u"OnInvokedFunctionFinished",
                                              u"OnScanResponse",
                                              u"OnStateChanged",
                                              u"OpenActiveXControlRequest",
                                              u"CloseActiveXControlRequest",
                                              u"UserDialog",
                                              u"GetChildNodes",
                                              u"CreateChild",
                                              u"DeleteChild",
                                              u"GetDtmForSystemTag",
                                              u"ReleaseDtmForSystemTag",
                                              u"OnStartTransaction",
                                              u"OnAuditTrailEvent",
                                              u"OnEndTransaction",
                                              u"ExplorerViewCall7",
                                              u"ExplorerViewCall9",
                                              u"ExplorerViewCall10",
                                              u"Abort",
                                              u"ConnectRequest",
                                              u"DisconnectRequest",
                                              u"TransactionRequest",
                                              u"GetSupportedProtocols",
                                              u"SequenceBegin",
                                              u"SequenceStart",
                                              u"SequenceEnd"};
  const std::size_t dot = word.text.find(u".");
  // Drops an interface name up to the first dot, because the journal keeps refusals under the bare
  // method name. A refusal therefore holds for this method on whatever interface it is called.
  const Text name = dot == Text::npos ? word.text : word.text.substr(dot + 1);
  if (std::ranges::find(kMethods, name.view()) == std::end(kMethods)) {
    throw RunError(2, u"the frame has no method " + word.text);
  }
  return name;
}

// Run finds a step here by its whole name, and PrintSteps prints the same rows in this order as
// help. The functions capture nothing, which lets them convert to the plain pointer in Step.
constexpr Step kSteps[] = {
    {u"start", u"LEVEL [FILE]", u"get a DTM ready to work, with a new data set or that in FILE",
     [](Scenario& s, Words& words) {
       const Text level = words.Next().text;
       s.frame.Start(level, words.AtEnd() ? Text() : words.Next().text);
     }},
    {u"online", u"", u"give it communication; it connects at its first access",
     [](Scenario& s, Words&) { s.frame.GoOnline(); }},
    {u"offline", u"", u"take the communication back", [](Scenario& s, Words&) { s.frame.GoOffline(); }},
    {u"stop", u"", u"the orderly end of the DTM", [](Scenario& s, Words&) { s.frame.Stop(); }},
    {u"new", u"", u"only create a DTM", [](Scenario& s, Words&) { s.frame.Create(); }},
    {u"release", u"", u"only let go of it", [](Scenario& s, Words&) { s.frame.Release(); }},
    {u"dtm", u"[INTERFACE.]METHOD ARGUMENT...", u"call it: TRUE, FALSE, numbers, {texts}, frame, null",
     [](Scenario& s, Words& words) {
       const Text method = words.Next().text;
       CallDtm(s.frame, method, words);
     }},
    {u"save", u"FILE", u"save its data set; the file \"full\" takes no bytes",
     [](Scenario& s, Words& words) { s.frame.Save(words.Next().text); }},
    {u"load", u"FILE", u"load its data set", [](Scenario& s, Words& words) { s.frame.Load(words.Next().text); }},
    {u"settle", u"[MS]", u"go on when nobody has anything to do; fail after 10000 ms or MS",
     [](Scenario&, Words& words) { words.AtEnd() ? Settle() : Settle(Size(words.Next())); }},
    {u"when", u"{TEXT} STEP", u"run STEP once, as soon as a line holds TEXT",
     [](Scenario& s, Words& words) {
       // The text is one word, in braces when it has blanks, and the rest of the line is the step.
       // That step is merely stored: a mistake in it shows when the reaction runs, not here.
       const Text text = words.Next().text;
       s.When(text, words.Rest());
     }},
    {u"open", u"PROGID [lock]", u"open a stand-in control, which may want the data set",
     [](Scenario& s, Words& words) {
       const Text progId = words.Next().text;
       s.frame.Open(progId, !words.AtEnd() && Choose<bool>(words.Next(), {{u"lock", true}}));
     }},
    {u"close", u"PROGID", u"have it closed",
     [](Scenario& s, Words& words) {
       const Text progId = words.Next().text;
       if (!s.frame.IsOpen(progId)) throw RunError(2, progId + u" is not open");
       s.frame.Close(progId);
     }},
    {u"device set", u"INDEX HEX", u"give an object other bytes; MIB:401 is one for management", SetObject},
    {u"device get", u"INDEX", u"show them", GetObject},
    {u"device refuse", u"INDEX CLASS CODE", u"refuse accesses to an object, to all (*), or connect, identify...",
     Refuse},
    {u"device silent", u"INDEX", u"do not answer them",
     [](Scenario& s, Words& words) { Treat(s, words.Next(), {.kind = Treatment::Ignore}); }},
    {u"device short", u"INDEX BYTES", u"answer with the first bytes only",
     [](Scenario& s, Words& words) {
       // Taken in a statement of its own, because C++ does not fix the order in which function
       // arguments are evaluated; the target and the number could change places.
       const Word target = words.Next();
       Treat(s, target, {.kind = Treatment::AnswerShort, .bytes = Size(words.Next())});
     }},
    {u"device late", u"INDEX MS", u"answer after some time",
     [](Scenario& s, Words& words) {
       const Word target = words.Next();
       Treat(s, target, {.kind = Treatment::AnswerLate, .delay = Size(words.Next())});
     }},
    {u"device ok", u"INDEX", u"answer again", [](Scenario& s, Words& words) { Treat(s, words.Next(), {}); }},
    {u"device abort", u"", u"the connection breaks",
     [](Scenario& s, Words&) { s.frame.communication->BreakConnection(); }},
    {u"frame version", u"1.2|1.2.1", u"which FDT the frame speaks; 1.2 at first",
     [](Scenario& s, Words& words) {
       s.frame.SetVersion121(Choose<bool>(words.Next(), {{u"1.2", false}, {u"1.2.1", true}}));
     }},
    {u"frame answer", u"BUTTON", u"what its user presses; at first what the question suggests",
     [](Scenario& s, Words& words) { s.frame.pressedButton = ButtonName(words.Next().text); }},
    {u"frame schemas", u"FOLDER", u"where it has its schemas; nowhere at first",
     [](Scenario& s, Words& words) { s.frame.schemaFolder = words.Next().text; }},
    {u"frame save", u"sync|later|fail", u"save when asked, a little later, or into \"full\"",
     [](Scenario& s, Words& words) {
       s.frame.saving = Choose<Frame::Saving>(
           words.Next(),
           {{u"sync", Frame::Saving::Inside}, {u"later", Frame::Saving::Later}, {u"fail", Frame::Saving::Full}});
     }},
    {u"frame refuse", u"METHOD [HRESULT]", u"answer FALSE, or fail",
     [](Scenario& s, Words& words) {
       const Text method = FrameMethod(words.Next());
       // S_OK stands for the answer FALSE, so a refusal without a number does not make the call
       // itself fail.
       s.frame.journal->Refuse(method, words.AtEnd() ? S_OK : static_cast<HRESULT>(words.Next().Number()));
     }},
    {u"frame allow", u"METHOD", u"do as asked again",
     [](Scenario& s, Words& words) { s.frame.journal->Allow(FrameMethod(words.Next())); }},
    {u"expect", u"TEXT", u"a line behind the one found last has to hold TEXT",
     [](Scenario& s, Words& words) { s.Expect(words.Rest()); }},
    {u"expect-not", u"TEXT", u"none of them may hold it",
     [](Scenario& s, Words& words) {
       // Leaves seen_ where it is, so the next expectation searches the same lines again.
       const Text text = words.Rest();
       if (const auto line = s.Find(text)) {
         throw RunError(1, u"unexpected: " + text + u"\n  in line: " + s.frame.journal->Lines()[*line]);
       }
     }},
    {u"expect-count", u"N TEXT", u"exactly N of them hold it; the next expectation sees them all again",
     [](Scenario& s, Words& words) {
       // Has to be read before Rest, which takes all the words that are left.
       const std::uint32_t count = Size(words.Next());
       s.ExpectCount(count, words.Rest());
     }},
    {u"mark", u"", u"expectations see only the lines from here on", [](Scenario& s, Words&) { s.Mark(); }},
};

// --------------------------------------------------------------------------------------------------- their run

void Scenario::Run(Words words) {
  // An empty line is allowed and does nothing.
  if (words.AtEnd()) return;
  Text name = words.Next().text;
  // Joins "device" and "set" to "device set", the form in which kSteps has it.
  if (name == u"device" || name == u"frame") name += u" " + words.Next().text;
  const auto step = std::ranges::find(kSteps, name.view(), &Step::name);
  // The table is asked first, so additional steps cannot replace one of its names. They are also
  // told whether they run within a reaction.
  if (step != std::end(kSteps)) {
    step->run(*this, words);
  } else if (!moreSteps || !moreSteps->Run(name, words, runningReactions_ > 0)) {
    throw RunError(2, u"no such step: " + name);
  }
  // Can be checked only now, since each step takes as many words as it needs. The step has taken
  // effect by then.
  if (!words.AtEnd()) throw RunError(2, u"too many words");
  // Within a reaction this raises what an inner reaction left behind; React catches it and stores
  // it again, so it travels outwards until the outermost step raises it.
  CheckFailures();
}

void Scenario::CheckFailures() {
  // The exchange empties failure_ before the throw, so one failure is raised once. The foreign
  // call below is not reset.
  if (failure_) throw *std::exchange(failure_, {});
  if (const char16_t* method = frame.journal->ForeignCall()) {
    throw RunError(2, Text(method) + u" reached the frame on a foreign thread");
  }
}

void Scenario::Finish() {
  // Comes first, so that the lines written while the DTM stops no longer run any steps.
  reactions_.clear();
  frame.BeHelpful();
  if (moreSteps) moreSteps->Finish();
  if (frame.HasDtm()) frame.Stop();
  // The result is not looked at: unlike the step "settle", the end does not fail when something is
  // still busy after 10000 ms. The failures are checked afterwards, because this wait may still
  // bring some.
  WaitUntilSettled(10000);
  CheckFailures();
}

void Scenario::React(const Text& line) {
  const auto awaited = [&](const Reaction& reaction) { return line.find(reaction.text) != Text::npos; };
  // Searches from the front after every step, because the step may have changed the list. A
  // reaction that it adds is tried on this same line, too.
  for (auto next = std::ranges::find_if(reactions_, awaited); next != reactions_.end();
       next = std::ranges::find_if(reactions_, awaited)) {
    // Copied, because erase destroys the reaction that holds it.
    const Text step = next->step;
    // Has to happen before the step runs. A line of the step that holds the same text would
    // otherwise set off the same reaction again, without end.
    reactions_.erase(next);
    ++runningReactions_;
    try {
      Run(Words(step));
    } catch (const RunError& error) {
      // The first failure is kept, as later ones may only follow from it.
      if (!failure_) failure_ = error;
    }
    --runningReactions_;
  }
}

std::optional<std::size_t> Scenario::Find(const Text& text) const {
  const std::vector<Text>& lines = frame.journal->Lines();
  // Needs seen_ to be no larger than the number of lines, so the journal must not be cleared
  // during a scenario. The result counts from the start of the journal, not from seen_.
  const auto found = std::find_if(lines.begin() + static_cast<std::ptrdiff_t>(seen_), lines.end(),
                                  [&](const Text& line) { return line.find(text) != Text::npos; });
  return found == lines.end() ? std::nullopt : std::optional(static_cast<std::size_t>(found - lines.begin()));
}

void Scenario::Expect(const Text& text) {
  const auto line = Find(text);
  if (!line) {
    const std::vector<Text>& lines = frame.journal->Lines();
    // Names the line where the search began, which is the last one found or the last one before a
    // mark.
    const Text behind = seen_ == 0 ? Text(u"in the whole output") : u"behind the line: " + lines[seen_ - 1];
    throw RunError(1, u"missing: " + text + u"\n  " + behind);
  }
  // Steps past the line found, so that one line cannot meet two expectations: after a match at
  // index 4 the next search begins at 5.
  seen_ = *line + 1;
}

void Scenario::ExpectCount(std::size_t count, const Text& text) const {
  const std::vector<Text>& lines = frame.journal->Lines();
  const auto found = std::count_if(lines.begin() + static_cast<std::ptrdiff_t>(seen_), lines.end(),
                                   [&](const Text& line) { return line.find(text) != Text::npos; });
  // Compares a signed with an unsigned number by value, without converting either.
  if (std::cmp_not_equal(found, count)) throw RunError(1, Format(u"%d times, not %u: %s", found, count, text));
}

}  // namespace

void Settle(std::uint32_t limit) {
  // Exit code 1, as for an expectation that was not met.
  if (!WaitUntilSettled(limit)) throw RunError(1, u"still busy after " + Printed(limit) + u" ms");
}

void PlayScenario(std::istream& steps, const std::string& name, std::ostream& out,
                  const std::function<void(Frame&)>& setUp, const MakeMoreSteps& moreSteps) {
  Scenario scenario(out);
  // The additional steps are made before the set-up, and both come before the first line is read.
  if (moreSteps) scenario.moreSteps = moreSteps(scenario.frame);
  if (setUp) setUp(scenario.frame);
  int number = 0;
  // Puts the scenario's name and line in front, as in "name:12: reason", and keeps the exit code.
  const auto fail = [&](int exitCode, const std::string& reason) {
    throw RunError(exitCode, Text::FromUtf8(name + ":" + std::to_string(number) + ": " + reason));
  };
  try {
    for (std::string line; std::getline(steps, line);) {
      // Counts empty lines as well, so the number fits the file. An error in Finish is reported
      // with the last line's number.
      ++number;
      scenario.Run(Words(Text::FromUtf8(line)));
    }
    // Reached when every line has passed. After an error the orderly end is left out, and the
    // destructors clear up.
    scenario.Finish();
  } catch (const RunError& error) {
    fail(error.exitCode, error.what());
  } catch (const ComError& error) {  // by work of the DTM that the frame's message loop ran
    fail(2, error.ErrorMessage().ToUtf8());
  }
}

void PrintSteps(std::ostream& out) {
  for (const Step& step : kSteps) PrintStep(out, step.name, step.arguments, step.effect);
}

void PrintStep(std::ostream& out, const Text& name, const Text& arguments, const Text& effect) {
  // Pads name and arguments to 39 characters; a longer pair is not cut but pushes its effect to
  // the right.
  out << Format(u"  %-39s %s", name + u" " + arguments, effect) << "\n";
}

}  // namespace StandIn
