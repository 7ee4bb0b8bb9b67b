#pragma once

#include <functional>

#include "dtm/core/DTMBase.h"
#include "dtm/core/IDTMBaseCallback.h"
#include "dtm/core/XMLTagFilter.h"
#include "dtm/foundation/Decouplers.h"
#include "dtm/foundation/FdtCalls.h"
#include "interfaces/DtmInterfaces.h"
#include "interfaces/FdtDtm.h"
#include "platform/com/Aggregation.h"

/// The DTM as its frame and its controls see it. Each method does its work on the generic half of the DTM and leaves to
/// the device's side what only that knows.
///
/// The DTM keeps itself alive until it has told the frame that it is prepared to be released. Its parts live as long as
/// somebody holds it, so that late calls find them; the frame is out of reach then.
class CDTMCore final
    : public AggregatableObject<IDTMCore, IDtm, IDtmActiveXInformation, IDTMBaseServices, IDtmInformation,
                                IDtmParameter, IFdtEvents, IPersistStreamInit, IDtmChannel, IDtmOnlineParameter,
                                IDtmDocumentation, IFdtCommunicationEvents, IParameterAccess, IUserInteraction,
                                IMethodInteraction, IDtmInformation2, IObserveUIAccess>,
      private CFdtCalls {
 public:
  using CreateDevice = std::function<std::unique_ptr<IDTMBaseCallback>(CDTMBase&)>;

  /// The DTM of the VXM.
  CDTMCore();
  explicit CDTMCore(const CreateDevice& createDevice);

  // IDtm
  HRESULT Environment(const Text& systemTag, IFdtContainer* container, VARIANT_BOOL* accepted) override;
  HRESULT InitNew(const Text& deviceType, VARIANT_BOOL* accepted) override;
  HRESULT Config(const Text& userInformation, VARIANT_BOOL* accepted) override;
  HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* accepted) override;
  HRESULT PrepareToRelease(VARIANT_BOOL* accepted) override;
  HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* accepted) override;
  HRESULT ReleaseCommunication(VARIANT_BOOL* accepted) override;
  HRESULT PrepareToDelete(VARIANT_BOOL* accepted) override;
  HRESULT SetLanguage(std::int32_t languageId, VARIANT_BOOL* accepted) override;
  HRESULT GetFunctions(const Text& operationPhase, Text* functions) override;
  HRESULT InvokeFunctionRequest(const Text& invokeId, const Text& functionCall, VARIANT_BOOL* accepted) override;
  HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* accepted) override;

  // IDtmActiveXInformation, IDtmInformation, IDtmInformation2, IDtmParameter, IDtmChannel
  HRESULT GetActiveXGuid(const Text& functionCall, Text* classId) override;
  HRESULT GetActiveXProgId(const Text& functionCall, Text* progId) override;
  HRESULT GetInformation(Text* information) override;
  HRESULT GetDeviceIdentificationInformation(const Text& deviceType, const Text& protocolId,
                                             Text* identification) override;
  HRESULT GetParameters(const Text& parameterPath, Text* parameters) override;
  HRESULT SetParameters(const Text& parameterPath, const Text& parameters, VARIANT_BOOL* accepted) override;
  HRESULT GetChannels(IChannelCollection** channels) override;

  // IPersistStreamInit
  HRESULT GetClassID(GUID* classId) override;
  HRESULT IsDirty() override;
  HRESULT Load(IStream* stream) override;
  HRESULT Save(IStream* stream, bool clearDirty) override;
  HRESULT GetSizeMax(std::uint64_t* size) override;
  HRESULT InitNew() override;

  // IFdtEvents
  HRESULT OnChildParameterChanged(const Text& systemTag) override;
  HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) override;
  HRESULT OnLockDataSet(const Text& systemTag, const Text& userName) override;
  HRESULT OnUnlockDataSet(const Text& systemTag, const Text& userName, VARIANT_BOOL* accepted) override;

  // IFdtCommunicationEvents: the frame answers the communication provider, which gives it a callback of its own.
  HRESULT OnAbort(const Text&) override { return S_OK; }
  HRESULT OnConnectResponse(const Text&, const Text&) override { return S_OK; }
  HRESULT OnDisconnectResponse(const Text&, const Text&) override { return S_OK; }
  HRESULT OnTransactionResponse(const Text&, const Text&) override { return S_OK; }

  // IDtmOnlineParameter, IDtmDocumentation
  HRESULT CancelAction(const Text& invokeId, VARIANT_BOOL* canceled) override;
  HRESULT DownloadRequest(const Text& invokeId, const Text& parameterPath, VARIANT_BOOL* accepted) override;
  HRESULT UploadRequest(const Text& invokeId, const Text& parameterPath, VARIANT_BOOL* accepted) override;
  HRESULT GetDocumentation(const Text& functionCall, Text* documentation) override;

  // IDTMBaseServices
  HRESULT CloseRequest(const Text& invokeId) override;
  HRESULT GetText(const Text& key, Text* text) override;
  HRESULT LockDataSet(VARIANT_BOOL* locked) override;
  HRESULT UnlockDataSet(VARIANT_BOOL* unlocked) override;
  HRESULT GetVersionInfo(Text* version) override;
  HRESULT GetDTMInfo(Text* document) override;
  HRESULT GetItem(const Text& name, Variant* value) override;
  HRESULT SetItem(const Text& name, const Variant& value, VARIANT_BOOL* accepted) override;
  HRESULT RegisterActiveXControl(const Text& progId, const Text& invokeId, IUnknown* control, VARIANT_BOOL lockDataSet,
                                 VARIANT_BOOL* granted) override;
  HRESULT UnregisterActiveXControl(const Text& invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* done) override;

  // IParameterAccess
  HRESULT GetLayoutDescription(const Text& progId, std::int32_t application, Text* layout) override;
  HRESULT GetViewDataForUser(const Text& progId, std::int32_t application, std::int32_t viewId,
                             Text* viewData) override;
  HRESULT GetViewData(std::int32_t application, const Text& controls, Text* viewData) override;
  HRESULT GetParameterDescription(std::int32_t application, std::int32_t parameterId, std::int32_t* kind,
                                  Text* controlData) override;
  HRESULT SetEngineeringValue(std::int32_t application, std::int32_t parameterId, const Text& value,
                              Text* error) override;
  HRESULT ReadRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                      VARIANT_BOOL atFront, VARIANT_BOOL* queued) override;
  HRESULT WriteRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                       VARIANT_BOOL atFront, VARIANT_BOOL* queued) override;
  HRESULT CancelReadRequests(const Text& uiInstanceId, VARIANT_BOOL all, VARIANT_BOOL* done) override;
  HRESULT CancelWriteRequests(const Text& uiInstanceId, VARIANT_BOOL all, VARIANT_BOOL* done) override;
  HRESULT ManageEditSession(std::int32_t application, std::int32_t command, const Text& text,
                            VARIANT_BOOL* result) override;
  HRESULT GetFunctionState(const Text& functionCall, std::int32_t* application) override;
  HRESULT GetViewLayoutDescription(const Text& progId, std::int32_t application, std::int32_t viewId,
                                   Text* layout) override;

  // IUserInteraction, IMethodInteraction, IObserveUIAccess
  HRESULT ShowMessage(std::int32_t type, const Text& title, const Text& message) override;
  HRESULT ShowQuestion(std::int32_t type, const Text& title, const Text& message, std::int32_t buttons,
                       std::int32_t defaultButton, std::int32_t* answer) override;
  HRESULT InvokeMethod(const Text& argument, const Text& methodId, VARIANT_BOOL* queued) override;
  HRESULT CancelMethod(const Text& methodId, VARIANT_BOOL* done) override;
  HRESULT SetMethodResponse(const Text& response, VARIANT_BOOL* done) override;
  HRESULT GetObserveParameters(Text* parameters) override;

 private:
  ~CDTMCore() override;
  HRESULT QueryOwnInterface(const GUID& iid, void** object) override;

  /// Code 538.
  void RefuseWhenBusy() const;
  /// Ends the DTM's hold on itself, after PrepareToRelease has returned to the frame.
  void FinishRelease();

  bool IsSupported(const CDeviceType& deviceType) const;
  void Initialize(const CDeviceType& deviceType);
  /// Takes out what a frame of the older FDT cannot read, when the document does not fit the frame's schemas.
  Text MakeValid(const Text& document, Text (CXMLTagFilter::*filter)(const Text&) const) const;
  bool MayOnlyObserve() const { return dtm_.user.GetUserLevel() == kObserver; }

  CMessageDecoupler decoupler_{[this] { FinishRelease(); }};  ///< outlives the threads that use it
  CDTMBase dtm_;
  const std::unique_ptr<IDTMBaseCallback> device_;
  Text schemaFolder_;  ///< the frame's
  ComPtr<IDtm> self_;  ///< until the release
};
