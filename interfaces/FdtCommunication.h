#pragma once

#include "platform/com/Object.h"

// How a DTM reaches its device: through the frame's communication component, or through a channel of another DTM.
// A request returns at once; its response comes later as an event that carries the request's invoke id, and may come
// before the request has returned. Requests and responses are XML documents.

/// The FOUNDATION fieldbus H1 protocol, as the FDT documents and ConnectRequest name it. Compare it ignoring case.
constexpr char16_t kFFH1ProtocolId[] = u"036D1691-387B-11D4-86E1-00E0987270B9";

/// Implemented by whoever sends requests.
struct IFdtCommunicationEvents : IDispatch {
  static constexpr GUID IID = u"{036D1485-387B-11D4-86E1-00E0987270B9}"_guid;

  /// The connection is gone, and every request on it.
  virtual HRESULT OnAbort(const Text& communicationReference) = 0;
  virtual HRESULT OnConnectResponse(const Text& invokeId, const Text& response) = 0;
  virtual HRESULT OnDisconnectResponse(const Text& invokeId, const Text& response) = 0;
  virtual HRESULT OnTransactionResponse(const Text& invokeId, const Text& response) = 0;
};

/// Asked for by components of FDT 1.2.1, which use it in place of IFdtCommunicationEvents::OnConnectResponse.
struct IFdtCommunicationEvents2 : IDispatch {
  static constexpr GUID IID = u"{7A0AEF6A-A9E7-4673-8F45-01B8AC28F55D}"_guid;

  virtual HRESULT OnConnectResponse2(const Text& invokeId, const Text& connectResponse, const Text& response) = 0;
};

/// A request was accepted when the call succeeded and its out-argument is VARIANT_TRUE.
struct IFdtCommunication : IDispatch {
  static constexpr GUID IID = u"{039ECFC4-9CA8-44E6-944D-B37F288A34D8}"_guid;

  /// Ends the connection that the document names at once; the outcome is of no interest.
  virtual HRESULT Abort(const Text& request) = 0;
  /// The callback gets the events of this connection and is kept until the connection has ended.
  virtual HRESULT ConnectRequest(IFdtCommunicationEvents* callback, const Text& invokeId, const Text& protocolId,
                                 const Text& request, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT DisconnectRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT TransactionRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT GetSupportedProtocols(Text* protocols) = 0;
  virtual HRESULT SequenceBegin(const Text& sequence, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT SequenceStart(const Text& sequence, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT SequenceEnd(const Text& sequence, VARIANT_BOOL* accepted) = 0;
};
