/*
 * Answers the calls of the open user interfaces. Texts, the data set lock, registration and
 * messages are handled with the DTM's own parts in dtm_; layouts, values, read and write requests,
 * edit sessions and methods go to device_. Serve and Answer wrap the work and are given kAnyState
 * or an error code. SetEngineeringValue, WriteRequest and the changing edit commands turn an
 * observer away before the device is asked. Registering and unregistering a control can also take
 * and give back the data set lock.
 */
#include "dtm/core/DTMCore.h"
#include "dtm/documents/UserDialog.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "interfaces/EditSessionCommands.h"

// What the open controls ask of the DTM, in whatever state it is.

// --------------------------------------------------------------------------------------------------- IDTMBaseServices

HRESULT CDTMCore::CloseRequest(const Text& invokeId) {
  return Serve(kAnyState, [&] { dtm_.controls.CloseRequest(invokeId, static_cast<IDtm*>(this)); });
}

HRESULT CDTMCore::GetText(const Text& key, Text* text) {
  // The leading colons are needed: inside the class the plain name finds this method, which hides
  // the free function.
  return Answer(kAnyState, text, [&] { return ::GetText(key); });
}

HRESULT CDTMCore::LockDataSet(VARIANT_BOOL* locked) {
  return Answer(kAnyState, locked, [&] { return dtm_.dataSet.Lock(); });
}

HRESULT CDTMCore::UnlockDataSet(VARIANT_BOOL* unlocked) {
  return Answer(kAnyState, unlocked, [&] {
    // Unlock reports nothing back here, so the caller gets true whether or not there was a lock to
    // give back.
    dtm_.dataSet.Unlock();
    return true;
  });
}

HRESULT CDTMCore::GetVersionInfo(Text* version) {
  return Answer(kAnyState, version, [] { return Text(); });
}

HRESULT CDTMCore::GetDTMInfo(Text* document) {
  const auto build = [&] {
    const XmlDocument info = GetXMLLoader().LoadFromString(u"<DTMInfo/>");
    const std::pair<const char16_t*, Text> values[] = {
        {u"state", CDTMStateMachine::GetStateName(dtm_.status.GetState())},
        {u"dataSetState", DataSetStateToString(dtm_.status.GetDataSetState())},
        {u"tag", dtm_.status.GetDtmTag()},
        {u"deviceDescription", {}},
        {u"name", dtm_.deviceType.GetVerInfo_Name()},
        {u"userLevel", UserLevelToString(dtm_.user.GetUserLevel())},
        {u"isPrivateDialogEnabled", CConversions::ToString(dtm_.status.IsPrivateDialogEnabled())},
        {u"modifiedInDevice", CConversions::ToString(dtm_.status.GetIsModifiedInDevice())},
    };
    for (const auto& [name, value] : values) info.DocumentElement().SetAttribute(name, value);
    return info.Xml();
  };
  const HRESULT result = Answer(kErrorCode, document, build);
  // A caller that ignores the result still gets a document it can parse, the bare root without
  // attributes. The pointer is tested first because it may be null here.
  if (document && Failed(result)) *document = u"<DTMInfo/>";
  return result;
}

HRESULT CDTMCore::GetItem(const Text& name, Variant* value) {
  return Answer(kErrorCode, value, [&] { return device_->GetItem(name); });
}

HRESULT CDTMCore::SetItem(const Text& name, const Variant& value, VARIANT_BOOL* accepted) {
  return Answer(kErrorCode, accepted, [&] { return device_->SetItem(name, value); });
}

HRESULT CDTMCore::RegisterActiveXControl(const Text& progId, const Text& invokeId, IUnknown* control,
                                         VARIANT_BOOL lockDataSet, VARIANT_BOOL* granted) {
  return Answer(kAnyState, granted, [&] {
    dtm_.controls.RegisterControl(progId, invokeId, control);
    // The lock is tried only on request: with lockDataSet false the answer is true and the data
    // set is not touched. With it true, the answer is whatever Lock returns; the control has been
    // registered by then in either case.
    return !CConversions::ToBool(lockDataSet) || dtm_.dataSet.Lock();
  });
}

// The answer is true even for an unknown invokeId. A second call for the same control therefore
// unlocks nothing and still reports true.
HRESULT CDTMCore::UnregisterActiveXControl(const Text& invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* done) {
  return Answer(kAnyState, done, [&] {
    // A control that is not there has no lock: giving one back would take it from somebody else.
    const bool wasRegistered = dtm_.controls.UnregisterControl(invokeId);
    if (wasRegistered && CConversions::ToBool(unlockDataSet)) dtm_.dataSet.Unlock();
    return true;
  });
}

// --------------------------------------------------------------------------------------------------- IParameterAccess

HRESULT CDTMCore::GetLayoutDescription(const Text& progId, std::int32_t application, Text* layout) {
  return Answer(E_FAIL, layout, [&] { return device_->GetLayoutDescription(progId, application); });
}

HRESULT CDTMCore::GetViewLayoutDescription(const Text& progId, std::int32_t application, std::int32_t viewId,
                                           Text* layout) {
  return Answer(E_FAIL, layout, [&] { return device_->GetViewLayoutDescription(progId, application, viewId); });
}

HRESULT CDTMCore::GetViewDataForUser(const Text& progId, std::int32_t application, std::int32_t viewId,
                                     Text* viewData) {
  return Answer(E_FAIL, viewData, [&] { return device_->GetViewDataForUser(progId, application, viewId); });
}

HRESULT CDTMCore::GetViewData(std::int32_t application, const Text& controls, Text* viewData) {
  return Answer(E_FAIL, viewData, [&] { return device_->GetViewData(application, controls); });
}

HRESULT CDTMCore::GetParameterDescription(std::int32_t application, std::int32_t parameterId, std::int32_t* kind,
                                          Text* controlData) {
  // Answer looks after controlData only, so the second output is checked by hand before any work
  // is done.
  if (!kind) return E_POINTER;
  // The device fills this by reference. It is copied to the caller after success and failure
  // alike, so a device that fails before setting it yields kNoDescription and not an undefined
  // value.
  ParameterDescriptionKind needed = kNoDescription;
  const HRESULT result =
      Answer(E_FAIL, controlData, [&] { return device_->GetParameterDescription(application, parameterId, needed); });
  *kind = needed;
  return result;
}

HRESULT CDTMCore::SetEngineeringValue(std::int32_t application, std::int32_t parameterId, const Text& value,
                                      Text* error) {
  const auto set = [&] {
    // A refusal is an ordinary result here: the text of code 585 is returned like any error text
    // from the device, and nothing is thrown.
    if (MayOnlyObserve()) return CBaseException(Here(), 585).GetErrorText();
    return device_->SetEngineeringValue(application, parameterId, value);
  };
  Text ignored;  // some callers do not want to know
  // The text needs a place to go, so a null pointer is replaced by the local one and the value is
  // set all the same.
  return Answer(E_FAIL, error ? error : &ignored, set);
}

HRESULT CDTMCore::ReadRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                              VARIANT_BOOL atFront, VARIANT_BOOL* queued) {
  return Answer(kAnyState, queued, [&] {
    return device_->ReadRequest(application, uiInstanceId, parameterId, CConversions::ToBool(atFront));
  });
}

HRESULT CDTMCore::WriteRequest(std::int32_t application, const Text& uiInstanceId, std::int32_t parameterId,
                               VARIANT_BOOL atFront, VARIANT_BOOL* queued) {
  return Answer(kAnyState, queued, [&] {
    // For an observer the left side is already false, so the device never sees the request and
    // queued becomes false. ReadRequest has no such test, because reading changes nothing.
    return !MayOnlyObserve() &&
           device_->WriteRequest(application, uiInstanceId, parameterId, CConversions::ToBool(atFront));
  });
}

HRESULT CDTMCore::CancelReadRequests(const Text& uiInstanceId, VARIANT_BOOL all, VARIANT_BOOL* done) {
  return Answer(kAnyState, done, [&] {
    // With this call, as with CancelWriteRequests, the answer is true whether or not anything was
    // waiting to be cancelled.
    device_->CancelReadRequests(uiInstanceId, CConversions::ToBool(all));
    return true;
  });
}

HRESULT CDTMCore::CancelWriteRequests(const Text& uiInstanceId, VARIANT_BOOL all, VARIANT_BOOL* done) {
  return Answer(kAnyState, done, [&] {
    device_->CancelWriteRequests(uiInstanceId, CConversions::ToBool(all));
    return true;
  });
}

HRESULT CDTMCore::ManageEditSession(std::int32_t application, std::int32_t command, const Text& text,
                                    VARIANT_BOOL* result) {
  using namespace EditSession;
  // These four commands count as changes. An observer who sends kApply gets false without the
  // device being asked, while a command outside the list reaches the device for every user. A new
  // command that changes data must be added here, or observers could use it.
  const bool isChange =
      command == kApply || command == kWriteParameter || command == kApplyData || command == kWriteArrayElement;
  const auto manage = [&] {
    return !(isChange && MayOnlyObserve()) && device_->ManageEditSession(application, command, text);
  };
  return Answer(E_FAIL, result, manage);
}

HRESULT CDTMCore::GetFunctionState(const Text& functionCall, std::int32_t* application) {
  if (!application) return E_POINTER;
  // The caller's value is read as well as written, so it must be set before the call. If it holds
  // 7 and the device has no answer, it stays 7; if the device answers 3, it becomes 3. Both uses
  // need the null check above.
  return Serve(E_FAIL, [&] { *application = device_->GetFunctionState(functionCall).value_or(*application); });
}

// -------------------------------------------------------------------------------------- messages, methods and traces

HRESULT CDTMCore::ShowMessage(std::int32_t type, const Text& title, const Text& message) {
  return Serve(kAnyState, [&] { CUserDialog(dtm_.frame).ShowDialog(static_cast<EMessageType>(type), title, message); });
}

HRESULT CDTMCore::ShowQuestion(std::int32_t type, const Text& title, const Text& message, std::int32_t buttons,
                               std::int32_t defaultButton, std::int32_t* answer) {
  return Answer(kAnyState, answer, [&] {
    // This overload of ShowDialog also takes buttons and a default, and its return value becomes
    // the answer; ShowMessage uses the short one and passes nothing back.
    return CUserDialog(dtm_.frame)
        .ShowDialog(static_cast<EMessageType>(type), title, message, static_cast<EMessageButtons>(buttons),
                    static_cast<EDefaultButton>(defaultButton));
  });
}

HRESULT CDTMCore::InvokeMethod(const Text& argument, const Text& methodId, VARIANT_BOOL* queued) {
  return Answer(kAnyState, queued, [&] { return device_->InvokeMethod(argument, methodId); });
}

// The method id is ignored: the device is told to cancel without learning which method was meant,
// and the answer is true regardless.
HRESULT CDTMCore::CancelMethod(const Text&, VARIANT_BOOL* done) {
  return Answer(kAnyState, done, [&] {
    device_->CancelMethod();
    return true;
  });
}

HRESULT CDTMCore::SetMethodResponse(const Text& response, VARIANT_BOOL* done) {
  return Answer(kAnyState, done, [&] {
    device_->SetMethodResponse(response);
    return true;
  });
}

HRESULT CDTMCore::GetObserveParameters(Text* parameters) {
  return Answer(kAnyState, parameters, [&] { return device_->GetObserveParameters(); });
}
