#pragma once

#include <array>
#include <cstdint>

#include "platform/text/Text.h"

// The sections of a capabilities file. A member bears the name of the key that sets it and keeps its start value when
// the section lacks that key. ParseLine takes one line, "Key=Value" without blanks around the "="; keys match in any
// letter case, lines that it does not know change nothing, and a value that it refuses throws.
// The number of a section is the one in its header.

struct CFileHeader {
  static constexpr std::uint32_t kCapabilitiesFile = 1;

  Text Description;
  std::uint32_t FileType = 0;
  Text FileDate;
  Text CffVersion;

  void ParseLine(const Text& line);
};

struct CDeviceHeader {
  Text DeviceName;
  std::uint8_t CommGroup = 0;
  std::uint16_t CommClass = 0;
  std::uint16_t CommSubClass = 0;
  std::uint8_t DeviceClass = 0;

  void ParseLine(const Text& line);
};

struct CDeviceVfd {
  std::uint8_t Number = 0;
  Text VendorName;
  Text ModelName;
  Text Revision;
  std::uint8_t VersionOD = 0;
  std::uint16_t ProfileNumber = 0;

  void ParseLine(const Text& line);
};

/// Where the objects of network management lie in the object dictionary of the management VFD.
struct CNmOdDirectory {
  std::uint16_t DirectoryRevisionNumber = 0;
  std::uint16_t NumberOfDirectoryObjects = 0;
  std::uint16_t TotalNumberOfDirectoryEntries = 0;
  std::uint16_t DirectoryIndexOfFirstCompositeListReference = 0;
  std::uint16_t NumberOfCompositeListReferences = 0;
  std::uint16_t StackMgtOdIndex = 0;
  std::uint16_t NumberOfObjectsInStackManagement = 0;
  std::uint16_t VcrListOdIndex = 0;
  std::uint16_t NumberOfObjectsInVcrList = 0;
  std::uint16_t DlmeBasicOdIndex = 0;
  std::uint16_t NumberOfObjectsInDllBasic = 0;
  std::uint16_t DlmeLinkMasterOdIndex = 0;
  std::uint16_t NumberOfObjectsInDllLme = 0;
  std::uint16_t LinkScheduleListOdIndex = 0;
  std::uint16_t NumberOfObjectsInDllLinkSchedule = 0;
  std::uint16_t DlmeBridgeOdIndex = 0;
  std::uint16_t NumberOfObjectsInDllBridge = 0;
  std::uint16_t PlmeBasicOdIndex = 0;
  std::uint16_t NumberOfObjectsInPhyLme = 0;
  std::uint16_t ListOfMmeReferences = 0;
  std::uint16_t NumberOfMmeComposites = 0;

  void ParseLine(const Text& line);
};

/// What the device's communication stack can do.
struct CNmRestrictions {
  std::uint16_t MaximumResponseDelaySlotTime = 0;
  std::uint16_t MinimumInterPduDelay = 0;
  std::uint16_t SlotTime = 0;
  std::uint32_t FasArTypesAndRolesSupported = 0;
  std::uint16_t MaxDlsapAddressSupported = 0;
  std::uint16_t MaxDlcepAddressSupported = 0;
  std::uint8_t DlcepDeliveryFeaturesSupported = 0;
  std::uint16_t VersionOfNmSpecSupported = 0;
  std::uint8_t AgentFunctionsSupported = 0;
  std::array<std::uint32_t, 2> FmsFeaturesSupported = {};
  std::uint8_t Version = 0;
  bool BasicStatisticsSupportedFlag = false;
  std::uint32_t DlDeviceConformance = 0;
  std::uint8_t DlOperatFunctionalClass = 0;
  std::uint8_t MaxEntries = 0;
  std::uint8_t NumPermanentEntries = 0;
  bool DynamicsSupportedFlag = false;
  std::uint8_t StatisticsSupported = 0;
  std::uint8_t MaximumNumberOfClientVcrs = 0;
  std::uint8_t MaximumNumberOfServerVcrs = 0;
  std::uint8_t MaximumNumberOfSourceVcrs = 0;
  std::uint8_t MaximumNumberOfSinkVcrs = 0;
  std::uint8_t MaximumNumberOfSubscriberVcrs = 0;
  std::uint8_t MaximumNumberOfPublisherVcrs = 0;
  std::uint8_t MaximumSchedulingOverhead = 0;
  std::uint8_t DlmeLinkMasterCapabilitiesVariable = 0;
  std::uint16_t NumOfElementsPerSequence = 0;
  std::uint16_t NumOfSchedules = 0;
  std::uint16_t NumOfSubSchedulesPerSchedule = 0;
  std::uint16_t NumOfSequencesPerSubSchedule = 0;
  std::uint16_t MaximumSingleLasScheduleSize = 0;
  std::uint16_t PowerRequired = 0;
  std::uint8_t ChannelStatisticsSupported = 0;
  Text MediumAndDataRatesSupported;  ///< upper-case hexadecimal digits
  std::uint16_t IecVersion = 0;
  std::uint8_t NumberOfChannels = 0;
  std::uint8_t PowerMode = 0;
  std::uint8_t InterfaceMode = 0;

  void ParseLine(const Text& line);
};

/// Limits of the client connections, or of the server connections.
struct CVcrRestrictions {
  std::uint8_t FmsMaxOutstandingServicesCalling = 0;
  std::uint8_t FmsMaxOutstandingServicesCalled = 0;
  std::uint16_t FasDllMaxDlsduSize = 0;

  void ParseLine(const Text& line);
};
using CClientRestrictions = CVcrRestrictions;
using CServerRestrictions = CVcrRestrictions;

/// The fixed settings of one virtual communication relationship.
struct CNmVcrUsage {
  std::uint8_t Number = 0;
  std::uint8_t FasArTypeAndRole = 0;
  std::uint32_t FasDllLocalAddr = 0;             ///< 0 when free
  std::uint32_t FasDllConfiguredRemoteAddr = 0;  ///< 0 when free
  std::uint8_t FasDllSDAP = 0;
  std::uint8_t FasDllResidualActivitySupported = 0;
  std::uint8_t FasDllTimelinessClass = 0;
  std::array<std::uint32_t, 2> FmsFeaturesSupported = {};
  std::uint8_t FmsMaxOutstandingServicesCalling = 0;
  std::uint8_t FmsMaxOutstandingServicesCalled = 0;
  std::uint16_t FasDllMaxDlsduSize = 0;
  std::uint32_t FmsVfdId = 0;
  std::uint16_t FasDllPublisherTimeWindowSize = 0;
  std::uint32_t FasDllPublisherSynchronizingDlcep = 0;
  std::uint16_t FasDllSubscriberTimeWindowSize = 0;
  std::uint32_t FasDllSubscriberSynchronizingDlcep = 0;
  std::uint16_t FasDllMaxConfirmDelayOnConnect = 0;
  std::uint16_t FasDllMaxConfirmDelayOnData = 0;

  void ParseLine(const Text& line);
};

/// Where the objects of system management lie in the object dictionary of the management VFD.
struct CSmOdDirectory {
  std::uint16_t DirectoryRevisionNumber = 0;
  std::uint16_t NumberOfDirectoryObjects = 0;
  std::uint16_t TotalNumberOfDirectoryEntries = 0;
  std::uint16_t DirectoryIndexOfFirstCompositeListReference = 0;
  std::uint16_t NumberOfCompositeListReference = 0;
  std::uint16_t SmAgentStartingOdIndex = 0;
  std::uint16_t NumberOfSmAgentObjects = 0;
  std::uint16_t SyncAndSchedulingStartingOdIndex = 0;
  std::uint16_t NumberOfSyncAndSchedulingObjects = 0;
  std::uint16_t AddressAssignmentStartingOdIndex = 0;
  std::uint16_t NumberOfAddressAssignmentObjects = 0;
  std::uint16_t VfdListStartingOdIndex = 0;
  std::uint16_t NumberOfVfdListObjects = 0;
  std::uint16_t FbScheduleStartingOdIndex = 0;
  std::uint16_t NumberOfFbScheduleObjects = 0;

  void ParseLine(const Text& line);
};

struct CSmCapabilities {
  std::uint32_t SM_SUPPORT = 0;  ///< one bit for each service of system management

  void ParseLine(const Text& line);
};

/// A VFD as system management lists it. Its tag is what requests name it by.
struct CSmVfd {
  std::uint8_t Number = 0;
  std::uint16_t VFD_REF = 0;
  Text VFD_TAG;

  void ParseLine(const Text& line);
};

struct CVfdOdDirectory {
  std::uint8_t Number = 0;
  std::uint16_t OdIndexForStartingActionObject = 0;
  std::uint16_t NumberOfActionObjects = 0;
  std::uint16_t OdIndexOfTheStartingLinkObjectInTheVfd = 0;
  std::uint16_t NumberOfLinkObjectsInTheVfd = 0;
  std::uint16_t OdIndexOfTheStartingAlertObjectInTheVfd = 0;
  std::uint16_t NumberOfAlertObjectsInTheVfd = 0;
  std::uint16_t OdIndexOfTheStartingTrendObjectInTheVfd = 0;
  std::uint16_t NumberOfTrendObjectsInTheVfd = 0;
  std::uint16_t OdIndexOfTheStartingDomainObjectInTheVfd = 0;
  std::uint16_t NumberOfDomainObjectsInTheVfd = 0;
  std::uint16_t DirectoryIndexForTheResourceBlock = 0;
  std::uint16_t NumberOfResourceBlocksInTheVfd = 0;
  std::uint16_t DirectoryIndexForTheFirstTransducerBlockPointer = 0;
  std::uint16_t NumberOfTransducerBlocksInTheVfd = 0;
  std::uint16_t DirectoryIndexForTheFirstFunctionBlockPointer = 0;
  std::uint16_t NumberOfFunctionBlocksInTheVfd = 0;
  std::uint16_t DirectoryRevisionNumber = 0;
  std::uint16_t NumberOfDirectoryObjects = 0;
  std::uint16_t TotalNumberOfDirectoryEntries = 0;
  std::uint16_t DirectoryIndexOfFirstCompositeListReference = 0;
  std::uint16_t NumberOfCompositeListReference = 0;
  std::uint16_t ODIndexOfTheStartingMVCObjectInTheVFD = 0;
  std::uint16_t NumberOfMVCObjectsInTheVFD = 0;
  std::uint16_t ODIndexOfTheStartingMVCVariableListObjectInTheVFD = 0;
  std::uint16_t NumberOfMVCVariableListObjectsInTheVFD = 0;

  void ParseLine(const Text& line);
};

struct CPermanentBlock {
  enum EKind { ENone, EResource, EFunction, ETransducer };

  EKind Kind = ENone;
  std::uint8_t Index = 0;  ///< counts the blocks of its kind
  Text BLOCK_TYPE;
  std::uint32_t DD_Item = 0;
  std::uint16_t Block_Index = 0;  ///< in the object dictionary
  std::uint16_t Profile = 0;
  std::uint16_t Profile_Revision = 0;
  std::uint16_t Num_Of_Parms = 0;
  std::uint16_t Views_Index = 0;
  std::uint16_t Number_View_3 = 0;
  std::uint16_t Number_View_4 = 0;
  std::uint16_t Execution_Time = 0;

  void ParseLine(const Text& line);
};

struct CVfdResourceBlockDefaults {
  std::uint8_t Number = 0;
  std::uint32_t MANUFAC_ID = 0;
  std::uint16_t DEV_TYPE = 0;
  std::uint8_t DD_REV = 0;
  std::uint8_t DEV_REV = 0;
  Text DD_RESOURCE;
  std::uint16_t HARD_TYPES = 0;
  std::uint16_t FEATURES = 0;
  std::uint16_t CYCLE_TYPES = 0;
  std::uint32_t MIN_CYCLE_T = 0;
  std::uint16_t MEMORY_SIZE = 0;
  std::uint32_t NV_CYCLE_T = 0;
  std::uint8_t MAX_NOTIFY = 0;
  std::uint16_t ITK_VER = 0;

  void ParseLine(const Text& line);
};

/// Holds the last channel of its section.
struct CVfdChannels {
  std::uint8_t Number = 0;
  Text ChannelText;
  std::uint16_t ChannelNumber = 0;

  void ParseLine(const Text& line);
};
