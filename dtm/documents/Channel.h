#pragma once

#include <optional>

#include "dtm/documents/ChannelHandlers.h"
#include "dtm/foundation/FdtCalls.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/IPersistenceManager.h"
#include "interfaces/FdtChannel.h"

/// What a channel is there for; they may be combined.
enum EChannelCapability : std::uint32_t { kCommunicationChannel = 1, kModuleSlotChannel = 2, kProcessValueChannel = 4 };

/// What a channel needs of its DTM, and who does the work that only a certain channel can do. Either handler may be
/// missing.
struct ChannelOwner {
  /// Keeps the rest alive: a frame may hold a channel longer than its DTM, whose state then refuses the calls.
  ComPtr<IUnknown> dtm;
  const IDTMStatus& status;
  IDTMNotification& notification;
  IContainerServices& frame;
  IPersistenceManager& dataSet;
  IChannelHandler* handler = nullptr;
  IChannelCommunicationHandler* communication = nullptr;
};

/// A connection point of the device, as the frame sees it: a process value, or a way to other devices. Its tag and its
/// link to the frame are kept in the DTM's data set. The capabilities decide which interfaces it offers.
class CChannel final
    : public ComObject<IChannelConfiguration, IFdtChannel, IFdtChannelSubTopology, IFdtChannelSubTopology2,
                       IFdtCommunication, IFdtFunctionBlockData, IFdtChannelScan>,
      private CFdtCalls {
 public:
  CChannel(std::uint32_t capabilities, const ChannelOwner& owner);

  HRESULT QueryInterface(const GUID& iid, void** object) override;

  // IChannelConfiguration
  HRESULT SetParameterXML(const Text& parameters) override;
  HRESULT GetParameterXML(Text* parameters) override;
  HRESULT IsChannelProtected(VARIANT_BOOL* isProtected) override;
  HRESULT GetCapabilityFlags(std::uint32_t* flags) override;
  HRESULT GetChannelId(Text* id) override;
  HRESULT SetChannelId(const Text& id) override;
  HRESULT GetChannelTag(Text* tag) override;
  HRESULT SetChannelTag(const Text& tag) override;
  HRESULT GetSupportedProtocolsXML(Text* protocols) override;
  HRESULT AddSupportedProtocol(const Text& protocolId, const Text& name) override;

  // IFdtChannel
  HRESULT GetChannelPath(Text* path) override;
  HRESULT GetChannelParameters(const Text& parameterPath, const Text& protocolId, Text* parameters) override;
  HRESULT SetChannelParameters(const Text& parameterPath, const Text& protocolId, const Text& parameters,
                               VARIANT_BOOL* accepted) override;

  // IFdtCommunication
  HRESULT Abort(const Text& communicationReference) override;
  HRESULT ConnectRequest(IFdtCommunicationEvents* callback, const Text& invokeId, const Text& protocolId,
                         const Text& request, VARIANT_BOOL* accepted) override;
  HRESULT DisconnectRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) override;
  HRESULT TransactionRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) override;
  HRESULT GetSupportedProtocols(Text* protocols) override;
  HRESULT SequenceBegin(const Text& sequence, VARIANT_BOOL* accepted) override;
  HRESULT SequenceStart(const Text& sequence, VARIANT_BOOL* accepted) override;
  HRESULT SequenceEnd(const Text& sequence, VARIANT_BOOL* accepted) override;

  // IFdtChannelSubTopology and IFdtChannelSubTopology2
  HRESULT ScanRequest(const Text& invokeId, VARIANT_BOOL* accepted) override;
  HRESULT ValidateAddChild(const Text& child, VARIANT_BOOL* allowed) override;
  HRESULT ValidateRemoveChild(const Text& child, VARIANT_BOOL* allowed) override;
  HRESULT OnAddChild(const Text& child) override;
  HRESULT OnRemoveChild(const Text& child) override;
  HRESULT SetChildrenAddresses(const Text& devices, Text* addressedDevices) override;

  // IFdtChannelScan
  HRESULT ScanRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) override;
  HRESULT CancelAction(const Text& invokeId, VARIANT_BOOL* canceled) override;

  // IFdtFunctionBlockData
  HRESULT QueryFunctionBlockFlag(const Text& functionBlock, VARIANT_BOOL* flag) override;
  HRESULT GetFailSafeData(const Text& functionBlock, Text* data) override;

 private:
  /// Code 528 when the channel has none.
  IChannelCommunicationHandler& Communication() const;
  void ChangeChild(const Text& systemTag, bool added);

  bool IsProcessValue() const { return capabilities_ & kProcessValueChannel; }
  bool IsProtocolSupported(std::u16string_view protocolId) const;

  // What the data set keeps of the channel.
  std::optional<Text> FindProperty(std::u16string_view name) const;
  void SetProperty(std::u16string_view name, const Text& value);
  void StoreProperties(const XmlDocument& document);
  /// Gives a document the id and the kept values.
  void ApplyStoredProperties(const XmlDocument& document, bool tagOnly) const;

  const std::uint32_t capabilities_;
  const ChannelOwner owner_;
  Text channelId_;
  XmlDocument parameters_;
  const XmlDocument protocols_;
};
