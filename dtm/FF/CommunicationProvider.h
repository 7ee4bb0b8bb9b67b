#pragma once

#include <deque>
#include <functional>
#include <map>
#include <source_location>

#include "dtm/FF/CommunicationEventThread.h"
#include "dtm/FF/ResponseBuffer.h"
#include "dtm/foundation/IDTMStatus.h"
#include "dtm/foundation/IFdtInterfaceAccess.h"

/// The DTM's one connection to its device, through the frame's communication. A requester sends a request under an
/// invoke id of its own and then waits for its outcome. The DTM's state follows the connection.
///
/// The frame's events come on a thread of their own, at any moment: before the request that they answer has returned,
/// after somebody stopped waiting for it, after Terminate. So each request and each event is one step under one lock,
/// which looks at the connection and the pending requests and changes both; a response to what is no longer pending
/// changes nothing. Nothing is locked while the frame is called or the DTM's state changes: a step only notes the new
/// state and the outcomes, and Settle, which follows it, tells the DTM first and then the waiting thread.
class CCommunicationProvider final : private ICommunicationEvents {
 public:
  /// Both must live longer than this.
  CCommunicationProvider(IDTMStatus& status, IFdtInterfaceAccess& frame,
                         const CCommunicationEventThread::TimeLimits& limits = {})
      : status_(status), frame_(frame), events_(limits) {}

  /// Requests work from here to Terminate. Raises code 544 when the event thread does not start.
  void Initialize();
  /// Aborts the connection and ends every wait. Afterwards the provider leaves the DTM's state alone; so it waits for a
  /// change of state that is under way, and must not be called from inside one.
  void Terminate();
  /// For its settings.
  CResponseBuffer& GetResponseBuffer() { return responses_; }

  // A refused request leaves everything as it was. Codes: 528 before Initialize and after Terminate, 525 when the DTM's
  // state does not allow it, 542 without a frame communication, 549 or 567 when the frame refuses. ConnectRequest also
  // fails when there is a connection (2402), whatever needs one when there is none (546).

  void ConnectRequest(const Text& invokeId, const Text& protocolId, const Text& request);
  void DisconnectRequest(const Text& invokeId, const Text& request);
  /// With keepPending one response may follow another.
  void TransactionRequest(const Text& invokeId, const Text& request, bool keepPending = false);
  void SequenceBegin(const Text& sequence);
  void SequenceStart(const Text& sequence);
  void SequenceEnd(const Text& sequence);
  Text GetSupportedProtocols();
  /// Ends the connection at once; every pending request fails.
  void Abort();

  /// Waits for the outcome of a request, which the item holds then. Whoever gets none has given the request up: what it
  /// was to change stays as it was. The limit is in milliseconds.
  WaitResult WaitForResponse(const Text& invokeId, RequestItem& item, std::uint32_t limit);

  /// Whether outcomes wait for the end of the present call, which is made inside a change of the DTM's state.
  bool IsHeldUpByThisThread() const;
  bool IsOnline() const;
  /// The frame's name for the open connection; empty without one.
  Text GetCommunicationReference() const;
  /// Another number for each connection, 0 without one. What was opened inside a connection ends with it.
  std::uint32_t GetConnectionNumber() const;

 private:
  struct StateChange {
    DtmState state;
    Text reason;
  };

  void OnAbort(const Text& communicationReference) override;
  void OnConnectResponse(const Text& invokeId, const Text& versionDocument, const Text& response) override;
  void OnDisconnectResponse(const Text& invokeId, const Text& response) override;
  void OnTransactionResponse(const Text& invokeId, const Text& response) override;

  void Send(DtmCallCondition call, const RequestItem& request, const Text& document,
            const std::function<HRESULT(IFdtCommunication&, VARIANT_BOOL*)>& send,
            std::source_location place = std::source_location::current());
  void SendSequence(DtmCallCondition call, HRESULT (IFdtCommunication::*send)(const Text&, VARIANT_BOOL*),
                    const Text& sequence, std::source_location place = std::source_location::current());
  void SendAbort(IFdtCommunication& frame, const Text& communicationReference);
  void GiveUp(const Text& invokeId, bool refused);

  // Parts of a step, under the lock.
  void CheckRequest(DtmCallCondition call, const ComPtr<IFdtCommunication>& frame, std::source_location place) const;
  RequestItem* FindPending(RequestKind kind, const Text& invokeId);
  void ChangeState(DtmState state, const Text& reason = {});
  void LoseConnection(const Text& reason = {});

  // What follows a step, outside the lock.
  void Settle();
  void TellStateChanges();
  void DeliverOutcomes();

  IDTMStatus& status_;
  IFdtInterfaceAccess& frame_;
  CResponseBuffer responses_;

  mutable Threading::CCriticalSection lock_;  ///< guards what follows, but for the event thread
  bool initialized_ = false;
  DtmState state_ = DtmState::CommunicationSet;  ///< the connection's, which the DTM's follows
  Text communicationReference_;
  std::deque<Text> closedReferences_;  ///< the last few
  std::uint32_t connectionNumber_ = 0;
  std::map<Text, RequestItem> pending_;   ///< by the invoke id in lower case: frames may answer in another
  std::deque<StateChange> stateChanges_;  ///< not told yet
  bool telling_ = false;                  ///< one thread at a time does, so that the DTM hears them in order
  GUID teller_;                           ///< its logical thread
  Threading::CEvent told_{true, true};    ///< nobody is telling

  CCommunicationEventThread events_;  ///< the last member, as it uses the others until it is gone
};
