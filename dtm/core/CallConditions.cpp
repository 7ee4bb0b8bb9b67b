#include "dtm/core/CallConditions.h"

#include "dtm/core/DTMStateMachine.h"
#include "dtm/core/StateSet.h"
#include "dtm/foundation/BaseException.h"
#include "platform/text/Format.h"

namespace {

using enum DtmState;

constexpr StateSet kCreated{NewCreated, ExistingCreated};
constexpr StateSet kBeforeLoading{Up, Zombie};
constexpr StateSet kOnlineOrWaiting{Online, GoingOnline, CommunicationSet};
constexpr StateSet kCommunication = kOnlineOrWaiting | StateSet{GoingOffline};
constexpr StateSet kSinceConfigured = kCommunication | StateSet{Configured};
constexpr StateSet kSinceRunning = kSinceConfigured | StateSet{Running};
// A frame may save what the DTM asked it to save after PrepareToRelease has returned.
constexpr StateSet kWhileSaving = kSinceRunning | StateSet{Zombie};
constexpr StateSet kSinceEnabled = kSinceRunning | StateSet{NewEnabled};
constexpr StateSet kSinceEnvironment = kSinceEnabled | StateSet{ExistingCreated};

struct Condition {
  const char16_t* name;
  StateSet allowedIn;
};

// In the order of DtmCallCondition.
constexpr Condition kDtmCalls[] = {
    {u"IPersistXXX::InitNew", kBeforeLoading},
    {u"IPersistXXX::Load", kBeforeLoading},
    {u"IPersistXXX::Save", kSinceConfigured | StateSet{Zombie}},
    {u"IDtm::Environment", kCreated},
    {u"IDtm::InitNew", StateSet{NewEnabled}},
    {u"IDtm::Config", StateSet{Running}},
    {u"IDtm::SetCommunication", StateSet{Configured}},
    {u"IDtm::ReleaseCommunication", StateSet{CommunicationSet}},
    {u"IDtm::PreparedToDelete", StateSet{Configured}},
    {u"IDtm::PrepareToRelease", StateSet{NewEnabled, Configured, Destroyed}},
    {u"IDtm::SetLanguage", StateSet{NewEnabled, Running, Configured, CommunicationSet}},
    {u"IDtm::InvokeFunctionRequest", kSinceConfigured},
    {u"IDtm::PrepareToReleaseCommunication", kCommunication},
    {u"IDtm::PrivateDialogEnabled", kSinceConfigured},
    {u"IDtm::GetFunctions", kSinceRunning},
    {u"IDtmActiveXInformation", kSinceRunning},
    {u"IDtmApplication", kSinceConfigured},
    {u"IDtmChannel", kSinceRunning},
    {u"IDtmDocumentation", kSinceConfigured},
    {u"IDtmDiagnosis", kSinceConfigured},
    {u"IDtmInformation", kSinceEnabled},
    {u"IDtmImportExport", StateSet{Configured}},
    {u"IDtmOnlineDiagnosis", kOnlineOrWaiting},
    {u"IDtmOnlineParameter", kOnlineOrWaiting},
    {u"IDtmParameter", kSinceConfigured},
    {u"IFdtCommunicationEvents", kCommunication},
    {u"IFdtEvents", kSinceRunning},
    {u"IFdtChannel", kSinceRunning},
    {u"IFdtChannelActiveXInformation", kSinceRunning},
    {u"IFdtChannelSubTopology::OnAddChild", kSinceRunning},
    {u"IFdtChannelSubTopology::OnRemoveChild", kSinceRunning},
    {u"IFdtChannelSubTopology::ScanRequest", kOnlineOrWaiting},
    {u"IFdtChannelSubTopology::ValidateAddChild", kSinceRunning},
    {u"IFdtChannelSubTopology::ValidateRemoveChild", kSinceRunning},
    {u"IFdtCommunication::Abort", kCommunication},
    {u"IFdtCommunication::ConnectRequest", kCommunication},
    {u"IFdtCommunication::DisconnectRequest", kCommunication},
    {u"IFdtCommunication::TransactionRequest", kCommunication},
    {u"IFdtCommunication::GetSupportedProtocols", kSinceConfigured},
    {u"IFdtCommunication::SequenceBegin", kCommunication},
    {u"IFdtCommunication::SequenceStart", kCommunication},
    {u"IFdtCommunication::SequenceEnd", kCommunication},
    {u"IFdtFunctionBlockData", kSinceConfigured},
    {u"IDtm2::Environment2", kCreated},
    {u"IDtm2::SetSystemGuiLabel", kSinceEnabled},
    {u"IDtmInformation2", kSinceEnabled},
    {u"IDtmHardwareIdentification", kCommunication},
    {u"IFdtCommunicationEvents2", kCommunication},
    {u"IFdtChannelSubTopology2::SetChildrenAddresses", kSinceRunning},
    {u"IFdtChannelScan::ScanRequest", kOnlineOrWaiting},
    {u"IFdtChannelScan::CancelAction", kOnlineOrWaiting},
    {u"IDtmSingleInstanceDataAccess::GetItemList", kSinceConfigured},
    {u"IDtmSingleInstanceDataAccess::Read", kSinceConfigured},
    {u"IDtmSingleInstanceDataAccess::Write", kSinceConfigured},
    {u"IDtmSingleDeviceDataAccess::CancelRequest", kCommunication},
    {u"IDtmSingleDeviceDataAccess::ItemListRequest", kSinceConfigured},
    {u"IDtmSingleDeviceDataAccess::ReadRequest", kOnlineOrWaiting},
    {u"IDtmSingleDeviceDataAccess::WriteRequest", kOnlineOrWaiting},
};
static_assert(std::size(kDtmCalls) == static_cast<int>(DtmCallCondition::DeviceDataWriteRequest) + 1);

// In the order of FrameCallCondition.
constexpr Condition kFrameCalls[] = {
    {u"IFdtContainer::GetXMLSchemaPath", kSinceEnvironment},
    {u"IFdtContainer::LockDataSet", kSinceRunning},
    {u"IFdtContainer::SaveRequest", kSinceRunning},
    {u"IFdtContainer::UnlockDataSet", kWhileSaving},
    {u"IDtmEvents::OnApplicationClosed", kSinceRunning},
    {u"IDtmEvents::OnDownloadFinished", StateSet{Online}},
    {u"IDtmEvents::OnErrorMessage", kSinceEnvironment},
    {u"IDtmEvents::OnFunctionChanged", kSinceRunning},
    {u"IDtmEvents::OnChannelFunctionChanged", kSinceRunning},
    {u"IDtmEvents::OnInvokedFunctionFinished", kSinceRunning},
    {u"IDtmEvents::OnNavigation", kSinceConfigured},
    {u"IDtmEvents::OnOnlineStateChanged", kCommunication},
    {u"IDtmEvents::OnParameterChanged", kWhileSaving},
    {u"IDtmEvents::OnPreparedToRelease", StateSet{Zombie}},
    {u"IDtmEvents::OnPreparedToReleaseCommunication", kCommunication},
    {u"IDtmEvents::OnPrint", kSinceRunning},
    {u"IDtmEvents::OnProgress", kSinceConfigured},
    {u"IDtmEvents::OnScanResponse", StateSet{Online}},
    {u"IDtmEvents::OnUploadFinished", StateSet{Online}},
    {u"IDtmAuditTrailEvents", kSinceConfigured},
    {u"IFdtActiveX", kSinceRunning},
    {u"IFdtActiveX2", kSinceRunning},
    {u"IFdtBulkData", kSinceEnabled},
    {u"IFdtDialog", kSinceRunning},
    {u"IFdtTopology", kSinceConfigured},
    {u"IDtmSingleDeviceDataAccessEvents::OnItemListResponse", kSinceConfigured},
    {u"IDtmSingleDeviceDataAccessEvents::OnDeviceItemListChanged", kSinceConfigured},
    {u"IDtmSingleDeviceDataAccessEvents::OnReadResponse", kOnlineOrWaiting},
    {u"IDtmSingleDeviceDataAccessEvents::OnWriteResponse", kOnlineOrWaiting},
    {u"IDtmSingleInstanceDataAccessEvents", kSinceConfigured},
};
static_assert(std::size(kFrameCalls) == static_cast<int>(FrameCallCondition::InstanceDataEvents) + 1);

void Verify(const Condition& call, DtmState state) {
  if (call.allowedIn.Has(state)) return;
  throw CBaseException(Here(), 525, Format(u"%s [State:%s]", call.name, CDTMStateMachine::GetStateName(state)));
}

}  // namespace

void VerifyCallCondition(DtmCallCondition call, DtmState state) { Verify(kDtmCalls[static_cast<int>(call)], state); }
void VerifyCallCondition(FrameCallCondition call, DtmState state) {
  Verify(kFrameCalls[static_cast<int>(call)], state);
}
