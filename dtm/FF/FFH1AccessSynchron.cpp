/*
 * Exchanges request and response documents with the fieldbus device, one exchange at a time. A
 * service hands a function that builds its request to ExecuteSm or ExecuteFms; these go through
 * TransactSm or TransactFms, which take ownership of the device, down to Transact, which sends and
 * waits. The answer then comes back up to be checked and read, and a refusal becomes a false
 * result while other failures are exceptions. FMS services first pass EnsureFmsConnection, which
 * reuses or opens the connection to the VFD. The known FMS connections and the device's tag are
 * shared by all services and may be touched only by the owner.
 */
#include "dtm/FF/FFH1AccessSynchron.h"

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IdGenerator.h"
#include "dtm/foundation/RingLogger.h"
#include "platform/text/Format.h"

using Builder = CFFH1XMLBuilder;

namespace {

// The default argument is evaluated where Log is called, so the entry names the caller's place and
// not this helper.
void Log(int level, const Text& text, const Text& detail = {},
         std::source_location place = std::source_location::current()) {
  GetLogger().Log(level, {}, Here(place), text, detail);
}

// Raises only communication errors; a refusal by the service passes through, and the caller has to
// look for it in the result.
CFFH1XMLExtractor Validate(const Text& response) {
  CFFH1XMLExtractor answer;
  answer.LoadXML(response);
  if (answer.Contains(u"//fdt:CommunicationError")) throw CBaseException(Here(), 563, response);
  return answer;
}

// The standard response must also name the service that was asked: the confirmation of a write
// does not confirm an abort.
bool Confirms(const CFFH1XMLExtractor& answer, EFmsService service) {
  return answer.Contains(u"//fms:FmsStandardResponse") && answer.GetResponseType() == service;
}

Text Describe(const CErrorInfo& error) {
  // A missing additional code is printed as 0 and cannot be told from a real 0.
  Text text = Format(u"Error class: %d\r\nError code: %d\r\nAdditional code: %d\r\nAdditional description: %s",
                     error.errorClass, error.errorCode, error.additionalCode.value_or(0), error.additionalDescription);
  if (error.description) {
    text += Format(u"\r\nErrorDescription1: %s\r\nErrorDescription2: %s", error.description->errorClass.descriptor,
                   error.description->errorCode.descriptor);
  }
  return text;
}

// The place defaults to that of the call, so a logged failure points to the service and not to
// this helper.
template <typename Service>
Text Raw(Service service, std::source_location place = std::source_location::current()) {
  try {
    return service();
  } catch (...) {
    LogCaughtException({}, place);
    return {};
  }
}

}  // namespace

/// Has the device for as long as this lives.
struct CFFH1AccessSynchron::Owner {
  // When this throws, the destructor does not run, so an ownership that was not obtained is not
  // released either. Owners may nest in one thread: Connect takes a second one when
  // EnsureFmsConnection calls it.
  explicit Owner(CFFH1AccessSynchron& access) : access(access) {
    if (access.ObtainOwnership(access.limits_.ownership)) return;
    throw CBaseException(Here(), 538, u"Cannot get access to synchronizer!");
  }
  Owner(const Owner&) = delete;
  Owner& operator=(const Owner&) = delete;
  ~Owner() { access.ReleaseOwnership(); }
  CFFH1AccessSynchron& access;
};

void CFFH1AccessSynchron::SetDeviceNodeId(std::uint16_t nodeId) {
  // 16 and 255 pass, 15 and 256 do not; a rejected id leaves the former one in place.
  if (nodeId < 16 || nodeId > 255) {
    throw CBaseException(Here(), 551, Format(u"Invalid nDeviceNodeId: %u", nodeId));
  }
  // Connections and the tag that belong to the former id stay for now. EnsureFmsConnection and
  // GetPhysicalDeviceTag compare ids when they are next used.
  nodeId_ = nodeId;
  Log(4, Format(u"nDeviceNodeId is %u", nodeId));
}

// Takes no ownership itself, so the caller must have it. A request that the provider refuses
// throws out of "send", and there is no wait.
template <typename Send>
Text CFFH1AccessSynchron::Transact(Send send, const std::uint32_t& limit) {
  const Text invokeId = CIdGenerator::CreateGuidString();
  send(invokeId);
  RequestItem outcome;
  // The limit is a reference and is read here, after "send" has returned.
  const WaitResult result = provider_.WaitForResponse(invokeId, outcome, limit);
  // A response can also arrive as a failed outcome, for instance when the connection is aborted
  // during the wait; both cases end in code 568.
  if (result != WaitResult::Responded || outcome.failed) {
    throw CBaseException(Here(), 568, CConversions::ToString(static_cast<std::int32_t>(result)));
  }
  return outcome.response;
}

Text CFFH1AccessSynchron::Transact(const Text& request) {
  return Transact([&](const Text& invokeId) { provider_.TransactionRequest(invokeId, request); }, limits_.transaction);
}

void CFFH1AccessSynchron::Connect() {
  try {
    const Owner owner(*this);
    const auto send = [&](const Text& invokeId) {
      provider_.ConnectRequest(invokeId, kFFH1ProtocolId, Builder::BuildConnectRequest());
    };
    Validate(Transact(send, limits_.connect));
    // An answer without a communication error is not enough; the provider's own state decides.
    if (!IsConnected()) throw CBaseException(Here(), 578, u"CommunicationProvider is not connected.");
  } catch (...) {
    RethrowCaughtException();
  }
}

// The FMS connections go first, since their aborts need the connection that is closed afterwards.
// If one of them fails, the exception skips the disconnect request.
void CFFH1AccessSynchron::Disconnect() {
  try {
    const Owner owner(*this);
    // Entries from an earlier connection must not be aborted over the present one. The loop ends
    // because FMSAbort either removes its entry or throws.
    ForgetLostConnections();
    while (!connections_.empty()) FMSAbort(connections_.begin()->first);

    const auto send = [&](const Text& invokeId) {
      provider_.DisconnectRequest(invokeId, Builder::BuildDisconnectRequest(provider_.GetCommunicationReference()));
    };
    const Text response = Transact(send, limits_.disconnect);
    Validate(response);
    if (IsConnected()) throw CBaseException(Here(), 563, response);
  } catch (...) {
    RethrowCaughtException();
  }
}

// Takes no ownership, as it would otherwise wait for the very exchange that it is to end. For that
// reason it also leaves the FMS connections alone; the next ForgetLostConnections drops them by
// their number.
void CFFH1AccessSynchron::Abort() {
  try {
    provider_.Abort();
  } catch (...) {
    LogCaughtException();
  }
}

// Ownership covers both the making of the request and the exchange, so no other owner's exchange
// comes between them. Unlike TransactFms this opens no connection.
template <typename Build>
Text CFFH1AccessSynchron::TransactSm(Build build) {
  const Owner owner(*this);
  return Transact(build(provider_.GetCommunicationReference(), CDataLinkAddress{.nodeId = nodeId_}));
}

template <typename Build, typename Reply>
bool CFFH1AccessSynchron::ExecuteSm(Build build, Reply& reply, CSmStandardResponse& refusal,
                                    std::source_location place) {
  try {
    // Ownership ends when TransactSm returns; reading the answer needs only local data.
    const CFFH1XMLExtractor answer = Validate(TransactSm(build));
    // A standard response counts as a refusal here, since a granted service answers with a reply
    // of its own. Only one of "refusal" and "reply" is written.
    const auto refused = answer.GetSmStandardResponse();
    if (refused) {
      refusal = *refused;
    } else {
      answer.GetSmReply(reply);
    }
    return !refused;
  } catch (...) {
    RethrowCaughtException(place);
  }
}

// Ownership is held from the search for the FMS connection to the answer, so no other owner can
// close that connection in between. A connection opened here stays open even if the request then
// fails.
template <typename Build>
Text CFFH1AccessSynchron::TransactFms(const Text& vfdTag, Build build) {
  const Owner owner(*this);
  const Text reference = EnsureFmsConnection(vfdTag);
  CheckLink();  // the connection may have been replaced just now
  return Transact(build(reference));
}

template <typename Build, typename Read>
bool CFFH1AccessSynchron::ExecuteFms(const Text& vfdTag, Build build, CFmsServiceError& error, Read read,
                                     std::source_location place) {
  try {
    const CFFH1XMLExtractor answer = Validate(TransactFms(vfdTag, build));
    const auto refused = answer.GetFmsServiceError();
    if (refused) {
      error = *refused;
    } else {
      // Runs only for an answer without a service error. It may throw, as FMSWrite's does, and
      // that failure takes the same way out through the handler below.
      read(answer);
    }
    return !refused;
  } catch (...) {
    RethrowCaughtException(place);
  }
}

namespace {

template <typename Query>
auto BuildFindTag(const Query& query) {
  // Holds the query by reference, so the function must be used before the query is gone. The
  // callers use it up within their own call.
  return [&query](const Text& reference, const CDataLinkAddress& address) {
    return Builder::BuildSmFindTagQuery(reference, address, query);
  };
}

auto BuildGetOd(bool allAttributes, bool startFlag, EOdIndexKind kind, std::uint32_t index) {
  // Captures by value, because the parameters end with this call while the function is used later.
  return [=](const Text& reference) {
    return Builder::BuildFmsGetOdRequest(reference, allAttributes, startFlag, kind, index);
  };
}

}  // namespace

bool CFFH1AccessSynchron::SMIdentify(CSmIdentifyResponse& reply, CSmStandardResponse& refusal) {
  return ExecuteSm(&Builder::BuildSmIdentifyRequest, reply, refusal);
}
bool CFFH1AccessSynchron::SMFindTag(const CSmQueryPhysicalDevice& query, CSmReplyPhysicalDevice& reply,
                                    CSmStandardResponse& refusal) {
  return ExecuteSm(BuildFindTag(query), reply, refusal);
}
bool CFFH1AccessSynchron::SMFindTag(const CSmQueryVFD& query, CSmReplyVFD& reply, CSmStandardResponse& refusal) {
  return ExecuteSm(BuildFindTag(query), reply, refusal);
}
bool CFFH1AccessSynchron::SMFindTag(const CSmQueryFB& query, CSmReplyFB& reply, CSmStandardResponse& refusal) {
  return ExecuteSm(BuildFindTag(query), reply, refusal);
}

bool CFFH1AccessSynchron::FMSRead(const Text& vfdTag, std::uint32_t index, std::optional<std::uint32_t> subIndex,
                                  Text& data, CFmsServiceError& error) {
  // Runs once the FMS connection stands, so a read that fails earlier leaves no request in the
  // log.
  const auto build = [&](const Text& reference) {
    const Text request = Builder::BuildFmsReadRequest(reference, index, subIndex);
    Log(4, u"FMSReadHelper: FieldbusFrame prepared. Fieldbus frame in next log message.");
    Log(4, request);
    return request;
  };
  return ExecuteFms(vfdTag, build, error, [&](const CFFH1XMLExtractor& answer) { data = answer.GetByteArray(); });
}

bool CFFH1AccessSynchron::FMSWrite(const Text& vfdTag, std::uint32_t index, std::optional<std::uint32_t> subIndex,
                                   const Text& data, CFmsServiceError& error) {
  const auto build = [&](const Text& reference) {
    return Builder::BuildFmsWriteRequest(reference, index, subIndex, data);
  };
  return ExecuteFms(vfdTag, build, error, [](const CFFH1XMLExtractor& answer) {
    // An answer without a service error must still confirm the write; anything else raises code
    // 579 instead of passing for success.
    if (Confirms(answer, EFmsService::FmsWrite)) return;
    throw CBaseException(Here(), 579, u"Wrong response code: \r\n" + FmsServiceText(answer.GetResponseType()));
  });
}

bool CFFH1AccessSynchron::FMSStatus(const Text& vfdTag, ELogicalStatus& logical, EPhysicalStatus& physical,
                                    CFmsServiceError& error) {
  return ExecuteFms(vfdTag, &Builder::BuildFmsStatusRequest, error, [&](const CFFH1XMLExtractor& answer) {
    logical = answer.GetLogicalStatus();
    physical = answer.GetPhysicalStatus();
  });
}

bool CFFH1AccessSynchron::FMSIdentify(const Text& vfdTag, Text& vendor, Text& modelName, Text& revision,
                                      CFmsServiceError& error) {
  return ExecuteFms(vfdTag, &Builder::BuildFmsIdentifyRequest, error, [&](const CFFH1XMLExtractor& answer) {
    vendor = answer.GetVendor();
    modelName = answer.GetModelName();
    revision = answer.GetRevision();
  });
}

bool CFFH1AccessSynchron::FMSGetOd(const Text& vfdTag, bool allAttributes, bool startFlag, EOdIndexKind kind,
                                   std::uint32_t index, bool& moreFollows, std::uint8_t& count, Text& data,
                                   CFmsServiceError& error) {
  const auto build = BuildGetOd(allAttributes, startFlag, kind, index);
  // One call is one exchange; when moreFollows comes back true, asking for the rest is up to the
  // caller.
  return ExecuteFms(vfdTag, build, error, [&](const CFFH1XMLExtractor& answer) {
    moreFollows = answer.GetMoreFollows();
    count = answer.GetNumberOfObjectDescriptions();
    data = answer.GetByteArray();
  });
}

Text CFFH1AccessSynchron::SMIdentifyRaw() {
  // Stops at TransactSm, so a communication error or a refusal is returned as text and not raised.
  return Raw([&] { return TransactSm(&Builder::BuildSmIdentifyRequest); });
}
Text CFFH1AccessSynchron::SMFindTagRaw(const CSmQueryPhysicalDevice& query) {
  return Raw([&] { return TransactSm(BuildFindTag(query)); });
}
Text CFFH1AccessSynchron::SMFindTagRaw(const CSmQueryVFD& query) {
  return Raw([&] { return TransactSm(BuildFindTag(query)); });
}
Text CFFH1AccessSynchron::SMFindTagRaw(const CSmQueryFB& query) {
  return Raw([&] { return TransactSm(BuildFindTag(query)); });
}
Text CFFH1AccessSynchron::FMSStatusRaw(const Text& vfdTag) {
  // Opens the FMS connection like the checked service does; if that fails, the result is the empty
  // text and the reason is in the log.
  return Raw([&] { return TransactFms(vfdTag, &Builder::BuildFmsStatusRequest); });
}
Text CFFH1AccessSynchron::FMSIdentifyRaw(const Text& vfdTag) {
  return Raw([&] { return TransactFms(vfdTag, &Builder::BuildFmsIdentifyRequest); });
}
Text CFFH1AccessSynchron::FMSGetOdRaw(const Text& vfdTag, bool allAttributes, bool startFlag, EOdIndexKind kind,
                                      std::uint32_t index) {
  return Raw([&] { return TransactFms(vfdTag, BuildGetOd(allAttributes, startFlag, kind, index)); });
}

void CFFH1AccessSynchron::KeepToLink(const std::optional<FFH1Link>& link) {
  // A lock apart from ownership lets the link be set or read while another thread has an exchange
  // under way. That exchange notices the change at its next CheckLink.
  const CAutoLock lock(linkLock_);
  keptLink_ = link;
}

std::optional<FFH1Link> CFFH1AccessSynchron::GetKeptLink() const {
  const CAutoLock lock(linkLock_);
  return keptLink_;
}

void CFFH1AccessSynchron::CheckLink() const {
  const std::optional<FFH1Link> kept = GetKeptLink();
  // A kept number 0 must fail even though GetLink also gives 0 without a connection: equal zeros
  // would otherwise let EnsureFmsConnection open a new one. With {3, 20} kept, connection 3 to
  // node 20 passes, while connection 4 or node 21 raises code 578.
  if (!kept || (kept->connectionNumber != 0 && *kept == GetLink())) return;
  throw CBaseException(Here(), 578, u"The connection to the identified device is gone.");
}

/// The communication reference of the VFD's connection, which is opened first when there is none.
Text CFFH1AccessSynchron::EnsureFmsConnection(const Text& vfdTag) {
  // Must come before the search, so that an entry found belongs to the present connection.
  ForgetLostConnections();
  const auto known = connections_.find(vfdTag);
  if (known != connections_.end()) {
    // An entry for another node id leads to a different device, so it is aborted and the VFD is
    // opened anew.
    if (known->second.nodeId == nodeId_) return known->second.communicationReference;
    Log(2, u"FMS connection already exists, but node id is different. Re-connect.");
    try {
      // Removes the entry itself when it succeeds; the handler removes it otherwise, so a failed
      // abort does not stop the new connection.
      FMSAbort(vfdTag);
    } catch (...) {
      LogCaughtException();
      connections_.erase(vfdTag);  // the device that was there may be gone
    }
  }

  CFmsInitiateError refusal;
  // Two attempts. A refusal or an exception in the first leads to a pause and the second; there an
  // exception goes to the caller and a refusal leaves the loop for the code 578 below. CheckLink
  // and Connect stand outside the inner try, so their failures end the matter at once.
  for (const bool last : {false, true}) {
    // Checked in each round and before Connect: the connection may be lost during the pause, and a
    // kept link forbids opening another.
    CheckLink();
    if (!IsConnected()) Connect();
    try {
      if (const auto connection = FMSInitiate(vfdTag, refusal)) {
        connections_[vfdTag] = *connection;
        return connection->communicationReference;
      }
      physicalDeviceTag_ = nullptr;  // the device may have got another one
    } catch (...) {
      if (last) throw;
      LogCaughtException();
    }
    // Waits for no object, only for the time, and serves calls meanwhile. Ownership is kept
    // throughout.
    if (!last) WaitForAny({}, limits_.initiatePause, Serve::Calls);
  }
  // Reached only when the second attempt was refused, so the details are those of that refusal.
  Log(4, Describe(refusal.errorInfo), refusal.communicationError);
  throw CBaseException(Here(), 578, u"Error creating FMS Connection for " + vfdTag);
}

/// Nothing when the device, or the frame in its place, refuses.
std::optional<CFFH1AccessSynchron::FmsConnection> CFFH1AccessSynchron::FMSInitiate(const Text& vfdTag,
                                                                                   CFmsInitiateError& refusal) {
  // Both are read once, before the exchange, and go into the result. If the connection changes
  // meanwhile, the entry carries the old number and ForgetLostConnections drops it.
  const std::uint16_t nodeId = nodeId_;
  const std::uint32_t connectionNumber = provider_.GetConnectionNumber();

  CFmsInitiateRequest request;
  request.communicationReference = provider_.GetCommunicationReference();
  // May cost an exchange of its own, an SMIdentify, before the initiate is sent.
  request.tag = GetPhysicalDeviceTag(nodeId);
  request.dataLinkAddress.nodeId = nodeId;
  const auto type = connectionTypes_.find(vfdTag);
  // A VFD without a setting goes by its tag, and only then is the tag put into the request.
  // VcrSelector changes nothing, as it uses the request's initial connect option.
  switch (type != connectionTypes_.end() ? type->second : EVfdConnectionType::Tag) {
    case EVfdConnectionType::NetworkManagement:
      request.connectOption = EConnectOption::NMAAccess;
      break;
    case EVfdConnectionType::FunctionBlocks:
      request.connectOption = EConnectOption::FBAPConnect;
      break;
    case EVfdConnectionType::VcrSelector:
      break;
    case EVfdConnectionType::Tag:
      request.vfdTag = vfdTag;
      break;
  }

  const Text response = Transact(Builder::BuildFmsInitiateRequest(request));
  // Validate would throw here; a communication error is to count as a refusal instead, with the
  // response kept for the log.
  CFFH1XMLExtractor answer;
  answer.LoadXML(response);
  if (answer.Contains(u"//fdt:CommunicationError")) {
    refusal = {};
    refusal.communicationError = response;
    return {};
  }
  if (const auto refused = answer.GetFmsInitiateError()) {
    refusal = *refused;
    return {};
  }
  return FmsConnection{answer.GetFmsInitiateResponse().communicationReference, nodeId, connectionNumber};
}

Text CFFH1AccessSynchron::GetPhysicalDeviceTag(std::uint16_t nodeId) {
  // The tag is remembered for one node id: identified at 20 and wanted for 21, it is asked for
  // again. An empty tag counts as unknown, so a device that reports one is asked each time.
  if (physicalDeviceTag_.empty() || identifiedNodeId_ != nodeId) {
    CSmIdentifyResponse identity;
    CSmStandardResponse refusal;
    if (!SMIdentify(identity, refusal) || identity.entries.empty()) {
      throw CBaseException(Here(), 567, u"Failed to identify the device: " + SmResultText(refusal.reasonCode));
    }
    // Tag and node id change together and only after success; a failed identification leaves both
    // as they were.
    physicalDeviceTag_ = identity.entries.front().tag;
    identifiedNodeId_ = nodeId;
    Log(4, u"Received PDTag: " + physicalDeviceTag_);
  }
  return physicalDeviceTag_;
}

// Takes the tag by value because Disconnect passes the key of the very entry that is erased at the
// end. The tag must be a known one, as at() throws otherwise.
void CFFH1AccessSynchron::FMSAbort(Text vfdTag) {
  const Text reference = connections_.at(vfdTag).communicationReference;
  const Text response = Transact(Builder::BuildFmsAbortRequest(reference, EAbortIdentifier::FMSUser, 0));
  if (!Confirms(Validate(response), EFmsService::FmsAbort)) {
    throw CBaseException(Here(), 579, u"Received wrong FMS abort response: \r\n" + response);
  }
  // Only a confirmed abort removes the entry; after a failure the caller decides what becomes of
  // it.
  connections_.erase(vfdTag);
}

void CFFH1AccessSynchron::ForgetLostConnections() {
  const std::uint32_t current = provider_.GetConnectionNumber();
  // Sends nothing, since these FMS connections ended with the connection that carried them.
  // Entries opened in connection 3 go when the current number is 4, or 0 because there is none.
  std::erase_if(connections_, [&](const auto& entry) { return entry.second.connectionNumber != current; });
}
