#pragma once

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Threading.h"
#include "interfaces/FdtCommunication.h"

/// What the frame reports, on the event thread, one after the other. Nothing may leave these operations.
class ICommunicationEvents {
 public:
  virtual void OnAbort(const Text& communicationReference) = 0;
  /// The version document is empty from frames that know FDT 1.2 only.
  virtual void OnConnectResponse(const Text& invokeId, const Text& versionDocument, const Text& response) = 0;
  virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) = 0;
  virtual void OnTransactionResponse(const Text& invokeId, const Text& response) = 0;

 protected:
  ~ICommunicationEvents() = default;
};

/// The thread on which the frame's events arrive, and the object that it gets for them. So a response is taken while
/// every other thread of the DTM is busy, or waits for it.
class CCommunicationEventThread {
 public:
  /// In milliseconds.
  struct TimeLimits {
    std::uint32_t start = 10000;
    std::uint32_t release = 10000;  ///< for the frame to let go of its object after the end
  };
  explicit CCommunicationEventThread(const TimeLimits& limits) : limits_(limits) {}
  /// Waits until the receiver is no longer used. The frame may let go of its object later.
  ~CCommunicationEventThread();
  CCommunicationEventThread(const CCommunicationEventThread&) = delete;
  CCommunicationEventThread& operator=(const CCommunicationEventThread&) = delete;

  /// Does nothing when it runs. Raises code 544 when the thread does not come up, or what it failed with.
  void Start(ICommunicationEvents& receiver);
  /// The frame's object, as the calling thread may pass it on.
  ComPtr<IFdtCommunicationEvents> GetEventSink() const;

 private:
  /// What both sides share; the thread may outlive this object.
  struct Shared {
    Threading::CEvent ready{true};     ///< the next two are set
    std::uint32_t cookie = 0;          ///< of the frame's object
    CBaseException failure;            ///< why there is none
    Threading::CEvent detached{true};  ///< the receiver is no longer used
    Threading::CEvent released{true};  ///< the frame's object is gone
  };
  class CCommunicationEventsProxy;
  static void Run(const std::shared_ptr<Shared>& shared, ICommunicationEvents& receiver);

  const TimeLimits limits_;
  std::shared_ptr<Shared> shared_;
  Threading::ThreadInfo thread_;
};
