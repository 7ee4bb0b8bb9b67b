/*
 * Describes the management objects as constant tables, which the code that reads and writes them
 * follows. The cache creates a parameter for every field with an id, takes answers apart in the
 * order of the fields, and shows those that name an element. The sections use the same tables to
 * make blank list entries. The order and the types of the fields are thus the layout of the data:
 * a field that is moved, left out or given another type shifts the values behind it.
 */
#pragma once

#include <array>
#include <span>

#include "dtm/DeviceModel/parameters/ValueTypes.h"

// The objects of the device's management information base (MIB), each with its fields in the order of the wire, and
// what the bus information shows of them.

/// How a value is written.
enum class MibText : std::uint8_t {
  Shown,       ///< as its parameter shows it
  // A version shown as 7 is written as 07, and 123 as 0123.
  WholeBytes,  ///< the same without a sign, and with a zero in front when the number of digits is odd
  Flag,        ///< "true" and "false" as "1" and "0"
  // Works for fields with an id only, because the bytes come from the store.
  Stored,      ///< its bytes in hexadecimal digits, lowest byte first
};

// A field with an id but no element is read to keep the following ones in place, and is not shown.
// One with an element but no id is a single value, shown straight from the answer. One with
// neither holds a place in a group of objects, which is then not read.
struct MibField {
  // Ids are unique across all tables; using one twice would let the reading of one record replace
  // the values of another.
  ParameterId id = 0;  ///< in the cache's store; 0 for a single value, of any length, that is shown but not kept
  EValueType type = EOctetString;
  /// Of a text, as its parameter counts it; the elements of a value array, each like the field whose id is one less.
  std::uint16_t length = 0;
  // A null also leaves the field out of blank entries.
  const char16_t* element = nullptr;  ///< null for what is not shown
  const char16_t* attribute = u"";    ///< empty when it is named like the element
  MibText text = MibText::Shown;
  const char16_t* name = u"";  ///< of the parameter; most have none
};
using MibRecord = std::span<const MibField>;

// ------------------------------------------------------------------------------------------------ System management

// These three are groups of objects that follow each other, with one field each.

inline constexpr MibField kSmAgent[] = {
    {},  // what it supports
    {0, EUInt32, 0, u"T1"},
    {0, EUInt32, 0, u"T2"},
    {0, EUInt32, 0, u"T3"},
};
// The times are kept in the store because single values are shown as plain numbers, flags or
// digits, which does not suit them. The empty seventh field stands for an object that is not read;
// without it the macrocycle duration would be asked for at offset 6 instead of 7.
inline constexpr MibField kSyncAndScheduling[] = {
    {0xB9, EFFTimeValue, 0, u"fftypes:CurrentTime", u"timeValue", MibText::WholeBytes},
    {0, EInt32, 0, u"LocalTimeDiff"},
    {0, EUInt8, 0, u"ApplicationClockSyncInterval"},
    {0xBA, EFFTimeValue, 0, u"TimeLastReceived", u"", MibText::Stored},
    {0, EUInt8, 0, u"PrimaryApplicationTimePublisher"},
    {0, EUInt8, 0, u"TimePublisherAddress"},
    {},
    {0, EUInt32, 0, u"fftypes:MacrocycleDuration", u"macroCycleDuration"},
};
// The two texts need a parameter, since a single value of their type would be shown as hexadecimal
// digits. The flag can do without one.
inline constexpr MibField kAddressAssignment[] = {
    {0xBB, EFFVisible, 32, u"fftypes:DeviceId", u"devID"},
    {0xBC, EFFVisible, 32, u"fftypes:PdTag", u"fdt:tag"},
    {0, EBoolean, 0, u"fftypes:OperationalPowerup"},
};

// As an octet string without an id, the version is shown with the digits of the answer, however
// many bytes the device uses for it.
inline constexpr MibField kFbScheduleVersion[] = {
    {0, EOctetString, 0, u"Version", u"fftypes:versionNumber", MibText::WholeBytes},
};
// Four, two and four bytes, all of them shown: a blank entry therefore has all three values, with
// empty texts.
inline constexpr MibField kFbStartEntry[] = {
    {0xBD, EUInt32, 0, u"StartTimeOffset"},
    {0xBE, EUInt16, 0, u"FbObjectIndex", u"fdt:index"},
    {0xBF, EUInt32, 0, u"fftypes:VfdRef"},
};

// ----------------------------------------------------------------------------------------------- Network management

inline constexpr MibField kStackCapabilities[] = {
    {.id = 0x01, .type = EOctetString, .length = 8, .name = u"FasArTypeAndRoleSupported"},
    {.id = 0x02, .type = EUInt16, .name = u"MaxDlsapAddressesSupported"},
    {.id = 0x03, .type = EUInt16, .name = u"MaxDlcepAddressesSupported"},
    {.id = 0x04, .type = EUInt8, .name = u"DlcepDeliveryFeaturesSupported"},
    {.id = 0x05, .type = EUInt16, .name = u"VersionOfNmSpecSupported"},
    {.id = 0x06, .type = EUInt16, .name = u"AgentFunctionsSupported"},
    {.id = 0x07, .type = EBitString, .length = 8, .name = u"FmsFeaturesSupported"},
};

inline constexpr MibField kVcrListControlVariable[] = {{0x42, EUInt8, 0, u"ListControl"}};
// The hidden limits come from the capabilities file, but must stay here as they fill bytes: the
// version takes 4 and the two limits 2 each, so the number of configured entries starts at byte 8.
// WriteVcrList looks up NumCurrentlyConfigured and NumOfStatisticsEntries by these names without
// checking that they are found, so they must stay shown and be renamed there as well.
inline constexpr MibField kVcrListCharacteristics[] = {
    {0x12, EUInt32, 0, u"Version", u"fftypes:versionNumber", MibText::WholeBytes},
    {0x13, EUInt16},  // most entries
    {0x14, EUInt16},  // permanent entries
    {0x15, EUInt16, 0, u"NumCurrentlyConfigured"},
    {0x16, EUInt16, 0, u"FirstUnconfiguredEntry"},
    {0x17, EBoolean},         // whether it has dynamic entries
    {0x18, EOctetString, 2},  // supported statistics
    {0x19, EUInt16, 0, u"NumOfStatisticsEntries"},
};
// The flag for residual activity is written as "1" or "0", unlike other booleans in these tables,
// which stay as their parameter shows them.
inline constexpr MibField kVcrStaticEntry[] = {
    {0x87, EOctetString, 2, u"FasArTypeAndRole"},
    {0x88, EUInt32, 0, u"FasDllLocalAddr"},
    {0x89, EUInt32, 0, u"FasDllConfiguredRemoteAddr"},
    {0x8A, EUInt8, 0, u"FasDllSDAP"},
    {0x8B, EUInt16, 0, u"FasDllMaxConfirmDelayOnConnect"},
    {0x8C, EUInt16, 0, u"FasDllMaxConfirmDelayOnData"},
    {0x8D, EUInt16, 0, u"FasDllMaxDlsduSize"},
    {0x8E, EBoolean, 0, u"FasDllResidualActivitySupported", u"", MibText::Flag},
    {0x8F, EOctetString, 2, u"FasDllTimelinessClass"},
    {0x90, EUInt16, 0, u"FasDllPublisherTimeWindowSize"},
    {0x91, EUInt32, 0, u"FasDllPublisherSynchronizingDlcep"},
    {0x92, EUInt16, 0, u"FasDllSubscriberTimeWindowSize"},
    {0x93, EUInt32, 0, u"FasDllSubscriberSynchronizingDlcep"},
    {0x94, EUInt32, 0, u"FmsVfdId"},
    {0x95, EUInt8, 0, u"FmsMaxOutstandingServicesCalling"},
    {0x96, EUInt8, 0, u"FmsMaxOutstandingServicesCalled"},
    {0x97, EBitString, 64, u"FmsFeaturesSupported", u"fftypes:fmsFeaturesSupported"},
};
// Read only when the capabilities file says that dynamic entries are supported, and then as often
// as there are configured static entries.
inline constexpr MibField kVcrDynamicEntry[] = {
    {0x98, EUInt8, 0, u"FmsState"},
    {0x99, EUInt8, 0, u"FmsActualMaxOutstandingServicesCalling"},
    {0x9A, EUInt8, 0, u"FmsActualMaxOutstandingServicesCalled"},
    {0x9B, EUInt8, 0, u"FmsOutstandingServicesCounterCalling"},
    {0x9C, EUInt8, 0, u"FmsOutstandingServicesCounterCalled"},
    {0x9D, EUInt8, 0, u"FasState"},
    {0x9E, EUInt32, 0, u"FasDllActualRemoteAddress"},
    {0x9F, EUInt8, 0, u"FasDllMaxSendingQueueDepth"},
    {0xA0, EUInt8, 0, u"FasDllMaxReceivingQueueDepth"},
};
// This list has a length of its own, so the position of an entry does not tell which connection it
// counts for. The index in its first field does.
inline constexpr MibField kVcrStatisticsEntry[] = {
    {0xA1, EUInt16, 0, u"VcrStaticEntryOdIndex", u"fdt:index"},
    {0xA2, EBoolean, 0, u"ClearVcrStatistics"},
    {0xA3, EUInt16, 0, u"FasNumOfAbortsCtr"},
    {0xA4, EBoolean, 0, u"FasLocallyGeneratedLastAborted"},
    {0xA5, EUInt16, 0, u"FasReasonLastAborted"},
    {0xA6, EUInt16, 0, u"DllNumOfDtPdusSent"},
    {0xA7, EUInt16, 0, u"DllNumOfDtPdusReceived"},
    {0xA8, EUInt16, 0, u"DllNumOfDlDataTransferTimeoutFailures"},
    {0xA9, EUInt16, 0, u"DllNumOfRcvrQuFullDlDataFailures"},
};

// Nothing here is shown, as WriteCapabilities fills the section with the characteristics.
inline constexpr MibField kDlmeBasicCharacteristics[] = {
    {0x43, EUInt8}, {0x44, EBoolean}, {0x45, EUInt8}, {0x46, EOctetString, 8}};
// ThisNode is the fifth byte: the slot time takes two and the next two fields one each. ThisLink
// follows in the sixth and seventh.
inline constexpr MibField kDlmeBasicInfo[] = {
    {0x08, EUInt16, 0, u"SlotTime"},
    {0x09, EUInt8, 0, u"PerDlpduPhlOverhead"},
    {0x0A, EUInt8, 0, u"MaxResponseDelay"},
    {0x0B, EUInt8, 0, u"ThisNode"},
    {0x0C, EUInt16, 0, u"ThisLink"},
    {0x0D, EUInt8, 0, u"MinInterPduDelay"},
    {0x0E, EUInt8, 0, u"TimeSyncClass"},
    {0x0F, EUInt8, 0, u"PreambleExtension"},
    {0x10, EUInt8, 0, u"PostTransGapExtension"},
    {0x11, EUInt8, 0, u"MaxInterChanSignalSkew"},
};
// Five counters of four bytes. WriteDlmeBasic reads them when the capabilities file says that
// basic statistics are supported.
inline constexpr MibField kDlmeBasicStatistics[] = {
    {0x47, EUInt32, 0, u"NumOfDlpduTransmitted"},
    {0x48, EUInt32, 0, u"NumOfGoodDlpduReceived"},
    {0x49, EUInt32, 0, u"NumOfPartialReceivedDlpdu"},
    {0x4A, EUInt32, 0, u"NumOfFcsFailures"},
    {0x4B, EUInt32, 0, u"NumOfNodeTimeOffsetDiscontinuousChanges"},
};

// Not shown: both the document and the choice of optional objects in WriteDlmeLinkMaster use the
// value from the capabilities file.
inline constexpr MibField kDlmeLinkMasterCapabilitiesVariable[] = {{0x4C, EOctetString, 2}};
inline constexpr MibField kPrimaryLinkMasterFlagVariable[] = {{0x69, EBoolean, 0, u"PrimaryLinkMasterFlag"}};
inline constexpr MibField kLiveListStatusArray[] = {{0x78, EOctetString, 64, u"LiveListStatusArray"}};
// Describes one element of the array below, which finds it by its own id less one. The two ids
// must stay neighbours, and this record must stand before the array in the cache's list.
inline constexpr MibField kMaxTokenHoldTimeElement[] = {{0x79, EOctetString, 128}};
// The length is the number of elements, and also how many members ReadMaxTokenHoldTime asks for,
// from 1 to 8.
inline constexpr MibField kMaxTokenHoldTime[] = {{0x7A, EFFValueArray, 8, u"MaxTokenHoldTime"}};
inline constexpr MibField kBootOperatFunctionalClass[] = {{0x7B, EUInt8, 0, u"BootOperatFunctionalClass"}};
// The hidden first byte is a value that WriteCapabilities puts into the same section from the
// capabilities file. It has to be read nevertheless, since DefMinTokenDelegTime starts behind it,
// at byte 1.
inline constexpr MibField kDlmeLinkMasterInfo[] = {
    {0x4D, EUInt8},  // most scheduling overhead
    {0x4E, EUInt16, 0, u"DefMinTokenDelegTime"},
    {0x4F, EUInt16, 0, u"DefTokenHoldTime"},
    {0x50, EUInt16, 0, u"TargetTokenRotTime"},
    {0x51, EUInt16, 0, u"LinkMaintTokHoldTime"},
    {0x52, EUInt32, 0, u"TimeDistributionPeriod"},
    {0x53, EUInt16, 0, u"MaximumInactivityToClaimLasDelay"},
    {0x54, EUInt16, 0, u"LasDatabaseStatusSpduDistributionPeriod"},
};
// Serves two objects, the current and the configured settings, so the store holds whichever was
// read last. Several names also occur in kDlmeBasicInfo, but the ids differ, and so the two
// records do not disturb each other.
inline constexpr MibField kDlmeLinkSettings[] = {
    {0x7C, EUInt16, 0, u"SlotTime"},
    {0x7D, EUInt8, 0, u"PerDlpduPhlOverhead"},
    {0x7E, EUInt8, 0, u"MaxResponseDelay"},
    {0x7F, EUInt8, 0, u"FirstUnpolledNodeId"},
    {0x80, EUInt16, 0, u"ThisLink"},
    {0x81, EUInt8, 0, u"MinInterPduDelay"},
    {0x82, EUInt8, 0, u"NumConsecUnpolledNodeId"},
    {0x83, EUInt8, 0, u"PreambleExtension"},
    {0x84, EUInt8, 0, u"PostTransGapExtension"},
    {0x85, EUInt8, 0, u"MaxInterChanSignalSkew"},
    {0x86, EUInt8, 0, u"TimeSyncClass"},
};
// Read when the lowest bit of the link master capabilities is set.
inline constexpr MibField kDlmeLinkMasterStatistics[] = {
    {0x68, EUInt16, 0, u"NumLasRoleDelegOrClaimOrDelegTokenHoldTimeout"}};
// Four pairs of a control octet and its addresses, read when the second lowest bit of the link
// master capabilities is set.
inline constexpr MibField kLastValues[] = {
    {0x60, EOctetString, 2, u"FrameControlOctetN"},       {0x61, EOctetString, 16, u"AddressSubfieldsN"},
    {0x62, EOctetString, 2, u"FrameControlOctetNminus1"}, {0x63, EOctetString, 16, u"AddressSubfieldsNminus1"},
    {0x64, EOctetString, 2, u"FrameControlOctetNminus2"}, {0x65, EOctetString, 16, u"AddressSubfieldsNminus2"},
    {0x66, EOctetString, 2, u"FrameControlOctetNminus3"}, {0x67, EOctetString, 16, u"AddressSubfieldsNminus3"},
};

inline constexpr MibField kLinkScheduleActivation[] = {
    {0xAA, EUInt16, 0, u"LinkScheduleActivation", u"fftypes:scheduleActivation"}};
// WriteLinkScheduleList looks up NumOfSchedules by this name without checking that it is found, so
// it must stay shown under it.
inline constexpr MibField kLinkScheduleListCharacteristics[] = {
    {0xAB, EUInt8, 0, u"NumOfSchedules"},
    {0xAC, EUInt8, 0, u"NumOfSubSchedulesPerSchedule"},
    {0xAD, EUInt16, 0, u"ActiveScheduleVersion", u"fftypes:versionNumber", MibText::WholeBytes},
    {0xAE, EUInt16, 0, u"ActiveScheduleOdIndex", u"fdt:index"},
    {0xAF, EFFTimeValue, 0, u"ActiveScheduleStartingTime", u"", MibText::WholeBytes},
};
// The duration goes into the same kind of element as the one in kSyncAndScheduling, but describes
// a single schedule and has a parameter of its own.
inline constexpr MibField kScheduleDescriptor[] = {
    {0xB0, EUInt16, 0, u"Version", u"fftypes:versionNumber", MibText::WholeBytes},
    {0xB1, EUInt32, 0, u"fftypes:MacrocycleDuration", u"macroCycleDuration"},
    {0xB2, EUInt16, 0, u"TimeResolution"},
};
// Has no id, because the length of a schedule is not fixed. The cache knows this table by its
// address and accepts an empty answer for it without telling the user.
inline constexpr MibField kScheduleDomain[] = {{0, EOctetString, 0, u"", u"fftypes:domain", MibText::WholeBytes}};

// Describes one element of the array below, whose id must stay the next one.
inline constexpr MibField kChannelStateElement[] = {{0x6F, EUInt8}};
// Eight states of one byte, shown together as one text.
inline constexpr MibField kChannelStates[] = {{0x70, EFFValueArray, 8, u"ChannelStates"}};
inline constexpr MibField kPlmeBasicInfo[] = {
    {0x71, EUInt8, 0, u"InterfaceMode"},
    {0x72, EUInt8, 0, u"LoopBackMode"},
    {0x73, EUInt8, 0, u"XmitEnabled"},
    {0x74, EUInt8, 0, u"RcvEnabled"},
    {0x75, EUInt8, 0, u"PreferredReceiveChannel"},
    {0x76, EUInt8, 0, u"MediaTypeSelected"},
    {0x77, EUInt8, 0, u"ReceiveSelect"},
};
// Nothing here is shown, as WriteCapabilities fills this section too.
inline constexpr MibField kPlmeBasicCharacteristics[] = {
    {0x6A, EOctetString, 2}, {0x6B, EOctetString, 16}, {0x6C, EUInt16}, {0x6D, EUInt8}, {0x6E, EUInt8}};
// The channel fills the first byte, so TotalGoodMsgsSent starts at byte 1. WritePlmeBasic adds the
// number to the entry from its own list of channels, because a refused object could not supply it.
inline constexpr MibField kMmeWireStatistics[] = {
    {0xB3, EUInt8},  // the channel, which the list entry names anyway
    {0xB4, EUInt32, 0, u"TotalGoodMsgsSent"},
    {0xB5, EUInt32, 0, u"TotalGoodMsgsRcvd"},
    {0xB6, EUInt16, 0, u"NumOfJabberFaults"},
    {0xB7, EUInt16, 0, u"NumOfInternAndJabberFaults"},
    {0xB8, EUInt16, 0, u"NumEndActivityBeforeEndData"},
};

// ----------------------------------------------------------------------------------------------- Object dictionary

inline constexpr auto kNMAObjectDirectory = [] {
  // Twenty-two numbers of two bytes each, none of them shown.
  std::array<MibField, 22> fields{};
  // The ids run from 0x2C to 0x41. The next one, 0x42, belongs to kVcrListControlVariable, so a
  // further field here would collide with it.
  for (ParameterId id = 0x2C; MibField & field : fields) field = {id++, EUInt16};
  return fields;
}();

/// How the device describes its dictionary when asked for the description of object 0.
inline constexpr MibField kObjectDictionaryHeader[] = {
    // length and index; whether it is read-only, has names, is protected; version, local address
    {0x1A, EUInt8},
    {0x1B, EUInt16},
    {0x1C, EUInt8},
    {0x1D, EUInt8},
    {0x1E, EUInt8},
    {0x1F, EUInt16},
    {0x20, EUInt32},
    // types: length, local address
    {0x21, EUInt16},
    {0x22, EUInt32},
    // objects, variable lists and programs: first index, length, local address
    {0x23, EUInt16},
    {0x24, EUInt16},
    {0x25, EUInt32},
    {0x26, EUInt16},
    {0x27, EUInt16},
    {0x28, EUInt32},
    {0x29, EUInt16},
    {0x2A, EUInt16},
    {0x2B, EUInt32},
};
