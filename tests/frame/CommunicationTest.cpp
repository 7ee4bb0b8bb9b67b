/*
 * Sends requests as XML text to a communication object and checks what comes back through a
 * recording callback. A connect yields a link reference, an initiate on that link yields an FMS
 * reference, and later services name the reference they run on. Whether a request is accepted is
 * known at once, but its result arrives through the callback, so the tests send first and then
 * query the newest answer. They also compare the journal, change how accesses are treated, break
 * the connection and call from other threads.
 */
#include <gmock/gmock.h>

#include "frame/Communication.h"
#include "platform/com/Apartment.h"
#include "platform/xml/Xml.h"

namespace StandIn {
namespace {

using ::testing::ElementsAre;

/// What a DTM needs to talk to the device. Queries in answers are made by the names that are written in them.
class CommunicationTest : public ::testing::Test {
 protected:
  // Records callbacks in order as event name and id, and keeps the XML of the newest one. A later
  // callback overwrites last, so an answer has to be queried before the next one arrives.
  struct Events final : ComObject<IFdtCommunicationEvents, IFdtCommunicationEvents2> {
    // An abort brings no XML: last becomes empty and the reference stands where other events have
    // their id.
    HRESULT OnAbort(const Text& reference) override { return Note(u"abort", reference, {}); }
    HRESULT OnConnectResponse(const Text& id, const Text& response) override { return Note(u"connect", id, response); }
    HRESULT OnDisconnectResponse(const Text& id, const Text& response) override {
      return Note(u"disconnect", id, response);
    }
    HRESULT OnTransactionResponse(const Text& id, const Text& response) override {
      return Note(u"transaction", id, response);
    }
    // The version text is checked here because it is not recorded. The separate event name lets a
    // test tell which of the two connect callbacks was used.
    HRESULT OnConnectResponse2(const Text& id, const Text& version, const Text& response) override {
      EXPECT_TRUE(XmlDocument::Parse(version).SelectSingleNode(u"//dtmInfo:FDTVersion[@release='1']"));
      return Note(u"connect2", id, response);
    }
    HRESULT Note(const char16_t* event, const Text& id, const Text& response) {
      events.push_back(Text(event) + u" " + id);
      last = response;
      return S_OK;
    }
    std::vector<Text> events;
    Text last;
  };

  // Unprefixed elements fall into the communication schema through the default namespace.
  // Fragments can use the prefixes fdt, fftypes and fms because they are declared on this root.
  static Text Document(const Text& request) {
    return u"<?xml version='1.0'?><FDT xmlns='x-schema:FdtFFH1CommunicationSchema.xml'"
           u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:fftypes='x-schema:FdtFFDataTypesSchema.xml'"
           u" xmlns:fms='x-schema:FdtFFFmsSchema.xml'>" +
           request + u"</FDT>";
  }
  // The spaces at both ends let this follow an element name directly and be followed by further
  // attributes.
  static Text On(const Text& reference) { return u" fftypes:communicationReference='" + reference + u"' "; }

  /// The value that the last answer has.
  Text Answer(std::u16string_view query) {
    // An answer may still wait in the message queue. Without pumping, the query would run on the
    // previous answer.
    PumpMessages();
    const XmlNode node = XmlDocument::Parse(events->last).SelectSingleNode(query);
    // The marker keeps a missing node apart from a node whose value is empty.
    return node ? node.Value() : u"(none)";
  }
  // Tells whether the request was accepted, not whether the service succeeded. A request that is
  // turned down still has to return S_OK, with accepted set to false.
  bool Transact(const Text& request) {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    EXPECT_EQ(communication->TransactionRequest(u"id", Document(request), &accepted), S_OK);
    return accepted == VARIANT_TRUE;
  }
  // Returns the link reference for On(). A connection that the device refuses is accepted here as
  // well; the refusal shows in the answer, and the result is then "(none)".
  Text Connect() {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    communication->ConnectRequest(events.Get(), u"id", u"036d1691-387b-11d4-86e1-00e0987270b9",
                                  Document(u"<ConnectRequest/>"), &accepted);
    EXPECT_EQ(accepted, VARIANT_TRUE);
    return Answer(u"//@fftypes:communicationReference");
  }
  // Opens a further reference on top of a link and returns it. The link itself stays usable, so
  // several can be open side by side.
  Text Initiate(const Text& link, const Text& option, const Text& vfdTag) {
    EXPECT_TRUE(Transact(u"<fms:FmsInitiateRequest connectOption='" + option + u"'" + On(link) +
                         u"fdt:tag='VXM-01'><fftypes:DataLinkAddress linkId='0' nodeId='20' selector='0'/>"
                         u"<fftypes:VfdTag vfdTag='" +
                         vfdTag + u"'/></fms:FmsInitiateRequest>"));
    return Answer(u"//@fftypes:communicationReference");
  }
  // Without a member the SubIndex element is left out and the whole object is read.
  static Text Read(const Text& fms, const Text& index, const Text& member = {}) {
    return u"<fms:FmsReadRequest" + On(fms) + u"><fms:AccessSpecificationVar><fftypes:Index fdt:index='" + index +
           u"'/></fms:AccessSpecificationVar>" +
           (member.empty() ? Text() : u"<fftypes:SubIndex subIndex='" + member + u"'/>") + u"</fms:FmsReadRequest>";
  }
  static Text Write(const Text& fms, const Text& index, const Text& data) {
    return u"<fms:FmsWriteRequest" + On(fms) + u"><fms:AccessSpecificationVar><fftypes:Index fdt:index='" + index +
           u"'/></fms:AccessSpecificationVar><fdt:CommunicationData byteArray='" + data + u"'/></fms:FmsWriteRequest>";
  }

  // Members are destroyed in reverse order, so the apartment has to come first to outlive the COM
  // objects below it.
  const Apartment apartment;
  const std::shared_ptr<Journal> journal = std::make_shared<Journal>();
  const ComPtr<Events> events{new Events};
  const ComPtr<Communication> communication{new Communication(journal)};
};

TEST_F(CommunicationTest, GoesFromConnectToDisconnect) {
  const Text link = Connect();
  EXPECT_TRUE(Transact(u"<SmIdentifyRequest" + On(link) + u"/>"));
  // Positions in these queries count from zero, so [0] is the first entry.
  EXPECT_EQ(Answer(u"//SmIdentifyResponseEntry[0]/@fdt:tag"), u"VXM-01");
  const Text blocks = Initiate(link, u"VCRSelector", u"FBAP");
  const Text management = Initiate(link, u"NMAAccess", {});

  EXPECT_TRUE(Transact(Read(blocks, u"2005")));
  EXPECT_EQ(Answer(u"//@fdt:byteArray"), u"10101910");
  // Members count from one: of the bytes 10 10 19 10 just read, the third is 19.
  EXPECT_TRUE(Transact(Read(blocks, u"2005", u"3")));
  EXPECT_EQ(Answer(u"//@fdt:byteArray"), u"19");
  EXPECT_TRUE(Transact(Read(management, u"272")));
  EXPECT_EQ(Answer(u"//@fdt:byteArray"), u"FF");
  EXPECT_TRUE(Transact(Write(blocks, u"2004", u"07")));
  EXPECT_EQ(Answer(u"//@responseType"), u"FmsWrite");
  EXPECT_TRUE(Transact(u"<fms:FmsStatusRequest" + On(blocks) + u"/>"));
  EXPECT_EQ(Answer(u"//@logicalStatus"), u"stateChangesAllowed");
  EXPECT_TRUE(Transact(u"<fms:FmsIdentifyRequest" + On(blocks) + u"/>"));
  EXPECT_EQ(Answer(u"//@fdt:vendor"), u"BREMO");
  EXPECT_TRUE(Transact(u"<fms:FmsAbortRequest" + On(blocks) + u"/>"));
  EXPECT_EQ(Answer(u"//@responseType"), u"FmsAbort");
  // The aborted reference is turned down at once, while the link and the management reference stay
  // open.
  EXPECT_FALSE(Transact(Read(blocks, u"2005")));

  VARIANT_BOOL accepted = VARIANT_FALSE;
  communication->DisconnectRequest(u"bye", Document(u"<DisconnectRequest" + On(link) + u"/>"), &accepted);
  EXPECT_EQ(accepted, VARIANT_TRUE);
  // This query also pumps the messages, which the check of the newest event below depends on.
  EXPECT_EQ(Answer(u"//@communicationError"), u"(none)");
  EXPECT_EQ(events->events.back(), u"disconnect bye");
  // The management reference was not aborted itself; it ended together with its link.
  EXPECT_FALSE(Transact(Read(management, u"272")));

  // Accepted transactions appear just as the device access they led to. The two TransactionRequest
  // lines come from the reads that were turned down, one after the abort and one after the
  // disconnect. Objects reached through the management reference carry the prefix MIB.
  EXPECT_THAT(
      journal->Lines(),
      ElementsAre(u"frame < ConnectRequest", u"device < connect", u"device < identify", u"device < initiate {FBAP}",
                  u"device < initiate {MIB}", u"device < read 2005", u"device < read 2005/3", u"device < read MIB:272",
                  u"device < write 2004 07", u"device < status {FBAP}", u"device < identify-vfd {FBAP}",
                  u"device < abort {FBAP}", u"frame < TransactionRequest", u"frame < DisconnectRequest",
                  u"device < disconnect", u"frame < TransactionRequest"));
}

TEST_F(CommunicationTest, FindsTagsAndDescribesObjects) {
  const Text link = Connect();
  const auto find = [&](const Text& query) {
    return Transact(u"<SmFindTagQuery" + On(link) + u"><fftypes:DataLinkAddress linkId='0' nodeId='20' selector='0'/>" +
                    query + u"</SmFindTagQuery>");
  };
  EXPECT_TRUE(find(u"<SmQueryPhysicalDevice fdt:tag='VXM-01'/>"));
  EXPECT_EQ(Answer(u"//@fftypes:devID"), u"42524D0001-VXM-0000042017");
  EXPECT_TRUE(find(u"<SmQueryVFD fdt:tag='VXM-01' fftypes:vfdTag='FBAP'/>"));
  EXPECT_EQ(Answer(u"//@fftypes:vfdRef"), u"2");
  EXPECT_EQ(Answer(u"//fftypes:IndexList/fftypes:Index[0]/@fdt:index"), u"282");
  EXPECT_TRUE(find(u"<SmQueryFB fdt:tag='TB_SEG_3'/>"));
  EXPECT_EQ(Answer(u"//@fdt:index"), u"2200");
  // An unknown tag is no reason to turn the request down: it is accepted, and the failure comes as
  // a reason code in the answer.
  EXPECT_TRUE(find(u"<SmQueryFB fdt:tag='PID'/>"));
  EXPECT_EQ(Answer(u"//SmStandardResponse/@reasonCode"), u"deviceFailedRespondWhoHasPDTag");

  const Text fms = Initiate(link, u"FBAPConnect", {});
  const auto describe = [&](const Text& index) {
    return Transact(u"<fms:FmsGetOdRequest" + On(fms) + u"allAttributes='1' startFlag='0'><fms:AccessSpecificationOd>" +
                    index + u"</fms:AccessSpecificationOd></fms:FmsGetOdRequest>");
  };
  EXPECT_TRUE(describe(u"<fftypes:Index fdt:index='2005'/>"));
  // The description starts with the index, highest byte first: 07D5 is 2005.
  EXPECT_EQ(Answer(u"//@fdt:byteArray"), u"07D50904");
  EXPECT_TRUE(describe(u"<fms:StartIndex fdt:index='4160'/>"));
  // Two values are joined: "0" for no more to follow and "7" for the objects from 4160 to 4166.
  EXPECT_EQ(Answer(u"//@moreFollows") + Answer(u"//@numberOfObjectDescriptions"), u"07");
}

TEST_F(CommunicationTest, TreatsAccessesAsTold) {
  const Text link = Connect();
  const Text fms = Initiate(link, u"VCRSelector", u"FBAP");
  const auto treat = [&](const char16_t* target, Treatment treatment) {
    EXPECT_TRUE(communication->Treat(target, treatment)) << Text(target);
  };
  // The star covers accesses without a treatment of their own. The default treatment given to 2005
  // next takes it out of the refusal, so its read succeeds while the write to 2004 fails.
  treat(u"*", {.kind = Treatment::Refuse, .error = {6, 5}});
  treat(u"2005", {});
  EXPECT_TRUE(Transact(Read(fms, u"2005")));
  EXPECT_EQ(Answer(u"//@fdt:byteArray"), u"10101910");
  EXPECT_TRUE(Transact(Write(fms, u"2004", u"07")));
  // Joins class 6, code 5 and index 2004 into one string, so a mismatch in one of them fails the
  // check.
  EXPECT_EQ(Answer(u"//fms:FmsServiceError/@errorClass") + Answer(u"//@errorCode") + Answer(u"//@fdt:index"),
            u"652004");
  // Setting the star anew reaches 2005 too, despite its own earlier treatment. Two bytes of
  // 10101910 leave 1010.
  treat(u"*", {.kind = Treatment::AnswerShort, .bytes = 2});
  EXPECT_TRUE(Transact(Read(fms, u"2005")));
  EXPECT_EQ(Answer(u"//@fdt:byteArray"), u"1010");

  const auto answers = [&] { return events->events.size(); };
  // The query before this has pumped the messages, so earlier answers are already counted.
  std::size_t before = answers();
  treat(u"*", {.kind = Treatment::Ignore});
  EXPECT_TRUE(Transact(Read(fms, u"2005")));
  treat(u"*", {.kind = Treatment::AnswerLate, .delay = 20});
  EXPECT_TRUE(Transact(Read(fms, u"2005")));
  PumpMessages();
  // Neither read has answered yet: one is ignored for good, the other is held back by its delay.
  // Settling then adds one answer, not two.
  EXPECT_EQ(answers(), before);
  EXPECT_TRUE(WaitUntilSettled(5000));
  EXPECT_EQ(answers(), before + 1);

  treat(u"identify", {.kind = Treatment::Refuse});
  EXPECT_TRUE(Transact(u"<SmIdentifyRequest" + On(link) + u"/>"));
  EXPECT_EQ(Answer(u"//SmStandardResponse/@fftypes:smServiceID"), u"SmIdentify");
  treat(u"initiate", {.kind = Treatment::Refuse, .error = {2, 1}});
  // The returned reference is of no use here; the call is made for the error it leaves in the last
  // answer.
  Initiate(link, u"VCRSelector", u"FBAP");
  EXPECT_EQ(Answer(u"//fms:FmsInitiateError/@errorClass"), u"2");
  treat(u"connect", {.kind = Treatment::Refuse, .error = {1, 1}});
  EXPECT_EQ(Connect(), u"(none)");
  EXPECT_EQ(Answer(u"//fdt:CommunicationError/@communicationError"), u"noConnection");
  // A target name that is not known gives false, which is why the treat helper above expects true:
  // a misspelled target cannot pass unnoticed.
  EXPECT_FALSE(communication->Treat(u"conect", {}));
}

TEST_F(CommunicationTest, EndsWhatABrokenConnectionCarried) {
  const Text link = Connect();
  const Text fms = Initiate(link, u"VCRSelector", u"FBAP");
  EXPECT_TRUE(Transact(Read(fms, u"2005")));
  communication->BreakConnection();
  PumpMessages();
  // The abort names the link and not the FMS reference, yet the read below shows that the latter
  // has ended too.
  EXPECT_EQ(events->events.back(), u"abort " + link);
  EXPECT_FALSE(Transact(Read(fms, u"2005")));
  // AddRef returns the new count. Two means the fixture's own pointer plus this call, so the
  // communication object has let go of the callback. The Release after it restores the count.
  EXPECT_EQ(events->AddRef(), 2u) << "the callback is still held";
  events->Release();
}

TEST_F(CommunicationTest, ServesOtherThreads) {
  communication->answersAtOnce = communication->isVersion121 = true;
  const auto remote = RemoteObject::Of(communication.Get(), IFdtCommunication::IID);
  const auto callback =
      RemoteObject::Of(static_cast<IFdtCommunicationEvents*>(events.Get()), IFdtCommunicationEvents::IID);
  const Thread worker = StartThread([&] {
    // Declared before the pointers, so they are released while this thread's apartment still
    // exists.
    const Apartment own;
    ComPtr<IFdtCommunication> frame;
    ComPtr<IFdtCommunicationEvents> sink;
    remote->GetInterface(IFdtCommunication::IID, frame.Receive());
    callback->GetInterface(IFdtCommunicationEvents::IID, sink.Receive());
    VARIANT_BOOL accepted = VARIANT_FALSE;
    frame->ConnectRequest(sink.Get(), u"far", kFFH1ProtocolId, Document(u"<ConnectRequest/>"), &accepted);
    EXPECT_EQ(accepted, VARIANT_TRUE);
  });
  // The worker's ConnectRequest runs on this thread, and so does the callback. Waiting without
  // serving calls would leave both threads waiting for each other.
  WaitForAny({&worker.Ended()}, INFINITE, Serve::Calls);
  EXPECT_THAT(events->events, ElementsAre(u"connect2 far"));
  // Has to be checked before the next thread starts, since that one makes a foreign call on
  // purpose.
  EXPECT_EQ(journal->ForeignCall(), nullptr);

  // Uses the raw pointer instead of an interface obtained for its own thread. The call must fail,
  // which a negative HRESULT means, and the journal must keep the method's name.
  const Thread stranger = StartThread([&] {
    VARIANT_BOOL accepted;
    EXPECT_LT(communication->TransactionRequest(u"id", u"", &accepted), 0);
  });
  WaitForAny({&stranger.Ended()});
  EXPECT_EQ(Text(journal->ForeignCall()), u"TransactionRequest");
}

}  // namespace
}  // namespace StandIn
