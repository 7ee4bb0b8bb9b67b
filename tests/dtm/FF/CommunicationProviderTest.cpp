/*
 * Tests CCommunicationProvider between a fake frame and a fake DTM status. A request goes out to
 * FakeFrame, where onRequest decides whether it is accepted and whether the answer comes inside
 * the call, later or not at all; the answer returns through the frame's events, and Wait fetches
 * it by its invoke id. The status records the state changes on the way. Changes and Requests hand
 * over what was recorded and start afresh, so a bare call of either just clears the record.
 * Requests need Initialize first, and Terminate ends whatever is still open.
 */
#include <gmock/gmock.h>

#include <thread>

#include "dtm/FF/CommunicationProvider.h"
#include "tests/dtm/FF/FakeFrame.h"

using testing::HasSubstr;

namespace {

constexpr const char16_t* kConnected = u"<FDT><ConnectResponse communicationReference='L1'/></FDT>";

struct CommunicationProvider : testing::Test {
  CommunicationProvider() { provider.Initialize(); }
  ~CommunicationProvider() override {
    // The provider ends first, while the frame can still take its calls; then the frame gives up
    // the callback.
    provider.Terminate();
    frame.Run([&] { frame.ReleaseCallback(); });
  }

  /// Answers every request inside the call.
  void AnswerAtOnce(const Text& response) {
    // The response is captured by value because the handler outlives this call.
    frame.onRequest = [this, response](const FakeFrame::Request& request) {
      frame.Respond(request, response);
      return VARIANT_TRUE;
    };
  }
  void Connect(const Text& response = kConnected) {
    AnswerAtOnce(response);
    provider.ConnectRequest(u"c", kFFH1ProtocolId, u"<Connect/>");
    EXPECT_EQ(Wait(u"c"), response);
    // From here on the frame accepts requests but answers none, so they stay pending until a test
    // responds or ends them.
    frame.onRequest = [](const FakeFrame::Request&) { return VARIANT_TRUE; };
  }
  /// The response, or the number of the wait's result.
  Text Wait(const Text& invokeId, std::uint32_t limit = INFINITE) {
    RequestItem item;
    const WaitResult result = provider.WaitForResponse(invokeId, item, limit);
    // In these tests 0 means that the limit ran out or nothing is known of the id, 1 that the
    // provider was terminated, and 3 that the connection was aborted or lost.
    return result == WaitResult::Responded && !item.failed ? item.response : Format(u"%d", static_cast<int>(result));
  }

  // The order matters: members are destroyed in reverse, so the provider goes before the frame and
  // the status it was built from, and the apartment goes last.
  const Apartment apartment;
  FakeStatus status;
  FakeFrame frame;
  CCommunicationProvider provider{status, frame};
};

}  // namespace

TEST_F(CommunicationProvider, DtmStateFollowsTheConnection) {
  Connect();
  EXPECT_EQ(status.Changes(), u"GoingOnline Online");
  EXPECT_TRUE(provider.IsOnline());
  EXPECT_EQ(provider.GetCommunicationReference(), u"L1");
  const std::uint32_t first = provider.GetConnectionNumber();

  // The frame may answer in its own letter case, and after the call.
  frame.onRequest = [&](const FakeFrame::Request& request) {
    // The posted work runs after the handler has returned, so it needs its own copy of the
    // request.
    frame.Post([&, request] { frame.Respond({request.kind, u"ABC-1", {}}, u"<Data/>"); });
    return VARIANT_TRUE;
  };
  provider.TransactionRequest(u"abc-1", u"<Read/>");
  EXPECT_EQ(Wait(u"abc-1"), u"<Data/>");

  provider.DisconnectRequest(u"ABC-1", u"<Disconnect/>");
  // An answer without a communication error ends the connection, whatever else it contains.
  EXPECT_EQ(Wait(u"ABC-1"), u"<Data/>");
  EXPECT_EQ(status.Changes(), u"GoingOffline CommunicationSet");
  EXPECT_FALSE(provider.IsOnline());
  EXPECT_EQ(provider.GetCommunicationReference(), u"");
  EXPECT_EQ(provider.GetConnectionNumber(), 0u);

  Connect(u"<FDT xmlns:fftypes='x'><ConnectResponse fftypes:communicationReference='L1'/></FDT>");
  EXPECT_EQ(provider.GetCommunicationReference(), u"L1");
  // The frame uses the name L1 again, but the number tells the two connections apart. It is 0
  // while there is none.
  EXPECT_NE(provider.GetConnectionNumber(), first);
  EXPECT_EQ(frame.Requests(), u"connect transaction disconnect connect");
}

TEST_F(CommunicationProvider, RefusedRequestsChangeNothing) {
  const auto connect = [&] { provider.ConnectRequest(u"c", kFFH1ProtocolId, u"<Connect/>"); };
  const auto transact = [&] { provider.TransactionRequest(u"t", u"<Read/>"); };
  const auto disconnect = [&] { provider.DisconnectRequest(u"d", u"<Disconnect/>"); };
  // These refusals come before anything is sent or any state is changed, as the two empty records
  // below confirm.
  EXPECT_EQ(Failure(transact), u"546 ");
  EXPECT_EQ(Failure(disconnect), u"546 ");
  EXPECT_EQ(Failure([&] { provider.SequenceBegin({}); }), u"546 ");
  frame.hasCommunication = false;
  EXPECT_EQ(Failure(connect), u"542 ");
  frame.hasCommunication = true;
  status.state = DtmState::Destroyed;
  EXPECT_EQ(Failure(connect), u"525 ");
  status.state = DtmState::CommunicationSet;
  EXPECT_EQ(frame.Requests(), u"");
  EXPECT_EQ(status.Changes(), u"");

  // VARIANT_TRUE is -1; a 1 from the frame does not count as acceptance.
  frame.onRequest = [](const FakeFrame::Request&) { return VARIANT_BOOL{1}; };
  EXPECT_EQ(Failure(connect), u"567 ");
  frame.result = E_FAIL;
  // The second number is E_FAIL, 0x80004005, as a signed decimal.
  EXPECT_EQ(Failure(connect), u"549 -2147467259");
  frame.result = S_OK;
  AnswerAtOnce(kConnected);
  // The capture copies the answering handler before the assignment replaces it. The frame thus
  // connects and then refuses the same request, which takes the DTM to Online and back.
  frame.onRequest = [&, answer = frame.onRequest](const FakeFrame::Request& request) {
    answer(request);
    return VARIANT_FALSE;
  };
  EXPECT_EQ(Failure(connect), u"567 ") << "whatever it answered";
  EXPECT_EQ(status.Changes(),
            u"GoingOnline CommunicationSet GoingOnline CommunicationSet "
            u"GoingOnline Online CommunicationSet");

  Connect();
  status.Changes();
  EXPECT_EQ(Failure(connect), u"2402 ");
  frame.onRequest = [](const FakeFrame::Request&) { return VARIANT_FALSE; };
  EXPECT_EQ(Failure(transact), u"567 ");
  EXPECT_EQ(Failure([&] { provider.SequenceEnd({}); }), u"567 ");
  EXPECT_EQ(status.Changes(), u"");
  // A refused disconnect leaves the connection usable: the DTM is online again and the reference
  // is still there.
  EXPECT_EQ(Failure(disconnect), u"567 ");
  EXPECT_EQ(status.Changes(), u"GoingOffline Online");
  EXPECT_EQ(provider.GetCommunicationReference(), u"L1");
  // No refused request may stay behind under its id. The limit 0 only looks and does not wait.
  for (const Text id : {u"c", u"t", u"d"}) EXPECT_EQ(Wait(id, 0), u"0") << id;

  provider.Terminate();
  EXPECT_EQ(Failure(connect), u"528 ");
  EXPECT_EQ(Failure([&] { provider.Abort(); }), u"528 ");
}

TEST_F(CommunicationProvider, ForwardsSequencesAndAsksForProtocols) {
  EXPECT_EQ(provider.GetSupportedProtocols(), u"<Protocols/>");
  Connect();
  provider.SequenceBegin(u"<B/>");
  provider.SequenceStart(u"<S/>");
  provider.SequenceEnd(u"<E/>");
  EXPECT_EQ(frame.Requests(), u"protocols connect begin start end");
  EXPECT_EQ(frame.LastDocument(), u"<E/>");

  // With true the request stays open after a response, so one id brings several. Here a wait that
  // runs out does not end the request, unlike in LateResponsesChangeNothing.
  provider.TransactionRequest(u"t", u"<Subscribe/>", true);
  for (const Text response : {u"<One/>", u"<Two/>"}) {
    EXPECT_EQ(Wait(u"t", 1), u"0");
    frame.Run([&] { frame.Respond({u"transaction", u"t", {}}, response); });
    EXPECT_EQ(Wait(u"t"), response);
  }
}

TEST_F(CommunicationProvider, ConnectResponsesWithoutAConnectionBringTheDtmBack) {
  const std::pair<Text, Text> cases[] = {
      // response, reason of the state change
      {u"<FDT><ConnectResponse/></FDT>", u"<ConnectResponse/>"},
      {u"<FDT><ConnectResponse communicationReference='00000000-0000-0000-0000-000000000000'/></FDT>", u"00000000"},
      {u"<FDT", u"<FDT"},
      {u"", u"communicationError=\"noConnection\" tag=\"T1\""},
  };
  for (const auto& [response, reason] : cases) {
    // The waiting caller still gets the response itself, although it brings no connection.
    Connect(response);
    EXPECT_EQ(status.Changes(), u"GoingOnline CommunicationSet");
    EXPECT_THAT(status.LastReason().ToUtf8(), HasSubstr(reason.ToUtf8()));
    EXPECT_FALSE(provider.IsOnline());
  }
}

TEST_F(CommunicationProvider, NewerFramesTellTheirVersion) {
  const auto connect = [&](const Text& version) {
    frame.onRequest = [&, version](const FakeFrame::Request& request) {
      frame.Events2()->OnConnectResponse2(request.invokeId,
                                          u"<FDT xmlns:i='x-schema:DTMInformationSchema.xml'><ParentVersion>"
                                          u"<i:FDTVersion major='1' minor='2' release='1'" +
                                              version + u"/></ParentVersion></FDT>",
                                          kConnected);
      return VARIANT_TRUE;
    };
    provider.ConnectRequest(u"c", kFFH1ProtocolId, u"<Connect/>");
    return Wait(u"c", 1);
  };
  // Without the build attribute the response does not count: the wait runs out and the DTM goes
  // back. The same document with build='0' connects.
  EXPECT_EQ(connect(u""), u"0");
  EXPECT_EQ(status.Changes(), u"GoingOnline CommunicationSet");
  EXPECT_EQ(connect(u" build='0'"), kConnected);
}

TEST_F(CommunicationProvider, DisconnectMayFail) {
  Connect();
  status.Changes();
  // The DTM is online again after each failure, which is why the second round can try to
  // disconnect once more.
  for (const Text response : {u"<FDT><A communicationError='busy'/></FDT>", u"<FDT"}) {
    AnswerAtOnce(response);
    provider.DisconnectRequest(u"d", u"<Disconnect/>");
    EXPECT_EQ(Wait(u"d"), response);
    EXPECT_EQ(status.Changes(), u"GoingOffline Online");
  }
}

TEST_F(CommunicationProvider, LateResponsesChangeNothing) {
  const auto respond = [&](const Text& kind, const Text& response) {
    // The wait has run out by now, so this answer belongs to a request that was given up.
    frame.Run([&] { frame.Respond({kind, u"x", {}}, response); });
    return Wait(u"x", 0);
  };
  provider.ConnectRequest(u"x", kFFH1ProtocolId, u"<Connect/>");
  EXPECT_EQ(Wait(u"x", 1), u"0");
  EXPECT_EQ(status.Changes(), u"GoingOnline CommunicationSet");
  EXPECT_EQ(respond(u"connect", kConnected), u"0");
  EXPECT_EQ(provider.GetCommunicationReference(), u"");

  // The abandoned connect request must not stand in the way of a new one.
  Connect();
  provider.TransactionRequest(u"x", u"<Read/>");
  EXPECT_EQ(Wait(u"x", 1), u"0");
  EXPECT_EQ(respond(u"transaction", u"<Data/>"), u"0");

  status.Changes();
  provider.DisconnectRequest(u"x", u"<Disconnect/>");
  EXPECT_EQ(Wait(u"x", 1), u"0");
  EXPECT_EQ(respond(u"disconnect", u"<FDT/>"), u"0");
  // The wait that ran out brought the DTM back online; the late answer must not end the connection
  // after all.
  EXPECT_EQ(status.Changes(), u"GoingOffline Online");
}

TEST_F(CommunicationProvider, NothingIsSentForADtmThatLostItsCommunication) {
  Connect();
  frame.Requests();
  // The state changes behind the provider's back while it still holds a connection. The disconnect
  // then does not throw: it ends with 3, sends nothing and forgets the connection.
  status.state = DtmState::CommunicationSet;
  status.Changes();
  provider.DisconnectRequest(u"d", u"<Disconnect/>");
  EXPECT_EQ(Wait(u"d"), u"3");
  EXPECT_EQ(frame.Requests(), u"");
  EXPECT_FALSE(provider.IsOnline());
  EXPECT_EQ(status.Changes(), u"");
  Connect();
  EXPECT_EQ(status.Changes(), u"GoingOnline Online");
}

TEST_F(CommunicationProvider, AnAbortFailsWhatIsPending) {
  Connect();
  // The abort arrives while the request is still being handed to the frame, before any wait has
  // begun.
  frame.onRequest = [&](const FakeFrame::Request&) {
    frame.Events().OnAbort(u"L1");
    return VARIANT_TRUE;
  };
  provider.TransactionRequest(u"t", u"<Read/>");
  EXPECT_EQ(Wait(u"t"), u"3");
  EXPECT_EQ(status.Changes(), u"GoingOnline Online CommunicationSet");
  EXPECT_THAT(status.LastReason().ToUtf8(), HasSubstr("communicationError=\"abort\" tag=\"T1\""));

  // A late one of the connection before does not touch this one; one that names none does.
  Connect(u"<FDT><ConnectResponse communicationReference='L2'/></FDT>");
  frame.Run([&] { frame.Events().OnAbort(u"L1"); });
  EXPECT_TRUE(provider.IsOnline());
  frame.Run([&] { frame.Events().OnAbort({}); });
  EXPECT_FALSE(provider.IsOnline());

  // A frame may use one name again and again.
  Connect();
  frame.Run([&] { frame.Events().OnAbort(u"L1"); });
  EXPECT_FALSE(provider.IsOnline());
}

TEST_F(CommunicationProvider, AnAbortBeforeARequestIsSentStopsIt) {
  Connect();
  provider.Abort();
  EXPECT_THAT(frame.LastDocument().ToUtf8(), HasSubstr("fftypes:communicationReference=\"L1\""));
  frame.Requests();
  // GoingOnline is reported before the request is sent. An abort at that moment must keep it from
  // being sent, and the caller learns of it through the wait, not through an exception.
  status.observer = [&](DtmState state) {
    if (state == DtmState::GoingOnline) frame.Run([&] { frame.Events().OnAbort({}); });
  };
  provider.ConnectRequest(u"c", kFFH1ProtocolId, u"<Connect/>");
  EXPECT_EQ(Wait(u"c"), u"3");
  EXPECT_EQ(frame.Requests(), u"");
  EXPECT_EQ(status.Changes(), u"GoingOnline Online CommunicationSet GoingOnline CommunicationSet");
}

TEST_F(CommunicationProvider, TheFramesOwnThreadMayWaitWhileOthersEndTheConnection) {
  Text outcome;
  Threading::CEvent sent(true), over(true);
  const auto waitOnFramesThread = [&] {
    // The helper runs twice; signals left from the first round would end the waits of the second
    // too early.
    sent.Reset();
    over.Reset();
    frame.Post([&] {
      provider.TransactionRequest(u"t", u"<Read/>");
      sent.Set();
      outcome = Wait(u"t");
      over.Set();
    });
    // The request is out once this returns, so the Abort or Terminate that follows meets one that
    // is pending.
    WaitForAny({&sent});
  };
  Connect();
  waitOnFramesThread();
  provider.Abort();
  // The outcome is written before this event is set, so it may be read only after the wait.
  WaitForAny({&over});
  EXPECT_EQ(outcome, u"3");
  Connect();
  waitOnFramesThread();
  provider.Terminate();
  WaitForAny({&over});
  EXPECT_EQ(outcome, u"1");
}

TEST_F(CommunicationProvider, TheFrameMayCallTheDtmWhenItHearsOfAState) {
  // Each state change calls back into the provider, which asks the frame for its protocols. Once
  // the DTM is online, the handler below even sends a request and waits for it, all inside the
  // notification. A provider that held a lock while notifying could block here.
  status.observer = [&](DtmState) {
    Text protocols;
    frame.GetCommunication()->GetSupportedProtocols(&protocols);
  };
  frame.onRequest = [&](const FakeFrame::Request& request) {
    if (request.kind != u"protocols") {
      frame.Respond(request, kConnected);
    } else if (provider.IsOnline()) {
      provider.TransactionRequest(u"t", u"<Read/>");
      EXPECT_EQ(Wait(u"t"), kConnected);
    }
    return VARIANT_TRUE;
  };
  provider.ConnectRequest(u"c", kFFH1ProtocolId, u"<Connect/>");
  EXPECT_EQ(Wait(u"c"), kConnected);
  EXPECT_EQ(status.Changes(), u"GoingOnline Online");
}

TEST_F(CommunicationProvider, TerminateEndsEverythingAndInitializeStartsAgain) {
  Connect();
  provider.TransactionRequest(u"t", u"<Read/>");
  // The result must be 1 whether this thread is already waiting when Terminate comes or begins
  // afterwards.
  std::thread waiting([&] { EXPECT_EQ(Wait(u"t"), u"1"); });
  provider.Terminate();
  waiting.join();
  // Terminate aborts the open connection at the frame by itself.
  EXPECT_EQ(frame.Requests(), u"connect transaction abort");
  EXPECT_EQ(status.Changes(), u"GoingOnline Online CommunicationSet");

  // The frame still holds the callback, so events may come after the end. They must not change
  // anything, and neither may a second Terminate.
  frame.Run([&] {
    frame.Events().OnAbort({});
    frame.Respond({u"transaction", u"t", {}}, u"<Data/>");
    frame.Respond({u"connect", u"c", {}}, kConnected);
  });
  provider.Terminate();
  EXPECT_EQ(status.Changes(), u"");
  EXPECT_EQ(frame.Requests(), u"");

  provider.Initialize();
  Connect();
  EXPECT_EQ(status.Changes(), u"GoingOnline Online");
}

TEST(CommunicationProviderEnd, WaitsForEventsButNotForTheFramesRelease) {
  const Apartment apartment;
  FakeStatus status;
  FakeFrame frame;
  Threading::CEvent entered(true);
  {
    // The frame does not release its callback in this test, so the provider's end depends on this
    // limit for the release.
    CCommunicationProvider provider(status, frame, {.release = 20});
    provider.Initialize();
    status.observer = [&](DtmState state) {
      // The pause keeps the event for the abort busy while the provider is being destroyed. The
      // signal before it makes sure that the destruction starts only once the event is under way.
      if (state != DtmState::CommunicationSet) return;
      entered.Set();
      WaitForAny({}, 20);
    };
    provider.ConnectRequest(u"c", kFFH1ProtocolId, u"<Connect/>");
    frame.Post([&] { frame.Events().OnAbort({}); });
    WaitForAny({&entered});
  }
  EXPECT_EQ(status.Changes(), u"GoingOnline CommunicationSet");
  // The provider is gone, but the frame may still call through the callback it kept.
  frame.Run([&] { frame.Events().OnAbort({}); });
}

TEST(CommunicationProviderEnd, SurvivesAnythingAtAnyMoment) {
  const Apartment apartment;
  for (unsigned seed = 1; seed <= 30; ++seed) {
    FakeStatus status;
    FakeFrame frame;
    unsigned random = seed;
    frame.onRequest = [&](const FakeFrame::Request& request) {
      // The same seed gives the same series of answers, though not the same timing of the threads.
      random = random * 1103515245 + 12345;
      // The answer may run after the handler has returned, so the request is copied.
      const auto respond = [&, request] { frame.Respond(request, kConnected); };
      const auto abort = [&] { frame.Events().OnAbort({}); };
      // Three bits give 0 to 7, so 5, 6 and 7 all answer later. They come from the middle of the
      // number because the lowest bits of such a generator repeat quickly.
      switch (random >> 16 & 7) {
        case 0:
          return VARIANT_FALSE;
        case 1:
          break;
        case 2:
          abort();
          break;
        case 3:
          frame.Post(abort);
          break;
        case 4:
          respond();
          break;
        default:
          frame.Post(respond);
      }
      return VARIANT_TRUE;
    };
    {
      CCommunicationProvider provider(status, frame);
      provider.Initialize();
      std::thread worker([&] {
        const Apartment workerApartment;
        const auto exchange = [&](auto send) {
          // A request that throws was refused, and there is nothing to wait for.
          if (!Failure(send).empty()) return;
          RequestItem item;
          const WaitResult result = provider.WaitForResponse(u"x", item, 1);
          // Whatever happened, the result and the item must agree: completed exactly when a
          // response came, and with a text exactly when it did not fail.
          EXPECT_EQ(result == WaitResult::Responded, item.completed);
          EXPECT_EQ(item.completed && !item.failed, !item.response.empty());
        };
        for (int i = 0; i < 10; ++i) {
          if (!provider.IsOnline()) exchange([&] { provider.ConnectRequest(u"x", kFFH1ProtocolId, u"<C/>"); });
          exchange([&] { provider.TransactionRequest(u"x", u"<T/>"); });
          // Disconnects come at 2, 5 and 8.
          if (i % 3 == 2) exchange([&] { provider.DisconnectRequest(u"x", u"<D/>"); });
        }
      });
      if (seed % 3 == 0) WaitForAny({}, 1, Serve::Calls);
      // Seed 1 lets the worker finish undisturbed, seed 2 terminates at once, and seed 3
      // terminates after a short pause; the others repeat this pattern.
      if (seed % 3 != 1) provider.Terminate();
      // The worker uses the provider, so it must end before the block does.
      worker.join();
      provider.Terminate();
      EXPECT_EQ(status.GetState(), DtmState::CommunicationSet);
      frame.Run([&] { frame.ReleaseCallback(); });
    }
  }
}
