#pragma once

#include <atomic>
#include <source_location>

#include "dtm/core/DTMStatus.h"
#include "dtm/core/PersistenceManager.h"
#include "dtm/core/UIManager.h"
#include "dtm/documents/FunctionManager.h"
#include "dtm/foundation/GIT.h"
#include "dtm/foundation/IContainerServices.h"
#include "dtm/foundation/IFdtInterfaceAccess.h"
#include "interfaces/FdtChannel.h"
#include "interfaces/FdtFrame.h"

/// The DTM's way to its frame. Unless said otherwise, every operation may be called from any thread, and a frame that
/// lacks the interface, refuses or fails gives the empty answer; a failure is logged. No lock is held here.
class CFrameAdapter final : public IDTMNotification,
                            public IContainerServices,
                            public IFdtInterfaceAccess,
                            public IDataSetFrame,
                            public IControlFrame {
 public:
  CFrameAdapter(CDTMStatus& status, const CFunctionManager& functions, IUIManager& controls,
                IPersistenceManager& dataSet)
      : status_(status), functions_(functions), controls_(controls), dataSet_(dataSet) {}
  ~CFrameAdapter() override;

  /// For the frame's thread, as the next one is. Null takes it back. Without one nothing reaches the frame, but it is
  /// told of the errors later: a data set is loaded before the DTM knows its frame.
  void SetFrameContainer(IFdtContainer* container);
  void SetCommunication(IFdtCommunication* communication) { communication_.Set(communication); }
  ComPtr<IFdtCommunication> GetCommunication() override { return communication_.Get(); }

  // What happened in the DTM.

  void SignalError(const Text& message) override;
  void SignalProgress(const Text& title, std::uint16_t percent, bool show) override;
  void SignalPrint(std::int32_t functionId, bool check) override;
  void SignalFunctionFinished(const Text& invokeId, bool success) override;
  void SignalFunctionChanged() override;
  void SignalApplicationClosed(const Text& invokeId) override;
  void SignalParameterChanged() override;
  void SignalOnlineStateChanged(bool online);
  /// The same for frames of FDT 1.2.1: a state transition document.
  void SignalStateChanged(const Text& transition);
  void SignalPreparedToReleaseCommunication();
  void SignalPreparedToRelease();
  /// After a successful transfer the device has no changes of its own, and that is saved: call them with the data set
  /// locked. Its state stays as it is, for the user may have applied something by now.
  void SignalUploadFinished(const Text& invokeId, bool success);
  void SignalDownloadFinished(const Text& invokeId, bool success);
  /// A result that is no topology document goes to the few frames that take it. Others of FDT 1.2, which wait for the
  /// end, get an empty topology.
  void SignalScanResponse(const Text& invokeId, const Text& scanResult);
  bool SignalAuditTrailTransaction(bool start);
  /// A document that is not valid is not sent.
  void SignalAuditTrailEvent(const Text& document);
  /// Makes a call to the explorer view of the frame, if it has one, and tells the control that belongs to it.
  void SignalExplorerView(HRESULT (IExplorerViewHost::*call)(const Text&, const Text&), const Text& a, const Text& b);

  // What the frame shall do.

  bool LockDataSet() override;
  bool UnlockDataSet() override;
  void SignalSaveRequest() override;
  bool OpenActiveXRequest(const Text& functionCall) override;
  void CloseActiveXRequest(const Text& invokeId) override;
  Text UserDialog(const Text& message) override;

  // The other DTMs of the project. The last three are for the children of one of the DTM's own channels, and throw:
  // code 540 for a frame without topology, 583 when it refuses.

  ComPtr<IDispatch> GetDTMForSystemTag(const Text& systemTag) override;
  bool ReleaseDTMForSystemTag(const Text& systemTag) override;
  std::vector<Text> GetLinkedDTMs(const Text& systemTag, const Text& channelPath) override;
  /// Whether a child needs its parent to speak the protocol.
  bool IsProtocolRequired(const Text& childSystemTag, const Text& protocolId);
  std::vector<Text> GetChildren(IFdtChannel& channel);
  void DeleteChild(IFdtChannel& channel, const Text& child);
  /// Answers what the frame calls the new child.
  Text CreateChild(IFdtChannel& channel, const Text& child);

 private:
  /// An interface of the frame's that every thread can use.
  template <typename I>
  class Kept {
   public:
    ~Kept() { Set(nullptr); }
    void Set(I* object) {
      const std::uint32_t cookie = object ? CGIT::Instance().RegisterInterface(object) : 0;
      CGIT::Instance().Revoke(cookie_.exchange(cookie));
    }
    ComPtr<I> Get() const { return CGIT::Instance().GetInterface<I>(cookie_); }

   private:
    std::atomic<std::uint32_t> cookie_ = 0;
  };

  /// The name of a frame's method, and the place that calls it.
  struct Event {
    Event(const char16_t* name, std::source_location place = std::source_location::current())
        : name(name), place(place) {}
    const char16_t* name;
    std::source_location place;
  };

  /// Null when the frame lacks the interface.
  template <typename I>
  ComPtr<I> Frame() const {
    return container_.Get().template Query<I>();
  }
  /// Tells the frame something, if it listens.
  template <typename I, typename... Parameters>
  void Notify(const Event& event, HRESULT (I::*method)(Parameters...),
              const std::type_identity_t<Parameters>&... arguments) const;
  /// Calls a method whose last argument is the frame's yes, S_OK, or no, S_FALSE.
  template <typename I, typename... Parameters, typename... Arguments>
  HRESULT Ask(HRESULT (I::*method)(Parameters...), VARIANT_BOOL preset, const Arguments&... arguments) const;
  /// The answer of the work, or the empty one when it fails.
  template <typename Work>
  auto Try(Work work, std::source_location place = std::source_location::current()) const -> decltype(work());
  void Log(int level, const Text& text, const Text& detail = {},
           std::source_location place = std::source_location::current()) const;

  /// False when that failed.
  bool MarkAsLoaded();

  /// Both throw what the operations on a channel's children throw.
  ComPtr<IFdtTopology> Topology() const;
  std::vector<Text> ReadChildNodes(const Text& systemTag, const Text& channelPath) const;

  CDTMStatus& status_;
  const CFunctionManager& functions_;
  IUIManager& controls_;
  IPersistenceManager& dataSet_;
  Kept<IFdtContainer> container_;
  Kept<IFdtCommunication> communication_;
  std::atomic<int> borrowedDtms_ = 0;

  Threading::CCriticalSection untoldLock_;
  std::vector<Text> untoldErrors_;  // under that lock
};
