/*
 * Replaces the DTM's status and the frame's communication in tests. FakeStatus checks and logs
 * changes of state. FakeFrame runs a thread with a message loop, on which its communication object
 * lives; other threads reach that object through the global interface table. A request is first
 * logged, then given to onRequest, and the test answers from there or from posted work through
 * Respond or the event interfaces. The logs are locked because the test and the frame's thread
 * both use them, while the callback belongs to the frame's thread.
 */
#pragma once

#include <functional>
#include <vector>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/GIT.h"
#include "dtm/foundation/IDTMStatus.h"
#include "dtm/foundation/IFdtInterfaceAccess.h"
#include "interfaces/Proxies.h"
#include "platform/text/Format.h"

/// "CODE MESSAGE" of what the action fails with; empty when it does not.
template <typename Action>
Text Failure(Action action) {
  // Only a CBaseException becomes text; another exception goes on to the caller.
  try {
    action();
    return {};
  } catch (const CBaseException& failure) {
    return Format(u"%d %s", failure.GetErrorCode(), failure.GetMessage());
  }
}

/// The DTM's state, with the order of changes that the real one insists on.
struct FakeStatus : IDTMStatus {
  DtmState GetState() const override {
    const CAutoLock lock(section);
    return state;
  }
  void SetState(DtmState next, const Text& reason) override {
    {
      const CAutoLock lock(section);
      // From CommunicationSet the one way out is GoingOnline. From elsewhere GoingOnline is
      // refused, and so is the state that already holds.
      const bool legal = state == DtmState::CommunicationSet ? next == DtmState::GoingOnline
                                                             : next != DtmState::GoingOnline && next != state;
      // GoingOnline may not turn straight into GoingOffline, though it may become Online or return
      // to CommunicationSet. The throw comes before any assignment, so a refused change leaves
      // state and logs as they were.
      if (!legal || (state == DtmState::GoingOnline && next == DtmState::GoingOffline)) {
        throw CBaseException(Here(), 518);
      }
      state = next;
      // The first name belongs to the value 6, so 8 gives index 2, GoingOnline. The names must
      // keep the order of DtmState, and only the values 6 to 11 have one.
      changes += Format(changes.empty() ? u"%s" : u" %s", kNames[static_cast<int>(next) - 6]);
      reasons.push_back(reason);
    }
    // Called after the lock is released, so that the observer can wait for another thread that
    // reads the state. The change has already been made by then.
    if (observer) observer(next);
  }
  void VerifyCondition(DtmCallCondition) const override {
    // The condition asked for is not looked at: any communication state passes.
    if (!IsCommunicationState(GetState())) throw CBaseException(Here(), 525);
  }
  /// The changes since the last time.
  Text Changes() {
    const CAutoLock lock(section);
    return std::exchange(changes, {});
  }
  Text LastReason() {
    const CAutoLock lock(section);
    // Changes empties only its own log, so the last reason can still be read after it.
    return reasons.empty() ? Text() : reasons.back();
  }

  // These answers are fixed, and what is set here is dropped.
  EDataSetState GetDataSetState() const override { return kDataSetDefault; }
  void SetDataSetState(EDataSetState) override {}
  bool GetIsModifiedInDevice() const override { return false; }
  void SetIsModifiedInDevice(bool) override {}
  Text GetDtmTag() const override { return u"T1"; }
  Text GetSystemTag() const override { return u"S1"; }
  bool IsFdtVersion121() const override { return false; }

  static constexpr const char16_t* kNames[] = {u"GoingOffline", u"Online",           u"GoingOnline",
                                               u"Destroyed",    u"CommunicationSet", u"Zombie"};
  mutable Threading::CCriticalSection section;
  DtmState state = DtmState::CommunicationSet;
  Text changes;
  std::vector<Text> reasons;
  std::function<void(DtmState)> observer;
};

/// The frame's communication, an object on a thread of its own. The test says what happens when a request comes.
class FakeFrame : public IFdtInterfaceAccess {
 public:
  struct Request {
    Text kind;
    Text invokeId;
    Text document;
  };
  /// Runs on the frame's thread, inside the call; the result is the frame's answer.
  std::function<VARIANT_BOOL(const Request&)> onRequest = [](const Request&) { return VARIANT_TRUE; };
  // Returned by a request after onRequest has run, independently of the accepted flag, so a test
  // can combine a failing call with any answer.
  HRESULT result = S_OK;
  bool hasCommunication = true;

  FakeFrame() {
    Threading::CEvent ready(true);
    // The communication object is created on this thread so that its calls are served here. The
    // event is set only when dispatcher and cookie are in place; the constructor waits for it, so
    // both are usable once it returns and the captured locals stay valid.
    thread_ = Threading::CThreadRunner::Run([&] {
      const ComPtr<Communication> communication(new Communication(*this));
      Dispatcher dispatcher;
      dispatcher_ = &dispatcher;
      cookie_ = CGIT::Instance().RegisterInterface<IFdtCommunication>(communication.Get());
      ready.Set();
      RunMessageLoop();
      // The callback is let go on the thread that received it, and the registration is revoked
      // while the communication object still exists.
      callback_ = nullptr;
      CGIT::Instance().Revoke(cookie_);
    });
    WaitForAny({&ready});
  }
  ~FakeFrame() override {
    thread_.PostQuit();
    // The ending thread releases its callback, which can call into this thread; a wait that served
    // no calls could then block both.
    WaitForAny({&thread_.Ended()}, INFINITE, Serve::Calls);
  }

  ComPtr<IFdtCommunication> GetCommunication() override {
    // The pointer is fetched from the table anew for the calling thread, so that its calls are
    // carried over to the frame's thread.
    return hasCommunication ? CGIT::Instance().GetInterface<IFdtCommunication>(cookie_) : nullptr;
  }

  /// Does the work on the frame's thread when it has time.
  void Post(std::function<void()> work) { dispatcher_->Post(std::move(work)); }
  /// Does it now, and waits.
  void Run(const std::function<void()>& work) {
    Threading::CEvent done(true);
    Post([&] {
      work();
      done.Set();
    });
    // The work may raise events on objects of the waiting thread, so calls are served meanwhile.
    // Waiting without limit also keeps the captured event and work alive.
    WaitForAny({&done}, INFINITE, Serve::Calls);
  }

  // On the frame's thread.

  void Respond(const Request& request, const Text& response) {
    // Only these three kinds have a response; for the others nothing happens.
    if (request.kind == u"connect") Events().OnConnectResponse(request.invokeId, response);
    if (request.kind == u"disconnect") Events().OnDisconnectResponse(request.invokeId, response);
    if (request.kind == u"transaction") Events().OnTransactionResponse(request.invokeId, response);
  }
  // Needs a callback, so it may be used only after a connect request and before ReleaseCallback.
  IFdtCommunicationEvents& Events() { return *callback_; }
  ComPtr<IFdtCommunicationEvents2> Events2() { return callback_.Query<IFdtCommunicationEvents2>(); }
  /// What a frame does at the end of a connection.
  void ReleaseCallback() { callback_ = nullptr; }

  /// The requests since the last time, as "connect transaction".
  Text Requests() {
    const CAutoLock lock(section_);
    return std::exchange(requests_, {});
  }
  Text LastDocument() {
    const CAutoLock lock(section_);
    return document_;
  }

 private:
  struct Communication final : ComObject<IFdtCommunication> {
    explicit Communication(FakeFrame& frame) : frame(frame) {}
    // There is no accepted flag to fill, hence the null; what onRequest answers is ignored.
    HRESULT Abort(const Text& request) override { return frame.Receive({u"abort", {}, request}, nullptr); }
    HRESULT ConnectRequest(IFdtCommunicationEvents* callback, const Text& invokeId, const Text& protocolId,
                           const Text& request, VARIANT_BOOL* accepted) override {
      // Stored before Receive, so that onRequest can respond while the connect call is still
      // running.
      frame.callback_ = callback;
      if (protocolId != kFFH1ProtocolId) return E_INVALIDARG;
      return frame.Receive({u"connect", invokeId, request}, accepted);
    }
    HRESULT DisconnectRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) override {
      return frame.Receive({u"disconnect", invokeId, request}, accepted);
    }
    HRESULT TransactionRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) override {
      return frame.Receive({u"transaction", invokeId, request}, accepted);
    }
    HRESULT GetSupportedProtocols(Text* protocols) override {
      *protocols = u"<Protocols/>";
      return frame.Receive({u"protocols", {}, {}}, nullptr);
    }
    HRESULT SequenceBegin(const Text& sequence, VARIANT_BOOL* accepted) override {
      return frame.Receive({u"begin", {}, sequence}, accepted);
    }
    HRESULT SequenceStart(const Text& sequence, VARIANT_BOOL* accepted) override {
      return frame.Receive({u"start", {}, sequence}, accepted);
    }
    HRESULT SequenceEnd(const Text& sequence, VARIANT_BOOL* accepted) override {
      return frame.Receive({u"end", {}, sequence}, accepted);
    }
    FakeFrame& frame;
  };

  HRESULT Receive(const Request& request, VARIANT_BOOL* accepted) {
    {
      // The lock covers only the log. It is released before onRequest, which may take long or wait
      // for a thread that asks for Requests or LastDocument.
      const CAutoLock lock(section_);
      requests_ += (requests_.empty() ? u"" : u" ") + request.kind;
      document_ = request.document;
    }
    const VARIANT_BOOL answer = onRequest(request);
    if (accepted) *accepted = answer;
    return result;
  }

  Threading::ThreadInfo thread_;
  // Points to a local of the thread's function, so it is valid only until that thread ends.
  Dispatcher* dispatcher_ = nullptr;
  std::uint32_t cookie_ = 0;
  ComPtr<IFdtCommunicationEvents> callback_;
  Threading::CCriticalSection section_;
  Text requests_;
  Text document_;
};
