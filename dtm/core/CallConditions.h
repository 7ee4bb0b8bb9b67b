#pragma once

#include "dtm/foundation/IDTMStatus.h"

/// The DTM's calls to its frame. A frame of FDT 1.2.1 allows each only in some states.
enum class FrameCallCondition : std::uint8_t {
  ContainerGetXMLSchemaPath,
  ContainerLockDataSet,
  ContainerSaveRequest,
  ContainerUnlockDataSet,
  OnApplicationClosed,
  OnDownloadFinished,
  OnErrorMessage,
  OnFunctionChanged,
  OnChannelFunctionChanged,
  OnInvokedFunctionFinished,
  OnNavigation,
  OnOnlineStateChanged,
  OnParameterChanged,
  OnPreparedToRelease,
  OnPreparedToReleaseCommunication,
  OnPrint,
  OnProgress,
  OnScanResponse,
  OnUploadFinished,
  AuditTrailEvents,
  ActiveX,
  ActiveX2,
  BulkData,
  Dialog,
  Topology,
  DeviceDataOnItemListResponse,
  DeviceDataOnDeviceItemListChanged,
  DeviceDataOnReadResponse,
  DeviceDataOnWriteResponse,
  InstanceDataEvents
};

/// Each throws code 525, naming the call and the state, when the state does not allow the call.
void VerifyCallCondition(DtmCallCondition call, DtmState state);
void VerifyCallCondition(FrameCallCondition call, DtmState state);
