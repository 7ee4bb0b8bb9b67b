/*
 * Leads a DTM through its life, from creation to release, and serves its data set. Calls from the
 * frame run through Serve or Answer with a call condition, kAnyState or an error code; the work is
 * done on dtm_, and device_ is asked for what depends on the device. A new DTM takes the plain
 * InitNew, Environment and then InitNew with a device type; a stored one takes Load and then
 * Environment. Release has two halves: PrepareToRelease, and FinishRelease, which decoupler_ runs
 * later.
 */
#include "dtm/core/DTMCore.h"

#include "dtm/core/DTMCoreImpl.h"
#include "dtm/documents/DTMInformationDocument.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "interfaces/ClassIds.h"

namespace {

using enum DtmState;

/// They share the texts and the frame's schemas, which go with the last one.
std::atomic<int> liveDtms = 0;

}  // namespace

// ------------------------------------------------------------------------------------------------------- birth and end

CDTMCore::CDTMCore() : CDTMCore([](CDTMBase& dtm) { return std::make_unique<CDTMCoreImpl>(dtm); }) {}

// The function try block also catches what the initializers throw, createDevice included; the
// members are gone by then, so the failure is logged without the DTM's tag. createDevice runs
// before dtm_.object is set and finds it null.
CDTMCore::CDTMCore(const CreateDevice& createDevice) try : CFdtCalls(dtm_.status), device_(createDevice(dtm_)) {
  ++liveDtms;
  dtm_.object = static_cast<IDtm*>(this);
  Serve(kAnyState, [&] {
    const Text current = GetLanguageSupport().GetLanguage();
    const Text language = current.empty() ? u"1033" : current;
    device_->SetLanguage(language);
    dtm_.status.SetLanguageText(language);
  });
  // Taken last, so that a constructor that throws leaves no reference to itself behind.
  self_ = this;
} catch (...) {
  LogCaughtException();
  throw;
}

CDTMCore::~CDTMCore() {
  // With two DTMs alive, the first to go counts down to 1 and leaves the shared schemas and texts
  // alone; the second reaches 0 and clears them.
  if (--liveDtms > 0) return;
  GetXMLLoader().Reset();
  GetLanguageSupport().Clear();
}

HRESULT CDTMCore::QueryOwnInterface(const GUID& iid, void** object) {
  return AggregatableObject::QueryOwnInterface(iid == IDispatch::IID ? IDtm::IID : iid, object);
}

void CDTMCore::RefuseWhenBusy() const {
  if (dtm_.status.IsBusy()) throw CBaseException(Here(), 538);
}

HRESULT CDTMCore::PrepareToRelease(VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::PrepareToRelease, accepted, [&] {
    RefuseWhenBusy();
    device_->PrepareToRelease();
    dtm_.controls.Shutdown();
    // Must come before Zombie replaces the state: changes are saved only from Configured, and in
    // any other state nothing is saved here.
    if (dtm_.status.GetState() == Configured) dtm_.dataSet.SaveChanges();
    dtm_.status.SetState(Zombie);
    GetLogger().Log(5, dtm_.status.GetDtmTag(), Here(), u"DTM is in zombie state");
    // FinishRelease may drop the last reference, so it is posted once the controls are quiet and
    // not called from here.
    dtm_.controls.WhenQuiet([this] { decoupler_.PostCloseRequest(); });
    return true;
  });
}

void CDTMCore::FinishRelease() {
  // The local reference keeps the DTM alive to the end of this method, even after the channels let
  // go of it. The frame is told before its container is cleared, because it cannot be reached
  // afterwards.
  const ComPtr<IDtm> self = std::exchange(self_, nullptr);  // perhaps the last one
  dtm_.status.SetReleased();
  dtm_.channels.RemoveAllChannels();  // they hold the DTM too
  dtm_.dataSet.EndLock();
  dtm_.frame.SignalPreparedToRelease();
  dtm_.frame.SetCommunication(nullptr);
  dtm_.frame.SetFrameContainer(nullptr);
}

HRESULT CDTMCore::PrepareToDelete(VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::PrepareToDelete, accepted, [&] {
    RefuseWhenBusy();
    if (dtm_.controls.HasControls()) throw CBaseException(Here(), 537);
    dtm_.status.SetState(Destroyed);
    return true;
  });
}

// ---------------------------------------------------------------------------------------------------- the way to work

HRESULT CDTMCore::Environment(const Text& systemTag, IFdtContainer* container, VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::Environment, accepted, [&] {
    dtm_.status.SetSystemTag(systemTag);
    dtm_.frame.SetFrameContainer(container);
    if (container) container->GetXMLSchemaPath(&schemaFolder_);
    if (!schemaFolder_.empty()) GetXMLLoader().InitializeSchemaCacheFromDirectory(schemaFolder_, true);
    // A DTM from the plain InitNew still lacks a device type and goes from NewCreated to
    // NewEnabled; a loaded one, in ExistingCreated, goes straight to Running.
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
  // The device goes first: if it throws, dtm_.deviceType keeps its former value.
  device_->Initialize(deviceType);
  dtm_.deviceType = deviceType;
}

HRESULT CDTMCore::InitNew(const Text& deviceType, VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::InitNew, accepted, [&] {
    CDeviceType type(deviceType);
    if (!IsSupported(type)) {
      // The exception is built only for its text and is not thrown: the frame gets the message,
      // the caller gets false and the state stays as it was.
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
  return Answer(DtmCallCondition::Config, accepted, [&] {
    dtm_.user.LoadFromXML(userInformation);
    dtm_.status.SetState(Configured);
    return true;
  });
}

HRESULT CDTMCore::SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::SetCommunication, accepted, [&] {
    dtm_.frame.SetCommunication(communication);
    // Set before the device is asked, so that it already finds the communication and the new
    // state. If it returns false or throws, both are taken back and the caller gets false; an
    // exception is only logged.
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
  return Answer(DtmCallCondition::PrepareToReleaseCommunication, accepted, [&] {
    RefuseWhenBusy();
    return device_->PrepareToReleaseCommunication();
  });
}

HRESULT CDTMCore::ReleaseCommunication(VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::ReleaseCommunication, accepted, [&] {
    dtm_.frame.SetCommunication(nullptr);
    dtm_.status.SetState(Configured);
    return true;
  });
}

HRESULT CDTMCore::SetLanguage(std::int32_t languageId, VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::SetLanguage, accepted, [&] {
    const Text language = CConversions::ToString(languageId);
    // Ids are compared as text: a DTM that started with 1033 answers a request for 1033 with true
    // and notifies neither controls nor frame.
    if (language == dtm_.status.GetLanguageText()) return true;
    device_->SetLanguage(language);
    dtm_.status.SetLanguageText(language);
    dtm_.controls.NotifyAll(UpdateKind::kDtmInfo, u"<DTMInfo languageChanged='1'/>");
    dtm_.frame.SignalFunctionChanged();
    return true;
  });
}

HRESULT CDTMCore::PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::PrivateDialogEnabled, accepted, [&] {
    if (dtm_.status.SetPrivateDialogEnabled(CConversions::ToBool(enabled))) dtm_.frame.SignalFunctionChanged();
    return true;
  });
}

// ------------------------------------------------------------------------------------------------------- the data set

HRESULT CDTMCore::GetClassID(GUID* classId) {
  return Answer(kAnyState, classId, [] { return kDTMCoreClassId; });
}

HRESULT CDTMCore::InitNew() {
  return Serve({DtmCallCondition::PersistInitNew, E_FAIL}, [&] { dtm_.status.SetState(NewCreated); });
}

HRESULT CDTMCore::Load(IStream* stream) {
  return Serve({DtmCallCondition::PersistLoad, E_FAIL}, [&] {
    // The callback receives the stored device type and sets up the device for it, or throws 575
    // before Initialize is reached. The state moves on only after Load has returned.
    dtm_.dataSet.Load(stream, [&](const Text& deviceType) {
      const CDeviceType type(deviceType);
      if (!IsSupported(type)) throw CBaseException(Here(), 575, deviceType);
      Initialize(type);
    });
    dtm_.status.SetState(ExistingCreated);
  });
}

HRESULT CDTMCore::Save(IStream* stream, bool clearDirty) {
  return Serve({DtmCallCondition::PersistSave, E_FAIL}, [&] { dtm_.dataSet.Save(stream, clearDirty); });
}

HRESULT CDTMCore::IsDirty() {
  bool isDirty = false;
  Serve(kAnyState, [&] { isDirty = dtm_.dataSet.IsDirty(); });
  // The HRESULT itself is the answer, S_OK for changed and S_FALSE for unchanged, so the result of
  // Serve is not passed on.
  return isDirty ? S_OK : S_FALSE;
}

HRESULT CDTMCore::GetSizeMax(std::uint64_t* size) {
  return Answer(E_FAIL, size, [&] { return dtm_.dataSet.GetImageSize(); });
}

// -------------------------------------------------------------------------------------- what happened in the project

HRESULT CDTMCore::OnChildParameterChanged(const Text&) {
  return Serve(kAnyState, [] {});
}

HRESULT CDTMCore::OnParameterChanged(const Text&, const Text&) {
  return Serve(kAnyState, [] {});
}

HRESULT CDTMCore::OnLockDataSet(const Text&, const Text&) {
  return Serve(kAnyState, [&] { dtm_.dataSet.SetLockedElsewhere(true); });
}

HRESULT CDTMCore::OnUnlockDataSet(const Text&, const Text&, VARIANT_BOOL* accepted) {
  return Answer(kAnyState, accepted, [&] {
    dtm_.dataSet.SetLockedElsewhere(false);
    // The answer is false in every case, although the mark of a lock held elsewhere has been
    // cleared.
    return false;
  });
}
