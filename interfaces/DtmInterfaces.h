#pragma once

#include "platform/com/Variant.h"

// The system's own interfaces between the DTM and the controls of its user interfaces. The DTM offers all but
// IUpdateUI; a control gets the DTM through IDtmActiveXControl::Init and calls it on the frame's thread, in any state
// of the DTM. Unless said otherwise a call answers S_OK and puts its outcome into the last out-argument.

/// Names the kind of user interface that calls, and with it the parameters that it works on.
enum EApplicationCode : std::int32_t {
  kOfflineApplication = 1,   ///< the data set
  kOnlineApplication = 2,    ///< the values of the device
  kObserveApplication = 12,  ///< the values of the device, for traces
};

/// What the ControlData of a parameter hold besides the attributes that all have.
enum ParameterDescriptionKind : std::int32_t {
  kNumericDescription = 0,  ///< limits and format; a value that is no number reads "-/-", "<<<" or ">>>"
  kStringDescription = 1,
  kEnumDescription = 2,
  kBitEnumDescription = 3,
  kPlainDescription = 4,  ///< nothing
  kNoDescription = 5,     ///< the parameter has no value, or does not exist
  kTimeDescription = 6,
  kValueArrayDescription = 7,
};

/// The class's own interface, which adds nothing: the identity of a DTM object.
struct IDTMCore : IDispatch {
  static constexpr GUID IID = u"{707BC7F2-6E48-42F3-8EAE-F5C6164822DD}"_guid;
};

/// Registration, data-set lock, status, texts and named values. GetDTMInfo, GetItem and SetItem report a failure as
/// 0x80040000 with the error code, and leave error information.
struct IDTMBaseServices : IDispatch {
  static constexpr GUID IID = u"{70EBB744-50D3-41DE-A132-2E4A967D6B4A}"_guid;

  /// Has the frame close the control that runs under the invoke id, some time after this call.
  virtual HRESULT CloseRequest(const Text& invokeId) = 0;
  /// The display text of a key; "##" and the key when there is none.
  virtual HRESULT GetText(const Text& key, Text* text) = 0;
  virtual HRESULT LockDataSet(VARIANT_BOOL* locked) = 0;
  virtual HRESULT UnlockDataSet(VARIANT_BOOL* unlocked) = 0;
  virtual HRESULT GetVersionInfo(Text* version) = 0;
  /// The whole DTMInfo document; UpdateKind::kDtmInfo tells its later changes.
  virtual HRESULT GetDTMInfo(Text* document) = 0;
  /// A named value such as "CyclicTimeInterval"; empty for a name that the DTM does not know.
  virtual HRESULT GetItem(const Text& name, Variant* value) = 0;
  /// Sets a named value or starts what it names, such as "ShowHelp". An unknown name is a failure.
  virtual HRESULT SetItem(const Text& name, const Variant& value, VARIANT_BOOL* accepted) = 0;
  /// Puts a control into the DTM's registry, which notifies it through IUpdateUI. With lockDataSet VARIANT_TRUE the
  /// answer tells whether the control got the data set, that is, may write; the registration stands in any case.
  virtual HRESULT RegisterActiveXControl(const Text& progId, const Text& invokeId, IUnknown* control,
                                         VARIANT_BOOL lockDataSet, VARIANT_BOOL* granted) = 0;
  /// With unlockDataSet VARIANT_TRUE it gives the data set back.
  virtual HRESULT UnregisterActiveXControl(const Text& invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* done) = 0;
};

/// Descriptions and values of parameters. The application code is an EApplicationCode. A description, a value or an
/// edit-session command that fails answers E_FAIL.
struct IParameterAccess : IDispatch {
  static constexpr GUID IID = u"{DA3367B7-D428-4EC1-B193-ADE5705DCC33}"_guid;

  /// The UILayoutDescription of a control: its navigation tree. GetViewLayoutDescription gives the views.
  virtual HRESULT GetLayoutDescription(const Text& progId, std::int32_t application, Text* layout) = 0;
  /// The ViewData of one view, for the current user.
  virtual HRESULT GetViewDataForUser(const Text& progId, std::int32_t application, std::int32_t viewId,
                                     Text* viewData) = 0;
  /// The ViewData of a ListOfControls document.
  virtual HRESULT GetViewData(std::int32_t application, const Text& controls, Text* viewData) = 0;
  /// The ControlData of one parameter, and their ParameterDescriptionKind.
  virtual HRESULT GetParameterDescription(std::int32_t application, std::int32_t parameterId, std::int32_t* kind,
                                          Text* controlData) = 0;
  /// Takes a value as the user wrote it. The answer is empty, or says why the value was not taken.
  virtual HRESULT SetEngineeringValue(std::int32_t application, std::int32_t parameterId, const Text& value,
                                      Text* error) = 0;
  /// Reads a parameter from the device, or writes it, some time later. The instance id is the control's ProgID.
  virtual HRESULT ReadRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                              VARIANT_BOOL atFront, VARIANT_BOOL* queued) = 0;
  virtual HRESULT WriteRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                               VARIANT_BOOL atFront, VARIANT_BOOL* queued) = 0;
  /// Drop what has not started yet: the requests of one control, or those of all.
  virtual HRESULT CancelReadRequests(const Text& uiInstanceId, VARIANT_BOOL all, VARIANT_BOOL* done) = 0;
  virtual HRESULT CancelWriteRequests(const Text& uiInstanceId, VARIANT_BOOL all, VARIANT_BOOL* done) = 0;
  /// Everything else around editing; see EditSessionCommands.h for the commands, their texts and results.
  virtual HRESULT ManageEditSession(std::int32_t application, std::int32_t command, const Text& text,
                                    VARIANT_BOOL* result) = 0;
  /// The application code of the control that a function opens; stays as it was for a function without one.
  virtual HRESULT GetFunctionState(const Text& functionCall, std::int32_t* application) = 0;
  /// The UILayoutDescription of one view, or tabbed view, with its controls but without the navigation tree.
  virtual HRESULT GetViewLayoutDescription(const Text& progId, std::int32_t application, std::int32_t viewId,
                                           Text* layout) = 0;
};

/// Messages that the frame shows for a control. The codes are those of UserMessages.h. Both calls wait for the user.
struct IUserInteraction : IDispatch {
  static constexpr GUID IID = u"{784AD341-6D8D-40BE-8D35-60954412B711}"_guid;

  virtual HRESULT ShowMessage(std::int32_t type, const Text& title, const Text& message) = 0;
  virtual HRESULT ShowQuestion(std::int32_t type, const Text& title, const Text& message, std::int32_t buttons,
                               std::int32_t defaultButton, std::int32_t* answer) = 0;
};

/// Methods of the device. One runs at a time.
struct IMethodInteraction : IDispatch {
  static constexpr GUID IID = u"{71CBCEDA-2813-4B89-A42A-5C6A45A381AF}"_guid;

  /// The argument reaches the method as it is; the controls give their instance id.
  virtual HRESULT InvokeMethod(const Text& argument, const Text& methodId, VARIANT_BOOL* queued) = 0;
  virtual HRESULT CancelMethod(const Text& methodId, VARIANT_BOOL* done) = 0;
  /// What the user answered on a page of the running method.
  virtual HRESULT SetMethodResponse(const Text& response, VARIANT_BOOL* done) = 0;
};

struct IObserveUIAccess : IDispatch {
  static constexpr GUID IID = u"{E8647FB8-7ACD-4BAB-AB1D-3D625A3C2BE0}"_guid;

  /// The ObserveUIParams document: the parameters that can be traced.
  virtual HRESULT GetObserveParameters(Text* parameters) = 0;
};

/// Implemented by the controls.
struct IUpdateUI : IDispatch {
  static constexpr GUID IID = u"{B8464836-297A-4AD8-9862-E5A5B78FBB18}"_guid;

  /// The kinds, and the text that comes with each, are those of UpdateKinds.h.
  virtual HRESULT UpdateUI(std::int32_t kind, const Variant& data) = 0;
};
