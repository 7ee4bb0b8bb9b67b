#include "dtm/core/DTMCore.h"

#include "dtm/core/DTMCoreImpl.h"
#include "dtm/documents/DTMInformationDocument.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "interfaces/ClassIds.h"

namespace {

using enum DtmState;

/// The texts and the schemas are the module's, for all DTMs of one project.
std::atomic<int> liveDtms = 0;

}  // namespace

// ------------------------------------------------------------------------------------------------------- birth and end

CDTMCore::CDTMCore() : CDTMCore([](CDTMBase& dtm) { return std::make_unique<CDTMCoreImpl>(dtm); }) {}

CDTMCore::CDTMCore(const CreateDevice& createDevice) try : device_(createDevice(dtm_)) {
  ++liveDtms;
  Run([&] {
    const Text current = GetLanguageSupport().GetLanguage();
    const Text language = current.empty() ? u"1033" : current;
    device_->SetLanguage(language);
    dtm_.status.SetLanguageText(language);
  });
  self_ = this;
} catch (...) {
  LogCaughtException();
  throw;
}

CDTMCore::~CDTMCore() {
  if (--liveDtms > 0) return;
  GetXMLLoader().Reset();
  GetLanguageSupport().Clear();
}

HRESULT CDTMCore::QueryInterface(const GUID& iid, void** object) {
  return ComObject::QueryInterface(iid == IDispatch::IID ? IDtm::IID : iid, object);
}

void CDTMCore::RefuseWhenBusy() const {
  if (dtm_.status.IsBusy()) throw CBaseException(Here(), 538);
}

void CDTMCore::RefuseWhenReleased() const {
  if (!self_) throw CBaseException(Here(), 525, u"The DTM was released");
}

HRESULT CDTMCore::PrepareToRelease(VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::PrepareToRelease, accepted, [&] {
    RefuseWhenBusy();
    device_->PrepareToRelease();
    dtm_.controls.Shutdown();
    if (dtm_.status.GetState() == Configured) SaveChanges();
    dtm_.status.SetState(Zombie);
    GetLogger().Log(5, dtm_.status.GetDtmTag(), Here(), u"DTM is in zombie state");
    decoupler_.PostCloseRequest();
    return true;
  });
}

void CDTMCore::FinishRelease() {
  const ComPtr<IDtm> self = std::exchange(self_, nullptr);  // perhaps the last one
  dtm_.frame.SignalPreparedToRelease();
  dtm_.frame.SetCommunication(nullptr);
  dtm_.frame.SetFrameContainer(nullptr);
}

HRESULT CDTMCore::PrepareToDelete(VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::PrepareToDelete, accepted, [&] {
    RefuseWhenBusy();
    if (dtm_.controls.HasControls()) throw CBaseException(Here(), 537);
    dtm_.status.SetState(Destroyed);
    return true;
  });
}

// ------------------------------------------------------------------------------------------------------ the way to
// work

HRESULT CDTMCore::Environment(const Text& systemTag, IFdtContainer* container, VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::Environment, accepted, [&] {
    dtm_.status.SetSystemTag(systemTag);
    dtm_.frame.SetFrameContainer(container);
    if (container) container->GetXMLSchemaPath(&schemaFolder_);
    if (!schemaFolder_.empty()) GetXMLLoader().InitializeSchemaCacheFromDirectory(schemaFolder_, true);
    dtm_.status.SetState(dtm_.status.GetState() == NewCreated ? NewEnabled : Running);
    return true;
  });
}

bool CDTMCore::IsSupported(const CDeviceType& deviceType) const {
  CDTMInformationDocument information;
  information.LoadTemplate(device_->GetInformation());
  const Text name = deviceType.GetVerInfo_Name();
  CDeviceType known;
  for (std::size_t i = 0; information.GetDeviceType(i, known); ++i) {
    if (known.GetVerInfo_Name() == name) return true;
  }
  return false;
}

void CDTMCore::Initialize(const CDeviceType& deviceType) {
  device_->Initialize(deviceType);
  dtm_.deviceType = deviceType;
}

HRESULT CDTMCore::InitNew(const Text& deviceType, VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::InitNew, accepted, [&] {
    CDeviceType type(deviceType);
    if (!IsSupported(type)) {
      dtm_.frame.SignalError(CBaseException(Here(), 575).GetErrorText());
      GetLogger().Log(1, dtm_.status.GetDtmTag(), Here(), u"Device type was not accepted!", deviceType);
      return false;
    }
    Initialize(type);
    dtm_.dataSet.InitNew(type.WriteToXML());
    dtm_.status.SetState(Running);
    return true;
  });
}

HRESULT CDTMCore::Config(const Text& userInformation, VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::Config, accepted, [&] {
    dtm_.user.LoadFromXML(userInformation);
    dtm_.status.SetState(Configured);
    return true;
  });
}

HRESULT CDTMCore::SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::SetCommunication, accepted, [&] {
    dtm_.frame.SetCommunication(communication);
    dtm_.status.SetState(CommunicationSet);
    try {
      if (device_->SetCommunication()) return true;
    } catch (...) {
      LogCaughtException(dtm_.status.GetDtmTag());
    }
    dtm_.frame.SetCommunication(nullptr);
    dtm_.status.SetState(Configured);
    return false;
  });
}

HRESULT CDTMCore::PrepareToReleaseCommunication(VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::PrepareToReleaseCommunication, accepted, [&] {
    RefuseWhenBusy();
    return device_->PrepareToReleaseCommunication();
  });
}

HRESULT CDTMCore::ReleaseCommunication(VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::ReleaseCommunication, accepted, [&] {
    dtm_.frame.SetCommunication(nullptr);
    dtm_.status.SetState(Configured);
    return true;
  });
}

HRESULT CDTMCore::SetLanguage(std::int32_t languageId, VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::SetLanguage, accepted, [&] {
    const Text language = CConversions::ToString(languageId);
    if (language == dtm_.status.GetLanguageText()) return true;
    device_->SetLanguage(language);
    dtm_.status.SetLanguageText(language);
    dtm_.controls.NotifyAll(UpdateKind::kDtmInfo, u"<DTMInfo languageChanged='1'/>");
    dtm_.frame.SignalFunctionChanged();
    return true;
  });
}

HRESULT CDTMCore::PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* accepted) {
  return FdtCall(DtmCallCondition::PrivateDialogEnabled, accepted, [&] {
    if (dtm_.status.SetPrivateDialogEnabled(CConversions::ToBool(enabled))) dtm_.frame.SignalFunctionChanged();
    return true;
  });
}

// --------------------------------------------------------------------------------------------------------- the data
// set

HRESULT CDTMCore::GetClassID(GUID* classId) {
  return Answered(classId, [] { return kDTMCoreClassId; });
}

HRESULT CDTMCore::InitNew() {
  const auto begin = [&] {
    RefuseWhenReleased();
    dtm_.status.VerifyCondition(DtmCallCondition::PersistInitNew);
    dtm_.status.SetState(NewCreated);
  };
  return Run(begin, E_FAIL);
}

HRESULT CDTMCore::Load(IStream* stream) {
  const auto load = [&] {
    RefuseWhenReleased();
    dtm_.status.VerifyCondition(DtmCallCondition::PersistLoad);
    dtm_.dataSet.Load(stream, [&](const Text& deviceType) {
      const CDeviceType type(deviceType);
      if (!IsSupported(type)) throw CBaseException(Here(), 575, deviceType);
      Initialize(type);
    });
    dtm_.status.SetState(ExistingCreated);
  };
  return Run(load, E_FAIL);
}

HRESULT CDTMCore::Save(IStream* stream, bool clearDirty) {
  const auto save = [&] {
    dtm_.status.VerifyCondition(DtmCallCondition::PersistSave);
    dtm_.dataSet.Save(stream, clearDirty);
  };
  return Run(save, E_FAIL);
}

HRESULT CDTMCore::IsDirty() {
  bool isDirty = false;
  Run([&] { isDirty = dtm_.dataSet.IsDirty(); });
  return isDirty ? S_OK : S_FALSE;
}

HRESULT CDTMCore::GetSizeMax(std::uint64_t* size) {
  return Answered(
      size, [&] { return dtm_.dataSet.GetImageSize(); }, E_FAIL);
}

void CDTMCore::SaveChanges() {
  if (!dtm_.dataSet.Lock()) return;
  try {
    dtm_.dataSet.Publish();
  } catch (...) {
    LogCaughtException(dtm_.status.GetDtmTag());
  }
  dtm_.dataSet.Unlock();
}

// -------------------------------------------------------------------------------------- what happened in the project

HRESULT CDTMCore::OnChildParameterChanged(const Text&) {
  return Run([] {});
}

HRESULT CDTMCore::OnParameterChanged(const Text&, const Text&) {
  return Run([] {});
}

HRESULT CDTMCore::OnLockDataSet(const Text&, const Text&) {
  return Run([&] { dtm_.dataSet.SetLockedElsewhere(true); });
}

HRESULT CDTMCore::OnUnlockDataSet(const Text&, const Text&, VARIANT_BOOL* accepted) {
  return Answered(accepted, [&] {
    dtm_.dataSet.SetLockedElsewhere(false);
    return false;
  });
}
