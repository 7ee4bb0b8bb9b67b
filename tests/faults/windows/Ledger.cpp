/*
 * Keeps sets of values that the data set and the device may rightly hold for each parameter it
 * follows, and compares them with what is really there. The steps of the user change these sets
 * before they take effect, and the lines of the journal settle the writes. Entries, stored bytes
 * and bytes on the wire are all brought into one written form, so that they can be compared as
 * texts. Close ends a stretch of work and drops what was only expected of it.
 */
#include "tests/faults/windows/Ledger.h"

#include <bit>
#include <charconv>
#include <cmath>

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/foundation/StringUtilities.h"
#include "platform/text/Format.h"

namespace {

// The whole text has to be a number: "1e1" gives 10, but "2 5" stops at the blank and gives
// nothing, as does an empty text. The plus is taken off because from_chars does not accept it.
std::optional<double> ToNumber(const Text& text) {
  std::string digits = CStringUtilities::Trim(text).ToUtf8();
  if (digits.starts_with('+')) digits.erase(0, 1);
  double number = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  return error == std::errc() && *end == 0 ? std::optional(number) : std::nullopt;
}

// Adding 0.0 turns a negative zero into a plain one, so that "-0" and "0" do not count as two
// values. With its six digits, %g also hides the error of a float: 30.4 stays "30.4".
Text WriteDown(double number) { return Format(u"%g", number + 0.0); }

void Add(std::set<Text>& values, const std::set<Text>& more) { values.insert(more.begin(), more.end()); }

std::string Listed(const auto& values) {
  std::string list;
  for (const Text& value : values) list += " {" + value.ToUtf8() + "}";
  return list;
}

}  // namespace

std::optional<Text> Setting::ValueOf(const Text& entry) const {
  if (!type.IsNumber()) return CStringUtilities::Trim(entry);
  const std::optional<double> number = ToNumber(entry);
  return number ? std::optional(WriteDown(type.IsReal() ? *number : std::round(*number))) : std::nullopt;
}

Text Setting::ValueOf(const StandIn::Bytes& onTheWire) const {
  if (!type.IsNumber()) {
    return CStringUtilities::Trim(Text::FromUtf8(std::string(onTheWire.begin(), std::ranges::find(onTheWire, 0))));
  }
  // The first byte is the highest: 01 F4 gives 1 * 256 + 244 = 500. For a real type the same bits
  // are read as a float.
  std::uint32_t bits = 0;
  for (const std::uint8_t byte : onTheWire) bits = bits << 8 | byte;
  return type.IsReal() ? WriteDown(std::bit_cast<float>(bits)) : WriteDown(bits);
}

bool Setting::Allows(const Text& value) const {
  constexpr double kRounding = 1e-6;
  const double number = ToNumber(value).value_or(0);
  return !type.IsNumber() || (number >= range.minimum - kRounding && number <= range.maximum + kRounding);
}

Ledger::Ledger(Plant& plant) : plant_(plant) {
  const CVirtualMemory& store = plant.dtm.Store(kOfflineParameters);
  const CCommandSelector& commands = plant.dtm.Device().model.GetCommunicationService().GetCommandSelector();
  for (const ParameterId id : store.GetParameterIds()) {
    const CPrimitiveParameter* const parameter = store.FindPrimitiveParameter(id);
    const CFFCommand* const write = commands.FindCommand(id, CFFCommand::Write);
    // HearWrite decodes the data of a write as one value and finds its account by object and
    // member, so a command with several items cannot be followed.
    if (!parameter || !write || write->items.size() != 1) continue;
    const ValueType& type = parameter->GetValueWrapper().GetType();
    if (type.family == EValueFamily::BitEnum) continue;  // no view lets them be changed
    const std::vector<CNumericRange>& ranges = parameter->GetOptions().ranges;
    Account account{{id, write->objectIndex, write->subindex, type, ranges.empty() ? CNumericRange() : ranges.front()}};
    account.applied = account.edited = {InDataSet(account.setting, false)};
    accounts_.emplace(StandIn::Printed(id), std::move(account));
  }
}

const Setting* Ledger::Find(const Text& field) const {
  const auto found = accounts_.find(field);
  return found == accounts_.end() ? nullptr : &found->second.setting;
}

Text Ledger::InDevice(const Setting& setting) const {
  return setting.ValueOf(plant_.frame.communication->device.blocks.Read(setting.object, setting.member));
}

Text Ledger::InDataSet(const Setting& setting, bool edited) const {
  const CVirtualMemory& store = plant_.dtm.Store(kOfflineParameters);
  const CBinaryBuffer image = store.GetBuffer(edited);
  const auto stored = store.GetPrimitiveParameter(setting.id).GetValueWrapper().In(image);
  // Numbers lie in the data set in the reverse of the order on the wire. Turned round, F4 01
  // becomes 01 F4, and ValueOf can read both.
  return setting.ValueOf(setting.type.IsNumber() ? StandIn::Bytes(stored.rbegin(), stored.rend())
                                                 : StandIn::Bytes(stored.begin(), stored.end()));
}

// ------------------------------------------------------------------------------------------------------- the promises

void Ledger::CommitOnline(const Setting& setting, const Text& entry, Certainty certainty) {
  const std::optional<Text> value = setting.ValueOf(entry);
  if (!value || !setting.Allows(*value)) return;
  Account& account = accounts_.at(StandIn::Printed(setting.id));
  account.committed.insert(*value);
  // Only the last entry can be missed, since a later one may take the place of an earlier one
  // before it is written. An uncertain entry therefore cancels the debt as well.
  account.owed = certainty == Surely ? value : std::nullopt;
}

void Ledger::CommitOffline(const Setting& setting, const Text& entry, Certainty certainty) {
  const std::optional<Text> value = setting.ValueOf(entry);
  if (!value) return;
  Account& account = accounts_.at(StandIn::Printed(setting.id));
  // A number that is refused may stand among the edits, but is never applied.
  if (certainty == Surely && setting.Allows(*value)) account.edited = account.aside = {};
  account.edited.insert(*value);
  AllowForTransfers();
}

void Ledger::Apply(Certainty certainty) {
  for (auto& [field, account] : accounts_) {
    const auto isAllowed = [&](const Text& value) { return account.setting.Allows(value); };
    // The old values are ruled out only if no edit can be refused. With "5" and "99999" among the
    // edits and a range up to 100, the old values stay and "5" joins them.
    if (certainty == Surely && std::ranges::all_of(account.edited, isAllowed)) account.applied.clear();
    std::ranges::copy_if(account.edited, std::inserter(account.applied, account.applied.end()), isAllowed);
  }
  AllowForTransfers();
}

void Ledger::Discard() {
  for (auto& [field, account] : accounts_) {
    account.edited = account.applied;
    account.aside.clear();
  }
}

void Ledger::BeginUpload() {
  isUploading_ = hasDeviceChanged_ = true;
  // AllowForTransfers gives these edits back to the expected ones for as long as the upload runs,
  // even after a Discard or Apply has changed them.
  for (auto& [field, account] : accounts_) Add(account.aside, account.edited);
  AllowForTransfers();
}

void Ledger::BeginDownload() {
  isDownloading_ = true;
  AllowForTransfers();
}

void Ledger::AllowForTransfers() {
  if (!isUploading_ && !isDownloading_) return;
  for (auto& [field, account] : accounts_) {
    if (isUploading_) {
      // The order below follows the data: from the device into the applied values, from there into
      // the edits and into what a download may write. With both transfers running, an uploaded
      // value may thus go back to the device.
      if (hasDeviceChanged_) account.uploaded.insert(InDevice(account.setting));
      Add(account.applied, account.uploaded);
      Add(account.edited, account.applied);
      Add(account.edited, account.aside);
    }
    if (isDownloading_) Add(account.loaded, account.applied);
  }
}

// --------------------------------------------------------------------------------------------------------- the checks

void Ledger::Hear(const Text& line) {
  constexpr std::u16string_view kWrite = u"device < write ";
  // A read may fetch what the device holds just now, so its values are taken down at this moment.
  // Until the next write further reads bring nothing new, which spares reading all accounts again.
  if (hasDeviceChanged_ && line.starts_with(u"device < read")) {
    AllowForTransfers();
    hasDeviceChanged_ = false;
  }
  if (line.starts_with(kWrite)) HearWrite(line.substr(kWrite.size()));
  failedWrites_ += line.starts_with(u"frame < OnErrorMessage") && line.find(u"could not be written") != Text::npos;
}

void Ledger::HearWrite(const Text& access) {
  hasDeviceChanged_ = true;
  // The access is the place, a blank and the bytes in hex. The place is the object alone when the
  // member is 0, otherwise both with a slash between them.
  const std::size_t blank = access.find(u" ");
  const auto written = std::ranges::find(accounts_, access.substr(0, blank), [](const auto& entry) {
    const Setting& setting = entry.second.setting;
    return StandIn::Printed(setting.object) + (setting.member ? u"/" + StandIn::Printed(setting.member) : Text());
  });
  // A download may also write parameters that the constructor has passed over.
  if (written == accounts_.end()) {
    EXPECT_TRUE(isDownloading_) << "No field leads to the write of " << access;
    return;
  }
  auto& [field, account] = *written;
  const Text value = account.setting.ValueOf(StandIn::FromHex(access.substr(blank + 1)).value());
  if (account.owed == value) account.owed.reset();
  if (account.loaded.contains(value)) return;
  // Taking the value out uses up one commit, so the same value may be written twice only if it was
  // committed twice. A value that a download may write has returned above and uses up none.
  EXPECT_TRUE(account.committed.extract(value))
      << "The device gets {" << value << "} for " << field << "; committed:" << Listed(account.committed)
      << "; to be downloaded:" << Listed(account.loaded);
}

void Ledger::CheckDataSet() {
  for (auto& [field, account] : accounts_) {
    for (const bool edited : {false, true}) {
      Values& expected = edited ? account.edited : account.applied;
      const Text value = InDataSet(account.setting, edited);
      EXPECT_TRUE(expected.contains(value))
          << field << (edited ? " is edited as {" : " is applied as {") << value << "}, not as" << Listed(expected);
      // What has been seen is now certain, and the other possibilities go. During an upload they
      // stay, as the value may still change without a step of the user.
      if (!isUploading_) expected = {value};
    }
  }
}

void Ledger::CheckNothingPending() {
  for (const auto& [field, account] : accounts_) {
    // One value in common is enough, because the edits may then equal what is applied. It fails
    // only when they surely differ.
    EXPECT_TRUE(std::ranges::find_first_of(account.edited, account.applied) != account.edited.end())
        << "Nobody asked about" << Listed(account.edited) << " in " << field;
  }
}

void Ledger::Close() {
  isUploading_ = isDownloading_ = false;
  for (auto& [field, account] : accounts_) {
    const bool isMissing = account.owed && account.owed != InDevice(account.setting);
    // Each reported failure excuses one missing value: with two missing and one report, the second
    // fails the test. The count goes down only for values that are missing.
    EXPECT_FALSE(isMissing && failedWrites_-- <= 0) << "{" << *account.owed << "} in " << field << " has vanished";
    // The values of the data set outlive the work, while the commits, the debt and the traces of
    // the transfers start empty.
    account = {account.setting, account.applied, account.edited};
  }
  failedWrites_ = 0;
}
