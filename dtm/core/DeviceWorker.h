#pragma once

#include <atomic>
#include <stop_token>

#include "dtm/DeviceModel/DeviceModel.h"
#include "dtm/core/DTMBase.h"
#include "dtm/core/WorkerQueue.h"

/// A piece of work for the DTM's worker.
struct CommandRequest {
  std::function<void()> run;
  /// Runs when the request is over: after its work, and also when it was refused or removed and never ran. Whoever
  /// waits for the request waits for this.
  std::shared_ptr<void> end = {};
  /// Runs before that end when somebody takes the request back.
  std::function<void()> onCanceled = {};
  // For reads and writes, which can be canceled: the edit-session command, what it is for, and the control that sent
  // it.
  std::int32_t command = -1;
  ParameterId parameter = 0;
  Text uiInstanceId = {};
};

/// The end of a request. The action must be able to run on any thread.
std::shared_ptr<void> AtEnd(std::function<void()> action);

/// The thread on which the DTM works with its device, and the connection that this work uses. It is opened by the first
/// work that needs it, and belongs to a device that turned out to be the expected one. Unless said otherwise, for the
/// frame's thread.
class CDeviceWorker {
 public:
  CDeviceWorker(CDTMBase& dtm, CDeviceModel& model, CCommunicationProvider& provider, CFFH1AccessSynchron& access)
      : dtm_(dtm), model_(model), provider_(provider), access_(access) {}
  /// Drops the work that is left, and waits for all that runs.
  ~CDeviceWorker();

  // The frame's communication

  /// There is one now. The device has this address.
  void SetCommunication(std::uint16_t nodeId);
  /// Ends the connection, on a thread of its own, after the request that is running. The frame hears when it is done.
  /// False, with a message for the user, while the device runs a method that cannot be left.
  bool PrepareToReleaseCommunication();
  /// The frame has taken it back: work that needs none can go on.
  void OnCommunicationReleased();
  /// Drops the work that is left and takes none any more. Waits for the worker, see IsCalledByWorker, and for a
  /// connection that is being closed.
  void PrepareToRelease();

  // Requests

  /// Starts the thread if it does not run. False from the moment on at which the communication, or the DTM, is to be
  /// released: then there is none.
  bool Start();
  /// False when the thread does not run or is to end: then the request is over. From any thread.
  bool Add(CommandRequest request, bool atFront = false);
  /// Tells a long request that its time is up.
  std::stop_token GetStopToken() const { return stop_.get_token(); }
  std::size_t GetRequestCount() const { return requests_.GetSize(); }
  /// Nobody wants the queued requests that the predicate selects any more: they are over.
  void Cancel(const std::function<bool(const CommandRequest&)>& predicate);
  /// Whether the worker waits for the end of the present call: the frame makes it while it answers one of the worker's.
  bool IsCalledByWorker() const;

  // Work with the device that the frame waits for. It never runs inside other such work, nor where the worker or the
  // connection wait for the present call: then nothing is done, and the result is false. Both serve calls meanwhile,
  // of any kind.

  /// Has the worker do it next.
  bool Execute(std::function<void()> work);
  /// Does it on this thread while the worker rests. False too when that does not rest soon.
  bool RunAlone(const std::function<void()>& work);

  // The device

  /// Whether the connected device is the expected one: the first work over each connection looks, and then brings the
  /// online store in line with the device. The user is told of another device, and the connection is closed. The rest
  /// of the request gets no other connection. Values that could not be read are no reason to hold up the work: the next
  /// session that is opened has them read again. The user is told once of a device that was the expected one and no
  /// longer answers: from then on each work looks for it without a word. On the worker.
  bool CheckIdentityIfNeeded();
  /// The same for a control's session, but without looking for a lost device: controls open their sessions anew after
  /// an attempt to connect, which would never end.
  void OpenSession();
  /// A session is to be opened: values that could not be read are due again.
  void ForgetFailedRead();
  /// Work is coming that will need that.
  void ExpectIdentityCheck();
  /// Stops the reading of the online store, which is then due again.
  void CancelIdentityCheck();
  /// Whether it has not succeeded yet. A failure is forgotten, so that the next work looks again.
  bool IsIdentityCheckNeeded();
  /// Whether the online store is in line with the device behind the present connection. A read that failed is forgotten
  /// too: who asks will wait for the next one, even if there was no room in the queue for his session.
  bool IsOnlineStoreConsistent();
  /// A transfer has brought it in line. On the worker.
  void OnOnlineStoreComplete();

 private:
  enum class Identity { NotChecked, Expected, Failed, Lost };

  void Run(CommandRequest& request);
  bool IsDeviceHeldUp() const;
  void Close();
  /// Forgets what is known of the device unless it was learned over this link.
  void MoveToLink(const FFH1Link& link);
  void ForgetIdentity();
  /// Again: the user has just been told that the device did not give all values, and hears only of another device.
  void CheckDeviceIdentity(bool again = false);
  void EndIdentityCheck();
  void CloseConnection();
  void ShutdownThread();
  void AwaitShutdown() const;

  CDTMBase& dtm_;
  CDeviceModel& model_;
  CCommunicationProvider& provider_;
  CFFH1AccessSynchron& access_;
  std::atomic<Identity> identity_ = Identity::NotChecked;
  std::atomic<bool> wasExpected_ = false;  ///< at some time since the frame gave its communication

  mutable Threading::CCriticalSection lock_;  ///< guards the next three
  GUID workerId_;                             ///< of its logical thread
  bool isCheckPending_ = false;               ///< can be canceled
  FFH1Link link_;                             ///< that identity and consistency hold for

  std::atomic<bool> isClosed_ = false;  ///< changed on the frame's thread
  bool isFrameWaiting_ = false;         ///< in Execute or RunAlone
  std::stop_source stop_;               ///< requested while it is closed
  Threading::ThreadInfo shutdown_;      ///< valid until the frame has been told
  Dispatcher later_;
  Threading::CWorkerQueue<CommandRequest> requests_{[this](CommandRequest& request) { Run(request); }};
};
