#pragma once

#include <list>
#include <memory>
#include <optional>

#include "frame/Device.h"
#include "frame/Journal.h"
#include "interfaces/FdtCommunication.h"
#include "platform/threads/Thread.h"

namespace StandIn {

/// How the device deals with an access.
struct Treatment {
  enum Kind { Answer, Refuse, Ignore, AnswerShort, AnswerLate, AnswerWithNext };
  Kind kind = Answer;
  FmsError error{};         ///< of a refusal
  std::size_t bytes = 0;    ///< that a short answer to a read has
  std::uint32_t delay = 0;  ///< of a late answer, in milliseconds
};

/// The frame's communication component, with the simulated device at its other end. It belongs to the thread that made
/// it, an apartment; calls from other threads arrive there while it serves them. The journal gets a line for each
/// access, such as "device < read 2005".
class Communication final : public ComObject<IFdtCommunication> {
 public:
  explicit Communication(std::shared_ptr<Journal> journal) : journal_(std::move(journal)) {}
  ~Communication() override;

  Device device;

  /// Answers come inside the request instead of from the thread's message loop.
  bool answersAtOnce = false;
  /// Answers connects like a frame of FDT 1.2.1.
  bool isVersion121 = false;
  /// May change each answer on its way to the DTM.
  std::function<void(Text& document)> alter;
  /// Where the documents of both directions are printed, if anywhere.
  std::ostream* documents = nullptr;

  /// How accesses end from now on. The target is an object, "2005" or "MIB:401"; "*" for all objects; or a service by
  /// its name in the journal, such as "connect" or "initiate". False when it is none of these.
  bool Treat(const Text& target, const Treatment& treatment);
  /// The same for one access only: the next one, or that which the journal is just telling of.
  void TreatOnce(const Treatment& treatment) { once_ = treatment; }
  void TreatAllWell() { treatments_.clear(); }

  /// Tells the DTM that its connection is gone.
  void BreakConnection();
  /// Forgets what the DTM left open.
  void CloseConnections() { connections_.clear(); }
  /// Whether the DTM is just taking an answer, or the news of an abort: what it calls meanwhile, it has to finish
  /// first.
  bool IsAnswering() const { return answering_ > 0; }

  HRESULT Abort(const Text& request) override;
  HRESULT ConnectRequest(IFdtCommunicationEvents* callback, const Text& invokeId, const Text& protocolId,
                         const Text& request, VARIANT_BOOL* accepted) override;
  HRESULT DisconnectRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) override;
  HRESULT TransactionRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) override;
  HRESULT GetSupportedProtocols(Text* protocols) override;
  HRESULT SequenceBegin(const Text& sequence, VARIANT_BOOL* accepted) override;
  HRESULT SequenceStart(const Text& sequence, VARIANT_BOOL* accepted) override;
  HRESULT SequenceEnd(const Text& sequence, VARIANT_BOOL* accepted) override;

 private:
  /// The link to the device, or an FMS connection to one of its VFDs over that link.
  struct Connection {
    ComPtr<IFdtCommunicationEvents> callback;
    Text link;    ///< the link's own reference
    Text vfdTag;  ///< empty for the link itself
  };
  struct Response {
    HRESULT (IFdtCommunicationEvents::*event)(const Text& invokeId, const Text& response);
    Text invokeId;
    Text reference;  ///< of the connection that it goes to
    Text document;
    bool isLast;  ///< the connection ends with it
  };

  /// Whether the request, which is the first element of the document, went to the device.
  bool Forward(const Text& document, const Text& invokeId, decltype(Response::event) event,
               const Text& newReference = {});
  void Deliver(const Response& response, const Treatment& treatment);
  void Send(const Response& response);
  void Close(const Text& reference);
  HRESULT RefuseSequence(const char16_t* method, VARIANT_BOOL* accepted);
  Treatment FindTreatment(const Text& object, const Text& service) const;

  const std::shared_ptr<Journal> journal_;
  std::map<Text, Connection> connections_;  ///< by their references
  std::map<Text, Treatment> treatments_;    ///< by their targets
  std::optional<Treatment> once_;
  std::optional<Response> heldBack_;  ///< until the next request comes
  int answering_ = 0;
  Dispatcher loop_;
  Event closing_{true};
  std::list<Thread> delays_;  ///< one for each late answer
};

}  // namespace StandIn
