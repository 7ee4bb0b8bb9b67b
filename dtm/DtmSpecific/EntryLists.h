/*
 * Provides compile-time lists of EntryRow, each a value or a bit mask with its text key where it
 * has one. Plain ranges and masks come from the templates kUpTo and kBits, and named values are
 * written out. Two lists are computed from others: kBlockErrors from kSubCodes, and kStatusBytes
 * from the words of the status byte by way of kStatusKeys. The compiler evaluates all of it, so an
 * index out of range in these computations stops the build.
 */
#pragma once

#include <algorithm>
#include <string_view>

#include "dtm/DtmSpecific/ParameterRows.h"

// The entries that several parameters share. Their order is that of the lists which the user sees.

/// The values from 0 to the last.
template <std::uint32_t last>
constexpr auto kUpTo = [] {
  // kUpTo<3> gives 0, 1, 2 and 3. The largest 32-bit value cannot be the last one: the size would
  // wrap to 0.
  std::array<EntryRow, last + 1> entries;
  for (std::uint32_t value = 0; value <= last; ++value) entries[value] = value;
  return entries;
}();

/// The masks of single bits, from one bit to another, up or down.
template <int first, int last, BitStatus status = kOk>
constexpr auto kBits = [] {
  // The direction follows from the arguments: kBits<7, 4> steps by -1 and has (4 - 7) * -1 + 1 = 4
  // entries, 0x80, 0x40, 0x20 and 0x10. Equal arguments give one entry. Bits go from 0 to 31.
  constexpr int kStep = first < last ? 1 : -1;
  std::array<EntryRow, (last - first) * kStep + 1> entries;
  for (int i = 0; i < static_cast<int>(entries.size()); ++i) entries[i] = {1u << (first + i * kStep), status};
  return entries;
}();

constexpr EntryRow kModes[] = {
    {0x01, u"mode_remote_output"},  {0x02, u"mode_remote_cascade"},         {0x04, u"mode_cascade"},
    {0x08, u"mode_automatic"},      {0x10, u"mode_manual", u"mode_manual"}, {0x20, u"mode_locked"},
    {0x40, u"mode_initialization"}, {0x80, u"mode_out_of_service"},
};

// The same masks in the same order as in kModes, under keys of their own. A change to a mode's bit
// concerns both lists.
constexpr EntryRow kPermittedModes[] = {
    {0x01, u"permitted_remote_output"},  {0x02, u"permitted_remote_cascade"}, {0x04, u"permitted_cascade"},
    {0x08, u"permitted_automatic"},      {0x10, u"permitted_manual"},         {0x20, u"permitted_locked"},
    {0x40, u"permitted_initialization"}, {0x80, u"permitted_out_of_service"},
};

// The values must run from 0 without gaps or duplicates, because kBlockErrors uses them as
// positions.
constexpr EntryRow kSubCodes[] = {
    {0, u"subcode_other"},           {1, u"subcode_block_config"}, {2, u"subcode_link_config"},
    {3, u"subcode_simulation"},      {4, u"subcode_override"},     {5, u"subcode_fault_state"},
    {6, u"subcode_maint_soon"},      {7, u"subcode_input_fail"},   {8, u"subcode_output_fail"},
    {9, u"subcode_mem_fail"},        {10, u"subcode_lost_static"}, {11, u"subcode_lost_nv"},
    {12, u"subcode_readback_fail"},  {13, u"subcode_maint_now"},   {14, u"subcode_power_up"},
    {15, u"subcode_out_of_service"},
};

/// BLOCK_ERR has a bit for each sub-code of the block alarm.
constexpr auto kBlockErrors = [] {
  // Sub-code 3, for example, fills position 3 with the mask 1 << 3 = 0x08 and keeps its key
  // "subcode_simulation".
  std::array<EntryRow, std::size(kSubCodes)> entries;
  for (const EntryRow& subCode : kSubCodes) entries[subCode.value] = {1u << subCode.value, subCode.description};
  return entries;
}();

constexpr EntryRow kAcknowledgements[] = {{0, u"uninitialized"}, {1, u"acknowledged"}, {2, u"unacknowledged"}};

constexpr EntryRow kUpdateStates[] = {{0, u"uninitialized"}, {1, u"update_reported"}, {2, u"update_not_reported"}};

constexpr EntryRow kAlarmStates[] = {
    {0, u"uninitialized"}, {1, u"alarm_state_1"}, {2, u"alarm_state_2"}, {3, u"alarm_state_3"}, {4, u"alarm_state_4"},
};

constexpr EntryRow kDiscreteStates[] = {
    {0, u"discrete_state_0"},
    {1, u"discrete_state_1"},
    {2, u"discrete_state_2", u"no_help_available"},
    {3, u"discrete_state_3", u"no_help_available"},
    {4, u"discrete_state_4", u"no_help_available"},
    {5, u"discrete_state_5", u"no_help_available"},
    {6, u"discrete_state_6", u"no_help_available"},
    {7, u"discrete_state_7", u"no_help_available"},
    {8, u"discrete_state_8", u"no_help_available"},
    {9, u"discrete_state_9", u"no_help_available"},
    {10, u"discrete_state_10", u"no_help_available"},
    {11, u"discrete_state_11", u"no_help_available"},
    {12, u"discrete_state_12", u"no_help_available"},
    {13, u"discrete_state_13", u"no_help_available"},
    {14, u"discrete_state_14", u"no_help_available"},
    {15, u"discrete_state_15", u"no_help_available"},
    {16, u"discrete_state_16", u"no_help_available"},
};

constexpr EntryRow kVoltageAlarms[] = {0, 0x80, 0x40, 0x20, 0x10};
// This list and the next divide the four nonzero values of kVoltageAlarms between them.
constexpr EntryRow kHighAlarms[] = {0x20, 0x10};
constexpr EntryRow kLowAlarms[] = {0x80, 0x40};

// The fieldbus's status byte: two bits of quality, four that detail it and two of a limit. Its keys are made of a word
// for each: "status_uncertain_subst_high_ltd".

struct StatusQuality {
  std::u16string_view word;
  // The position of a detail is its number in the status byte. Shorter lists leave empty words at
  // the end, and the first empty one ends the list.
  std::array<std::u16string_view, 9> details;
};

// The position of a quality is its number in the top two bits, so neither the qualities nor their
// details may be reordered.
constexpr StatusQuality kStatusQualities[] = {
    {u"bad", {u"non", u"config", u"connect", u"device", u"sensor", u"comm_last", u"comm_no_val", u"oos"}},
    {u"uncertain", {u"non", u"last", u"subst", u"init", u"snsr", u"rng", u"sub"}},
    {u"good_noncas",
     {u"non", u"blk_alm", u"adv_alm", u"crit_alm", u"unack_blk_alm", u"unack_adv_alm", u"unack_crit_alm"}},
    {u"good_cas",
     {u"non", u"init_ack", u"init_req", u"not_invited", u"not_selected", u"do_not_select", u"loc_override", u"fs_act",
      u"init_fs"}},
};
constexpr std::u16string_view kStatusLimits[] = {u"not_ltd", u"low_ltd", u"high_ltd", u"const"};

struct StatusKey {
  std::uint32_t value;
  // The longest key, "status_good_noncas_unack_crit_alm_high_ltd", has 42 characters, which leaves
  // room for the terminating zero.
  char16_t text[48];
};

constexpr auto kStatusKeys = [] {
  // The four qualities have 8, 7, 7 and 9 details, 31 in all, each with four limits: 124 keys. A
  // further detail needs four more places here. The empty initialiser also supplies the zero after
  // each text, since only the words are copied.
  std::array<StatusKey, 124> keys = {};
  auto key = keys.begin();
  for (std::uint32_t quality = 0; quality < 4; ++quality) {
    const auto& [word, details] = kStatusQualities[quality];
    for (std::uint32_t detail = 0; detail < details.size() && !details[detail].empty(); ++detail) {
      for (std::uint32_t limit = 0; limit < 4; ++limit, ++key) {
        // For "status_uncertain_subst_high_ltd", quality 1, detail 2 and limit 2 give 0x40 | 0x08
        // | 0x02 = 0x4A.
        key->value = quality << 6 | detail << 2 | limit;
        char16_t* end = key->text;
        for (const std::u16string_view part : {std::u16string_view(u"status_"), word, std::u16string_view(u"_"),
                                               details[detail], std::u16string_view(u"_"), kStatusLimits[limit]}) {
          end = std::ranges::copy(part, end).out;
        }
      }
    }
  }
  return keys;
}();

// Values ascend but have gaps, so a position is not the status byte: the 32 entries of "bad" end
// at 0x1F, and the next one is 0x40.
constexpr auto kStatusBytes = [] {
  std::array<EntryRow, kStatusKeys.size()> entries;
  std::ranges::transform(kStatusKeys, entries.begin(),
                         [](const StatusKey& key) { return EntryRow(key.value, key.text); });
  return entries;
}();
