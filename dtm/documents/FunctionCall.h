#pragma once

#include "platform/text/Text.h"

// The documents by which frame and DTM name a function of the DTM and the phase that the project is in. A text that is
// no such document raises code 526.

/// The application id and the phase are codes of FdtEnumTexts.h.
Text BuildFunctionCall(std::int32_t functionId, std::int32_t operationPhase = 0, std::int32_t applicationId = 0);
/// 0 when the document names no function.
std::int32_t GetFunctionId(const Text& functionCall);
/// 0 when the document names no phase that FDT knows.
std::int32_t GetOperationPhase(const Text& operationPhase);
