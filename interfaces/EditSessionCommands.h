#pragma once

#include <cstdint>

/// The commands of IParameterAccess::ManageEditSession. Those marked "queued" run later on the DTM's worker; their
/// result is VARIANT_TRUE when the queue took them. The others run at once, and their result says nothing. Parameter
/// ids are decimal.
namespace EditSession {

constexpr std::int32_t kOpen = 0;              ///< queued; checks the identity and reads all values if due
constexpr std::int32_t kClose = 1;             ///< with "CancelConsistencyUpload": stops that reading
constexpr std::int32_t kApply = 2;             ///< offline only: keeps the edits
constexpr std::int32_t kDiscard = 3;           ///< drops the edits
constexpr std::int32_t kReadParameter = 4;     ///< queued; parameter id
constexpr std::int32_t kWriteParameter = 5;    ///< queued before the others; parameter id
constexpr std::int32_t kCancelReads = 6;       ///< of all controls
constexpr std::int32_t kCancelWrites = 7;      ///< of all controls
constexpr std::int32_t kPrint = 8;             ///< function id
constexpr std::int32_t kAddDocumentation = 9;  ///< queued; a UserDocumentation document
constexpr std::int32_t kCheckIdentity = 10;    ///< queued
constexpr std::int32_t kReportError = 11;      ///< queued, without effect; an error text
constexpr std::int32_t kPreEditAction = 12;    ///< queued if there is one: VARIANT_TRUE; a ListOfControls document
constexpr std::int32_t kPostEditAction = 13;   ///< queued if there is one: VARIANT_TRUE; parameter id
constexpr std::int32_t kAskToApply = 14;       ///< offline only: lets the user keep or drop the edits
constexpr std::int32_t kApplyData = 15;  ///< sets and keeps one value; "<ApplyData parameterId='%u' newValue='%s'/>"
constexpr std::int32_t kUpdateNavigation = 16;     ///< parameter id
constexpr std::int32_t kReadDeviceStatus = 17;     ///< queued
constexpr std::int32_t kIdentify = 18;             ///< queued; it and the next four answer by update kinds 601 to 605
constexpr std::int32_t kFindTag = 19;              ///< a query document
constexpr std::int32_t kFmsStatus = 20;            ///< the tag of a virtual field device
constexpr std::int32_t kGetDictionary = 21;        ///< a query document
constexpr std::int32_t kFmsIdentify = 22;          ///< the tag of a virtual field device
constexpr std::int32_t kReadView = 23;             ///< queued; the name of a view of the device
constexpr std::int32_t kBuildBusInformation = 24;  ///< queued
constexpr std::int32_t kWriteArrayElement = 25;    ///< queued; a WriteSingleArrayElement document

}  // namespace EditSession
