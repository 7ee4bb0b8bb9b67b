/*
 * Holds constant tables from which DeviceDictionary.cpp builds the objects that blocks share.
 * kBlockHead opens a block and kTransducerHead follows it in the transducer blocks; rows with
 * members point to the smaller tables. Codes go into the parameter's id, an object's shifted up by
 * 12 bits and a member's in the low 12 bits, so member codes must stay below 0x1000 and differ
 * within one object. The index in the object dictionary comes from the object's place instead, so
 * an object row added in the middle moves the index of what follows.
 */
#pragma once

#include "dtm/DtmSpecific/EntryLists.h"

// What every function block has, after the fieldbus.

constexpr EntryRow kTransducerTypes[] = {
    {100, u"press_cal_label", u"press_cal_help"},
    {101, u"temp_cal_label", u"temp_cal_help"},
    {102, u"d_temp_cal_label", u"d_temp_cal_help"},
    {103, u"radar_cal_label", u"radar_cal_help"},
    {104, u"flow_cal_label", u"flow_cal_help"},
    {105, u"bas_p_valve_label", u"bas_p_valve_help"},
    {106, u"adv_p_valve_label", u"adv_p_valve_help"},
    {107, u"disc_valve_label", u"disc_valve_help"},
    {65535, u"other"},
};

/// No error, 0, has no text.
constexpr EntryRow kTransducerErrors[] = {
    {16, u"unspec_err_label", u"unspec_err_help"},
    {17, u"gen_err_label", u"gen_err_help"},
    {18, u"cal_err_label", u"cal_err_help"},
    {19, u"config_err_label", u"config_err_help"},
    {20, u"elec_fail_label", u"elec_fail_help"},
    {21, u"mech_fail_label", u"mech_fail_help"},
    {22, u"io_fail_label", u"io_fail_help"},
    {23, u"data_integ_err_label", u"data_integ_err_help"},
    {24, u"software_err_label", u"software_err_label"},
    {25, u"algorithm_err_label", u"algorithm_err_label"},
};

// clang-format off

constexpr ValueRow kBlockObject[] = {
    {0x01, u"BLOCK_TAG",          EFFVisible, Length(32), kEdit, u"block_tag", u"block_tag_help", kBlank},
    {0x02, u"DD_MEMBER",          EUInt32,    Number(1),  kRead, u"dd_member", u"dd_member_help", kBlank},
    {0x03, u"DD_ITEM",            EUInt32,    Number(1),  kRead, u"dd_item", u"dd_item_help", kBlank},
    {0x04, u"DD_REVIS",           EUInt16,    Number(1),  kRead, u"dd_revis", u"dd_revis_help", kBlank},
    {0x05, u"PROFILE",            EUInt16,    Number(1),  kRead, u"profile", u"profile_help", kBlank},
    {0x06, u"PROFILE_REVISION",   EUInt16,    Number(1),  kRead, u"profile_revision", u"profile_revision_help", kBlank},
    {0x07, u"EXECUTION_TIME",     EUInt32,    Number(1),  kRead, u"execution_time", u"execution_time_help", kBlank},
    {0x08, u"EXECUTION_PERIOD",   EUInt32,    Number(1),  kEdit, u"execution_period", u"execution_period_help", kBlank},
    {0x09, u"NUM_OF_PARAMS",      EUInt16,    Number(1),  kRead, u"num_of_params", u"num_of_params_help", kBlank},
    {0x0A, u"NEXT_FB_TO_EXECUTE", EUInt16,    Number(1),  kEdit, u"next_fb_to_execute", u"next_fb_to_execute_help", kBlank},
    {0x0B, u"VIEWS_INDEX",        EUInt16,    Number(1),  kRead, u"views_index", u"views_index_help", kBlank},
    {0x0C, u"NUMBER_VIEW_3",      EUInt8,     Number(1),  kRead, u"number_view_3", u"number_view_3_help", kBlank},
    {0x0D, u"NUMBER_VIEW_4",      EUInt8,     Number(1),  kRead, u"number_view_4", u"number_view_4_help", kBlank},
};

// Members of MODE_BLK. In the block with code 1, TARGET gets the id 1 << 24 | 0x105 << 12 | 0x22,
// which is 0x01105022. PERMITTED draws its choices from kPermittedModes where the others use
// kModes, and ACTUAL is the one row that is kLive instead of kEdit.
constexpr ValueRow kMode[] = {
    {0x22, u"TARGET",    EBitEnum8, {kModes},          kEdit, u"target_mode", u"target_mode_help", kBlank},
    {0x23, u"ACTUAL",    EBitEnum8, {kModes},          kLive, u"actual_mode", u"actual_mode_help", kBlank},
    {0x24, u"PERMITTED", EBitEnum8, {kPermittedModes}, kEdit, u"permitted_mode", u"permitted_mode_help", kBlank},
    {0x25, u"NORMAL",    EBitEnum8, {kModes},          kEdit, u"normal_mode", u"normal_mode_help", kBlank},
};

// The rows are not in the order of their codes: the parameters are listed as the rows stand, while
// the ids follow the codes. UNACKNOWLEDGED and TIME_STAMP have the same codes as in kBlockAlarm,
// which is no clash because the object's code differs: in block 1 the time stamps are 0x0110702A
// and 0x0110802A.
constexpr ValueRow kUpdateEvent[] = {
    {0x28, u"UNACKNOWLEDGED",  EEnum8,       {kAcknowledgements}, kLiveEdit, u"unacknowledged", u"unacknowledged_evt_help", kBlank},
    {0x2C, u"UPDATE_STATE",    EEnum8,       {kUpdateStates},     kLive,     u"update_state", u"update_state_help", kBlank},
    {0x2A, u"TIME_STAMP",      EFFTimeValue, {},                  kLive,     u"time_stamp", u"time_stamp_help", kBlank},
    {0x2D, u"STATIC_REVISION", EUInt16,      Number(1),           kLive,     u"static_revision", u"static_revision_help", kBlank},
    {0x2E, u"RELATIVE_INDEX",  EUInt16,      Number(1),           kLive,     u"relative_index", u"relative_index_help", kBlank},
};

// VALUE comes last although its code is the lowest, and it names no unit where the other rows say
// kBlank. Rows that look like those of kUpdateEvent must stay separate, since options are built
// per row and the help for UNACKNOWLEDGED differs between the two.
constexpr ValueRow kBlockAlarm[] = {
    {0x28, u"UNACKNOWLEDGED", EEnum8,       {kAcknowledgements}, kLiveEdit, u"unacknowledged", u"unacknowledged_help", kBlank},
    {0x29, u"ALARM_STATE",    EEnum8,       {kAlarmStates},      kLive,     u"alarm_state", u"alarm_state_help", kBlank},
    {0x2A, u"TIME_STAMP",     EFFTimeValue, {},                  kLive,     u"time_stamp", u"time_stamp_help", kBlank},
    {0x2B, u"SUB_CODE",       EEnum16,      {kSubCodes},         kLive,     u"sub_code", u"sub_code_help", kBlank},
    {0x21, u"VALUE",          EUInt8,       Number(0),           kLive,     u"value_label", u"alm_value_help"},
};

/// The first objects of every block.
constexpr ObjectRow kBlockHead[] = {
    {{0x000, u""}, kBlockObject},
    {0x101, u"ST_REV",    EUInt16,    Number(0),         kRead, u"st_rev_label", u"st_rev_help", kBlank},
    {0x102, u"TAG_DESC",  EFFVisible, Length(32),        kEdit, u"tag_desc_label", u"tag_desc_help", kBlank},
    {0x103, u"STRATEGY",  EUInt16,    Number(0),         kEdit, u"strategy_label", u"strategy_help", kBlank},
    {0x104, u"ALERT_KEY", EUInt8,     Number(1, 255, 0), kEdit, u"alert_key_label", u"alert_key_help", kBlank},
    {{0x105, u"MODE_BLK"}, kMode},
    {0x106, u"BLOCK_ERR", EBitEnum16, {kBlockErrors},    kLive, u"block_err_label", u"block_err_help", kBlank},
};

// What the elements of the directories are.
constexpr ValueRow kElement16[] = {
    {0x01, u"", EUInt16, Number(1), kEdit, u"blk_char", u"blk_char_help", kBlank},
};
// The empty name makes the element take the name of its object. COLLECTION_DIRECTORY has a type of
// its own as well, so in block 1 it yields two parameters: first the element 0x0110C001, then the
// whole 0x0110C000.
constexpr ValueRow kElement32[] = {
    {0x01, u"", EUInt32, Number(1), kEdit, u"blk_char", u"blk_char_help", kBlank},
};

// PRIMARY_VALUE_D has no type of its own, so it consists of just these two parameters,
// PRIMARY_VALUE_D__STATUS and PRIMARY_VALUE_D__VALUE, apart from any block name in front. In block
// 1 their ids are 0x0110D020 and 0x0110D021.
constexpr ValueRow kDiscreteValue[] = {
    {0x20, u"STATUS", EEnum8, {kStatusBytes},    kLive, u"status_label", u"status_contained_help", kBlank},
    {0x21, u"VALUE",  EEnum8, {kDiscreteStates}, kLive, u"discrete_contained", u"discrete_contained_help"},
};

/// The objects that follow in every transducer block.
constexpr ObjectRow kTransducerHead[] = {
    {{0x107, u"UPDATE_EVT"}, kUpdateEvent},
    {{0x108, u"BLOCK_ALM"}, kBlockAlarm},
    {{0x109, u"TRANSDUCER_DIRECTORY", EFFValueArray, {}, kEdit, u"transducer_directory_label"}, kElement16},
    {0x10A, u"TRANSDUCER_TYPE", EEnum16, {kTransducerTypes, 65535}, kRead, u"transducer_type_label", u"transducer_type_help"},
    {0x10B, u"XD_ERROR",        EEnum8,  {kTransducerErrors, 0},    kRead, u"xd_error_label", u"xd_error_help", kBlank},
    {{0x10C, u"COLLECTION_DIRECTORY", EFFValueArray, {}, kEdit, u"collection_directory_label"}, kElement32},
    {{0x10D, u"PRIMARY_VALUE_D"}, kDiscreteValue},
};

// clang-format on
