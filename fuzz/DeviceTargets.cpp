/*
 * Feeds arbitrary input in where the DTM reads what a device has sent: answer documents, the bytes
 * of an object, a whole exchange and the management objects. Answer needs just an extractor, and
 * ObjectData uses the shared Dtm. Exchange and ManagementObjects work on a Connection that lives
 * as long as its thread, so both restore the simulated device's normal answers before their final
 * check. Bad input may be refused, but it must not half change the store, spoil a document or
 * leave the device unusable.
 */
#include "dtm/DeviceModel/businfo/FFBusInfoSections.h"
#include "dtm/DeviceModel/commands/CommandAssembler.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/DtmSpecific/DeviceTables.h"
#include "dtm/FF/FFXMLExtractor.h"
#include "dtm/core/Device.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/StringUtilities.h"
#include "dtm/foundation/XMLLoader.h"
#include "fuzz/Dtm.h"
#include "fuzz/Target.h"

// What the device sends.

namespace {

// Tells only whether the loader accepts the text; what it loaded is dropped.
bool IsDocument(const Text& text) {
  return Succeeds([&] { CXMLLoader().LoadFromString(text); });
}

/// An answer as the frame brings it.
const Target answer("Answer", [](std::string_view input) {
  using Extractor = CFFH1XMLExtractor;
  Extractor answer;
  if (!Succeeds([&] { answer.LoadXML(ToText(input)); })) return;
  // Each reply gets its own Succeeds, so one that cannot be read does not keep the others from
  // being tried. The same holds for the getters below.
  const auto read = [&](auto... replies) { (void(Succeeds([&] { answer.GetSmReply(replies); })), ...); };
  read(CSmIdentifyResponse(), CSmReplyPhysicalDevice(), CSmReplyVFD(), CSmReplyFB());
  const auto ask = [&](auto... get) { (void(Succeeds([&] { (answer.*get)(); })), ...); };
  ask(&Extractor::GetSmStandardResponse, &Extractor::GetFmsServiceError, &Extractor::GetFmsInitiateError,
      &Extractor::GetFmsInitiateResponse, &Extractor::GetResponseType, &Extractor::GetByteArray,
      &Extractor::GetLogicalStatus, &Extractor::GetPhysicalStatus, &Extractor::GetVendor, &Extractor::GetModelName,
      &Extractor::GetRevision, &Extractor::GetMoreFollows, &Extractor::GetNumberOfObjectDescriptions);
});

/// The first line is the number of a command, the others are the bytes that it reads.
const Target objectData("ObjectData", [](std::string_view input) {
  Dtm& dtm = Dtm::Get();
  CCommandAssembler& commands = dtm.inside.Device().model.GetCommunicationService().GetCommandAssembler();
  const CVirtualMemory& online = dtm.inside.Store(kOnlineParameters);
  std::uint32_t number = 0;
  const Text line = ToText(TakeLine(input));
  // Without a number in the line, number stays 0 and that command is looked up.
  Succeeds([&] { number = CConversions::ToUInt32(line); });
  const CFFCommand* const read = commands.GetCommand(number);
  // Unknown numbers and commands that write end here, as only a read has response data to take
  // apart.
  if (!read || read->direction != CFFCommand::Read) return;
  const Text before = online.GetBuffer(false).ToHexString();
  // The digits are compared as text further down, where "0a" and "0A" would differ although they
  // are the same byte.
  const Text data = CStringUtilities::ToUpper(ToText(input));
  if (!Succeeds([&] { commands.DisassembleResponseData(*read, data); })) {
    // Compares the whole store, so values taken over before the refusal show up as well.
    return Check(online.GetBuffer(false).ToHexString() == before, u"Refused, but changed");
  }
  const CFFCommand* const write = commands.GetCommand(number + 1);
  // The next number counts as the counterpart only if it writes the same object; otherwise there
  // is nothing to compare.
  if (write && write->objectIndex == read->objectIndex && write->direction == CFFCommand::Write) {
    const Text written = commands.AssembleRequestData(*write);
    // The answer may be longer than what is written back: "0A0B0C" read and "0A0B" written is in
    // order, "0A0C" is not.
    Check(data.starts_with(written), u"Read " + data + u", written back as " + written);
  }
  // The values just read can end up in the descriptions, so each of these must still load as a
  // document.
  for (const CPrimitiveParameter* parameter : commands.GetParameters(*read)) {
    std::int32_t kind = 0;
    Text description;
    dtm.frame.Dtm<IParameterAccess>()->GetParameterDescription(
        kOnlineApplication, static_cast<std::int32_t>(parameter->GetParameterId()), &kind, &description);
    Check(IsDocument(description), description);
  }
});

/// The parts of a DTM that talk to the device, on the thread of the frame.
struct Connection {
  Connection() {
    base.status.SetSystemTag(frame.kSystemTag);
    base.frame.SetFrameContainer(frame.AsContainer().Get());
    using enum DtmState;
    // The states are entered one after the other; the communication is handed over in Configured,
    // and only then does CommunicationSet follow.
    for (const DtmState state : {NewCreated, NewEnabled, Running, Configured}) base.status.SetState(state);
    base.frame.SetCommunication(frame.communication.Get());
    base.status.SetState(CommunicationSet);
    device.worker.SetCommunication(20);
  }
  // Takes the communication back from base while the frame it came from still exists.
  ~Connection() { base.frame.SetCommunication(nullptr); }
  static Connection& Get() {
    // One for each thread that asks, made on first use and kept for later inputs. Clearing the
    // journal keeps it from growing with each of them.
    thread_local Connection connection;
    connection.frame.journal->Clear();
    return connection;
  }
  // The order of the members matters: each is destroyed before those above it, so device goes
  // before the base it refers to, and the apartment goes last.
  const Apartment apartment;
  StandIn::Frame frame;
  CDTMBase base;
  CDevice device{base, MakeAbsolutePath(u"XML\\VXM.cff"), CDeviceTables(), true};
};

/// The first line tells which of the device's answers is replaced by the document in the others; "@" stands in it for
/// the reference of the connection.
const Target exchange("Exchange", [](std::string_view input) {
  Connection& connection = Connection::Get();
  CDeviceModel& model = connection.device.model;
  CFFH1AccessSynchron access(connection.device.provider);
  access.SetDeviceNodeId(20);
  CFFCommunicationService communication(model.GetParameters(), connection.base.frame, model.GetCommonServices(),
                                        connection.base.controls, connection.base.status, access);
  const Text line = ToText(TakeLine(input));
  int left = 0;
  Succeeds([&] { left = CConversions::ToUInt8(line); });
  connection.frame.communication->alter = [&](Text& document) {
    // Counts down to the answer to replace: with 2, the first two pass, the third is replaced, and
    // below zero the rest pass again. A first line without a number leaves 0, which replaces the
    // first answer.
    if (left-- != 0) return;
    const std::u16string_view name = u"communicationReference='";
    const std::size_t reference = document.find(name) + name.size();
    // The input cannot know the reference of the present connection, so it is cut out of the real
    // answer, from behind the opening quote up to the next one, and put in for each "@".
    document = CStringUtilities::Replace(ToText(input), u"@",
                                         document.substr(reference, document.find(u"'", reference) - reference));
  };
  // Reads an object and writes the same command back. The write is tried only if the read worked,
  // and true means that both did.
  const auto use = [&] {
    CFFCommand command{.objectIndex = 2002, .vfdTag = u"FBAP", .items = {{0x02102000}}};
    const bool isRead = communication.ExecuteCommand(command);
    command.direction = CFFCommand::Write;
    return isRead && communication.ExecuteCommand(command);
  };
  // Short limits, because after a replaced answer the access may wait for something that does not
  // come.
  access.SetTimeLimits({.connect = 20, .transaction = 20, .disconnect = 20, .initiatePause = 1});
  Succeeds(use);
  // The bad answer may spoil the disconnecting too; Abort then ends the connection, so the check
  // below starts from a new one.
  if (!Succeeds([&] { access.Disconnect(); })) access.Abort();
  // Has to go before this function returns, since the lambda refers to its local variables.
  connection.frame.communication->alter = nullptr;

  // One bad answer does no lasting harm.
  access.SetTimeLimits({});
  // Now with real answers and the default limits: an exception counts as a failure just as a false
  // result does.
  Check(Succeeds([&] { Check(use()); }), u"The device cannot be used any more");
  access.Abort();
});

/// The first line tells which section of the bus information is read; each other one is an object's index and its
/// bytes.
const Target managementObjects("ManagementObjects", [](std::string_view input) {
  Connection& connection = Connection::Get();
  const CCffExtractor& capabilities = connection.device.capabilities;
  const CFFBusInfoBuilder builder;
  BusInfoDocument document;
  // Each input starts from a newly built document, so nothing written for an earlier one remains.
  document.Load(CXMLLoader().LoadFromString(builder.BuildXml()));
  FFBusInfoSections sections{document, connection.device.managementInformation, capabilities.GetSystemManagement(),
                             capabilities.GetNetworkManagement()};
  // The digit in the first line is the index: "3" runs WriteAddressAssignment. The test below
  // admits a single digit from 0 to 9, which fits the ten entries, so both must change together.
  static constexpr void (FFBusInfoSections::*kSections[])() = {
      &FFBusInfoSections::WriteSmAgent,        &FFBusInfoSections::WriteSyncAndScheduling,
      &FFBusInfoSections::WriteFbSchedule,     &FFBusInfoSections::WriteAddressAssignment,
      &FFBusInfoSections::WriteVcrList,        &FFBusInfoSections::WriteDlmeBasic,
      &FFBusInfoSections::WriteDlmeLinkMaster, &FFBusInfoSections::WriteLinkScheduleList,
      &FFBusInfoSections::WritePlmeBasic,      &FFBusInfoSections::WriteCapabilities};
  const std::string_view section = TakeLine(input);
  if (section.size() != 1 || section[0] < '0' || section[0] > '9') return;

  StandIn::Device& device = connection.frame.communication->device;
  // A copy of the whole dictionary, because the lines below may overwrite any object in it.
  const StandIn::ObjectDictionary healthy = device.management;
  while (!input.empty()) {
    const Text line = ToText(TakeLine(input));
    const std::size_t blank = line.find(u" ");
    // Each line stands alone: one that cannot be read is skipped, and the others still take
    // effect. The part before the first blank is the index, the rest the bytes.
    Succeeds([&] {
      device.management.Set(CConversions::ToUInt16(line.substr(0, blank)),
                            CConversions::to_byte_array(line.substr(blank), true));
    });
  }
  Succeeds([&] { (sections.*kSections[section[0] - '0'])(); });
  device.management = healthy;
  // Also holds when the section gave up halfway: what it has written by then must still be a
  // document that loads.
  Check(IsDocument(document.Xml()), document.Xml());
});

}  // namespace
