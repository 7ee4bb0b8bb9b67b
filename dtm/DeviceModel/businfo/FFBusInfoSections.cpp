/*
 * Fills the sections of the bus information document from two sources. WriteCapabilities copies
 * what the capabilities file says and asks the device nothing. The other public methods take the
 * start index of their group from the object directory, read the objects at fixed offsets behind
 * it through the cache, and write the resulting texts to the matching path. Where one object tells
 * how long a list is, it is read first, and the list is left alone when it gives nothing. Single
 * objects that give nothing leave the document as it was, while list entries that give nothing
 * become blank.
 */
#include "dtm/DeviceModel/businfo/FFBusInfoSections.h"

#include <algorithm>

#include "dtm/foundation/Conversions.h"
#include "platform/text/Format.h"

namespace {

Text ToText(std::uint32_t number) { return CConversions::ToString(number); }

// Keeps the element and attribute names of the shown fields and leaves their texts empty, so that
// a blank entry has the same shape as one that was read.
BusInfoValues GetEmptyValues(MibRecord record) {
  BusInfoValues values;
  for (const MibField& field : record) {
    if (field.element) values.push_back({field.element, {}, field.attribute});
  }
  return values;
}

// The element must be among the values, because the result of the search is used unchecked.
// Callers therefore test for an empty reading first and pass a name that their record shows.
std::uint16_t GetCount(const BusInfoValues& values, const Text& element) {
  return CConversions::ToUInt16(std::ranges::find(values, element, &BusInfoValue::element)->text);
}

/// Where the next group of objects begins, behind the one with this index.
std::uint32_t FindEndOfGroup(const CNmOdDirectory& directory, std::uint16_t first) {
  // One more than the highest 16-bit index: the end for a group that has no other behind it.
  std::uint32_t end = 0x10000;
  // The groups may stand in any order, so the nearest start above this one is taken. With first at
  // 300 and starts at 290, 340 and 400, the end is 340. A start of 0 is passed over, as it is
  // never greater.
  for (const std::uint32_t start :
       {directory.StackMgtOdIndex, directory.DlmeBasicOdIndex, directory.DlmeLinkMasterOdIndex,
        directory.LinkScheduleListOdIndex, directory.PlmeBasicOdIndex}) {
    if (start > first) end = std::min(end, start);
  }
  return end;
}

}  // namespace

// Keeps the place of a list, the name of its entries and their record together, so that blank
// entries and read ones cannot differ in path or shape.
struct FFBusInfoSections::List {
  const char16_t* path;
  const char16_t* entryName;
  MibRecord record;
};

struct FFBusInfoSections::Lists {
  static constexpr List kFbStart{u"SMIB/FbSchedule/ListOfFbStartEntries", u"FbStartEntry", kFbStartEntry};
  static constexpr List kVcrStatic{u"NMIB/VcrList/ListOfVcrStaticEntries", u"VcrStaticEntry", kVcrStaticEntry};
  static constexpr List kVcrDynamic{u"NMIB/VcrList/ListOfVcrDynamicEntries", u"VcrDynamicEntry", kVcrDynamicEntry};
  static constexpr List kVcrStatistics{u"NMIB/VcrList/ListOfVcrStatisticsEntries", u"VcrStatisticsEntry",
                                       kVcrStatisticsEntry};
  static constexpr List kScheduleDescriptors{u"NMIB/LinkScheduleList/ListOfScheduleDescriptors", u"ScheduleDescriptor",
                                             kScheduleDescriptor};
  static constexpr List kScheduleDomains{u"NMIB/LinkScheduleList/ListOfScheduleDomains", u"ScheduleDomain",
                                         kScheduleDomain};
};

// Runs without the device. What it writes about limits and supported features has no counterpart
// among the shown fields of the records, so a later reading of the device does not replace it.
void FFBusInfoSections::WriteCapabilities() {
  // Documents of other frames may lack the number of VFDs.
  document.SetValues(u"..", {{{}, u"1", u"fftypes:listCount"}});
  // Bit fields are written as hexadecimal digits of fixed width: 0x1F becomes "0000001f".
  document.SetValues(u"SMIB/SmAgent", {{u"fftypes:SmSupport", Format(u"%08x", system.Capabilities.SM_SUPPORT)}});
  // Positions count from 0, the VFDs from 1. A VFD that the file announces but does not describe
  // still gets an entry, with empty texts, so that the list keeps the announced length.
  document.SetEntries(u"SMIB/VfdList", u"VfdRefEntry", system.OdDirectory.NumberOfVfdListObjects,
                      [&](std::uint16_t position) -> BusInfoValues {
                        const CSmVfd* vfd = system.FindVfd(position + 1);
                        return {{u"fftypes:VfdRef", vfd ? ToText(vfd->VFD_REF) : Text()},
                                {u"fftypes:VfdTag", vfd ? vfd->VFD_TAG : Text()}};
                      });

  const CNmRestrictions& restrictions = network.Restrictions;
  // The FMS features come as two words that are joined into sixteen digits, the first word in
  // front: 1 and 2 give "0000000100000002".
  document.SetValues(
      u"NMIB/StackMgmt/StackCapabilities",
      {{u"FasArTypesAndRolesSupported", Format(u"%08x", restrictions.FasArTypesAndRolesSupported)},
       {u"MaxDlsapAddressesSupported", ToText(restrictions.MaxDlsapAddressSupported)},
       {u"MaxDlcepAddressesSupported", ToText(restrictions.MaxDlcepAddressSupported)},
       {u"DlcepDeliveryFeaturesSupported", ToText(restrictions.DlcepDeliveryFeaturesSupported)},
       {u"VersionOfNmSpecSupported", Format(u"%04x", restrictions.VersionOfNmSpecSupported), u"fftypes:versionNumber"},
       {u"AgentFunctionsSupported", ToText(restrictions.AgentFunctionsSupported)},
       {u"FmsFeaturesSupported",
        Format(u"%08x%08x", restrictions.FmsFeaturesSupported[0], restrictions.FmsFeaturesSupported[1]),
        u"fftypes:fmsFeaturesSupported"}});
  document.SetValues(u"NMIB/VcrList/ListCharacteristics",
                     {{u"MaxEntries", ToText(restrictions.MaxEntries)},
                      {u"NumPermanentEntries", ToText(restrictions.NumPermanentEntries)},
                      {u"DynamicsSupportedFlag", CConversions::ToString(restrictions.DynamicsSupportedFlag)},
                      {u"StatisticsSupported", CConversions::ToString(restrictions.StatisticsSupported != 0)}});
  document.SetValues(
      u"NMIB/DlmeBasic/DlmeBasicCharacteristics",
      {{u"Version", Format(u"%02x", restrictions.Version), u"fftypes:versionNumber"},
       {u"BasicStatisticsSupportedFlag", CConversions::ToString(restrictions.BasicStatisticsSupportedFlag)},
       {u"DlOperatFunctionalClass", ToText(restrictions.DlOperatFunctionalClass)},
       {u"DlDeviceConformance", Format(u"%08x", restrictions.DlDeviceConformance)}});
  document.SetValues(u"NMIB/DlmeLinkMaster",
                     {{u"DlmeLinkMasterCapabilities", ToText(restrictions.DlmeLinkMasterCapabilitiesVariable)}});
  document.SetValues(u"NMIB/DlmeLinkMaster/DlmeLinkMasterInfo",
                     {{u"MaxSchedulingOverhead", ToText(restrictions.MaximumSchedulingOverhead)}});
  document.SetValues(u"NMIB/PlmeBasic/PlmeBasicCharacteristics",
                     {{u"ChannelStatisticsSupported", ToText(restrictions.ChannelStatisticsSupported)},
                      {u"MediumAndDataRatesSupported", restrictions.MediumAndDataRatesSupported},
                      {u"IecVersion", Format(u"%04x", restrictions.IecVersion), u"fftypes:versionNumber"},
                      {u"NumOfChannels", ToText(restrictions.NumberOfChannels)},
                      {u"PowerMode", ToText(restrictions.PowerMode)}});

  // Until the device was read, these lists have entries without values.
  const std::pair<const List&, std::uint16_t> lists[] = {
      {Lists::kFbStart, system.OdDirectory.NumberOfFbScheduleObjects},
      {Lists::kScheduleDescriptors, 1},
      {Lists::kScheduleDomains, 1}};
  for (const auto& [list, count] : lists) {
    // Entries that are there already may hold what the device said at an earlier reading, and
    // blank ones would wipe that out.
    if (document.HasEntries(list.path)) continue;
    document.SetEntries(list.path, list.entryName, count, [&](auto) { return GetEmptyValues(list.record); });
  }
}

// The first object of the group is not read, as WriteCapabilities supplies its value. T1, T2 and
// T3 are therefore read at the start index plus 1, 2 and 3.
void FFBusInfoSections::WriteSmAgent() {
  WriteObjects(u"SMIB/SmAgent", kSmAgent, system.OdDirectory.SmAgentStartingOdIndex);
}

// The group spans eight objects, of which the seventh is skipped. The macrocycle duration is thus
// read at the start index plus 7.
void FFBusInfoSections::WriteSyncAndScheduling() {
  WriteObjects(u"SMIB/SyncAndScheduling", kSyncAndScheduling, system.OdDirectory.SyncAndSchedulingStartingOdIndex);
}

// Three objects with a request of their own: when the device refuses the tag, its id and the
// power-up flag are still written.
void FFBusInfoSections::WriteAddressAssignment() {
  WriteObjects(u"SMIB/AddressAssignment", kAddressAssignment, system.OdDirectory.AddressAssignmentStartingOdIndex);
}

// The version stands in front of the entries. With a start index of 300 and four schedule objects,
// the version is read at 300 and the entries at 301 to 304.
void FFBusInfoSections::WriteFbSchedule() {
  const std::uint16_t first = system.OdDirectory.FbScheduleStartingOdIndex;
  WriteObject(u"SMIB/FbSchedule", kFbScheduleVersion, first);
  WriteEntries(Lists::kFbStart, system.OdDirectory.NumberOfFbScheduleObjects, first + 1);
}

// The group holds the control variable, the characteristics, and then the static, dynamic and
// statistics entries without gaps. With first at 300, 10 configured entries, dynamics supported
// and 3 statistics entries, the static ones lie at 302 to 311, the dynamic ones at 312 to 321 and
// the statistics at 322 to 324.
void FFBusInfoSections::WriteVcrList() {
  const std::uint16_t first = network.OdDirectory.VcrListOdIndex;
  WriteObject(u"NMIB/VcrList", kVcrListControlVariable, first);
  const BusInfoValues characteristics = device.Read(kVcrListCharacteristics, first + 1);
  if (characteristics.empty()) return;  // nobody knows how long the lists are

  // A device that claims more than its dictionary can hold would keep the DTM reading other objects for hours.
  const std::uint16_t configured = GetCount(characteristics, u"NumCurrentlyConfigured");
  const std::uint16_t statistics = GetCount(characteristics, u"NumOfStatisticsEntries");
  // The sum is made in 32 bits, because three lists of 65535 entries give 196605, which would wrap
  // in the 16 bits of an index and pass the check below.
  const std::uint32_t entries = configured * (network.Restrictions.DynamicsSupportedFlag ? 2u : 1u) + statistics;
  // The sum is the index behind the last entry, so it may equal the start of the next group: with
  // first at 300 and 23 entries it is 325, which fits when the next group starts at 325 but not at
  // 324. This has to stand before the characteristics are written, so that impossible counts do
  // not get into the document.
  if (first + 2 + entries > FindEndOfGroup(network.OdDirectory, first)) return device.ReportImpossible(first + 1);

  document.SetValues(u"NMIB/VcrList/ListCharacteristics", characteristics);
  std::uint16_t next = first + 2;
  WriteEntries(Lists::kVcrStatic, configured, next);
  next += configured;
  // There are as many dynamic entries as static ones. Without them the statistics follow the
  // static entries directly, so next must move on only inside this branch.
  if (network.Restrictions.DynamicsSupportedFlag) {
    WriteEntries(Lists::kVcrDynamic, configured, next);
    next += configured;
  }
  WriteEntries(Lists::kVcrStatistics, statistics, next);
}

// Reads the second and third object of the group; the characteristics in this section come from
// the capabilities file.
void FFBusInfoSections::WriteDlmeBasic() {
  const std::uint16_t first = network.OdDirectory.DlmeBasicOdIndex;
  WriteObject(u"NMIB/DlmeBasic/DlmeBasicInfo", kDlmeBasicInfo, first + 1);
  // An object that the capabilities file says is lacking is not asked for, since a refusal would
  // be told to the user.
  if (network.Restrictions.BasicStatisticsSupportedFlag) {
    WriteObject(u"NMIB/DlmeBasic/DlmeBasicStatistics", kDlmeBasicStatistics, first + 2);
  }
}

// The offsets from 1 to 9 pick the objects, not the order of the calls. The lowest two bits of the
// capabilities variable tell whether the last two objects exist: 1 reads the statistics, 2 the
// last values, 3 both.
void FFBusInfoSections::WriteDlmeLinkMaster() {
  const std::uint16_t first = network.OdDirectory.DlmeLinkMasterOdIndex;
  const std::uint8_t optional = network.Restrictions.DlmeLinkMasterCapabilitiesVariable;
  const Text section = u"NMIB/DlmeLinkMaster";
  WriteObject(section, kPrimaryLinkMasterFlagVariable, first + 2);
  WriteObject(section, kLiveListStatusArray, first + 3);
  document.SetValues(section, device.ReadMaxTokenHoldTime(first + 4));
  WriteObject(section, kBootOperatFunctionalClass, first + 5);
  WriteObject(section + u"/DlmeLinkMasterInfo", kDlmeLinkMasterInfo, first + 1);
  // The current and the configured settings share one record, and so the same places in the store.
  // That works because the first reading has been turned into texts and written before the second
  // one replaces it.
  WriteObject(section + u"/DlmeCurrentLinkSettings/DlmeLinkSettings", kDlmeLinkSettings, first + 6);
  WriteObject(section + u"/DlmeConfiguredLinkSettings/DlmeLinkSettings", kDlmeLinkSettings, first + 7);
  if (optional & 1) WriteObject(section + u"/DlmeLinkMasterStatistics", kDlmeLinkMasterStatistics, first + 8);
  if (optional & 2) WriteObject(section + u"/LastValues", kLastValues, first + 9);
}

// The activation variable and the characteristics stand in front, then the descriptors, then the
// domains. Even a device that reports no schedules gets one entry in both lists, as many as
// WriteCapabilities provides.
void FFBusInfoSections::WriteLinkScheduleList() {
  const std::uint16_t first = network.OdDirectory.LinkScheduleListOdIndex;
  WriteObject(u"NMIB/LinkScheduleList", kLinkScheduleActivation, first);
  const BusInfoValues characteristics = device.Read(kLinkScheduleListCharacteristics, first + 1);
  if (characteristics.empty()) return;
  document.SetValues(u"NMIB/LinkScheduleList/LinkScheduleListCharacteristics", characteristics);

  // Half of the objects behind these two describe the schedules, the other half are the schedules.
  const std::uint16_t count = std::max<std::uint16_t>(GetCount(characteristics, u"NumOfSchedules"), 1);
  // With 10 objects in the group, (10 - 2) / 2 gives 4 places for descriptors. If first is 400,
  // the descriptors start at 402 and the domains at 406, even when fewer than 4 schedules are in
  // use.
  const int descriptors = (network.OdDirectory.NumberOfObjectsInDllLinkSchedule - 2) / 2;
  WriteEntries(Lists::kScheduleDescriptors, count, first + 2);
  WriteEntries(Lists::kScheduleDomains, count, static_cast<std::uint16_t>(first + 2 + descriptors));
}

// Reads the channel states and the interface settings, then the wire statistics. Those have no
// fixed offset: another object tells the index for each channel.
void FFBusInfoSections::WritePlmeBasic() {
  const std::uint16_t first = network.OdDirectory.PlmeBasicOdIndex;
  WriteObject(u"NMIB/PlmeBasic", kChannelStates, first + 1);
  WriteObject(u"NMIB/PlmeBasic/PlmeBasicInfo", kPlmeBasicInfo, first + 2);

  std::vector<std::uint8_t> channels;  // those with statistics
  for (std::uint8_t channel = 1; channel <= 8; ++channel) {
    // The lowest bit stands for channel 1: a value of 5 gives the channels 1 and 3.
    if (network.Restrictions.ChannelStatisticsSupported >> (channel - 1) & 1) channels.push_back(channel);
  }
  if (channels.empty()) return;
  // The place is a byte offset in the object with the references: 24 for channel 1, 28 for channel
  // 3 and 38 for channel 8.
  const auto getPlace = [](std::uint8_t channel) { return 22u + 2u * channel; };
  // The channels are in ascending order, so the last one needs the most bytes. For channels 1 and
  // 3 that is 29, and every place looked up below then lies inside the answer.
  const std::vector<std::uint8_t> references = device.ReadWireStatisticsReferences(getPlace(channels.back()) + 1);
  if (references.empty()) return;
  // Entries follow the list of supported channels, not the channel numbers: with channels 1 and 3,
  // position 1 is channel 3. The number is put in front here, so that even a blank entry tells
  // which channel it belongs to.
  document.SetEntries(u"NMIB/ListOfMmeWireStatistics", u"MmeWireStatistics", channels.size(),
                      [&](std::uint16_t position) {
                        const std::uint8_t channel = channels[position];
                        BusInfoValues values = ReadEntry(kMmeWireStatistics, references[getPlace(channel)]);
                        values.insert(values.begin(), {u"ChannelNumber", ToText(channel)});
                        return values;
                      });
}

// An object that is refused or unusable gives an empty set of values, so the section keeps what it
// had.
void FFBusInfoSections::WriteObject(const Text& section, MibRecord record, std::uint16_t index) {
  document.SetValues(section, device.Read(record, index));
}

/// Each field is an object of its own here.
void FFBusInfoSections::WriteObjects(const Text& section, MibRecord objects, std::uint16_t firstIndex) {
  // Cuts the group into records of one field. Skipped fields still count in the index, which keeps
  // the objects behind them at the right offset.
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (objects[i].element) WriteObject(section, objects.subspan(i, 1), static_cast<std::uint16_t>(firstIndex + i));
  }
}

/// An entry that the device refuses has no values: those of another one would mislead.
BusInfoValues FFBusInfoSections::ReadEntry(MibRecord record, std::uint16_t index) {
  const BusInfoValues values = device.Read(record, index);
  return values.empty() ? GetEmptyValues(record) : values;
}

// The entry at position p is read at firstIndex + p: three entries from 302 on come from 302, 303
// and 304. When the device stops answering, the exception leaves through this callback.
void FFBusInfoSections::WriteEntries(const List& list, std::uint16_t count, std::uint16_t firstIndex) {
  document.SetEntries(list.path, list.entryName, count, [&](std::uint16_t position) {
    return ReadEntry(list.record, static_cast<std::uint16_t>(firstIndex + position));
  });
}
