/*
 * Builds the menu tree of the controls and binds its entries to the parameters that report their
 * state. CDeviceTables::AddMenus makes a short-lived BlockMenu for each block it shows; that class
 * looks up parameter ids by name in the device dictionary, fills in the segment's number and hands
 * items and elements to the shared CMenuBuilder. Nesting follows from the order of the calls: what
 * is added between the beginning of an item and its EndMenuItem lies inside that item, so the two
 * have to stay balanced. BeginOverview leaves its item open, and AddMenus closes it after the last
 * entry.
 */
#include "dtm/DeviceModel/ui/MenuBuilder.h"
#include "dtm/DtmSpecific/DeviceDictionary.h"
#include "dtm/DtmSpecific/DeviceTables.h"
#include "interfaces/ClassIds.h"
#include "interfaces/MenuIds.h"
#include "platform/text/Format.h"

namespace {

using enum EMenuItemKind;
using enum EMenuElementKind;
using Elements = std::vector<CMenuElement>;

/// The helps that views open.
enum HelpContext : std::int32_t {
  // The default of Begin and Add: an item that names no help context passes -1 to the builder.
  kNoHelp = -1,
  kDeviceHelp = 2010,
  kPowerConditionersHelp = 2020,
  kMeasuredValuesHelp = 2030,
  kLimitsHelp = 2032,
  kResourceBlockHelp = 3050,
};

/// Describes the entries of one block and their views. "%d" in its texts is the number of the block's segment.
class BlockMenu {
 public:
  // Keeps references to the builder and the block, so both must outlive it; AddMenus uses it only
  // as a temporary. The segment is 0 for the device and the resource block, and the texts of their
  // entries therefore have no "%d" for it.
  BlockMenu(CMenuBuilder& menus, const DeviceBlock& block) : menus_(menus), block_(block), segment_(block.segment) {}

  /// The view above all others; the other entries follow inside it.
  void BeginOverview() const;
  void AddDevice() const;
  void AddSegment() const;
  void AddResourceBlock() const;

 private:
  // Opens an item and leaves it open. The caller must call EndMenuItem on the builder once the
  // items inside it are added.
  void Begin(EMenuItemKind kind, std::uint32_t id, const char16_t* name, const char16_t* label,
             const Elements& elements = {}, HelpContext help = kNoHelp) const;
  /// The same for an item without others inside.
  void Add(EMenuItemKind kind, std::uint32_t id, const char16_t* name, const char16_t* label, const Elements& elements,
           HelpContext help = kNoHelp) const {
    Begin(kind, id, name, label, elements, help);
    menus_.EndMenuItem();
  }

  // The rows of the views
  ParameterId Id(std::u16string_view parameter) const { return block_.GetObject(parameter).id; }
  // A name that the dictionary lacks makes GetObject or GetMember throw, so a misspelled row stops
  // the building of the menu instead of showing up empty.
  ParameterId Id(std::u16string_view record, std::u16string_view member) const {
    return block_.GetObject(record).GetMember(member).id;
  }
  // The key may carry the segment's number: for segment 3, "{segment_info_grp_%d_Label}" becomes
  // "{segment_info_grp_3_Label}".
  CMenuElement Heading(const char16_t* key) const { return {.kind = Caption, .text = Format(key, segment_)}; }
  CMenuElement Value(std::u16string_view parameter, int width = -1) const {
    return {.id = Id(parameter), .width = width};
  }
  // Like Value, but the row is marked read-only and the width has to be given.
  CMenuElement Display(std::u16string_view parameter, int width) const {
    return {.id = Id(parameter), .readOnly = true, .width = width};
  }
  /// A click on it opens the view.
  static CMenuElement Status(ParameterId id, std::uint32_t viewId, int width = -1) {
    // Takes an id and not a name, so that a member of a record can be linked as well as a
    // parameter that stands alone.
    return {.id = id, .readOnly = true, .width = width, .linkedViewId = viewId};
  }
  // Several rows can share one parameter with different masks, as those of OTHER_DIAG do.
  CMenuElement Bit(std::u16string_view parameter, std::uint32_t mask) const {
    return {.id = Id(parameter), .bitMask = mask};
  }
  /// A measured value between its limits, as far as it has them.
  CMenuElement Gauge(const Text& value, const char16_t* lolo, const char16_t* lo, const char16_t* hi,
                     const char16_t* hihi) const;

  CMenuBuilder& menus_;
  const DeviceBlock& block_;
  const int segment_;
};

void BlockMenu::Begin(EMenuItemKind kind, std::uint32_t id, const char16_t* name, const char16_t* label,
                      const Elements& elements, HelpContext help) const {
  menus_.BeginMenuItem(kind, id, Format(name, segment_), Format(label, segment_), true, help);
  for (const CMenuElement& element : elements) {
    menus_.AddElement(element);
    // The call does not say which break it concerns, so it follows directly after the break has
    // been added.
    if (element.kind == ColumnBreak) menus_.SetVerticalDivider(false);
  }
}

// The row itself stands for the status of the value, for example OUT_CURRENT_STATUS for
// OUT_CURRENT. The value and its limits travel in the gauge, in the fixed order value, lolo, lo,
// hi, hihi. The row links to the view of the segment's field devices.
CMenuElement BlockMenu::Gauge(const Text& value, const char16_t* lolo, const char16_t* lo, const char16_t* hi,
                              const char16_t* hihi) const {
  // A limit given as null becomes id 0 and keeps its place, so the others do not move up:
  // OUT_CURRENT, which has upper limits only, yields {value, 0, 0, hi, hihi}.
  const auto limit = [this](const char16_t* name) { return name ? Id(name) : 0; };
  return {.id = Id(value + u"_STATUS"),
          .linkedViewId = MenuIds::FieldDevices(segment_),
          .gauge = {Id(value), limit(lolo), limit(lo), limit(hi), limit(hihi)}};
}

// Works only on the device block: what it shows of a segment comes from that block's records
// SEG_STATUS_1 to SEG_STATUS_8, not from the segment's own block.
void BlockMenu::BeginOverview() const {
  Elements elements = {
      Heading(u"{config_details_root_node_Label}"),
      Status(Id(u"STATUS_VXM"), MenuIds::kDevice),
  };
  // Each column holds four segments of five elements. The left one begins with the heading and the
  // device's status, the right one with two empty texts in their place, so segment 5 starts level
  // with segment 1. Another element above this loop needs another empty text at the break.
  for (int segment = 1; segment <= 8; ++segment) {
    if (segment == 5) {
      // The right-hand column has nothing beside the heading and the status of the device.
      elements.insert(elements.end(), {{.kind = ColumnBreak}, {.kind = StaticText}, {.kind = StaticText}});
    }
    const Text record = Format(u"SEG_STATUS_%d", segment);
    elements.insert(elements.end(), {{.kind = Caption, .text = Format(u"{seg%d_overview_grp_Label}", segment)},
                                     {.id = Id(record, u"SEGMENT_TAG_N"), .width = 250},
                                     Status(Id(record, u"STATUS_VUR_N"), MenuIds::PowerConditioners(segment), 250),
                                     Status(Id(record, u"STATUS_SEGMENT_N"), MenuIds::PhysicalLayer(segment), 250),
                                     Status(Id(record, u"STATUS_FD_N"), MenuIds::FieldDevices(segment), 250)});
  }
  Begin(View, MenuIds::kOverview, u"ID_CONFIG_DETAILS_ROOT_NODE", u"{config_details_root_node_Label}", elements);
}

void BlockMenu::AddDevice() const {
  Elements elements = {
      Heading(u"{vxm_information_grp_Label}"),
      Value(u"TAG_DESC"),
      Heading(u"{supply_voltage_grp_Label}"),
      Value(u"SUPPLY_A"),
      Value(u"SUPPLY_B"),
      Value(u"SUPPLY_A_STATUS"),
      Value(u"SUPPLY_B_STATUS"),
      Heading(u"{settings_grp_Label}"),
      Value(u"SUPPLY_A_LIMIT_LOLO"),
      Value(u"SUPPLY_A_LIMIT_LO"),
      Value(u"SUPPLY_A_LIMIT_HI"),
      Value(u"SUPPLY_A_LIMIT_HIHI"),
      Value(u"SUPPLY_B_LIMIT_LOLO"),
      Value(u"SUPPLY_B_LIMIT_LO"),
      Value(u"SUPPLY_B_LIMIT_HI"),
      Value(u"SUPPLY_B_LIMIT_HIHI"),
      Value(u"RESET_VXM_LIMITS"),
      Value(u"GRENZWERT_HYSTERESE"),
      {.kind = ColumnBreak},
      Heading(u"{vxm_diag_grp_Label}"),
      Value(u"STATUS_VXM"),
      Value(u"DIAG_MESSAGE_VXM"),
  };
  // One row for each bit from 31 down to 15: 17 rows, with masks from 0x80000000 to 0x8000. The
  // shifted 1 is unsigned so that bit 31 gives a positive mask.
  for (int bit = 31; bit >= 15; --bit) elements.push_back(Bit(u"DEV_FAILURE_DETAILS", 1u << bit));
  Add(View, MenuIds::kDevice, u"ID_DEVICE_ROOT_MENU_VXM", u"{device_root_menu_vxm_Label}", elements, kDeviceHelp);
}

// Adds one container with two tabs, the nested container of the physical layer with two more, and
// the views of the power conditioners and the field devices. The three ids fetched first serve
// twice, as targets of the status rows and as ids of the items added further down. Both uses must
// keep the same id, or a click would not lead to its view.
void BlockMenu::AddSegment() const {
  const std::uint32_t physicalLayer = MenuIds::PhysicalLayer(segment_);
  const std::uint32_t powerConditioners = MenuIds::PowerConditioners(segment_);
  const std::uint32_t fieldDevices = MenuIds::FieldDevices(segment_);

  Begin(TabContainer, MenuIds::Segment(segment_), u"SEGMENT_%d_MENU", u"{segment_%d_details_Label}");

  // Tabs with kNextId are those that no status row links to and that AddMenus binds to no
  // parameter.
  Add(Tab, CMenuBuilder::kNextId, u"", u"seg_overview_wnd_%d_Label",
      {
          Heading(u"{seg_overview_wnd_%d_Label}"),
          Value(u"TAG_DESC", 300),
          Value(u"SEGMENT_ENABLE", 300),
          Status(Id(u"STATUS_SEGMENT"), physicalLayer, 300),
          Status(Id(u"STATUS_VUR"), powerConditioners, 300),
          Status(Id(u"STATUS_FD"), fieldDevices, 300),
      });

  // The two lists become two columns. Each starts with a title and goes on with one row per
  // device, so device n stands in row n + 1 of both. The rows hide their own labels, since the
  // title tells what the column holds.
  Elements addresses = {{.kind = StaticText, .text = u"{fd_address_label}", .width = 75}};
  Elements states = {{.kind = ColumnBreak}, {.kind = StaticText, .text = u"{fd_status_label}", .width = 75}};
  for (int device = 1; device <= 32; ++device) {
    const Text record = Format(u"DEV_DIAG_%d", device);
    addresses.push_back({.id = Id(record, u"FD_ADDRESS"), .hideLabel = true});
    states.push_back(Status(Id(record, u"FD_STATUS"), fieldDevices));
    states.back().hideLabel = true;
  }
  // The break is the first element of the second list, so appending that list is enough to put the
  // states beside the addresses: 1 + 32 + 2 + 32 = 67 elements.
  Elements columns = addresses;
  columns.insert(columns.end(), states.begin(), states.end());
  Add(Tab, CMenuBuilder::kNextId, u"", u"devices_overview_wnd_%d_Label", columns);

  Begin(TabContainer, physicalLayer, u"ID_CONFIG_DETAILS_SEG_%d", u"{config_details_segment}");

  constexpr int kGaugeHeight = 37;  // keeps the values beside their gauges
  const auto measuredValue = [this](std::u16string_view name) {
    return CMenuElement{.id = Id(name), .height = kGaugeHeight};
  };
  constexpr const char16_t* kNone = nullptr;
  // The tab has three groups below each other, each with two columns. In the middle one, seven
  // values on the left face seven gauges on the right in the same order, and the blank text on the
  // right faces the heading. A value added on one side needs its counterpart at the same place on
  // the other, or the rows after it no longer match.
  Add(Tab, MenuIds::MeasuredValues(segment_), u"config_details_seg_pg_%d", u"config_details_seg_pg_%d_Label",
      {
          Heading(u"{segment_info_grp_%d_Label}"),
          Value(u"TAG_DESC"),
          Value(u"SEGMENT_ENABLE"),
          Bit(u"OTHER_DIAG", 0x08),
          {.kind = ColumnBreak},
          {.kind = StaticText},
          Value(u"STATUS_VUR"),
          Value(u"DIAG_MESSAGE_VUR"),
          Bit(u"OTHER_DIAG", 0x80),

          {.kind = NewRow},
          Heading(u"{seg_diagnosis_grp_%d_Label}"),
          measuredValue(u"NUM_FD"),
          measuredValue(u"OUT_VOLTAGE"),
          measuredValue(u"OUT_CURRENT"),
          measuredValue(u"SIG_LEV_MIN"),
          measuredValue(u"SIG_LEV_MAX"),
          measuredValue(u"NOISE"),
          measuredValue(u"JITTER_PEAK"),
          {.kind = ColumnBreak},
          {.kind = StaticText, .text = u" "},
          Gauge(u"NUM_FD", kNone, u"NUM_FD_LIM_LO", u"NUM_FD_LIM_HI", kNone),
          Gauge(u"OUT_VOLTAGE", u"OUT_VOLTAGE_LIM_LOLO", u"OUT_VOLTAGE_LIM_LO", u"OUT_VOLTAGE_LIM_HI",
                u"OUT_VOLTAGE_LIM_HIHI"),
          Gauge(u"OUT_CURRENT", kNone, kNone, u"OUT_CURRENT_LIM_HI", u"OUT_CURRENT_LIM_HIHI"),
          // The two signal levels share their outer limits.
          Gauge(u"SIG_LEV_MIN", u"SIG_LEV_MIN_LIM_LOLO", u"SIG_LEV_MIN_LIM_LO", u"SIG_LEV_MAX_LIM_HIHI", kNone),
          Gauge(u"SIG_LEV_MAX", kNone, u"SIG_LEV_MIN_LIM_LOLO", u"SIG_LEV_MAX_LIM_HI", u"SIG_LEV_MAX_LIM_HIHI"),
          Gauge(u"NOISE", kNone, kNone, u"NOISE_LIM_HI", u"NOISE_LIM_HIHI"),
          Gauge(u"JITTER_PEAK", kNone, kNone, u"JITTER_PEAK_LIM_HI", u"JITTER_PEAK_LIM_HIHI"),

          {.kind = NewRow},
          Heading(u"{seg_alarms_grp_%d_Label}"),
          Bit(u"OTHER_DIAG", 0x10),
          Bit(u"OTHER_DIAG", 0x20),
          Bit(u"OTHER_DIAG", 0x40),
          {.kind = ColumnBreak},
          {.kind = StaticText},
          Bit(u"UNBALANCE", 0x80),
          Bit(u"UNBALANCE", 0x40),
      },
      kMeasuredValuesHelp);

  // Besides its heading the tab has a single element, a custom dialog with an id for each segment.
  // The limits themselves are not rows of this menu.
  Add(Tab, MenuIds::Limits(segment_), u"limitValues_pg_%d", u"limitValues_pg_%d_Label",
      {
          Heading(u"{limitValues_pg_%d_Label}"),
          {.kind = CustomDialog, .id = MenuIds::SegmentLimitsDialog(segment_)},
      },
      kLimitsHelp);

  menus_.EndMenuItem();  // the physical layer

  // The bits of VUR_GENERAL are spread over three headings: 0x80 under the first alarms, 0x20 and
  // 0x40 under those of the pair, 0x08 under the diagnosis. STATUS_VUR and DIAG_MESSAGE_VUR are
  // marked read-only here, while the tab of measured values adds them without that mark.
  Add(View, powerConditioners, u"ID_CONFIG_DETAILS_VUR_SEG_%d", u"{config_details_vur_wnd_%d_Label}",
      {
          Heading(u"{VUR_Segment_grp_%d_Label}"),
          Value(u"TAG_DESC", 250),
          Value(u"DIS_RED_WARN_VUR", 250),
          Value(u"VUR_COMMENT", 250),
          Heading(u"{VUR_Alarm_grp_%d_Label}"),
          Bit(u"VUR_GENERAL", 0x80),
          Bit(u"DEV_FAIL_VUR", 0x80),
          Heading(u"{VUR_Pair_Alarm_grp_%d_Label}"),
          Bit(u"VUR_GENERAL", 0x20),
          Bit(u"VUR_GENERAL", 0x40),
          Heading(u"{VUR_Diag_grp_%d_Label}"),
          Bit(u"VUR_GENERAL", 0x08),
          Display(u"VUR_MODE", 250),
          Display(u"STATUS_VUR", 250),
          Display(u"DIAG_MESSAGE_VUR", 250),
      },
      kPowerConditionersHelp);

  // The controls show a view of their own here.
  Add(View, fieldDevices, u"ID_CONFIG_DETAILS_FD_SEG_%d", u"{config_details_fd_wnd_%d_Label}", {});

  menus_.EndMenuItem();  // the segment
}

void BlockMenu::AddResourceBlock() const {
  Begin(TabContainer, MenuIds::kResourceBlock, u"RESOURCE_DETAILS_TREE_ITEM", u"{device_root_menu_rb_Label}");
  // PROD_ID is a member of the record DEVICE_DATA_VXM, so its element is written out with the Id
  // that takes two names; Display accepts only the name of an object.
  Add(Tab, MenuIds::kResourceBlockOverview, u"ID_RESOURCE_OVERVIEW", u"resource_wnd_overview_Label",
      {
          Heading(u"{resource_wnd_overview_Label}"),
          Value(u"TAG_DESC", 250),
          Value(u"COMMENT", 250),
          {.id = Id(u"DEVICE_DATA_VXM", u"PROD_ID"), .readOnly = true, .width = 250},
          Display(u"MANUFAC_ID", 250),
          Display(u"RED_VUR_SUPP", 250),
      },
      kResourceBlockHelp);
  Add(Tab, CMenuBuilder::kNextId, u"", u"resource_wnd_details_1_Label",
      {{.kind = CustomDialog, .id = MenuIds::kResourceDetailsDialogs[0]}}, kResourceBlockHelp);
  Add(Tab, CMenuBuilder::kNextId, u"", u"resource_wnd_details_2_Label",
      {{.kind = CustomDialog, .id = MenuIds::kResourceDetailsDialogs[1]}}, kResourceBlockHelp);
  menus_.EndMenuItem();
}

}  // namespace

// Both controls get the same entries. The tree is built once for each of them, because BeginMenu
// takes the id of a single control.
void CDeviceTables::AddMenus(CMenuBuilder& menus) const {
  const std::vector<DeviceBlock>& blocks = GetDeviceBlocks();
  const DeviceBlock& device = blocks[kDeviceBlock];
  for (const char16_t* progId : {kOfflineControlProgId, kOnlineControlProgId}) {
    menus.BeginMenu(progId);
    BlockMenu(menus, device).BeginOverview();
    BlockMenu(menus, device).AddDevice();
    for (const DeviceBlock& block : blocks) {
      // Segment blocks are recognised by their number, the device and resource blocks by their
      // position. A further block with segment 0 would get no entry here.
      if (block.segment != 0) BlockMenu(menus, block).AddSegment();
    }
    BlockMenu(menus, blocks[kResourceBlock]).AddResourceBlock();
    // Closes the overview, which has enclosed all entries since BeginOverview.
    menus.EndMenuItem();
  }

  // The states that the device itself reports for the entries
  menus.BindUiIdToParameters(MenuIds::kDevice, {device.GetObject(u"STATUS_VXM").id});
  // The bindings name entries but no control, so they are made once, after the loop over the
  // controls. The states come from the records of the device block and not from the segment
  // blocks. A segment's own entry is bound to all three states, each of the entries inside it to
  // the one that concerns it.
  for (int segment = 1; segment <= 8; ++segment) {
    const DeviceObject& states = device.GetObject(Format(u"SEG_STATUS_%d", segment));
    const ParameterId physicalLayer = states.GetMember(u"STATUS_SEGMENT_N").id;
    const ParameterId fieldDevices = states.GetMember(u"STATUS_FD_N").id;
    const ParameterId powerConditioners = states.GetMember(u"STATUS_VUR_N").id;
    menus.BindUiIdToParameters(MenuIds::Segment(segment), {physicalLayer, fieldDevices, powerConditioners});
    menus.BindUiIdToParameters(MenuIds::PhysicalLayer(segment), {physicalLayer});
    menus.BindUiIdToParameters(MenuIds::FieldDevices(segment), {fieldDevices});
    menus.BindUiIdToParameters(MenuIds::PowerConditioners(segment), {powerConditioners});
  }
}
