#pragma once

#include <cstdint>

#include "platform/text/Text.h"

// The codes of the enumerations of FDT and the words that its documents spell them with. Words are compared exactly.
// An unknown code or word never fails: each function has a fallback, which FdtEnumTexts.cpp shows beside its table.

Text OperationPhaseToString(std::int32_t code);
std::int32_t StringToOperationPhase(std::u16string_view text);
Text DataSetStateToString(std::int32_t code);
std::int32_t StringToDataSetState(std::u16string_view text);
Text UserLevelToString(std::int32_t code);
std::int32_t StringToUserLevel(std::u16string_view text);
Text CommunicationErrorToString(std::int32_t code);
std::int32_t StringToCommunicationError(std::u16string_view text);
Text MessageTypeToString(std::int32_t code);
Text MessageButtonsToString(std::int32_t code);
Text MessageButtonToString(std::int32_t code);
std::int32_t StringToMessageButton(std::u16string_view text);
std::int32_t StringToLogLevel(std::u16string_view text);
Text FdtVersionToString(std::int32_t code);
Text DeviceGraphicStateToString(std::int32_t code);
std::int32_t StringToDeviceGraphicState(std::u16string_view text);
Text DocumentClassificationToString(std::int32_t code);
std::int32_t StringToDocumentClassification(std::u16string_view text);
Text DocumentKindToString(std::int32_t code);
std::int32_t StringToDocumentKind(std::u16string_view text);
Text CommunicationTypeToString(std::int32_t code);
std::int32_t StringToCommunicationType(std::u16string_view text);
Text LevelOfSupportToString(std::int32_t code);
std::int32_t StringToLevelOfSupport(std::u16string_view text);
Text ApplicationIdToString(std::int32_t code);
std::int32_t StringToApplicationId(std::u16string_view text);
Text DataTypeToString(std::int32_t code);
std::int32_t StringToDataType(std::u16string_view text);
Text StatusFlagToString(std::int32_t code);
std::int32_t StringToStatusFlag(std::u16string_view text);
std::int32_t StringToRequestAnswer(std::u16string_view text);
Text AddressRequestModeToString(std::int32_t code);
std::int32_t StringToAddressRequestMode(std::u16string_view text);
Text AddressSettingModeToString(std::int32_t code);
std::int32_t StringToAddressSettingMode(std::u16string_view text);
Text AddressSettingResultToString(std::int32_t code);
Text DefinitionKindToString(std::int32_t code);
std::int32_t StringToDefinitionKind(std::u16string_view text);
Text FunctionClassToString(std::int32_t code);
std::int32_t StringToFunctionClass(std::u16string_view text);
Text ValueQualityToString(std::int32_t code);
std::int32_t StringToValueQuality(std::u16string_view text);
Text QualityLimitToString(std::int32_t code);
std::int32_t StringToQualityLimit(std::u16string_view text);
Text AccessErrorToString(std::int32_t code);
std::int32_t StringToAccessError(std::u16string_view text);
