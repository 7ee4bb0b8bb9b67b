#pragma once

#include "dtm/DeviceModel/services/BrandingManager.h"
#include "dtm/DtmSpecific/DeviceTables.h"
#include "dtm/core/DTMSettings.h"
#include "dtm/core/Device.h"
#include "dtm/core/IDTMBaseCallback.h"

/// The VXM's side of the DTM. What it says of itself and of its devices comes from the data files beside the module.
class CDTMCoreImpl final : public IDTMBaseCallback, private IStateObserver {
 public:
  explicit CDTMCoreImpl(CDTMBase& dtm, std::unique_ptr<const IDeviceTables> tables = std::make_unique<CDeviceTables>());
  ~CDTMCoreImpl() override;

  /// Throws code 528 before Initialize.
  CDevice& Device() const;

  Text GetInformation() override;
  Text GetDeviceIdentification(const CDeviceType& deviceType, const Text& protocolId) override;
  void SetLanguage(const Text& languageId) override;

  void Initialize(const CDeviceType& deviceType) override;
  bool SetCommunication() override;
  bool PrepareToReleaseCommunication() override { return Device().worker.PrepareToReleaseCommunication(); }
  void PrepareToRelease() override;

  void CompleteParameterDocument(CDTMParameterDocument& document) override;
  bool AcceptParameterDocument(const CDTMParameterDocument& document) override;
  Variant GetItem(const Text& name) override;
  bool SetItem(const Text& name, const Variant& value) override;

  bool UploadRequest(const Text& invokeId) override;
  bool DownloadRequest(const Text& invokeId) override;
  void CancelAction(const Text& invokeId) override;
  Text GetDocumentation(const Text& functionCall) override;

  Text GetLayoutDescription(const Text& progId, std::int32_t application) override;
  Text GetViewLayoutDescription(const Text& progId, std::int32_t application, std::int32_t viewId) override;
  Text GetViewDataForUser(const Text& progId, std::int32_t application, std::int32_t viewId) override;
  Text GetViewData(std::int32_t application, const Text& controls) override;
  Text GetParameterDescription(std::int32_t application, std::int32_t parameterId,
                               ParameterDescriptionKind& kind) override;
  Text SetEngineeringValue(std::int32_t application, std::int32_t parameterId, const Text& value) override;
  bool ReadRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId, bool atFront) override;
  bool WriteRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                    bool atFront) override;
  void CancelReadRequests(const Text& uiInstanceId, bool all) override;
  void CancelWriteRequests(const Text& uiInstanceId, bool all) override;
  bool ManageEditSession(std::int32_t application, std::int32_t command, const Text& text) override;
  std::optional<std::int32_t> GetFunctionState(const Text& functionCall) override;

  bool InvokeMethod(const Text& argument, const Text& methodId) override;
  void CancelMethod() override;
  void SetMethodResponse(const Text& response) override;
  Text GetObserveParameters() override { return Device().model.GetObserveService().GetObserveParameters(); }

 private:
  void OnStateChanged(DtmState oldState, DtmState newState, const Text& reason) override;

  CDTMBase& dtm_;
  const std::unique_ptr<const IDeviceTables> tables_;
  const CDTMSettings settings_;
  CBrandingManager branding_;
  std::unique_ptr<CDevice> device_;
  bool isReleased_ = false;  ///< the controls still end, but nothing new begins
  std::uint32_t maximumRequestCount_ = 100;
  std::vector<std::uint32_t> registrations_;  ///< with the state machine
};
