/*
 * Turns the device dictionary into what the device model works with: parameters in the two stores,
 * commands that read and write objects, views that read many values together, and the lists for
 * upload and download. All of these come from the one result of GetDeviceBlocks, so parameter ids
 * agree between stores, commands and transfers. AddParameters logs a block that fails and goes on,
 * whereas an unknown name in GetViews or GetTransfers throws out to the caller.
 */
#include "dtm/DtmSpecific/DeviceTables.h"

#include <span>

#include "dtm/DeviceModel/commands/CommandAssembler.h"
#include "dtm/DeviceModel/commands/CommandSelector.h"
#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/DtmSpecific/DeviceDictionary.h"
#include "dtm/DtmSpecific/UpdaterSegmentTag.h"
#include "dtm/DtmSpecific/ViewRows.h"
#include "dtm/foundation/BaseException.h"
#include "interfaces/DeviceViews.h"

namespace {

// Parameters

void AddBlock(const DeviceBlock& block, CVirtualMemory& store, ICommonServices* services) {
  const CParameterFactory factory(store, services);
  for (const DeviceObject& object : block.objects) {
    for (const DeviceParameter& parameter : object.parameters) {
      // A value array refers to the description of its elements by id. That parameter stands first
      // in the object, so this loop has already created it when the array's turn comes.
      if (parameter.type == EFFValueArray) {
        const ParameterId elementId = object.parameters.front().id;
        factory.CreateValueArray(parameter.id, parameter.name, elementId, 1, parameter.options);
      } else {
        factory.Create(parameter.id, parameter.name, parameter.type, parameter.length, parameter.options);
      }
    }
  }
  // The updater is attached after the loop because the tag has to be in the store before it can be
  // looked up.
  if (block.segment != 0) {
    CPrimitiveParameter& tag = store.GetPrimitiveParameter(block.GetObject(u"TAG_DESC").id);
    tag.EditLinks().updaters.push_back(std::make_unique<CUpdaterSegmentTag>(tag, block.segment));
  }
}

// Catches exceptions for each block, so that one failure does not keep the remaining blocks out of
// the store. What the failed block had created by then is not removed here; the result only says
// that something is incomplete.
bool AddBlocks(CVirtualMemory& store, ICommonServices* services) {
  bool complete = true;
  for (const DeviceBlock& block : GetDeviceBlocks()) {
    try {
      AddBlock(block, store, services);
    } catch (...) {
      LogCaughtException(block.name);
      complete = false;
    }
  }
  return complete;
}

// Transfers

constexpr const char16_t* kDeviceDownloads[] = {
    u"TAG_DESC",
    u"SUPPLY_A_LIMIT_LOLO",
    u"SUPPLY_A_LIMIT_LO",
    u"SUPPLY_A_LIMIT_HI",
    u"SUPPLY_A_LIMIT_HIHI",
    u"SUPPLY_B_LIMIT_LOLO",
    u"SUPPLY_B_LIMIT_LO",
    u"SUPPLY_B_LIMIT_HI",
    u"SUPPLY_B_LIMIT_HIHI",
    u"GRENZWERT_HYSTERESE",
};

/// The tag is written before and after the segment is enabled.
constexpr const char16_t* kSegmentDownloads[] = {
    u"TAG_DESC",
    u"SEGMENT_ENABLE",
    u"TAG_DESC",
    u"DIS_RED_WARN_VUR",
    u"VUR_COMMENT",
    u"NUM_FD_LIM_LO",
    u"NUM_FD_LIM_HI",
    u"OUT_VOLTAGE_LIM_LOLO",
    u"OUT_VOLTAGE_LIM_LO",
    u"OUT_VOLTAGE_LIM_HI",
    u"OUT_VOLTAGE_LIM_HIHI",
    u"OUT_CURRENT_LIM_HI",
    u"OUT_CURRENT_LIM_HIHI",
    u"SIG_LEV_MIN_LIM_LOLO",
    u"SIG_LEV_MIN_LIM_LO",
    u"SIG_LEV_MAX_LIM_HI",
    u"SIG_LEV_MAX_LIM_HIHI",
    u"NOISE_LIM_HI",
    u"NOISE_LIM_HIHI",
    u"JITTER_PEAK_LIM_HI",
    u"JITTER_PEAK_LIM_HIHI",
};

// Sent after the device and all segments, see GetTransfers.
constexpr const char16_t* kResourceDownloads[] = {u"TAG_DESC", u"COMMENT"};

}  // namespace

bool CDeviceTables::AddParameters(CVirtualMemory& online, CVirtualMemory& offline, ICommonServices& services) const {
  const bool onlineComplete = AddBlocks(online, &services);
  // The offline store has to be the left operand: the other way round, a failure online would make
  // && skip filling it. It gets no services, unlike the online store.
  return AddBlocks(offline, nullptr) && onlineComplete;
}

void CDeviceTables::AddCommands(CCommandAssembler& assembler, CCommandSelector& selector, const Text& vfdTag) const {
  // Numbers run from 0 through all blocks in the order of the dictionary. An object or a writable
  // member inserted there shifts the numbers of all commands after it.
  std::uint32_t number = 0;
  const auto add = [&](const DeviceObject& object, CFFCommand::Direction direction, std::uint8_t subindex,
                       std::span<const DeviceParameter> parameters) -> const CFFCommand& {
    CFFCommand command = {number++, direction, subindex, object.index, vfdTag};
    command.items.reserve(parameters.size());
    for (const DeviceParameter& parameter : parameters) command.items.push_back({parameter.id});
    return assembler.AddCommand(std::move(command));
  };
  // Subindex 0 stands for the object as a whole. The selector also learns the command under the
  // ids of the parameters, so asking for one member of a record leads to the command for the
  // entire record. For the object that describes the block, only the object's own id is
  // registered.
  const auto addWhole = [&](const DeviceObject& object, CFFCommand::Direction direction) {
    // What describes the elements of a value array has no value on the wire.
    const std::span<const DeviceParameter> all = object.parameters;
    const auto parameters = object.IsRecord() ? all : all.last(1);
    const CFFCommand& command = add(object, direction, 0, parameters);
    selector.AddCommand(object.id, command);
    if (object.DescribesBlock()) return;
    for (const DeviceParameter& parameter : parameters) selector.AddCommand(parameter.id, command);
  };
  // Value arrays are left out whatever their handling says, so they get a read command only.
  const auto isWritable = [](const DeviceParameter& parameter) {
    return parameter.options->handling == ParameterHandlingBoth && parameter.type != EFFValueArray;
  };
  for (const DeviceBlock& block : GetDeviceBlocks()) {
    for (const DeviceObject& object : block.objects) {
      addWhole(object, CFFCommand::Read);
      if (object.DescribesBlock()) continue;
      // A record gets its write command without a look at its members, a single parameter only if
      // it is writable.
      if (object.IsRecord() || isWritable(object.parameters.back())) addWhole(object, CFFCommand::Write);
      if (!object.IsRecord()) continue;
      // Parameters are written with their whole record. These commands are there for those who ask for them by number.
      std::uint8_t subindex = 0;
      // Members that are not writable count as well, since the subindex is the place in the
      // record. If only the first and third of three are writable, they get subindexes 1 and 3;
      // with the record's read command at number n and its write command at n + 1, these two are n
      // + 2 and n + 3.
      for (const DeviceParameter& member : object.parameters) {
        ++subindex;
        if (isWritable(member)) add(object, CFFCommand::Write, subindex, {&member, 1});
      }
    }
  }
}

std::vector<DeviceView> CDeviceTables::GetViews(const Text& vfdTag) const {
  std::vector<DeviceView> views;
  const auto add = [&](const DeviceBlock& block, std::uint16_t firstIndex, std::span<const ViewRow> rows,
                       std::span<const char16_t* const> names) {
    // A row counts its view from 1 within its block, so it needs this offset: with four views in
    // the list already, view 2 is at 4 + 2 - 1 = 5.
    const std::size_t firstView = views.size();
    for (const char16_t* name : names) views.push_back({name, {}});
    for (const ViewRow& row : rows) {
      // Rows take consecutive object indexes, so their order in the table is part of the
      // addressing. Several rows may belong to one view, which then has several reads.
      CFFCommand read = {.objectIndex = firstIndex++, .vfdTag = vfdTag};
      const auto show = [&](const char16_t* name) {
        for (const DeviceParameter& parameter : block.GetObject(name).parameters) read.items.push_back({parameter.id});
      };
      // Each read starts with ST_REV, ahead of what the row names. Null places in the row are
      // skipped.
      show(u"ST_REV");
      for (const char16_t* name : row.shown) {
        if (name) show(name);
      }
      views[firstView + row.view - 1].reads.push_back(std::move(read));
    }
  };
  const std::vector<DeviceBlock>& blocks = GetDeviceBlocks();
  add(blocks[kDeviceBlock], 4160, kDeviceViews, DeviceViews::kDevice);
  add(blocks[kResourceBlock], 3000, kResourceViews, DeviceViews::kResource);
  for (const DeviceBlock& block : blocks) {
    if (block.segment == 0) continue;
    const int segment = block.segment - 1;
    // Each segment has room for 20 indexes: segment 1 starts at 4000, segment 3 at 4040 and
    // segment 8 at 4140, right before the 4160 of the device. More than 20 rows would run into the
    // next range.
    add(block, static_cast<std::uint16_t>(4000 + 20 * segment), kSegmentViews, DeviceViews::kSegments[segment]);
  }
  return views;
}

DeviceTransfers CDeviceTables::GetTransfers() const {
  DeviceTransfers transfers;
  const auto addViews = [&](const auto& names) {
    transfers.uploadedViews.insert(transfers.uploadedViews.end(), std::begin(names), std::end(names));
  };
  addViews(DeviceViews::kDevice);
  addViews(DeviceViews::kResource);
  for (const auto& names : DeviceViews::kSegments) addViews(names);

  // Keeps order and duplicates. The tag of a segment thus appears twice in the downloads, as its
  // table demands.
  const auto addObjects = [](std::vector<ParameterId>& ids, const DeviceBlock& block,
                             std::span<const char16_t* const> names) {
    for (const char16_t* name : names) ids.push_back(block.GetObject(name).id);
  };
  const DeviceBlock& device = GetDeviceBlocks()[kDeviceBlock];
  const DeviceBlock& resource = GetDeviceBlocks()[kResourceBlock];
  constexpr const char16_t* kTag[] = {u"TAG_DESC"};
  addObjects(transfers.downloadedParameters, device, kDeviceDownloads);
  for (const DeviceBlock& block : GetDeviceBlocks()) {
    if (block.segment == 0) continue;
    addObjects(transfers.uploadedParameters, block, kTag);
    addObjects(transfers.downloadedParameters, block, kSegmentDownloads);
  }
  addObjects(transfers.uploadedParameters, device, kTag);
  addObjects(transfers.uploadedParameters, resource, kTag);
  addObjects(transfers.downloadedParameters, resource, kResourceDownloads);
  return transfers;
}

DeviceIdentity CDeviceTables::GetExpectedIdentity() const { return kDeviceIdentity; }
