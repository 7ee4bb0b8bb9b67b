#pragma once

#include "platform/text/Text.h"

/// Where the DTM is in its life with the frame.
enum class DtmState : std::uint8_t {
  Up,
  NewCreated,
  NewEnabled,
  ExistingCreated,
  Running,
  Configured,
  GoingOffline,
  Online,
  GoingOnline,
  Destroyed,
  CommunicationSet,
  Zombie
};

/// Whether the frame has given the DTM a way to its device.
constexpr bool IsCommunicationState(DtmState state) {
  return state == DtmState::CommunicationSet || state == DtmState::GoingOnline || state == DtmState::Online ||
         state == DtmState::GoingOffline;
}

/// How the data set stands to the device. Stored with the data set.
enum EDataSetState : std::int32_t {
  kDataSetDefault = 0,
  kDataSetValidModified = 1,
  kDataSetInvalidModified = 2,
  kDataSetAllDataLoaded = 3
};

/// The calls that depend on the state: mostly the frame's calls to the DTM and its channels. The communication ones
/// also stand for the DTM's own calls to the frame's communication.
enum class DtmCallCondition : std::uint8_t {
  PersistInitNew,
  PersistLoad,
  PersistSave,
  Environment,
  InitNew,
  Config,
  SetCommunication,
  ReleaseCommunication,
  PrepareToDelete,
  PrepareToRelease,
  SetLanguage,
  InvokeFunctionRequest,
  PrepareToReleaseCommunication,
  PrivateDialogEnabled,
  GetFunctions,
  ActiveXInformation,
  Application,
  Channels,
  Documentation,
  Diagnosis,
  Information,
  ImportExport,
  OnlineDiagnosis,
  OnlineParameter,
  Parameter,
  CommunicationEvents,
  FdtEvents,
  Channel,
  ChannelActiveXInformation,
  SubTopologyOnAddChild,
  SubTopologyOnRemoveChild,
  SubTopologyScanRequest,
  SubTopologyValidateAddChild,
  SubTopologyValidateRemoveChild,
  CommunicationAbort,
  CommunicationConnectRequest,
  CommunicationDisconnectRequest,
  CommunicationTransactionRequest,
  CommunicationGetSupportedProtocols,
  CommunicationSequenceBegin,
  CommunicationSequenceStart,
  CommunicationSequenceEnd,
  FunctionBlockData,
  Environment2,
  SetSystemGuiLabel,
  Information2,
  HardwareIdentification,
  CommunicationEvents2,
  SubTopologySetChildrenAddresses,
  ChannelScanRequest,
  ChannelScanCancelAction,
  InstanceDataGetItemList,
  InstanceDataRead,
  InstanceDataWrite,
  DeviceDataCancelRequest,
  DeviceDataItemListRequest,
  DeviceDataReadRequest,
  DeviceDataWriteRequest
};

/// The status of one DTM. Every operation may be called from any thread.
class IDTMStatus {
 public:
  virtual ~IDTMStatus() = default;

  virtual DtmState GetState() const = 0;
  /// Throws code 518 when the current state does not lead to the new one; asking for the current state does nothing.
  /// The frame hears of it inside this call, so hold no lock that it could need. The reason goes with a fall back to
  /// CommunicationSet: a communication-error document.
  virtual void SetState(DtmState state, const Text& reason = {}) = 0;
  /// Throws code 525 when the call is not allowed in the current state.
  virtual void VerifyCondition(DtmCallCondition call) const = 0;

  virtual EDataSetState GetDataSetState() const = 0;
  virtual void SetDataSetState(EDataSetState state) = 0;
  /// Whether the device holds values that the data set lacks.
  virtual bool GetIsModifiedInDevice() const = 0;
  virtual void SetIsModifiedInDevice(bool modified) = 0;

  /// The name that the user gave the device: the context of log entries. Never fails.
  virtual Text GetDtmTag() const = 0;
  /// The frame's name of this DTM, for its calls to the frame.
  virtual Text GetSystemTag() const = 0;
  /// Whether the frame speaks FDT 1.2.1 and not only 1.2.
  virtual bool IsFdtVersion121() const = 0;
};
