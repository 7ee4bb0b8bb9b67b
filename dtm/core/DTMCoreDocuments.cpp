#include "dtm/core/DTMCore.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/XMLLoader.h"

// What the frame asks of the DTM, and the documents that it gets.

Text CDTMCore::MakeValid(const Text& document, Text (CXMLTagFilter::*filter)(const Text&) const) const {
  if (GetXMLLoader().IsValid(Here(), document)) return document;
  const Text filtered = (CXMLTagFilter(dtm_.status).*filter)(document);
  GetXMLLoader().IsValid(Here(), filtered);  // the frame gets it all the same; the log tells what may be wrong with it
  return filtered;
}

HRESULT CDTMCore::GetFunctions(const Text& operationPhase, Text* functions) {
  return Answer(DtmCallCondition::GetFunctions, functions, [&] {
    return MakeValid(dtm_.functions.GetXML(operationPhase), &CXMLTagFilter::FilterFunctionsDocument);
  });
}

HRESULT CDTMCore::InvokeFunctionRequest(const Text& invokeId, const Text& functionCall, VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::InvokeFunctionRequest, accepted, [&] {
    dtm_.functions.ExecuteFunction(invokeId, functionCall);
    return true;
  });
}

HRESULT CDTMCore::GetActiveXGuid(const Text& functionCall, Text* classId) {
  return Answer(DtmCallCondition::ActiveXInformation, classId,
                [&] { return dtm_.functions.FindActiveXClassId(functionCall); });
}

HRESULT CDTMCore::GetActiveXProgId(const Text& functionCall, Text* progId) {
  return Answer(DtmCallCondition::ActiveXInformation, progId,
                [&] { return dtm_.functions.FindActiveXProgId(functionCall); });
}

HRESULT CDTMCore::GetInformation(Text* information) {
  return Answer(DtmCallCondition::Information, information, [&] {
    const Text document = MakeValid(device_->GetInformation(), &CXMLTagFilter::FilterInformationDocument);
    GetLogger().Log(5, dtm_.status.GetDtmTag(), Here(), u"Returned information XML", document);
    return document;
  });
}

HRESULT CDTMCore::GetDeviceIdentificationInformation(const Text& deviceType, const Text& protocolId,
                                                     Text* identification) {
  return Answer(DtmCallCondition::Information2, identification, [&] {
    const auto tellUser = [&](std::uint16_t code) { dtm_.frame.SignalError(CBaseException({}, code).GetErrorText()); };
    const CDeviceType type(deviceType);
    if (!type.HasProtocol(protocolId) || !IsSupported(type)) {
      tellUser(type.HasProtocol(protocolId) ? 575 : 557);
      return Text();
    }
    const Text schema = CombineFilePath(schemaFolder_, protocolId);
    if (!FileExists(schema) && !FileExists(schema + u".xml")) tellUser(574);
    return device_->GetDeviceIdentification(type, protocolId);
  });
}

HRESULT CDTMCore::GetParameters(const Text&, Text* parameters) {
  return Answer(DtmCallCondition::Parameter, parameters, [&] {
    CDTMParameterDocument document;
    document.LoadDefaultTemplate();
    const auto complete = [&](CDTMParameterDocument& filled) { device_->CompleteParameterDocument(filled); };
    const Text filled = document.GetParameters({dtm_.status, dtm_.dataSet, dtm_.deviceType, dtm_.channels, complete});
    const Text valid = MakeValid(filled, &CXMLTagFilter::FilterParameterDocument);
    GetLogger().Log(5, dtm_.status.GetDtmTag(), Here(), u"Returned parameter document", valid);
    return valid;
  });
}

HRESULT CDTMCore::SetParameters(const Text&, const Text& parameters, VARIANT_BOOL* accepted) {
  bool isLocked = false;
  const auto accept = [&] {
    dtm_.status.VerifyCondition(DtmCallCondition::Parameter);
    if (MayOnlyObserve()) throw CBaseException(Here(), 585);
    CDTMParameterDocument document;
    document.LoadTemplate(parameters);
    isLocked = dtm_.dataSet.Lock();
    if (!isLocked) return false;
    GetXMLLoader().Validate(Here(), parameters);
    CXMLLoader::CheckNamespace(document.GetDocument(), u"x-schema:DTMParameterSchema.xml");
    if (!device_->AcceptParameterDocument(document)) return true;
    dtm_.status.SetDataSetState(kDataSetValidModified);
    dtm_.dataSet.Publish();
    return true;
  };
  const HRESULT result = Answer(kAnyState, accepted, [&] {
    GetLogger().Log(5, dtm_.status.GetDtmTag(), Here(), parameters);
    try {
      return accept();
    } catch (...) {
      dtm_.frame.SignalError(CaughtException().GetErrorText());
      dtm_.frame.SignalError(CBaseException(Here(), 541).GetErrorText());
      throw;
    }
  });
  if (isLocked) dtm_.dataSet.Unlock();
  return result;
}

HRESULT CDTMCore::GetChannels(IChannelCollection** channels) {
  return Answer(DtmCallCondition::Channels, channels, [&] { return dtm_.channels.GetChannelCollection(); });
}

HRESULT CDTMCore::UploadRequest(const Text& invokeId, const Text&, VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::OnlineParameter, accepted, [&] { return device_->UploadRequest(invokeId); });
}

HRESULT CDTMCore::DownloadRequest(const Text& invokeId, const Text&, VARIANT_BOOL* accepted) {
  return Answer(DtmCallCondition::OnlineParameter, accepted, [&] { return device_->DownloadRequest(invokeId); });
}

HRESULT CDTMCore::CancelAction(const Text& invokeId, VARIANT_BOOL* canceled) {
  return Answer(kAnyState, canceled, [&] {
    device_->CancelAction(invokeId);
    return true;
  });
}

HRESULT CDTMCore::GetDocumentation(const Text& functionCall, Text* documentation) {
  const ComPtr<IDtm> self(this);  // the wait serves calls, the frame's last among them
  return Answer(DtmCallCondition::Documentation, documentation,
                [&] { return device_->GetDocumentation(functionCall); });
}
