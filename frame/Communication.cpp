#include "frame/Communication.h"

#include <algorithm>

#include "frame/Services.h"
#include "interfaces/Proxies.h"

namespace StandIn {

namespace {

constexpr char16_t kNamespace[] = u"x-schema:FdtFFH1CommunicationSchema.xml";
constexpr char16_t kReference[] = u"fftypes:communicationReference";

/// The request in a document; empty when it is none of the schema's.
XmlNode FindRequest(const Text& document) {
  try {
    const XmlNode root = XmlDocument::Parse(document).DocumentElement();
    return root.NamespaceUri() == kNamespace ? root.FirstChild() : XmlNode();
  } catch (const XmlParseError&) {
    return {};
  }
}

const Service* FindService(std::u16string_view word, const char16_t* Service::*column) {
  const auto service = std::ranges::find(kServices, word, column);
  return service == kServices.end() ? nullptr : &*service;
}

bool IsProtocol(std::u16string_view id) { return GUID::Parse(id) == GUID::Parse(kFFH1ProtocolId); }

constexpr char16_t kConnectResponse[] =
    u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTConnectResponseSchema.xml'"
    u" xmlns:dtmInfo='x-schema:DTMInformationSchema.xml'><ParentVersion>"
    u"<dtmInfo:FDTVersion major='1' minor='2' release='1' build='0'/></ParentVersion></FDT>";

}  // namespace

Communication::~Communication() {
  closing_.Set();
  for (const Thread& delay : delays_) WaitForAny({&delay.Ended()});
}

bool Communication::Treat(const Text& target, const Treatment& treatment) {
  const auto isNumber = [](std::u16string_view word) {
    return !word.empty() && std::ranges::all_of(word, [](char16_t c) { return c >= u'0' && c <= u'9'; });
  };
  const Text managed = Text(Device::kManagementTag) + u":";
  const bool isObject = isNumber(target.starts_with(managed) ? target.substr(managed.size()) : target);
  if (target == u"*") {
    std::erase_if(treatments_, [](const auto& entry) { return !FindService(entry.first, &Service::name); });
  } else if (!isObject && !FindService(target, &Service::name)) {
    return false;
  }
  treatments_[target] = treatment;
  return true;
}

Treatment Communication::FindTreatment(const Text& object, const Text& service) const {
  auto found = treatments_.find(object.empty() ? service : object);
  if (found == treatments_.end() && !object.empty()) found = treatments_.find(u"*");
  return found == treatments_.end() ? Treatment{} : found->second;
}

void Communication::BreakConnection() {
  ++answering_;
  for (const auto& [reference, connection] : std::exchange(connections_, {})) {
    if (reference != connection.link) continue;
    journal_->Answered(u"OnAbort", connection.callback->OnAbort(reference));
  }
  --answering_;
}

HRESULT Communication::Abort(const Text& request) {
  if (const auto refused = journal_->Called(u"frame", u"Abort")) return *refused;
  if (const XmlNode abort = FindRequest(request)) Close(abort.GetAttribute(kReference));
  return S_OK;
}

HRESULT Communication::ConnectRequest(IFdtCommunicationEvents* callback, const Text& invokeId, const Text& protocolId,
                                      const Text& request, VARIANT_BOOL* accepted) {
  if (!accepted) return E_POINTER;
  *accepted = VARIANT_FALSE;
  if (const auto refused = journal_->Called(u"frame", u"ConnectRequest")) return *refused;
  if (!callback || !IsProtocol(protocolId)) return S_OK;
  const Text reference = NewGuid().ToText().substr(1, 36);
  connections_[reference] = {callback, reference, {}};
  if (Forward(request, invokeId, &IFdtCommunicationEvents::OnConnectResponse, reference)) {
    *accepted = VARIANT_TRUE;
  } else {
    Close(reference);
  }
  return S_OK;
}

HRESULT Communication::DisconnectRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) {
  if (!accepted) return E_POINTER;
  *accepted = VARIANT_FALSE;
  if (const auto refused = journal_->Called(u"frame", u"DisconnectRequest")) return *refused;
  if (Forward(request, invokeId, &IFdtCommunicationEvents::OnDisconnectResponse)) *accepted = VARIANT_TRUE;
  return S_OK;
}

HRESULT Communication::TransactionRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) {
  if (!accepted) return E_POINTER;
  *accepted = VARIANT_FALSE;
  if (journal_->IsForeignCall(u"TransactionRequest")) return E_UNEXPECTED;
  // The journal tells of the access itself, unless the request gets no further than the frame.
  const bool isRefused = journal_->Refusal(u"TransactionRequest").has_value();
  if (!isRefused && Forward(request, invokeId, &IFdtCommunicationEvents::OnTransactionResponse)) {
    *accepted = VARIANT_TRUE;
    return S_OK;
  }
  return journal_->Called(u"frame", u"TransactionRequest").value_or(S_OK);
}

bool Communication::Forward(const Text& document, const Text& invokeId, decltype(Response::event) event,
                            const Text& newReference) {
  if (documents) *documents << "request  " << Printed(document) << std::endl;
  const XmlNode request = FindRequest(document);
  const Service* const service = request ? FindService(request.Name(), &Service::element) : nullptr;
  const Text reference = newReference.empty() && request ? request.GetAttribute(kReference) : newReference;
  const auto found = connections_.find(reference);
  if (!service || found == connections_.end()) return false;
  const Connection connection = found->second;

  Exchange exchange{request, device, reference, connection.vfdTag};
  journal_->Add(Text(u"device < ") + service->name + service->subject(exchange));
  const Treatment treatment = std::exchange(once_, {}).value_or(FindTreatment(exchange.Object(), service->name));
  if (treatment.kind == Treatment::AnswerShort) exchange.limit = treatment.bytes;
  Text answer;
  try {
    if (treatment.kind == Treatment::Refuse) throw treatment.error;
    answer = service->answer(exchange);
  } catch (const FmsError& error) {
    answer = service->refusal(exchange, error);
  }
  if (!exchange.newReference.empty()) {
    connections_[exchange.newReference] = {connection.callback, connection.link, exchange.vfdTag};
  }
  Deliver({event, invokeId, reference, ResponseDocument(answer), exchange.closes}, treatment);
  return true;
}

void Communication::Deliver(const Response& response, const Treatment& treatment) {
  const auto send = [this, response] { Send(response); };
  if (const auto overdue = std::exchange(heldBack_, {})) Deliver(*overdue, {});
  if (treatment.kind == Treatment::Ignore) return;
  if (treatment.kind == Treatment::AnswerWithNext) {
    heldBack_ = response;
  } else if (treatment.kind == Treatment::AnswerLate) {
    delays_.push_back(StartThread([this, send, delay = treatment.delay] {
      if (WaitForAny({&closing_}, delay) == WAIT_TIMEOUT) loop_.Post(send);
    }));
  } else if (answersAtOnce) {
    send();
  } else {
    loop_.Post(send);
  }
}

void Communication::Send(const Response& response) {
  const auto found = connections_.find(response.reference);
  if (found == connections_.end()) return;  // ended meanwhile, and its answers with it
  const auto callback = found->second.callback;
  Text document = response.document;
  if (alter) alter(document);
  if (documents) *documents << "response " << Printed(document) << std::endl;
  ComPtr<IFdtCommunicationEvents2> callback2;
  if (isVersion121 && response.event == &IFdtCommunicationEvents::OnConnectResponse) {
    callback->QueryInterface(IFdtCommunicationEvents2::IID, callback2.Receive());
  }
  ++answering_;
  if (callback2) {
    callback2->OnConnectResponse2(response.invokeId, kConnectResponse, document);
  } else {
    ((*callback).*response.event)(response.invokeId, document);
  }
  --answering_;
  if (response.isLast) Close(response.reference);
}

void Communication::Close(const Text& reference) {
  std::erase_if(connections_,
                [&](const auto& entry) { return entry.first == reference || entry.second.link == reference; });
}

HRESULT Communication::GetSupportedProtocols(Text* protocols) {
  if (!protocols) return E_POINTER;
  *protocols = nullptr;
  if (const auto refused = journal_->Called(u"frame", u"GetSupportedProtocols")) return *refused;
  *protocols = Text(
                   u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml'"
                   u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories><fdt:BusCategory busCategory='") +
               kFFH1ProtocolId + u"'/></fdt:BusCategories></FDT>";
  return S_OK;
}

// An H1 link has no sequences.
HRESULT Communication::SequenceBegin(const Text&, VARIANT_BOOL* accepted) {
  return RefuseSequence(u"SequenceBegin", accepted);
}
HRESULT Communication::SequenceStart(const Text&, VARIANT_BOOL* accepted) {
  return RefuseSequence(u"SequenceStart", accepted);
}
HRESULT Communication::SequenceEnd(const Text&, VARIANT_BOOL* accepted) {
  return RefuseSequence(u"SequenceEnd", accepted);
}
HRESULT Communication::RefuseSequence(const char16_t* method, VARIANT_BOOL* accepted) {
  if (!accepted) return E_POINTER;
  *accepted = VARIANT_FALSE;
  return journal_->Called(u"frame", method).value_or(S_OK);
}

}  // namespace StandIn
