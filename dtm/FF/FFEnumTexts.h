#pragma once

#include <cstdint>

#include "platform/text/Text.h"

// Enumerations of the fieldbus documents and their words there. A value without a word gives the empty text. Words are
// compared exactly; an unknown one gives the last value of its enumeration.

/// How the initiate of an FMS connection names what it wants to reach.
enum class EConnectOption : std::int32_t { VCRSelector, NMAAccess, FBAPConnect };
Text ConnectOptionText(EConnectOption option);

/// Who ends an FMS connection.
enum class EAbortIdentifier : std::int32_t { FMSUser, FMS, FAS, DLL };
Text AbortIdentifierText(EAbortIdentifier identifier);

/// The services whose success is a mere confirmation.
enum class EFmsService : std::int32_t {
  FmsWrite,
  FmsDeleteVariableList,
  FmsGenericInitiateDownloadSequence,
  FmsGenericDownloadSegment,
  FmsAbort
};
Text FmsServiceText(EFmsService service);
EFmsService ParseFmsService(std::u16string_view text);

enum class ELogicalStatus : std::int32_t {
  StateChangesAllowed,
  LimitedServicesPermitted,
  OdLoadingNonInteracting,
  Other
};
ELogicalStatus ParseLogicalStatus(std::u16string_view text);

enum class EPhysicalStatus : std::int32_t { Operational, PartiallyOperational, Inoperable, Other };
EPhysicalStatus ParsePhysicalStatus(std::u16string_view text);

/// How a system-management service ended. The failures, 1 to 21, only have words.
enum class ESmResult : std::int32_t { Success };
Text SmResultText(ESmResult result);
ESmResult ParseSmResult(std::u16string_view text);

enum class ESmService : std::int32_t {
  SmSetPDTag,
  SmSetAddress,
  SmClearAddress,
  SmIdentify,
  SmFindTagQuery,
  SmClearAssignmentInfo,
  Other
};
ESmService ParseSmService(std::u16string_view text);

/// What the name, or the index, in a request for object descriptions stands for. The words are names of elements.
enum class EOdNameKind : std::int32_t { Variable, VariableList, Domain, Event, ProgramInvocation };
enum class EOdIndexKind : std::int32_t { Index, StartIndex };
Text OdKindText(EOdNameKind kind);
Text OdKindText(EOdIndexKind kind);
