/*
 * Runs uploads, downloads, device methods and printing with the help of the device's worker.
 * Uploads and downloads share one path and differ in the Transfer that describes them:
 * RequestTransfer registers the request with the service and queues the work, Perform does it with
 * the data set locked, and Finish reports the outcome to the controls and the frame. A request
 * that the service accepted but that cannot be performed is withdrawn from it.
 */
#include "dtm/DeviceModel/services/TransferService.h"
#include "dtm/DeviceModel/stores/TransferImage.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/documents/FunctionCall.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/RingLogger.h"

// The long work that the frame and the controls ask for.

namespace {

/// What tells an upload from a download, once the service has its part.
struct Transfer {
  CTransferService& service;
  std::int32_t requestedKind;
  std::int32_t endedKind;
  const char16_t* failure;  ///< for the controls, these three
  // These three are keys for GetText, looked up when the message is sent.
  const char16_t* progressKey;
  const char16_t* failureKey;
  const char16_t* lockFailureKey;
  // Lets Finish call the right one of the frame's two signals without knowing the direction.
  void (CFrameAdapter::*signalFinished)(const Text& invokeId, bool success);
};

// The values are matched to the fields by position. Several neighbours have the same type, so two
// that were swapped would still compile.
Transfer GetUpload(CDeviceModel& model) {
  return {model.GetUploadService(),
          UpdateKind::kUploadRequested,
          UpdateKind::kUploadEnded,
          u"Failed",
          u"UPLOAD_SERVICE_PROGRESS",
          u"UPLOAD_SERVICE_FAILED",
          u"LOCKING_DATASET_FAILED_UPLOAD_PARAMETERS_NOT_PERFORMED",
          &CFrameAdapter::SignalUploadFinished};
}

Transfer GetDownload(CDeviceModel& model) {
  return {model.GetDownloadService(),
          UpdateKind::kDownloadRequested,
          UpdateKind::kDownloadEnded,
          u"Error",
          u"DOWNLOAD_SERVICE_PROGRESS",
          u"DOWNLOAD_SERVICE_FAILED",
          u"LOCKING_DATASET_FAILED_DOWNLOAD_PARAMETERS_NOT_PERFORMED",
          &CFrameAdapter::SignalDownloadFinished};
}

/// Tells everybody how a transfer ended. The frame takes a success as the moment to save, so the data set is locked
/// then.
void Finish(const CDevice& device, const Transfer& transfer, const Text& invokeId, TransferResult result) {
  CDTMBase& dtm = device.dtm;
  // A canceled transfer closes the progress display and tells the controls, but sends the frame
  // neither an error nor the finished signal.
  if (result == TransferResult::Canceled) {
    dtm.frame.SignalProgress(GetText(transfer.progressKey), 100, false);
    dtm.controls.NotifyAll(transfer.endedKind, u"Canceled");
    return;
  }
  const bool succeeded = result == TransferResult::Succeeded;
  if (!succeeded) dtm.frame.SignalError(GetText(transfer.failureKey));
  dtm.controls.NotifyAll(transfer.endedKind, succeeded ? u"Success" : transfer.failure);
  dtm.frame.SignalProgress(GetText(transfer.progressKey), 100, false);
  (dtm.frame.*transfer.signalFinished)(invokeId, succeeded);
}

void Perform(CDevice& device, const Transfer& transfer, const Text& invokeId) {
  CPersistenceManager& dataSet = device.dtm.dataSet;
  if (!dataSet.Lock()) {
    // The service still holds the request, which will not be performed now. The frame then gets
    // two errors, the reason from here and the general one from Finish.
    transfer.service.Withdraw(invokeId);
    device.dtm.frame.SignalError(GetText(transfer.lockFailureKey));
    return Finish(device, transfer, invokeId, TransferResult::Failed);
  }
  // Declared before the call of Finish below, so the lock is released after it, when the frame has
  // had its finished signal.
  const auto unlock = AtEnd([&] { dataSet.Unlock(); });
  dataSet.PublishBacklog();  // a transfer that is canceled or never begins publishes nothing itself
  // Upload and download both hand over their image through this callback. The copy comes first,
  // because OnOnlineStoreComplete reports the online parameters as complete.
  const TransferResult result = transfer.service.Perform(invokeId, [&](const CTransferImage& image) {
    image.CopyTo(device.model.GetParameters().GetVirtualMemory(kOnlineParameters));
    device.worker.OnOnlineStoreComplete();
  });
  Finish(device, transfer, invokeId, result);
}

bool RequestTransfer(CDevice& device, const Transfer& transfer, const Text& invokeId) {
  if (!device.worker.Start() || !transfer.service.Request(invokeId)) return false;
  if (!device.worker.Start()) {  // the frame took its communication back while the user was asked
    transfer.service.Withdraw(invokeId);
    return false;
  }
  device.dtm.controls.NotifyAll(transfer.requestedKind, {});
  // Shared by the copies of run and end, which outlive this function. It tells end whether Perform
  // took over the reporting.
  const auto hasBegun = std::make_shared<bool>(false);
  const auto run = [=, &device] {
    *hasBegun = true;
    Perform(device, transfer, invokeId);
  };
  // Covers work that is dropped before it begins. The controls have already heard of the request,
  // so without this they would wait for an end that never comes, and the service would keep the
  // request.
  const auto end = [=, &device] {
    if (*hasBegun) return;
    transfer.service.Withdraw(invokeId);
    Finish(device, transfer, invokeId, TransferResult::Failed);
  };
  return device.worker.Add({.run = run, .end = AtEnd(end)}, true);
}

}  // namespace

bool CDTMCoreImpl::UploadRequest(const Text& invokeId) {
  return RequestTransfer(Device(), GetUpload(Device().model), invokeId);
}

bool CDTMCoreImpl::DownloadRequest(const Text& invokeId) {
  return RequestTransfer(Device(), GetDownload(Device().model), invokeId);
}

void CDTMCoreImpl::CancelAction(const Text& invokeId) {
  // The invokeId does not tell the direction, so both services are asked; a notification goes out
  // for one that answers true.
  for (const Transfer& transfer : {GetUpload(Device().model), GetDownload(Device().model)}) {
    if (transfer.service.Cancel(invokeId)) dtm_.controls.NotifyAll(transfer.endedKind, u"Canceled");
  }
}

bool CDTMCoreImpl::InvokeMethod(const Text& argument, const Text& methodId) {
  COperations& methods = Device().model.GetOperations();
  // The answer is that of the queue, not the method's result. Both texts are captured by value,
  // since the method may run after this call has returned.
  return Device().worker.Add({.run = [=, &methods] { methods.CallMethodByName(methodId, argument); }});
}

void CDTMCoreImpl::CancelMethod() {
  COperations& methods = Device().model.GetOperations();
  // Called directly and not through the worker, which is occupied by the very method that is to be
  // canceled. SetMethodResponse takes the same way.
  if (methods.IsMethodRunning()) methods.CancelMethod();
}

void CDTMCoreImpl::SetMethodResponse(const Text& response) {
  Device().model.GetOperations().OnMethodResponse(response);
}

Text CDTMCoreImpl::GetDocumentation(const Text& functionCall) {
  CDevice& device = Device();
  if (device.model.GetOperations().IsMethodRunning()) {
    dtm_.frame.SignalError(GetText(u"NO_PRINTING_METHOD_RUNNING"));
    return {};
  }
  const std::int32_t functionId = GetFunctionId(functionCall);
  dtm_.functions.CheckFunctionAvailable(functionId, true);
  if (!device.worker.Start()) return {};

  const CDeviceType& type = dtm_.deviceType;
  const CDocumentationRequest request{
      .functionId = functionId,
      .dtm = {type.GetVerInfo_Name(), type.GetVerInfo_Vendor(), type.GetVerInfo_Version(), type.GetVerInfo_Date()},
      .user = dtm_.user,
      .canceled = device.worker.GetStopToken()};
  // Held by a shared pointer, so that the copy of write given to the worker fills the same text
  // that is returned here.
  const auto document = std::make_shared<Text>();
  // Decided once, before the work is handed over, so that write and the handling of a refusal
  // below agree even if the state changes in between.
  const bool needsDevice = functionId == kOnlineFunction && IsCommunicationState(dtm_.status.GetState());
  const auto write = [=, &device] {
    CDocumentationRequest complete = request;
    // The identity is checked only if the device is needed; if the check fails, the document is
    // written with online set to false.
    complete.online = needsDevice && device.worker.CheckIdentityIfNeeded();
    *document = device.documentation.GetDocumentation(complete);
  };
  if (!device.worker.Execute(write)) {
    if (needsDevice) {
      dtm_.frame.SignalError(GetText(u"NO_PRINTING_DEVICE_BUSY"));
      return {};
    }
    // Runs on the calling thread. As needsDevice is false here, write skips the identity check and
    // leaves the device alone.
    write();  // without the device it needs no worker
  }
  GetLogger().Log(5, {}, Here(), *document);
  return *document;
}
