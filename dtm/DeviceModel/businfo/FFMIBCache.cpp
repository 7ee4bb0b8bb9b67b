/*
 * Fetches management objects from the device by index and turns their bytes into the texts that
 * the bus information shows. The constructor creates a parameter for every field with an id, which
 * has to be done before anything is read. A reading then passes through Take, which spreads the
 * answer over these parameters, and Show, which makes a text of each shown field. The next reading
 * of the same record replaces the stored values, so callers get texts and not references into the
 * store.
 */
#include "dtm/DeviceModel/businfo/FFMIBCache.h"

#include "dtm/DeviceModel/communication/FFCommunicationService.h"
#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/foundation/Conversions.h"

namespace {

/// All records, in the order in which their values lie in the store.
constexpr MibRecord kRecords[] = {
    kStackCapabilities,
    kVcrListControlVariable,
    kVcrListCharacteristics,
    kVcrStaticEntry,
    kVcrDynamicEntry,
    kVcrStatisticsEntry,
    kDlmeBasicCharacteristics,
    kDlmeBasicInfo,
    kDlmeBasicStatistics,
    kDlmeLinkMasterCapabilitiesVariable,
    kPrimaryLinkMasterFlagVariable,
    kLiveListStatusArray,
    kMaxTokenHoldTimeElement,
    kMaxTokenHoldTime,
    kBootOperatFunctionalClass,
    kDlmeLinkMasterInfo,
    kDlmeLinkSettings,
    kDlmeLinkMasterStatistics,
    kLastValues,
    kLinkScheduleActivation,
    kLinkScheduleListCharacteristics,
    kScheduleDescriptor,
    kChannelStateElement,
    kChannelStates,
    kPlmeBasicInfo,
    kPlmeBasicCharacteristics,
    kMmeWireStatistics,
    kSyncAndScheduling,
    kAddressAssignment,
    kFbStartEntry,
    kNMAObjectDirectory,
    kObjectDictionaryHeader,
};

constexpr ParameterId kFirstObject = 0x23;  // in the header of the object dictionary

// For fields without a parameter. The data are hexadecimal digits, so "0A" shows as "10" for an
// unsigned number; types without a case of their own keep their digits.
Text ShowSingleValue(EValueType type, const Text& data) {
  switch (type) {
    case EUInt8:
      return CConversions::ToString(std::uint32_t{CConversions::ToUInt8(data, 16)});
    case EUInt32:
      return CConversions::ToString(CConversions::ToUInt32(data, 16));
    case EInt32:
      // The digits hold the bit pattern, so they are read as unsigned first: "FFFFFFFF" becomes
      // -1.
      return CConversions::ToString(static_cast<std::int32_t>(CConversions::ToUInt32(data, 16)));
    case EBoolean:
      return CConversions::ToString(CConversions::ToUInt8(data, 16) != 0);
    default:
      return data;
  }
}

}  // namespace

CFFMIBCache::CFFMIBCache(ICommonServices& services, CFFCommunicationService& communication)
    : store_(&services, u"ManagementInformationBaseParameters", true), communication_(communication) {
  const CParameterFactory factory(store_, nullptr);
  for (const MibRecord record : kRecords) {
    for (const MibField& field : record) {
      // An array refers to the parameter that describes its elements by its own id less one: 0x7A
      // to 0x79. The element records stand before their arrays in kRecords, so the element has
      // been created by then.
      if (field.type == EFFValueArray) {
        factory.CreateValueArray(field.id, {}, field.id - 1, field.length);
      } else if (field.id != 0) {
        factory.Create(field.id, field.name, field.type, field.length);
      }
    }
  }
}

BusInfoValues CFFMIBCache::Read(MibRecord record, std::uint16_t index) {
  const std::optional<Text> data = communication_.FMSReadFromMIB(index);
  if (!data) return {};
  if (data->empty()) {
    // The record is recognised by the address of its table, so callers must pass kScheduleDomain
    // itself and not a copy.
    if (record.data() != kScheduleDomain) communication_.ReportUnusableMIBObject(index);  // a schedule may be empty
    return {};
  }
  const std::optional<BusInfoValues> values = Take(record, index, *data);
  // Refused, empty and unusable answers do not count, nor do the two special readings below.
  if (values) ++readCount_;
  return values.value_or(BusInfoValues());
}

void CFFMIBCache::ReportImpossible(std::uint16_t index) { communication_.ReportUnusableMIBObject(index); }

BusInfoValues CFFMIBCache::ReadMaxTokenHoldTime(std::uint16_t index) {
  constexpr std::size_t kElementDigits = 2 * kMaxTokenHoldTimeElement[0].length;
  std::u16string data;
  bool answered = false;
  bool isShort = false;
  for (std::uint8_t member = 1; member <= kMaxTokenHoldTime[0].length; ++member) {
    const std::optional<Text> answer = communication_.FMSReadFromMIB(index, member);
    std::u16string element(answer.value_or(Text()));
    answered |= !element.empty();
    isShort |= answer && element.size() < kElementDigits;
    // Filling up with zeros keeps the following elements at their places when one is refused or
    // short.
    element.resize(kElementDigits, u'0');
    data += element;
  }
  if (isShort) communication_.ReportUnusableMIBObject(index);
  // When no member gave data, the zeros are dropped, as they would look like values of the device.
  return answered ? Take(kMaxTokenHoldTime, index, data).value_or(BusInfoValues()) : BusInfoValues();
}

// The device is asked for its dictionary header, which tells the index of its first object; the
// references are in the one after it. A first object at 256 leads to a read at 257.
std::vector<std::uint8_t> CFFMIBCache::ReadWireStatisticsReferences(std::size_t length) {
  Text header;
  const auto describe = [&](CFFH1AccessSynchron& access) {
    bool moreFollows;
    std::uint8_t count;
    CFmsServiceError refusal;
    access.FMSGetOd(u"MIB", true, false, EOdIndexKind::Index, 0, moreFollows, count, header, refusal);
    return true;
  };
  if (!communication_.Ask(describe)) throw CBaseException(Here(), 568);
  // Called for what it puts into the store. The header shows no fields, so success gives an empty
  // list, and having no list at all means failure.
  if (!Take(kObjectDictionaryHeader, 0, header)) return {};
  const std::int64_t firstObject = store_.GetPrimitiveParameter(kFirstObject).GetValueWrapper().GetInt64();
  const auto index = static_cast<std::uint16_t>(firstObject + 1);
  const std::optional<Text> references = communication_.FMSReadFromMIB(index);
  if (!references) return {};
  // Two digits make a byte: a length of 29 needs 58 digits.
  if (references->size() >= 2 * length) return CConversions::to_byte_array(*references);
  communication_.ReportUnusableMIBObject(index);
  return {};
}

/// Nothing when the record cannot have these data.
std::optional<BusInfoValues> CFFMIBCache::Take(MibRecord record, std::uint16_t index, const Text& data) try {
  // The first field decides for the whole record. Groups that mix kept and single values, such as
  // kSyncAndScheduling, must therefore come in one field at a time.
  if (record.front().id != 0) {
    CFFCommand read{.targetStore = &store_};
    // Fields that are not shown are listed too, because the position of a value follows from those
    // before it.
    for (const MibField& field : record) read.items.push_back({field.id});
    communication_.GetCommandAssembler().DisassembleResponseData(read, data);
  }
  BusInfoValues values;
  for (const MibField& field : record) {
    if (field.element) values.push_back({field.element, Show(field, data), field.attribute});
  }
  return values;
} catch (...) {
  // Whatever fails while taking apart or showing the data ends here, so one bad object does not
  // stop the reading of the others.
  LogCaughtException(u"Management information");
  communication_.ReportUnusableMIBObject(index);
  return {};
}

Text CFFMIBCache::Show(const MibField& field, const Text& data) const {
  // Takes the bytes from the store, so a field of this kind needs an id.
  if (field.text == MibText::Stored) {
    return CConversions::ToHexString(store_.GetPrimitiveParameter(field.id).GetRawValue());
  }
  Text text =
      field.id == 0 ? ShowSingleValue(field.type, data) : store_.GetPrimitiveParameter(field.id).GetEngineeringValue();
  if (field.text == MibText::Flag) return CConversions::ToString(text == u"true");
  if (field.text == MibText::WholeBytes) {
    // The sign has to go before the digits are counted: "-123" has four characters and would miss
    // its zero, but becomes "0123" this way.
    if (text.starts_with(u"-")) text = text.substr(1);
    if (text.size() % 2 != 0) text = u"0" + text;
  }
  return text;
}
