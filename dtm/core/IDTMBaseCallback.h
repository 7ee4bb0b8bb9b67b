#pragma once

#include <optional>

#include "dtm/documents/DTMParameterDocument.h"
#include "interfaces/DtmInterfaces.h"

/// The device's side of a DTM: what CDTMCore, which knows FDT and its frame but no device, leaves to it. The device's
/// side gets the generic half, CDTMBase, when it is created, and goes before it.
///
/// The frame's thread makes all calls. Each comes only in a state that allows it. A failure is thrown: CDTMCore logs it
/// and gives the caller the answer of a refusal. Who waits in a call serves other calls meanwhile, of any kind.
class IDTMBaseCallback {
 public:
  virtual ~IDTMBaseCallback() = default;

  // What the DTM is.

  /// The FDT information document, with the device types that the DTM supports.
  virtual Text GetInformation() = 0;
  /// The FDT document that tells how to recognise a device of the type; empty for a protocol that has none.
  virtual Text GetDeviceIdentification(const CDeviceType& deviceType, const Text& protocolId) = 0;
  /// Loads the texts of the language with this Windows id; also once at the start, before all other calls. The frame
  /// and the controls are told afterwards.
  virtual void SetLanguage(const Text& languageId) = 0;

  // Its life. Nothing that depends on the device type is asked for before Initialize.

  /// Makes the DTM one of this device type: registers the functions, the channels and the parts of the data set. Starts
  /// anew when it is called again, as it is after a data set that could not be made or loaded.
  virtual void Initialize(const CDeviceType& deviceType) = 0;
  /// The frame has given its communication. False gives it back.
  virtual bool SetCommunication() = 0;
  /// Begins to end all work with the device. Every success wants one SignalPreparedToReleaseCommunication, in this call
  /// or later. False keeps the communication.
  virtual bool PrepareToReleaseCommunication() = 0;
  /// Ends all work: nothing may be in progress afterwards.
  virtual void PrepareToRelease() = 0;

  // Its data.

  /// Adds what only the device's side knows: the bus information and the exported variables.
  virtual void CompleteParameterDocument(CDTMParameterDocument& document) = 0;
  /// Takes over what the frame changed. False when that is nothing; the data set then stays as it is.
  virtual bool AcceptParameterDocument(const CDTMParameterDocument& document) = 0;
  /// The named values of IDTMBaseServices. Empty for an unknown name; setting one is a failure.
  virtual Variant GetItem(const Text& name) = 0;
  virtual bool SetItem(const Text& name, const Variant& value) = 0;

  // Long work that the frame asks for. The transfers end with SignalUploadFinished and SignalDownloadFinished.

  virtual bool UploadRequest(const Text& invokeId) = 0;
  virtual bool DownloadRequest(const Text& invokeId) = 0;
  virtual void CancelAction(const Text& invokeId) = 0;
  /// Returns when the document is complete.
  virtual Text GetDocumentation(const Text& functionCall) = 0;

  // What the controls ask for; see IParameterAccess, IMethodInteraction and IObserveUIAccess. Those that change
  // something are not called for a user who may only observe.

  virtual Text GetLayoutDescription(const Text& progId, std::int32_t application) = 0;
  virtual Text GetViewLayoutDescription(const Text& progId, std::int32_t application, std::int32_t viewId) = 0;
  virtual Text GetViewDataForUser(const Text& progId, std::int32_t application, std::int32_t viewId) = 0;
  virtual Text GetViewData(std::int32_t application, const Text& controls) = 0;
  virtual Text GetParameterDescription(std::int32_t application, std::int32_t parameterId,
                                       ParameterDescriptionKind& kind) = 0;
  virtual Text SetEngineeringValue(std::int32_t application, std::int32_t parameterId, const Text& value) = 0;
  virtual bool ReadRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                           bool atFront) = 0;
  virtual bool WriteRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                            bool atFront) = 0;
  virtual void CancelReadRequests(const Text& uiInstanceId, bool all) = 0;
  virtual void CancelWriteRequests(const Text& uiInstanceId, bool all) = 0;
  virtual bool ManageEditSession(std::int32_t application, std::int32_t command, const Text& text) = 0;
  /// Empty for a function without application code.
  virtual std::optional<std::int32_t> GetFunctionState(const Text& functionCall) = 0;

  virtual bool InvokeMethod(const Text& argument, const Text& methodId) = 0;
  virtual void CancelMethod() = 0;
  virtual void SetMethodResponse(const Text& response) = 0;
  virtual Text GetObserveParameters() = 0;
};
