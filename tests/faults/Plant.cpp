/*
 * Sets up a frame and its DTM with applied tags in a fresh project, and lets a fault strike at one
 * line of the journal. OnLine counts the lines that begin with the chosen text and runs the action
 * at the chosen number, inside the call that the line tells of. ForEachStep first runs a story
 * without a fault to count its steps, then once more for each step it picks. Calm ends the
 * counting but keeps the count and the hit, which are read afterwards.
 */
#include "tests/faults/Plant.h"

#include <cstdlib>
#include <filesystem>

#include "interfaces/EditSessionCommands.h"
#include "platform/text/Format.h"
#include "platform/text/Paths.h"

using StandIn::Treatment;

Plant::Plant() {
  frame.projectFile = Text::FromUtf8(testing::TempDir() + "Plant.project");
  std::filesystem::remove(NativePath(frame.projectFile));
  EXPECT_TRUE(frame.Start(u"maintenance"));
  frame.Open(kOfflineControlProgId, true);
  const auto access = frame.Dtm<IParameterAccess>();
  for (const int block : {2, 4, 5, 6, 7, 8, 9, 10}) {
    // Block 4 gives the id 0x04102000 and the text "Block 4".
    access->SetEngineeringValue(kOfflineApplication, block << 24 | 0x102000, Format(u"Block %d", block), nullptr);
  }
  VARIANT_BOOL ignored;
  access->ManageEditSession(kOfflineApplication, EditSession::kApply, {}, &ignored);
  frame.Close(kOfflineControlProgId);
  frame.GoOnline();
  frame.journal->Clear();
  frame.journal->onLine = [this](const Text& line) { OnLine(line); };
}

Plant::~Plant() {
  Calm();
  frame.journal->onLine = nullptr;
  if (frame.HasDtm()) frame.Stop();
  EXPECT_EQ(Count(u"Release -> 0x00000000 0"), 1) << "the DTM did not go";
  EXPECT_EQ(frame.journal->ForeignCall(), nullptr);
}

void Plant::At(const Text& start, int number, std::function<void()> action) {
  start_ = start;
  number_ = number;
  action_ = std::move(action);
}

void Plant::OnLine(const Text& line) {
  // The thread that has the device is inside its call to the frame, so nobody looks at the limits.
  if (line.starts_with(kAccess)) SetTimeLimits({.initiatePause = 1});
  // A line that does not begin with the text is not counted. The count rises before the action
  // runs, so lines that the action causes cannot strike again. With number -1 nothing strikes and
  // the whole story is counted.
  if (start_.empty() || !line.starts_with(start_) || steps_++ != number_) return;
  hit_ = line;
  action_();
}

void Plant::Calm() {
  EXPECT_TRUE(WaitUntilSettled(30000)) << "it hangs";
  start_ = {};
  frame.BeHelpful();
  frame.communication->alter = nullptr;
}

int Plant::Count(const Text& start) const {
  return static_cast<int>(
      std::ranges::count_if(frame.journal->Lines(), [&](const Text& line) { return line.starts_with(start); }));
}

bool Plant::HasSaved(const Text& values) const {
  return ReadWholeFile(frame.projectFile).value().find((u"<OfflineData>" + values + u"</OfflineData>").ToUtf16Le()) !=
         std::string::npos;
}

std::vector<StandIn::Bytes> Plant::Objects() const {
  const StandIn::ObjectDictionary& blocks = frame.communication->device.blocks;
  std::vector<StandIn::Bytes> objects;
  for (const std::uint32_t index : blocks.Indexes()) objects.push_back(blocks.Read(index));
  return objects;
}

namespace {

void Treat(Plant& plant, const Treatment& treatment) { plant.frame.communication->TreatOnce(treatment); }

/// Changes the next answer on its way.
template <void (*change)(Text& document)>
void Damage(Plant& plant) {
  plant.frame.communication->alter = [isNext = true](Text& document) mutable {
    // True only at the first call; later answers pass unchanged.
    if (std::exchange(isNext, false)) change(document);
  };
}

void DropLastByte(Text& document) {
  constexpr std::u16string_view kData = u"byteArray='";
  const std::size_t data = document.find(kData);
  if (data == Text::npos) return;
  const std::size_t end = document.find(u"'", data + kData.size());
  // byteArray='0A0B' becomes byteArray='0A': the last two digits before the quote go.
  document = document.substr(0, end - 2) + document.substr(end);
}

void DropSecondHalf(Text& document) { document = document.substr(0, document.size() / 2); }

}  // namespace

std::vector<Fault> DeviceFaults() {
  return {
      {"Cut", [](Plant& plant) { plant.frame.communication->BreakConnection(); }},
      {"Refused",
       [](Plant& plant) {
         Treat(plant, {.kind = Treatment::Refuse, .error = {6, 3}});
       },
       Fault::Ruins, true},
      {"Slow", [](Plant& plant) { Treat(plant, {.kind = Treatment::AnswerLate, .delay = 2}); }, Fault::Harmless},
      {"Unanswered",
       [](Plant& plant) {
         // OnLine sets the usual limits at each access before it strikes, so these short ones end
         // with the next access.
         plant.LosePatience();
         Treat(plant, {.kind = Treatment::Ignore});
       }},
      {"AnsweredTooLate",
       [](Plant& plant) {
         plant.LosePatience();
         Treat(plant, {.kind = Treatment::AnswerWithNext});
       }},
      {"Empty", [](Plant& plant) { Treat(plant, {.kind = Treatment::AnswerShort, .bytes = 0}); }, Fault::Shortens,
       true},
      {"OneByteShort", Damage<DropLastByte>, Fault::Shortens},
      {"HalfADocument", Damage<DropSecondHalf>},
  };
}

void Sweep::ForEachStep(const Text& start, const std::function<void(Plant&)>& story,
                        const std::function<void(Plant&)>& prepare) {
  const auto run = [&](int step) {
    Plant plant;
    if (prepare) prepare(plant);
    plant.At(start, step, [&] { GetParam().strike(plant); });
    story(plant);
    // A step counted in the first run must come again, or the fault has not struck.
    EXPECT_EQ(plant.Hit().empty(), step < 0);
    if (HasFailure()) ADD_FAILURE() << "The fault came at step " << step << ": " << plant.Hit();
    return plant.Steps();
  };
  const int steps = run(-1);
  EXPECT_GT(steps, 0);
  // Each step of the beginning is one of a kind: connect, identify, initiate, the four values of the identity.
  constexpr int kBeginning = 8;
  const char* const setting = std::getenv("FAULT_STRIDE");
  // Text that is no number gives 0 from atoi, and max makes it 1, so the division below does not
  // meet zero.
  const int stride = setting ? std::max(std::atoi(setting), 1) : 1;
  for (int step = 0; step < steps && !HasFailure(); ++step) {
    // Counted from the end, so the last step is among them: 20 steps with stride 5 take 0 to 7, 9,
    // 14 and 19.
    if (step < kBeginning || (steps - 1 - step) % stride == 0) run(step);
  }
}

void Sweep::ExpectOutcome(const Plant& plant, bool succeeded) const {
  const Text& hit = plant.Hit();
  // What it takes to open the way to a VFD is tried twice.
  const bool isRepeated = hit.starts_with(u"device < identify") || hit.starts_with(u"device < initiate");
  const Fault::Kind kind = GetParam().kind;
  const bool isRuined = kind == Fault::Shortens ? hit.starts_with(u"device < read") : kind == Fault::Ruins;
  // Without a hit, success is due. Empty at a write is harmless and at a read ruins the transfer,
  // while a refused identify is made good by the second try.
  EXPECT_EQ(succeeded, hit.empty() || !isRuined || isRepeated);
  EXPECT_EQ(plant.Count(u"frame < OnErrorMessage") == 0, succeeded);
}
