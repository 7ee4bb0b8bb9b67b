/*
 * Turns the text of a capabilities file into a CCffFile. Reader strips comments, joins continued
 * lines and passes each finished line to ReadLine: a header chooses the section that the next
 * lines go to, and other lines go to the ParseLine of that section. Sections that can occur more
 * than once gather in vectors and go into the maps when the input has ended. A refused value ends
 * the read with an error that names the line, except in sections opened with kSkip, where it is
 * logged. CCffExtractor keeps the result, or an empty one after a failure.
 */
#include "dtm/FF/CffExtractor.h"

#include <fstream>
#include <functional>
#include <vector>

#include "dtm/FF/CffValueParser.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StandardError.h"
#include "dtm/foundation/StringUtilities.h"
#include "platform/text/Format.h"
#include "platform/text/Paths.h"

namespace {

// Gives an empty view when there is nothing but blanks. The result points into the argument, which
// has to outlive it.
std::string_view Trim(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\n\v\f\r";
  const std::size_t first = text.find_first_not_of(kBlanks);
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

/// What a line of the file holds besides its comment. A backslash ends it and continues it in the next line.
std::string_view Content(std::string_view line, bool& continued) {
  // Between quotes "//" is text: of A="x//y" // note only the note is dropped. A backslash counts
  // between quotes as well.
  bool quoted = false;
  std::size_t end = 0;
  for (; end < line.size() && line[end] != '\\'; ++end) {
    if (line[end] == '"') quoted = !quoted;
    if (!quoted && line.substr(end).starts_with("//")) break;
  }
  continued = end < line.size() && line[end] == '\\';
  line = line.substr(0, end);
  // Blanks at the end stay, since they may separate this part from the next one; Normalize trims
  // the finished line. For a line of blanks the search gives npos, and the minimum turns that into
  // the length, so that substr yields an empty view and does not throw.
  return line.substr(std::min(line.find_first_not_of(" \t\f\r"), line.size()));
}

/// "Key=Value" without blanks at the ends and around the first "=".
Text Normalize(std::string_view line) {
  const std::size_t equals = line.find('=');
  if (equals == line.npos) return Text::FromAnsi(Trim(line));
  return Text::FromAnsi(Trim(line.substr(0, equals))) + u"=" + Text::FromAnsi(Trim(line.substr(equals + 1)));
}

// Cuts both texts out of the header and reads the rest: "[Device VFD 2]" without "[Device VFD "
// and "]" leaves 2.
std::uint8_t NumberBetween(std::u16string_view before, const Text& header, std::u16string_view after) {
  std::uint8_t number = 0;
  const Text rest = CStringUtilities::Replace(CStringUtilities::Replace(header, before, u""), after, u"");
  CCffValueParser::Parse(CStringUtilities::Trim(rest), number);
  return number;
}

/// The sections of one kind in the order of the file, each with its header.
template <typename Section>
using Sections = std::vector<std::pair<Text, Section>>;

template <typename Section, typename Key>
void Keep(const Sections<Section>& sections, Key Section::*key, std::map<int, Section>& kept) {
  // emplace does not touch an entry that exists, which is why the first section of a number wins.
  for (const auto& [header, section] : sections) kept.emplace(section.*key, section);
}

class Reader {
 public:
  CCffFile Read(std::istream& input);

 private:
  void ReadLine(const Text& line);
  void OpenSection(const Text& header);
  void OpenBlock(const Text& header);

  enum BadValues { kRefuse, kSkip };

  /// The lines that follow belong to the section.
  template <typename Section>
  void Open(Section& section, BadValues badValues = kRefuse) {
    // Holds a reference, not a copy. For a section in a vector it is good until the vector grows.
    // Only Next makes one grow, and its callers open the new section right after it.
    parseLine_ = [&section](const Text& line) { section.ParseLine(line); };
    badValues_ = badValues;
  }

  /// The same header again continues its section, also behind sections of other kinds.
  template <typename Section>
  Section& Next(Sections<Section>& sections, const Text& header) {
    // Only the last section of the kind is compared: [SM VFD 1], [SM VFD 2], [SM VFD 1] make three
    // entries, of which Keep drops the third.
    if (sections.empty() || sections.back().first != header) sections.emplace_back(header, Section());
    return sections.back().second;
  }

  /// The number stands between two texts of the header.
  template <typename Section>
  void OpenNumbered(Sections<Section>& sections, const Text& header, std::u16string_view before,
                    std::u16string_view after, BadValues badValues = kRefuse) {
    // Read before Next adds the section, so that a refused number leaves none behind.
    const std::uint8_t number = NumberBetween(before, header, after);
    Section& section = Next(sections, header);
    section.Number = number;
    Open(section, badValues);
  }

  CCffFile file_;
  Sections<CDeviceVfd> deviceVfds_;
  Sections<CNmVcrUsage> vcrUsages_;
  Sections<CSmVfd> smVfds_;
  Sections<CVfdOdDirectory> odDirectories_;
  Sections<CPermanentBlock> blocks_;
  Sections<CVfdResourceBlockDefaults> resourceBlockDefaults_;
  Sections<CVfdChannels> channels_;

  std::function<void(const Text&)> parseLine_;  ///< of the open section; none while its lines are not read
  BadValues badValues_ = kRefuse;
};

CCffFile Reader::Read(std::istream& input) {
  std::string part;
  std::string line;
  int number = 0;
  int firstNumber = 0;
  while (std::getline(input, part)) {
    ++number;
    bool continued = false;
    const std::string_view content = Content(part, continued);
    // A blank or comment line between the parts of a continued line is passed over too and does
    // not end it.
    if (content.empty()) continue;
    if (line.empty()) firstNumber = number;
    line += content;
    if (continued) continue;

    const Text text = Normalize(line);
    // Emptied before the line is read: after a skipped value the loop goes on, and the next line
    // would otherwise be added to this one.
    line.clear();
    try {
      ReadLine(text);
    } catch (const std::exception& e) {
      const Text report = Format(u"Line %d, %s: %s", firstNumber, text, Text::FromUtf8(e.what()));
      if (badValues_ == kRefuse) throw CStandardError(report);
      GetLogger().Log(2, u"Value of the capabilities file skipped", report);
    }
  }
  // getline stops at a read error as it does at the end of the file, and only bad() tells them
  // apart.
  if (input.bad()) throw CStandardError(Format(u"The file cannot be read beyond line %d", number));

  // The keys are final only now: Block_Index comes from a line within the section, not from its
  // header.
  Keep(deviceVfds_, &CDeviceVfd::Number, file_.DeviceVfds);
  Keep(vcrUsages_, &CNmVcrUsage::Number, file_.NetworkManagement.VcrUsages);
  Keep(smVfds_, &CSmVfd::Number, file_.SystemManagement.Vfds);
  Keep(odDirectories_, &CVfdOdDirectory::Number, file_.FunctionBlocks.OdDirectories);
  Keep(blocks_, &CPermanentBlock::Block_Index, file_.FunctionBlocks.Blocks);
  Keep(resourceBlockDefaults_, &CVfdResourceBlockDefaults::Number, file_.FunctionBlocks.ResourceBlockDefaults);
  Keep(channels_, &CVfdChannels::Number, file_.Channels);
  // A member is not moved by itself on return. The reader is spent afterwards.
  return std::move(file_);
}

// Lines before the first header, or in a section that is not read, find no parseLine_ and are
// dropped.
void Reader::ReadLine(const Text& line) {
  if (line.starts_with(u"[")) {
    OpenSection(line);
  } else if (parseLine_) {
    parseLine_(line);
  }
}

void Reader::OpenSection(const Text& header) {
  const auto has = [&](std::u16string_view text) { return CStringUtilities::Contains(header, text); };
  CNetworkManagement& network = file_.NetworkManagement;
  CSystemManagement& system = file_.SystemManagement;

  if (has(u"]")) {  // Not every section is read. A header without its end closes none.
    // Otherwise the lines of an unread section would go to the section before it. The reset also
    // makes a refused number in this header end the read, even after a kSkip section.
    parseLine_ = nullptr;
    badValues_ = kRefuse;
  }

  if (header == u"[File Header]") return Open(file_.FileHeader);
  if (header == u"[Device Header]") {
    // FileType is 0 until a file header sets it, so [File Header] has to come before [Device
    // Header].
    if (file_.FileHeader.FileType != CFileHeader::kCapabilitiesFile) {
      throw CStandardError(u"The file header does not say that this is a capabilities file");
    }
    return Open(file_.DeviceHeader);
  }
  if (header == u"[NM OD Directory]") return Open(network.OdDirectory);
  if (header == u"[NM Restrictions]") return Open(network.Restrictions, kSkip);
  if (header == u"[Client Restrictions]") return Open(network.ClientRestrictions);
  if (header == u"[Server Restrictions]") return Open(network.ServerRestrictions);
  if (header == u"[SM OD Directory]") return Open(system.OdDirectory);
  if (header == u"[SM Capability]") return Open(system.Capabilities);

  if (has(u"[Device VFD")) return OpenNumbered(deviceVfds_, header, u"[Device VFD ", u"]");
  if (has(u"[NM VCR Usage")) return OpenNumbered(vcrUsages_, header, u"[NM VCR Usage ", u"]");
  if (has(u"[SM VFD")) return OpenNumbered(smVfds_, header, u"[SM VFD ", u"]");
  if (!header.starts_with(u"[VFD")) return;
  if (has(u"OD Directory]")) return OpenNumbered(odDirectories_, header, u"[VFD ", u"OD Directory]", kSkip);
  if (has(u"Channels]")) return OpenNumbered(channels_, header, u"[VFD", u"Channels]");
  // Has to stand before the loop below, where the word "Defaults" would drop this header.
  if (has(u"Resource Block Defaults]")) {
    return OpenNumbered(resourceBlockDefaults_, header, u"[VFD ", u"Resource Block Defaults]", kSkip);
  }
  // Such headers may name a block too, as in "[VFD 1 Function Block 2 Defaults]", and OpenBlock
  // would take them for the block itself.
  for (const auto other : {u"Type", u"Defaults", u"Example Values", u"Capability", u"Trend Object Usage"}) {
    if (has(other)) return;
  }
  OpenBlock(header);
}

// A header with none of the three names opens nothing, so its lines are dropped.
void Reader::OpenBlock(const Text& header) {
  const struct {
    std::u16string_view name;
    CPermanentBlock::EKind kind;
  } kinds[] = {{u"Resource Block", CPermanentBlock::EResource},
               {u"Function Block", CPermanentBlock::EFunction},
               {u"Transducer Block", CPermanentBlock::ETransducer}};
  for (const auto& [name, kind] : kinds) {
    const std::size_t start = header.find(name);
    if (start == Text::npos) continue;
    // A VFD has one resource block, which bears no number.
    const bool numbered = kind != CPermanentBlock::EResource;
    // Cutting the header at the name removes the number of the VFD: "[VFD 1 Function Block 3]"
    // becomes "Function Block 3]" and then 3.
    const std::uint8_t index = numbered ? NumberBetween(name, header.substr(start), u"]") : 1;
    CPermanentBlock& block = Next(blocks_, header);
    block.Kind = kind;
    block.Index = index;
    return Open(block);
  }
}

}  // namespace

CCffFile ReadCffFile(std::istream& input) { return Reader().Read(input); }

// The pointer leads into the map and ends with its entry, for example when Parse replaces the
// file.
const CSmVfd* CSystemManagement::FindVfd(int number) const {
  const auto found = Vfds.find(number);
  return found == Vfds.end() ? nullptr : &found->second;
}

bool CCffExtractor::Parse(const Text& path) {
  // Emptied first and set only after a complete read, so that a failure leaves nothing of this
  // file or an earlier one.
  file_ = {};
  try {
    // Binary mode can leave a carriage return at the end of a line. Content and Normalize treat it
    // as a blank.
    std::ifstream input(NativePath(path), std::ios::binary);
    if (!input) throw CStandardError(u"The file cannot be opened");
    file_ = ReadCffFile(input);
    return true;
  } catch (...) {
    LogCaughtException(u"Capabilities file " + path);
    return false;
  }
}
