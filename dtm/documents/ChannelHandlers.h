#pragma once

#include "dtm/documents/DTMProxy.h"
#include "dtm/documents/DtmDeviceList.h"
#include "interfaces/FdtCommunication.h"

/// Carries out the communication through a channel. The arguments are those of the frame's calls to IFdtCommunication,
/// IFdtChannelSubTopology and IFdtChannelScan, and so is the meaning of the answers.
class IChannelCommunicationHandler {
 public:
  virtual ~IChannelCommunicationHandler() = default;

  virtual bool ConnectRequest(IFdtCommunicationEvents* callback, const Text& invokeId, const Text& protocolId,
                              const Text& request) = 0;
  virtual bool DisconnectRequest(const Text& invokeId, const Text& request) = 0;
  virtual bool TransactionRequest(const Text& invokeId, const Text& request) = 0;
  virtual bool SubTopologyScanRequest(const Text& invokeId) = 0;
  virtual bool ChannelScanRequest(const Text& invokeId, const Text& request) = 0;
  virtual bool CancelAction(const Text& invokeId) = 0;
  virtual void Abort(const Text& communicationReference) = 0;
  virtual bool SequenceBegin(const Text& sequence) = 0;
  virtual bool SequenceEnd(const Text& sequence) = 0;
  virtual bool SequenceStart(const Text& sequence) = 0;
};

/// Decides on the parameters of a channel and on the DTMs below it.
class IChannelHandler {
 public:
  virtual ~IChannelHandler() = default;

  /// A document; empty to leave the answer to the channel; "UNSUPPORTED" for no parameters.
  virtual Text GetChannelParameters(const Text& channelId, const Text& protocolId) = 0;
  virtual bool AcceptChannelParameters(const Text& channelId, const Text& protocolId, const Text& parameters) = 0;
  virtual void OnChildChanged(const Text& channelId, CDTMProxy& child, bool added) = 0;
  /// Whether the child may be added, or removed.
  virtual bool ValidateChild(const Text& channelId, CDTMProxy& child, bool adding) = 0;
  virtual void SetChildrenAddresses(const Text& channelId, CDtmDeviceList& devices) = 0;
};
