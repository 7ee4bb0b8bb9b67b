/*
 * Translates between enumeration values and their words by position: entry i of a table is the
 * word of value i, so table and enumeration must keep the same order. ToText and Parse do this for
 * all of them; the functions below only pick the table and, for parsing, the value that unknown
 * text gives. The tables are constant and nothing else is shared, so calls need no order and no
 * lock.
 */
#include "dtm/FF/FFEnumTexts.h"

#include <algorithm>
#include <span>

namespace {

/// The words of an enumeration, from value 0 on.
using Words = std::span<const char16_t* const>;

template <typename Enum>
Text ToText(Words words, Enum value) {
  // A negative value becomes a huge index in the unsigned type, so the one test below covers both
  // ends: of four words, -1 and 4 both give the empty text.
  const auto index = static_cast<std::size_t>(value);
  return index < words.size() ? words[index] : u"";
}

template <typename Enum>
Enum Parse(Words words, std::u16string_view text, Enum last) {
  // Compares contents, not pointers, since the text is a string view. The position found is the
  // value: "limitedServicesPermitted" is at 1.
  const auto word = std::find(words.begin(), words.end(), text);
  return word == words.end() ? last : static_cast<Enum>(word - words.begin());
}

}  // namespace

constexpr const char16_t* kConnectOptions[] = {u"VCRSelector", u"NMAAccess", u"FBAPConnect"};
Text ConnectOptionText(EConnectOption option) { return ToText(kConnectOptions, option); }

constexpr const char16_t* kAbortIdentifiers[] = {u"FMSUSER", u"FMS", u"FAS", u"DLL"};
Text AbortIdentifierText(EAbortIdentifier identifier) { return ToText(kAbortIdentifiers, identifier); }

constexpr const char16_t* kFmsServices[] = {
    u"FmsWrite", u"FmsDeleteVariableList", u"FmsGenericInitiateDownloadSequence", u"FmsGenericDownloadSegment",
    u"FmsAbort",
};
Text FmsServiceText(EFmsService service) { return ToText(kFmsServices, service); }
// There is no Other here, so unknown text gives FmsAbort as well; a service added behind it would
// need a new fallback.
EFmsService ParseFmsService(std::u16string_view text) { return Parse(kFmsServices, text, EFmsService::FmsAbort); }

constexpr const char16_t* kLogicalStates[] = {
    u"stateChangesAllowed",
    u"limitedServicesPermitted",
    u"odLoadingNonInteracting",
};
// Other is value 3, one past the three words; a new state belongs before it, in both places.
ELogicalStatus ParseLogicalStatus(std::u16string_view text) {
  return Parse(kLogicalStates, text, ELogicalStatus::Other);
}

constexpr const char16_t* kPhysicalStates[] = {u"operational", u"partiallyOperational", u"inoperable"};
EPhysicalStatus ParsePhysicalStatus(std::u16string_view text) {
  return Parse(kPhysicalStates, text, EPhysicalStatus::Other);
}

// The uneven spellings are those of the documents.
constexpr const char16_t* kSmResults[] = {
    u"success",
    u"serviceNotSupported",
    u"invalidParameter",
    u"errorDLLInsufficientResources",
    u"errorDLLSendingQueueFull",
    u"errorDLLErrorTimeOutBeforeTransmission",
    u"errorDLLReasonUnspecified",
    u"deviceFailedRespondSetPDTag",
    u"deviceFailedRespondWhoHasPDTag",
    u"deviceFailedRespondSetAddress",
    u"deviceFailedRespondIdentify",
    u"deviceFailedRespondEnableSMOp",
    u"deviceFailedRespondClearAddress",
    u"mutipleResponsefromWhoHasPDTag",
    u"nonMatchingPDTagfromWhoHasPDTag",
    u"nonMatchingPDTagfromIdentify",
    u"nonMatchingdevIDfromIdentify",
    u"remoteErrorInvalidState",
    u"remoteErrorPDTagMatch",
    u"remoteErrordevIDMatch",
    u"remoteErrorSMIBWriteFailed",
    u"remoteErrorStartingSMOperational",
};
Text SmResultText(ESmResult result) { return ToText(kSmResults, result); }
// With 22 words the fallback is 21, the last failure, so unknown text does not pass for success.
ESmResult ParseSmResult(std::u16string_view text) {
  return Parse(kSmResults, text, static_cast<ESmResult>(std::size(kSmResults) - 1));
}

constexpr const char16_t* kSmServices[] = {
    u"SmSetPDTag", u"SmSetAddress", u"SmClearAddress", u"SmIdentify", u"SmFindTagQuery", u"SmClearAssignmentInfo",
};
ESmService ParseSmService(std::u16string_view text) { return Parse(kSmServices, text, ESmService::Other); }

constexpr const char16_t* kOdNameKinds[] = {
    u"fms:VariableName", u"fms:VariableListName", u"fms:DomainName", u"fms:EventName", u"fms:PiName",
};
Text OdKindText(EOdNameKind kind) { return ToText(kOdNameKinds, kind); }

constexpr const char16_t* kOdIndexKinds[] = {u"fftypes:Index", u"fms:StartIndex"};
Text OdKindText(EOdIndexKind kind) { return ToText(kOdIndexKinds, kind); }
