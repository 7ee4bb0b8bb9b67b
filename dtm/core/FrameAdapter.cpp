/*
 * Carries calls from the DTM to its frame through COM interfaces, which are queried from the
 * registered container at each use. One-way messages go through Notify, which logs a failure of
 * the frame's method; questions go through Ask, which turns the frame's boolean into S_OK or
 * S_FALSE. Try turns an exception into a log entry and an empty answer, while the operations on a
 * channel's children let exceptions through. Errors signalled before a container is set wait in
 * untoldErrors_ until SetFrameContainer sends them.
 */
#include "dtm/core/FrameAdapter.h"

#include "dtm/documents/DTMProxy.h"
#include "dtm/documents/FunctionCall.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "dtm/foundation/XMLLoader.h"
#include "interfaces/Proxies.h"

namespace {

// The default argument is evaluated where Refusal is called, so the exception names the operation
// that was refused and not this helper.
CBaseException Refusal(const char16_t* method, HRESULT result,
                       std::source_location place = std::source_location::current()) {
  return CBaseException(Here(place), 583, Text(method) + u" hr=" + CConversions::ToString(result));
}

Text GetPath(IFdtChannel& channel) {
  Text path;
  CheckResult(channel.GetChannelPath(&path));
  return path;
}

bool IsTopologyScan(const Text& scanResult) {
  try {
    CXMLLoader::CheckNamespace(GetXMLLoader().LoadFromString(scanResult), u"x-schema:DTMTopologyScanSchema.xml");
    return true;
  } catch (const CBaseException&) {
    return false;
  }
}

}  // namespace

CFrameAdapter::~CFrameAdapter() {
  // The count is above zero when a DTM was not released, and below zero when more were released
  // than borrowed.
  if (borrowedDtms_ != 0) Log(2, u"Imbalance between GetDTMForSystemTag and ReleaseDTMForSystemTag detected!");
}

// ------------------------------------------------------------------------------------------------- how calls are made

template <typename Work>
auto CFrameAdapter::Try(Work work, std::source_location place) const -> decltype(work()) {
  // An exception becomes the value-initialised result of the work: false, null, an empty text or
  // an empty list, and nothing for void. The caller can tell a refusal from an exception by the
  // log alone.
  try {
    return work();
  } catch (...) {
    LogCaughtException(status_.GetDtmTag(), place);
    return decltype(work())();
  }
}

// The parameter types come from the method, for type_identity_t keeps the arguments out of
// deduction; a literal is thus converted to the Text that the method wants. The event's name
// converts to an Event at the call, which records the calling place for the log.
template <typename I, typename... Parameters>
void CFrameAdapter::Notify(const Event& event, HRESULT (I::*method)(Parameters...),
                           const std::type_identity_t<Parameters>&... arguments) const {
  const auto notify = [&] {
    const ComPtr<I> frame = Frame<I>();
    // A frame without the interface counts as success, so a missing optional interface is not
    // logged.
    const HRESULT result = frame ? ((*frame).*method)(arguments...) : S_OK;
    if (Failed(result)) Log(1, Text(event.name) + u" failed!", CConversions::ToString(result), event.place);
  };
  Try(notify, event.place);
}

// Callers leave out the last argument, which Ask adds. The preset decides when the frame succeeds
// but leaves the answer untouched: VARIANT_FALSE makes that a no, VARIANT_TRUE a yes.
template <typename I, typename... Parameters, typename... Arguments>
HRESULT CFrameAdapter::Ask(HRESULT (I::*method)(Parameters...), VARIANT_BOOL preset,
                           const Arguments&... arguments) const {
  const ComPtr<I> frame = Frame<I>();
  if (!frame) return E_NOINTERFACE;
  VARIANT_BOOL answer = preset;
  const HRESULT result = ((*frame).*method)(arguments..., &answer);
  if (Failed(result)) return result;
  // Only VARIANT_TRUE, which is -1, counts as yes; an answer of 1 gives S_FALSE here.
  return answer == VARIANT_TRUE ? S_OK : S_FALSE;
}

void CFrameAdapter::Log(int level, const Text& text, const Text& detail, std::source_location place) const {
  GetLogger().Log(level, status_.GetDtmTag(), Here(place), text, detail);
}

// ------------------------------------------------------------------------------------------- what happened in the DTM

void CFrameAdapter::SetFrameContainer(IFdtContainer* container) {
  container_.Set(container);
  if (!container) return;
  CAutoLock lock(untoldLock_);
  const std::vector<Text> errors = std::exchange(untoldErrors_, {});
  // The list is emptied under the lock but sent after its release, for SignalError may take the
  // same lock, and the frame's code is not to run under it.
  lock.Unlock();
  for (const Text& error : errors) SignalError(error);
}

void CFrameAdapter::SignalError(const Text& message) {
  if (!container_.Get()) {
    const CAutoLock lock(untoldLock_);
    untoldErrors_.push_back(message);
    return;
  }
  Notify(u"OnErrorMessage", &IDtmEvents::OnErrorMessage, status_.GetSystemTag(), message);
}

void CFrameAdapter::SignalProgress(const Text& title, std::uint16_t percent, bool show) {
  Notify(u"OnProgress", &IDtmEvents::OnProgress, status_.GetSystemTag(), title, percent,
         CConversions::ToVariantBool(show));
}

void CFrameAdapter::SignalPrint(std::int32_t functionId, bool check) {
  // The outer Try is needed because the check and BuildFunctionCall run before Notify, and so
  // outside its own Try. When the check throws, OnPrint is not sent.
  Try([&] {
    if (check) functions_.CheckFunctionAvailable(functionId, true);
    Notify(u"OnPrint", &IDtmEvents::OnPrint, status_.GetSystemTag(), BuildFunctionCall(functionId));
  });
}

void CFrameAdapter::SignalFunctionFinished(const Text& invokeId, bool success) {
  Notify(u"OnInvokedFunctionFinished", &IDtmEvents::OnInvokedFunctionFinished, invokeId,
         CConversions::ToVariantBool(success));
}

void CFrameAdapter::SignalFunctionChanged() {
  Notify(u"OnFunctionChanged", &IDtmEvents::OnFunctionChanged, status_.GetSystemTag());
}

void CFrameAdapter::SignalApplicationClosed(const Text& invokeId) {
  Notify(u"OnApplicationClosed", &IDtmEvents::OnApplicationClosed, invokeId);
}

void CFrameAdapter::SignalParameterChanged() {
  Notify(u"OnParameterChanged", &IDtmEvents::OnParameterChanged, status_.GetSystemTag(), Text());
}

void CFrameAdapter::SignalOnlineStateChanged(bool online) {
  Notify(u"OnOnlineStateChanged", &IDtmEvents::OnOnlineStateChanged, status_.GetSystemTag(),
         CConversions::ToVariantBool(online));
}

void CFrameAdapter::SignalStateChanged(const Text& transition) {
  Notify(u"OnStateChanged", &IDtmEvents2::OnStateChanged, status_.GetSystemTag(), transition);
}

void CFrameAdapter::SignalPreparedToReleaseCommunication() {
  Notify(u"OnPreparedToReleaseCommunication", &IDtmEvents::OnPreparedToReleaseCommunication, status_.GetSystemTag());
}

void CFrameAdapter::SignalPreparedToRelease() {
  Notify(u"OnPreparedToRelease", &IDtmEvents::OnPreparedToRelease, status_.GetSystemTag());
}

// MarkAsLoaded runs after a successful transfer and before the frame is told. A failed transfer
// leaves the modified flag as it was, and a good one is reported as failed when the marking fails.
void CFrameAdapter::SignalUploadFinished(const Text& invokeId, bool success) {
  Notify(u"OnUploadFinished", &IDtmEvents::OnUploadFinished, invokeId,
         CConversions::ToVariantBool(success && MarkAsLoaded()));
}

void CFrameAdapter::SignalDownloadFinished(const Text& invokeId, bool success) {
  Notify(u"OnDownloadFinished", &IDtmEvents::OnDownloadFinished, invokeId,
         CConversions::ToVariantBool(success && MarkAsLoaded()));
}

bool CFrameAdapter::MarkAsLoaded() {
  return Try([&] {
    // The flag is cleared before Publish, because the image that Publish builds stores it.
    status_.SetIsModifiedInDevice(false);
    dataSet_.Publish();
    return true;
  });
}

void CFrameAdapter::SignalScanResponse(const Text& invokeId, const Text& scanResult) {
  Try([&] {
    if (IsTopologyScan(scanResult)) {
      Notify(u"OnScanResponse", &IDtmEvents::OnScanResponse, invokeId, scanResult);
    } else if (Frame<IScanResponseEvents>()) {
      // Reached for a result that is no topology document. A frame of FDT 1.2.1 without this
      // interface gets no call, since the last branch is for frames of other versions.
      Notify(u"OnScanResponse", &IScanResponseEvents::OnScanResponse, invokeId, scanResult);
    } else if (!status_.IsFdtVersion121()) {
      Notify(u"OnScanResponse", &IDtmEvents::OnScanResponse, invokeId,
             u"<?xml version='1.0'?>\t\t\t\t\t\t\t\t<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml'"
             u" xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >"
             u"\t\t\t\t\t\t\t\t</TopologyScan>");
    }
  });
}

bool CFrameAdapter::SignalAuditTrailTransaction(bool start) {
  return Try([&] {
    const HRESULT result =
        Ask(start ? &IDtmAuditTrailEvents::OnStartTransaction : &IDtmAuditTrailEvents::OnEndTransaction, VARIANT_FALSE,
            status_.GetSystemTag());
    // A frame without an audit trail is not logged, yet the answer is still false. S_FALSE, the
    // frame's no, is logged like a failure.
    if (result != S_OK && result != E_NOINTERFACE) {
      Log(1, start ? u"OnStartTransaction failed!" : u"OnEndTransaction failed!", CConversions::ToString(result));
    }
    return result == S_OK;
  });
}

void CFrameAdapter::SignalAuditTrailEvent(const Text& document) {
  Try([&] {
    GetXMLLoader().Validate(Here(), document);
    Notify(u"OnAuditTrailEvent", &IDtmAuditTrailEvents::OnAuditTrailEvent, status_.GetSystemTag(), document);
  });
}

void CFrameAdapter::SignalExplorerView(HRESULT (IExplorerViewHost::*call)(const Text&, const Text&), const Text& a,
                                       const Text& b) {
  Try([&] {
    // Without an explorer view the control is not told either. Otherwise it is told even when the
    // frame's call fails, because Notify logs that and reports nothing back.
    if (!Frame<IExplorerViewHost>()) return;
    Notify(u"ExplorerViewCall", call, a, b);
    controls_.NotifyControl(u"PellumUI.ExplorerView", UpdateKind::kExplorerView, b);
  });
}

// ------------------------------------------------------------------------------------------- what the frame shall do

bool CFrameAdapter::LockDataSet() {
  return Try([&] {
    status_.VerifyOutgoingCondition(FrameCallCondition::ContainerLockDataSet);
    const Text tag = status_.GetSystemTag();
    // The preset is VARIANT_FALSE because a lock that the frame did not confirm must not be
    // counted as held.
    const bool isLocked = Ask(&IFdtContainer::LockDataSet, VARIANT_FALSE, tag) == S_OK;
    isLocked ? Log(5, u"DataSet was successfully locked", tag) : Log(2, u"Cannot lock DTM dataset");
    return isLocked;
  });
}

bool CFrameAdapter::UnlockDataSet() {
  return Try([&] {
    status_.VerifyOutgoingCondition(FrameCallCondition::ContainerUnlockDataSet);
    const Text tag = status_.GetSystemTag();
    const bool isUnlocked = Ask(&IFdtContainer::UnlockDataSet, VARIANT_FALSE, tag) == S_OK;
    isUnlocked ? Log(5, u"DataSet was successfully unlocked", tag) : Log(2, u"UnlockDataSet failed!");
    return isUnlocked;
  });
}

void CFrameAdapter::SignalSaveRequest() {
  Try([&] {
    const HRESULT result = Ask(&IFdtContainer::SaveRequest, VARIANT_FALSE, status_.GetSystemTag());
    // S_FALSE means that the frame was reached and declined; a missing interface comes as
    // E_NOINTERFACE and is logged below as a failure.
    if (result == S_FALSE) Log(1, u"SaveRequest was not accepted!");
    if (Failed(result)) Log(1, u"SaveRequest failed!", CConversions::ToString(result));
  });
}

bool CFrameAdapter::OpenActiveXRequest(const Text& functionCall) {
  return Try([&] {
    status_.VerifyOutgoingCondition(FrameCallCondition::ActiveX);
    // The preset is VARIANT_TRUE here, so a frame that returns S_OK without writing an answer
    // counts as having accepted the request.
    return Ask(&IFdtActiveX::OpenActiveXControlRequest, VARIANT_TRUE, status_.GetSystemTag(), functionCall) == S_OK;
  });
}

void CFrameAdapter::CloseActiveXRequest(const Text& invokeId) {
  Try([&] {
    status_.VerifyOutgoingCondition(FrameCallCondition::ActiveX);
    const HRESULT result = Ask(&IFdtActiveX::CloseActiveXControlRequest, VARIANT_TRUE, invokeId);
    if (result == S_OK) return;
    Log(2, u"IFdtActiveX::CloseActiveXControlRequest failed!", CConversions::ToString(result));
  });
}

Text CFrameAdapter::UserDialog(const Text& message) {
  return Try([&] {
    status_.VerifyOutgoingCondition(FrameCallCondition::Dialog);
    const ComPtr<IFdtDialog> frame = Frame<IFdtDialog>();
    Text answer;
    // The answer counts only with a succeeding result; whatever a failing frame wrote into it is
    // dropped.
    if (frame && Succeeded(frame->UserDialog(status_.GetSystemTag(), message, &answer))) return answer;
    Log(2, u"UserDialog failed!");
    return Text();
  });
}

// --------------------------------------------------------------------------------------- the other DTMs of the project

ComPtr<IFdtTopology> CFrameAdapter::Topology() const {
  status_.VerifyOutgoingCondition(FrameCallCondition::Topology);
  const ComPtr<IFdtTopology> frame = Frame<IFdtTopology>();
  // Throwing here lets callers use the result without a null test. GetDTMForSystemTag and
  // GetLinkedDTMs turn the exception into an empty answer; the operations on a channel's children
  // pass it on.
  if (!frame) throw CBaseException(Here(), 540, u"IFdtTopology");
  return frame;
}

ComPtr<IDispatch> CFrameAdapter::GetDTMForSystemTag(const Text& systemTag) {
  return Try([&] {
    ComPtr<IDispatch> dtm;
    if (Succeeded(Topology()->GetDtmForSystemTag(systemTag, reinterpret_cast<IDispatch**>(dtm.Receive())))) {
      // Every success wants one ReleaseDTMForSystemTag. The count covers all tags together, so it
      // shows that a release is missing, but not which.
      ++borrowedDtms_;
    } else {
      Log(2, u"SystemTag not found!", systemTag);
    }
    return dtm;
  });
}

bool CFrameAdapter::ReleaseDTMForSystemTag(const Text& systemTag) {
  return Try([&] {
    status_.VerifyOutgoingCondition(FrameCallCondition::Topology);
    const bool isReleased = Ask(&IFdtTopology::ReleaseDtmForSystemTag, VARIANT_FALSE, systemTag) == S_OK;
    // The cast to void gives both branches one type. An unconfirmed release leaves the count as it
    // is, so the DTM still counts as borrowed.
    isReleased ? void(--borrowedDtms_) : Log(2, u"ReleaseDTMForSystemTag failed!", systemTag);
    return isReleased;
  });
}

std::vector<Text> CFrameAdapter::GetLinkedDTMs(const Text& systemTag, const Text& channelPath) {
  return Try([&] { return ReadChildNodes(systemTag, channelPath); });
}

bool CFrameAdapter::IsProtocolRequired(const Text& childSystemTag, const Text& protocolId) {
  return Try([&] {
    const CDeviceType deviceType(CDTMProxy(*this, childSystemTag).GetParameterDocument().GetXML());
    const XmlDocument required =
        GetXMLLoader().LoadFromString(deviceType.ExtractRequiredProtocols(), true, GetFdtCommonNamespaceManager());
    // One matching bus category is enough. A child that names none gives false, and so does one
    // whose document cannot be read, by way of Try.
    return std::ranges::any_of(required.SelectNodes(u"//fdt:BusCategory/@busCategory"), [&](const XmlNode& protocol) {
      return CStringUtilities::IsEqual(protocol.Value(), protocolId, true);
    });
  });
}

std::vector<Text> CFrameAdapter::GetChildren(IFdtChannel& channel) {
  return ReadChildNodes(status_.GetSystemTag(), GetPath(channel));
}

std::vector<Text> CFrameAdapter::ReadChildNodes(const Text& systemTag, const Text& channelPath) const {
  Text document;
  const HRESULT result = Topology()->GetChildNodes(systemTag, channelPath, &document);
  if (Failed(result)) throw Refusal(u"IFdtTopology::GetChildren", result);
  std::vector<Text> children;
  const XmlDocument nodes = GetXMLLoader().LoadFromString(document, true, GetFdtCommonNamespaceManager());
  for (const XmlNode& tag : nodes.SelectNodes(u"//DtmSystemTag/@systemTag")) children.push_back(tag.Value());
  return children;
}

void CFrameAdapter::DeleteChild(IFdtChannel& channel, const Text& child) {
  VARIANT_BOOL deleted = VARIANT_FALSE;  // some frames answer 1
  const HRESULT result = Topology()->DeleteChild(child, GetPath(channel), &deleted);
  // Ask would take just VARIANT_TRUE as yes; here any answer but VARIANT_FALSE will do, so 1 means
  // that the child was deleted. A no with a succeeding result throws as well, and the text then
  // shows that success code.
  if (Failed(result) || deleted == VARIANT_FALSE) {
    throw Refusal(u"IFdtTopology::DeleteChild", result);
  }
}

Text CFrameAdapter::CreateChild(IFdtChannel& channel, const Text& child) {
  Text systemTag;
  const HRESULT result = Topology()->CreateChild(child, GetPath(channel), &systemTag);
  // An empty tag is a refusal even when the result is a success, since the caller could not
  // address the child without it.
  if (Failed(result) || systemTag.empty()) {
    throw Refusal(u"IFdtTopology::CreateChild", result);
  }
  return systemTag;
}
