/*
 * Receives what the DTM reports to its frame or asks of it, and handles each call in one of a few
 * ways. Note only tells the journal, Show passes a noted report on to the display, Ask lets the
 * frame work out an answer, and Agree answers yes. The journal hears of a call before the frame
 * does and may refuse it with a result of its own. The frame is referred to but not owned: after
 * Disconnect, calls still reach the journal and then end with RPC_E_DISCONNECTED unless it refuses
 * them.
 */
#pragma once

#include "frame/Frame.h"
#include "interfaces/FdtFrame.h"

namespace StandIn {

/// The frame as its DTM sees it. Every call goes into the journal; those that ask for something get their answer from
/// the frame, unless it refuses them.
class Container final : public ComObject<IFdtContainer, IDtmEvents, IDtmEvents2, IFdtActiveX, IFdtDialog, IFdtTopology,
                                         IDtmAuditTrailEvents, IScanResponseEvents, IExplorerViewHost> {
 public:
  // The journal is shared and not reached through the frame, so that calls can still be written
  // down once the frame is gone.
  explicit Container(Frame& frame) : frame_(&frame), journal_(frame.journal) {}
  /// The frame is gone: calls fail from now on.
  void Disconnect() { frame_ = nullptr; }

  HRESULT QueryInterface(const GUID& iid, void** object) override;

  HRESULT SaveRequest(const Text& tag, VARIANT_BOOL* accepted) override;
  // Agrees without keeping a lock: two locks in a row both get VARIANT_TRUE, unless the journal
  // refuses.
  HRESULT LockDataSet(const Text& tag, VARIANT_BOOL* locked) override { return Agree(locked, u"LockDataSet", tag); }
  HRESULT UnlockDataSet(const Text& tag, VARIANT_BOOL* unlocked) override {
    return Agree(unlocked, u"UnlockDataSet", tag);
  }
  HRESULT GetXMLSchemaPath(Text* folder) override;

  HRESULT OnParameterChanged(const Text& tag, const Text& parameter) override {
    return Note(u"OnParameterChanged", tag, parameter);
  }
  HRESULT OnErrorMessage(const Text& tag, const Text& message) override {
    // Note runs first, as an argument of Show, so the journal knows of the message before the
    // display reacts.
    return Show(Note(u"OnErrorMessage", tag, message), &IUserDisplay::OnErrorMessage, message);
  }
  HRESULT OnProgress(const Text& tag, const Text& title, std::uint16_t percent, VARIANT_BOOL show) override {
    return Show(Note(u"OnProgress", tag, title, percent, show), &IUserDisplay::OnProgress, title, percent, show);
  }
  // Uploads and downloads reach the display as the same event; only the journal tells them apart.
  HRESULT OnUploadFinished(const Text& invokeId, VARIANT_BOOL success) override {
    return Show(Note(u"OnUploadFinished", invokeId, success), &IUserDisplay::OnTransferFinished, success);
  }
  HRESULT OnDownloadFinished(const Text& invokeId, VARIANT_BOOL success) override {
    return Show(Note(u"OnDownloadFinished", invokeId, success), &IUserDisplay::OnTransferFinished, success);
  }
  HRESULT OnApplicationClosed(const Text& invokeId) override { return Note(u"OnApplicationClosed", invokeId); }
  HRESULT OnFunctionChanged(const Text& tag) override {
    return Show(Note(u"OnFunctionChanged", tag), &IUserDisplay::OnFunctionsChanged);
  }
  HRESULT OnChannelFunctionChanged(const Text& path) override { return Note(u"OnChannelFunctionChanged", path); }
  HRESULT OnPrint(const Text& tag, const Text& functionCall) override {
    return Show(Note(u"OnPrint", tag, functionCall), &IUserDisplay::OnPrint, functionCall);
  }
  HRESULT OnNavigation(const Text& tag) override { return Note(u"OnNavigation", tag); }
  HRESULT OnOnlineStateChanged(const Text& tag, VARIANT_BOOL online) override {
    return Show(Note(u"OnOnlineStateChanged", tag, online), &IUserDisplay::OnOnlineStateChanged, online);
  }
  HRESULT OnPreparedToRelease(const Text& tag) override { return NotePrepared(u"OnPreparedToRelease", tag); }
  HRESULT OnPreparedToReleaseCommunication(const Text& tag) override {
    return NotePrepared(u"OnPreparedToReleaseCommunication", tag);
  }
  HRESULT OnInvokedFunctionFinished(const Text& invokeId, VARIANT_BOOL success) override {
    return Note(u"OnInvokedFunctionFinished", invokeId, success);
  }
  HRESULT OnScanResponse(const Text& invokeId, const Text& result) override {
    return Note(u"OnScanResponse", invokeId, result);
  }
  HRESULT OnStateChanged(const Text& tag, const Text& transition) override {
    return Note(u"OnStateChanged", tag, transition);
  }

  // Like some frames, this one leaves the answer as it was when it opens or closes a control.
  HRESULT OpenActiveXControlRequest(const Text& tag, const Text& functionCall, VARIANT_BOOL* opened) override;
  HRESULT CloseActiveXControlRequest(const Text& invokeId, VARIANT_BOOL* closed) override;
  HRESULT UserDialog(const Text& tag, const Text& message, Text* answer) override;

  HRESULT GetChildNodes(const Text& tag, const Text& channelPath, Text* children) override;
  HRESULT CreateChild(const Text& child, const Text& channelPath, Text* childTag) override;
  HRESULT DeleteChild(const Text& child, const Text& channelPath, VARIANT_BOOL* deleted) override;
  HRESULT GetDtmForSystemTag(const Text& tag, IDispatch** dtm) override;
  // Agrees for an unknown tag too, and leaves the frame's children as they are.
  HRESULT ReleaseDtmForSystemTag(const Text& tag, VARIANT_BOOL* released) override {
    return Agree(released, u"ReleaseDtmForSystemTag", tag);
  }

  HRESULT OnStartTransaction(const Text& tag, VARIANT_BOOL* started) override {
    return Agree(started, u"OnStartTransaction", tag);
  }
  HRESULT OnAuditTrailEvent(const Text& tag, const Text& event) override {
    return Note(u"OnAuditTrailEvent", tag, event);
  }
  HRESULT OnEndTransaction(const Text& tag, VARIANT_BOOL* ended) override {
    return Agree(ended, u"OnEndTransaction", tag);
  }

  HRESULT ExplorerViewCall7(const Text& a, const Text& b) override { return Note(u"ExplorerViewCall7", a, b); }
  HRESULT ExplorerViewCall9(const Text& a, const Text& b) override { return Note(u"ExplorerViewCall9", a, b); }
  HRESULT ExplorerViewCall10(const Text& a, const Text& b) override { return Note(u"ExplorerViewCall10", a, b); }

 private:
  // Gives the journal's own result if it refuses. The journal is told before the frame is checked,
  // so a call after Disconnect is recorded as well and then fails.
  template <typename... Arguments>
  HRESULT Note(const char16_t* method, const Arguments&... arguments) {
    if (const auto refused = journal_->Called(u"frame", method, arguments...)) return *refused;
    return frame_ ? S_OK : RPC_E_DISCONNECTED;
  }
  // The frame gets its chance to go on even when the journal refused the note, and the DTM still
  // receives the note's result. The chance is left out when the frame is gone or the journal takes
  // the call for a foreign one.
  HRESULT NotePrepared(const char16_t* method, const Text& tag) {
    const HRESULT result = Note(method, tag);
    if (frame_ && !journal_->IsForeignCall(method)) frame_->GoOnIfPrepared();
    return result;
  }
  /// Passes on to the frame's display what has been noted without a failure.
  template <typename Event, typename... Arguments>
  HRESULT Show(HRESULT noted, Event event, const Arguments&... arguments) {
    // A frame without a display is no failure. Whatever the display does, the DTM gets the result
    // of the note.
    if (Succeeded(noted) && frame_ && frame_->display) (frame_->display->*event)(arguments...);
    return noted;
  }
  /// The work, called with the frame, gives the answer.
  template <typename Answer, typename Work, typename... Arguments>
  HRESULT Ask(Answer* answer, const Work& work, const char16_t* method, const Arguments&... arguments) {
    // A null pointer fails before the journal hears of the call.
    if (!answer) return E_POINTER;
    *answer = {};
    // The answer is empty by now, so a refused or disconnected call leaves false, an empty text or
    // null, not what the caller had put there.
    if (const auto refused = journal_->Called(u"frame", method, arguments...)) return *refused;
    if (!frame_) return RPC_E_DISCONNECTED;
    *answer = work(*frame_);
    return S_OK;
  }
  // The frame is not asked, yet it must be connected: after Disconnect the answer stays
  // VARIANT_FALSE.
  template <typename... Arguments>
  HRESULT Agree(VARIANT_BOOL* answer, const char16_t* method, const Arguments&... arguments) {
    return Ask(
        answer, [](Frame&) { return VARIANT_TRUE; }, method, arguments...);
  }

  // Not owned; null once the frame is gone, so it is checked before use.
  Frame* frame_;
  const std::shared_ptr<Journal> journal_;
};

}  // namespace StandIn
