/*
 * Checks how a DTM's data set is stored, loaded, locked and published, against a frame that
 * records each request. Requests go from the persistence manager to Frame, and from there through
 * the global interface table to Container on the test's thread, where they become events for a
 * test to take and compare. Stored writes the expected bytes by hand, so reading and writing are
 * checked against the format and not just against each other. Parts have to be registered before a
 * save; during a load the callback registers them, once the device type is known.
 */
#include <gmock/gmock.h>

#include <thread>

#include "dtm/core/PersistenceManager.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/GIT.h"
#include "dtm/foundation/StringObject.h"
#include "interfaces/Proxies.h"
#include "tests/ErrorCodeOf.h"

using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::string_view_literals;

namespace {

/// A frame that lives on the thread of the test, and the DTM's way to it from any thread.
struct Frame final : IDataSetFrame {
  struct Container final : ComObject<IFdtContainer> {
    explicit Container(Frame& frame) : frame(frame) {}
    HRESULT SaveRequest(const Text&, VARIANT_BOOL* done) override {
      frame.Add("save");
      if (frame.onSaveRequest) frame.onSaveRequest();
      // Accepts the request without saving. A save happens when the test calls Save, or inside
      // onSaveRequest.
      return *done = VARIANT_TRUE, S_OK;
    }
    HRESULT LockDataSet(const Text&, VARIANT_BOOL* done) override { return Answer("lock", done); }
    HRESULT UnlockDataSet(const Text&, VARIANT_BOOL* done) override { return Answer("unlock", done); }
    HRESULT GetXMLSchemaPath(Text*) override { return E_NOTIMPL; }
    HRESULT Answer(const char* event, VARIANT_BOOL* done) {
      frame.Add(event);
      // A refusal is an answer of VARIANT_FALSE in a call that succeeds, not a failed HRESULT.
      return *done = frame.refuses ? VARIANT_FALSE : VARIANT_TRUE, S_OK;
    }
    Frame& frame;
  };

  // The table keeps the container, which refers to this frame, so the entry has to go before the
  // frame does.
  ~Frame() override { CGIT::Instance().Revoke(cookie); }
  // Fetches the interface anew for the calling thread, so that a worker's call is carried out on
  // the thread of the test. The HRESULT is dropped: a call that fails without setting "done"
  // counts as a refusal.
  bool Ask(HRESULT (IFdtContainer::*method)(const Text&, VARIANT_BOOL*)) {
    VARIANT_BOOL done = VARIANT_FALSE;
    ((*CGIT::Instance().GetInterface<IFdtContainer>(cookie)).*method)(u"tag", &done);
    return done == VARIANT_TRUE;
  }
  bool LockDataSet() override { return Ask(&IFdtContainer::LockDataSet); }
  bool UnlockDataSet() override { return Ask(&IFdtContainer::UnlockDataSet); }
  void SignalSaveRequest() override { Ask(&IFdtContainer::SaveRequest); }
  // This and SignalError bypass the container, so they have to be called on the test's thread
  // already, or Add reports a failure.
  void SignalParameterChanged() override { Add("changed"); }
  void SignalError(const Text& message) override { Add(message.ToUtf8()); }

  void Add(std::string event) {
    EXPECT_EQ(std::this_thread::get_id(), home);
    events.push_back(std::move(event));
  }
  // Empties the list, so each expectation covers only what came since the last one.
  std::vector<std::string> Take() { return std::exchange(events, {}); }

  const std::thread::id home = std::this_thread::get_id();
  std::vector<std::string> events;
  bool refuses = false;
  std::function<void()> onSaveRequest;
  const std::uint32_t cookie = CGIT::Instance().RegisterInterface(ComPtr<IFdtContainer>(new Container(*this)).Get());
};

struct Controls : IUIManager {
  void NotifyAll(std::int32_t, const Text&) override {}
  void NotifyControl(const Text&, std::int32_t, const Text&) override {}
  bool HasControl(const Text&, std::int32_t) const override { return false; }
  bool RequestOpenControl(std::int32_t) override { return false; }
};

/// A DTM with two parts in its data set.
struct Dtm {
  explicit Dtm(Frame& frame) : data(status, frame) {}
  // The order counts: parts are stored by position and without a name, the tag first and the model
  // second.
  void Register() { data.RegisterPersistence({&tag, &model}); }
  void Load(const ComPtr<IStream>& stream) {
    data.Load(stream, [this](const Text& type) {
      // The error shows a test which text was taken for the device type.
      if (type != u"<type/>") throw CBaseException(Here(), 575);
      Register();
    });
  }

  // Status is built on controls, and data on status, so the three have to stay in this order.
  Controls controls;
  CDTMStatus status{controls, [] { return Text(u"T"); }};
  CPersistenceManager data;
  CStringObject tag;
  struct Model final : IPersistence {
    void ReadFromXML(const Text& xml) override { text = xml; }
    Text WriteToXML() override { return fails ? throw std::runtime_error("model") : text; }
    bool IsDirty() const override { return false; }  // like values that came from the device
    void ResetDirty() override {}
    Text text;
    bool fails = false;
  } model;
};

// Reads from the start, whatever the position was, and leaves the position behind the last byte
// read. More than 10000 bytes would be cut off.
std::string BytesOf(const ComPtr<IStream>& stream) {
  std::string bytes(10000, '\0');
  std::uint32_t size = 0;
  stream->Seek(0, StreamOrigin::Start, nullptr);
  stream->Read(bytes.data(), 10000, &size);
  bytes.resize(size);
  return bytes;
}

/// A stream that claims to have done what it has no room for.
struct FullStream final : ComObject<IStream> {
  HRESULT Read(void*, std::uint32_t, std::uint32_t* read) override { return *read = 0, S_OK; }
  HRESULT Write(const void*, std::uint32_t count, std::uint32_t* written) override {
    // The result is S_OK, so only the count tells the caller that the write fell short.
    return *written = count / 2, S_OK;
  }
  HRESULT Seek(std::int64_t, StreamOrigin, std::uint64_t*) override { return S_OK; }
};

/// Writes what a stored data set is made of; "header" is its version, or 0 for none.
ComPtr<IStream> Stored(std::uint32_t version, std::uint32_t partCount, const std::vector<Text>& parts,
                       const Text& formatId = u"786733B6-1A38-4008-8279-35199C31106C") {
  const auto stream = CreateMemoryStream();
  CStreamWrapper out(stream);
  // Form 0 has no header and begins with the device type, so a reader can tell it from the others
  // only by its first text.
  if (version > 0) {
    out.WriteString(formatId);
    out.WriteDWORD(version);
    // Independent of the size of "parts", so a test can announce fewer parts than follow.
    out.WriteDWORD(partCount);
  }
  out.WriteString(u"<type/>");
  // Each form adds to the one before: the data set's state from 2, the mark for changes in the
  // device from 3, and named items from 4, here the single item "name" with 7.
  if (version >= 2) out.WriteDWORD(kDataSetAllDataLoaded);
  if (version >= 3) out.WriteDWORD(1);
  if (version >= 4) {
    out.WriteDWORD(1);
    out.WriteString(u"name");
    out.WriteVariant(7);
  }
  for (const Text& part : parts) out.WriteString(part);
  out.ResetSeekPointer();
  return stream;
}

struct PersistenceManager : testing::Test {
  /// A DTM whose new data set the frame has saved.
  void BeginSaved() {
    dtm.Register();
    dtm.data.InitNew(u"<type/>");
    Save();
    frame.Take();
  }
  std::string Save() {
    const auto stream = CreateMemoryStream();
    dtm.data.Save(stream, true);
    return BytesOf(stream);
  }

  const Apartment apartment;
  Frame frame;
  Dtm dtm{frame};
};

}  // namespace

TEST_F(PersistenceManager, StoresTheWholeDataSet) {
  EXPECT_TRUE(dtm.data.IsDirty());
  EXPECT_EQ(dtm.data.GetImageSize(), 0);
  // Saving fails with 528 as long as no parts are registered and InitNew has not been called.
  EXPECT_EQ(ErrorCodeOf([&] { Save(); }), 528);

  dtm.Register();
  dtm.tag.SetIfDifferent(u"FI-1");
  dtm.model.text = u"<model/>";
  dtm.status.SetDataSetState(kDataSetAllDataLoaded);
  dtm.status.SetIsModifiedInDevice(true);
  dtm.data.SetItem(u"name", 7);
  dtm.data.InitNew(u"<type/>");
  EXPECT_THAT(frame.Take(), IsEmpty());
  // Stored writes the state, the mark and the item by itself for form 4, so the values set above
  // have to match what it writes.
  const auto stored = Stored(4, 2, {u"FI-1", u"<model/>"});
  EXPECT_EQ(Save(), BytesOf(stored));
  EXPECT_FALSE(dtm.data.IsDirty());

  Dtm other(frame);
  stored->Seek(0, StreamOrigin::End, nullptr);  // as some frames do
  other.Load(stored);
  EXPECT_FALSE(other.data.IsDirty());
  EXPECT_EQ(other.data.GetImageSize(), BytesOf(stored).size());
  EXPECT_EQ(other.tag.GetValue(), u"FI-1");
  EXPECT_EQ(other.model.text, u"<model/>");
  EXPECT_EQ(other.status.GetDataSetState(), kDataSetAllDataLoaded);
  EXPECT_TRUE(other.status.GetIsModifiedInDevice());
  EXPECT_EQ(other.data.GetItem(u"name"), Variant(7));
  other.data.Lock();
  other.data.Publish();
  other.data.Unlock();
  EXPECT_FALSE(other.data.IsDirty());
}

// Where fewer parts are stored than registered, the rest keep their value, "new" here. In the
// third case the count of 1 keeps "m" from the model, although it stands in the stream. A surplus
// part, as in the last case, does not stop the load.
TEST_F(PersistenceManager, ReadsOlderForms) {
  const struct {
    ComPtr<IStream> stream;
    Text tag, model;
    // 3 is the kDataSetAllDataLoaded that Stored writes from form 2 on; older forms leave the
    // state at 0.
    int state;
    bool modified, hasItem;
  } cases[] = {
      {Stored(0, 0, {u"FI-1", u"m"}), u"FI-1", u"m", 0, false, false},
      {Stored(0, 0, {u"FI-1"}), u"FI-1", u"new", 0, false, false},
      {Stored(1, 1, {u"FI-1", u"m"}), u"FI-1", u"new", 0, false, false},
      {Stored(2, 2, {u"FI-1", u"m"}), u"FI-1", u"m", 3, false, false},
      {Stored(3, 2, {u"FI-1", u"m"}), u"FI-1", u"m", 3, true, false},
      {Stored(4, 3, {u"FI-1", u"m", u"not known here"}), u"FI-1", u"m", 3, true, true},
  };
  for (const auto& c : cases) {
    // Other data may stand around it.
    const std::string data = BytesOf(c.stream);
    const auto stream = CreateMemoryStream();
    stream->Write("before", 6, nullptr);
    stream->Write(data.data(), static_cast<std::uint32_t>(data.size()), nullptr);
    // The load has to begin here, behind the 6 bytes in front, whereas for a stream that stands at
    // its end it goes back to the start.
    stream->Seek(6, StreamOrigin::Start, nullptr);
    Dtm loaded(frame);
    loaded.model.text = u"new";
    loaded.Load(stream);
    EXPECT_EQ(loaded.tag.GetValue(), c.tag);
    EXPECT_EQ(loaded.model.text, c.model);
    EXPECT_EQ(loaded.status.GetDataSetState(), c.state);
    EXPECT_EQ(loaded.status.GetIsModifiedInDevice(), c.modified);
    if (c.hasItem) {
      EXPECT_EQ(loaded.data.GetItem(u"name"), Variant(7));
    }

    const auto saved = CreateMemoryStream();
    loaded.data.Save(saved, true);
    std::uint64_t consumed = 0;
    stream->Seek(0, StreamOrigin::Current, &consumed);
    // An old form is saved again as it was read, not turned into form 4. The position less the 6
    // bytes in front gives the length that belongs to the data set.
    EXPECT_EQ(BytesOf(saved), data.substr(0, consumed - 6));
  }
}

TEST_F(PersistenceManager, ChangesNothingWhenItCannotLoad) {
  BeginSaved();
  // Unlike SetIfDifferent this does not make the tag dirty, so the data set can be expected clean
  // after the failed loads.
  dtm.tag.ReadFromXML(u"kept");
  const std::string data = BytesOf(Stored(4, 2, {u"FI-1", u"m"}));
  // Tries each length from 0 to one byte short, so that the load breaks off inside each field in
  // turn.
  for (std::uint32_t size = 0; size < data.size(); ++size) {
    const auto cut = CreateMemoryStream();
    cut->Write(data.data(), size, nullptr);
    cut->Seek(0, StreamOrigin::Start, nullptr);
    EXPECT_NE(ErrorCodeOf([&] { dtm.Load(cut); }), 0) << size;
  }
  EXPECT_NE(ErrorCodeOf([&] { dtm.Load(new FullStream); }), 0);
  // Without the exact format id the first text is taken for the device type.
  EXPECT_EQ(ErrorCodeOf([&] { dtm.Load(Stored(4, 2, {}, u"786733b6-1a38-4008-8279-35199c31106c")); }), 575);
  EXPECT_EQ(dtm.tag.GetValue(), u"kept");
  EXPECT_EQ(dtm.status.GetDataSetState(), kDataSetDefault);
  EXPECT_THROW(dtm.data.GetItem(u"name"), std::runtime_error);
  EXPECT_FALSE(dtm.data.IsDirty());

  // A load into a fresh DTM leaves it clean; here the data set in use is replaced, which counts as
  // a change.
  dtm.Load(Stored(4, 2, {u"FI-1", u"m"}));
  EXPECT_TRUE(dtm.data.IsDirty()) << "it replaced another data set";
}

TEST_F(PersistenceManager, SharesTheDataSetWithTheFrame) {
  BeginSaved();
  auto& data = dtm.data;
  frame.refuses = true;
  EXPECT_FALSE(data.Lock());
  // Without the lock this asks nothing of the frame.
  data.Publish();
  EXPECT_THAT(frame.Take(), ElementsAre("lock"));
  frame.refuses = false;
  EXPECT_TRUE(data.Lock());
  EXPECT_TRUE(data.Lock());
  data.Publish();  // nothing has changed
  data.Unlock();
  data.Unlock();
  data.Unlock();
  // Two locks reach the frame as one, and so do the three unlocks: the surplus one is ignored.
  EXPECT_THAT(frame.Take(), ElementsAre("lock", "unlock"));

  // The frame saves later: until then it stays locked, and a new holder takes over.
  data.Lock();
  dtm.tag.SetIfDifferent(u"FI-2");
  data.SetLockedElsewhere(true);
  data.Publish();
  // It counts as clean here although the tag has changed.
  EXPECT_FALSE(data.IsDirty());
  data.SetLockedElsewhere(false);
  data.Publish();
  data.Publish();
  data.Unlock();
  // There is no "unlock" yet, because the frame has been asked to save but has not done so.
  EXPECT_THAT(frame.Take(), ElementsAre("lock", "save", "save", "save"));
  EXPECT_TRUE(data.Lock());
  data.Unlock();
  // The new holder took over the lock that the frame still grants, so there is no second "lock".
  EXPECT_THAT(frame.Take(), ElementsAre("save"));
  EXPECT_EQ(ErrorCodeOf([&] { data.Save(new FullStream, true); }), 522);
  EXPECT_TRUE(data.IsDirty());
  EXPECT_THAT(frame.Take(), IsEmpty()) << "it has not saved";
  // Only a save that succeeds tells of the change and then gives back the lock, which nobody holds
  // any more.
  Save();
  EXPECT_FALSE(data.IsDirty());
  EXPECT_THAT(frame.Take(), ElementsAre("changed", "unlock"));

  data.Lock();
  frame.refuses = true;
  data.Unlock();
  // A refused unlock is reported to the frame, as the text of error 562.
  EXPECT_THAT(frame.Take(), ElementsAre("lock", "unlock", CBaseException({}, 562).GetErrorText().ToUtf8()));
}

TEST_F(PersistenceManager, KeepsTheLastGoodStateWhenAPartFails) {
  BeginSaved();
  const std::string good = Save();
  dtm.data.Lock();
  dtm.model.text = u"uploaded";
  dtm.model.fails = true;
  // The model says it is not dirty, so its new text has to be announced by hand.
  dtm.data.SetDirty();
  EXPECT_EQ(ErrorCodeOf([&] { dtm.data.Publish(); }), 550);
  // The failed Publish must leave the last complete image in place, and that is what a save
  // writes.
  EXPECT_EQ(Save(), good);
  EXPECT_TRUE(dtm.data.IsDirty()) << "the change is not saved yet";
  dtm.model.fails = false;
  dtm.data.Publish();
  // Texts are stored with two bytes per character, low byte first, hence a zero after each letter.
  // The suffix keeps the zeros from ending the literal.
  EXPECT_NE(Save().find("u\0p\0l\0o\0a\0d\0e\0d\0"sv), std::string::npos);
  EXPECT_FALSE(dtm.data.IsDirty());
  dtm.data.Unlock();
}

// The worker holds the lock while it asks the frame to save; the frame's thread wants it at the same time, and saves.
TEST_F(PersistenceManager, LetsTheFrameSaveForAWorker) {
  BeginSaved();
  // Saves on the test's thread while the worker is still inside its request.
  frame.onSaveRequest = [&] { Save(); };
  const auto worker = Threading::CThreadRunner::Run([&] {
    for (int i = 0; i < 50; ++i) {
      if (!dtm.data.Lock()) continue;
      dtm.tag.SetIfDifferent(i % 2 ? u"odd" : u"even");
      dtm.data.SetItem(u"count", i);
      // Turns 0, 3, 6 and so on up to 48 skip this, so that Unlock also meets changes that were
      // not published.
      if (i % 3) dtm.data.Publish();
      dtm.data.Unlock();
    }
  });
  for (int i = 0; i < 50; ++i) {
    EXPECT_TRUE(dtm.data.Lock());
    dtm.data.SetDirty();
    dtm.data.Publish();
    dtm.data.Unlock();
  }
  // The worker's calls to the frame run on this thread, so it has to serve messages, or both would
  // wait for each other.
  WaitForAny({&worker.Ended()}, INFINITE, Serve::Messages);
  EXPECT_EQ(dtm.data.GetItem(u"count"), Variant(49));
  const auto events = frame.Take();
  // The order of the two threads differs from run to run, so only the balance of locks and the
  // final "unlock" are certain.
  EXPECT_EQ(std::ranges::count(events, "lock"), std::ranges::count(events, "unlock"));
  EXPECT_EQ(events.back(), "unlock");
}
