/*
 * Expands the constant rows into the blocks, objects and parameters that GetDeviceBlocks hands
 * out. Expand walks the blocks, then their row tables, then the repetitions of an object row, and
 * Add appends one object with its parameters. The codes of block, object and member make up the
 * id, while the index follows from the object's place. Options are made once per row and shared by
 * the parameters that come from it. The lookups by name throw CStandardError when nothing fits.
 */
#include "dtm/DtmSpecific/DeviceDictionary.h"

#include <algorithm>
#include <map>

#include "dtm/DtmSpecific/CommonRows.h"
#include "dtm/DtmSpecific/DeviceBlockRows.h"
#include "dtm/DtmSpecific/ResourceBlockRows.h"
#include "dtm/DtmSpecific/SegmentBlockRows.h"
#include "dtm/foundation/StandardError.h"
#include "platform/text/Format.h"

namespace {

using Rows = std::array<std::span<const ObjectRow>, 3>;

constexpr Rows kDevice = {kBlockHead, kTransducerHead, kDeviceRows};
constexpr Rows kSegment = {kBlockHead, kTransducerHead, kSegmentRows};
constexpr Rows kResource = {kBlockHead, kResourceRows};

struct BlockRow {
  std::uint8_t code;
  const char16_t* name;
  std::uint16_t firstIndex;  ///< in the object dictionary
  Rows rows;
  int segment = 0;
};

// The result keeps this order. First indexes of the segment blocks lie 100 apart, so such a block
// may hold up to 100 objects before its indexes run into the next one's.
constexpr BlockRow kBlocks[] = {
    {1, u"TB_VXM", 2800, kDevice},        {2, u"TB_SEG_1", 2000, kSegment, 1}, {3, u"RESB", 400, kResource},
    {4, u"TB_SEG_2", 2100, kSegment, 2},  {5, u"TB_SEG_3", 2200, kSegment, 3}, {6, u"TB_SEG_4", 2300, kSegment, 4},
    {7, u"TB_SEG_5", 2400, kSegment, 5},  {8, u"TB_SEG_6", 2500, kSegment, 6}, {9, u"TB_SEG_7", 2600, kSegment, 7},
    {10, u"TB_SEG_8", 2700, kSegment, 8},
};

// Makes up the text keys that an entry leaves out. An entry 3 of STATUS_VXM without texts gets
// STATUS_VXM_3_EnumDescr and STATUS_VXM_3_EnumHelp; for a bit type the ending is BitEnumDescr.
// With a description but no help, as for "other", the help key is other_help.
CPossibleEnumValue Describe(const EntryRow& entry, const ValueRow& row) {
  const char16_t* kind = FindValueType(row.type)->family == EValueFamily::BitEnum ? u"Bit" : u"";
  CPossibleEnumValue value = {entry.value, entry.description, entry.help, entry.status};
  if (!entry.description) value.descriptionKey = Format(u"%s_%u_%sEnumDescr", row.name, entry.value, kind);
  if (!entry.help) {
    value.helpKey =
        entry.description ? value.descriptionKey + u"_help" : Format(u"%s_%u_%sEnumHelp", row.name, entry.value, kind);
  }
  return value;
}

std::shared_ptr<CParameterOptions> Describe(const ValueRow& row) {
  auto options = std::make_shared<CParameterOptions>();
  options->label = row.label;
  options->help = row.help;
  options->unit = row.unit;
  options->handling = row.access.handling;
  options->dynamic = row.access.dynamic;
  options->defaultValue = row.domain.start;
  if (row.domain.format) options->displayFormat = row.domain.format;
  if (row.domain.range) {
    const ValueType& type = *FindValueType(row.type);
    options->ranges = {
        {std::max(row.domain.range->minimum, type.minimum), std::min(row.domain.range->maximum, type.maximum)}};
  }
  for (const EntryRow& entry : row.domain.entries) options->possibleValues.push_back(Describe(entry, row));
  return options;
}

/// Turns rows into objects.
class Expansion {
 public:
  std::vector<DeviceBlock> Expand() {
    std::vector<DeviceBlock> blocks;
    for (const BlockRow& row : kBlocks) {
      DeviceBlock& block = blocks.emplace_back(row.name, row.segment);
      for (const auto& rows : row.rows) {
        for (const ObjectRow& object : rows) {
          for (std::uint16_t i = 0; i < object.count; ++i) Add(block, row, object, i);
        }
      }
    }
    return blocks;
  }

 private:
  void Add(DeviceBlock& block, const BlockRow& blockRow, const ObjectRow& row, std::uint16_t repetition) {
    DeviceObject object;
    object.index = static_cast<std::uint16_t>(blockRow.firstIndex + block.objects.size());
    object.id = blockRow.code << 24 | (row.value.code + repetition) << 12;
    object.name = row.count == 1 ? Text(row.value.name) : Format(u"%s%d", row.value.name, repetition + 1);
    for (const ValueRow& member : row.members) {
      const Text name = *member.name ? object.name + u"__" + member.name : object.name;
      object.parameters.push_back(Make(object.id | member.code, block.name, name, member));
    }
    const bool hasValue = row.value.type != 0;
    if (hasValue) object.parameters.push_back(Make(object.id, block.name, object.name, row.value));
    // Has to come before the push_back: the size is then the place the object is about to take.
    block.positions.emplace(object.name, block.objects.size());
    block.objects.push_back(std::move(object));
  }

  DeviceParameter Make(ParameterId id, const Text& blockName, const Text& name, const ValueRow& row) {
    // Keyed by the row's address, which is stable because the tables have static storage. The rows
    // of kBlockHead thus give the ten blocks the same options, which live on through the shared
    // pointers after the Expansion is gone.
    auto& options = options_[&row];
    if (!options) options = Describe(row);
    // Exported data calls some parameters by a name that does not tell the block.
    const bool isWhole = (id & 0xFFF) == 0;
    // A visible string is bare when it is an object's whole value: TAG_DESC keeps its name, while
    // the member SEGMENT_TAG_N becomes TB_VXM__SEG_STATUS_1__SEGMENT_TAG_N. The comparison with >
    // relies on the order of the type constants.
    const bool isBare = row.type == EFFVisible ? isWhole : row.type == ETime || row.type > EFFVisible;
    return {id, isBare ? name : blockName + u"__" + name, row.type, row.domain.length, options};
  }

  std::map<const ValueRow*, std::shared_ptr<CParameterOptions>> options_;
};

}  // namespace

const DeviceParameter& DeviceObject::GetMember(std::u16string_view memberName) const {
  const auto member = std::ranges::find_if(parameters, [&](const DeviceParameter& parameter) {
    const std::u16string_view whole = parameter.name;
    // The part before must end in two underscores, so asking for TAG does not match BLOCK_TAG.
    // Testing ends_with first keeps the subtraction of the lengths from going below zero.
    return whole.ends_with(memberName) && whole.substr(0, whole.size() - memberName.size()).ends_with(u"__");
  });
  if (member == parameters.end()) throw CStandardError(name + u" has no " + memberName);
  return *member;
}

const DeviceObject& DeviceBlock::GetObject(std::u16string_view objectName) const {
  const auto position = positions.find(objectName);
  if (position == positions.end()) throw CStandardError(name + u" has no " + objectName);
  return objects[position->second];
}

const std::vector<DeviceBlock>& GetDeviceBlocks() {
  // Built on the first call; C++ lets one thread do it while others wait. The vector lasts until
  // the program ends, so references into it may be kept.
  static const std::vector<DeviceBlock> kExpanded = Expansion().Expand();
  return kExpanded;
}
