#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/core/DeviceCommands.h"
#include "dtm/documents/FunctionCall.h"
#include "dtm/documents/UILayoutDescription.h"
#include "dtm/documents/UserDialog.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "interfaces/ClassIds.h"
#include "interfaces/DtmInterfaces.h"
#include "interfaces/EditSessionCommands.h"

// What the controls do with the parameters. The application code under which a control runs names its parameter store.

namespace {

using namespace EditSession;

bool IsOnlineApplication(std::int32_t application) {
  constexpr std::int32_t kOlderCodes[] = {0, 4};
  return application == kOnlineApplication || application == kObserveApplication ||
         std::ranges::count(kOlderCodes, application) > 0;
}

/// The id of the store; codes that name none stay as they are.
int MapApplicationCode(std::int32_t application) {
  return IsOnlineApplication(application) ? kOnlineParameters : application;
}

CVirtualMemory& GetStore(CDevice& device, int id) { return device.model.GetParameters().GetVirtualMemory(id); }

// ---------------------------------------------------------------------------------------------------- edits at once

void UpdateNavigation(CDevice& device, std::int32_t application) {
  const int store = MapApplicationCode(application);
  if (store != kOfflineParameters && store != kOnlineParameters) return;
  const Text progId = store == kOfflineParameters ? kOfflineControlProgId : kOnlineControlProgId;
  const Text status = device.model.GetUIService().BuildNavigationStatus(store, progId);
  device.dtm.controls.NotifyControl(progId, UpdateKind::kNavigationStatus, status);
}

Text SetValue(CDevice& device, std::int32_t application, ParameterId id, const Text& value) {
  CAutoLock lock(device.model.GetParameters().GetLock());
  const Text refusal = device.model.GetUIService().SetEngineeringValue(MapApplicationCode(application), id, value);
  if (IsOnlineApplication(application)) {
    device.typedValues.erase(id);
    if (refusal.empty()) {
      const auto typed = GetStore(device, kOnlineParameters).GetPrimitiveParameter(id).GetRawValue();
      device.typedValues[id].assign(typed.begin(), typed.end());
    }
  }
  lock.Unlock();
  UpdateNavigation(device, application);
  return refusal;
}

void ApplyEdits(CDevice& device) {
  if (!GetStore(device, kOfflineParameters).ApplyEdit()) return;
  device.dtm.status.SetDataSetState(kDataSetValidModified);
  device.dtm.dataSet.SetDirty();
  device.dtm.dataSet.Publish();
}

void AskToApply(CDevice& device) try {
  CVirtualMemory& offline = GetStore(device, kOfflineParameters);
  if (!offline.HasEditChanges()) return;
  const EMessageAnswer answer = CUserDialog(device.dtm.frame)
                                    .ShowDialog(kMessageQuestion, GetText(u"OFFLINEUI_MSGBOX_TITLE"),
                                                GetText(u"OFFLINEUI_ASK_USER_CLOSE_UI_V11"), kButtonsYesNo, kDefaultNo);
  if (answer == kAnswerYes) {
    ApplyEdits(device);
  } else {
    offline.CancelEdit();
  }
} catch (...) {
  LogCaughtException(device.dtm.status.GetDtmTag());
}

void ApplyData(CDevice& device, const Text& text) try {
  const XmlNode data = GetXMLLoader().LoadFromString(text, true).SelectSingleNode(u"//ApplyData");
  if (!data) return;
  const ParameterId id = CConversions::ToUInt32(data.GetAttribute(u"parameterId"));
  if (SetValue(device, kOfflineApplication, id, data.GetAttribute(u"newValue")).empty()) ApplyEdits(device);
} catch (...) {
  LogCaughtException(device.dtm.status.GetDtmTag());
}

// ----------------------------------------------------------------------------------------------- work for the worker

void AddDocumentation(CDevice& device, const Text& text) {
  const XmlDocument document = GetXMLLoader().LoadFromString(text, true);
  const XmlNode data = document.SelectSingleNode(u"//UserDocumentation/DocumentationData");
  const Text functionId = CXMLUtilities::GetAttributeValue(document, u"//UserDocumentation", u"functionId");
  if (data) device.documentation.RegisterFunctionDocumentation(CConversions::ToInt32(functionId), data.InnerText());
}

/// Controls that do not show the device's values have no business with it: their requests are taken, without effect.
bool QueueNothing(CDevice& device) {
  return device.worker.Add({.run = [] {}});
}

bool Queue(CDevice& device, CommandRequest request, std::int32_t command, const Text& uiInstanceId, ParameterId id,
           bool atFront) {
  request.command = command;
  request.parameter = id;
  request.uiInstanceId = uiInstanceId;
  return device.worker.Add(std::move(request), atFront);
}

bool QueueRead(CDevice& device, std::int32_t application, const Text& uiInstanceId, ParameterId id, bool atFront) {
  if (!IsOnlineApplication(application)) {
    device.model.GetCommunicationService().GetCommunicationOptimizer().ForgetParameter(id);
    return QueueNothing(device);
  }
  if (!Queue(device, MakeReadRequest(device, id), kReadParameter, uiInstanceId, id, atFront)) return false;
  device.worker.ExpectIdentityCheck();
  return true;
}

bool QueueWrite(CDevice& device, std::int32_t application, const Text& uiInstanceId, ParameterId id, bool atFront) {
  if (!IsOnlineApplication(application)) return QueueNothing(device);
  CommandRequest write = MakeWriteRequest(device, id);
  // It may change other values too, as a reset does: no read that waits in front of it stands for a later one.
  device.model.GetCommunicationService().GetCommunicationOptimizer().Reset();
  // An older value must not be written behind this one.
  device.worker.Cancel(
      [=](const CommandRequest& request) { return request.command == kWriteParameter && request.parameter == id; });
  return Queue(device, std::move(write), kWriteParameter, uiInstanceId, id, atFront);
}

/// Removes the reads or the writes of one control, or of all.
void Cancel(CDevice& device, std::int32_t command, const std::optional<Text>& uiInstanceId = {}) {
  device.worker.Cancel([&](const CommandRequest& request) {
    return request.command == command && (!uiInstanceId || request.uiInstanceId == *uiInstanceId);
  });
}

/// The page that the controls show while an action before or after an edit runs.
Text BuildMethodPage() {
  const XmlDocument page =
      GetXMLLoader().LoadFromString(u"<MethodPage><UILayoutDescription/><ControlData/><Response/></MethodPage>");
  CUILayoutDescription layout(page);
  layout.AddGenericView(1);
  layout.AddCaptionControl(1, GetText(u"DTMCOREIMPL_EDITACTION_RUN"));
  return page.Xml();
}

/// The controls wait from here to the end of the action, whatever becomes of it.
bool QueueEditAction(CDevice& device, std::int32_t application, const char16_t* errorKey,
                     std::function<void()> action) {
  if (!IsOnlineApplication(application) || !IsCommunicationState(device.dtm.status.GetState())) return false;
  device.dtm.controls.NotifyAll(UpdateKind::kEditActionStarted, BuildMethodPage());
  const auto run = [=, &device] {
    if (device.model.GetIdentificationService().IsExpectedDeviceTypeConnected()) {
      action();
    } else {
      device.dtm.frame.SignalError(GetText(errorKey));
    }
  };
  const auto end = [&device] { device.dtm.controls.NotifyAll(UpdateKind::kEditActionEnded, {}); };
  return device.worker.Add({.run = run, .end = AtEnd(end)});
}

bool QueuePreEditAction(CDevice& device, std::int32_t application, const Text& controls) {
  CUIService& ui = device.model.GetUIService();
  const int store = MapApplicationCode(application);
  const XmlDocument viewData = GetXMLLoader().LoadFromString(ui.GetViewData(store, controls));
  if (CXMLUtilities::GetAttributeValue(viewData, u"//ViewData", u"preEditActionFlag") != u"1") return false;
  return QueueEditAction(device, application, u"PREEDIT_ACTION_DEVICE_DISCONNECT",
                         [=, &ui] { ui.ExecutePreEditActionsForControls(store, controls); });
}

bool QueuePostEditAction(CDevice& device, std::int32_t application, ParameterId id) {
  CUIService& ui = device.model.GetUIService();
  const int store = MapApplicationCode(application);
  const auto* parameter = dynamic_cast<const CPrimitiveParameter*>(GetStore(device, store).FindParameter(id));
  if (!parameter || parameter->GetLinks().postEditActions.empty()) return false;
  return QueueEditAction(device, application, u"POSTEDIT_ACTION_DEVICE_DISCONNECT",
                         [=, &ui] { ui.ExecutePostEditAction(store, id); });
}

// ------------------------------------------------------------------------------------------------------ the commands

constexpr struct Command {
  std::int32_t code;
  bool needsWorker;
  bool (*execute)(CDevice& device, std::int32_t application, const Text& text);
} kCommands[] = {
    {kOpen, true,
     [](CDevice& device, std::int32_t application, const Text&) {
       device.model.GetCommunicationService().GetCommunicationOptimizer().Reset();
       if (IsOnlineApplication(application)) device.worker.ForgetFailedRead();
       // Without a way to the device too: the control waits for the result.
       const auto check = [=, &device] {
         if (IsOnlineApplication(application)) device.worker.OpenSession();
       };
       if (!device.worker.Add({.run = check}, true)) return false;
       device.worker.ExpectIdentityCheck();
       return true;
     }},
    {kClose, false,
     [](CDevice& device, std::int32_t, const Text& text) {
       if (text == u"CancelConsistencyUpload") device.worker.CancelIdentityCheck();
       return false;
     }},
    {kApply, false,
     [](CDevice& device, std::int32_t application, const Text&) {
       if (application == kOfflineApplication) ApplyEdits(device);
       return false;
     }},
    {kDiscard, false,
     [](CDevice& device, std::int32_t application, const Text&) {
       GetStore(device, MapApplicationCode(application)).CancelEdit();
       return false;
     }},
    {kReadParameter, true,
     [](CDevice& device, std::int32_t application, const Text& text) {
       const ParameterId id = CConversions::ToUInt32(text);
       return !device.model.GetCommunicationService().GetCommunicationOptimizer().IsReadNeeded(id) ||
              QueueRead(device, application, {}, id, false);
     }},
    {kWriteParameter, true,
     [](CDevice& device, std::int32_t application, const Text& id) {
       return QueueWrite(device, application, {}, CConversions::ToUInt32(id), true);
     }},
    {kCancelReads, false,
     [](CDevice& device, std::int32_t application, const Text&) {
       if (IsOnlineApplication(application)) Cancel(device, kReadParameter);
       return true;
     }},
    {kCancelWrites, false,
     [](CDevice& device, std::int32_t application, const Text&) {
       if (IsOnlineApplication(application)) Cancel(device, kWriteParameter);
       return true;
     }},
    {kPrint, false,
     [](CDevice& device, std::int32_t, const Text& functionId) {
       // Not on the worker: the frame may ask for the document inside this call.
       device.dtm.frame.SignalPrint(CConversions::ToInt32(functionId), true);
       return true;
     }},
    {kAddDocumentation, true,
     [](CDevice& device, std::int32_t application, const Text& text) {
       if (IsOnlineApplication(application)) return true;
       return device.worker.Add({.run = [=, &device] { AddDocumentation(device, text); }});
     }},
    {kReportError, false, [](CDevice&, std::int32_t, const Text&) { return true; }},
    {kPreEditAction, true, QueuePreEditAction},
    {kPostEditAction, true,
     [](CDevice& device, std::int32_t application, const Text& id) {
       return QueuePostEditAction(device, application, CConversions::ToUInt32(id));
     }},
    {kAskToApply, false,
     [](CDevice& device, std::int32_t application, const Text&) {
       if (application == kOfflineApplication) AskToApply(device);
       return true;
     }},
    {kApplyData, false,
     [](CDevice& device, std::int32_t, const Text& text) {
       ApplyData(device, text);
       return false;
     }},
    {kUpdateNavigation, false,
     [](CDevice& device, std::int32_t application, const Text&) {
       UpdateNavigation(device, application);
       return false;
     }},
};

}  // namespace

bool CDTMCoreImpl::ManageEditSession(std::int32_t application, std::int32_t code, const Text& text) {
  const Command* const command = std::ranges::find(kCommands, code, &Command::code);
  const bool isKnown = command != std::end(kCommands);
  // These also go on after PrepareToRelease: while it closes the controls, their users may still keep their edits.
  if (isKnown && !command->needsWorker) return command->execute(Device(), application, text);
  if (isReleased_) {
    GetLogger().Log(5, dtm_.status.GetDtmTag(), Here(), u"shutting down!!!");
    return false;
  }
  CDevice& device = Device();
  if (device.worker.GetRequestCount() >= maximumRequestCount_ || !device.worker.Start()) return false;
  if (isKnown) return command->execute(device, application, text);
  if (!IsOnlineApplication(application)) return QueueNothing(device);
  return device.worker.Add(MakeDeviceRequest(device, code, text));
}

bool CDTMCoreImpl::ReadRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                               bool atFront) {
  const auto id = static_cast<ParameterId>(parameterId);
  const CVirtualMemory& online = GetStore(Device(), kOnlineParameters);
  CParameterBase* const parameter = online.FindParameter(id);
  if (!parameter || parameter->GetParameterType() == EImageParameter || !parameter->IsReadable()) return false;
  if (dtm_.status.GetState() != DtmState::Online) {
    if (auto* value = dynamic_cast<CPrimitiveParameter*>(parameter)) value->SetValueValid(false);
    online.NotifyParameterChanged(UpdateKind::kParameterChanged, id);
    return false;
  }
  if (!Device().model.GetCommunicationService().GetCommunicationOptimizer().IsReadNeeded(id)) return false;
  return QueueRead(Device(), application, uiInstanceId, id, atFront);
}

bool CDTMCoreImpl::WriteRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                                bool atFront) {
  const auto id = static_cast<ParameterId>(parameterId);
  const CParameterBase* const parameter = GetStore(Device(), kOnlineParameters).GetParameter(id);
  return parameter && parameter->IsReadable() && QueueWrite(Device(), application, uiInstanceId, id, atFront);
}

void CDTMCoreImpl::CancelReadRequests(const Text& uiInstanceId, bool all) {
  Cancel(Device(), kReadParameter, all ? std::nullopt : std::optional(uiInstanceId));
}

void CDTMCoreImpl::CancelWriteRequests(const Text& uiInstanceId, bool all) {
  Cancel(Device(), kWriteParameter, all ? std::nullopt : std::optional(uiInstanceId));
}

// ----------------------------------------------------------------------------------------------- descriptions, values

Text CDTMCoreImpl::GetLayoutDescription(const Text& progId, std::int32_t application) {
  return Device().model.GetUIService().GetLayoutDescription(dtm_.user, progId, MapApplicationCode(application));
}

Text CDTMCoreImpl::GetViewLayoutDescription(const Text& progId, std::int32_t application, std::int32_t viewId) {
  return Device().model.GetUIService().GetLayoutDescriptionEx(dtm_.user, progId, MapApplicationCode(application),
                                                              static_cast<std::uint32_t>(viewId));
}

Text CDTMCoreImpl::GetViewDataForUser(const Text& progId, std::int32_t application, std::int32_t viewId) {
  return Device().model.GetUIService().GetViewDataForView(dtm_.user, progId, MapApplicationCode(application),
                                                          static_cast<std::uint32_t>(viewId));
}

Text CDTMCoreImpl::GetViewData(std::int32_t application, const Text& controls) {
  return Device().model.GetUIService().GetViewData(MapApplicationCode(application), controls);
}

Text CDTMCoreImpl::GetParameterDescription(std::int32_t application, std::int32_t parameterId,
                                           ParameterDescriptionKind& kind) {
  return Device().model.GetUIService().GetParameterDescription(MapApplicationCode(application),
                                                               static_cast<ParameterId>(parameterId), kind);
}

Text CDTMCoreImpl::SetEngineeringValue(std::int32_t application, std::int32_t parameterId, const Text& value) {
  return SetValue(Device(), application, static_cast<ParameterId>(parameterId), value);
}

std::optional<std::int32_t> CDTMCoreImpl::GetFunctionState(const Text& functionCall) {
  switch (GetFunctionId(functionCall)) {
    case kOfflineFunction:
      return kOfflineApplication;
    case kOnlineFunction:
      return kOnlineApplication;
    default:
      return {};
  }
}
