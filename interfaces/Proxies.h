/*
 * Gives each interface that crosses threads a proxy class, whose methods pass their arguments to
 * the base's Call with a pointer to the interface method they override. The constants beside the
 * classes register them, and RemoteObject::QueryInterface searches that register by interface id
 * when another thread than the object's own asks for an interface. Without an entry the request
 * ends in REGDB_E_IIDNOTREG, even if the object has the interface. A method added to one of these
 * interfaces needs its override here too.
 */
#pragma once

#include "interfaces/DtmInterfaces.h"
#include "interfaces/FdtDtm.h"
#include "platform/com/Proxy.h"

// The interfaces that are called from other threads than their objects' own: the frame's and the controls'. What calls
// them so, or hands an object out, includes this header in one of its sources; that registers the proxies.

struct FdtCommunicationProxy : Proxy<IFdtCommunication> {
  // There is no flag for acceptance here, so the HRESULT is all that the caller learns, such as
  // RPC_E_DISCONNECTED when the object's apartment has ended.
  HRESULT Abort(const Text& request) override { return Call(&Interface::Abort, request); }
  // The callback belongs to the caller's side but is called from the other one, so
  // IFdtCommunicationEvents needs a proxy class of its own, which follows below.
  HRESULT ConnectRequest(IFdtCommunicationEvents* callback, const Text& invokeId, const Text& protocolId,
                         const Text& request, VARIANT_BOOL* accepted) override {
    return Call(&Interface::ConnectRequest, callback, invokeId, protocolId, request, accepted);
  }
  HRESULT DisconnectRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) override {
    return Call(&Interface::DisconnectRequest, invokeId, request, accepted);
  }
  // The flag tells only whether the request was taken. The answer itself arrives through
  // OnTransactionResponse under the same invokeId.
  HRESULT TransactionRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) override {
    return Call(&Interface::TransactionRequest, invokeId, request, accepted);
  }
  HRESULT GetSupportedProtocols(Text* protocols) override { return Call(&Interface::GetSupportedProtocols, protocols); }
  // The three sequence calls have the same signature. Only the member pointer tells them apart,
  // and a mixed-up one would still compile.
  HRESULT SequenceBegin(const Text& sequence, VARIANT_BOOL* accepted) override {
    return Call(&Interface::SequenceBegin, sequence, accepted);
  }
  HRESULT SequenceStart(const Text& sequence, VARIANT_BOOL* accepted) override {
    return Call(&Interface::SequenceStart, sequence, accepted);
  }
  HRESULT SequenceEnd(const Text& sequence, VARIANT_BOOL* accepted) override {
    return Call(&Interface::SequenceEnd, sequence, accepted);
  }
};
// Being inline, this is one object however many sources of a module include the header; a plain
// const would register the class once for each of them. Its constructor enters the class and its
// destructor takes it out again.
inline const ProxyClass<FdtCommunicationProxy> fdtCommunicationProxy;

// Works in the opposite direction to the class above: the object behind it is the callback given
// to ConnectRequest. A thread that waits in RemoteObject::Call serves incoming calls, so a
// response can arrive before the request itself has returned.
struct FdtCommunicationEventsProxy : Proxy<IFdtCommunicationEvents> {
  HRESULT OnAbort(const Text& communicationReference) override {
    return Call(&Interface::OnAbort, communicationReference);
  }
  HRESULT OnConnectResponse(const Text& invokeId, const Text& response) override {
    return Call(&Interface::OnConnectResponse, invokeId, response);
  }
  HRESULT OnDisconnectResponse(const Text& invokeId, const Text& response) override {
    return Call(&Interface::OnDisconnectResponse, invokeId, response);
  }
  HRESULT OnTransactionResponse(const Text& invokeId, const Text& response) override {
    return Call(&Interface::OnTransactionResponse, invokeId, response);
  }
};
inline const ProxyClass<FdtCommunicationEventsProxy> fdtCommunicationEventsProxy;

// A separate interface id needs a separate registration. If the callback object lacks this
// interface, the query already fails in the object's own apartment, before a proxy is looked for.
struct FdtCommunicationEvents2Proxy : Proxy<IFdtCommunicationEvents2> {
  HRESULT OnConnectResponse2(const Text& invokeId, const Text& connectResponse, const Text& response) override {
    return Call(&Interface::OnConnectResponse2, invokeId, connectResponse, response);
  }
};
inline const ProxyClass<FdtCommunicationEvents2Proxy> fdtCommunicationEvents2Proxy;

struct FdtContainerProxy : Proxy<IFdtContainer> {
  // The frame may call Save from inside this call. The waiting thread serves it, so the caller
  // must be ready to be entered again before SaveRequest returns and must not hold a lock that
  // saving needs.
  HRESULT SaveRequest(const Text& systemTag, VARIANT_BOOL* accepted) override {
    return Call(&Interface::SaveRequest, systemTag, accepted);
  }
  // Two things have to hold before the data set counts as locked: the HRESULT is a success and the
  // flag is true. If the frame's apartment has ended, the frame never sees the call, so the flag
  // alone says nothing.
  HRESULT LockDataSet(const Text& systemTag, VARIANT_BOOL* locked) override {
    return Call(&Interface::LockDataSet, systemTag, locked);
  }
  HRESULT UnlockDataSet(const Text& systemTag, VARIANT_BOOL* unlocked) override {
    return Call(&Interface::UnlockDataSet, systemTag, unlocked);
  }
  HRESULT GetXMLSchemaPath(Text* folder) override { return Call(&Interface::GetXMLSchemaPath, folder); }
};
inline const ProxyClass<FdtContainerProxy> fdtContainerProxy;

// Events are calls like the others: the sender waits until the frame has handled them, so a slow
// frame holds up the thread that reports.
struct DtmEventsProxy : Proxy<IDtmEvents> {
  HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) override {
    return Call(&Interface::OnParameterChanged, systemTag, parameter);
  }
  HRESULT OnErrorMessage(const Text& systemTag, const Text& message) override {
    return Call(&Interface::OnErrorMessage, systemTag, message);
  }
  HRESULT OnProgress(const Text& systemTag, const Text& title, std::uint16_t percent, VARIANT_BOOL show) override {
    return Call(&Interface::OnProgress, systemTag, title, percent, show);
  }
  HRESULT OnUploadFinished(const Text& invokeId, VARIANT_BOOL success) override {
    return Call(&Interface::OnUploadFinished, invokeId, success);
  }
  HRESULT OnDownloadFinished(const Text& invokeId, VARIANT_BOOL success) override {
    return Call(&Interface::OnDownloadFinished, invokeId, success);
  }
  HRESULT OnApplicationClosed(const Text& invokeId) override { return Call(&Interface::OnApplicationClosed, invokeId); }
  HRESULT OnFunctionChanged(const Text& systemTag) override { return Call(&Interface::OnFunctionChanged, systemTag); }
  HRESULT OnChannelFunctionChanged(const Text& channelPath) override {
    return Call(&Interface::OnChannelFunctionChanged, channelPath);
  }
  HRESULT OnPrint(const Text& systemTag, const Text& functionCall) override {
    return Call(&Interface::OnPrint, systemTag, functionCall);
  }
  HRESULT OnNavigation(const Text& systemTag) override { return Call(&Interface::OnNavigation, systemTag); }
  HRESULT OnOnlineStateChanged(const Text& systemTag, VARIANT_BOOL online) override {
    return Call(&Interface::OnOnlineStateChanged, systemTag, online);
  }
  HRESULT OnPreparedToRelease(const Text& systemTag) override {
    return Call(&Interface::OnPreparedToRelease, systemTag);
  }
  HRESULT OnPreparedToReleaseCommunication(const Text& systemTag) override {
    return Call(&Interface::OnPreparedToReleaseCommunication, systemTag);
  }
  HRESULT OnInvokedFunctionFinished(const Text& invokeId, VARIANT_BOOL success) override {
    return Call(&Interface::OnInvokedFunctionFinished, invokeId, success);
  }
  // IScanResponseEvents has a method of the same name and parameters. Interface stands for
  // IDtmEvents here, so this pointer leads to the right one.
  HRESULT OnScanResponse(const Text& invokeId, const Text& scanResult) override {
    return Call(&Interface::OnScanResponse, invokeId, scanResult);
  }
};
inline const ProxyClass<DtmEventsProxy> dtmEventsProxy;

// A frame without IDtmEvents2 refuses the query for it, which leaves the caller with
// IDtmEvents::OnOnlineStateChanged.
struct DtmEvents2Proxy : Proxy<IDtmEvents2> {
  HRESULT OnStateChanged(const Text& systemTag, const Text& transition) override {
    return Call(&Interface::OnStateChanged, systemTag, transition);
  }
};
inline const ProxyClass<DtmEvents2Proxy> dtmEvents2Proxy;

struct FdtActiveXProxy : Proxy<IFdtActiveX> {
  // If the frame creates the control within this call, the control may already turn to the DTM
  // while the DTM's thread waits here. That works because the wait serves calls.
  HRESULT OpenActiveXControlRequest(const Text& systemTag, const Text& functionCall, VARIANT_BOOL* opened) override {
    return Call(&Interface::OpenActiveXControlRequest, systemTag, functionCall, opened);
  }
  HRESULT CloseActiveXControlRequest(const Text& invokeId, VARIANT_BOOL* closed) override {
    return Call(&Interface::CloseActiveXControlRequest, invokeId, closed);
  }
};
inline const ProxyClass<FdtActiveXProxy> fdtActiveXProxy;

struct FdtDialogProxy : Proxy<IFdtDialog> {
  // The wait has no time limit and lasts until the user answers. The calling thread goes on
  // serving calls, so state that was read before the dialog may have changed after it.
  HRESULT UserDialog(const Text& systemTag, const Text& message, Text* answer) override {
    return Call(&Interface::UserDialog, systemTag, message, answer);
  }
};
inline const ProxyClass<FdtDialogProxy> fdtDialogProxy;

struct FdtTopologyProxy : Proxy<IFdtTopology> {
  HRESULT GetChildNodes(const Text& systemTag, const Text& channelPath, Text* children) override {
    return Call(&Interface::GetChildNodes, systemTag, channelPath, children);
  }
  HRESULT CreateChild(const Text& child, const Text& channelPath, Text* childSystemTag) override {
    return Call(&Interface::CreateChild, child, channelPath, childSystemTag);
  }
  HRESULT DeleteChild(const Text& child, const Text& channelPath, VARIANT_BOOL* deleted) override {
    return Call(&Interface::DeleteChild, child, channelPath, deleted);
  }
  // The result is an object of another thread, reached through the proxy for IDispatch that
  // Apartment.cpp registers. Each further interface that the caller asks of it needs a registered
  // proxy class as well.
  HRESULT GetDtmForSystemTag(const Text& systemTag, IDispatch** dtm) override {
    return Call(&Interface::GetDtmForSystemTag, systemTag, dtm);
  }
  HRESULT ReleaseDtmForSystemTag(const Text& systemTag, VARIANT_BOOL* released) override {
    return Call(&Interface::ReleaseDtmForSystemTag, systemTag, released);
  }
};
inline const ProxyClass<FdtTopologyProxy> fdtTopologyProxy;

// The calls carry the system tag but no id of a transaction, so overlapping transactions of one
// DTM could not be told apart.
struct DtmAuditTrailEventsProxy : Proxy<IDtmAuditTrailEvents> {
  HRESULT OnStartTransaction(const Text& systemTag, VARIANT_BOOL* started) override {
    return Call(&Interface::OnStartTransaction, systemTag, started);
  }
  HRESULT OnAuditTrailEvent(const Text& systemTag, const Text& event) override {
    return Call(&Interface::OnAuditTrailEvent, systemTag, event);
  }
  HRESULT OnEndTransaction(const Text& systemTag, VARIANT_BOOL* ended) override {
    return Call(&Interface::OnEndTransaction, systemTag, ended);
  }
};
inline const ProxyClass<DtmAuditTrailEventsProxy> dtmAuditTrailEventsProxy;

// Registered beside DtmEventsProxy in spite of the equal method, because proxies are found by
// interface id alone.
struct ScanResponseEventsProxy : Proxy<IScanResponseEvents> {
  HRESULT OnScanResponse(const Text& invokeId, const Text& scanResult) override {
    return Call(&Interface::OnScanResponse, invokeId, scanResult);
  }
};
inline const ProxyClass<ScanResponseEventsProxy> scanResponseEventsProxy;

struct ExplorerViewHostProxy : Proxy<IExplorerViewHost> {
  HRESULT ExplorerViewCall7(const Text& a, const Text& b) override { return Call(&Interface::ExplorerViewCall7, a, b); }
  HRESULT ExplorerViewCall9(const Text& a, const Text& b) override { return Call(&Interface::ExplorerViewCall9, a, b); }
  HRESULT ExplorerViewCall10(const Text& a, const Text& b) override {
    return Call(&Interface::ExplorerViewCall10, a, b);
  }
};
inline const ProxyClass<ExplorerViewHostProxy> explorerViewHostProxy;

struct DtmActiveXControlProxy : Proxy<IDtmActiveXControl> {
  // IUnknown needs no proxy class, since RemoteObject answers for it itself. The other interfaces
  // that the control asks of the DTM across threads do need one.
  HRESULT Init(const Text& invokeId, const Text& functionCall, IUnknown* dtm, VARIANT_BOOL* accepted) override {
    return Call(&Interface::Init, invokeId, functionCall, dtm, accepted);
  }
  HRESULT PrepareToRelease(VARIANT_BOOL* accepted) override { return Call(&Interface::PrepareToRelease, accepted); }
};
inline const ProxyClass<DtmActiveXControlProxy> dtmActiveXControlProxy;

struct UpdateUIProxy : Proxy<IUpdateUI> {
  // The kind is one of the UpdateKind values and decides how the text in data is read. The sender
  // waits for the control, which may call back meanwhile, for instance to fetch the parameter
  // whose id came with kValueChanged.
  HRESULT UpdateUI(std::int32_t kind, const Variant& data) override { return Call(&Interface::UpdateUI, kind, data); }
};
inline const ProxyClass<UpdateUIProxy> updateUIProxy;
