#include <algorithm>

#include "dtm/documents/Channel.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

using enum DtmCallCondition;

IChannelCommunicationHandler& CChannel::Communication() const {
  if (!owner_.communication) throw CBaseException(Here(), 528);
  return *owner_.communication;
}

HRESULT CChannel::Abort(const Text& communicationReference) {
  return Serve(CommunicationAbort, [&] { Communication().Abort(communicationReference); });
}

HRESULT CChannel::ConnectRequest(IFdtCommunicationEvents* callback, const Text& invokeId, const Text& protocolId,
                                 const Text& request, VARIANT_BOOL* accepted) {
  return Answer(CommunicationConnectRequest, accepted, [&] {
    IChannelCommunicationHandler& communication = Communication();
    if (!IsProtocolSupported(protocolId)) throw CBaseException(Here(), 557, protocolId);
    return communication.ConnectRequest(callback, invokeId, protocolId, request);
  });
}

HRESULT CChannel::DisconnectRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) {
  return Answer(CommunicationDisconnectRequest, accepted,
                [&] { return Communication().DisconnectRequest(invokeId, request); });
}

HRESULT CChannel::TransactionRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) {
  return Answer(CommunicationTransactionRequest, accepted,
                [&] { return Communication().TransactionRequest(invokeId, request); });
}

HRESULT CChannel::GetSupportedProtocols(Text* protocols) {
  return Answer(CommunicationGetSupportedProtocols, protocols, [&] {
    Text answer;
    GetSupportedProtocolsXML(&answer);
    return answer;
  });
}

HRESULT CChannel::SequenceBegin(const Text& sequence, VARIANT_BOOL* accepted) {
  return Answer(CommunicationSequenceBegin, accepted, [&] { return Communication().SequenceBegin(sequence); });
}

HRESULT CChannel::SequenceStart(const Text& sequence, VARIANT_BOOL* accepted) {
  return Answer(CommunicationSequenceStart, accepted, [&] { return Communication().SequenceStart(sequence); });
}

HRESULT CChannel::SequenceEnd(const Text& sequence, VARIANT_BOOL* accepted) {
  return Answer(CommunicationSequenceEnd, accepted, [&] { return Communication().SequenceEnd(sequence); });
}

HRESULT CChannel::ScanRequest(const Text& invokeId, VARIANT_BOOL* accepted) {
  return Answer(SubTopologyScanRequest, accepted, [&] { return Communication().SubTopologyScanRequest(invokeId); });
}

HRESULT CChannel::ScanRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) {
  return Answer(ChannelScanRequest, accepted, [&] { return Communication().ChannelScanRequest(invokeId, request); });
}

HRESULT CChannel::CancelAction(const Text& invokeId, VARIANT_BOOL* canceled) {
  return Answer(ChannelScanCancelAction, canceled, [&] { return Communication().CancelAction(invokeId); });
}

HRESULT CChannel::ValidateAddChild(const Text& child, VARIANT_BOOL* allowed) {
  return Answer(SubTopologyValidateAddChild, allowed, [&] {
    CDTMProxy proxy(owner_.frame, child);
    const CDTMParameterDocument parameters = proxy.GetParameterDocument();
    const std::vector<XmlNode> protocols =
        parameters.GetDocument().SelectNodes(u"//fdt:DtmDeviceType/fdt:BusCategories/fdt:BusCategory");
    // Protocols that the child offers to others do not help it to be reached.
    const bool canReachChild = std::ranges::any_of(protocols, [&](const XmlNode& protocol) {
      const Text type = CXMLUtilities::GetNodeValue(protocol, u"./fdt:CommunicationTypeEntry/@communicationType");
      return (type.empty() || type == CommunicationTypeToString(1)) &&
             IsProtocolSupported(protocol.GetAttribute(u"busCategory"));
    });
    if (!canReachChild) throw CBaseException(Here(), 557);
    return owner_.handler && owner_.handler->ValidateChild(channelId_, proxy, true);
  });
}

HRESULT CChannel::ValidateRemoveChild(const Text& child, VARIANT_BOOL* allowed) {
  return Answer(SubTopologyValidateRemoveChild, allowed, [&] {
    CDTMProxy proxy(owner_.frame, child);
    return owner_.handler && owner_.handler->ValidateChild(channelId_, proxy, false);
  });
}

void CChannel::ChangeChild(const Text& systemTag, bool added) {
  CDTMProxy child(owner_.frame, systemTag);
  if (owner_.handler) owner_.handler->OnChildChanged(channelId_, child, added);
}

HRESULT CChannel::OnAddChild(const Text& child) {
  return Serve(SubTopologyOnAddChild, [&] { ChangeChild(child, true); });
}

HRESULT CChannel::OnRemoveChild(const Text& child) {
  return Serve(SubTopologyOnRemoveChild, [&] { ChangeChild(child, false); });
}

HRESULT CChannel::SetChildrenAddresses(const Text& devices, Text* addressedDevices) {
  return Answer(SubTopologySetChildrenAddresses, addressedDevices, [&] {
    if (!owner_.handler) throw CBaseException(Here(), 528);
    CDtmDeviceList list(devices);
    owner_.handler->SetChildrenAddresses(channelId_, list);
    const Text answer = list.GetXML();
    GetXMLLoader().Validate(Here(), answer);
    return answer;
  });
}

HRESULT CChannel::QueryFunctionBlockFlag(const Text&, VARIANT_BOOL* flag) {
  return Answer(FunctionBlockData, flag, [] { return false; });
}

HRESULT CChannel::GetFailSafeData(const Text&, Text* data) {
  return Answer(FunctionBlockData, data, [] {
    return Text(
        u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTFailSafeDataSchema.xml'"
        u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml'/>");
  });
}
