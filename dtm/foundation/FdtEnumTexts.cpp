#include "dtm/foundation/FdtEnumTexts.h"

#include <span>

namespace {

struct Word {
  std::int32_t code;
  const char16_t* text;
};

Text ToText(std::span<const Word> words, std::int32_t code, const char16_t* fallback) {
  for (const Word& word : words) {
    if (word.code == code) return word.text;
  }
  return fallback;
}

std::int32_t ToCode(std::span<const Word> words, std::u16string_view text, std::int32_t fallback) {
  for (const Word& word : words) {
    if (word.text == text) return word.code;
  }
  return fallback;
}

}  // namespace

constexpr Word kOperationPhases[] = {
    {0, u"notSupported"}, {1, u"engineering"}, {2, u"commissioning"}, {3, u"runtime"}, {4, u"service"},
};
Text OperationPhaseToString(std::int32_t code) { return ToText(kOperationPhases, code, u"notSupported"); }
std::int32_t StringToOperationPhase(std::u16string_view text) { return ToCode(kOperationPhases, text, 0); }

constexpr Word kDataSetStates[] = {
    {0, u"default"},
    {1, u"validModified"},
    {2, u"invalidModified"},
    {3, u"allDataLoaded"},
};
Text DataSetStateToString(std::int32_t code) { return ToText(kDataSetStates, code, u"default"); }
std::int32_t StringToDataSetState(std::u16string_view text) { return ToCode(kDataSetStates, text, 0); }

constexpr Word kUserLevels[] = {{0, u"observer"}, {1, u"operator"}, {2, u"maintenance"}, {3, u"planningEngineer"}};
Text UserLevelToString(std::int32_t code) { return ToText(kUserLevels, code, u"observer"); }
std::int32_t StringToUserLevel(std::u16string_view text) { return ToCode(kUserLevels, text, 0); }

constexpr Word kCommunicationErrors[] = {
    {1, u"abort"},
    {2, u"noConnection"},
    {3, u"invalidCommunicationReference"},
    {4, u"notSupportedFeature"},
    {5, u"busy"},
    {6, u"noParallelServices"},
    {7, u"timeout"},
    {8, u"noPendingRequest"},
    {9, u"dtmSpecific"},
    {10, u"unknownError"},
    {11, u"sequenceTimeExpired"},
};
Text CommunicationErrorToString(std::int32_t code) { return ToText(kCommunicationErrors, code, u""); }
std::int32_t StringToCommunicationError(std::u16string_view text) { return ToCode(kCommunicationErrors, text, 0); }

constexpr Word kMessageTypes[] = {
    {0, u"messageExclamation"},
    {1, u"messageInformation"},
    {2, u"messageQuestion"},
    {3, u"messageStop"},
};
Text MessageTypeToString(std::int32_t code) { return ToText(kMessageTypes, code, u"messageInformation"); }

constexpr Word kMessageButtons[] = {
    {0, u"buttonsAbortRetryIgnore"}, {1, u"buttonsOk"},    {2, u"buttonsOkCancel"},
    {3, u"buttonsRetryCancel"},      {4, u"buttonsYesNo"}, {5, u"buttonsYesNoCancel"},
};
Text MessageButtonsToString(std::int32_t code) { return ToText(kMessageButtons, code, u"buttonsOk"); }

constexpr Word kDefaultButtons[] = {
    {0, u"buttonAbort"},  {1, u"buttonRetry"}, {2, u"buttonIgnore"}, {3, u"buttonOk"},
    {4, u"buttonCancel"}, {5, u"buttonYes"},   {6, u"buttonNo"},
};
Text MessageButtonToString(std::int32_t code) { return ToText(kDefaultButtons, code, u""); }

constexpr Word kPressedButtons[] = {
    {0, u"nobutton"}, {1, u"buttonAbort"},  {2, u"buttonRetry"}, {3, u"buttonIgnore"},
    {4, u"buttonOk"}, {5, u"buttonCancel"}, {6, u"buttonYes"},   {7, u"buttonNo"},
};
std::int32_t StringToMessageButton(std::u16string_view text) { return ToCode(kPressedButtons, text, 0); }

constexpr Word kLogLevels[] = {
    {1, u"LOG_LEVEL_ERROR"}, {2, u"LOG_LEVEL_WARNING"},       {3, u"LOG_LEVEL_INFO"},
    {4, u"LOG_LEVEL_TRACE"}, {5, u"LOG_LEVEL_LIBRARY_TRACE"},
};
std::int32_t StringToLogLevel(std::u16string_view text) { return ToCode(kLogLevels, text, 1); }

constexpr Word kFdtVersions[] = {{0, u"Fdt 1.2"}, {1, u"Fdt 1.2.1"}};
Text FdtVersionToString(std::int32_t code) { return ToText(kFdtVersions, code, u"Fdt 1.2"); }

constexpr Word kDeviceGraphicStates[] = {{0, u"device"}, {1, u"diagnosis"}, {2, u"oem"}};
Text DeviceGraphicStateToString(std::int32_t code) { return ToText(kDeviceGraphicStates, code, u""); }
std::int32_t StringToDeviceGraphicState(std::u16string_view text) { return ToCode(kDeviceGraphicStates, text, 0); }

constexpr Word kDocumentClassifications[] = {
    {0, u"help"},
    {1, u"technicalDocumentation"},
    {2, u"orderingInformation"},
    {3, u"miscellaneous"},
};
Text DocumentClassificationToString(std::int32_t code) { return ToText(kDocumentClassifications, code, u""); }
std::int32_t StringToDocumentClassification(std::u16string_view text) {
  return ToCode(kDocumentClassifications, text, 0);
}

constexpr Word kDocumentKinds[] = {{0, u"file"}, {1, u"url"}, {2, u"exe"}};
Text DocumentKindToString(std::int32_t code) { return ToText(kDocumentKinds, code, u""); }
std::int32_t StringToDocumentKind(std::u16string_view text) { return ToCode(kDocumentKinds, text, 0); }

constexpr Word kCommunicationTypes[] = {{0, u"supported"}, {1, u"required"}};
Text CommunicationTypeToString(std::int32_t code) { return ToText(kCommunicationTypes, code, u""); }
std::int32_t StringToCommunicationType(std::u16string_view text) { return ToCode(kCommunicationTypes, text, 1); }

constexpr Word kLevelsOfSupport[] = {{0, u"full"}, {1, u"partial"}};
Text LevelOfSupportToString(std::int32_t code) { return ToText(kLevelsOfSupport, code, u""); }
std::int32_t StringToLevelOfSupport(std::u16string_view text) { return ToCode(kLevelsOfSupport, text, 1); }

constexpr Word kApplicationIds[] = {
    {1, u"fdtAdjustSetValue"}, {2, u"fdtAssetManagement"},
    {3, u"fdtAuditTrail"},     {4, u"fdtConfiguration"},
    {5, u"fdtDiagnosis"},      {6, u"fdtForce"},
    {7, u"fdtManagement"},     {8, u"fdtObserve"},
    {9, u"fdtOfflineCompare"}, {10, u"fdtOfflineParameterize"},
    {11, u"fdtOnlineCompare"}, {12, u"fdtOnlineParameterize"},
    {13, u"fdtIdentify"},      {14, u"fdtCalibration"},
    {15, u"fdtMainOperation"}, {16, u"fdtNetworkManagement"},
};
Text ApplicationIdToString(std::int32_t code) { return ToText(kApplicationIds, code, u""); }
std::int32_t StringToApplicationId(std::u16string_view text) { return ToCode(kApplicationIds, text, 0); }

constexpr Word kDataTypes[] = {
    {1, u"byte"},         {2, u"float"},         {3, u"double"},     {4, u"int"},         {5, u"unsigned"},
    {6, u"enumerator"},   {7, u"bitEnumerator"}, {8, u"index"},      {9, u"ascii"},       {10, u"packedAscii"},
    {11, u"password"},    {12, u"bitString"},    {13, u"hexString"}, {14, u"date"},       {15, u"time"},
    {16, u"dateAndTime"}, {17, u"duration"},     {18, u"binary"},    {19, u"structured"}, {20, u"dtmSpecific"},
};
Text DataTypeToString(std::int32_t code) { return ToText(kDataTypes, code, u""); }
std::int32_t StringToDataType(std::u16string_view text) { return ToCode(kDataTypes, text, 0); }

constexpr Word kStatusFlags[] = {{1, u"ok"}, {2, u"warning"}, {3, u"error"}, {4, u"invalid"}};
Text StatusFlagToString(std::int32_t code) { return ToText(kStatusFlags, code, u""); }
std::int32_t StringToStatusFlag(std::u16string_view text) { return ToCode(kStatusFlags, text, 1); }

constexpr Word kRequestAnswers[] = {{0, u"notSupported"}, {1, u"denied"}, {2, u"systemResponse"}, {3, u"ok"}};
std::int32_t StringToRequestAnswer(std::u16string_view text) { return ToCode(kRequestAnswers, text, 0); }

constexpr Word kAddressRequestModes[] = {{1, u"allAddresses"}, {2, u"openGUI"}};
Text AddressRequestModeToString(std::int32_t code) { return ToText(kAddressRequestModes, code, u""); }
std::int32_t StringToAddressRequestMode(std::u16string_view text) { return ToCode(kAddressRequestModes, text, 0); }

constexpr Word kAddressSettingModes[] = {
    {0, u"openUserInterface"},
    {1, u"noUserInterface"},
    {2, u"setNextValidAddress"},
};
Text AddressSettingModeToString(std::int32_t code) { return ToText(kAddressSettingModes, code, u""); }
std::int32_t StringToAddressSettingMode(std::u16string_view text) { return ToCode(kAddressSettingModes, text, 1); }

constexpr Word kAddressSettingResults[] = {
    {0, u"ok"}, {1, u"failedToSet"}, {2, u"failedDuplicateAddress"}, {3, u"cancelled"}, {4, u"dtmSpecificError"},
};
Text AddressSettingResultToString(std::int32_t code) { return ToText(kAddressSettingResults, code, u""); }

constexpr Word kDefinitionKinds[] = {{0, u"standard"}, {1, u"specific"}};
Text DefinitionKindToString(std::int32_t code) { return ToText(kDefinitionKinds, code, u""); }
std::int32_t StringToDefinitionKind(std::u16string_view text) { return ToCode(kDefinitionKinds, text, 1); }

constexpr Word kFunctionClasses[] = {
    {0, u"alarm"},
    {1, u"analogInput"},
    {2, u"analogOutput"},
    {3, u"computation"},
    {4, u"contained"},
    {5, u"correction"},
    {6, u"device"},
    {7, u"diagnostic"},
    {8, u"digitalInput"},
    {9, u"digitalOutput"},
    {10, u"discrete"},
    {11, u"discreteInput"},
    {12, u"discreteOutput"},
    {13, u"dynamic"},
    {14, u"frequency"},
    {15, u"frequencyInput"},
    {16, u"frequencyOutput"},
    {17, u"hart"},
    {18, u"input"},
    {19, u"local"},
    {20, u"localDisplay"},
    {21, u"operate"},
    {22, u"output"},
    {23, u"sensorCorrection"},
    {24, u"service"},
    {25, u"tune"},
    {26, u"others"},
};
Text FunctionClassToString(std::int32_t code) { return ToText(kFunctionClasses, code, u"others"); }
std::int32_t StringToFunctionClass(std::u16string_view text) { return ToCode(kFunctionClasses, text, 26); }

constexpr Word kValueQualities[] = {
    {0, u"bad"},
    {1, u"badConfigurationError"},
    {2, u"badNotConnected"},
    {3, u"badDeviceFailure"},
    {4, u"badSensorFailure"},
    {5, u"badLastKnownValue"},
    {6, u"badCommFailure"},
    {7, u"badOutOfService"},
    {8, u"badWaitingForInitialData"},
    {9, u"uncertain"},
    {10, u"uncertainLastUsableValue"},
    {11, u"uncertainSensorNotAccurate"},
    {12, u"uncertainEUExceeded"},
    {13, u"uncertainSubNormal"},
    {14, u"good"},
    {15, u"goodLocalOverride"},
};
Text ValueQualityToString(std::int32_t code) { return ToText(kValueQualities, code, u""); }
std::int32_t StringToValueQuality(std::u16string_view text) { return ToCode(kValueQualities, text, 14); }

constexpr Word kQualityLimits[] = {{0, u"none"}, {1, u"low"}, {2, u"high"}, {3, u"constant"}};
Text QualityLimitToString(std::int32_t code) { return ToText(kQualityLimits, code, u"none"); }
std::int32_t StringToQualityLimit(std::u16string_view text) { return ToCode(kQualityLimits, text, 0); }

constexpr Word kAccessErrors[] = {
    {0, u"dtmSpecific"}, {1, u"noLock"}, {2, u"notLongerValid"}, {3, u"outOfResources"}, {4, u"invalidValue"},
};
Text AccessErrorToString(std::int32_t code) { return ToText(kAccessErrors, code, u"dtmSpecific"); }
std::int32_t StringToAccessError(std::u16string_view text) { return ToCode(kAccessErrors, text, 0); }
