/*
 * Drives CChannel through its COM interfaces, with fakes for the data set, the handlers, the
 * status, the notification and the frame. Create wires a channel to the fixture's fakes, so
 * channels made in one test share their recorded calls, locks and stored items. A request passes
 * the channel's own checks first and then reaches the handler, whose answer goes back through the
 * last argument. The tests therefore look at three things: the answer, what the handler noted, and
 * what was left in the data set. The last test puts channels into CChannelCollection and finds
 * them by name and by position.
 */
#include <gmock/gmock.h>

#include "dtm/documents/Channel.h"
#include "dtm/documents/ChannelCollection.h"
#include "dtm/foundation/XMLLoader.h"
#include "tests/dtm/documents/FakeDtm.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct FakeDataSet : IPersistenceManager {
  // A successful call returns the new lock count converted to bool, which is true as long as the
  // count is not zero. A refused call leaves the count alone, so a stray Unlock after it would
  // show up as -1.
  bool Lock() override { return isFree ? ++locks : false; }
  void Unlock() override { --locks; }
  void SetDirty() override {}
  bool IsDirty() const override { return false; }
  // Adds the lock depth and not 1: publishing without a lock adds 0, under one lock 1, under two
  // nested locks 2.
  void Publish() override { published += locks; }
  // Throws for a name that was never stored, so a channel on a fresh data set has to manage
  // without its saved properties.
  Variant GetItem(const Text& name) const override {
    const auto item = items.find(name);
    if (item == items.end()) throw std::runtime_error("missing");
    return item->second;
  }
  void SetItem(const Text& name, const Variant& value) override { items[name] = value; }

  std::map<Text, Variant> items;
  bool isFree = true;
  int locks = 0;
  int published = 0;  ///< counts only while the data set is locked
};

/// Both handlers. They write down their calls and answer what they are told to.
struct Handlers : IChannelHandler, IChannelCommunicationHandler {
  // The call is written down before the answer is given, so refused calls appear in the list too.
  bool Note(const char* call, const Text& argument = {}) {
    calls.push_back(call + argument.ToUtf8());
    return answer;
  }
  Text GetChannelParameters(const Text&, const Text&) override { return parameters; }
  // Leaves no note, so the lists of expected calls do not have to mention it.
  bool AcceptChannelParameters(const Text&, const Text&, const Text&) override { return answer; }
  void OnChildChanged(const Text& id, CDTMProxy&, bool added) override { Note(added ? "added " : "removed ", id); }
  bool ValidateChild(const Text& id, CDTMProxy&, bool adding) override {
    return Note(adding ? "add? " : "remove? ", id);
  }
  // Counts from 20 again on every call, in the order of the list: two devices get 20 and 21.
  void SetChildrenAddresses(const Text&, CDtmDeviceList& devices) override {
    int address = 20;
    for (const XmlNode& device : devices.GetDevices()) device.SetAttribute(u"address", Format(u"%d", address++));
  }

  bool ConnectRequest(IFdtCommunicationEvents*, const Text& id, const Text&, const Text&) override {
    return Note("connect ", id);
  }
  bool DisconnectRequest(const Text& id, const Text&) override { return Note("disconnect ", id); }
  bool TransactionRequest(const Text& id, const Text&) override { return Note("transaction ", id); }
  bool SubTopologyScanRequest(const Text& id) override { return Note("topology ", id); }
  bool ChannelScanRequest(const Text& id, const Text&) override { return Note("scan ", id); }
  bool CancelAction(const Text& id) override { return Note("cancel ", id); }
  void Abort(const Text& reference) override { Note("abort ", reference); }
  bool SequenceBegin(const Text& sequence) override { return Note("begin ", sequence); }
  bool SequenceEnd(const Text& sequence) override { return Note("end ", sequence); }
  bool SequenceStart(const Text& sequence) override { return Note("start ", sequence); }

  std::vector<std::string> calls;
  bool answer = true;
  Text parameters;
};

// The defaults give channel C1 without further attributes. The id is the last parameter because
// only the test of a wrong id changes it.
Text Parameters(const char16_t* tag, const char16_t* attributes = u"", const char16_t* id = u"C1") {
  return Format(u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><Channel fdt:id='%s' fdt:tag='%s' %s/></FDT>", id,
                tag, attributes);
}

struct Channel : testing::Test {
  // One object plays both handler roles, so the calls of both end up in one list in the order they
  // were made. Without handlers the channel gets null for both and has to answer by itself.
  ComPtr<CChannel> Create(std::uint32_t capabilities, bool withHandlers = true) {
    Handlers* const both = withHandlers ? &handlers : nullptr;
    ComPtr<CChannel> channel(new CChannel(capabilities, {nullptr, status, notification, frame, dataSet, both, both}));
    channel->SetChannelId(u"C1");
    channel->AddSupportedProtocol(kFFH1ProtocolId, u"FF H1");
    return channel;
  }
  /// What a call answers through its last argument.
  template <typename Call>
  static bool Ask(Call call) {
    // Starts as true, so a call that forgets to write its answer fails wherever a refusal is
    // expected. The call must return S_OK in either case: a refusal is told through the answer,
    // not through the result code.
    VARIANT_BOOL answer = VARIANT_TRUE;
    EXPECT_EQ(call(&answer), S_OK);
    return answer == VARIANT_TRUE;
  }
  static std::string Xml(CChannel& channel) {
    Text xml;
    EXPECT_EQ(channel.GetParameterXML(&xml), S_OK);
    return xml.ToUtf8();
  }

  FakeStatus status;
  FakeNotification notification;
  FakeFrame frame;
  FakeDataSet dataSet;
  Handlers handlers;
};

}  // namespace

TEST_F(Channel, OffersWhatItsCapabilitiesAllow) {
  const struct {
    std::uint32_t capabilities;
    bool communication;
    // Children imply communication in this table, but not the other way round: a module slot
    // channel communicates and yet offers none of the three interfaces for children and scanning.
    bool children;
  } cases[] = {
      {kProcessValueChannel, false, false}, {kModuleSlotChannel, true, false}, {kCommunicationChannel, true, true}};
  for (const auto& [capabilities, communication, children] : cases) {
    const ComPtr<CChannel> channel = Create(capabilities);
    EXPECT_TRUE(channel.Query<IFdtChannel>());
    EXPECT_EQ(bool(channel.Query<IFdtCommunication>()), communication);
    EXPECT_EQ(bool(channel.Query<IFdtFunctionBlockData>()), communication);
    EXPECT_EQ(bool(channel.Query<IFdtChannelSubTopology>()), children);
    EXPECT_EQ(bool(channel.Query<IFdtChannelSubTopology2>()), children);
    EXPECT_EQ(bool(channel.Query<IFdtChannelScan>()), children);
  }
}

TEST_F(Channel, KeepsItsFirstId) {
  // The two handlers are left out here, and no id is set, which is the state the next checks need.
  const ComPtr<CChannel> channel(new CChannel(kProcessValueChannel, {nullptr, status, notification, frame, dataSet}));
  Text text;
  // The cast makes both sides unsigned, since HRESULT is signed and the literal has its highest
  // bit set.
  EXPECT_EQ(static_cast<std::uint32_t>(channel->GetParameterXML(&text)), 0x80040210);
  EXPECT_EQ(static_cast<std::uint32_t>(channel->SetParameterXML(Parameters(u"T"))), 0x80040210);
  EXPECT_EQ(static_cast<std::uint32_t>(channel->GetSupportedProtocolsXML(&text)), 0x80040210);
  // The null pointer is reported before the missing id, although both apply here.
  EXPECT_EQ(channel->GetParameterXML(nullptr), E_POINTER);

  channel->SetChannelId(u"C1");
  // The second id is ignored without an error, and both the XML and the path go on using C1.
  channel->SetChannelId(u"C2");
  EXPECT_THAT(Xml(*channel), HasSubstr("fdt:tag=\"CHANNEL_TAG\" fdt:id=\"C1\""));
  channel->GetChannelPath(&text);
  EXPECT_EQ(text, u"Plant/DTM7/C1");
}

TEST_F(Channel, KeepsItsPropertiesInTheDataSet) {
  const ComPtr<CChannel> channel = Create(kProcessValueChannel);
  const Text tagged = Parameters(u"Level", u"protectedByChannelAssignment='false' frameApplicationTag='LT1'");
  EXPECT_EQ(channel->SetParameterXML(tagged), S_OK);
  const std::string before = Xml(*channel);
  // One value that is no boolean, one tag with a slash and one empty document. Each is refused as
  // a whole: the XML afterwards equals the XML before, so no part of the refused text is stored.
  for (const Text& refused : {Parameters(u"T", u"protectedByChannelAssignment='yes'"), Parameters(u"a/b"), Text()}) {
    EXPECT_EQ(channel->SetParameterXML(refused), static_cast<HRESULT>(0x8004020E));
    EXPECT_EQ(Xml(*channel), before);
  }
  channel->SetChannelTag(u"Level 2");
  // Only the tag has changed. The flag was sent as 'false' and is written as "0", so texts must be
  // compared in the written form.
  EXPECT_THAT(Xml(*channel), HasSubstr("fdt:id=\"C1\" fdt:tag=\"Level 2\" protectedByChannelAssignment=\"0\""
                                       " frameApplicationTag=\"LT1\""));

  // The frame assigns the channel: from now on only the frame changes it.
  const Text assigned = Parameters(u"Level", u"protectedByChannelAssignment='true' frameApplicationTag='LT2'");
  // The channel was given only kFFH1ProtocolId, so the id written out here has to be recognised as
  // that protocol for the call to succeed.
  const Text protocol = u"036d1691-387b-11d4-86e1-00e0987270b9";
  EXPECT_TRUE(Ask([&](auto* out) { return channel->SetChannelParameters(u"", protocol, assigned, out); }));
  EXPECT_TRUE(Ask([&](auto* out) { return channel->IsChannelProtected(out); }));
  // The same document was accepted at the start of the test. It is refused now only because the
  // frame has set the protection flag.
  EXPECT_EQ(channel->SetParameterXML(tagged), static_cast<HRESULT>(0x80040241));
  EXPECT_THAT(Xml(*channel), HasSubstr("protectedByChannelAssignment=\"1\" frameApplicationTag=\"LT2\""));
  // Of all the changes above, only the one through SetChannelParameters was published under a
  // lock. The count of zero locks shows that every Lock was matched by an Unlock.
  EXPECT_EQ(dataSet.published, 1);
  EXPECT_EQ(dataSet.locks, 0);
}

// Each case has a single reason for refusal, and the fakes are set back before the next one: a
// foreign id, a slash in the tag, a bad flag, an unknown protocol, a handler that says no, a
// locked data set and a state that forbids the call.
TEST_F(Channel, RefusesParametersOfTheFrame) {
  const ComPtr<CChannel> channel = Create(kProcessValueChannel);
  const auto set = [&](const Text& parameters, const Text& protocol = kFFH1ProtocolId) {
    return Ask([&](auto* out) { return channel->SetChannelParameters(u"", protocol, parameters, out); });
  };
  EXPECT_FALSE(set(Parameters(u"T", u"", u"C2")));
  EXPECT_FALSE(set(Parameters(u"a/b")));
  EXPECT_FALSE(set(Parameters(u"T", u"protectedByChannelAssignment='yes'")));
  EXPECT_FALSE(set(Parameters(u"T"), u"another"));
  handlers.answer = false;
  EXPECT_FALSE(set(Parameters(u"T")));
  handlers.answer = true;
  dataSet.isFree = false;
  EXPECT_FALSE(set(Parameters(u"T")));
  dataSet.isFree = true;
  status.refused = DtmCallCondition::Channel;
  EXPECT_FALSE(set(Parameters(u"T")));

  // Seven refused calls give seven messages with the same text, so the user hears of each refusal
  // once, whatever the reason.
  EXPECT_EQ(notification.told, std::vector<std::string>(7, "error: Channel parameters not accepted"));
  EXPECT_EQ(dataSet.published, 0);
  // Also covers the case where Lock failed: calling Unlock after it would leave -1 here.
  EXPECT_EQ(dataSet.locks, 0);
  Text tag;
  channel->GetChannelTag(&tag);
  // The default tag is still there, so none of the seven calls stored its "T".
  EXPECT_EQ(tag, u"CHANNEL_TAG");
}

TEST_F(Channel, AnswersTheFrameItsParameters) {
  const ComPtr<CChannel> channel = Create(kProcessValueChannel);
  channel->SetParameterXML(Parameters(u"Level"));
  const auto get = [&](const Text& protocol) {
    Text parameters;
    EXPECT_EQ(channel->GetChannelParameters(u"", protocol, &parameters), S_OK);
    return parameters.ToUtf8();
  };
  EXPECT_THAT(get(kFFH1ProtocolId), HasSubstr("<Channel fdt:id=\"C1\" fdt:tag=\"Level\"/>"));
  // For a protocol the channel does not support, it still answers, but only with its tag and id in
  // a basic element.
  EXPECT_THAT(get(u"another"), HasSubstr("<FDTBasicChannel fdt:tag=\"Level\" fdt:id=\"C1\"/>"));
  // A handler's text comes before the channel's own document. This word turns into an empty answer
  // with S_OK, while the document below passes unchanged, even for an unsupported protocol.
  handlers.parameters = u"unsupported";
  EXPECT_EQ(get(kFFH1ProtocolId), "");
  handlers.parameters = u"<FDT/>";
  EXPECT_EQ(get(u"another"), "<FDT/>");
}

TEST_F(Channel, PassesCommunicationToItsHandler) {
  const ComPtr<CChannel> channel = Create(kCommunicationChannel);
  const ComPtr<CChannel> alone = Create(kCommunicationChannel, false);
  // The generic lambdas take the type of out from the std::function signature, so one table can
  // hold methods with different arguments. ScanRequest appears twice because its shorter form
  // reaches the topology scan and its longer one the channel scan.
  const std::function<HRESULT(CChannel&, VARIANT_BOOL*)> calls[] = {
      [](CChannel& c, auto* out) { return c.ConnectRequest(nullptr, u"1", kFFH1ProtocolId, u"", out); },
      [](CChannel& c, auto* out) { return c.DisconnectRequest(u"2", u"", out); },
      [](CChannel& c, auto* out) { return c.TransactionRequest(u"3", u"", out); },
      [](CChannel& c, auto* out) { return c.SequenceBegin(u"4", out); },
      [](CChannel& c, auto* out) { return c.SequenceStart(u"5", out); },
      [](CChannel& c, auto* out) { return c.SequenceEnd(u"6", out); },
      [](CChannel& c, auto* out) { return c.ScanRequest(u"7", out); },
      [](CChannel& c, auto* out) { return c.ScanRequest(u"8", u"", out); },
      [](CChannel& c, auto* out) { return c.CancelAction(u"9", out); },
  };
  for (const auto& call : calls) {
    // Each entry runs three times: without a place for the answer, properly, and on a channel
    // without handlers. The exact list below holds each call once, so only the proper run may
    // reach the handler.
    EXPECT_EQ(call(*channel, nullptr), E_POINTER);
    EXPECT_TRUE(Ask([&](auto* out) { return call(*channel, out); }));
    EXPECT_FALSE(Ask([&](auto* out) { return call(*alone, out); }));
  }
  channel->Abort(u"10");
  EXPECT_THAT(handlers.calls, ElementsAre("connect 1", "disconnect 2", "transaction 3", "begin 4", "start 5", "end 6",
                                          "topology 7", "scan 8", "cancel 9", "abort 10"));

  // The list is emptied so that the next two refusals can be shown to stop in the channel, before
  // the handler is asked.
  handlers.calls.clear();
  EXPECT_FALSE(Ask([&](auto* out) { return channel->ConnectRequest(nullptr, u"1", u"another", u"", out); }));
  status.refused = DtmCallCondition::CommunicationTransactionRequest;
  EXPECT_FALSE(Ask([&](auto* out) { return channel->TransactionRequest(u"1", u"", out); }));
  EXPECT_THAT(handlers.calls, IsEmpty());

  // Questions about protocols, fail-safe data and function blocks are answered even without a
  // handler: with the supported protocol, with a document in the right namespace and with no.
  Text text;
  alone->GetSupportedProtocols(&text);
  EXPECT_THAT(text.ToUtf8(),
              HasSubstr("busCategoryName=\"FF H1\"><fdt:CommunicationTypeEntry communicationType=\"supp"));
  alone->GetFailSafeData(u"", &text);
  EXPECT_EQ(GetXMLLoader().LoadFromString(text).DocumentElement().NamespaceUri(),
            u"x-schema:FDTFailSafeDataSchema.xml");
  EXPECT_FALSE(Ask([&](auto* out) { return alone->QueryFunctionBlockFlag(u"", out); }));
}

TEST_F(Channel, TakesChildrenThatItCanReach) {
  const ComPtr<CChannel> channel = Create(kCommunicationChannel);
  const ComPtr<CChannel> alone = Create(kCommunicationChannel, false);
  // Puts a child "A" in the frame that lists a foreign bus first and the matching one second, so
  // the channel has to look past the first entry. The unusual prefixes p and d show that elements
  // are found by namespace and not by prefix.
  const auto add = [&](const ComPtr<CChannel>& to, const char16_t* communicationType) {
    frame.children[u"A"] = ComPtr<FakeChild>(new FakeChild(
        Format(u"<p:FDT xmlns:p='x' xmlns:d='x-schema:FDTDataTypesSchema.xml'><d:DtmDeviceType><d:BusCategories>"
               u"<d:BusCategory busCategory='other'/><d:BusCategory busCategory='%s'>%s</d:BusCategory>"
               u"</d:BusCategories></d:DtmDeviceType></p:FDT>",
               kFFH1ProtocolId, communicationType)));
    return Ask([&](auto* out) { return to->ValidateAddChild(u"A", out); });
  };
  constexpr char16_t kRequired[] = u"<d:CommunicationTypeEntry communicationType='required'/>";
  // A child that names no communication type is accepted like one that requires the bus. A child
  // that merely supports the protocol is refused, for a communication channel needs a child that
  // uses it.
  EXPECT_TRUE(add(channel, u""));
  EXPECT_TRUE(add(channel, kRequired));
  EXPECT_FALSE(add(channel, u"<d:CommunicationTypeEntry communicationType='supported'/>"));
  EXPECT_FALSE(add(alone, kRequired));
  // The frame has no child of this name, which leads to a plain no and not to an error code.
  EXPECT_FALSE(Ask([&](auto* out) { return channel->ValidateAddChild(u"unknown", out); }));

  channel->OnAddChild(u"A");
  EXPECT_TRUE(Ask([&](auto* out) { return channel->ValidateRemoveChild(u"A", out); }));
  EXPECT_FALSE(Ask([&](auto* out) { return alone->ValidateRemoveChild(u"A", out); }));
  channel->OnRemoveChild(u"A");
  // Without a handler there is nobody to tell, and the call must simply pass.
  alone->OnRemoveChild(u"A");
  // Two "add?" for four questions about A: the child that only supports the protocol and the
  // channel without handlers never got this far. The id handed over is that of the channel, C1,
  // not that of the child.
  EXPECT_THAT(handlers.calls, ElementsAre("add? C1", "add? C1", "added C1", "remove? C1", "removed C1"));
}

TEST_F(Channel, GivesItsChildrenAddresses) {
  // Runs once without a default namespace and once with one, since the devices must be found in
  // both and the declaration must be kept as it was.
  for (const char16_t* declaration : {u"", u" xmlns=\"x-schema:DTMDeviceListSchema.xml\""}) {
    constexpr char16_t kList[] = u"<FDT%s><DeviceList><Device name=\"a\"%s/><Device name=\"b\"%s/></DeviceList></FDT>";
    Text devices;
    Create(kCommunicationChannel)->SetChildrenAddresses(Format(kList, declaration, u"", u""), &devices);
    EXPECT_EQ(devices, Format(kList, declaration, u" address=\"20\"", u" address=\"21\""));
    Create(kCommunicationChannel, false)->SetChildrenAddresses(Format(kList, declaration, u"", u""), &devices);
    // The variable still holds the list from the call before, so the empty text proves that the
    // channel cleared it.
    EXPECT_EQ(devices, u"");
  }
}

TEST_F(Channel, IsFoundInTheCollection) {
  const ComPtr<CChannelCollection> collection(new CChannelCollection);
  const ComPtr<CChannel> first = Create(kProcessValueChannel);
  const ComPtr<CChannel> second = Create(kProcessValueChannel);
  // Attach takes over the reference that GetItem hands out and releases it when the expression
  // ends. The bare pointer serves for comparison only and stays valid through the test's own
  // references. Since channel starts as null, a key that finds nothing reads as null.
  const auto find = [&](const Variant& key) {
    IFdtChannel* channel = nullptr;
    collection->GetItem(key, &channel);
    return ComPtr<IFdtChannel>::Attach(channel).Get();
  };
  collection->AddChannel(u"A", first.Get());
  collection->AddChannel(u"B", first.Get());
  // A name that is already there gets the new channel in its old place: the count stays 2 and
  // position 2 now gives second.
  collection->AddChannel(u"B", second.Get());
  std::int32_t count = 0;
  collection->GetCount(&count);
  EXPECT_EQ(count, 2);
  EXPECT_EQ(find(u"A"), first.Get());
  EXPECT_EQ(find(2), second.Get());
  // Positions start at 1, so with two channels both 0 and 3 lie outside.
  for (const Variant& missing : {Variant(u"C"), Variant(0), Variant(3)}) EXPECT_EQ(find(missing), nullptr);
  collection->RemoveAllChannels();
  EXPECT_EQ(find(1), nullptr);
}
