#pragma once

#include "dtm/core/DTMBase.h"
#include "dtm/core/IDTMBaseCallback.h"

/// The VXM's side of the DTM.
class CDTMCoreImpl final : public IDTMBaseCallback {
 public:
  explicit CDTMCoreImpl(CDTMBase& dtm) : dtm_(dtm) {}

  Text GetInformation() override;
  Text GetDeviceIdentification(const CDeviceType&, const Text&) override { return {}; }
  void SetLanguage(const Text& languageId) override;

  void Initialize(const CDeviceType& deviceType) override;
  bool SetCommunication() override { return true; }
  bool PrepareToReleaseCommunication() override;
  void PrepareToRelease() override {}

  void CompleteParameterDocument(CDTMParameterDocument&) override {}
  bool AcceptParameterDocument(const CDTMParameterDocument& document) override;
  Variant GetItem(const Text&) override { return {}; }
  bool SetItem(const Text& name, const Variant&) override { Refuse(name); }

  bool UploadRequest(const Text&) override { return false; }
  bool DownloadRequest(const Text&) override { return false; }
  void CancelAction(const Text&) override {}
  Text GetDocumentation(const Text&) override { Refuse(u"IDtmDocumentation"); }

  Text GetLayoutDescription(const Text&, std::int32_t) override { Refuse(u"IParameterAccess"); }
  Text GetViewLayoutDescription(const Text&, std::int32_t, std::int32_t) override { Refuse(u"IParameterAccess"); }
  Text GetViewDataForUser(const Text&, std::int32_t, std::int32_t) override { Refuse(u"IParameterAccess"); }
  Text GetViewData(std::int32_t, const Text&) override { Refuse(u"IParameterAccess"); }
  Text GetParameterDescription(std::int32_t, std::int32_t, ParameterDescriptionKind&) override {
    Refuse(u"IParameterAccess");
  }
  Text SetEngineeringValue(std::int32_t, std::int32_t, const Text&) override { Refuse(u"IParameterAccess"); }
  bool ReadRequest(std::int32_t, const Text&, std::int32_t, bool) override { return false; }
  bool WriteRequest(std::int32_t, const Text&, std::int32_t, bool) override { return false; }
  void CancelReadRequests(const Text&, bool) override {}
  void CancelWriteRequests(const Text&, bool) override {}
  bool ManageEditSession(std::int32_t, std::int32_t, const Text&) override { Refuse(u"IParameterAccess"); }
  std::optional<std::int32_t> GetFunctionState(const Text&) override { return {}; }

  bool InvokeMethod(const Text&, const Text&) override { return false; }
  void CancelMethod() override {}
  void SetMethodResponse(const Text&) override {}
  Text GetObserveParameters() override { Refuse(u"IObserveUIAccess"); }

 private:
  /// Code 540: the DTM cannot do that.
  [[noreturn]] static void Refuse(const Text& what);

  CDTMBase& dtm_;
};
