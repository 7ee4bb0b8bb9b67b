#pragma once

#include "dtm/DtmSpecific/DeviceDictionary.h"
#include "dtm/DtmSpecific/EntryLists.h"

// The resource block, behind what it shares with the others.

constexpr EntryRow kResourceStates[] = {
    {0, u"uninitialized"}, {1, u"state_restart"}, {2, u"state_init"},    {3, u"state_linking"},
    {4, u"state_online"},  {5, u"state_standby"}, {6, u"state_failure"},
};

/// The device knows itself only.
constexpr EntryRow kManufacturers[] = {{kDeviceIdentity.manufacturerId, nullptr, u"mfr_id_help"}};
constexpr EntryRow kDeviceTypes[] = {{kDeviceIdentity.deviceType, nullptr, u"blank"}};

constexpr EntryRow kRestarts[] = {
    {0, u"uninitialized"},    {1, u"restart_run"},       {2, u"restart_resource"},
    {3, u"restart_defaults"}, {4, u"restart_processor"},
};

constexpr EntryRow kGrantedRights[] = {
    {0x01, u"grant_program"}, {0x02, u"grant_tune"}, {0x04, u"grant_alarm"}, {0x08, u"grant_local"}};
constexpr EntryRow kDeniedRights[] = {
    {0x01, u"deny_program"}, {0x02, u"deny_tune"}, {0x04, u"deny_alarm"}, {0x08, u"deny_local"}};

constexpr EntryRow kHardwareTypes[] = {
    {0x01, u"hardware_scalar_input"},
    {0x02, u"hardware_scalar_output"},
    {0x04, u"hardware_discrete_input"},
    {0x08, u"hardware_discrete_output"},
};

constexpr EntryRow kFeatures[] = {
    {0x01, u"feature_unicode"},
    {0x02, u"feature_report"},
    {0x04, u"feature_faultstate"},
    {0x08, u"feature_soft_write"},
    {0x10, u"feature_hard_write"},
    {0x20, u"feature_out_readback"},
    {0x40, u"feature_direct_write"},
    {0x80, u"feature_bypass_auto"},
    0x100,
    0x200,
    0x400,
};

constexpr EntryRow kCycleTypes[] = {
    {0x01, u"block_scheduled"}, {0x02, u"block_completion"}, {0x04, u"block_manufacturer"}};

constexpr EntryRow kFaultStates[] = {
    {0, u"uninitialized"},
    {1, u"clear_faultstate", u"clear_faultstate_off_help"},
    {2, u"active", u"active_faultstate_help"},
};
constexpr EntryRow kFaultStateSettings[] = {{0, u"uninitialized"}, {1, u"faultstate_off"}, {2, u"faultstate_set"}};
constexpr EntryRow kFaultStateResets[] = {
    {0, u"uninitialized"}, {1, u"off", u"clear_faultstate_off_help"}, {2, u"clear_faultstate"}};

constexpr EntryRow kWriteLocks[] = {{0, u"uninitialized"}, {1, u"write_not_locked"}, {2, u"write_locked"}};

constexpr EntryRow kSummaryBits[] = {0x01, 0x80, 0x100, 0x200, 0x400, 0x800};

constexpr EntryRow kSimulationSwitch[] = {{0, u"uninitialized"}, {1, u"simulate_disabled"}, {2, u"simulate_active"}};

/// The codes from 0 to 74, and four special ones.
constexpr auto kRecommendedActions = [] {
  std::array<EntryRow, 79> entries;
  for (std::uint32_t i = 0; i < entries.size(); ++i) entries[i] = i < 75 ? i : i - 75 + 253;
  return entries;
}();

// clang-format off

/// A value of every type, to test the transfer.
constexpr ValueRow kTestValues[] = {
    {0x37, u"VALUE_1",  EUInt8,         {},         kLiveEdit, u"test_boolean", u"test_boolean_help", kBlank},
    {0x38, u"VALUE_2",  EInt8,          Number(1),  kLiveEdit, u"test_integer8", u"test_integer8_help", kBlank},
    {0x39, u"VALUE_3",  EInt16,         Number(1),  kLiveEdit, u"test_integer16", u"test_integer16_help", kBlank},
    {0x3A, u"VALUE_4",  EInt32,         Number(1),  kLiveEdit, u"test_integer32", u"test_integer32_help", kBlank},
    {0x3B, u"VALUE_5",  EUInt8,         Number(1),  kLiveEdit, u"test_unsigned8", u"test_unsigned8_help", kBlank},
    {0x3C, u"VALUE_6",  EUInt16,        Number(1),  kLiveEdit, u"test_unsigned16", u"test_unsigned16_help", kBlank},
    {0x3D, u"VALUE_7",  EUInt32,        Number(1),  kLiveEdit, u"test_unsigned32", u"test_unsigned32_help", kBlank},
    {0x3E, u"VALUE_8",  EFloat,         Number(1),  kLiveEdit, u"test_float", u"test_float_help", kBlank},
    {0x3F, u"VALUE_9",  EFFVisible,     Length(32), kLiveEdit, u"test_visible_string", u"test_visible_string_help", kBlank},
    {0x40, u"VALUE_10", EOctetString,   Length(32), kLiveEdit, u"test_octet_string", u"test_octet_string_help", kBlank},
    {0x41, u"VALUE_11", EFFDateAndTime, {},         kLiveEdit, u"test_date", u"test_date_help", kBlank},
    {0x42, u"VALUE_12", ETime,          {},         kLiveEdit, u"test_time", u"test_time_help", kBlank},
    {0x43, u"VALUE_13", EFFDuration,    {},         kLiveEdit, u"test_time_diff", u"test_time_diff_help", kBlank},
    {0x44, u"VALUE_14", EBitString,     Length(16), kLiveEdit, u"test_bitstring", u"test_bitstring_help", kBlank},
    {0x45, u"VALUE_15", EFFTimeValue,   {},         kLiveEdit, u"test_dll_time", u"test_dll_time_help", kBlank},
};

constexpr ValueRow kRights[] = {
    {0x26, u"GRANT", EBitEnum8, {kGrantedRights}, kEdit, u"grant", u"grant_help", kBlank},
    {0x27, u"DENY",  EBitEnum8, {kDeniedRights},  kEdit, u"deny", u"deny_help", kBlank},
};

constexpr ValueRow kAlarmSummaries[] = {
    {0x2F, u"CURRENT",        EBitEnum16, {kSummaryBits}, kRead, u"current_summary_label", u"current_summary_help", kBlank},
    {0x28, u"UNACKNOWLEDGED", EBitEnum16, {kSummaryBits}, kRead, u"unacked_summary_label", u"unacked_summary_help", kBlank},
    {0x30, u"UNREPORTED",     EBitEnum16, {kSummaryBits}, kRead, u"unreported_summary_label", u"unreported_summary_help", kBlank},
    {0x31, u"DISABLED",       EBitEnum16, {kSummaryBits}, kEdit, u"disabled_summary_label", u"disabled_summary_help", kBlank},
};

constexpr ValueRow kWriteAlarm[] = {
    {0x28, u"UNACKNOWLEDGED", EEnum8,       {kAcknowledgements}, kLiveEdit, u"unacknowledged", u"unacknowledged_help", kBlank},
    {0x29, u"ALARM_STATE",    EEnum8,       {kAlarmStates},      kLive,     u"alarm_state", u"alarm_state_help", kBlank},
    {0x2A, u"TIME_STAMP",     EFFTimeValue, {},                  kLive,     u"time_stamp", u"time_stamp_help", kBlank},
    {0x2B, u"SUB_CODE",       EEnum16,      {kSubCodes},         kLive,     u"sub_code", u"sub_code_help", kBlank},
    {0x21, u"VALUE",          EEnum8,       {kDiscreteStates},   kLive,     u"discrete_value", u"discrete_value_help"},
};

constexpr ValueRow kDiagnosisAlarm[] = {
    {0x28, u"UNACKNOWLEDGED", EEnum8,       {kAcknowledgements}, kLiveEdit, u"unacknowledged", u"unacknowledged_help", kBlank},
    {0x29, u"ALARM_STATE",    EEnum8,       {kAlarmStates},      kLive,     u"alarm_state", u"alarm_state_help", kBlank},
    {0x2A, u"TIME_STAMP",     EFFTimeValue, {},                  kLive,     u"time_stamp", u"time_stamp_help", kBlank},
    {0x2B, u"SUB_CODE",       EUInt32,      Number(1),           kLive,     u"sub_code", u"sub_code_help", kBlank},
    {0x21, u"VALUE",          EUInt8,       Number(0),           kLive,     u"value_label", u"alm_value_help"},
};

constexpr ValueRow kSimulation[] = {
    {0x4A, u"DIAGNOSTIC_SIMULATE_STATUS", EBitEnum32, {kBits<0, 31>},         kLiveEdit, u"DIAGNOSTIC_SIMULATE_STATUS_Label", u"DIAGNOSTIC_SIMULATE_STATUS_Help"},
    {0x4B, u"DIAGNOSTIC_SIMULATE_VALUE",  EBitEnum32, {kBits<0, 31>},         kLive,     u"DIAGNOSTIC_SIMULATE_VALUE_Label", u"DIAGNOSTIC_SIMULATE_VALUE_Help"},
    {0x36, u"ENABLE_DISABLE",             EEnum8,     {kSimulationSwitch, 1}, kLiveEdit, u"enable_disable_label", u"enable_disable_help", kBlank},
};

/// The name plate of one hardware unit.
constexpr ValueRow kUnitData[] = {
    {0x0E, u"PROD_ID", EFFVisible, Length(24), kLive, u"PROD_ID_Label", u"PROD_ID_Help", kBlank},
    {0x0F, u"SER_NUM", EFFVisible, Length(16), kLive, u"SER_NUM_Label", u"SER_NUM_Help", kBlank},
    {0x10, u"HW_REV",  EFFVisible, Length(1),  kLive, u"HW_REV_Label", u"HW_REV_Help", kBlank},
    {0x11, u"FW_REV",  EFFVisible, Length(8),  kLive, u"FW_REV_Label", u"FW_REV_Help", kBlank},
};

constexpr ObjectRow kResourceRows[] = {
    {0x17E, u"RS_STATE",             EEnum8,     {kResourceStates},     kLive,     u"rs_state_label", u"rs_state_help"},
    {{0x17F, u"TEST_RW"}, kTestValues},
    {0x180, u"DD_RESOURCE",          EFFVisible, Length(32),            kRead,     u"dd_resource_label", u"dd_resource_help", kBlank},
    {0x181, u"MANUFAC_ID",           EEnum32,    {kManufacturers},      kRead,     u"manufac_id_label", u"manufac_id_help", kBlank},
    {0x182, u"DEV_TYPE",             EEnum16,    {kDeviceTypes},        kRead,     u"dev_type_label", u"dev_type_help", kBlank},
    {0x183, u"DEV_REV",              EUInt8,     Number(1),             kRead,     u"dev_rev_label", u"dev_rev_help", kBlank},
    {0x184, u"DD_REV",               EUInt8,     Number(1),             kRead,     u"dd_rev_label", u"dd_rev_help", kBlank},
    {{0x185, u"GRANT_DENY"}, kRights},
    {0x186, u"HARD_TYPES",           EBitEnum16, {kHardwareTypes},      kRead,     u"hard_types_label", u"hard_types_help", kBlank},
    {0x187, u"RESTART",              EEnum8,     {kRestarts},           kLiveEdit, u"restart_label", u"restart_help"},
    {0x188, u"FEATURES",             EBitEnum16, {kFeatures},           kRead,     u"features_label", u"features_help", kBlank},
    {0x189, u"FEATURE_SEL",          EBitEnum16, {kFeatures},           kEdit,     u"feature_sel_label", u"feature_sel_help", kBlank},
    {0x18A, u"CYCLE_TYPE",           EBitEnum16, {kCycleTypes},         kRead,     u"cycle_type_label", u"cycle_type_help", kBlank},
    {0x18B, u"CYCLE_SEL",            EBitEnum16, {kCycleTypes},         kEdit,     u"cycle_sel_label", u"cycle_sel_help", kBlank},
    {0x18C, u"MIN_CYCLE_T",          EUInt32,    Number(1),             kRead,     u"min_cycle_t_label", u"min_cycle_t_help", u"MIN_CYCLE_T_ConstantUnit"},
    {0x18D, u"MEMORY_SIZE",          EUInt16,    Number(1),             kRead,     u"memory_size_label", u"memory_size_help", u"kilobytes"},
    {0x18E, u"NV_CYCLE_T",           EUInt32,    Number(1),             kRead,     u"nv_cycle_t_label", u"nv_cycle_t_help", u"NV_CYCLE_T_ConstantUnit"},
    {0x18F, u"FREE_SPACE",           EFloat,     Number(0, 100, 1),     kLive,     u"free_space_label", u"free_space_help", u"percent"},
    {0x190, u"FREE_TIME",            EFloat,     Number(0, 100, 1),     kLive,     u"free_time_label", u"free_time_help", u"percent"},
    {0x191, u"SHED_RCAS",            EUInt32,    Number(1),             kEdit,     u"shed_rcas_label", u"shed_rcas_help", u"SHED_RCAS_ConstantUnit"},
    {0x192, u"SHED_ROUT",            EUInt32,    Number(1),             kEdit,     u"shed_rout_label", u"shed_rout_help", u"SHED_ROUT_ConstantUnit"},
    {0x193, u"FAULT_STATE",          EEnum8,     {kFaultStates},        kRead,     u"fault_state_label", u"fault_state_help", kBlank},
    {0x194, u"SET_FSTATE",           EEnum8,     {kFaultStateSettings}, kLiveEdit, u"set_fstate_label", u"set_fstate_help"},
    {0x195, u"CLR_FSTATE",           EEnum8,     {kFaultStateResets},   kLiveEdit, u"clr_fstate_label", u"clr_fstate_help", kBlank},
    {0x196, u"MAX_NOTIFY",           EUInt8,     Number(1),             kRead,     u"max_notify_label", u"max_notify_help", kBlank},
    {0x197, u"LIM_NOTIFY",           EUInt8,     Number(1),             kEdit,     u"lim_notify_label", u"lim_notify_help", kBlank},
    {0x198, u"CONFIRM_TIME",         EUInt32,    Number(1),             kEdit,     u"confirm_time_label", u"confirm_time_help", u"CONFIRM_TIME_ConstantUnit"},
    {0x199, u"WRITE_LOCK",           EEnum8,     {kWriteLocks},         kEdit,     u"write_lock_label", u"write_lock_help"},
    {{0x107, u"UPDATE_EVT"}, kUpdateEvent},
    {{0x108, u"BLOCK_ALM"}, kBlockAlarm},
    {{0x19A, u"ALARM_SUM"}, kAlarmSummaries},
    {0x19B, u"ACK_OPTION",           EBitEnum16, {kSummaryBits},        kEdit,     u"ack_option_label", u"ack_option_help", kBlank},
    {0x19C, u"WRITE_PRI",            EUInt8,     Number(0, 15, 1),      kEdit,     u"write_pri_label", u"write_pri_help", kBlank},
    {{0x19D, u"WRITE_ALM"}, kWriteAlarm},
    {0x19E, u"ITK_VER",              EUInt16,    Number(1),             kRead,     u"itk_ver_label", u"itk_ver_help", kBlank},
    {0x19F, u"FD_VER",               EUInt16,    Number(1),             kRead,     u"FD_VER_Label", u"FD_VER_Help"},
    {0x1A0, u"FD_FAIL_ACTIVE",       EBitEnum32, {kBits<0, 31>},        kRead,     u"FD_FAIL_ACTIVE_Label", u"FD_FAIL_ACTIVE_Help", kBlank},
    {0x1A1, u"FD_OFFSPEC_ACTIVE",    EBitEnum32, {kBits<0, 31>},        kRead,     u"FD_OFFSPEC_ACTIVE_Label", u"FD_OFFSPEC_ACTIVE_Help", kBlank},
    {0x1A2, u"FD_MAINT_ACTIVE",      EBitEnum32, {kBits<0, 31>},        kRead,     u"FD_MAINT_ACTIVE_Label", u"FD_MAINT_ACTIVE_Help", kBlank},
    {0x1A3, u"FD_CHECK_ACTIVE",      EBitEnum32, {kBits<0, 31>},        kRead,     u"FD_CHECK_ACTIVE_Label", u"FD_CHECK_ACTIVE_Help", kBlank},
    {0x1A4, u"FD_FAIL_MAP",          EBitEnum32, {kBits<0, 31>},        kEdit,     u"FD_FAIL_MAP_Label", u"FD_FAIL_MAP_Help", kBlank},
    {0x1A5, u"FD_OFFSPEC_MAP",       EBitEnum32, {kBits<0, 31>},        kEdit,     u"FD_OFFSPEC_MAP_Label", u"FD_OFFSPEC_MAP_Help", kBlank},
    {0x1A6, u"FD_MAINT_MAP",         EBitEnum32, {kBits<0, 31>},        kEdit,     u"FD_MAINT_MAP_Label", u"FD_MAINT_MAP_Help", kBlank},
    {0x1A7, u"FD_CHECK_MAP",         EBitEnum32, {kBits<0, 31>},        kEdit,     u"FD_CHECK_MAP_Label", u"FD_CHECK_MAP_Help", kBlank},
    {0x1A8, u"FD_FAIL_MASK",         EBitEnum32, {kBits<0, 31>},        kEdit,     u"FD_FAIL_MASK_Label", u"FD_FAIL_MASK_Help", kBlank},
    {0x1A9, u"FD_OFFSPEC_MASK",      EBitEnum32, {kBits<0, 31>},        kEdit,     u"FD_OFFSPEC_MASK_Label", u"FD_OFFSPEC_MASK_Help", kBlank},
    {0x1AA, u"FD_MAINT_MASK",        EBitEnum32, {kBits<0, 31>},        kEdit,     u"FD_MAINT_MASK_Label", u"FD_MAINT_MASK_Help", kBlank},
    {0x1AB, u"FD_CHECK_MASK",        EBitEnum32, {kBits<0, 31>},        kEdit,     u"FD_CHECK_MASK_Label", u"FD_CHECK_MASK_Help", kBlank},
    {{0x1AC, u"FD_FAIL_ALM"}, kDiagnosisAlarm},
    {{0x1AD, u"FD_OFFSPEC_ALM"}, kDiagnosisAlarm},
    {{0x1AE, u"FD_MAINT_ALM"}, kDiagnosisAlarm},
    {{0x1AF, u"FD_CHECK_ALM"}, kDiagnosisAlarm},
    {0x1B0, u"FD_FAIL_PRI",          EUInt8,     Number(0, 15, 0),      kEdit,     u"FD_FAIL_PRI_Label", u"FD_FAIL_PRI_Help", kBlank},
    {0x1B1, u"FD_OFFSPEC_PRI",       EUInt8,     Number(0, 15, 0),      kEdit,     u"FD_OFFSPEC_PRI_Label", u"FD_OFFSPEC_PRI_Help", kBlank},
    {0x1B2, u"FD_MAINT_PRI",         EUInt8,     Number(0, 15, 0),      kEdit,     u"FD_MAINT_PRI_Label", u"FD_MAINT_PRI_Help", kBlank},
    {0x1B3, u"FD_CHECK_PRI",         EUInt8,     Number(0, 15, 0),      kEdit,     u"FD_CHECK_PRI_Label", u"FD_CHECK_PRI_Help", kBlank},
    {{0x1B4, u"FD_SIMULATE"}, kSimulation},
    {0x1B5, u"FD_RECOMMEN_ACT",      EEnum16,    {kRecommendedActions}, kRead,     u"FD_RECOMMEN_ACT_Label", u"FD_RECOMMEN_ACT_Help"},
    {0x1B6, u"FD_EXTENDED_ACTIVE_1", EBitEnum32, {kBits<31, 7>},        kLive,     u"FD_EXTENDED_ACTIVE_1_Label", u"FD_EXTENDED_ACTIVE_1_Help", kBlank},
    {0x1B7, u"FD_EXTENDED_ACTIVE_2", EBitEnum32, {kBits<31, 7>},        kLive,     u"FD_EXTENDED_ACTIVE_2_Label", u"FD_EXTENDED_ACTIVE_2_Help", kBlank},
    {0x1B8, u"FD_EXTENDED_ACTIVE_3", EBitEnum32, {kBits<31, 7>},        kLive,     u"FD_EXTENDED_ACTIVE_3_Label", u"FD_EXTENDED_ACTIVE_3_Help", kBlank},
    {{0x1B9, u"DEVICE_DATA_VXM"}, kUnitData},
    {{0x1BA, u"DEVICE_DATA_TR"}, kUnitData},
    {{0x1BB, u"DEVICE_DATA_VUR"}, kUnitData, 16},
    {0x1CB, u"FW_REV_H1INTERFACE",   EFFVisible, Length(16),            kRead,     u"FW_REV_H1INTERFACE_Label", u"FW_REV_H1INTERFACE_Help", kBlank},
    {0x1CC, u"COMMENT",              EFFVisible, Length(32),            kEdit,     u"COMMENT_Label", u"COMMENT_Help", kBlank},
    {0x1CD, u"RED_VUR_SUPP",         EEnum8,     {kUpTo<1>},            kLive,     u"RED_VUR_SUPP_Label", u"RED_VUR_SUPP_Help", kBlank},
};

// clang-format on
