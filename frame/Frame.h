#pragma once

#include <set>

#include "frame/Communication.h"
#include "interfaces/ClassIds.h"
#include "interfaces/FdtDtm.h"
#include "platform/com/Apartment.h"

namespace StandIn {

class Container;
class Control;

/// Keeps the DTM's real controls, which need windows.
class IControlHost {
 public:
  virtual bool IsOpen(const Text& invokeId) const = 0;
  /// For the DTM. False when the control does not open, or stays open.
  virtual bool Open(const Text& functionCall) = 0;
  virtual bool Close(const Text& invokeId) = 0;
  /// From the youngest on, up to the first that stays open; false then.
  virtual bool CloseAll() = 0;

 protected:
  ~IControlHost() = default;
};

/// What a frame shows to a person. All of it comes in the middle of the DTM's work, which goes on after the return.
class IUserDisplay {
 public:
  /// The button that he presses, such as "buttonYes".
  virtual Text Ask(const Text& userMessage) = 0;
  virtual void OnErrorMessage(const Text& message) = 0;
  virtual void OnProgress(const Text& title, int percent, bool show) = 0;
  virtual void OnTransferFinished(bool success) = 0;
  virtual void OnFunctionsChanged() = 0;
  virtual void OnOnlineStateChanged(bool isOnline) = 0;
  virtual void OnPrint(const Text& functionCall) = 0;
  virtual void OnSaved(bool success) = 0;

 protected:
  ~IUserDisplay() = default;
};

/// A frame application with one DTM, and the device behind it. It belongs to the thread that made it, an apartment. The
/// journal gets the answer of every call to the DTM, and every call that comes from there. What cannot go on raises
/// RunError.
class Frame {
 public:
  explicit Frame(std::ostream* out = nullptr);
  /// Lets go of the DTM. Stop is the orderly way.
  ~Frame();
  Frame(const Frame&) = delete;
  Frame& operator=(const Frame&) = delete;

  /// The frame's name of its DTM.
  static constexpr char16_t kSystemTag[] = u"T1";

  const std::shared_ptr<Journal> journal;
  const ComPtr<Communication> communication;

  /// When the frame saves, once its DTM asks for it: inside that call, later from the message loop, or inside but into
  /// a file that takes no bytes.
  enum class Saving { Inside, Later, Full };
  Saving saving = Saving::Inside;
  /// Where it saves then; in memory when there is no name.
  Text projectFile;
  /// What the user answers to every question, such as "buttonYes"; when empty, what the question suggests.
  Text pressedButton;
  Text schemaFolder;
  /// The interfaces that this frame lacks.
  std::set<GUID> missing{IDtmEvents2::IID, IScanResponseEvents::IID, IExplorerViewHost::IID};
  /// The DTMs below this one, by their system tags.
  std::map<Text, ComPtr<IDispatch>> children;
  /// Makes the DTM: the one that is registered, if nobody changes it.
  std::function<ComPtr<IUnknown>()> createDtm;
  /// Each enters itself for as long as it lives.
  IControlHost* host = nullptr;
  IUserDisplay* display = nullptr;

  /// FDT 1.2.1 instead of 1.2.
  void SetVersion121(bool is121);
  /// From now on neither the frame nor the device refuses anything.
  void BeHelpful();

  // The life of the DTM.

  void Create();
  /// All that a frame does until its DTM is configured, with a new data set or one from a file. The user level is
  /// "observer", "operator", "maintenance" or "planningEngineer". False when the DTM did not accept a step.
  bool Start(const Text& userLevel, const Text& dataSet = {});
  /// Tells the DTM where its device is on the link. False when it does not accept that.
  bool SetNodeAddress(std::uint8_t address);
  /// Gives the DTM its communication, the frame's own or another. It connects to the device when it first needs it.
  void GoOnline() { GoOnline(communication.Get()); }
  void GoOnline(IFdtCommunication* way);
  bool HasCommunication() const { return isOnline_; }
  void GoOffline() {
    GoOffline([] {});
  }
  /// Both wait for the end of the transfer. False when the DTM does not take the request, or reports a failure.
  bool Upload() { return Transfer(u"UploadRequest", &IDtmOnlineParameter::UploadRequest, u"OnUploadFinished"); }
  bool Download() { return Transfer(u"DownloadRequest", &IDtmOnlineParameter::DownloadRequest, u"OnDownloadFinished"); }
  /// The orderly end, whatever state the DTM is in. Like GoOffline, it only begins when it is called while the frame
  /// answers a thread of the DTM, and goes on in the message loop. It begins with the real controls, and ends
  /// there when one of them stays open.
  void Stop();
  /// Only lets go of the last reference.
  void Release();

  HRESULT Load(const Text& file);
  /// The DTM's answer, or a failure when the file does not take the place of the old one.
  HRESULT Save(const Text& file, bool clearDirty = true);

  /// Opens a stand-in control, whose invoke id is its ProgID.
  void Open(const Text& progId, bool wantsDataSet);
  /// Both for stand-ins and for real controls. Closing fails when no such control is open, or when it refuses.
  bool IsOpen(const Text& invokeId) const;
  bool Close(const Text& invokeId);

  /// An interface of the DTM; empty when it is not offered.
  template <typename I>
  ComPtr<I> Dtm() const {
    if (!dtm_) throw RunError(2, u"there is no DTM");
    return dtm_.Query<I>();
  }
  bool HasDtm() const { return static_cast<bool>(dtm_); }

  /// Calls the DTM, and enters its answer into the journal.
  template <typename I, typename... Parameters>
  HRESULT Call(const char16_t* name, HRESULT (I::*method)(Parameters...),
               std::type_identity_t<Parameters>... arguments) {
    const ComPtr<I> dtm = Dtm<I>();
    const HRESULT result = dtm ? ((*dtm).*method)(arguments...) : E_NOINTERFACE;
    journal->Answered(name, result, arguments...);
    return result;
  }

  /// The frame itself, as its DTM gets it.
  ComPtr<IFdtContainer> AsContainer() const;

 private:
  friend Container;
  /// The same for a method whose only argument is the flag of its answer.
  bool Ask(const char16_t* name, HRESULT (IDtm::*method)(VARIANT_BOOL*)) {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    return Succeeded(Call(name, method, &accepted)) && accepted == VARIANT_TRUE;
  }
  bool Transfer(const char16_t* name, HRESULT (IDtmOnlineParameter::*request)(const Text&, const Text&, VARIANT_BOOL*),
                const char16_t* event);
  bool SaveForDtm();
  void GoOffline(const std::function<void()>& next);
  /// The line of an event of the DTM, from a position in the journal on. Raises RunError when the DTM is silent for
  /// that many milliseconds.
  Text WaitForEvent(const char16_t* event, std::size_t from, std::uint32_t silence = 10000);
  /// Goes on when the DTM has sent the event, unless it is gone then.
  void Await(const char16_t* event, std::size_t from, const std::function<void()>& next);
  /// For the events that could not be waited for on the spot.
  void GoOnIfPrepared();

  struct Awaited {
    const char16_t* event;
    std::size_t from;
    std::function<void()> next;
  };

  const GUID home_ = CoGetCurrentLogicalThreadId();
  const ComPtr<Container> container_;
  ComPtr<IUnknown> dtm_;
  bool isOnline_ = false;
  std::vector<ComPtr<Control>> controls_;
  std::vector<Awaited> awaited_;
  int openQuestions_ = 0;
  Dispatcher loop_;
};

}  // namespace StandIn
