#include <gmock/gmock.h>

#include "dtm/core/DTMBase.h"
#include "dtm/foundation/BaseException.h"
#include "frame/Frame.h"
#include "tests/dtm/documents/FakeDtm.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// The generic half of a DTM without a device, and its frame.
struct FrameAdapter : testing::Test {
  FrameAdapter() {
    dtm.status.SetSystemTag(u"T1");
    // Connects the DTM with the frame; the tag set before it is the T1 in the journal lines.
    dtm.frame.SetFrameContainer(frame.AsContainer().Get());
  }
  // The states are taken in order, so the list must be a legal road from the current one.
  void SetStates(std::initializer_list<DtmState> states) {
    for (const DtmState state : states) dtm.status.SetState(state);
  }
  /// What reached the frame since the last call.
  std::vector<std::string> Take() {
    std::vector<std::string> lines;
    // Goes on where the last call stopped, so each check sees only lines that are new since then.
    for (; taken < frame.journal->Lines().size(); ++taken) lines.push_back(frame.journal->Lines()[taken].ToUtf8());
    return lines;
  }
  /// The code and message of a failure.
  std::pair<int, std::string> Failure(const std::function<void()>& call) {
    try {
      call();
      return {};
    } catch (const CBaseException& failure) {
      return {failure.GetErrorCode(), failure.GetMessage().ToUtf8()};
    }
  }

  const Apartment apartment;
  StandIn::Frame frame;
  std::size_t taken = 0;
  // Declared after the frame it is connected to, and so destroyed before it.
  CDTMBase dtm;
};

struct Channel final : ComObject<IFdtChannel> {
  // The same path is passed to GetLinkedDTMs below to find the DTMs under this channel.
  HRESULT GetChannelPath(Text* path) override { return *path = u"T1/1", S_OK; }
  HRESULT GetChannelParameters(const Text&, const Text&, Text*) override { return E_NOTIMPL; }
  HRESULT SetChannelParameters(const Text&, const Text&, const Text&, VARIANT_BOOL*) override { return E_NOTIMPL; }
};

constexpr char16_t kTopology[] = u"<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml'/>";

}  // namespace

TEST_F(FrameAdapter, TellsTheFrameWhatHappened) {
  CFrameAdapter& adapter = dtm.frame;
  // Pairs each adapter call with the one line it must cause. Calls that return a result check it
  // on the spot, so a line in the journal with a wrong result fails too.
  const struct {
    const char* line;
    std::function<void()> call;
  } events[] = {
      {"OnErrorMessage {T1} {text}", [&] { adapter.SignalError(u"text"); }},
      {"OnProgress {T1} {text} 50 TRUE", [&] { adapter.SignalProgress(u"text", 50, true); }},
      {"OnInvokedFunctionFinished {1} FALSE", [&] { adapter.SignalFunctionFinished(u"1", false); }},
      {"OnFunctionChanged {T1}", [&] { adapter.SignalFunctionChanged(); }},
      {"OnApplicationClosed {1}", [&] { adapter.SignalApplicationClosed(u"1"); }},
      {"OnParameterChanged {T1} {}", [&] { adapter.SignalParameterChanged(); }},
      {"OnPreparedToReleaseCommunication {T1}", [&] { adapter.SignalPreparedToReleaseCommunication(); }},
      {"OnUploadFinished {1} FALSE", [&] { adapter.SignalUploadFinished(u"1", false); }},
      {"OnDownloadFinished {1} FALSE", [&] { adapter.SignalDownloadFinished(u"1", false); }},
      {"OnStartTransaction {T1}", [&] { EXPECT_TRUE(adapter.SignalAuditTrailTransaction(true)); }},
      {"OnEndTransaction {T1}", [&] { EXPECT_TRUE(adapter.SignalAuditTrailTransaction(false)); }},
      {"OnAuditTrailEvent {T1} {<a/>}", [&] { adapter.SignalAuditTrailEvent(u"<a/>"); }},
      {"SaveRequest {T1}", [&] { adapter.SignalSaveRequest(); }},
      {"LockDataSet {T1}", [&] { EXPECT_TRUE(adapter.LockDataSet()); }},
      {"UnlockDataSet {T1}", [&] { EXPECT_TRUE(adapter.UnlockDataSet()); }},
      {"OpenActiveXControlRequest {T1} {<call/>}", [&] { EXPECT_TRUE(adapter.OpenActiveXRequest(u"<call/>")); }},
      {"CloseActiveXControlRequest {1}", [&] { adapter.CloseActiveXRequest(u"1"); }},
      {"UserDialog {T1} {<a/>}", [&] { EXPECT_NE(adapter.UserDialog(u"<a/>"), u""); }},
  };
  for (const auto& event : events) {
    event.call();
    EXPECT_THAT(Take(), ElementsAre("frame < " + std::string(event.line)));
  }
  // Nobody has to be able to print a function only because the DTM asks for it.
  adapter.SignalPrint(7, true);
  EXPECT_THAT(Take(), IsEmpty());
  // With false as the second argument the same request does reach the frame.
  adapter.SignalPrint(7, false);
  EXPECT_THAT(Take(), ElementsAre(HasSubstr("functionId='7'")));
  // Text that is no XML document is held back, unlike the <a/> in the table above.
  adapter.SignalAuditTrailEvent(u"no document");
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(FrameAdapter, TellsErrorsOnceThereIsAFrame) {
  // Without a frame the errors cannot be delivered; they are kept in their order.
  dtm.frame.SetFrameContainer(nullptr);
  dtm.frame.SignalError(u"1");
  dtm.frame.SignalError(u"2");
  EXPECT_THAT(Take(), IsEmpty());
  // The second round sets the same frame again and must not repeat the errors, so each appears
  // once below.
  for (int i = 0; i < 2; ++i) dtm.frame.SetFrameContainer(frame.AsContainer().Get());
  EXPECT_THAT(Take(), ElementsAre("frame < OnErrorMessage {T1} {1}", "frame < OnErrorMessage {T1} {2}"));
}

TEST_F(FrameAdapter, TakesAFailingFrameForARefusal) {
  // Run under three conditions: the frame's methods fail, its interfaces are missing, and there is
  // no frame. Calls with a result must report a refusal or return nothing; the last three have no
  // result and merely must not throw.
  const auto expectRefusals = [&] {
    EXPECT_FALSE(dtm.frame.LockDataSet());
    EXPECT_FALSE(dtm.frame.UnlockDataSet());
    EXPECT_FALSE(dtm.frame.OpenActiveXRequest(u""));
    EXPECT_FALSE(dtm.frame.SignalAuditTrailTransaction(true));
    EXPECT_EQ(dtm.frame.UserDialog(u""), u"");
    EXPECT_FALSE(dtm.frame.GetDTMForSystemTag(u"T2"));
    EXPECT_FALSE(dtm.frame.ReleaseDTMForSystemTag(u"T2"));
    EXPECT_THAT(dtm.frame.GetLinkedDTMs(u"T1", u"T1/1"), IsEmpty());
    dtm.frame.SignalError(u"text");
    dtm.frame.SignalSaveRequest();
    dtm.frame.CloseActiveXRequest(u"1");
  };
  for (const char16_t* method :
       {u"LockDataSet", u"UnlockDataSet", u"OpenActiveXControlRequest", u"OnStartTransaction", u"UserDialog",
        u"GetDtmForSystemTag", u"ReleaseDtmForSystemTag", u"GetChildNodes", u"OnErrorMessage", u"SaveRequest"}) {
    frame.journal->Refuse(method, E_FAIL);
  }
  expectRefusals();
  // Takes the interfaces away altogether, so the adapter has to cope with not getting one at all.
  frame.missing = {IDtmEvents::IID, IFdtActiveX::IID, IDtmAuditTrailEvents::IID, IFdtDialog::IID, IFdtTopology::IID};
  expectRefusals();
  // Lifts the refusals, so that the silence checked at the end comes from the missing frame and
  // not from them.
  frame.journal->AllowAll();
  dtm.frame.SetFrameContainer(nullptr);
  // Drops the lines of the first two rounds.
  Take();
  expectRefusals();
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(FrameAdapter, AsksAFrameOfTheNewerFdtOnlyInTheRightState) {
  dtm.status.SetFdtVersion(kFdt121);
  // In this state the newer version does not allow either call, so both are refused without
  // reaching the frame.
  dtm.status.SetState(DtmState::NewCreated);
  EXPECT_FALSE(dtm.frame.LockDataSet());
  EXPECT_EQ(dtm.frame.UserDialog(u"<a/>"), u"");
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(FrameAdapter, IsReachedFromEveryThread) {
  bool isLocked = false;
  const Thread worker = Threading::CThreadRunner::Run([&] { isLocked = dtm.frame.LockDataSet(); });
  // This thread serves calls while it waits. The worker's request is carried out here, so a wait
  // that served nothing would never see the worker end.
  WaitForAny({&worker.Ended()}, INFINITE, Serve::Calls);
  EXPECT_TRUE(isLocked);
  EXPECT_THAT(Take(), ElementsAre("frame < LockDataSet {T1}"));  // a call on another thread would be missing here
}

TEST_F(FrameAdapter, StoresWhatATransferBrought) {
  dtm.dataSet.InitNew(u"<type/>");
  SetStates({DtmState::NewCreated, DtmState::NewEnabled, DtmState::Running, DtmState::Configured});
  dtm.status.SetIsModifiedInDevice(true);
  dtm.status.SetDataSetState(kDataSetValidModified);
  // The data set is locked for the whole transfer; the lines this causes are dropped so that the
  // following check starts empty.
  ASSERT_TRUE(dtm.dataSet.Lock());
  Take();
  dtm.frame.SignalUploadFinished(u"1", true);
  // The frame is asked to save before it hears of the end, so that the result it is told includes
  // the storing.
  EXPECT_THAT(Take(), ElementsAre("frame < SaveRequest {T1}", "frame < OnUploadFinished {1} TRUE"));
  EXPECT_EQ(dtm.status.GetDataSetState(), kDataSetValidModified) << "the user applied something meanwhile";
  // The upload brought the device's values, so the mark for changes in the device is cleared.
  EXPECT_FALSE(dtm.status.GetIsModifiedInDevice());

  // What could not be stored was no success, and the frame must not wait for the end in vain.
  struct Part : IPersistence {
    void ReadFromXML(const Text&) override {}
    // Throws while the data is being written, which makes the storing fail.
    Text WriteToXML() override { throw CBaseException(Here(), 550); }
    bool IsDirty() const override { return true; }
    void ResetDirty() override {}
  } broken;
  dtm.dataSet.RegisterPersistence({&broken});
  // The transfer itself is reported as a success, but the failed storing turns the result into
  // FALSE, and no save request is sent.
  dtm.frame.SignalDownloadFinished(u"2", true);
  EXPECT_THAT(Take(), ElementsAre("frame < OnDownloadFinished {2} FALSE"));
  // Takes the part out again before it goes out of scope, since the data set was given its
  // address.
  dtm.dataSet.RegisterPersistence({});
  dtm.dataSet.Unlock();
}

TEST_F(FrameAdapter, GivesAScanResultToWhomItFits) {
  // A topology document is passed on unchanged.
  dtm.frame.SignalScanResponse(u"1", kTopology);
  EXPECT_THAT(Take(), ElementsAre("frame < OnScanResponse {1} {" + Text(kTopology).ToUtf8() + "}"));
  // Another text is replaced by a topology document for a frame that cannot take it as it is.
  dtm.frame.SignalScanResponse(u"1", u"other");
  EXPECT_THAT(Take(), ElementsAre(HasSubstr("<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml'")));
  // With the newer version set, the same text is not sent at all.
  dtm.status.SetFdtVersion(kFdt121);
  dtm.frame.SignalScanResponse(u"1", u"other");
  EXPECT_THAT(Take(), IsEmpty());
  // Makes the additional interface available; through it the text arrives unchanged.
  frame.missing.erase(IScanResponseEvents::IID);
  dtm.frame.SignalScanResponse(u"1", u"other");
  EXPECT_THAT(Take(), ElementsAre("frame < OnScanResponse {1} {other}"));
}

TEST_F(FrameAdapter, CallsTheExplorerViewOfFramesThatHaveOne) {
  // The call to make is passed as a member pointer. A frame without the interface is left alone,
  // without an error.
  dtm.frame.SignalExplorerView(&IExplorerViewHost::ExplorerViewCall9, u"a", u"b");
  EXPECT_THAT(Take(), IsEmpty());
  frame.missing.erase(IExplorerViewHost::IID);
  dtm.frame.SignalExplorerView(&IExplorerViewHost::ExplorerViewCall9, u"a", u"b");
  EXPECT_THAT(Take(), ElementsAre("frame < ExplorerViewCall9 {a} {b}"));
}

TEST_F(FrameAdapter, KnowsWhichProtocolsAChildNeeds) {
  // The child lists aB without a communication type and C as supported.
  frame.children[u"T7"] = ComPtr<IDtmParameter>(
      new FakeChild(u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:DtmDeviceType><fdt:BusCategories>"
                    u"<fdt:BusCategory busCategory='aB'/><fdt:BusCategory busCategory='C'>"
                    u"<fdt:CommunicationTypeEntry communicationType='supported'/></fdt:BusCategory></fdt:BusCategories>"
                    u"</fdt:DtmDeviceType></FDT>"));
  // Upper and lower case don't matter: Ab matches aB, which has no entry marked as supported and
  // so counts as required.
  EXPECT_TRUE(dtm.frame.IsProtocolRequired(u"T7", u"Ab"));
  // C is marked as supported, so the child offers it rather than needs it.
  EXPECT_FALSE(dtm.frame.IsProtocolRequired(u"T7", u"C"));
  // The child obtained for the question is given back to the frame afterwards.
  EXPECT_EQ(frame.journal->Lines().back(), u"frame < ReleaseDtmForSystemTag {T7}");
  // A tag for which the frame has no child gives false instead of an error.
  EXPECT_FALSE(dtm.frame.IsProtocolRequired(u"T8", u"Ab"));
}

TEST_F(FrameAdapter, ManagesTheDtmsBelowAChannel) {
  const ComPtr<IFdtChannel> made(new Channel);
  dtm.channels.RegisterChannel(u"1", made.Get());
  const ComPtr<IFdtChannel> channel = dtm.channels.FindChannelByName(u"1");
  // An unknown channel name is an error, not an empty pointer.
  EXPECT_EQ(Failure([&] { dtm.channels.FindChannelByName(u"2"); }).first, 582);

  const Text child = dtm.frame.CreateChild(*channel, u"type");
  EXPECT_THAT(dtm.frame.GetChildren(*channel), ElementsAre(child));
  // The lookup by system tag and channel path gives the same child as the one by channel object.
  EXPECT_THAT(dtm.frame.GetLinkedDTMs(u"T1", u"T1/1"), ElementsAre(child));
  dtm.frame.DeleteChild(*channel, child);
  EXPECT_THAT(dtm.frame.GetChildren(*channel), IsEmpty());

  // Refuses without an error code, so the call itself returns 0 and the failure shows only in its
  // result; hence hr=0 below.
  frame.journal->Refuse(u"CreateChild");
  // E_FAIL is 0x80004005, which is -2147467259 as a signed 32-bit number, the value in the
  // expected text.
  frame.journal->Refuse(u"GetChildNodes", E_FAIL);
  using Expected = std::pair<int, std::string>;
  EXPECT_EQ(Failure([&] { dtm.frame.CreateChild(*channel, u"type"); }),
            Expected(583, "IFdtTopology::CreateChild hr=0"));
  // Fails without being refused by the journal, because this child was already deleted above.
  EXPECT_EQ(Failure([&] { dtm.frame.DeleteChild(*channel, child); }), Expected(583, "IFdtTopology::DeleteChild hr=0"));
  EXPECT_EQ(Failure([&] { dtm.frame.GetChildren(*channel); }),
            Expected(583, "IFdtTopology::GetChildren hr=-2147467259"));
  frame.missing.insert(IFdtTopology::IID);
  // Here a missing interface is an error that names it, whereas GetLinkedDTMs returns an empty
  // list in the same situation.
  EXPECT_EQ(Failure([&] { dtm.frame.GetChildren(*channel); }), Expected(540, "IFdtTopology"));
}
