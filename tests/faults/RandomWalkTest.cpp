/*
 * Keeps for three tags a model of the texts that the data set and the device may hold, and
 * compares the DTM with it. In each round Plan lays steps in wait for lines of the journal, Step
 * takes others at once, and Rest waits for the end, looks at what is owed and clears the journal
 * for the next round. Hear gets each line, checks writes against the model and may take a waiting
 * step inside the DTM's call. Steps can thus nest, so the model holds sets of texts where the
 * order is open.
 */
#include <iostream>
#include <random>

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/documents/FunctionCall.h"
#include "interfaces/EditSessionCommands.h"
#include "platform/text/Format.h"
#include "tests/faults/Plant.h"
#include "tests/faults/Walks.h"

// All that a user, a frame and a device do, in any order and also inside the DTM's calls to the frame. Each walk has a
// seed of its own, which chooses its steps; how they meet the DTM's threads differs from run to run, so a failure
// prints what happened.

namespace {

using StandIn::Treatment;

/// A segment's tag, and what the user may expect of it. Each text is typed once.
struct Tag {
  ParameterId id;
  std::uint32_t object;

  Text edit = {};                    ///< that the data set must show
  std::set<Text> droppedEdits = {};  ///< that a transfer was allowed to drop; they may have stayed or come back
  std::set<Text> applied = {};       ///< the data set must have one of them,
  int appliedAt = 0;                 ///< unless an upload that was asked for after this step
  bool isUploaded = false;           ///< has ended
  std::set<Text> writable = {};      ///< what the device may get
  Text owedWrite = {};               ///< accepted, and not seen on the bus yet
  bool isReadOwed = false;
};

struct Transfer {
  bool isUpload;
  int requestedAt;
  bool isCanceled = false;
  int ends = 0;
};

class Walk {
 public:
  explicit Walk(std::uint32_t seed) : watchdog_(seed), random_(seed) {
    for (Tag& tag : tags_) {
      tag.applied = {Applied(tag)};
      // The device starts with other tags than the data set, and an upload makes them the applied
      // ones.
      tag.writable = {Applied(tag), InDevice(tag)};
    }
    frame_.pressedButton = u"buttonOk";
    frame_.Open(kOnlineControlProgId, false);
    if (hasEditor_) frame_.Open(kOfflineControlProgId, true);
    Text functions;
    frame_.Dtm<IDtm>()->GetFunctions(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml'/>", &functions);
    // The plant's handler is copied before it is replaced and still runs first, as it sets the
    // time limits.
    frame_.journal->onLine = [this, plantsOwn = frame_.journal->onLine](const Text& line) {
      plantsOwn(line);
      Hear(line);
    };
  }
  // tags_ and planned_, which Hear uses, are destroyed before plant_, whose own end can still
  // write lines.
  ~Walk() { frame_.journal->onLine = nullptr; }

  /// Returns the number of steps.
  int Run() {
    for (int round = 0; round < 8 && !testing::Test::HasFailure(); ++round) {
      for (int i = Below(6); i > 0; --i) Plan();
      for (int i = 1 + Below(4); i > 0; --i) Step({});
      Rest();
    }
    const Text values = plant_.Values();
    frame_.Stop();
    EXPECT_TRUE(plant_.HasSaved(values));
    return steps_;
  }

 private:
  // The limit must be above 0. Plain remainders of mt19937 give the same choices for a seed with
  // every standard library, which its distributions do not promise.
  int Below(int limit) { return static_cast<int>(random_() % static_cast<std::uint32_t>(limit)); }
  Tag& AnyTag() { return tags_[Below(std::size(tags_))]; }
  // Calls within one step agree only until a nested step raises steps_, so a text that is needed
  // after a call to the DTM must be kept.
  Text NewText() const { return Format(u"step %d", steps_); }

  // --------------------------------------------------------------------------------------------------------- the steps

  void Step(const Text& inside) {
    static constexpr struct {
      const char16_t* name;
      int weight;
      void (Walk::*take)();
    } kSteps[] = {
        {u"edit", 5, &Walk::Edit},
        {u"apply", 4, &Walk::Apply},
        {u"apply when asked", 1, &Walk::ApplyWhenAsked},
        {u"apply one value", 3, &Walk::ApplyOneValue},
        {u"discard", 1, &Walk::Discard},
        {u"upload", 4, &Walk::Upload},
        {u"download", 4, &Walk::Download},
        {u"cancel", 2, &Walk::Cancel},
        {u"write", 4, &Walk::Write},
        {u"read", 2, &Walk::Read},
        {u"read the status", 1, &Walk::ReadStatus},
        {u"open a session", 2, &Walk::OpenSession},
        {u"print", 2, &Walk::Print},
        {u"get the parameters", 1, &Walk::GetParameters},
        {u"save", 1, &Walk::Save},
        {u"abort", 1, &Walk::Abort},
        {u"unplug the device", 1, &Walk::Unplug},
        {u"exchange the device", 1, &Walk::ExchangeDevice},
        {u"the device refuses", 1, &Walk::RefuseAccess},
        {u"the frame refuses the lock", 1, &Walk::RefuseLock},
        {u"the frame saves later", 1, &Walk::SaveLater},
        {u"go offline", 1, &Walk::GoOffline},
    };
    int total = 0;
    for (const auto& step : kSteps) total += step.weight;
    const auto* step = kSteps;
    // Walks down the weights: a choice of 7 passes edit with its 5, leaves 2, and 2 is below the 4
    // of apply. The choice is below the total, so the loop stops inside the table.
    for (int choice = Below(total); choice >= step->weight; ++step) choice -= step->weight;
    watchdog_.Note(Format(u"%d: %s%s", ++steps_, step->name, inside.empty() ? Text() : u", inside " + inside));
    (this->*step->take)();
    for (const Tag& tag : tags_) {
      if (!tag.edit.empty()) ExpectText(Shown(tag), {tag.edit}, u"an edit is gone");
    }
  }

  /// A step inside one of the next calls of a kind.
  void Plan() {
    static constexpr const char16_t* kCalls[] = {
        kAccess,       kAccess,        u"device < read 2",     u"device < write 2",
        u"frame < ",   u"frame < On",  u"frame < SaveRequest", u"frame < OnOnlineStateChanged",
        u"VXMOnline.", u"frame < Lock"};
    constexpr int kDistances[] = {1, 3, 10, 100};
    const char16_t* const call = kCalls[Below(std::size(kCalls))];
    // The distance is below a limit that is itself drawn, so near calls are more likely: a limit
    // of 1 means the next such call, one of 100 up to 99 calls later.
    planned_.push_back({call, Below(kDistances[Below(std::size(kDistances))])});
  }

  bool Command(std::int32_t application, std::int32_t command, const Text& text = {}) {
    VARIANT_BOOL result = VARIANT_FALSE;
    EXPECT_EQ(frame_.Dtm<IParameterAccess>()->ManageEditSession(application, command, text, &result), S_OK);
    return result == VARIANT_TRUE;
  }
  void Type(std::int32_t application, const Tag& tag) {
    Text refusal;
    frame_.Dtm<IParameterAccess>()->SetEngineeringValue(application, tag.id, NewText(), &refusal);
    EXPECT_EQ(refusal, u"");
  }

  // What the user expects changes before the DTM is called: further steps may come inside that call.

  void ExpectEditsApplied() {
    // Set, not added to: an apply starts the question anew. Without an editor a save is owed only
    // once a transfer has the lock, which Hear notices.
    isSaveOwed_ = hasEditor_;
    for (Tag& tag : tags_) {
      if (!tag.edit.empty()) {
        // An edit of "step 5" becomes the only text allowed in the data set, and an older upload
        // no longer counts.
        tag.applied = {std::exchange(tag.edit, {})};
        tag.appliedAt = steps_;
        tag.isUploaded = false;
      } else {
        // Without a new edit, one that a transfer was allowed to drop may still have been there,
        // and is applied now.
        tag.applied.insert(tag.droppedEdits.begin(), tag.droppedEdits.end());
      }
      // This set only grows, since a transfer or write under way may still carry an earlier text.
      tag.writable.insert(tag.applied.begin(), tag.applied.end());
    }
  }
  void AllowEditsDropped() {
    for (Tag& tag : tags_) {
      if (!tag.edit.empty()) tag.droppedEdits.insert(std::exchange(tag.edit, {}));
    }
  }

  void Edit() {
    Tag& tag = AnyTag();
    tag.edit = NewText();
    Type(kOfflineApplication, tag);
  }
  void Apply() {
    ExpectEditsApplied();
    Command(kOfflineApplication, EditSession::kApply);
  }
  void ApplyWhenAsked() {
    const auto planned = std::exchange(planned_, {});  // the user does nothing else while he is asked
    ExpectEditsApplied();
    frame_.pressedButton = u"buttonYes";
    Command(kOfflineApplication, EditSession::kAskToApply);
    frame_.pressedButton = u"buttonOk";
    planned_ = planned;
  }
  void ApplyOneValue() {
    Tag& tag = AnyTag();
    tag.edit = NewText();
    // The other tags' edits count as applied too, not only this value.
    ExpectEditsApplied();
    Command(kOnlineApplication, EditSession::kApplyData,
            Format(u"<ApplyData parameterId='%u' newValue='%s'/>", tag.id, NewText()));
  }
  void Discard() {
    for (Tag& tag : tags_) {
      tag.edit = {};
      // A discarded edit must not come back, so the next apply does not allow it either.
      tag.droppedEdits = {};
    }
    Command(kOfflineApplication, EditSession::kDiscard);
  }

  void Request(bool isUpload) {
    const Text id = NewText();
    // Entered before the request, because HearEnd looks the id up and the end may come inside the
    // call. A refused request owes no end and is taken out again.
    transfers_[id] = {isUpload, steps_};
    AllowEditsDropped();
    const auto request = isUpload ? &IDtmOnlineParameter::UploadRequest : &IDtmOnlineParameter::DownloadRequest;
    VARIANT_BOOL accepted = VARIANT_FALSE;
    ((*frame_.Dtm<IDtmOnlineParameter>()).*request)(id, {}, &accepted);
    AllowEditsDropped();  // those made while the user was asked about them
    if (accepted != VARIANT_TRUE) transfers_.erase(id);
  }
  void Upload() { Request(true); }
  void Download() { Request(false); }
  void Cancel() {
    if (transfers_.empty()) return;
    auto& [id, transfer] = *std::next(transfers_.begin(), Below(static_cast<int>(transfers_.size())));
    // From here on Rest accepts one end or none. The transfer may already have ended.
    transfer.isCanceled = true;
    VARIANT_BOOL ignored;
    frame_.Dtm<IDtmOnlineParameter>()->CancelAction(Text(id), &ignored);
  }

  void Write() {
    Tag& tag = AnyTag();
    // A newer write to the same tag takes the place of one still owed, so just the last is
    // followed.
    tag.owedWrite = NewText();
    tag.writable.insert(NewText());
    Type(kOnlineApplication, tag);
    VARIANT_BOOL ignored;  // one that is not taken is reported like one that is dropped
    frame_.Dtm<IParameterAccess>()->WriteRequest(kOnlineApplication, {}, tag.id, VARIANT_FALSE, &ignored);
  }
  void Read() {
    Tag& tag = AnyTag();
    VARIANT_BOOL accepted = VARIANT_FALSE;
    frame_.Dtm<IParameterAccess>()->ReadRequest(kOnlineApplication, {}, tag.id, VARIANT_FALSE, &accepted);
    if (accepted == VARIANT_TRUE) tag.isReadOwed = true;
  }
  void ReadStatus() { Command(kOnlineApplication, EditSession::kReadDeviceStatus); }
  void OpenSession() {
    Variant ignored;
    frame_.Dtm<IDTMBaseServices>()->GetItem(u"IsIdentityCheckNeeded", &ignored);
    Command(kOnlineApplication, EditSession::kOpen);
  }

  void Print() {
    const int refusals = plant_.Count(kNotPrinted);
    const Text call = BuildFunctionCall(Below(3) == 0 ? kOfflineFunction : kOnlineFunction);
    Text document;
    EXPECT_EQ(frame_.Dtm<IDtmDocumentation>()->GetDocumentation(call, &document), S_OK);
    EXPECT_TRUE(!document.empty() || isLeaving_ || plant_.Count(kNotPrinted) > refusals) << "no printout, no word";
  }
  void GetParameters() {
    Text document;
    EXPECT_EQ(frame_.Dtm<IDtmParameter>()->GetParameters({}, &document), S_OK);
  }
  void Save() { EXPECT_EQ(frame_.Save(frame_.projectFile), S_OK); }

  void Abort() { frame_.communication->BreakConnection(); }
  void Unplug() {
    // Comes before the cut, or the DTM could connect again in between.
    frame_.communication->Treat(u"connect", {.kind = Treatment::Refuse, .error = {6, 3}});
    Abort();
  }
  void ExchangeDevice() {
    isOtherDevice_ = !isOtherDevice_;
    frame_.communication->device.blocks.Set(411, {0, static_cast<std::uint8_t>(isOtherDevice_ ? 0x99 : 1)});
    Abort();
  }
  void RefuseAccess() { frame_.communication->TreatOnce({.kind = Treatment::Refuse, .error = {6, 3}}); }
  void RefuseLock() { frame_.journal->Refuse(u"LockDataSet"); }
  void SaveLater() { frame_.saving = StandIn::Frame::Saving::Later; }
  void GoOffline() {
    // Only the first request before a rest goes out; Rest then completes the release.
    if (std::exchange(isLeaving_, true)) return;
    VARIANT_BOOL accepted = VARIANT_FALSE;
    frame_.Dtm<IDtm>()->PrepareToReleaseCommunication(&accepted);
    EXPECT_EQ(accepted, VARIANT_TRUE);
  }

  // ---------------------------------------------------------------------------------------------------- what must hold

  static Text ToText(const StandIn::Bytes& bytes) {
    return Text::FromUtf8(std::string(bytes.begin(), std::ranges::find(bytes, 0)));
  }
  Text InDevice(const Tag& tag) const { return ToText(frame_.communication->device.blocks.Read(tag.object)); }
  const CPrimitiveParameter& InDataSet(const Tag& tag) const {
    return plant_.dtm.Store(kOfflineParameters).GetPrimitiveParameter(tag.id);
  }
  Text Shown(const Tag& tag) const { return InDataSet(tag).GetEngineeringValue(); }
  Text Applied(const Tag& tag) const {
    const CBinaryBuffer image = plant_.dtm.Store(kOfflineParameters).GetBuffer(false);
    const auto bytes = InDataSet(tag).GetValueWrapper().In(image);
    return ToText({bytes.begin(), bytes.end()});
  }
  void ExpectText(const Text& text, const std::set<Text>& allowed, const Text& otherwise) {
    EXPECT_TRUE(allowed.contains(text)) << otherwise << ": \"" << text << "\" after step " << steps_;
  }

  void Hear(const Text& line) {
    watchdog_.Feed();
    EXPECT_FALSE(isOtherDevice_ && line.starts_with(u"device < write")) << line;
    for (Tag& tag : tags_) {
      // The space after the number keeps 2002 from matching a longer index.
      const Text write = Format(u"device < write %u ", tag.object);
      if (line.starts_with(write)) {
        const Text written = ToText(StandIn::FromHex(line.substr(write.size())).value());
        ExpectText(written, tag.writable, u"nobody wanted this in the device");
        if (written == tag.owedWrite) tag.owedWrite = {};
      }
      if (line == Format(u"%s < 100 {%u}", kOnlineControlProgId, tag.id)) tag.isReadOwed = false;
    }
    if (line.starts_with(u"frame < OnProgress") && line.find(u" the settings ") != Text::npos) {
      isSaveOwed_ |= line.ends_with(u"TRUE");  // a transfer runs, so the DTM has the lock
    }
    // Matches both OnUploadFinished and OnDownloadFinished.
    if (line.starts_with(u"frame < On") && line.find(u"loadFinished {") != Text::npos) HearEnd(line);

    for (auto planned = planned_.begin(); planned != planned_.end(); ++planned) {
      // Each matching line lowers the distance: with 2, two lines pass and the third is hit.
      if (!line.starts_with(planned->call) || planned->distance-- > 0) continue;
      // Taken out before the step, whose own lines come back here and walk the same list. For the
      // same reason the loop is left and not continued afterwards.
      planned_.erase(planned);
      return Step(line.substr(0, 100));
    }
  }

  void HearEnd(const Text& line) {
    watchdog_.Note(line);
    const std::size_t start = line.find(u"{") + 1;
    // "{step 12}" gives the id "step 12"; at throws for an end that belongs to no transfer.
    Transfer& transfer = transfers_.at(line.substr(start, line.find(u"}") - start));
    ++transfer.ends;
    // An upload asked for at step 5 says nothing about a text applied at step 7; one of step 9 may
    // replace it. A failed end counts too, which is why the applied text stays allowed in Rest.
    for (Tag& tag : tags_) tag.isUploaded |= transfer.isUpload && transfer.requestedAt > tag.appliedAt;
  }

  /// Lets everything end, and looks at the result.
  void Rest() {
    EXPECT_TRUE(WaitUntilSettled(120000)) << "it does not end";
    // Cleared only now, so that steps in waiting can still strike while the work ends.
    planned_.clear();
    plant_.Calm();
    watchdog_.Note(u"at rest");
    for (const auto& [id, transfer] : std::exchange(transfers_, {})) {
      EXPECT_TRUE(transfer.ends == 1 || (transfer.ends == 0 && transfer.isCanceled)) << "the transfer of " << id;
    }
    const int failedWrites = plant_.Count(kNotWritten);
    isDeviceUnknown_ |= failedWrites > 0;  // a write whose answer was lost has changed it
    int lostWrites = 0;
    for (Tag& tag : tags_) {
      if (!tag.edit.empty()) ExpectText(Shown(tag), {tag.edit}, u"an edit is gone");
      ExpectText(Applied(tag), tag.isUploaded ? tag.writable : tag.applied, u"not what was applied");
      if (plant_.IsLikeTheDevice() && !isDeviceUnknown_) ExpectText(Applied(tag), {InDevice(tag)}, u"not the device's");
      EXPECT_FALSE(std::exchange(tag.isReadOwed, false)) << "a read has ended without a word";
      lostWrites += !std::exchange(tag.owedWrite, {}).empty();
    }
    // Messages are only counted, not matched to tags. There may be more of them, as a write
    // replaced by a newer one is no longer followed.
    EXPECT_LE(lostWrites, failedWrites) << "a write has vanished";
    EXPECT_TRUE(!isSaveOwed_ || plant_.HasSaved(plant_.Values())) << "what was applied is not saved";

    if (std::exchange(isLeaving_, false)) {
      EXPECT_EQ(plant_.Count(u"frame < OnPreparedToReleaseCommunication"), 1);
      VARIANT_BOOL ignored;
      // Plays the frame's part of the release and goes online again, so the next round starts with
      // a connection.
      frame_.Dtm<IDtm>()->ReleaseCommunication(&ignored);
      frame_.communication->CloseConnections();
      frame_.GoOnline();
    }
    if (isOtherDevice_ && Below(2) == 0) ExchangeDevice();
    frame_.journal->Clear();
  }

  static constexpr char16_t kNotPrinted[] = u"frame < OnErrorMessage {T1} {Nothing was printed";
  static constexpr char16_t kNotWritten[] = u"frame < OnErrorMessage {T1} {\"Tag description\" could not be written";

  struct Planned {
    const char16_t* call;
    int distance;  ///< how many such calls pass first
  };

  // The order of the members matters: the watchdog is there before the plant starts and after it
  // ends, and random_ must exist before hasEditor_ draws from it.
  Watchdog watchdog_;
  std::mt19937 random_;
  Plant plant_;
  StandIn::Frame& frame_ = plant_.frame;
  const bool hasEditor_ = Below(2) == 0;  ///< a control that holds the data set's lock
  // Blocks 2, 4 and 10 of those that the plant has given a tag, each with the device's object for
  // it.
  Tag tags_[3] = {{0x02102000, 2002}, {0x04102000, 2102}, {0x0A102000, 2702}};
  std::map<Text, Transfer> transfers_;  ///< since the last rest
  std::vector<Planned> planned_;
  int steps_ = 0;
  bool isSaveOwed_ = hasEditor_;  ///< the DTM has had the data set's lock since the last apply
  bool isOtherDevice_ = false;
  bool isDeviceUnknown_ = false;
  bool isLeaving_ = false;
};

TEST(RandomWalk, LosesNothingAndTellsOfEveryFailure) {
  TakeWalks([](std::uint32_t seed) { return Walk(seed).Run(); });
}

}  // namespace
