#include "dtm/FF/CommunicationEventThread.h"

#include "dtm/foundation/GIT.h"
#include "interfaces/Proxies.h"

/// The frame's object. Lives on the event thread.
class CCommunicationEventThread::CCommunicationEventsProxy final
    : public ComObject<IFdtCommunicationEvents, IFdtCommunicationEvents2> {
 public:
  CCommunicationEventsProxy(ICommunicationEvents& receiver, std::shared_ptr<Shared> shared)
      : receiver_(&receiver), shared_(std::move(shared)) {}
  ~CCommunicationEventsProxy() override { shared_->released.Set(); }

  /// Later events are accepted and ignored.
  void Detach() { receiver_ = nullptr; }

  HRESULT OnAbort(const Text& communicationReference) override {
    if (receiver_) receiver_->OnAbort(communicationReference);
    return S_OK;
  }
  HRESULT OnConnectResponse(const Text& invokeId, const Text& response) override {
    return OnConnectResponse2(invokeId, {}, response);
  }
  HRESULT OnConnectResponse2(const Text& invokeId, const Text& connectResponse, const Text& response) override {
    if (receiver_) receiver_->OnConnectResponse(invokeId, connectResponse, response);
    return S_OK;
  }
  HRESULT OnDisconnectResponse(const Text& invokeId, const Text& response) override {
    if (receiver_) receiver_->OnDisconnectResponse(invokeId, response);
    return S_OK;
  }
  HRESULT OnTransactionResponse(const Text& invokeId, const Text& response) override {
    if (receiver_) receiver_->OnTransactionResponse(invokeId, response);
    return S_OK;
  }

 private:
  ICommunicationEvents* receiver_;
  const std::shared_ptr<Shared> shared_;
};

CCommunicationEventThread::~CCommunicationEventThread() {
  if (!thread_.IsValid()) return;
  thread_.PostQuit();
  WaitForAny({&shared_->detached, &thread_.Ended()}, INFINITE, Serve::Calls);
}

void CCommunicationEventThread::Start(ICommunicationEvents& receiver) {
  if (!thread_.IsValid()) {
    shared_ = std::make_shared<Shared>();
    thread_ = Threading::CThreadRunner::Run([shared = shared_, &receiver, releaseLimit = limits_.release] {
      Run(shared, receiver);
      WaitForAny({&shared->released}, releaseLimit, Serve::Calls);
    });
  }
  if (!thread_.IsValid() || WaitForAny({&shared_->ready}, limits_.start) == WAIT_TIMEOUT) {
    throw CBaseException(Here(), 544);
  }
  if (shared_->failure.IsSet()) {
    thread_ = {};  // it has ended: the next start tries again
    shared_->failure.Rethrow(Here());
  }
}

void CCommunicationEventThread::Run(const std::shared_ptr<Shared>& shared, ICommunicationEvents& receiver) {
  const ComPtr<CCommunicationEventsProxy> proxy(new CCommunicationEventsProxy(receiver, shared));
  try {
    shared->cookie = CGIT::Instance().RegisterInterface<IFdtCommunicationEvents>(proxy.Get());
  } catch (...) {
    shared->failure = CaughtException();
  }
  shared->ready.Set();
  if (!shared->failure.IsSet()) RunMessageLoop();
  proxy->Detach();
  CGIT::Instance().Revoke(shared->cookie);
  shared->detached.Set();
}

ComPtr<IFdtCommunicationEvents> CCommunicationEventThread::GetEventSink() const {
  return CGIT::Instance().GetInterface<IFdtCommunicationEvents>(shared_->cookie);
}
