/*
 * Stores the lines of a section in its members. Apart from the channels, each ParseLine has a
 * constant table that pairs the name of a key with a reader for its kind of value, and ReadKey
 * runs the reader of the first key that the line begins with. The readers are templates over the
 * member they write, so the tables need only plain function pointers. Words are looked up in
 * CCffKeywords. What a reader throws passes through ParseLine to the caller, which decides whether
 * to go on.
 */
#include "dtm/FF/CffSections.h"

#include "dtm/FF/CffValueParser.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"

namespace {

/// A key and what becomes of its value.
template <typename Section>
struct Key {
  std::u16string_view name;
  // The value is a view into the line and good only during the call, so a reader that keeps text
  // has to copy it.
  void (*read)(Section& section, std::u16string_view value);
};

/// Only the length of a key is compared, so a key that begins another one stands after it.
template <typename Section, std::size_t count>
void ReadKey(Section& section, const Text& line, const Key<Section> (&keys)[count]) {
  for (const Key<Section>& key : keys) {
    // The last argument makes letter case not count. A line shorter than the key gives a shorter
    // text, which does not match.
    if (!CStringUtilities::IsEqual(line.view().substr(0, key.name.size()), key.name, true)) continue;
    // The first "=" ends the key; any further one belongs to the value.
    const std::size_t equals = line.find(u"=");
    if (equals != Text::npos) key.read(section, line.view().substr(equals + 1));
    // Ends the search even if the line has no "=". Without it a shorter key further down, such as
    // Version after VersionOfNmSpecSupported, would take the same line and overwrite its own
    // member.
    return;
  }
}

// The kinds of values.

template <auto member, typename Section>
void Value(Section& section, std::u16string_view value) {
  // The type of the member decides how Parse reads the value, so a change of type in the struct
  // also changes what the key accepts.
  CCffValueParser::Parse(value, section.*member);
}

template <auto member, typename Section>
void RawText(Section& section, std::u16string_view value) {
  // Nothing is interpreted or refused here: quotes around the value stay in the member.
  section.*member = value;
}

template <auto member, typename Section>
void HexDigits(Section& section, std::u16string_view value) {
  // Upper case comes first, so that one test finds both 0x and 0X: 0x4a becomes 4A. The digits
  // themselves are not checked.
  const Text digits = CStringUtilities::ToUpper(value);
  section.*member = digits.starts_with(u"0X") ? digits.substr(2) : digits;
}

template <auto member, const auto& words, typename Section>
void Word(Section& section, std::u16string_view value) {
  // A value that is not in the table leaves 0 and throws nothing. Numbers are not in it either, so
  // FileType=1 gives 0. The reader then refuses the file when it comes to the device header.
  section.*member = 0;
  for (const CCffKeyword& word : words) {
    if (word.text == value) section.*member = word.code;
  }
}

// The table is a template argument taken by reference, which works only for objects with static
// storage, such as the members of CCffKeywords.
template <auto member, const auto& words, typename Section>
void Words(Section& section, std::u16string_view value) {
  CCffValueParser::ParseWords(value, words, section.*member);
}

template <auto member, const auto& words, typename Section>
void WordsOrNumber(Section& section, std::u16string_view value) {
  CCffValueParser::ParseWordsOrNumber(value, words, section.*member);
}

// These need names: ZeroOrNumber takes its word by reference as a template argument, and a string
// literal cannot stand there.
constexpr std::u16string_view kFree = u"FREE";
constexpr std::u16string_view kFalse = u"FALSE";

template <auto member, const auto& zero, typename Section>
void ZeroOrNumber(Section& section, std::u16string_view value) {
  // Letter case counts here, unlike in keys. The 0 is written even though members start with it,
  // because the same key may have set another number before.
  if (value == zero) {
    section.*member = 0;
  } else {
    CCffValueParser::Parse(value, section.*member);
  }
}

template <auto member, typename Section>
void FmsFeatures(Section& section, std::u16string_view value) {
  // The member is an array of two 32-bit numbers, not a single one, and has a parser of its own.
  CCffValueParser::ParseFmsFeatures(value, section.*member);
}

template <auto member, typename Section>
void ResidualActivity(Section& section, std::u16string_view value) {
  const auto has = [&](std::u16string_view word) { return CStringUtilities::Contains(value, word); };
  // The word may stand anywhere in the value, so quotes around it do not matter. TRUE is tested
  // first and wins over the others.
  if (has(u"TRUE")) {
    section.*member = 1;
  } else if (has(u"NONE") || has(u"FALSE")) {
    section.*member = 0;
  } else {
    // NORESIDUAL contains neither NONE nor FALSE and gets its 0 from the table; RESIDUAL gets 1.
    CCffValueParser::ParseWordsOrNumber(value, CCffKeywords::kResidualActivity, section.*member);
  }
}

/// Unlike the other lists of words this one must not be empty.
template <auto member, typename Section>
void TimelinessClass(Section& section, std::u16string_view value) {
  // True for an empty value and for one that consists of "+" signs, where no word is left to look
  // up.
  if (value.find_first_not_of(u'+') == value.npos) return CCffValueParser::Parse(value, section.*member);
  CCffValueParser::ParseWordsOrNumber(value, CCffKeywords::kTimelinessClass, section.*member);
}

}  // namespace

// KEY(member, kind of value, words): a key is the name of its member, so the two cannot differ.
#define KEY(member, kind, ...) \
  { u"" #member, kind<&Self::member __VA_OPT__(, ) __VA_ARGS__> }

// KEY forms the address of the member through Self, so each ParseLine has to declare that name
// before its table. The member names are the spelling of the file: renaming one changes the key
// that is looked for.
void CFileHeader::ParseLine(const Text& line) {
  using Self = CFileHeader;
  static constexpr Key<Self> kKeys[] = {
      KEY(Description, Value),
      KEY(FileType, Word, CCffKeywords::kFileTypes),
      KEY(FileDate, RawText),
      KEY(CffVersion, RawText),
  };
  ReadKey(*this, line, kKeys);
}

// CommSubClass=Class3Publisher+Class3Subscriber finds its key, passes on the text behind the "="
// and stores 0x100 + 0x200 = 0x300.
void CDeviceHeader::ParseLine(const Text& line) {
  using Self = CDeviceHeader;
  static constexpr Key<Self> kKeys[] = {
      KEY(DeviceName, Value),
      KEY(CommGroup, Value),
      KEY(CommClass, Words, CCffKeywords::kCommClasses),
      KEY(CommSubClass, Words, CCffKeywords::kCommSubClasses),
      KEY(DeviceClass, Words, CCffKeywords::kDeviceClasses),
  };
  ReadKey(*this, line, kKeys);
}

// Number has no key. The reader sets it from the header before the first line arrives, and the
// same holds for the other numbered sections.
void CDeviceVfd::ParseLine(const Text& line) {
  using Self = CDeviceVfd;
  static constexpr Key<Self> kKeys[] = {
      KEY(VendorName, Value), KEY(ModelName, Value),     KEY(Revision, Value),
      KEY(VersionOD, Value),  KEY(ProfileNumber, Value),
  };
  ReadKey(*this, line, kKeys);
}

// All members are 16-bit numbers. No key here begins another one, so their order is free.
void CNmOdDirectory::ParseLine(const Text& line) {
  using Self = CNmOdDirectory;
  static constexpr Key<Self> kKeys[] = {
      KEY(DirectoryRevisionNumber, Value),
      KEY(NumberOfDirectoryObjects, Value),
      KEY(TotalNumberOfDirectoryEntries, Value),
      KEY(DirectoryIndexOfFirstCompositeListReference, Value),
      KEY(NumberOfCompositeListReferences, Value),
      KEY(StackMgtOdIndex, Value),
      KEY(NumberOfObjectsInStackManagement, Value),
      KEY(VcrListOdIndex, Value),
      KEY(NumberOfObjectsInVcrList, Value),
      KEY(DlmeBasicOdIndex, Value),
      KEY(NumberOfObjectsInDllBasic, Value),
      KEY(DlmeLinkMasterOdIndex, Value),
      KEY(NumberOfObjectsInDllLme, Value),
      KEY(LinkScheduleListOdIndex, Value),
      KEY(NumberOfObjectsInDllLinkSchedule, Value),
      KEY(DlmeBridgeOdIndex, Value),
      KEY(NumberOfObjectsInDllBridge, Value),
      KEY(PlmeBasicOdIndex, Value),
      KEY(NumberOfObjectsInPhyLme, Value),
      KEY(ListOfMmeReferences, Value),
      KEY(NumberOfMmeComposites, Value),
  };
  ReadKey(*this, line, kKeys);
}

// VersionOfNmSpecSupported has to stay above Version, which would otherwise catch its lines. The
// reader opens this section with kSkip: a refused value is logged, and the lines after it are
// still read.
void CNmRestrictions::ParseLine(const Text& line) {
  using Self = CNmRestrictions;
  static constexpr Key<Self> kKeys[] = {
      KEY(MaximumResponseDelaySlotTime, Value),
      KEY(MinimumInterPduDelay, Value),
      KEY(SlotTime, Value),
      KEY(FasArTypesAndRolesSupported, WordsOrNumber, CCffKeywords::kFasArTypesAndRoles),
      KEY(MaxDlsapAddressSupported, Value),
      KEY(MaxDlcepAddressSupported, Value),
      KEY(DlcepDeliveryFeaturesSupported, WordsOrNumber, CCffKeywords::kDeliveryFeatures),
      KEY(VersionOfNmSpecSupported, Value),
      KEY(AgentFunctionsSupported, WordsOrNumber, CCffKeywords::kAgentFunctions),
      KEY(FmsFeaturesSupported, FmsFeatures),
      KEY(Version, Value),
      KEY(BasicStatisticsSupportedFlag, Value),
      KEY(DlDeviceConformance, Value),
      KEY(DlOperatFunctionalClass, WordsOrNumber, CCffKeywords::kDeviceClasses),
      KEY(MaxEntries, Value),
      KEY(NumPermanentEntries, Value),
      KEY(DynamicsSupportedFlag, Value),
      KEY(StatisticsSupported, ZeroOrNumber, kFalse),
      KEY(MaximumNumberOfClientVcrs, Value),
      KEY(MaximumNumberOfServerVcrs, Value),
      KEY(MaximumNumberOfSourceVcrs, Value),
      KEY(MaximumNumberOfSinkVcrs, Value),
      KEY(MaximumNumberOfSubscriberVcrs, Value),
      KEY(MaximumNumberOfPublisherVcrs, Value),
      KEY(MaximumSchedulingOverhead, Value),
      KEY(DlmeLinkMasterCapabilitiesVariable, Value),
      KEY(NumOfElementsPerSequence, Value),
      KEY(NumOfSchedules, Value),
      KEY(NumOfSubSchedulesPerSchedule, Value),
      KEY(NumOfSequencesPerSubSchedule, Value),
      KEY(MaximumSingleLasScheduleSize, Value),
      KEY(PowerRequired, Value),
      KEY(ChannelStatisticsSupported, ZeroOrNumber, kFalse),
      KEY(MediumAndDataRatesSupported, HexDigits),
      KEY(IecVersion, Value),
      KEY(NumberOfChannels, Value),
      KEY(PowerMode, WordsOrNumber, CCffKeywords::kPowerModes),
      KEY(InterfaceMode, WordsOrNumber, CCffKeywords::kInterfaceModes),
  };
  ReadKey(*this, line, kKeys);
}

// Serves both the client and the server limits. The header decides which of the two objects the
// reader passes the lines to.
void CVcrRestrictions::ParseLine(const Text& line) {
  using Self = CVcrRestrictions;
  static constexpr Key<Self> kKeys[] = {
      KEY(FmsMaxOutstandingServicesCalling, Value),
      KEY(FmsMaxOutstandingServicesCalled, Value),
      KEY(FasDllMaxDlsduSize, Value),
  };
  ReadKey(*this, line, kKeys);
}

// An address given as FREE and one whose key is absent both end as 0.
// FasArTypeAndRole=SERVER+QUB+NOBYPASS becomes 0x30 + 0x02 + 0x00 = 0x32.
void CNmVcrUsage::ParseLine(const Text& line) {
  using Self = CNmVcrUsage;
  static constexpr Key<Self> kKeys[] = {
      KEY(FasArTypeAndRole, WordsOrNumber, CCffKeywords::kArTypeAndRole),
      KEY(FasDllLocalAddr, ZeroOrNumber, kFree),
      KEY(FasDllConfiguredRemoteAddr, ZeroOrNumber, kFree),
      KEY(FasDllSDAP, WordsOrNumber, CCffKeywords::kSdap),
      KEY(FasDllResidualActivitySupported, ResidualActivity),
      KEY(FasDllTimelinessClass, TimelinessClass),
      KEY(FmsFeaturesSupported, FmsFeatures),
      KEY(FmsMaxOutstandingServicesCalling, Value),
      KEY(FmsMaxOutstandingServicesCalled, Value),
      KEY(FasDllMaxDlsduSize, Value),
      KEY(FmsVfdId, Value),
      KEY(FasDllPublisherTimeWindowSize, Value),
      KEY(FasDllPublisherSynchronizingDlcep, Value),
      KEY(FasDllSubscriberTimeWindowSize, Value),
      KEY(FasDllSubscriberSynchronizingDlcep, Value),
      KEY(FasDllMaxConfirmDelayOnConnect, Value),
      KEY(FasDllMaxConfirmDelayOnData, Value),
  };
  ReadKey(*this, line, kKeys);
}

// NumberOfCompositeListReference also accepts the plural that CNmOdDirectory has, because the
// comparison stops at the length of the key.
void CSmOdDirectory::ParseLine(const Text& line) {
  using Self = CSmOdDirectory;
  static constexpr Key<Self> kKeys[] = {
      KEY(DirectoryRevisionNumber, Value),          KEY(NumberOfDirectoryObjects, Value),
      KEY(TotalNumberOfDirectoryEntries, Value),    KEY(DirectoryIndexOfFirstCompositeListReference, Value),
      KEY(NumberOfCompositeListReference, Value),   KEY(SmAgentStartingOdIndex, Value),
      KEY(NumberOfSmAgentObjects, Value),           KEY(SyncAndSchedulingStartingOdIndex, Value),
      KEY(NumberOfSyncAndSchedulingObjects, Value), KEY(AddressAssignmentStartingOdIndex, Value),
      KEY(NumberOfAddressAssignmentObjects, Value), KEY(VfdListStartingOdIndex, Value),
      KEY(NumberOfVfdListObjects, Value),           KEY(FbScheduleStartingOdIndex, Value),
      KEY(NumberOfFbScheduleObjects, Value),
  };
  ReadKey(*this, line, kKeys);
}

// SM_SUPPORT=FMS_SERVER+TIME_SLAVE gives 0x00200000 + 0x00100000 = 0x00300000.
void CSmCapabilities::ParseLine(const Text& line) {
  using Self = CSmCapabilities;
  static constexpr Key<Self> kKeys[] = {
      KEY(SM_SUPPORT, Words, CCffKeywords::kSmSupport),
  };
  ReadKey(*this, line, kKeys);
}

// VFD_REF is plain data: FindVfd searches by the Number from the header, not by this value.
void CSmVfd::ParseLine(const Text& line) {
  using Self = CSmVfd;
  static constexpr Key<Self> kKeys[] = {
      KEY(VFD_REF, Value),
      KEY(VFD_TAG, Value),
  };
  ReadKey(*this, line, kKeys);
}

// The keys write both Vfd and VFD, which makes no difference to the match. This section too is
// opened with kSkip, so a refused value does not end the read.
void CVfdOdDirectory::ParseLine(const Text& line) {
  using Self = CVfdOdDirectory;
  static constexpr Key<Self> kKeys[] = {
      KEY(OdIndexForStartingActionObject, Value),
      KEY(NumberOfActionObjects, Value),
      KEY(OdIndexOfTheStartingLinkObjectInTheVfd, Value),
      KEY(NumberOfLinkObjectsInTheVfd, Value),
      KEY(OdIndexOfTheStartingAlertObjectInTheVfd, Value),
      KEY(NumberOfAlertObjectsInTheVfd, Value),
      KEY(OdIndexOfTheStartingTrendObjectInTheVfd, Value),
      KEY(NumberOfTrendObjectsInTheVfd, Value),
      KEY(OdIndexOfTheStartingDomainObjectInTheVfd, Value),
      KEY(NumberOfDomainObjectsInTheVfd, Value),
      KEY(DirectoryIndexForTheResourceBlock, Value),
      KEY(NumberOfResourceBlocksInTheVfd, Value),
      KEY(DirectoryIndexForTheFirstTransducerBlockPointer, Value),
      KEY(NumberOfTransducerBlocksInTheVfd, Value),
      KEY(DirectoryIndexForTheFirstFunctionBlockPointer, Value),
      KEY(NumberOfFunctionBlocksInTheVfd, Value),
      KEY(DirectoryRevisionNumber, Value),
      KEY(NumberOfDirectoryObjects, Value),
      KEY(TotalNumberOfDirectoryEntries, Value),
      KEY(DirectoryIndexOfFirstCompositeListReference, Value),
      KEY(NumberOfCompositeListReference, Value),
      KEY(ODIndexOfTheStartingMVCObjectInTheVFD, Value),
      KEY(NumberOfMVCObjectsInTheVFD, Value),
      KEY(ODIndexOfTheStartingMVCVariableListObjectInTheVFD, Value),
      KEY(NumberOfMVCVariableListObjectsInTheVFD, Value),
  };
  ReadKey(*this, line, kKeys);
}

// Profile_Revision has to stay above Profile, or Profile_Revision=3 would set Profile to 3.
// Block_Index becomes the key of the block in the finished map. Blocks that lack this line share
// the key 0, and only the first of them is kept. Kind and Index come from the header.
void CPermanentBlock::ParseLine(const Text& line) {
  using Self = CPermanentBlock;
  static constexpr Key<Self> kKeys[] = {
      KEY(BLOCK_TYPE, RawText),  KEY(DD_Item, Value),        KEY(Block_Index, Value), KEY(Profile_Revision, Value),
      KEY(Profile, Value),       KEY(Num_Of_Parms, Value),   KEY(Views_Index, Value), KEY(Number_View_3, Value),
      KEY(Number_View_4, Value), KEY(Execution_Time, Value),
  };
  ReadKey(*this, line, kKeys);
}

// DD_RESOURCE is text and the other keys are numbers of various widths. Opened with kSkip, like
// the object directory of a VFD.
void CVfdResourceBlockDefaults::ParseLine(const Text& line) {
  using Self = CVfdResourceBlockDefaults;
  static constexpr Key<Self> kKeys[] = {
      KEY(MANUFAC_ID, Value),  KEY(DEV_TYPE, Value),    KEY(DD_REV, Value),     KEY(DEV_REV, Value),
      KEY(DD_RESOURCE, Value), KEY(HARD_TYPES, Value),  KEY(FEATURES, Value),   KEY(CYCLE_TYPES, Value),
      KEY(MIN_CYCLE_T, Value), KEY(MEMORY_SIZE, Value), KEY(NV_CYCLE_T, Value), KEY(MAX_NOTIFY, Value),
      KEY(ITK_VER, Value),
  };
  ReadKey(*this, line, kKeys);
}

#undef KEY

// Does without ReadKey, which ignores what stands between the key and the "=". Here that part is
// the number of the channel.
void CVfdChannels::ParseLine(const Text& line) {
  // The number of the channel is part of the key: Channel12="Segment 12"
  constexpr std::u16string_view kKey = u"Channel";
  const std::size_t equals = line.find(u"=");
  // A line without "=" or with another key changes nothing, so the members keep what an earlier
  // channel gave them.
  if (equals == Text::npos || !CStringUtilities::IsEqual(line.view().substr(0, kKey.size()), kKey, true)) return;
  CCffValueParser::Parse(line.view().substr(equals + 1), ChannelText);
  // Channel12 without Channel leaves 12. Each further channel of the section overwrites the text
  // and the number together, so the two belong to the same line.
  ChannelNumber = CConversions::ToUInt16(CStringUtilities::Replace(line.substr(0, equals), kKey, u""));
}
