#pragma once

#include "interfaces/FdtChannel.h"
#include "interfaces/FdtFrame.h"
#include "platform/com/Stream.h"

// What a device type manager offers to its frame (FDT 1.2 and 1.2.1), and the control of one of its user interfaces.
// All calls come on the frame's thread. A null out-pointer answers E_POINTER; every other call answers S_OK, also when
// it was refused: the out-argument then is VARIANT_FALSE, empty or null, and the reason is in the log.

/// The life of a DTM: create, Environment, new or loaded data set, Config, SetCommunication and back again.
struct IDtm : IDispatch {
  static constexpr GUID IID = u"{036D1481-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT Environment(const Text& systemTag, IFdtContainer* container, VARIANT_BOOL* accepted) = 0;
  /// Starts a new data set for one of the device types that IDtmInformation lists.
  virtual HRESULT InitNew(const Text& deviceType, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT Config(const Text& userInformation, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* accepted) = 0;
  /// The DTM closes its user interfaces and then sends IDtmEvents::OnPreparedToRelease, after this call.
  virtual HRESULT PrepareToRelease(VARIANT_BOOL* accepted) = 0;
  /// The DTM finishes its work with the device and then sends IDtmEvents::OnPreparedToReleaseCommunication.
  virtual HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* accepted) = 0;
  virtual HRESULT ReleaseCommunication(VARIANT_BOOL* accepted) = 0;
  /// The device leaves the project.
  virtual HRESULT PrepareToDelete(VARIANT_BOOL* accepted) = 0;
  virtual HRESULT SetLanguage(std::int32_t languageId, VARIANT_BOOL* accepted) = 0;
  virtual HRESULT GetFunctions(const Text& operationPhase, Text* functions) = 0;
  virtual HRESULT InvokeFunctionRequest(const Text& invokeId, const Text& functionCall, VARIANT_BOOL* accepted) = 0;
  /// Whether the DTM may open windows of its own, besides those that the frame hosts.
  virtual HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* accepted) = 0;
};

/// Names the control of a function.
struct IDtmActiveXInformation : IDispatch {
  static constexpr GUID IID = u"{036D1480-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT GetActiveXGuid(const Text& functionCall, Text* classId) = 0;
  virtual HRESULT GetActiveXProgId(const Text& functionCall, Text* progId) = 0;
};

struct IDtmInformation : IDispatch {
  static constexpr GUID IID = u"{036D147F-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT GetInformation(Text* information) = 0;
};

struct IDtmInformation2 : IDispatch {
  static constexpr GUID IID = u"{C2934CC6-B72D-4611-890F-1C6531D1F8EB}"_guid;

  virtual HRESULT GetDeviceIdentificationInformation(const Text& deviceType, const Text& protocolId,
                                                     Text* identification) = 0;
};

struct IDtmParameter : IDispatch {
  static constexpr GUID IID = u"{036D147D-387B-11D4-86E1-00E0987270B9}"_guid;

  /// Any path gives the whole document.
  virtual HRESULT GetParameters(const Text& parameterPath, Text* parameters) = 0;
  virtual HRESULT SetParameters(const Text& parameterPath, const Text& parameters, VARIANT_BOOL* accepted) = 0;
};

/// What happened elsewhere in the project.
struct IFdtEvents : IDispatch {
  static constexpr GUID IID = u"{036D1478-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT OnChildParameterChanged(const Text& systemTag) = 0;
  virtual HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) = 0;
  /// Another instance took the data set, or gave it back.
  virtual HRESULT OnLockDataSet(const Text& systemTag, const Text& userName) = 0;
  virtual HRESULT OnUnlockDataSet(const Text& systemTag, const Text& userName, VARIANT_BOOL* accepted) = 0;
};

struct IDtmChannel : IDispatch {
  static constexpr GUID IID = u"{036D1489-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT GetChannels(IChannelCollection** channels) = 0;
};

/// Transfers between the data set and the device. The end is reported to IDtmEvents with the invoke id.
struct IDtmOnlineParameter : IDispatch {
  static constexpr GUID IID = u"{036D1483-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT CancelAction(const Text& invokeId, VARIANT_BOOL* canceled) = 0;
  /// Data set to device. Any path means all parameters, in both directions.
  virtual HRESULT DownloadRequest(const Text& invokeId, const Text& parameterPath, VARIANT_BOOL* accepted) = 0;
  /// Device to data set.
  virtual HRESULT UploadRequest(const Text& invokeId, const Text& parameterPath, VARIANT_BOOL* accepted) = 0;
};

struct IDtmDocumentation : IDispatch {
  static constexpr GUID IID = u"{036D147C-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT GetDocumentation(const Text& functionCall, Text* documentation) = 0;
};

/// The data set as a stream that the frame keeps. These calls report through their HRESULT.
struct IPersistStreamInit : IUnknown {
  static constexpr GUID IID = u"{7FD52380-4E07-101B-AE2D-08002B2EC713}"_guid;

  virtual HRESULT GetClassID(GUID* classId) = 0;
  /// S_OK when there is something to save, else S_FALSE.
  virtual HRESULT IsDirty() = 0;
  virtual HRESULT Load(IStream* stream) = 0;
  virtual HRESULT Save(IStream* stream, bool clearDirty) = 0;
  virtual HRESULT GetSizeMax(std::uint64_t* size) = 0;
  virtual HRESULT InitNew() = 0;
};

/// The control of a user interface. The frame creates it by ProgID, shows its window and then calls Init.
struct IDtmActiveXControl : IDispatch {
  static constexpr GUID IID = u"{036D1486-387B-11D4-86E1-00E0987270B9}"_guid;

  virtual HRESULT Init(const Text& invokeId, const Text& functionCall, IUnknown* dtm, VARIANT_BOOL* accepted) = 0;
  /// VARIANT_FALSE keeps the control open, for instance because the user wants to go on editing.
  virtual HRESULT PrepareToRelease(VARIANT_BOOL* accepted) = 0;
};
