#include "dtm/FF/CommunicationProvider.h"

#include <algorithm>
#include <utility>

#include "dtm/FF/FFXMLBuilder.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "dtm/foundation/XmlBuilder.h"
#include "platform/com/Apartment.h"
#include "platform/text/Format.h"

namespace {

constexpr std::size_t kKeptReferences = 16;

// Communication errors of FDT.
constexpr std::int32_t kAbort = 1;
constexpr std::int32_t kNoConnection = 2;

void CheckAnswer(HRESULT result, VARIANT_BOOL accepted, std::source_location place) {
  if (Failed(result)) throw CBaseException(Here(place), 549, CConversions::ToString(result));
  if (accepted != VARIANT_TRUE) throw CBaseException(Here(place), 567);
}

/// Raises an exception unless the document tells the whole version.
Text ReadFdtVersion(const Text& versionDocument) {
  CNamespaceManager namespaces;
  namespaces.AddNamespace(u"dtmInfo", u"x-schema:DTMInformationSchema.xml");
  const XmlDocument document = GetXMLLoader().LoadFromString(versionDocument, false, namespaces);
  const auto part = [&](const Text& name) {
    return CConversions::ToUnsignedLong(CXMLUtilities::GetAttributeValue(document, u"//dtmInfo:FDTVersion", name));
  };
  return Format(u"%u.%u.%u.%u", part(u"major"), part(u"minor"), part(u"release"), part(u"build"));
}

/// Empty when the response names no connection. One that cannot be read is logged and names none.
Text ReadCommunicationReference(const Text& response, const Text& dtmTag) {
  try {
    const XmlDocument document = GetXMLLoader().LoadFromString(response);
    Text reference = CXMLUtilities::GetNodeValue(document, u"//@communicationReference");
    if (reference.empty()) reference = CXMLUtilities::GetNodeValue(document, u"//@fftypes:communicationReference");
    return reference == u"00000000-0000-0000-0000-000000000000" ? Text() : reference;
  } catch (...) {
    LogCaughtException(dtmTag);
    return {};
  }
}

/// A response that cannot be read is logged and counts as an error.
bool HasCommunicationError(const Text& response, const Text& dtmTag) {
  try {
    const XmlDocument document = GetXMLLoader().LoadFromString(response);
    return !CXMLUtilities::GetNodeValue(document, u"//@communicationError").empty();
  } catch (...) {
    LogCaughtException(dtmTag);
    return true;
  }
}

}  // namespace

void CCommunicationProvider::Initialize() {
  try {
    events_.Start(*this);
    responses_.SetConnected(true);
    const CAutoLock lock(lock_);
    initialized_ = true;
  } catch (...) {
    RethrowCaughtException();
  }
}

void CCommunicationProvider::Terminate() {
  Text reference;
  {
    const CAutoLock lock(lock_);
    if (!initialized_) return;
    initialized_ = false;
    reference = communicationReference_;
    LoseConnection();
  }
  responses_.SetConnected(false);  // before the frame is called: its thread may be the one that waits
  try {
    const ComPtr<IFdtCommunication> frame = reference.empty() ? nullptr : frame_.GetCommunication();
    if (frame) SendAbort(*frame, reference);
  } catch (...) {
    LogCaughtException(status_.GetDtmTag());
  }
  Settle();
  WaitForAny({&told_}, INFINITE, Serve::Calls);
}

void CCommunicationProvider::ConnectRequest(const Text& invokeId, const Text& protocolId, const Text& request) {
  Send(DtmCallCondition::CommunicationConnectRequest, {.kind = RequestKind::Connect, .invokeId = invokeId}, request,
       [&](IFdtCommunication& frame, VARIANT_BOOL* accepted) {
         return frame.ConnectRequest(events_.GetEventSink().Get(), invokeId, protocolId, request, accepted);
       });
}

void CCommunicationProvider::DisconnectRequest(const Text& invokeId, const Text& request) {
  Send(DtmCallCondition::CommunicationDisconnectRequest, {.kind = RequestKind::Disconnect, .invokeId = invokeId},
       request, [&](IFdtCommunication& frame, VARIANT_BOOL* accepted) {
         return frame.DisconnectRequest(invokeId, request, accepted);
       });
}

void CCommunicationProvider::TransactionRequest(const Text& invokeId, const Text& request, bool keepPending) {
  Send(DtmCallCondition::CommunicationTransactionRequest,
       {.kind = RequestKind::Transaction, .invokeId = invokeId, .keepPending = keepPending}, request,
       [&](IFdtCommunication& frame, VARIANT_BOOL* accepted) {
         return frame.TransactionRequest(invokeId, request, accepted);
       });
}

void CCommunicationProvider::SequenceBegin(const Text& sequence) {
  SendSequence(DtmCallCondition::CommunicationSequenceBegin, &IFdtCommunication::SequenceBegin, sequence);
}

void CCommunicationProvider::SequenceStart(const Text& sequence) {
  SendSequence(DtmCallCondition::CommunicationSequenceStart, &IFdtCommunication::SequenceStart, sequence);
}

void CCommunicationProvider::SequenceEnd(const Text& sequence) {
  SendSequence(DtmCallCondition::CommunicationSequenceEnd, &IFdtCommunication::SequenceEnd, sequence);
}

Text CCommunicationProvider::GetSupportedProtocols() {
  const ComPtr<IFdtCommunication> frame = frame_.GetCommunication();
  {
    const CAutoLock lock(lock_);
    CheckRequest(DtmCallCondition::CommunicationGetSupportedProtocols, frame, std::source_location::current());
  }
  Text protocols;
  CheckAnswer(frame->GetSupportedProtocols(&protocols), VARIANT_TRUE, std::source_location::current());
  return protocols;
}

void CCommunicationProvider::Abort() {
  const ComPtr<IFdtCommunication> frame = frame_.GetCommunication();
  Text reference;
  {
    const CAutoLock lock(lock_);
    CheckRequest(DtmCallCondition::CommunicationAbort, frame, std::source_location::current());
    reference = communicationReference_;
    LoseConnection();
  }
  DeliverOutcomes();  // before the frame is called: its thread may be the one that waits
  SendAbort(*frame, reference);
  TellStateChanges();
}

void CCommunicationProvider::SendAbort(IFdtCommunication& frame, const Text& communicationReference) {
  const Text document = CFFH1XMLBuilder::BuildAbort(communicationReference);
  GetLogger().Log(5, status_.GetDtmTag(), Here(), u"Abort Request", document);
  frame.Abort(document);
}

void CCommunicationProvider::Send(DtmCallCondition call, const RequestItem& request, const Text& document,
                                  const std::function<HRESULT(IFdtCommunication&, VARIANT_BOOL*)>& send,
                                  std::source_location place) {
  const ComPtr<IFdtCommunication> frame = frame_.GetCommunication();
  {
    const CAutoLock lock(lock_);
    CheckRequest(call, frame, place);
    pending_.insert_or_assign(CStringUtilities::ToLower(request.invokeId), request);
    if (request.kind == RequestKind::Connect) ChangeState(DtmState::GoingOnline);
    if (request.kind == RequestKind::Disconnect) ChangeState(DtmState::GoingOffline);
  }
  try {
    Settle();
    {
      const CAutoLock lock(lock_);
      if (!FindPending(request.kind, request.invokeId)) return;  // the frame aborted; the wait will tell
    }
    static constexpr const char16_t* kNames[] = {u"Connect Request", u"Disconnect Request", u"Transaction Request"};
    GetLogger().Log(5, status_.GetDtmTag(), Here(place), kNames[static_cast<int>(request.kind)], document);
    VARIANT_BOOL accepted = VARIANT_FALSE;
    const HRESULT result = send(*frame, &accepted);
    CheckAnswer(result, accepted, place);
  } catch (...) {
    GiveUp(request.invokeId, true);
    if (request.kind == RequestKind::Connect) {  // the frame may have answered it and refused it all the same
      CAutoLock lock(lock_);
      LoseConnection();
      lock.Unlock();
      Settle();
    }
    throw;
  }
}

void CCommunicationProvider::SendSequence(DtmCallCondition call,
                                          HRESULT (IFdtCommunication::*send)(const Text&, VARIANT_BOOL*),
                                          const Text& sequence, std::source_location place) {
  const ComPtr<IFdtCommunication> frame = frame_.GetCommunication();
  {
    const CAutoLock lock(lock_);
    CheckRequest(call, frame, place);
  }
  VARIANT_BOOL accepted = VARIANT_FALSE;
  const HRESULT result = ((*frame).*send)(sequence, &accepted);
  CheckAnswer(result, accepted, place);
}

WaitResult CCommunicationProvider::WaitForResponse(const Text& invokeId, RequestItem& item, std::uint32_t limit) {
  item = {.invokeId = invokeId};
  const WaitResult result = responses_.Wait(item, limit);
  if (result != WaitResult::Responded) GiveUp(invokeId, false);
  return result;
}

/// Ends a request without an outcome. One that is kept pending goes on unless the frame refused it.
void CCommunicationProvider::GiveUp(const Text& invokeId, bool refused) {
  if (invokeId.empty()) return;  // the wait was for any response
  {
    const CAutoLock lock(lock_);
    const auto found = pending_.find(CStringUtilities::ToLower(invokeId));
    if (found != pending_.end()) {
      const RequestItem request = found->second;
      if (request.keepPending && !refused) return;
      pending_.erase(found);
      if (request.kind == RequestKind::Connect && state_ == DtmState::GoingOnline) {
        ChangeState(DtmState::CommunicationSet);
      } else if (request.kind == RequestKind::Disconnect && state_ == DtmState::GoingOffline) {
        ChangeState(DtmState::Online);
      }
    }
    responses_.RemoveResponse(invokeId);
  }
  Settle();
}

bool CCommunicationProvider::IsHeldUpByThisThread() const {
  const CAutoLock lock(lock_);
  return telling_ && ::IsHeldUpByThisThread(teller_);
}

bool CCommunicationProvider::IsOnline() const {
  const CAutoLock lock(lock_);
  return state_ == DtmState::Online;
}

Text CCommunicationProvider::GetCommunicationReference() const {
  const CAutoLock lock(lock_);
  return communicationReference_;
}

std::uint32_t CCommunicationProvider::GetConnectionNumber() const {
  const CAutoLock lock(lock_);
  return communicationReference_.empty() ? 0 : connectionNumber_;
}

void CCommunicationProvider::OnAbort(const Text& communicationReference) {
  const Text reason = BuildCommunicationErrorXml(kAbort, status_.GetDtmTag());
  {
    const CAutoLock lock(lock_);
    if (!initialized_) return;
    // An abort without a name, or with one that nobody knows, may well mean this connection; a late one does not.
    const bool isLate = communicationReference != communicationReference_ &&
                        std::ranges::count(closedReferences_, communicationReference) > 0;
    if (isLate) return;
    LoseConnection(reason);
  }
  Settle();
}

void CCommunicationProvider::OnConnectResponse(const Text& invokeId, const Text& versionDocument,
                                               const Text& response) {
  try {
    const Text tag = status_.GetDtmTag();
    if (!versionDocument.empty()) {
      GetLogger().Log(4, tag, Here(), u"FDT version of the communication:", ReadFdtVersion(versionDocument));
    }
    const Text reference = ReadCommunicationReference(response, tag);
    {
      const CAutoLock lock(lock_);
      RequestItem* request = FindPending(RequestKind::Connect, invokeId);
      if (!request) return;
      request->Complete(response);
      if (!reference.empty()) {
        communicationReference_ = reference;
        ++connectionNumber_;
        ChangeState(DtmState::Online);
      } else {
        ChangeState(DtmState::CommunicationSet,
                    response.empty() ? BuildCommunicationErrorXml(kNoConnection, tag) : response);
      }
    }
    Settle();
  } catch (...) {
    LogCaughtException(status_.GetDtmTag());
  }
}

void CCommunicationProvider::OnDisconnectResponse(const Text& invokeId, const Text& response) {
  const bool refused = HasCommunicationError(response, status_.GetDtmTag());
  {
    const CAutoLock lock(lock_);
    RequestItem* request = FindPending(RequestKind::Disconnect, invokeId);
    if (!request) return;
    request->Complete(response);
    if (!refused) {
      ChangeState(DtmState::CommunicationSet);
    } else if (state_ == DtmState::GoingOffline) {
      ChangeState(DtmState::Online);
    }
  }
  Settle();
}

void CCommunicationProvider::OnTransactionResponse(const Text& invokeId, const Text& response) {
  {
    const CAutoLock lock(lock_);
    RequestItem* request = FindPending(RequestKind::Transaction, invokeId);
    if (!request) return;
    request->Complete(response);
  }
  Settle();
}

void CCommunicationProvider::CheckRequest(DtmCallCondition call, const ComPtr<IFdtCommunication>& frame,
                                          std::source_location place) const {
  using enum DtmCallCondition;
  const auto require = [&](bool condition, std::uint16_t code) {
    if (!condition) throw CBaseException(Here(place), code);
  };
  require(initialized_, 528);
  status_.VerifyCondition(call);
  if (call == CommunicationConnectRequest) {
    require(state_ == DtmState::CommunicationSet, 2402);
  } else if (call != CommunicationAbort && call != CommunicationGetSupportedProtocols) {
    require(!communicationReference_.empty(), 546);
  }
  require(static_cast<bool>(frame), 542);
}

RequestItem* CCommunicationProvider::FindPending(RequestKind kind, const Text& invokeId) {
  const auto found = pending_.find(CStringUtilities::ToLower(invokeId));
  if (found == pending_.end() || found->second.kind != kind || found->second.completed) return nullptr;
  return &found->second;
}

void CCommunicationProvider::ChangeState(DtmState state, const Text& reason) {
  if (state == state_) return;
  state_ = state;
  stateChanges_.push_back({state, reason});
  if (state != DtmState::CommunicationSet || communicationReference_.empty()) return;
  closedReferences_.push_back(std::exchange(communicationReference_, {}));
  if (closedReferences_.size() > kKeptReferences) closedReferences_.pop_front();
}

void CCommunicationProvider::LoseConnection(const Text& reason) {
  for (auto& [key, request] : pending_) request.Fail();
  ChangeState(DtmState::CommunicationSet, reason);
}

void CCommunicationProvider::Settle() {
  TellStateChanges();
  DeliverOutcomes();
}

void CCommunicationProvider::DeliverOutcomes() {
  const CAutoLock lock(lock_);
  for (auto next = pending_.begin(); next != pending_.end();) {
    const auto request = next++;
    if (!request->second.completed) continue;
    responses_.AddResponse(request->second);
    if (request->second.keepPending && !request->second.failed) {
      request->second.completed = false;
    } else {
      pending_.erase(request);
    }
  }
}

void CCommunicationProvider::TellStateChanges() {
  std::unique_lock lock(lock_);
  if (telling_) return;  // that thread goes on with these
  telling_ = true;
  teller_ = CoGetCurrentLogicalThreadId();
  told_.Reset();
  while (!stateChanges_.empty()) {
    const StateChange change = std::move(stateChanges_.front());
    stateChanges_.pop_front();
    lock.unlock();
    try {
      status_.SetState(change.state, change.reason);
      lock.lock();
    } catch (...) {
      LogCaughtException(status_.GetDtmTag());
      lock.lock();
      LoseConnection();  // the DTM has no communication any more, so it need not hear of this
      stateChanges_.clear();
    }
  }
  telling_ = false;
  told_.Set();
}
