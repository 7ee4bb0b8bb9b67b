/*
 * Writes and reads the small documents that carry a function id or an operation phase. Both
 * readers load the text, check its namespace and only then look up the attribute, so that another
 * kind of document is refused and not mistaken for one that names nothing.
 */
#include "dtm/documents/FunctionCall.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "platform/text/Format.h"

Text BuildFunctionCall(std::int32_t functionId, std::int32_t operationPhase, std::int32_t applicationId) {
  // An id of 0 leaves the whole element out, so the call then has no content.
  const Text application =
      applicationId == 0 ? Text()
                         : Format(u"<appId:ApplicationId applicationId='%s'/>", ApplicationIdToString(applicationId));
  return Format(
      u"<?xml version='1.0'?>"
      u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' xmlns:func='x-schema:DTMFunctionsSchema.xml'"
      u" xmlns:appId='x-schema:FDTApplicationIdSchema.xml' xmlns:ops='x-schema:FDTOperationPhaseSchema.xml'>"
      u"<FDTFunctionCall func:functionId='%d' ops:operationPhase='%s'>%s</FDTFunctionCall></FDT>",
      functionId, OperationPhaseToString(operationPhase), application);
}

std::int32_t GetFunctionId(const Text& functionCall) {
  try {
    const XmlDocument document = GetXMLLoader().LoadFromString(functionCall, true, GetFdtCommonNamespaceManager());
    CXMLLoader::CheckNamespace(document, u"x-schema:DTMFunctionCallSchema.xml");
    const XmlNode id = document.SelectSingleNode(u"//@func:functionId");
    // A missing attribute is a normal result here and gives 0, not an error.
    return id ? CConversions::ToInt32(id.Value()) : 0;
  } catch (...) {
    // This has to leave by throwing, as no value is returned on this path.
    RethrowCaughtException();
  }
}

std::int32_t GetOperationPhase(const Text& operationPhase) {
  try {
    const XmlDocument document = GetXMLLoader().LoadFromString(operationPhase);
    CXMLLoader::CheckNamespace(document, u"x-schema:FDTOperationPhaseSchema.xml");
    return StringToOperationPhase(CXMLUtilities::GetNodeValue(document, u"//@operationPhase"));
  } catch (...) {
    RethrowCaughtException();
  }
}
