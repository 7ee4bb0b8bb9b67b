/*
 * Drives CFFH1AccessSynchron against a simulated device and checks both the results of its calls
 * and what frame and device hear meanwhile. The fixture is itself the interface access its
 * provider is given, and hands out the communication from the interface table. Exchanges are
 * compared as journal lines since the last Heard(), so a call whose result is dropped marks where
 * the next comparison starts. Treat() changes how the device handles one kind of request, and
 * Silence() shortens the time limits for a single action. The last test replaces the simulated
 * device by a FakeFrame with handwritten XML answers, to send ones that do not fit the request.
 */
#include <gmock/gmock.h>

#include "dtm/FF/FFH1AccessSynchron.h"
#include "frame/Communication.h"
#include "tests/dtm/FF/FakeFrame.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// For what has no answer.
constexpr FFH1TimeLimits kShort{
    .ownership = 10, .connect = 10, .transaction = 10, .disconnect = 10, .initiatePause = 1};
/// For what has one.
constexpr FFH1TimeLimits kLong{.initiatePause = 1};

/// The access to the simulated device. The test's thread is the frame's as well.
struct FFH1AccessSynchron : testing::Test, IFdtInterfaceAccess {
  // The thread that waits for an answer is also the one the frame calls in on, so the response
  // buffer is told to pump messages before the provider starts. Without that, a waiting call would
  // block its own answer.
  FFH1AccessSynchron() {
    provider.GetResponseBuffer().SetPumpMessages(true);
    provider.Initialize();
    access.SetTimeLimits(kLong);
    access.SetDeviceNodeId(20);
    access.SetVfdConnectionType(u"MIB", EVfdConnectionType::NetworkManagement);
  }
  ~FFH1AccessSynchron() override {
    // The provider is terminated while the cookie still leads to the communication. Revoking comes
    // last, as GetCommunication() has nothing to look up afterwards.
    provider.Terminate();
    communication->CloseConnections();
    CGIT::Instance().Revoke(cookie);
  }
  // Goes through the cookie instead of returning the member, so that a caller on another thread
  // gets a pointer that is valid in its own apartment.
  ComPtr<IFdtCommunication> GetCommunication() override {
    return CGIT::Instance().GetInterface<IFdtCommunication>(cookie);
  }

  /// What frame and device have heard since the last time.
  std::vector<Text> Heard() {
    // The index heard points behind the last line already returned. After a first call that
    // returned five lines it is 5, and the next call starts with the sixth. This relies on the
    // journal growing and not being cleared.
    std::vector<Text> lines(journal->Lines().begin() + heard, journal->Lines().end());
    heard = journal->Lines().size();
    return lines;
  }
  void Treat(const char16_t* target, StandIn::Treatment::Kind kind, StandIn::FmsError error = {}) {
    EXPECT_TRUE(communication->Treat(target, {.kind = kind, .error = error}));
  }
  /// How an exchange fails for which nobody has an answer.
  template <typename Action>
  Text Silence(Action action) {
    // The short limits keep a test from waiting long for an answer that will not come. Failure()
    // hands the error back as text, so the long limits are restored after a failed action too.
    access.SetTimeLimits(kShort);
    const Text failure = Failure(action);
    access.SetTimeLimits(kLong);
    return failure;
  }
  Text Read(const Text& vfdTag = u"FBAP", std::uint32_t index = 2005) {
    // The text stays as it is when FMSRead returns false, which lets a test tell a refusal from
    // data. A failure that is thrown passes through to the caller.
    Text data = u"refused";
    access.FMSRead(vfdTag, index, {}, data, error);
    return data;
  }

  // Members are built in this order and destroyed in reverse: the apartment has to exist before
  // any interface is registered, the communication needs the journal, the cookie needs the
  // communication, and access needs the provider.
  const Apartment apartment;
  const std::shared_ptr<StandIn::Journal> journal = std::make_shared<StandIn::Journal>();
  const ComPtr<StandIn::Communication> communication{new StandIn::Communication(journal)};
  const std::uint32_t cookie = CGIT::Instance().RegisterInterface<IFdtCommunication>(communication.Get());
  std::size_t heard = 0;
  FakeStatus status;
  CCommunicationProvider provider{status, *this};
  CFFH1AccessSynchron access{provider};
  CFmsServiceError error;
};

}  // namespace

TEST_F(FFH1AccessSynchron, OpensWhatAServiceNeedsAndClosesIt) {
  // Nothing is open yet, so this one read has to connect the link, identify the device and
  // initiate the FMS connection before it can ask for the object.
  EXPECT_EQ(Read(), u"10101910");
  EXPECT_THAT(Heard(), ElementsAre(u"frame < ConnectRequest", u"device < connect", u"device < identify",
                                   u"device < initiate {FBAP}", u"device < read 2005"));
  Text data;
  // Subindex 3 gives 19, which matches the third byte of 10 10 19 10 read above.
  EXPECT_TRUE(access.FMSRead(u"FBAP", 2005, 3, data, error));
  EXPECT_EQ(data, u"19");
  EXPECT_TRUE(access.FMSWrite(u"FBAP", 2004, {}, u"07", error));
  EXPECT_EQ(Read(u"MIB", 272), u"FF");
  // FBAP is already open and is used again without an initiate. MIB needs a connection of its own,
  // but neither a new link nor another identify.
  EXPECT_THAT(Heard(), ElementsAre(u"device < read 2005/3", u"device < write 2004 07", u"device < initiate {MIB}",
                                   u"device < read MIB:272"));
  access.Disconnect();
  EXPECT_FALSE(access.IsConnected());
  // The FMS connections are closed first, in the order they were opened, and the link they run on
  // last.
  EXPECT_THAT(Heard(), ElementsAre(u"device < abort {FBAP}", u"device < abort {MIB}", u"frame < DisconnectRequest",
                                   u"device < disconnect"));
  EXPECT_EQ(Failure([&] { access.Disconnect(); }), u"546 ");
}

TEST_F(FFH1AccessSynchron, ReadsEveryAnswer) {
  CSmStandardResponse refusal;
  access.Connect();
  CSmReplyPhysicalDevice device;
  EXPECT_TRUE(access.SMFindTag(CSmQueryPhysicalDevice{u"VXM-01"}, device, refusal));
  EXPECT_EQ(device.deviceId, u"42524D0001-VXM-0000042017");
  CSmReplyVFD vfd;
  EXPECT_TRUE(access.SMFindTag(CSmQueryVFD{u"VXM-01", u"FBAP"}, vfd, refusal));
  EXPECT_EQ(vfd.vfdRef, 2u);
  CSmReplyFB block;
  EXPECT_TRUE(access.SMFindTag(CSmQueryFB{u"TB_SEG_3", {}}, block, refusal));
  EXPECT_EQ(block.index, 2200u);
  EXPECT_FALSE(access.SMFindTag(CSmQueryFB{u"PID", {}}, block, refusal));
  EXPECT_EQ(SmResultText(refusal.reasonCode), u"deviceFailedRespondWhoHasPDTag");
  // A refused query leaves the reply untouched: 2200 is still the index found for TB_SEG_3.
  EXPECT_EQ(block.index, 2200u);

  ELogicalStatus logical{};
  EPhysicalStatus physical{};
  EXPECT_TRUE(access.FMSStatus(u"FBAP", logical, physical, error));
  EXPECT_EQ(logical, ELogicalStatus::StateChangesAllowed);
  Text vendor, model, revision, data;
  EXPECT_TRUE(access.FMSIdentify(u"FBAP", vendor, model, revision, error));
  EXPECT_EQ(vendor, u"BREMO");
  bool more = true;
  std::uint8_t count = 0;
  EXPECT_TRUE(access.FMSGetOd(u"FBAP", true, false, EOdIndexKind::Index, 2005, more, count, data, error));
  // The first two bytes, 07D5 hex, are 7 * 256 + 213 = 2005, the index asked for.
  EXPECT_EQ(data, u"07D50904");

  // The raw variants return the answer as XML. The query for PID is refused, and its refusal comes
  // back as text like any other answer. The order has to match that of expected below.
  const Text raw[] = {access.SMIdentifyRaw(),
                      access.SMFindTagRaw(CSmQueryPhysicalDevice{u"VXM-01"}),
                      access.SMFindTagRaw(CSmQueryVFD{u"VXM-01", u"FBAP"}),
                      access.SMFindTagRaw(CSmQueryFB{u"PID", {}}),
                      access.FMSStatusRaw(u"FBAP"),
                      access.FMSIdentifyRaw(u"FBAP"),
                      access.FMSGetOdRaw(u"FBAP", true, false, EOdIndexKind::Index, 2005)};
  const char* expected[] = {"SmIdentifyResponse", "42524D0001", "SmReplyVFD",     "SmStandardResponse",
                            "logicalStatus",      "BREMO",      "fdt:byteArray='"};
  for (int i = 0; i < 7; ++i) EXPECT_THAT(raw[i].ToUtf8(), HasSubstr(expected[i]));
  provider.Terminate();
  // Without a provider the raw calls return empty text. The sum is empty only if both parts are.
  EXPECT_EQ(access.SMIdentifyRaw() + access.FMSStatusRaw(u"FBAP"), u"");
}

TEST_F(FFH1AccessSynchron, RefusalsAndSilenceAreNoSuccess) {
  using StandIn::Treatment;
  // Opens link and FBAP beforehand, so that the failures below concern the object and not the way
  // to it.
  Read();
  Treat(u"2005", Treatment::Refuse, {6, 5});
  EXPECT_EQ(Read(), u"refused");
  EXPECT_EQ(error.errorInfo.errorClass, 6);
  EXPECT_EQ(error.index, 2005u);
  // The treatment belongs to the index, so a write to 2005 is refused like the read. A refusal by
  // the device is a false result, not a thrown failure.
  EXPECT_FALSE(access.FMSWrite(u"FBAP", 2005, {}, u"07", error));
  Treat(u"2005", Treatment::Ignore);
  // Silence is thrown, unlike a refusal, and costs neither the link nor the FMS connection.
  EXPECT_EQ(Silence([&] { Read(); }), u"568 0");
  EXPECT_TRUE(access.IsConnected());

  // An initiate is tried twice, whatever it fails with.
  Heard();
  Treat(u"initiate", Treatment::Ignore);
  EXPECT_EQ(Silence([&] { Read(u"MIB", 272); }), u"568 0");
  EXPECT_THAT(Heard(), ElementsAre(u"device < initiate {MIB}", u"device < initiate {MIB}"));
  Treat(u"initiate", Treatment::Refuse, {2, 1});
  EXPECT_EQ(Failure([&] { Read(u"MIB", 272); }), u"578 Error creating FMS Connection for MIB");
  // After a refusal the device is identified again before the second try. After silence, as above,
  // the second initiate follows directly.
  EXPECT_THAT(Heard(), ElementsAre(u"device < initiate {MIB}", u"device < identify", u"device < initiate {MIB}"))
      << "the device may have got another tag";
  // Lets the device answer initiates again as soon as one for MIB has been heard, so the read
  // below succeeds although it starts with the device set to refuse.
  journal->onLine = [&](const Text& line) {
    if (line == u"device < initiate {MIB}") Treat(u"initiate", Treatment::Answer);
  };
  Treat(u"initiate", Treatment::Refuse, {2, 1});
  EXPECT_EQ(Read(u"MIB", 272), u"FF");

  // A connection that cannot be closed in order can be aborted.
  Treat(u"abort", Treatment::Ignore);
  Heard();
  EXPECT_EQ(Silence([&] { access.Disconnect(); }), u"568 0");
  EXPECT_TRUE(access.IsConnected());
  access.Abort();
  EXPECT_FALSE(access.IsConnected());
  // Disconnect() stops at the first abort without an answer: MIB is open as well, yet neither its
  // abort nor a DisconnectRequest follows. Abort() then goes to the frame alone and does not wait
  // for the device.
  EXPECT_THAT(Heard(), ElementsAre(u"device < abort {FBAP}", u"frame < Abort"));

  // A refused connect is reported with the answer's XML behind the number, a silent one below as a
  // timeout.
  Treat(u"connect", Treatment::Refuse, {1, 1});
  EXPECT_TRUE(Failure([&] { access.Connect(); }).starts_with(u"563 <"));
  Treat(u"connect", Treatment::Ignore);
  EXPECT_EQ(Silence([&] { access.Connect(); }), u"568 0");
  Treat(u"connect", Treatment::Answer);
  // The identification outlasts a lost link, as the next test shows. Another address makes the
  // next read identify the device again and so meet the refusal.
  access.SetDeviceNodeId(21);
  Treat(u"identify", Treatment::Refuse);
  EXPECT_TRUE(Failure([&] { Read(u"MIB", 272); }).starts_with(u"567 Failed to identify the device: "));
  // None of these failures takes the DTM out of its online state.
  EXPECT_EQ(status.GetState(), DtmState::Online);
}

TEST_F(FFH1AccessSynchron, StartsAgainAfterTheFrameAborted) {
  Read();
  Heard();
  communication->BreakConnection();
  EXPECT_FALSE(access.IsConnected());
  EXPECT_EQ(Read(), u"10101910");
  // Link and FMS connection are opened again without being asked for, but there is no identify:
  // the address is the same, so what is known of the device still holds.
  EXPECT_THAT(Heard(), ElementsAre(u"OnAbort -> 0x00000000", u"frame < ConnectRequest", u"device < connect",
                                   u"device < initiate {FBAP}", u"device < read 2005"));
}

TEST_F(FFH1AccessSynchron, FollowsTheDeviceToAnotherAddress) {
  // The values lie at and beyond the edges: 15 and 256 are refused, while 20 and 255 are accepted
  // elsewhere in these tests.
  for (const std::uint16_t nodeId : {0, 15, 256}) {
    EXPECT_EQ(Failure([&] { access.SetDeviceNodeId(nodeId); }), Format(u"551 Invalid nDeviceNodeId: %d", nodeId));
  }
  Read();
  Heard();
  access.SetDeviceNodeId(255);
  Treat(u"abort", StandIn::Treatment::Refuse);  // nobody is at the old address any more
  EXPECT_EQ(Read(), u"10101910");
  // The link stays open. The FMS connection to the old address is given up even though its abort
  // is refused, then the device is identified at 255 and a new connection initiated.
  EXPECT_THAT(Heard(), ElementsAre(u"device < abort {FBAP}", u"device < identify", u"device < initiate {FBAP}",
                                   u"device < read 2005"));
}

TEST_F(FFH1AccessSynchron, OneThreadAtATimeHasTheDevice) {
  Threading::CEvent taken(true), finished(true);
  // Takes ownership with a time limit of 0, so it must be free, and keeps it until finished is
  // set.
  const Threading::ThreadInfo other = Threading::CThreadRunner::Run([&] {
    EXPECT_TRUE(access.ObtainOwnership(0));
    taken.Set();
    WaitForAny({&finished});
  });
  WaitForAny({&taken});
  EXPECT_EQ(Silence([&] { Read(); }), u"538 Cannot get access to synchronizer!");
  EXPECT_EQ(Silence([&] { access.Disconnect(); }), u"538 Cannot get access to synchronizer!");
  // Both calls failed while waiting for ownership, before anything was sent.
  EXPECT_THAT(Heard(), IsEmpty());
  finished.Set();
  WaitForAny({&other.Ended()});
  EXPECT_EQ(Read(), u"10101910") << "the other thread ended without giving it back";
}

TEST_F(FFH1AccessSynchron, TheFramesThreadWaitsForTheDeviceWithoutHoldingUpOthers) {
  // Opens FBAP first, so the worker's write is a single exchange.
  Read();
  Threading::CEvent taken(true);
  const Threading::ThreadInfo worker = Threading::CThreadRunner::Run([&] {
    access.ObtainOwnership(0);
    taken.Set();
    // The fixture's error belongs to the read running on the test's thread at the same time, so
    // the worker uses its own.
    CFmsServiceError refusal;
    EXPECT_TRUE(access.FMSWrite(u"FBAP", 2004, {}, u"07", refusal));
    access.ReleaseOwnership();
  });
  WaitForAny({&taken});
  communication->answersAtOnce = true;
  // The read waits for ownership held by the worker, whose write in turn needs the frame, and that
  // is this thread. The wait has to let the frame's calls through, or neither would get any
  // further.
  EXPECT_EQ(Read(), u"10101910");
  // The worker uses taken and the fixture by reference and has to end before they go. Calls are
  // served meanwhile, as it may still need this thread.
  WaitForAny({&worker.Ended()}, INFINITE, Serve::Calls);
}

TEST(FFH1AccessSynchronAnswers, ThatDoNotFitAreFailures) {
  const Apartment apartment;
  FakeStatus status;
  FakeFrame frame;
  CCommunicationProvider provider(status, frame);
  CFFH1AccessSynchron access(provider);
  access.SetTimeLimits(kLong);
  CFmsServiceError error;
  const auto write = [&] { access.FMSWrite(u"FBAP", 2004, {}, u"07", error); };
  EXPECT_EQ(Failure([&] { access.Connect(); }), u"528 ");

  provider.Initialize();
  // Maps the start of a request's element to the body of its answer. The handler refers to this
  // map, so a changed entry counts from the next request on.
  std::map<Text, Text> answers{
      {u"<ConnectRequest", u"<ConnectResponse fftypes:communicationReference='L1'/>"},
      {u"<SmIdentifyRequest", u"<SmIdentifyResponse fftypes:communicationReference='L1'/>"},
      {u"<fms:FmsInitiateRequest", u"<fms:FmsInitiateResponse fftypes:communicationReference='C1'/>"}};
  frame.onRequest = [&](const FakeFrame::Request& request) {
    for (const auto& [element, answer] : answers) {
      if (request.document.find(element) == Text::npos) continue;
      frame.Respond(request,
                    u"<FDT xmlns='x-schema:FdtFFH1CommunicationSchema.xml'"
                    u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:fms='x-schema:FdtFFFmsSchema.xml'"
                    u" xmlns:fftypes='x-schema:FdtFFDataTypesSchema.xml'>" +
                        answer + u"</FDT>");
    }
    // Tells the provider that the request was accepted, even if no entry matched and no answer
    // will follow.
    return VARIANT_TRUE;
  };
  // The identify is answered, but without an entry for a device. That is a failure although the
  // answer itself reports no error, hence the word success in the text.
  EXPECT_EQ(Failure(write), u"567 Failed to identify the device: success") << "nobody answered";
  answers[u"<SmIdentifyRequest"] =
      u"<SmIdentifyResponse fftypes:communicationReference='L1'>"
      u"<SmIdentifyResponseEntry fdt:tag='PD1' fftypes:devID='D1'/></SmIdentifyResponse>";

  // A write succeeds only with a standard response of type FmsWrite. Another type, a missing type
  // and a communication error each fail with their own number.
  const std::pair<Text, Text> cases[] = {
      {u"<fms:FmsStandardResponse responseType='FmsAbort'/>", u"579 Wrong response code: \r\nFmsAbort"},
      {u"<fms:FmsStandardResponse/>", u"545 "},
      {u"<fdt:CommunicationError communicationError='timeout'/>", u"563 <FDT "},
      {u"<fms:FmsStandardResponse responseType='FmsWrite'/>", u""}};
  for (const auto& [answer, failure] : cases) {
    answers[u"<fms:FmsWriteRequest"] = answer;
    const Text result = Failure(write);
    // An empty expectation means no failure and is compared separately, as every text starts with
    // an empty one.
    EXPECT_TRUE(failure.empty() ? result.empty() : result.starts_with(failure)) << answer << ": " << result;
  }

  // An abort has to be confirmed by a response of type FmsAbort. One that would do for a write is
  // refused.
  answers[u"<fms:FmsAbortRequest"] = u"<fms:FmsStandardResponse responseType='FmsWrite'/>";
  EXPECT_TRUE(Failure([&] { access.Disconnect(); }).starts_with(u"579 Received wrong FMS abort response: \r\n<FDT "));
  answers[u"<fms:FmsAbortRequest"] = u"<fms:FmsStandardResponse responseType='FmsAbort'/>";
  answers[u"<DisconnectRequest"] = u"<DisconnectResponse communicationError='busy'/>";
  EXPECT_TRUE(Failure([&] { access.Disconnect(); }).starts_with(u"563 <FDT "));
  // The FMS connection is closed by now, but the frame declined to close the link, so access still
  // counts as connected.
  EXPECT_TRUE(access.IsConnected());

  answers[u"<fms:FmsInitiateRequest"] = u"<fdt:CommunicationError communicationError='busy'/>";
  // That the write needs an initiate again shows that FBAP was closed, although the disconnect as
  // a whole failed.
  EXPECT_EQ(Failure(write), u"578 Error creating FMS Connection for FBAP");
  answers[u"<DisconnectRequest"] = u"<DisconnectResponse/>";
  access.Disconnect();
  // A ConnectResponse without a communicationReference gives nothing to address later requests
  // with, so the link does not count as connected.
  answers[u"<ConnectRequest"] = u"<ConnectResponse/>";
  EXPECT_EQ(Failure([&] { access.Connect(); }), u"578 CommunicationProvider is not connected.");
  provider.Terminate();
  frame.Run([&] { frame.ReleaseCallback(); });
}
