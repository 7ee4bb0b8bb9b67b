#pragma once

#include <atomic>
#include <map>

#include "dtm/FF/CommunicationProvider.h"
#include "dtm/FF/FFXMLBuilder.h"
#include "dtm/FF/FFXMLExtractor.h"

/// How a virtual field device (VFD) is addressed when an FMS connection to it is opened.
enum class EVfdConnectionType : std::int32_t { NetworkManagement = 1, VcrSelector = 2, Tag = 3, FunctionBlocks = 4 };

/// In milliseconds.
struct FFH1TimeLimits {
  std::uint32_t ownership = 5000;
  std::uint32_t connect = 20000;
  std::uint32_t transaction = 5000;
  std::uint32_t disconnect = 5000;
  std::uint32_t initiatePause = 5000;  ///< before a failed initiate is tried once more
};

/// One connection to one address. Behind another one there may be another device.
struct FFH1Link {
  std::uint32_t connectionNumber = 0;  ///< 0 while there is none
  std::uint16_t nodeId = 0;

  bool operator==(const FFH1Link&) const = default;
};

/// The DTM's access to its fieldbus device: each operation is one exchange, over when it returns. FMS services open
/// what they need, the connection to the device and the FMS connection to its VFD, and leave it open for the next.
///
/// Callable from any thread. One at a time has the device: the others wait for it and fail with code 538 in the end.
/// Without an answer an operation fails with code 568, and with 563 when the answer is an FDT communication error.
class CFFH1AccessSynchron {
 public:
  /// The provider must live longer than this.
  explicit CFFH1AccessSynchron(CCommunicationProvider& provider) : provider_(provider) {}

  // To be set while nothing is exchanged.

  void SetTimeLimits(const FFH1TimeLimits& limits) { limits_ = limits; }
  /// VFDs are addressed by their tag unless told otherwise.
  void SetVfdConnectionType(const Text& vfdTag, EVfdConnectionType type) { connectionTypes_[vfdTag] = type; }

  /// From 16 to 255; another one raises code 551.
  void SetDeviceNodeId(std::uint16_t nodeId);

  /// Gives the device to the calling thread for several exchanges; false when it takes too long. A thread may have it
  /// several times. Serves calls meanwhile: the thread that has the device may need this one to get on.
  bool ObtainOwnership(std::uint32_t timeout) { return WaitForAny({&ownership_}, timeout, Serve::Calls) == 0; }
  void ReleaseOwnership() { ownership_.Release(); }

  bool IsConnected() const { return provider_.IsOnline(); }
  FFH1Link GetLink() const { return {provider_.GetConnectionNumber(), nodeId_}; }
  /// From now on FMS services use this link or fail with code 578: they open no other. Without a link they are free
  /// again.
  void KeepToLink(const std::optional<FFH1Link>& link);
  std::optional<FFH1Link> GetKeptLink() const;
  void Connect();
  /// A failure leaves the connection open: end it with Abort.
  void Disconnect();
  /// Does not wait for the device, nor for the thread that has it: that one's exchange fails. Never throws.
  void Abort();

  // System management, over the open connection. False when the service was refused; then the reply is as it was.

  bool SMIdentify(CSmIdentifyResponse& reply, CSmStandardResponse& refusal);
  bool SMFindTag(const CSmQueryPhysicalDevice& query, CSmReplyPhysicalDevice& reply, CSmStandardResponse& refusal);
  bool SMFindTag(const CSmQueryVFD& query, CSmReplyVFD& reply, CSmStandardResponse& refusal);
  bool SMFindTag(const CSmQueryFB& query, CSmReplyFB& reply, CSmStandardResponse& refusal);

  // FMS services. False when the device refused; then the results are as they were.

  /// Without a subindex the whole object is read or written. The data are the bytes in hexadecimal digits.
  bool FMSRead(const Text& vfdTag, std::uint32_t index, std::optional<std::uint32_t> subIndex, Text& data,
               CFmsServiceError& error);
  bool FMSWrite(const Text& vfdTag, std::uint32_t index, std::optional<std::uint32_t> subIndex, const Text& data,
                CFmsServiceError& error);
  bool FMSStatus(const Text& vfdTag, ELogicalStatus& logical, EPhysicalStatus& physical, CFmsServiceError& error);
  bool FMSIdentify(const Text& vfdTag, Text& vendor, Text& modelName, Text& revision, CFmsServiceError& error);
  bool FMSGetOd(const Text& vfdTag, bool allAttributes, bool startFlag, EOdIndexKind kind, std::uint32_t index,
                bool& moreFollows, std::uint8_t& count, Text& data, CFmsServiceError& error);

  // The same services with the answer as it came, whatever it says. Failures are logged and give the empty text.

  Text SMIdentifyRaw();
  Text SMFindTagRaw(const CSmQueryPhysicalDevice& query);
  Text SMFindTagRaw(const CSmQueryVFD& query);
  Text SMFindTagRaw(const CSmQueryFB& query);
  Text FMSStatusRaw(const Text& vfdTag);
  Text FMSIdentifyRaw(const Text& vfdTag);
  Text FMSGetOdRaw(const Text& vfdTag, bool allAttributes, bool startFlag, EOdIndexKind kind, std::uint32_t index);

 private:
  struct Owner;
  struct FmsConnection {
    Text communicationReference;
    std::uint16_t nodeId;
    std::uint32_t connectionNumber;  ///< of the provider's connection that it belongs to
  };

  /// Gives "send" a new invoke id and waits for the response to what it has sent, for as long as the
  /// limit says by then.
  template <typename Send>
  Text Transact(Send send, const std::uint32_t& limit);
  Text Transact(const Text& request);

  // What the services share. "build" makes the request, "read" takes the results from a positive answer.
  template <typename Build>
  Text TransactSm(Build build);
  template <typename Build, typename Reply>
  bool ExecuteSm(Build build, Reply& reply, CSmStandardResponse& refusal,
                 std::source_location place = std::source_location::current());
  template <typename Build>
  Text TransactFms(const Text& vfdTag, Build build);
  template <typename Build, typename Read>
  bool ExecuteFms(const Text& vfdTag, Build build, CFmsServiceError& error, Read read,
                  std::source_location place = std::source_location::current());

  void CheckLink() const;
  Text EnsureFmsConnection(const Text& vfdTag);
  std::optional<FmsConnection> FMSInitiate(const Text& vfdTag, CFmsInitiateError& refusal);
  void FMSAbort(Text vfdTag);
  void ForgetLostConnections();
  Text GetPhysicalDeviceTag(std::uint16_t nodeId);

  CCommunicationProvider& provider_;
  FFH1TimeLimits limits_;
  std::map<Text, EVfdConnectionType> connectionTypes_;
  std::atomic<std::uint16_t> nodeId_ = 0;

  mutable Threading::CCriticalSection linkLock_;
  std::optional<FFH1Link> keptLink_;  ///< under that lock

  Threading::CMutex ownership_;                ///< guards the rest
  std::map<Text, FmsConnection> connections_;  ///< by VFD tag
  Text physicalDeviceTag_;                     ///< of the device with the node id below; empty when it is to be asked
  std::uint16_t identifiedNodeId_ = 0;
};
