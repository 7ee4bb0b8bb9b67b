#pragma once

#include "interfaces/FdtCommunication.h"
#include "platform/com/Variant.h"

// The channels of a DTM: its process values, and the connections below it. Answers as in FdtDtm.h.

struct IFdtChannel : IDispatch {
  static constexpr GUID IID = u"{036D1488-387B-11D4-86E1-00E0987270B9}"_guid;

  /// The DTM's system tag, "/" and the channel's id.
  virtual HRESULT GetChannelPath(Text* path) = 0;
  virtual HRESULT GetChannelParameters(const Text& parameterPath, const Text& protocolId, Text* parameters) = 0;
  virtual HRESULT SetChannelParameters(const Text& parameterPath, const Text& protocolId, const Text& parameters,
                                       VARIANT_BOOL* accepted) = 0;
};

/// For channels with devices below them. A child is named by its system tag.
struct IFdtChannelSubTopology : IDispatch {
  static constexpr GUID IID = u"{036D1484-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT ScanRequest(const Text& invokeId, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT ValidateAddChild(const Text& child, VARIANT_BOOL* allowed) = 0;
  virtual HRESULT ValidateRemoveChild(const Text& child, VARIANT_BOOL* allowed) = 0;
  virtual HRESULT OnAddChild(const Text& child) = 0;
  virtual HRESULT OnRemoveChild(const Text& child) = 0;
};

struct IFdtChannelSubTopology2 : IDispatch {
  static constexpr GUID IID = u"{6359FBF1-D373-4202-90E8-E696C37739D4}"_guid;

  /// Answers the device list with the addresses that the channel gave.
  virtual HRESULT SetChildrenAddresses(const Text& devices, Text* addressedDevices) = 0;
};

struct IFdtChannelScan : IDispatch {
  static constexpr GUID IID = u"{64A4310D-F9EE-411D-B4F9-51D3360DF359}"_guid;

  virtual HRESULT ScanRequest(const Text& invokeId, const Text& request, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT CancelAction(const Text& invokeId, VARIANT_BOOL* canceled) = 0;
};

struct IFdtFunctionBlockData : IDispatch {
  static constexpr GUID IID = u"{036D1475-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT QueryFunctionBlockFlag(const Text& functionBlock, VARIANT_BOOL* flag) = 0;
  virtual HRESULT GetFailSafeData(const Text& functionBlock, Text* data) = 0;
};

/// How the DTM sets up a channel that it offers. Three answers are failures with a code of the system: 0x80040210
/// without id, 0x80040241 for a protected channel, 0x8004020E for a document that is not accepted.
struct IChannelConfiguration : IDispatch {
  static constexpr GUID IID = u"{1FDCA682-BC31-4637-8A27-A7A143D008E4}"_guid;

  virtual HRESULT SetParameterXML(const Text& parameters) = 0;
  virtual HRESULT GetParameterXML(Text* parameters) = 0;
  virtual HRESULT IsChannelProtected(VARIANT_BOOL* isProtected) = 0;
  virtual HRESULT GetCapabilityFlags(std::uint32_t* flags) = 0;
  virtual HRESULT GetChannelId(Text* id) = 0;
  /// The first id stays.
  virtual HRESULT SetChannelId(const Text& id) = 0;
  virtual HRESULT GetChannelTag(Text* tag) = 0;
  virtual HRESULT SetChannelTag(const Text& tag) = 0;
  virtual HRESULT GetSupportedProtocolsXML(Text* protocols) = 0;
  virtual HRESULT AddSupportedProtocol(const Text& protocolId, const Text& name) = 0;
};

/// What IDtmChannel::GetChannels answers.
struct IChannelCollection : IDispatch {
  static constexpr GUID IID = u"{E4F31A10-45BF-11D4-BBB3-0060080993FF}"_guid;

  /// A channel by its name, or by its position counted from 1.
  virtual HRESULT GetItem(const Variant& key, IFdtChannel** channel) = 0;
  virtual HRESULT GetCount(std::int32_t* count) = 0;
};

/// The DTM's side of its channel collection.
struct IChannelCollectionAdmin : IDispatch {
  static constexpr GUID IID = u"{230EF792-64B5-4769-8777-704D4C9E8265}"_guid;

  virtual HRESULT AddChannel(const Text& name, IFdtChannel* channel) = 0;
  virtual HRESULT RemoveAllChannels() = 0;
};
